#pragma once

#include "engine/file/Json.h"
#include "engine/ui/Widget.h"

namespace ccs {

/// Base class of the readers for the two formats of layout files. Each object reads one file.
class WidgetPropertiesReader {
public:
    explicit WidgetPropertiesReader(std::string directory) : _directory(std::move(directory)) {}
    virtual ~WidgetPropertiesReader() = default;

    /// Returns the root of the layout, or null. Also loads its sprite sheets, and adds its animations to the
    /// ActionManagerEx.
    cc::ui::Widget* createWidget(cc::Json document, const std::string& fileName) const;

protected:
    /// Creates a widget with its options, but without its children. Returns null if the format doesn't have this class.
    virtual cc::ui::Widget* createAlone(const std::string& className, cc::Json options) const = 0;
    virtual void attach(cc::ui::Widget& parent, cc::ui::Widget& child) const { parent.addChild(&child); }

    const std::string _directory;   // the folder of the file

private:
    cc::ui::Widget* widgetFromJsonDictionary(cc::Json node) const;
};

/// Reads the older format of layout files, which has a fixed set of classes.
class WidgetPropertiesReader0250 : public WidgetPropertiesReader {
public:
    using WidgetPropertiesReader::WidgetPropertiesReader;

protected:
    cc::ui::Widget* createAlone(const std::string& className, cc::Json options) const override;
};

/// Reads the newer format of layout files. Widgets and their readers come from the ObjectFactory, so a file can contain
/// classes of the game.
class WidgetPropertiesReader0300 : public WidgetPropertiesReader {
public:
    using WidgetPropertiesReader::WidgetPropertiesReader;

protected:
    cc::ui::Widget* createAlone(const std::string& className, cc::Json options) const override;
    void attach(cc::ui::Widget& parent, cc::ui::Widget& child) const override;
};

}
