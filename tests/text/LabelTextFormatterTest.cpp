#include "engine/text/LabelTextFormatter.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/text/FontAtlas.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

/// Has letters of 8 x 8 pixels with an advance of 10. "W" is three times as wide, "j" and "k" overlap the letters
/// beside them, and "?" is missing.
class FakeFont : public Font {
public:
    explicit FakeFont(float lineHeight) : Font("fake.ttf", Ink::PICTURE) { _lineHeight = lineHeight; }

    bool getGlyph(char32_t character, Glyph& glyph, GlyphPicture&) override
    {
        const int width = character == 'W' ? 30 : 10;
        glyph.index = character;
        glyph.advance = width;
        glyph.offset = {character == 'j' ? -2.0f : 1.0f, 1};
        if (character != ' ') glyph.cell = Rect(0, 0, character == 'k' ? width : width - 2, 8);
        return character != '?' && character >= ' ';
    }
    int getKerning(const Glyph& first, const Glyph& second) const override
    {
        return first.index == 'A' && second.index == 'V' ? -3 : 0;
    }
};

TextLayout layOut(const char* text, const TextStyle& style, float lineHeight = 10)
{
    static std::vector<std::unique_ptr<FontAtlas>> fonts;   // kept, because layouts point to their glyphs
    fonts.push_back(std::make_unique<FontAtlas>(std::make_unique<FakeFont>(lineHeight)));
    TextLayout layout;
    StringUtils::decodeUTF8(text, layout.text);
    LabelTextFormatter::layOut(layout, *fonts.back(), style);
    return layout;
}

/// Describes each line as "x y letters", with the position of its first letter.
std::string look(const TextLayout& layout)
{
    std::string look;
    bool lineStarts = true;
    for (std::size_t i = 0; i < layout.letters.size(); ++i) {
        const auto& [glyph, position] = layout.letters[i];
        std::string letter;
        StringUtils::UTF16ToUTF8({&layout.text[i], 1}, letter);
        if (letter == "\n") look += " / ";
        else if (std::exchange(lineStarts, false)) look += StringUtils::format("%g %g ", position.x, position.y);
        if (letter == "\n") lineStarts = true;
        else look += letter;
    }
    return look;
}

}

