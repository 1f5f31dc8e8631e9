#pragma once

#include "engine/text/Label.h"

#include <string_view>

namespace cc {

/// What a text is written in: a font file, or a font of the system.
struct TextFont {
    std::string name;
    float size;

    bool operator==(const TextFont&) const = default;
    bool isFile() const;
    void applyTo(Label& label) const;

    /// The width of each in points, for a text that stands in one line. No label is made for that.
    std::vector<float> measureCharacters(std::u16string_view line, int outlineSize = 0) const;
};

}
