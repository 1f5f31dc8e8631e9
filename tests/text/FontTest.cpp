#include "engine/text/FontAtlasCache.h"
#include "engine/text/FontFNT.h"
#include "engine/text/FontFreeType.h"
#include "engine/text/Label.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/text/TextTest.h"

#include <random>

using namespace cc;

namespace {

std::string little(std::uint32_t value, int bytes)
{
    std::string text;
    for (; bytes > 0; --bytes, value >>= 8) text += char(value);
    return text;
}

std::string block(char kind, const std::string& content) { return kind + little(content.size(), 4) + content; }

/// A .fnt file with "A", with "V" on a second page, with a kerning of -2 pixels between them, and with U+10041. If a
/// reader keeps only 16 bits of a character, it takes U+10041 for "A".
const std::string textForm = R"(info face="letters" size=20 padding=1,2,3,4
common lineHeight=20 base=16 scaleW=288 scaleH=36 pages=2
page id=0 file="page.png"
page id=1 file="next.png"
chars count=3
char id=65   x=24 y=0 width=24 height=36 xoffset=-1 yoffset=2 xadvance=23 page=0 letter="A x=9"
char id=86 x=48 y=0 width=24 height=36 xoffset=0 yoffset=0 xadvance=24 page=1
char id=65601 x=0 y=0 width=1 height=1 xoffset=0 yoffset=0 xadvance=1
kernings count=1
kerning first=65 second=86 amount=-2
)";

const std::string binaryForm = [] {
    const auto glyph = [](int id, std::initializer_list<int> fields, int page = 0) {
        std::string record = little(id, 4);
        for (int field : fields) record += little(field, 2);
        return record + little(page, 2);   // no channels
    };
    return "BMF\3" + block(1, "short") + block(2, little(20, 2) + std::string(13, 0)) +
           block(3, std::string("page.png\0next.png", 18)) +
           block(4, glyph(65, {24, 0, 24, 36, -1, 2, 23}) + glyph(86, {48, 0, 24, 36, 0, 0, 24}, 1) +
                        glyph(65601, {0, 0, 1, 1, 0, 0, 1})) +
           block(5, little(65, 4) + little(86, 4) + little(-2, 2));
}();

class FontTest : public TextTest {
protected:
    FontTest()
    {
        for (const char* page : {"page.png", "next.png"})
            std::filesystem::copy_file(files->fullPathForFilename("digits.png"), folder / page);
    }

    /// Loads a .fnt file with this content, without the cache of earlier files.
    std::unique_ptr<FontFNT> pictureFont(const std::string& description)
    {
        FontFNT::purgeCachedData();
        folder.write("font.fnt", description);
        return FontFNT::create(folder / "font.fnt");
    }

    TemporaryFolder folder;
};

}

TEST_F(FontTest, ReadsTextAndBinaryDescriptions)
{
    for (auto& description : {textForm, binaryForm}) {
        const auto font = pictureFont(description);
        ASSERT_TRUE(font);
        Glyph a, v, wide;
        GlyphPicture none;
        EXPECT_TRUE(font->getGlyph('A', a, none) && font->getGlyph('V', v, none) && font->getGlyph(65601, wide, none));
        EXPECT_EQ(Rect(24, 0, 24, 36), a.cell);
        EXPECT_EQ(Vec2(-1, 2), a.offset);
        EXPECT_EQ(23, a.advance);
        EXPECT_EQ(0, a.page);
        EXPECT_EQ(1, v.page);
        EXPECT_EQ(-2, font->getKerning(a, v));
        EXPECT_EQ(0, font->getKerning(v, a));
        EXPECT_EQ(20, font->getLineHeight());
        EXPECT_FALSE(font->getGlyph('B', a, none));
    }
}

TEST_F(FontTest, SurvivesDamagedDescriptions)
{
    logged.clear();
    for (auto& description : {textForm, binaryForm})
        for (std::size_t length = 0; length < description.size(); ++length) pictureFont(description.substr(0, length));
    EXPECT_NE(std::string::npos, logged.find("font.fnt can't be used as a font: it is missing, damaged, or XML"));

    const char* common = "common lineHeight=20\npage id=0 file=page.png\n";
    const struct {
        std::string description;
        bool isUsable;
    } cases[]{
        {std::string(common) + "char id=65", true},
        {std::string(common) + "char id=65 x=99999999999 width=-5 page=-7 xadvance", true},
        {std::string(common) + "char id=65 x=0.5 y=nan width=inf height=1e9 xadvance=2147483647", true},
        {std::string(common), false},
        {"<?xml version=\"1.0\"?>\n<font><common lineHeight=\"20\"/><pages><page id=\"0\" file=\"page.png\"/></pages>\n"
         "<chars count=\"1\">\n<char id=\"65\" x=\"24\" y=\"0\" width=\"24\" height=\"36\"/>\n</chars></font>",
            false},
        {"char id=65\npage file=page.png", false},
        {"common lineHeight=20\nchar id=65", false},
        {"common lineHeight=20\nchar id=65\npage file=\"page.png\npage file", false},
        {std::string("BMF\3\4\xFF\xFF\xFF\xFF", 9), false},
    };
    for (auto& test : cases) {
        logged.clear();
        const auto font = pictureFont(test.description);
        EXPECT_EQ(test.isUsable, font != nullptr) << test.description;
        EXPECT_EQ(!test.isUsable, std::ranges::count(logged, '\n')) << logged;
        if (!font) continue;
        auto* label = Label::createWithBMFont(folder / "font.fnt", "AAA");
        look(label);
    }
}

