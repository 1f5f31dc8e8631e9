#pragma once

#include "engine/math/Color.h"

#include <string>
#include <string_view>
#include <vector>

namespace cc::ui {

/// The look of a piece of text.
struct MarkupStyle {
    std::string font;
    float fontSize = 0;
    Color4B color = Color4B::WHITE;
    int outline = -1;
    Color4B outlineColor{};
    bool shadow = false;
    std::string link{};
    bool underline = false;
    Color4B underlineColor{};
};

struct MarkupPiece {
    enum Kind { text, image, lineBreak, lineFeed } kind;
    std::string content{};   // the text, or the file of the image
    MarkupStyle style{};
};

/// Splits a text with tags such as <color=FF0000FF>, </color>, <u>, <link="url"> and <br> into pieces. A tag changes
/// the style of the text behind it. Its closing tag restores that part of the start style. Of an unknown tag, only the
/// `<` is removed.
std::vector<MarkupPiece> parseMarkup(std::string_view markup, const MarkupStyle& start);

}
