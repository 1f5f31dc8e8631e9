#include "platform/desktop/DesktopTextRenderer.h"
#include "tests/platform/TemporaryFolder.h"

#include <fontconfig/fontconfig.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace platform;
using Horizontal = TextStyle::Horizontal;
using Vertical = TextStyle::Vertical;

namespace {

/// The smallest rectangle around all visible pixels of an image.
struct Ink {
    int left = 1 << 20, top = 1 << 20, right = 0, bottom = 0;

    explicit Ink(const Bitmap& picture)
    {
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                if (picture.rgba[(y * picture.width + x) * 4 + 3] == 0) continue;
                left = std::min(left, x), right = std::max(right, x);
                top = std::min(top, y), bottom = std::max(bottom, y);
            }
    }
};

class TextRendererTest : public testing::Test {
protected:
    Bitmap draw(const std::string& text, const TextStyle& style)
    {
        const auto picture = renderer.layOut(text, style);
        EXPECT_TRUE(picture) << text;
        return picture ? picture->paint() : Bitmap();
    }

    DesktopTextRenderer renderer;
};

TEST_F(TextRendererTest, MakesTheImageAtLeastAsLargeAsTheText)
{
    const Bitmap one = draw("wide line", {.size = 20});
    const Bitmap two = draw("wide line\nline", {.size = 20});
    EXPECT_EQ(one.width, two.width);
    EXPECT_NEAR(2 * one.height, two.height, 1);

    const Bitmap inBox = draw("wide line", {.size = 20, .width = 10 * one.width, .height = 5});
    EXPECT_EQ(10 * one.width, inBox.width);
    EXPECT_EQ(one.height, inBox.height);
}

TEST_F(TextRendererTest, AlignsTextInItsBox)
{
    struct {
        Horizontal horizontal;
        Vertical vertical;
        double x, y;   // of the middle of the text, as fractions of the box
    } cases[]{
        {Horizontal::left, Vertical::top, 0.1, 0.1},
        {Horizontal::center, Vertical::center, 0.5, 0.5},
        {Horizontal::right, Vertical::bottom, 0.9, 0.9},
    };
    for (const auto& [horizontal, vertical, x, y] : cases) {
        const Ink ink(draw("H", {.size = 20,
                                    .width = 200,
                                    .height = 200,
                                    .horizontal = horizontal,
                                    .vertical = vertical,
                                    .strokeSize = 3}));
        EXPECT_NEAR(x * 206, (ink.left + ink.right) / 2.0, 20);
        EXPECT_NEAR(y * 206, (ink.top + ink.bottom) / 2.0, 20);

        const Ink hebrew(draw("\u05D0\u05D1", {.size = 20, .width = 200, .horizontal = horizontal}));
        EXPECT_NEAR(x * 200, (hebrew.left + hebrew.right) / 2.0, 20) << "also when it is written to the left";
    }
}

TEST_F(TextRendererTest, EnlargesTheImageForAStroke)
{
    const Bitmap plain = draw("HH", {.size = 30});
    const Bitmap stroked = draw("HH", {.size = 30, .stroke = {0, 0, 255}, .strokeSize = 8});
    EXPECT_EQ(plain.width + 16, stroked.width);
    EXPECT_EQ(plain.height + 16, stroked.height);
    EXPECT_EQ(plain.width + 4, draw("HH", {.size = 30, .strokeSize = 1.5}).width);

    const Ink inside(plain), all(stroked);
    EXPECT_NEAR(inside.right - inside.left + 8, all.right - all.left, 1);
    EXPECT_NEAR(inside.bottom - inside.top + 8, all.bottom - all.top, 1);
    const std::array<std::uint8_t, 4> blue{0, 0, 255, 255};
    EXPECT_FALSE(std::ranges::search(stroked.rgba, blue).empty());
}

TEST_F(TextRendererTest, ShowsPartsOfLettersOutsideOfTheirBox)
{
    const struct {
        const char *text, *font;
    } cases[]{{"\u1EBE", "Sans"}, {"\u0623", "Sans"}, {"f", "Serif-Italic"}, {"j", "Serif-Italic"}};
    for (const auto& [text, font] : cases) {
        const TextStyle narrow{.font = font, .size = 40};
        const TextStyle roomy{.font = font,
            .size = 40,
            .width = 200,
            .height = 200,
            .horizontal = Horizontal::center,
            .vertical = Vertical::center};
        const Ink ink(draw(text, narrow)), all(draw(text, roomy));
        EXPECT_NEAR(all.right - all.left, ink.right - ink.left, 1) << text;
        EXPECT_NEAR(all.bottom - all.top, ink.bottom - ink.top, 1) << text;
    }
    EXPECT_EQ(renderer.layOut("E", {})->height(), renderer.layOut("\u1EBE", {})->height());
}

TEST_F(TextRendererTest, PremultipliesColours)
{
    const Bitmap picture = draw("I", {.size = 100, .fill = {128, 10, 0}});
    const std::array<std::uint8_t, 4> full{128, 10, 0, 255};
    EXPECT_NE(picture.rgba.end(), std::ranges::search(picture.rgba, full).begin());
    for (std::size_t i = 0; i < picture.rgba.size(); i += 4)
        ASSERT_NEAR(picture.rgba[i], picture.rgba[i + 3] * 128 / 255.0, 1.5);
}

