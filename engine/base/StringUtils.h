#pragma once

#include "engine/base/Data.h"

#include <string>
#include <string_view>

namespace cc {

extern const std::string STD_STRING_EMPTY;

namespace StringUtils {

/// Formats like printf. The result is cut at 102,399 characters.
[[gnu::format(printf, 1, 2)]] std::string format(const char* format, ...);

/// Returns false for malformed text, and then leaves utf16 unchanged.
bool UTF8ToUTF16(std::string_view utf8, std::u16string& utf16);
/// Returns false for malformed text, and then empties utf8. A byte order mark may select either byte order.
bool UTF16ToUTF8(std::u16string_view utf16, std::string& utf8);

void appendCharacter(std::string& utf8, char32_t character);

// These functions accept malformed UTF-8, for text that must be shown in any case.
void decodeUTF8(std::string_view utf8, std::u16string& utf16);   // replaces each malformed character by U+FFFD
std::ptrdiff_t countCharacters(std::string_view utf8);
std::string_view firstCharacters(std::string_view utf8, std::ptrdiff_t count);

bool isUnicodeSpace(char32_t character);
bool isCJKUnicode(char16_t character);   // a line may break before and after such a character
bool isInvisible(char32_t character);   // a format character without a glyph, such as a soft hyphen or a direction mark
char16_t capitalOf(char16_t letter);    // in any script; the letter itself when it has no capital
// UTF-16 stores a character above U+FFFF as a pair of units.
constexpr bool isFirstOfPair(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
constexpr bool isSecondOfPair(char16_t unit) { return (unit & 0xFC00) == 0xDC00; }
void trimUTF16Vector(std::u16string& text);   // removes white space at the end
std::ptrdiff_t getIndexOfLastNotChar16(std::u16string_view text, char16_t character);   // -1 when there is none

std::string folderOf(const std::string& path);   // up to the last slash, which is included; empty without a slash

}

/// Skips characters that aren't base64, such as line breaks. If the end is malformed, getBytes() of the result is null.
Data base64Decode(std::string_view text);

}
