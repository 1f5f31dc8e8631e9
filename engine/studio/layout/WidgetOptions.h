#pragma once

#include "engine/file/Json.h"
#include "engine/ui/Widget.h"

namespace cc::ui {
class Button;
class CheckBox;
class ImageView;
class Layout;
class ListView;
class LoadingBar;
class Paragraph;
class ScrollView;
class Slider;
class Text;
class TextAtlas;
class TextBMFont;
class TextField;
}

namespace ccs {

/// The "options" of one widget in a layout file: this is where each key gets its meaning. The two forms of the file
/// share most keys, and differ mainly in how they name pictures.
class WidgetOptions : private cc::Json {
public:
    enum class Form { OLDER, NEWER };

    /// Names of files count from `directory`.
    WidgetOptions(const cc::Json& options, Form form, std::string directory);

    template<class T> void applyTo(T& widget) const
    {
        applyCommon(widget);
        applyOwn(widget);
        applyLooks(widget);
    }
    void applyCommon(cc::ui::Widget& widget) const;   // its name, size and place

private:
    using TextureResType = cc::ui::Widget::TextureResType;
    struct Resource {
        std::string path;
        TextureResType type;
    };

    void applyPercents(cc::ui::Widget& widget) const;
    void applyLooks(cc::ui::Widget& widget) const;

    // What each class adds.
    void applyOwn(cc::ui::Button& button) const;
    void applyOwn(cc::ui::CheckBox& box) const;
    void applyOwn(cc::ui::ImageView& image) const;
    void applyOwn(cc::ui::LoadingBar& bar) const;
    void applyOwn(cc::ui::Slider& slider) const;
    void applyOwn(cc::ui::Text& label) const;
    void applyOwn(cc::ui::TextAtlas& label) const;
    void applyOwn(cc::ui::TextBMFont& label) const;
    void applyOwn(cc::ui::TextField& field) const;
    void applyOwn(cc::ui::Layout& layout) const;
    void applyOwn(cc::ui::ScrollView& view) const;
    void applyOwn(cc::ui::ListView& list) const;

    void applyFont(cc::ui::Paragraph& paragraph) const;
    void applyBackGround(cc::ui::Layout& layout) const;
    void applyScale9Size(cc::ui::Widget& widget) const;
    cc::Rect getCapInsets() const;

    /// The older form has a name under `key`, the newer one an object under that key with "Data" at its end.
    Resource getResource(const std::string& key) const;
    std::string getFile(const std::string& key) const;   // empty for a resource that is no file
    template<class T, class Load> void load(T& widget, Load loadTexture, const std::string& key) const;

    bool _isNewer;
    std::string _directory;
};

/// The path without its last "folder/..", so that layouts in several folders know a shared file by one name.
std::string withoutParentStep(const std::string& path);

}