TEST_F(FontTest, SurvivesDamagedFontFiles)
{
    const Data file = files->getDataFromFile(ttf);
    const std::string font(file.text());
    const auto draw = [&](const std::string& name, const std::string& bytes) {
        folder.write(name, bytes);
        if (auto* label = Label::createWithTTF("Ag\u4F60", folder / name, 20)) look(label);
    };
    for (int i = 0; i < 100; ++i) draw("cut.ttf" + std::to_string(i), font.substr(0, font.size() * i / 100));
    std::minstd_rand random;
    for (int i = 0; i < 100; ++i) {
        std::string bytes = font;
        for (int k = 0; k < 20; ++k) bytes[random() % (i % 2 ? 4000 : bytes.size())] = char(random());
        draw("bad.ttf" + std::to_string(i), bytes);
    }
}

TEST_F(FontTest, DrawsAnySizeThatFitsOnAPage)
{
    for (int size : {-5, 0, 1, 600, 2000, 5000, 1 << 30}) {
        auto* label = Label::createWithTTF("W.", ttf, size);
        ASSERT_TRUE(label);
        look(label);
        EXPECT_EQ(size < 5000, label->getLetter(0) != nullptr) << size;
    }
    auto* label = Label::createWithTTF({.fontFilePath = ttf, .outlineSize = 1 << 30}, "text");
    look(label);
}

TEST_F(FontTest, DrawsNothingForControlCharacters)
{
    const Picture text = look(Label::createWithTTF("word", ttf, 40));
    logged.clear();
    const char* directed = "wo\u00ADr\u200F\u200Dd\uFE0F";
    EXPECT_TRUE(text == look(Label::createWithTTF(directed, ttf, 40)));
    EXPECT_EQ("", logged);

    const auto wrap = [](const char* text, float width) {
        auto* label = Label::createWithTTF(text, ttf, 40, Size(width, 0));
        label->setLineBreakWithoutSpace(true);
        return label->getStringNumLines();
    };
    for (int width = 1; width < 100; ++width) EXPECT_EQ(wrap("word", width), wrap(directed, width)) << width;
}

TEST_F(FontTest, DrawsMissingSpacesAndHyphensLikePlainOnes)
{
    const char *plain = "1 2 3-4", *special = "1\u202F2\u20093\u20114";
    EXPECT_TRUE(look(Label::createWithTTF(plain, ttf, 40)) == look(Label::createWithTTF(special, ttf, 40)));
    EXPECT_TRUE(look(Label::createWithBMFont(pictures, plain)) == look(Label::createWithBMFont(pictures, special)));
    EXPECT_EQ("", logged);

    const auto width = [](const char* text) { return Label::createWithTTF(text, ttf, 40)->getContentSize().width; };
    EXPECT_GT(width("1\u30002"), width("1 2") + 20) << "the font has this wide space";
    auto* label = Label::createWithCharMap(digits);
    label->setString("1\u20112");
    look(label);
    EXPECT_NE(std::string::npos, logged.find("for letter: \u2011")) << "this font has no hyphen";
}

/// "I" is a bar in this font. Its width is the weight, in thousandths of the font size, and the default is 100.
TEST_F(FontTest, DrawsVariableFontsInTheirRegularWeight)
{
    std::string font(files->getDataFromFile(std::filesystem::absolute("platform/files/Bars.ttf")).text());
    const auto barWidth = [&](const char* name) {
        folder.write(name, font);
        return Label::createWithTTF("I", folder / name, 50)->getLetter(0)->getContentSize().width;
    };
    EXPECT_EQ(20, barWidth("weighted.ttf"));
    font.replace(font.find("wght"), 4, "none");
    EXPECT_EQ(5, barWidth("other.ttf")) << "without an axis for the weight";
}

TEST_F(FontTest, DrawsCustomGlyphsInAdvance)
{
    const auto hasTwoPages = [](int size, GlyphCollection glyphs, const char* letters = "") {
        const TTFConfig config{.fontFilePath = ttf, .fontSize = size, .glyphs = glyphs, .customGlyphs = letters};
        return FontAtlasCache::getFontAtlasTTF(config)->getTexture(1) != nullptr;
    };
    EXPECT_FALSE(hasTwoPages(100, GlyphCollection::DYNAMIC));
    EXPECT_TRUE(hasTwoPages(100, GlyphCollection::ASCII)) << "also when the font is known already";
    EXPECT_TRUE(hasTwoPages(101, GlyphCollection::NEHE));
    EXPECT_TRUE(hasTwoPages(450, GlyphCollection::CUSTOM, "WMO\u4F60"));
}

TEST_F(FontTest, IsSharedByLabels)
{
    auto get = [](int size, int outline = 0, bool distanceField = false) {
        return FontAtlasCache::getFontAtlasTTF(
            {.fontFilePath = ttf, .fontSize = size, .distanceFieldEnabled = distanceField, .outlineSize = outline});
    };
    const auto atlas = get(20);
    EXPECT_EQ(atlas, get(20));
    EXPECT_NE(atlas, get(21));
    EXPECT_NE(atlas, get(20, 1));
    const auto distances = get(20, 0, true);
    EXPECT_EQ(distances, get(30, 0, true));
    EXPECT_EQ(get(20, 1), get(20, 1, true)) << "an outline needs the letters themselves";
    EXPECT_NE(FontAtlasCache::getFontAtlasFNT(pictures, {}), FontAtlasCache::getFontAtlasFNT(pictures, {1, 0}));
    EXPECT_NE(FontAtlasCache::getFontAtlasCharMap("digits.png", 24, 36, 46),
        FontAtlasCache::getFontAtlasCharMap("digits.png", 24, 36, 47));

    FontFreeType::shutdownFreeType();   // while fonts are in use
    EXPECT_TRUE(atlas->getGlyph('x'));
    EXPECT_TRUE(get(22)->getGlyph('x'));
}
