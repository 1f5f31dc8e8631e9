#include "engine/ui/text/TextFont.h"

#include "engine/2d/text/FontAtlasCache.h"
#include "engine/base/Text.h"
#include "engine/director/Device.h"
#include "engine/director/Director.h"
#include "engine/file/FileUtils.h"

namespace cc::ui {

bool TextFont::isFile() const { return FileUtils::getInstance()->isFileExist(name); }

void TextFont::applyTo(Label& label) const
{
    if (isFile()) {
        TTFConfig config = label.getTTFConfig();
        config.fontFilePath = name;
        config.fontSize = int(size);
        label.setTTFConfig(config);
    } else {
        label.setSystemFontName(name);
        label.setSystemFontSize(size);
    }
}

std::vector<float> TextFont::measure(std::u16string_view text, int outlineSize) const
{
    const float scale = Director::getInstance()->getContentScaleFactor();
    std::vector<float> ends;
    const auto isSecondOfPair = [&](std::size_t i) { return i < text.size() && (text[i] & 0xFC00) == 0xDC00; };
    const auto measureEach = [&](auto widthOf) {
        float end = 0;
        for (std::size_t i = 0; i < text.size(); ++i) {
            if (!isSecondOfPair(i)) end += widthOf(i);
            ends.push_back(end / scale);
        }
    };

    if (isFile()) {
        const auto atlas =
            FontAtlasCache::getFontAtlasTTF({.fontFilePath = name, .fontSize = int(size), .outlineSize = outlineSize});
        measureEach([&](std::size_t i) {
            const char32_t character =
                isSecondOfPair(i + 1) ? 0x10000 + ((text[i] & 0x3FF) << 10 | (text[i + 1] & 0x3FF)) : text[i];
            const Glyph* glyph = atlas ? atlas->getGlyph(character) : nullptr;
            return glyph ? glyph->advance : 0;
        });
    } else {
        std::string utf8;
        StringUtils::UTF16ToUTF8(text, utf8);
        const auto widths = Device::measureText(utf8, name, size * scale);
        std::size_t character = 0;
        measureEach([&](std::size_t) { return character < widths.size() ? widths[character++] : 0; });
    }
    return ends;
}

void copyText(const Label& from, Label& to)
{
    to.setString(from.getString());
    to.setDimensions(from.getDimensions().width, from.getDimensions().height);
    to.setAlignment(from.getHorizontalAlignment(), from.getVerticalAlignment());
    to.setColor(from.getColor());
    to.setTextColor(from.getTextColor());
    to.setTextSpriteShader(from.getTextSpriteShader());
    const auto outline = from.getFontDefinition().stroke;
    if (outline.enabled) to.enableOutline(Color4B(outline.color), int(outline.size));
}

}
