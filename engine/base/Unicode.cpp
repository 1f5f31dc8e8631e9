#include "engine/base/Unicode.h"

#include "engine/base/StringUtils.h"

#include <algorithm>
#include <cwctype>

namespace cc {

locale_t unicodeLocale()
{
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

namespace {

constexpr char16_t joiner = 0x200D;

/// Whether the character belongs to the one before it.
bool isMark(char32_t character)
{
    static const wctype_t combining = unicodeLocale() ? wctype_l("combining", unicodeLocale()) : wctype_t();
    if (combining && iswctype_l(character, combining, unicodeLocale())) return true;

    constexpr struct {
        char32_t first, last;
    } others[]{
        {0xE33, 0xE33}, {0xEB3, 0xEB3},       // the vowel "am" of Thai and Lao
        {0x1160, 0x11FF}, {0xD7B0, 0xD7FB},   // vowels and last consonants of Korean syllables
        {joiner, joiner},                     // joins two emojis to one
        {0x1F3FB, 0x1F3FF},                   // skin tones
        {0xE0020, 0xE007F},                   // letters in the flags of England, Scotland and Wales
    };
    return std::ranges::any_of(
        others, [=](auto& range) { return range.first <= character && character <= range.last; });
}

/// Whether this unit joins the next character to the one before it.
bool joins(char16_t unit, char32_t next)
{
    if (unit == joiner) return true;
    constexpr std::u16string_view viramas = u"\u094D\u09CD\u0ACD\u0B4D\u0C4D\u0D4D\u1039\u17D2";   // between consonants
    return viramas.find(unit) != viramas.npos && unicodeLocale() && iswalpha_l(next, unicodeLocale());
}

/// Two of these letters make a flag.
bool isFlagLetter(char32_t character) { return 0x1F1E6 <= character && character <= 0x1F1FF; }

char32_t characterAt(std::u16string_view text, std::size_t index)
{
    if (!StringUtils::isFirstOfPair(text[index]) || index + 1 == text.size()) return text[index];
    return 0x10000 + ((text[index] & 0x3FF) << 10 | (text[index + 1] & 0x3FF));
}

}

bool isWithinCharacter(std::u16string_view text, std::size_t index)
{
    constexpr char16_t firstMark = 0x300;
    if (index == 0 || index >= text.size() || text[index] < firstMark) return false;
    const char32_t character = characterAt(text, index);
    if (StringUtils::isSecondOfPair(character) || isMark(character) || joins(text[index - 1], character)) return true;
    std::size_t first = index;
    while (isFlagLetter(character) && first >= 2 && isFlagLetter(characterAt(text, first - 2))) first -= 2;
    return (index - first) / 2 % 2 == 1;
}

}
