#pragma once

#include "engine/text/TextFont.h"
#include "engine/ui/PictureWidget.h"

namespace cc::ui {

/// A push button. It has a title, and an image for each of its states. Without an image, it has no size, and the player
/// taps its title.
class Button : public PictureWidget {
public:
    static Button* create() { return createWithInit<Button>(); }
    static Button* create(const std::string& normal, const std::string& pressed = {}, const std::string& disabled = {},
        TextureResType type = TextureResType::LOCAL);
    Button();
    std::string getDescription() const override { return "Button"; }

    // ---- images
    /// Images for the normal, the pressed and the disabled button. A missing one is replaced by the normal image.
    void loadTextures(const std::string& normal, const std::string& pressed, const std::string& disabled = {},
        TextureResType type = TextureResType::LOCAL);
    void loadTextureNormal(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_normal, name, type);
    }
    void loadTexturePressed(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_pressed, name, type);
    }
    void loadTextureDisabled(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_disabled, name, type);
    }
    void setCapInsets(const Rect& capInsets);
    void setCapInsetsNormalRenderer(const Rect& capInsets) { _normal.setCapInsets(capInsets); }
    void setCapInsetsPressedRenderer(const Rect& capInsets) { _pressed.setCapInsets(capInsets); }
    void setCapInsetsDisabledRenderer(const Rect& capInsets) { _disabled.setCapInsets(capInsets); }
    const Rect& getCapInsetsNormalRenderer() const { return _normal.getCapInsets(); }
    const Rect& getCapInsetsPressedRenderer() const { return _pressed.getCapInsets(); }
    const Rect& getCapInsetsDisabledRenderer() const { return _disabled.getCapInsets(); }
    /// Whether the pressed image is shown slightly enlarged.
    void setPressedActionEnabled(bool enabled) { _settings.pressedActionEnabled = enabled; }

    // ---- title. The button's own colour and opacity apply to it only if the button cascades them.
    void setTitleText(const std::string& text) { _title->setString(text); }
    const std::string& getTitleText() const { return _title->getString(); }
    void setTitleColor(const Color3B& color) { _title->setColor(color); }
    const Color3B& getTitleColor() const { return _title->getColor(); }
    /// A font file or a system font, as for Text.
    void setTitleFontName(const std::string& name) { setTitleFont({name, _settings.titleFont.size}); }
    const std::string& getTitleFontName() const { return _settings.titleFont.name; }
    void setTitleFontSize(float size) { setTitleFont({_settings.titleFont.name, size}); }
    float getTitleFontSize() const { return _settings.titleFont.size; }
    void enableOutline(const Color4B& color, int size = 1);

    bool hitTest(const Vec2& worldPoint) const override;
    void cleanup() override;
    Node* getVirtualRenderer() override { return getShown().getNode(); }
    Size getVirtualRendererSize() const override { return _normal.getSize(); }

protected:
    bool isTinted(const Node* part) const override { return part != _title; }
    void showState() override;
    void fitRenderers() override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    WidgetPicture& getShown() { return pictureForState(_normal, _pressed, _disabled); }
    void setTitleFont(const TextFont& font);

    /// Copied by clone().
    struct Settings {
        bool pressedActionEnabled = false;
        TextFont titleFont{};
    };

    WidgetPicture _normal, _pressed, _disabled;
    RefPtr<Label> _title;
    Settings _settings;
};

}