TEST(LabelTextFormatter, BreaksLines)
{
    constexpr auto breakAnywhere = true;
    const struct {
        const char *what, *text, *wrapped;
        float width;
        bool breakWithoutSpace = false;
    } cases[]{
        {"at a space", "hello world", "hello\nworld", 60},
        {"not where there is space", "hello world", "hello world", 110},
        {"not where it fits from the first ink to the last", "ab cd", "ab cd", 48},
        {"before a letter that would stand out by a pixel", "ab cd", "ab\ncd", 47},
        {"not at the text's own width", "ab k", "ab k", 40},
        {"nor at that of its longest line", "jb k cd", "jb k\ncd", 40},
        {"where the text does", "a\n\nb c", "a\n\nb\nc", 20},
        {"not inside a word", "a hello b", "a\nhello\nb", 30},
        {"inside one where that is wanted", "a hello b", "a h\nell\no b", 30, breakAnywhere},
        {"keeping a space where it may break anywhere", "ab cd", "ab \ncd", 30, breakAnywhere},
        {"between Chinese characters", "\u4F60\u597D\u4E16\u754C", "\u4F60\u597D\n\u4E16\u754C", 20},
        {"but not before a mark, which rather stands out", "你好，世界。", "你好，\n世界。", 20},
        {"before a word that follows them", "\u4F60abc", "\u4F60\nabc", 30},
        {"before several marks as before one", "一二三！」四五", "一二\n三！」四\n五", 40},
        {"and before those that open", "一二三（「四」", "一二三\n（「四」", 50},
        {"not behind them", "一二“三”四", "一二\n“三”\n四", 30},
        {"marks of a Latin keyboard", "一二三!!四(五)", "一二\n三!!四\n(五)", 40},
        {"between quotes", "一二。”“三四", "一二。”\n“三四", 50},
        {"not beside a quote that may open or close", "一\"二三\"四", "一\"二\n三\"四", 40},
        {"between a mark and a word", "一，abc。（de）", "一，\nabc。\n（de）", 40},
        {"in a row of marks that is too long", "一。。。。。。", "一。。\n。。。\n。", 30},
        {"but not behind the only character", "一，二", "一，\n二", 10},
        {"nor in a word that is too long", "一（abcd）二", "一\n（abcd）\n二", 30},
        {"wherever it may break inside words", "a，b！cd", "a，\nb！c\nd", 30, breakAnywhere},
        {"before a quote in other languages", "say \"ab\"", "say\n\"ab\"", 50},
        {"before a word and its mark after a no-break space", "ab cd\u00A0! e", "ab\ncd\u00A0!\ne", 50},
        {"after this space if there is no other", "abc\u202F! abc\u00A0!", "abc\n!\nabc\n!", 40},
        {"or if a usual one is before it", "ab cd. \u00A0e", "ab cd.\ne", 60},
        {"before a letter with its accent", "abe\u0301e\u0301", "ab\ne\u0301\ne\u0301", 30, breakAnywhere},
        {"whatever is missing in it", "\u4F60\u597Da?b", "\u4F60\u597D\nab", 20},
        {"never before the only letter", "WW", "W\nW", 10, breakAnywhere},
        {"nor before the only Chinese one", "\u4F60\u597D", "\u4F60\n\u597D", 5},
        {"without taking blank lines away", "a\n\nhello", "a\n\nhello", 30},
        {"without leaving one behind spaces", "    hello", "hello", 50},
    };
    for (auto& test : cases) {
        const auto layout =
            layOut(test.text, {.maxLineWidth = test.width, .breakWithoutSpace = test.breakWithoutSpace});
        std::string wrapped;
        StringUtils::UTF16ToUTF8(layout.text, wrapped);
        EXPECT_EQ(test.wrapped, wrapped) << test.what;
    }
}

TEST(LabelTextFormatter, PlacesLetters)
{
    using H = TextHAlignment;
    using V = TextVAlignment;
    const struct {
        const char* what;
        const char* text;
        TextStyle style;
        const char* look;
        Size size;
        float lineHeight = 10;
    } cases[]{
        {"nothing", "", {.dimensions = {50, 50}}, "", {0, 0}},
        {"one line", "ab", {}, "1 9 ab", {20, 10}},
        {"several", "ab\ncde", {}, "1 19 ab / 1 9 cde", {30, 20}},
        {"a last line feed adds none", "ab\n", {}, "1 9 ab / ", {20, 10}},
        {"to the right", "ab\ncde", {.hAlignment = H::RIGHT}, "12 19 ab / 2 9 cde", {30, 20}},
        {"in the middle", "ab\ncde", {.hAlignment = H::CENTER}, "6 19 ab / 1 9 cde", {30, 20}},
        {"in a wider box", "ab", {.dimensions = {50, 0}, .hAlignment = H::RIGHT}, "32 9 ab", {50, 10}},
        {"behind an empty line", "\nab", {.dimensions = {50, 0}, .hAlignment = H::RIGHT}, " / 32 9 ab", {50, 20}},
        {"measured by the last letter there is", "ab?", {.dimensions = {50, 0}, .hAlignment = H::RIGHT}, "32 9 ab?",
            {50, 10}},
        {"at the top", "a\nb", {.dimensions = {0, 36}}, "1 35 a / 1 25 b", {10, 36}},
        {"halfway up", "a\nb", {.dimensions = {0, 36}, .vAlignment = V::CENTER}, "1 27 a / 1 17 b", {10, 36}},
        {"at the bottom", "a\nb", {.dimensions = {0, 36}, .vAlignment = V::BOTTOM}, "1 19 a / 1 9 b", {10, 36}},
        {"with the space after its last letter", "ab", {.maxLineWidth = 19}, "1 9 ab", {20, 10}},
        {"also where a word is too long", "abc", {.maxLineWidth = 19}, "1 9 abc", {30, 10}},
        {"only whole lines", "a\nb\nc", {.dimensions = {0, 25}, .vAlignment = V::CENTER}, "1 21 a / 1 11 b / ",
            {10, 25}},
        {"at least one line", "a\nb", {.dimensions = {0, 6}, .vAlignment = V::CENTER}, "1 7 a / ", {10, 6}},
        {"lines of broken height", "a\nb\nc", {}, "1 30 a / 1 19 b / 1 9 c", {10, 31}, 10.5f},
        {"without margins", "a\nb", {.clipMargin = true}, "1 18 a / 1 8 b", {10, 18}},
        {"closer together", "AVA", {}, "1 9 AVA", {27, 10}},
    };
    for (auto& test : cases) {
        const auto layout = layOut(test.text, test.style, test.lineHeight);
        EXPECT_EQ(test.look, look(layout)) << test.what;
        EXPECT_EQ(test.size, layout.size) << test.what;
    }
}

