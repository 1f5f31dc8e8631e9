#pragma once

#include "engine/text/FontDefinition.h"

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

/// What a text is to fit into, in pixels.
struct TextBox {
    Size dimensions{};        // 0 for as much as the text needs
    float maxLineWidth = 0;   // 0 for lines as long as they are written
    TextHAlignment hAlignment = TextHAlignment::LEFT;
    TextVAlignment vAlignment = TextVAlignment::TOP;
    bool breakWithoutSpace = false;
    bool clipMargin = false;   // leaves out the room above the letters of the first line and below those of the last
};

/// Breaks a text into lines and places its letters.
class LabelTextFormatter {
public:
    /// Fills the layout of the text that it holds.
    static void layOut(TextLayout& layout, FontAtlas& font, const TextBox& box);
    /// Where the units of a text stand in it, and where the next one would: y goes down from the top of the box.
    static std::vector<Rect> locate(std::u16string_view text, FontAtlas& font, const TextBox& box);
    /// How far each character moves the pen.
    static std::vector<float> measure(std::u16string_view line, FontAtlas& font);
    static int countLines(std::u16string_view text);   // a line feed at the end begins no other one
};

}
