#pragma once

#include "engine/ui/text/Paragraph.h"

namespace cc::ui {

/// Shows a text in a font file or a system font. Only system fonts support Arabic, Hebrew, Thai, the scripts of India
/// and similar ones. To use `fonts/mine.ttf` as a system font, call it `mine`.
class Text : public Paragraph {
public:
    enum class Type { SYSTEM, TTF };

    static Text* create() { return createWithInit<Text>(); }
    static Text* create(const std::string& text, const std::string& fontName, int fontSize);
    Text() : Paragraph(Label::createWithSystemFont({}, "Thonburi", 10), {"Thonburi", 10}) {}
    std::string getDescription() const override { return "Label"; }

    Type getType() const { return _label->getFontAtlas() ? Type::TTF : Type::SYSTEM; }
    void setTextColor(const Color4B& color) { _label->setTextColor(color); }
    void enableOutline(const Color4B& color, int size = 1);
    void setTextSpriteShader(GLProgramState* programState) { _label->setTextSpriteShader(programState); }
    /// Whether the text grows while it is pressed.
    void setTouchScaleChangeEnabled(bool enabled) { _settings.growsWhilePressed = enabled; }
    bool isTouchScaleChangeEnabled() const { return _settings.growsWhilePressed; }

protected:
    void showState() override { markForFit(); }
    Vec2 getLabelScale() const override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    /// Copied by clone().
    struct Settings {
        bool growsWhilePressed = false;
    };
    Settings _settings;
};

}
