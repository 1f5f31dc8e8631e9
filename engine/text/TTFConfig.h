#pragma once

#include <string>

namespace cc {

enum class GlyphCollection { DYNAMIC, NEHE, ASCII, CUSTOM };

/// How a label is to draw the letters of a font file.
struct TTFConfig {
    std::string fontFilePath{};
    int fontSize = 12;
    GlyphCollection glyphs = GlyphCollection::DYNAMIC;   // what is drawn ahead; the rest follows when it is needed
    std::string customGlyphs{};
    bool distanceFieldEnabled = false;   // stays sharp at any scale
    int outlineSize = 0;
};

}
