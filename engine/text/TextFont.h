#pragma once

#include "engine/text/Label.h"

#include <string_view>

namespace cc {

/// The font of a text: a font file or a system font, and its size in points.
struct TextFont {
    std::string name;
    float size;

    bool operator==(const TextFont&) const = default;
    bool isFile() const;
    void applyTo(Label& label) const;

    /// The width of each character of a line, in points. Faster than asking a label.
    std::vector<float> measureCharacters(std::u16string_view line, int outlineSize = 0) const;
};

}
