#pragma once

#include "engine/base/Data.h"

#include <string>
#include <string_view>

namespace cc {

extern const std::string STD_STRING_EMPTY;

namespace StringUtils {

/// In the manner of printf, cut at 102,399 characters.
[[gnu::format(printf, 1, 2)]] std::string format(const char* format, ...);

// False for malformed text: then the UTF-16 stays as it was, and the UTF-8 becomes empty.
bool UTF8ToUTF16(std::string_view utf8, std::u16string& utf16);
bool UTF16ToUTF8(std::u16string_view utf16, std::string& utf8);   // in either byte order, when a mark tells it

void appendCharacter(std::string& utf8, char32_t character);

// For text that is to be shown whatever its bytes are.
void decodeUTF8(std::string_view utf8, std::u16string& utf16);   // U+FFFD stands for what is malformed
std::ptrdiff_t countCharacters(std::string_view utf8);
std::string_view firstCharacters(std::string_view utf8, std::ptrdiff_t count);

bool isUnicodeSpace(char16_t character);
bool isCJKUnicode(char16_t character);   // a line may break beside it
bool isInvisible(char32_t character);    // it only tells how to break or to direct what is around it
char16_t capitalOf(char16_t letter);     // in any script; itself where there is none
// A character above U+FFFF takes two units.
constexpr bool isFirstOfPair(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
constexpr bool isSecondOfPair(char16_t unit) { return (unit & 0xFC00) == 0xDC00; }
void trimUTF16Vector(std::u16string& text);   // drops the white space at its end
std::ptrdiff_t getIndexOfLastNotChar16(std::u16string_view text, char16_t character);   // -1 when there is none

std::string folderOf(const std::string& path);   // with its last slash; empty without one

}

/// Skips what is no base64, such as line breaks. Without bytes, not even none, when the end is malformed.
Data base64Decode(std::string_view text);

}
