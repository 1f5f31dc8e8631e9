#include "engine/text/SystemText.h"

#include "engine/text/TextStyle.h"

#include <algorithm>

namespace cc {

namespace {

platform::TextRenderer& renderer() { return platform::Platform::getInstance()->textRenderer(); }

platform::Color channels(const Color4B& color) { return {color.r, color.g, color.b}; }

int pixels(float length) { return length > 0 ? int(std::min(length, 1e6f)) : 0; }

platform::TextStyle forPlatform(const TextStyle& style)
{
    using Style = platform::TextStyle;
    // All fields are named here, so that a new field doesn't compile until it is passed on to system fonts.
    const auto& [fontName, fontSize, dimensions, maxLineWidth, hAlignment, vAlignment, breakWithoutSpace, clipMargin,
        textColor, effectColor, outlineSize] = style;
    return {
        .font = fontName,
        .size = fontSize,
        .width = pixels(dimensions.width),
        .height = pixels(dimensions.height),
        // Both enumerations have the same order. Scripts may send any number.
        .horizontal = Style::Horizontal(std::min(unsigned(hAlignment), 2u)),
        .vertical = Style::Vertical(std::min(unsigned(vAlignment), 2u)),
        .fill = channels(textColor),
        .stroke = channels(effectColor),
        .strokeSize = outlineSize,
    };
}

}

std::unique_ptr<platform::TextPicture> layOutText(const std::string& text, const TextStyle& style)
{
    if (unsigned(style.vAlignment) > 2) return nullptr;
    return renderer().layOut(text, forPlatform(style));
}

std::vector<platform::CharacterBox> locateText(const std::string& text, const TextStyle& style)
{
    return renderer().locate(text, forPlatform(style));
}

}
