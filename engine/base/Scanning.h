// For readers of plain text: each function takes a piece off the front of a view, or looks at such a piece.
#pragma once

#include <algorithm>
#include <charconv>
#include <string_view>

namespace cc {

inline constexpr std::string_view whiteSpace = " \t\r\n\v\f";
inline constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";   // some editors begin a file with it

/// Without the white space at both ends.
inline std::string_view trim(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
    return text.substr(0, text.find_last_not_of(whiteSpace) + 1);
}

/// What stands before the first of these separators, which goes too. Everything when there is none.
inline std::string_view takeUntil(std::string_view& text, std::string_view separators)
{
    const std::string_view piece = text.substr(0, text.find_first_of(separators));
    text.remove_prefix(std::min(piece.size() + 1, text.size()));
    return piece;
}

/// Empty when only white space is left.
inline std::string_view takeWord(std::string_view& text)
{
    text = trim(text);
    return takeUntil(text, whiteSpace);
}

/// The decimal number that the text starts with. 0 when there is none, or it is too large.
inline int leadingInt(std::string_view text)
{
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}
