#pragma once

#include "engine/math/Color.h"

#include <string>
#include <string_view>
#include <vector>

namespace cc::ui {

/// How a piece of a marked-up text looks.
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

/// Reads a text with tags such as <color=FF0000FF>, </color>, <u>, <link="url"> and <br>. Each changes the style of what
/// follows, and its closing tag takes it back to that of the beginning. What is no tag is text.
std::vector<MarkupPiece> parseMarkup(std::string_view markup, const MarkupStyle& start);

}
