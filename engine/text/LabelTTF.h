#pragma once

#include "engine/text/LabelHolder.h"

namespace cc {

/// An older label for system fonts. Label can do the same.
class LabelTTF : public LabelHolder {
public:
    static LabelTTF* create() { return createWithInit<LabelTTF>(); }
    static LabelTTF* create(const std::string& text, const std::string& fontName, float fontSize,
        const Size& dimensions = Size::ZERO, TextHAlignment hAlignment = TextHAlignment::CENTER,
        TextVAlignment vAlignment = TextVAlignment::TOP);
    static LabelTTF* createWithFontDefinition(const std::string& text, const FontDefinition& definition);
    LabelTTF();
    bool initWithString(const std::string& text, const std::string& fontName, float fontSize,
        const Size& dimensions = Size::ZERO, TextHAlignment hAlignment = TextHAlignment::LEFT,
        TextVAlignment vAlignment = TextVAlignment::TOP);
    bool initWithStringAndTextDefinition(const std::string& text, const FontDefinition& definition);
    std::string getDescription() const override;

    void setTextDefinition(const FontDefinition& definition) { _label->setFontDefinition(definition); }
    FontDefinition getTextDefinition() const { return _label->getFontDefinition(); }
    void setFontName(const std::string& fontName) { _label->setSystemFontName(fontName); }
    const std::string& getFontName() const { return _label->getSystemFontName(); }
    void setFontSize(float fontSize) { _label->setSystemFontSize(fontSize); }
    float getFontSize() const { return _label->getSystemFontSize(); }
    void setDimensions(const Size& size) { _label->setDimensions(size.width, size.height); }
    const Size& getDimensions() const { return _label->getDimensions(); }
    void setHorizontalAlignment(TextHAlignment alignment) { _label->setHorizontalAlignment(alignment); }
    TextHAlignment getHorizontalAlignment() const { return _label->getHorizontalAlignment(); }
    void setVerticalAlignment(TextVAlignment alignment) { _label->setVerticalAlignment(alignment); }
    TextVAlignment getVerticalAlignment() const { return _label->getVerticalAlignment(); }

    /// `blur` and `updateTexture` have no effect.
    void enableShadow(const Size& offset, float opacity, float blur, bool updateTexture = true);
    // The last argument of these functions has no effect.
    void disableShadow(bool = true) { _label->disableEffect(); }
    void enableStroke(const Color3B& color, float size, bool = true)
    {
        _label->enableOutline(Color4B(color), int(size));
    }
    void disableStroke(bool = true) { _label->disableEffect(); }
    void setFontFillColor(const Color3B& color, bool = true) { _label->setTextColor(Color4B(color)); }

    virtual void setFlippedX(bool flippedX) { _label->setScaleX(flippedX ? -1 : 1); }
    virtual void setFlippedY(bool flippedY) { _label->setScaleY(flippedY ? -1 : 1); }
};

}
