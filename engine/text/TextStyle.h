#pragma once

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

#include <cmath>
#include <string>

namespace cc {

enum class TextHAlignment { LEFT, CENTER, RIGHT };
enum class TextVAlignment { TOP, CENTER, BOTTOM };

/// How a text looks in any kind of font. A label has lengths in points; fonts get them in pixels.
struct TextStyle {
    std::string systemFontName = "Helvetica";   // a family, or a font file of the game
    float systemFontSize = 12;

    Size dimensions{};        // of the box; 0 for as much as the text needs
    float maxLineWidth = 0;   // 0 for no limit. System fonts ignore it, and break lines at the width of the box.
    TextHAlignment hAlignment = TextHAlignment::LEFT;
    TextVAlignment vAlignment = TextVAlignment::TOP;
    bool breakWithoutSpace = false;   // not for system fonts, like clipMargin
    bool clipMargin = false;          // leaves out the space above the first line's letters and below the last line's

    Color4B textColor = Color4B::WHITE;
    Color4B effectColor = Color4B::BLACK;   // of the outline or glow
    float outlineSize = 0;

    TextStyle scaledBy(float scale) const
    {
        TextStyle scaled = *this;
        scaled.systemFontSize = std::trunc(std::trunc(systemFontSize) * scale);   // system fonts have whole sizes
        scaled.dimensions = dimensions * scale;
        scaled.maxLineWidth = maxLineWidth * scale;
        scaled.outlineSize = outlineSize * scale;
        return scaled;
    }
};

}
