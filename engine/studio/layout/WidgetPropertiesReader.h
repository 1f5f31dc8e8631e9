#pragma once

#include "engine/file/Json.h"
#include "engine/ui/Widget.h"

namespace ccs {

/// Base of the readers for the two forms of a layout file. Each of them serves one load.
class WidgetPropertiesReader {
public:
    explicit WidgetPropertiesReader(std::string directory) : _directory(std::move(directory)) {}
    virtual ~WidgetPropertiesReader() = default;

    /// The root of the layout, or null. Also loads its sprite sheets, and hands its animations to the ActionManagerEx.
    cc::ui::Widget* createWidget(cc::Json document, const std::string& fileName) const;

protected:
    /// With its options and without its children. Null for a class that this form doesn't know.
    virtual cc::ui::Widget* createAlone(const std::string& className, cc::Json options) const = 0;
    virtual void attach(cc::ui::Widget& parent, cc::ui::Widget& child) const { parent.addChild(&child); }

    const std::string _directory;   // of the file

private:
    cc::ui::Widget* widgetFromJsonDictionary(cc::Json node) const;
};

}
