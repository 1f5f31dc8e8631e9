// Creates textures from texts. These functions are here because engine/renderer can't use fonts.
#include "engine/math/View.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/text/FontDefinition.h"
#include "engine/text/SystemText.h"

namespace cc {

bool Texture2D::initWithString(const std::string& text, const std::string& fontName, float fontSize,
    const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment)
{
    FontDefinition definition;
    definition.fontName = fontName;
    definition.fontSize = fontSize;
    definition.dimensions = dimensions;
    definition.horizontalAlignment = hAlignment;
    definition.verticalAlignment = vAlignment;
    return initWithString(text, definition);
}

bool Texture2D::initWithString(const std::string& text, const FontDefinition& definition)
{
    if (text.empty()) return false;
    const TextStyle style{
        .systemFontName = definition.fontName,
        .systemFontSize = float(definition.fontSize),
        .dimensions = definition.dimensions,
        .hAlignment = definition.horizontalAlignment,
        .vAlignment = definition.verticalAlignment,
        .textColor = Color4B(definition.fillColor),
        .effectColor = Color4B(definition.stroke.color),
        .outlineSize = definition.stroke.enabled ? definition.stroke.size : 0,
    };
    const auto picture = layOutText(text, style.scaledBy(View::scale));
    if (!picture) return false;
    const auto bitmap = picture->paint();
    return initWithPremultipliedData(bitmap.rgba, bitmap.width, bitmap.height);
}

}
