#pragma once

#include <clocale>
#include <cstddef>
#include <string_view>

namespace cc {

/// Describes all characters, whatever the language of the system. Null if the system lacks it.
locale_t unicodeLocale();

/// Whether this index is inside of what readers take for one character, such as an emoji, or a letter with its marks.
bool isWithinCharacter(std::u16string_view text, std::size_t index);

}