TEST_F(TextRendererTest, ShowsTheLinesOfAParagraphThatFit)
{
    const std::string text = "many words that need more lines than there is room for in a small box";
    const int line = draw("line", {.size = 20}).height;
    EXPECT_GT(draw(text, {.size = 20, .width = 100}).height, 4 * line);
    const TextStyle box{.size = 20, .width = 100, .height = 2 * line + 5};
    EXPECT_EQ(2 * line + 5, draw(text, box).height);
    EXPECT_NEAR(4 * line, draw(text + '\n' + text, box).height, 3) << "each paragraph has its own limit";

    const Bitmap broken = draw("HH\nHH", {.size = 20});
    EXPECT_EQ(broken.rgba, draw("HHHH", {.size = 20, .width = broken.width}).rgba) << "without a hyphen";
    const Bitmap hyphened = draw("HH\nHH\nHH\u2010\nHH", {.size = 20});
    EXPECT_EQ(hyphened.rgba, draw("HHHHHH\u00ADHH", {.size = 20, .width = hyphened.width}).rgba) << "a soft hyphen";
}

TEST_F(TextRendererTest, RejectsInvalidSizes)
{
    const TextStyle styles[]{
        {.size = 0}, {.size = -1}, {.size = NAN}, {.size = 1e9f}, {.width = 40000}, {.strokeSize = INFINITY}};
    for (const auto& style : styles) EXPECT_FALSE(renderer.layOut("x", style));
    EXPECT_FALSE(renderer.layOut("", {}));
    EXPECT_TRUE(renderer.layOut("broken \xFF\xC3", {}));
}

TEST_F(TextRendererTest, SurvivesLineBreaksWithinCharacters)
{
    std::string signs;   // each of them belongs to the next character
    for (int i = 0; i < 25; ++i) signs += "\u0600";
    EXPECT_TRUE(renderer.layOut(signs + " \u0301\u09C4", {.size = 24, .width = 300}));
}

TEST_F(TextRendererTest, MeasuresTextsThatAreTooLongToPaint)
{
    const auto line = renderer.layOut(std::string(9000, 'x'), {.size = 20});
    EXPECT_GT(line->width(), 40000);
    testing::internal::CaptureStderr();
    EXPECT_TRUE(line->paint().rgba.empty());
    EXPECT_NE("", testing::internal::GetCapturedStderr());
    EXPECT_TRUE(renderer.layOut("x", {.width = 30000, .height = 30000})->paint().rgba.empty());
}

TEST_F(TextRendererTest, ReadsTheStyleFromTheNameOfAFont)
{
    const auto width = [this](const char* font) { return draw("wide line", {.font = font, .size = 40}).width; };
    EXPECT_GT(width("Sans-BoldMT"), width("Sans"));
    EXPECT_EQ(width("Sans-Regular"), width("Sans"));
}

TEST_F(TextRendererTest, FindsFontsOfTheGameByTheirFileNames)
{
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>("DejaVu Sans Mono"));
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcResult result;
    FcPattern* font = FcFontMatch(nullptr, wanted, &result);
    FcChar8* file;
    ASSERT_EQ(FcResultMatch, FcPatternGetString(font, FC_FILE, 0, &file));
    const TemporaryFolder folder;
    std::filesystem::copy_file(reinterpret_cast<char*>(file), folder / "Even.ttf");
    FcPatternDestroy(wanted);
    FcPatternDestroy(font);

    const TextStyle style{.font = "res/fonts/Even.ttf", .size = 40};
    EXPECT_LT(draw("iii", style).width, draw("mmm", style).width);
    renderer.registerFonts(folder.path());
    EXPECT_EQ(draw("iii", style).width, draw("mmm", style).width);
}

/// "I" is a bar in two fonts of the same family. In the variable font, its width is the weight, in thousandths of the
/// font size, and the default is 100. In the other font, it is 200. The player's settings prefer a third font.
TEST_F(TextRendererTest, ShowsTheFontFileWithThisName)
{
    const TemporaryFolder folder;
    std::filesystem::copy("platform/files", folder / "fonts, and more");
    renderer.registerFonts(folder.path());
    constexpr char settings[] =
        "<fontconfig><match><test name='family'><string>Bars</string></test>"
        "<edit name='family' mode='prepend_first'><string>Sans</string></edit></match></fontconfig>";
    FcConfigParseAndLoadFromMemory(FcConfigGetCurrent(), reinterpret_cast<const FcChar8*>(settings), true);
    const auto barWidth = [this](const char* font) {
        const Ink bar(draw("I", {.font = font, .size = 100}));
        return bar.right - bar.left + 1;
    };
    EXPECT_EQ(40, barWidth("Bars")) << "the regular weight";
    for (const char* name : {"Bars-1.5", "res/fonts/Bars-1.5.ttf"}) EXPECT_EQ(20, barWidth(name)) << name;
    EXPECT_EQ(draw("W", {.font = "Sans"}).rgba, draw("W", {.font = "Bars"}).rgba) << "a letter that the file lacks";
}

}
