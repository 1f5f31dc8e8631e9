#pragma once

#include "engine/math/Color.h"

#include <string>

namespace cc {

enum class TextHAlignment { LEFT, CENTER, RIGHT };
enum class TextVAlignment { TOP, CENTER, BOTTOM };

/// How a text is to look that the system's fonts draw.
struct FontDefinition {
    std::string fontName;   // a family, or a font file of the game
    int fontSize = 0;
    TextHAlignment horizontalAlignment = TextHAlignment::CENTER;
    TextVAlignment verticalAlignment = TextVAlignment::TOP;
    Size dimensions{};   // 0 for as much as the text needs
    Color3B fillColor = Color3B::WHITE;
    struct {
        bool enabled = false;
        Size offset;
        float blur = 0, opacity = 0;
    } shadow{};
    struct {
        bool enabled = false;
        Color3B color = Color3B::BLACK;
        float size = 0;
    } stroke{};

    FontDefinition scaledBy(float scale) const
    {
        FontDefinition scaled = *this;
        scaled.fontSize = fontSize * scale;
        scaled.dimensions = dimensions * scale;
        scaled.stroke.size = stroke.size * scale;
        return scaled;
    }
};

}
