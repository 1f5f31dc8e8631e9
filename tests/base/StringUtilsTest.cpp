#include "engine/base/StringUtils.h"

#include <gtest/gtest.h>

namespace cc::StringUtils {

TEST(Text, FormatsTextsUpToTheMaximumLength)
{
    EXPECT_EQ(format("%d%s", 5, "x"), "5x");
    for (int length : {0, 255, 256, 5000, 102399}) EXPECT_EQ(format("%*s", length, ""), std::string(length, ' '));
    EXPECT_EQ(format("%*s", 200000, "").size(), 102399u);
}

TEST(Text, ConvertsBetweenUtf8AndUtf16)
{
    const std::pair<std::string, std::u16string> texts[] = {
        {"", u""},
        {"a\u00E9\u4E2D", u"a\u00E9\u4E2D"},
        {"\U0001F600!", u"\U0001F600!"},
        {"\uFFFF\U0010FFFF", u"\uFFFF\U0010FFFF"},
    };
    for (auto& [utf8, utf16] : texts) {
        std::u16string wide = u"old";
        std::string narrow = "old";
        EXPECT_TRUE(UTF8ToUTF16(utf8, wide));
        EXPECT_EQ(wide, utf16);
        EXPECT_TRUE(UTF16ToUTF8(utf16, narrow));
        EXPECT_EQ(narrow, utf8);
    }
}

TEST(Text, RejectsMalformedUnicode)
{
    for (auto* utf8 : {"\xFF", "a\x80", "\xE4\xB8", "\xC0\xAF", "\xE0\x80\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80",
             "\xC3(", "\xF8\x88\x80\x80\x80"}) {
        std::u16string wide = u"old";
        EXPECT_FALSE(UTF8ToUTF16(utf8, wide)) << utf8;
        EXPECT_EQ(wide, u"old");
    }
    for (auto& utf16 : {std::u16string{0xD800}, {u'a', 0xDC00}, {0xD800, u'a'}, {0xDC00, 0xD800}}) {
        std::string narrow = "old";
        EXPECT_FALSE(UTF16ToUTF8(utf16, narrow));
        EXPECT_EQ(narrow, "");
    }
}

TEST(Text, ReplacesMalformedUnicode)
{
    for (auto [utf8, shown] : {std::pair("\u00E9\U0001F600", u"\u00E9\U0001F600"), {"a\xE4\xB8", u"a\uFFFD"},
             {"\xE4\xB8"
              "b",
                 u"\uFFFD"
                 "b"},
             {"\x80\x80(", u"\uFFFD("}, {"\xFF\xFF", u"\uFFFD\uFFFD"}, {"", u""}}) {
        std::u16string wide = u"old";
        decodeUTF8(utf8, wide);
        EXPECT_EQ(wide, shown) << utf8;
    }
    std::u16string wide;
    decodeUTF8({"a\0b", 3}, wide);
    EXPECT_EQ(wide, u"a");
}

TEST(Text, CountsCharacters)
{
    const std::string_view text = "a\u00E9\u4E2D\U0001F600";
    EXPECT_EQ(countCharacters(text), 4);
    for (auto [count, bytes] : {std::pair(-1, 0), {0, 0}, {1, 1}, {2, 3}, {3, 6}, {4, 10}, {9, 10}})
        EXPECT_EQ(firstCharacters(text, count).size(), std::size_t(bytes)) << count;
}

TEST(Text, DetectsByteOrderMarks)
{
    std::string text;
    EXPECT_TRUE(UTF16ToUTF8(u"\uFEFFab", text));
    EXPECT_EQ(text, "ab");
    EXPECT_TRUE(UTF16ToUTF8({u"\uFFFE\u6100\u2D4E", 3}, text));
    EXPECT_EQ(text, "a\u4E2D");
}

TEST(Text, FindsCJKCharactersAndTrailingSpaces)
{
    for (char16_t c : {u'\u4E00', u'\uAC00', u'\u3042', u'\u9FBF'}) EXPECT_TRUE(isCJKUnicode(c)) << int(c);
    for (char16_t c : {u'A', u'\u9FC0', u'\uFF01', u'\u2FE0'}) EXPECT_FALSE(isCJKUnicode(c)) << int(c);

    for (auto [text, trimmed] : {std::pair(u"ab \t\u3000", u"ab"), {u"a b", u"a b"}, {u"   ", u""}, {u"", u""}}) {
        std::u16string result = text;
        trimUTF16Vector(result);
        EXPECT_EQ(result, trimmed);
    }
    EXPECT_EQ(getIndexOfLastNotChar16(u"xyy", u'y'), 0);
    EXPECT_EQ(getIndexOfLastNotChar16(u"yy", u'y'), -1);
    EXPECT_EQ(getIndexOfLastNotChar16(u"", u'y'), -1);
}

TEST(Text, DecodesBase64)
{
    for (auto [text, decoded] : {std::pair("TWFu", "Man"), {"TWE=", "Ma"}, {"TQ==", "M"}, {"TW\nFu\r\n", "Man"},
             {"TWF", ""}, {"TWFuTW=ignored", "ManM"}, {"", ""}, {"=", ""}}) {
        const Data data = base64Decode(text);
        EXPECT_EQ(data.text(), decoded) << text;
        EXPECT_TRUE(data.getBytes()) << text;
    }
    EXPECT_FALSE(base64Decode("TWFuT=").getBytes());
}

}
