#pragma once

#include "engine/file/Json.h"
#include "engine/ui/Widget.h"

namespace ccs {

/// The "options" of one widget in a layout file, and what each key of them means that widgets have in common. What a
/// class adds stands in WidgetClass.cpp.
class WidgetOptions : public cc::Json {
public:
    using TextureResType = cc::ui::Widget::TextureResType;
    struct Resource {
        std::string path;
        TextureResType type;
    };

    /// What the two forms of a layout file say in different ways. A key is "" where there is none.
    struct Form {
        Resource (*findResource)(const Json& options, const std::string& key);
        bool isElastic;            // sizes and places may depend on the parent and the screen
        bool alwaysClipsScrolls;   // whatever "clipAble" says
        bool tintsBackGrounds;     // with the colour of the widget
        bool measuresLettersInPixels;
        Key selectedState, loadingBarScale9, sliderScale9, sliderProgress;
    };
    static const Form older, newer;

    /// Names of files count from `directory`.
    WidgetOptions(const Json& options, const Form& form, std::string directory)
        : Json(options), form(form), _directory(std::move(directory))
    {}

    void applyTo(cc::ui::Widget& widget) const;   // all that its nearest standard class knows

    // ---- for what classes add
    const Form& form;
    template<class T, class Load> void load(T& widget, Load loadTexture, const std::string& key) const
    {
        const auto [path, type] = getResource(key);
        (widget.*loadTexture)(path, type);
    }
    std::string getFile(const std::string& key) const;   // empty for a resource that is no file
    void applyScale9Size(cc::ui::Widget& widget) const;
    cc::Rect getCapInsets() const;

private:
    void applyCommon(cc::ui::Widget& widget) const;   // its name, size and place
    void applyPercents(cc::ui::Widget& widget) const;
    void applyLooks(cc::ui::Widget& widget) const;
    Resource getResource(const std::string& key) const;

    std::string _directory;
};

/// The path without its last "folder/..", so that layouts in several folders know a shared file by one name.
std::string withoutParentStep(const std::string& path);

}
