#include "engine/base/StringUtils.h"

#include "engine/base/Unicode.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdarg>
#include <cstdio>
#include <cwctype>
#include <functional>
#include <optional>

namespace cc {

const std::string STD_STRING_EMPTY;

namespace StringUtils {

std::string format(const char* format, ...)
{
    constexpr int longest = 102399;
    va_list arguments, again;
    va_start(arguments, format);
    va_copy(again, arguments);
    char small[256];
    const int length = std::clamp(std::vsnprintf(small, sizeof small, format, arguments), 0, longest);
    std::string text(small, std::min<std::size_t>(length, sizeof small - 1));
    if (text.size() < std::size_t(length)) {
        text.resize(length);
        std::vsnprintf(text.data(), length + 1, format, again);
    }
    va_end(again);
    va_end(arguments);
    return text;
}

namespace {

bool isSurrogate(char32_t character) { return character >= 0xD800 && character < 0xE000; }

/// Removes the first character from the text and returns it. Does nothing and returns none when it is malformed.
std::optional<char32_t> takeCharacter(std::string_view& utf8)
{
    const auto first = static_cast<unsigned char>(utf8[0]);
    const std::size_t length = first < 0x80 ? 1 : std::countl_one(first);
    if ((length == 1 && first >= 0x80) || length > 4 || length > utf8.size()) return {};

    char32_t character = length == 1 ? first : first & 0x7F >> length;
    for (const unsigned char next : utf8.substr(1, length - 1)) {
        if (next >> 6 != 0b10) return {};
        character = character << 6 | (next & 0x3F);
    }
    // Reject overlong forms: they could hide a character, such as a slash, from code that searches for it.
    static constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    if (character < smallest[length] || character > 0x10FFFF || isSurrogate(character)) return {};
    utf8.remove_prefix(length);
    return character;
}

void appendCharacter(std::u16string& utf16, char32_t character)
{
    if (character >= 0x10000) {
        utf16 += char16_t(0xD7C0 + (character >> 10));
        character = 0xDC00 | (character & 0x3FF);
    }
    utf16 += char16_t(character);
}

bool continuesCharacter(char byte) { return (byte & 0xC0) == 0x80; }

}

void appendCharacter(std::string& utf8, char32_t character)
{
    if (character < 0x80) {
        utf8 += char(character);
        return;
    }
    const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    utf8 += char(0xFF00 >> (following + 1) | character >> 6 * following);
    for (int i = following - 1; i >= 0; --i) utf8 += char(0x80 | (character >> 6 * i & 0x3F));
}

bool UTF8ToUTF16(std::string_view utf8, std::u16string& utf16)
{
    std::u16string result;
    result.reserve(utf8.size());
    while (!utf8.empty() && utf8[0] != 0) {
        const auto character = takeCharacter(utf8);
        if (!character) return false;
        appendCharacter(result, *character);
    }
    utf16 = std::move(result);
    return true;
}

bool UTF16ToUTF8(std::u16string_view utf16, std::string& utf8)
{
    const bool swapped = utf16.starts_with(u'\uFFFE');
    auto unit = [&](std::size_t i) { return char16_t(swapped ? utf16[i] << 8 | utf16[i] >> 8 : utf16[i]); };

    utf8.clear();
    for (std::size_t i = !utf16.empty() && unit(0) == 0xFEFF; i < utf16.size(); ++i) {
        char32_t character = unit(i);
        if (isSurrogate(character)) {
            const char32_t low = ++i < utf16.size() ? unit(i) : 0;
            if (isSecondOfPair(character) || !isSecondOfPair(low)) {
                utf8.clear();
                return false;
            }
            character = 0x10000 + ((character & 0x3FF) << 10 | (low & 0x3FF));
        }
        appendCharacter(utf8, character);
    }
    return true;
}

void decodeUTF8(std::string_view utf8, std::u16string& utf16)
{
    // Copy the ASCII characters at the start without decoding them. Most texts have no others.
    const auto end = std::ranges::find_if(utf8, [](unsigned char byte) { return byte == 0 || byte >= 0x80; });
    const std::size_t length = end - utf8.begin();
    utf16.resize(length);
    std::copy(utf8.begin(), end, utf16.begin());
    utf8.remove_prefix(length);
    while (!utf8.empty() && utf8[0] != 0) {
        const auto character = takeCharacter(utf8);
        appendCharacter(utf16, character.value_or(0xFFFD));
        if (character) continue;
        do utf8.remove_prefix(1);
        while (!utf8.empty() && continuesCharacter(utf8[0]));
    }
}

std::ptrdiff_t countCharacters(std::string_view utf8)
{
    return std::ranges::count_if(utf8, std::not_fn(continuesCharacter));
}

std::string_view firstCharacters(std::string_view utf8, std::ptrdiff_t count)
{
    std::size_t end = 0;
    for (; end < utf8.size(); ++end) {
        if (continuesCharacter(utf8[end])) continue;
        if (count <= 0) break;
        --count;
    }
    return utf8.substr(0, end);
}

namespace {

struct Range {
    char32_t first, last;
};
bool isWithin(std::span<const Range> inOrder, char32_t character)
{
    const auto range = std::ranges::find_if(inOrder, [=](Range range) { return character <= range.last; });
    return range != inOrder.end() && character >= range->first;
}

}

bool isUnicodeSpace(char32_t character)
{
    static constexpr Range spaces[] = {{0x9, 0xD}, {0x20, 0x20}, {0x85, 0x85}, {0xA0, 0xA0}, {0x1680, 0x1680},
        {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000}};
    return isWithin(spaces, character);
}

bool isCJKUnicode(char16_t character)
{
    static constexpr Range ranges[] = {
        {0x2E80, 0x2FDF}, {0x2FF0, 0x9FBF}, {0xAC00, 0xD7AF}, {0xF900, 0xFAFF}, {0xFE30, 0xFE4F}};
    return isWithin(ranges, character);
}

bool isInvisible(char32_t character)
{
    static constexpr Range ranges[] = {{0xAD, 0xAD}, {0x61C, 0x61C}, {0x180B, 0x180E}, {0x200B, 0x200F},
        {0x202A, 0x202E}, {0x2060, 0x206F}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xE0000, 0xE0FFF}};
    return isWithin(ranges, character);
}

char16_t capitalOf(char16_t letter)
{
    // Use title case, not upper case: Georgian uses capitals only for whole words, and fonts often lack them.
    static const wctrans_t capital = unicodeLocale() ? wctrans_l("totitle", unicodeLocale()) : wctrans_t();
    return capital ? towctrans_l(letter, capital, unicodeLocale()) : std::towupper(letter);
}

void trimUTF16Vector(std::u16string& text)
{
    while (!text.empty() && isUnicodeSpace(text.back())) text.pop_back();
}

std::ptrdiff_t getIndexOfLastNotChar16(std::u16string_view text, char16_t character)
{
    return std::ptrdiff_t(text.find_last_not_of(character));
}

std::string folderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

}

namespace {

constexpr auto base64Values = [] {
    std::array<signed char, 256> values;
    values.fill(-1);
    signed char value = 0;
    for (unsigned char digit : std::string_view("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"))
        values[digit] = value++;
    return values;
}();

}

Data base64Decode(std::string_view text)
{
    const auto end = text.find('=');
    Data data = Data::withSize(std::min(end, text.size()) / 4 * 3 + 3);
    if (data.isNull()) return data;

    unsigned char* out = data.getBytes();
    std::uint32_t bits = 0;
    int digits = 0;
    for (const unsigned char digit : text.substr(0, end)) {
        if (base64Values[digit] < 0) continue;
        bits = bits << 6 | base64Values[digit];
        if (++digits < 4) continue;
        for (int shift : {16, 8, 0}) *out++ = bits >> shift;
        digits = 0;
    }
    if (end != text.npos) {   // without a '=', an incomplete group at the end is dropped
        if (digits == 1) return {};
        bits <<= 6 * (4 - digits);
        if (digits >= 2) *out++ = bits >> 16;
        if (digits == 3) *out++ = bits >> 8;
    }
    data.shrink(out - data.getBytes());
    return data;
}

}
