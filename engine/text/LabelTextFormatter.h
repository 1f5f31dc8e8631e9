#pragma once

#include "engine/text/TextStyle.h"

#include <string>
#include <string_view>
#include <vector>

namespace cc {

class FontAtlas;
struct Glyph;

/// Where the letters of a text stand. All lengths are in pixels, and y grows upwards.
struct TextLayout {
    struct Letter {
        const Glyph* glyph = nullptr;   // null for what takes no room, such as a line feed
        Vec2 position;                  // its upper left corner
    };

    std::u16string text{};           // with the line feeds that wrapping puts in
    std::vector<Letter> letters{};   // one a unit of the text, as far as the height goes
    Size size{};
};

/// Breaks a text into lines and places its letters.
class LabelTextFormatter {
public:
    /// Fills the layout of the text that it holds.
    static void layOut(TextLayout& layout, FontAtlas& font, const TextStyle& style);
    /// Where the units of a text stand in it, and where the next one would: y goes down from the top of the box.
    static std::vector<Rect> locate(std::u16string_view text, FontAtlas& font, const TextStyle& style);
    /// How far each character moves the pen.
    static std::vector<float> measure(std::u16string_view line, FontAtlas& font);
    static int countLines(std::u16string_view text);   // a line feed at the end begins no other one
};

}
