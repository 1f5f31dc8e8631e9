#pragma once

#include "engine/text/Font.h"

#include <memory>
#include <string>
#include <unordered_map>

namespace cc {

/// What the description of a font made of pictures says. There is a form in text and one in binary.
struct BMFontConfiguration {
    /// Null without letters or pictures.
    static std::shared_ptr<const BMFontConfiguration> create(const std::string& fntFile);

    int commonHeight = 0;   // of a line
    std::unordered_map<char32_t, Glyph> glyphs;
    std::unordered_map<std::uint64_t, int> kernings;
    std::vector<std::string> atlasNames;   // the picture of each page

    static std::uint64_t kerningKey(unsigned first, unsigned second) { return std::uint64_t(first) << 32 | second; }
};

}
