#pragma once

#include <string>

namespace cc {

enum class GlyphCollection { DYNAMIC, NEHE, ASCII, CUSTOM };

/// A font file, and how a label draws its letters.
struct TTFConfig {
    std::string fontFilePath{};
    int fontSize = 12;
    GlyphCollection glyphs = GlyphCollection::DYNAMIC;   // drawn in advance; other letters on first use
    std::string customGlyphs{};                          // the letters of GlyphCollection::CUSTOM
    bool distanceFieldEnabled = false;                   // stays sharp at any scale
    int outlineSize = 0;
};

}
