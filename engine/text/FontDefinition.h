#pragma once

#include "engine/text/TextStyle.h"

namespace cc {

/// The look of a text in a system font, which scripts pass as a table.
struct FontDefinition {
    std::string fontName;   // a family, or a font file of the game
    int fontSize = 0;
    TextHAlignment horizontalAlignment = TextHAlignment::CENTER;
    TextVAlignment verticalAlignment = TextVAlignment::TOP;
    Size dimensions{};   // 0 for as much as the text needs
    Color3B fillColor = Color3B::WHITE;
    struct {
        bool enabled = false;
        Size offset;
        float blur = 0, opacity = 0;
    } shadow{};
    struct {
        bool enabled = false;
        Color3B color = Color3B::BLACK;
        float size = 0;
    } stroke{};
};

}
