#pragma once

#include "engine/2d/text/Label.h"

#include <string_view>

namespace cc::ui {

/// What a text is written in: a font file, or a font of the system.
struct TextFont {
    std::string name;
    float size;

    bool isFile() const;
    void applyTo(Label& label) const;
    /// Where each unit of a text ends when all of it stands in one line. Nothing is drawn for that.
    std::vector<float> measure(std::u16string_view text, int outlineSize = 0) const;
};

/// Makes a label in the same font show the same text in the same way.
void copyText(const Label& from, Label& to);

}
