#pragma once

#include "engine/text/Font.h"

#include <memory>
#include <string>
#include <unordered_map>

namespace cc {

/// The contents of a .fnt file, which describes a bitmap font. The file is text or binary.
struct BMFontConfiguration {
    /// Null if the file has no glyphs, no textures or no line height.
    static std::shared_ptr<const BMFontConfiguration> create(const std::string& fntFile);

    int commonHeight = 0;   // line height in pixels
    std::unordered_map<char32_t, Glyph> glyphs;
    std::unordered_map<std::uint64_t, int> kernings;
    std::vector<std::string> atlasNames;   // path of each page's texture

    static std::uint64_t kerningKey(unsigned first, unsigned second) { return std::uint64_t(first) << 32 | second; }
};

}
