#pragma once

#include "engine/text/TextStyle.h"

#include <string>
#include <string_view>
#include <vector>

namespace cc {

class FontAtlas;
struct Glyph;

/// The positions of the letters of a text. All lengths are in pixels, and y points up.
struct TextLayout {
    struct Letter {
        const Glyph* glyph = nullptr;   // null for a character without a glyph, such as a line feed
        Vec2 position;                  // its upper left corner
    };

    std::u16string text{};           // with the line feeds that wrapping adds
    std::vector<Letter> letters{};   // one for each UTF-16 unit, up to the last visible line
    Size size{};
};

/// Breaks a text into lines and places its letters.
class LabelTextFormatter {
public:
    /// Lays out `layout.text`.
    static void layOut(TextLayout& layout, FontAtlas& font, const TextStyle& style);
    /// The box of each UTF-16 unit, and a last one for the end of the text. y points down from the top of the text's
    /// box.
    static std::vector<Rect> locate(std::u16string_view text, FontAtlas& font, const TextStyle& style);
    /// How far each character moves the pen, with kerning.
    static std::vector<float> measure(std::u16string_view line, FontAtlas& font);
    static int countLines(std::u16string_view text);   // a line feed at the end doesn't start another line
};

}
