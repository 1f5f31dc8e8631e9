#pragma once

#include "engine/file/Json.h"
#include "engine/ui/Widget.h"

namespace ccs {

/// The "options" of a widget in a layout file. This class applies the options that all widgets have; WidgetClass.cpp
/// applies those of single classes.
class WidgetOptions : public cc::Json {
public:
    using TextureResType = cc::ui::Widget::TextureResType;
    struct Resource {
        std::string path;
        TextureResType type;
    };

    /// The differences between the two formats of layout files. A key is "" if the format doesn't have it.
    struct Form {
        Resource (*findResource)(const Json& options, const std::string& key);
        bool hasRelativeSizes;     // sizes and positions may depend on the parent and the screen
        bool alwaysClipsScrolls;   // ignores "clipAble"
        bool tintsBackGrounds;     // with the colour of the widget
        bool measuresLettersInPixels;
        Key selectedState, loadingBarScale9, sliderScale9, sliderProgress;
    };
    static const Form older, newer;

    /// File names in the options are relative to `directory`.
    WidgetOptions(const Json& options, const Form& form, std::string directory)
        : Json(options), form(form), _directory(std::move(directory))
    {}

    void applyTo(cc::ui::Widget& widget) const;   // applies all options that its nearest standard class has

    // ---- helpers for WidgetClass.cpp
    const Form& form;
    template<class T, class Load> void load(T& widget, Load loadTexture, const std::string& key) const
    {
        const auto [path, type] = getResource(key);
        (widget.*loadTexture)(path, type);
    }
    std::string getFile(const std::string& key) const;   // the path, or empty if the options name no file
    void applyScale9Size(cc::ui::Widget& widget) const;
    cc::Rect getCapInsets() const;

private:
    void applyCommon(cc::ui::Widget& widget) const;   // the name, size, position and so on
    void applyPercents(cc::ui::Widget& widget) const;
    void applyLooks(cc::ui::Widget& widget) const;
    Resource getResource(const std::string& key) const;

    std::string _directory;
};

/// Removes the last "folder/.." from a path, so that a file shared by layouts in several folders has only one name.
std::string withoutParentStep(const std::string& path);

}
