#include "engine/text/SystemText.h"

#include "engine/text/FontDefinition.h"

#include <algorithm>

namespace cc {

namespace {

platform::TextRenderer& renderer() { return platform::Platform::getInstance()->textRenderer(); }

platform::Color channels(const Color3B& color) { return {color.r, color.g, color.b}; }

int pixels(float length) { return length > 0 ? int(std::min(length, 1e6f)) : 0; }

platform::TextStyle toStyle(const FontDefinition& definition)
{
    using Style = platform::TextStyle;
    const auto& [enabled, color, size] = definition.stroke;
    return {
        .font = definition.fontName,
        .size = float(definition.fontSize),
        .width = pixels(definition.dimensions.width),
        .height = pixels(definition.dimensions.height),
        // They stand in the same order here and there; scripts may send any number.
        .horizontal = Style::Horizontal(std::min(unsigned(definition.horizontalAlignment), 2u)),
        .vertical = Style::Vertical(std::min(unsigned(definition.verticalAlignment), 2u)),
        .fill = channels(definition.fillColor),
        .stroke = channels(color),
        .strokeSize = enabled ? size : 0,
    };
}

}

std::unique_ptr<platform::TextPicture> layOutText(const std::string& text, const FontDefinition& definition)
{
    if (unsigned(definition.verticalAlignment) > 2) return nullptr;
    return renderer().layOut(text, toStyle(definition));
}

std::vector<platform::CharacterBox> locateText(const std::string& text, const FontDefinition& definition)
{
    return renderer().locate(text, toStyle(definition));
}

}
