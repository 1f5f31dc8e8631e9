// Functions for parsing plain text. Those that begin with "take" remove a piece from the front of the text.
#pragma once

#include <algorithm>
#include <charconv>
#include <string_view>

namespace cc {

inline constexpr std::string_view whiteSpace = " \t\r\n\v\f";
inline constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";   // some editors write it at the start of a file

/// The text without white space at both ends.
inline std::string_view trim(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
    return text.substr(0, text.find_last_not_of(whiteSpace) + 1);
}

/// Removes and returns the text before the first separator, and removes that separator. Takes all text when there is
/// none.
inline std::string_view takeUntil(std::string_view& text, std::string_view separators)
{
    const std::string_view piece = text.substr(0, text.find_first_of(separators));
    text.remove_prefix(std::min(piece.size() + 1, text.size()));
    return piece;
}

/// Removes and returns the next word. Empty when only white space is left.
inline std::string_view takeWord(std::string_view& text)
{
    text = trim(text);
    return takeUntil(text, whiteSpace);
}

/// The decimal number at the start of the text. 0 when there is none, or when it is too large for an int.
inline int leadingInt(std::string_view text)
{
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}