TEST(LabelTextFormatter, MovesOnlyPairsWithKerning)
{
    FontAtlas font(std::make_unique<FakeFont>(10));
    const auto widthOfSecond = [&](char16_t first, char16_t second) {
        return LabelTextFormatter::measure(std::u16string{first, second}, font)[1];
    };
    for (int other = 'a'; other < 5000; ++other) {
        ASSERT_EQ(7, widthOfSecond('A', 'V')) << other;
        ASSERT_EQ(10, widthOfSecond('A', other)) << other;
        ASSERT_EQ(7, widthOfSecond('A', 'V')) << other;
        ASSERT_EQ(10, widthOfSecond(other, 'V')) << other;
    }
}

TEST(LabelTextFormatter, ReportsMissingLettersAndLeavesNoGap)
{
    static std::string logged;
    setLogSink([](std::string_view line) { logged += line; });
    const auto layout = layOut("a?b\U0001F600c?\t\r", {});
    setLogSink(nullptr);
    EXPECT_EQ("WARNING: can't find letter definition in font file fake.ttf for letter: ?\n", logged) << "once";
    EXPECT_EQ(Vec2(11, 9), layout.letters[2].position);
    EXPECT_EQ(9u, layout.letters.size());   // the emoji has two units
    EXPECT_EQ(Vec2(31, 9), layout.letters[5].position);
}

TEST(LabelTextFormatter, LocatesLettersAtTheirPositions)
{
    FontAtlas font(std::make_unique<FakeFont>(10));
    constexpr std::u16string_view alphabet = u"abW  \n\u4F60?";
    unsigned random = 1;
    for (int i = 0; i < 3000; ++i) {
        TextLayout layout;
        for (int length = i % 20; length > 0; --length)
            layout.text += alphabet[((random = random * 1103515245 + 12345) >> 16) % alphabet.size()];
        const std::u16string text = layout.text;
        const TextStyle style{.dimensions = {60, 0},
            .maxLineWidth = 60,
            .hAlignment = TextHAlignment(i % 3),
            .breakWithoutSpace = i % 2 == 0};
        LabelTextFormatter::layOut(layout, font, style);
        std::vector<Vec2> corners, located;
        for (const auto& [glyph, position] : layout.letters)
            if (glyph && !glyph->isEmpty())
                corners.emplace_back(position.x - glyph->offset.x, layout.size.height - position.y - glyph->offset.y);
        const auto boxes = LabelTextFormatter::locate(text, font, style);
        ASSERT_EQ(text.size() + 1, boxes.size());
        for (std::size_t unit = 0; unit < text.size(); ++unit)
            if (!StringUtils::isUnicodeSpace(text[unit]) && text[unit] != '?') located.push_back(boxes[unit].origin);
        std::string utf8;
        StringUtils::UTF16ToUTF8(text, utf8);
        ASSERT_TRUE(corners == located) << i << ": " << utf8;
    }
}
