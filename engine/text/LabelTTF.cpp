#include "engine/text/LabelTTF.h"

#include "engine/base/StringUtils.h"

namespace cc {

LabelTTF* LabelTTF::create(const std::string& text, const std::string& fontName, float fontSize, const Size& dimensions,
    TextHAlignment hAlignment, TextVAlignment vAlignment)
{
    return cc::create<LabelTTF>([&](LabelTTF& label) {
        return label.initWithString(text, fontName, fontSize, dimensions, hAlignment, vAlignment);
    });
}

LabelTTF* LabelTTF::createWithFontDefinition(const std::string& text, const FontDefinition& definition)
{
    return cc::create<LabelTTF>(
        [&](LabelTTF& label) { return label.initWithStringAndTextDefinition(text, definition); });
}

LabelTTF::LabelTTF() { setCascadeColorEnabled(true); }

bool LabelTTF::initWithString(const std::string& text, const std::string& fontName, float fontSize,
    const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment)
{
    setFontName(fontName);
    setFontSize(fontSize);
    setDimensions(dimensions);
    _label->setAlignment(hAlignment, vAlignment);
    setString(text);
    return true;
}

bool LabelTTF::initWithStringAndTextDefinition(const std::string& text, const FontDefinition& definition)
{
    setTextDefinition(definition);
    setString(text);
    return true;
}

std::string LabelTTF::getDescription() const
{
    return StringUtils::format("<LabelTTF | FontName = %s, FontSize = %f, Label = '%s'>", getFontName().c_str(),
        getFontSize(), getString().c_str());
}

void LabelTTF::enableShadow(const Size& offset, float opacity, float blur, bool)
{
    _label->enableShadow(Color4B(Color4F(0, 0, 0, opacity)), offset, int(blur));
}

}
