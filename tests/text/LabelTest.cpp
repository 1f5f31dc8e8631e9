#include "engine/text/Label.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/action/Sequence.h"
#include "engine/text/FontAtlasCache.h"
#include "tests/text/TextTest.h"

#include <cmath>

using namespace cc;

namespace {

class LabelTest : public TextTest {
protected:
    /// Four labels, one for each kind of font.
    static Vector<Label*> oneOfEach(const std::string& text)
    {
        Vector<Label*> labels{Label::createWithTTF(text, ttf, 24), Label::createWithBMFont(pictures, text),
            Label::createWithCharMap(digits), Label::createWithSystemFont(text, "Sans", 24)};
        labels[2]->setString(text);
        return labels;
    }
};

}

TEST_F(LabelTest, ShowsATextInAnyFont)
{
    for (Label* label : oneOfEach("0123")) {
        const Size size = label->getContentSize();
        EXPECT_TRUE(size.width > 30 && size.width < 110 && size.height > 20 && size.height < 50) << size.width;
        const Picture text = look(label);
        EXPECT_GT(countInk(text), 300);
        EXPECT_EQ(1, label->getStringNumLines());

        // A shorter text, and an empty one.
        label->setString("01");
        EXPECT_LT(label->getContentSize().width, size.width);
        EXPECT_NE(text, look(label));
        label->setString("");
        EXPECT_EQ(Size::ZERO, label->getContentSize());
        EXPECT_EQ(0, countInk(look(label)));
        EXPECT_EQ(0, label->getStringNumLines());
    }
    EXPECT_EQ("", logged);
}

// A label looks like a new one with the same properties, whatever it was before.
TEST_F(LabelTest, LooksLikeANewLabelAfterAnyChange)
{
    const std::string text = "To 12.8";
    const auto file = [&](TTFConfig config = {}) {
        config.fontFilePath = ttf;
        if (config.fontSize == 12) config.fontSize = 24;
        return Label::createWithTTF(config, text);
    };
    const auto system = [&] { return Label::createWithSystemFont(text, "Sans", 24); };
    const auto map = [&] {
        auto* label = Label::createWithCharMap(digits);
        label->setString("12.8");
        return label;
    };
    const auto bitmap = [&] { return Label::createWithBMFont(pictures, text); };
    const auto with = [](Label* label, auto change) {
        change(*label);
        return label;
    };
    const auto orange = [&] {
        return with(file({.distanceFieldEnabled = true}), [](Label& l) { l.setTextColor(Color4B::ORANGE); });
    };
    const auto glowing = [&] { return with(orange(), [](Label& l) { l.enableGlow(Color4B::RED); }); };
    const struct {
        const char* what;
        RefPtr<Label> label;
        std::function<void(Label&)> change;
        RefPtr<Label> expected;
    } cases[]{
        {"another text", file(), [&](Label& l) { l.setString("x"), look(&l), l.setString(text); }, file()},
        {"another size", file({.fontSize = 40}), [](Label& l) { l.setCCBFontSize(24.9f); }, file()},
        {"a font file", system(), [](Label& l) { l.setTTFConfig({.fontFilePath = ttf, .fontSize = 24}); }, file()},
        {"pictures", system(), [](Label& l) { l.setSystemFontSize(9), l.setBMFontFilePath(pictures); }, bitmap()},
        {"a font of the system", file(), [](Label& l) { l.setSystemFontName("Sans"), l.setSystemFontSize(24); },
            system()},
        {"an outline", file(), [](Label& l) { l.enableOutline(Color4B::RED, 2); },
            with(file({.outlineSize = 2}), [](Label& l) { l.enableOutline(Color4B::RED); })},
        {"no outline any more", file(),
            [&](Label& l) { l.enableOutline(Color4B::RED, 2), look(&l), l.disableEffect(); }, file()},
        {"the same in a font of the system", system(),
            [&](Label& l) { l.enableOutline(Color4B::RED, 2), look(&l), l.disableEffect(); }, system()},
        {"a glow", orange(), [](Label& l) { l.enableGlow(Color4B::RED); }, glowing()},
        {"no glow any more", glowing(), [](Label& l) { l.disableEffect(); }, orange()},
        {"no shadow any more", bitmap(), [&](Label& l) { l.enableShadow(Color4B::RED), look(&l), l.disableEffect(); },
            bitmap()},
        {"no outline around pictures", bitmap(), [](Label& l) { l.enableOutline(Color4B::RED, 2); }, bitmap()},
        {"a definition, and then a setter", file(),
            [](Label& l) {
                FontDefinition definition;
                definition.fontName = "Sans";
                definition.fontSize = 40;
                definition.fillColor = Color3B::RED;
                definition.stroke = {true, Color3B::RED, NAN};
                l.setFontDefinition(definition);
                l.setSystemFontSize(24);
                l.setTextColor(Color4B::WHITE);
                l.setAlignment(TextHAlignment::LEFT);
            },
            system()},
        {"a font that isn't there", with(file(), [](Label& l) { l.setTextColor(Color4B::RED); }),
            [](Label& l) { EXPECT_FALSE(l.setTTFConfig({.fontFilePath = "nowhere.ttf"})); },
            Label::createWithSystemFont(text, "Helvetica", 12)},
        {"a cell that doesn't fit", map(), [](Label& l) { EXPECT_FALSE(l.setCharMap("digits.png", 24, 37, 46)); },
            Label::createWithSystemFont("12.8", "Helvetica", 12)},
        {"another colour of a system font", system(), [](Label& l) { l.setTextColor(Color4B::RED); },
            with(system(), [](Label& l) { l.setTextColor(Color4B::RED); })},
        {"the same map from numbers", map(), [](Label& l) { EXPECT_TRUE(l.setCharMap("digits.png", 24, 36, 46)); },
            map()},
        {"letters moved, and another text", file(),
            [&](Label& l) {
                l.setString("123456789");
                for (int i = 0; i < 9; ++i) l.getLetter(i)->setPositionY(0);
                look(&l);
                l.setString(text);
            },
            file()},
        {"the system font that it had anyway", file(),
            [](Label& l) { l.setSystemFontName("Helvetica"), l.setSystemFontSize(12); }, file()},
        {"the dimensions that it had anyway", with(file(), [](Label& l) { l.setMaxLineWidth(50); }),
            [](Label& l) { l.setDimensions(0, 0); }, with(file(), [](Label& l) { l.setMaxLineWidth(50); })},
        {"children gone", bitmap(), [](Label& l) { l.removeAllChildren(); }, bitmap()},
    };
    for (auto& test : cases) {
        look(test.label);
        test.change(*test.label);
        const Picture changed = look(test.label);   // first, because `expected` replaces the label on the stage
        EXPECT_TRUE(changed == look(test.expected)) << test.what;
    }
}

TEST_F(LabelTest, HasSpritesForItsLetters)
{
    for (Label* label : oneOfEach("12 4")) {
        const bool isSystemFont = !label->getFontAtlas();
        const Picture text = look(label);
        EXPECT_EQ(nullptr, label->getLetter(-1));
        EXPECT_EQ(nullptr, label->getLetter(4));
        EXPECT_EQ(isSystemFont, !label->getLetter(0));
        if (isSystemFont) continue;

        // The sprites of letters are drawn in their old positions, follow the label, and can be moved.
        auto* letter = label->getLetter(1);
        EXPECT_EQ(letter, label->getLetter(1));
        EXPECT_EQ(letter, label->getChildByTag(1));
        EXPECT_TRUE(text == look(label));
        letter->setFlippedX(true);
        EXPECT_FALSE(text == look(label));
        letter->setFlippedX(false);
        label->setOpacity(0);
        EXPECT_EQ(0, countInk(look(label)));
        label->setOpacity(255);
        letter->setVisible(false);
        const Picture withoutLetter = look(label);
        EXPECT_LT(countInk(withoutLetter), countInk(text));
        letter->setVisible(true);
        letter->setScale(2);
        EXPECT_GT(countInk(look(label)), countInk(text));
        letter->removeFromParent();
        EXPECT_TRUE(withoutLetter == look(label));

        // A new text puts the sprites back, and removes those of letters that it doesn't have.
        RefPtr last = label->getLetter(3);
        label->setString("1");
        label->setString("12 ");
        look(label);
        EXPECT_EQ(nullptr, last->getParent());
        label->setString("12 4");
        EXPECT_TRUE(text == look(label));
    }
    EXPECT_EQ(nullptr, Label::createWithTTF("a\nb", ttf, 20)->getLetter(1));
}

TEST_F(LabelTest, LettersHaveColorsOfTheirOwn)
{
    auto* label = Label::createWithTTF("HH", ttf, 40);
    label->setColor(Color3B::GREEN);
    label->setOpacity(0);
    Sprite* first = label->getLetter(0);
    EXPECT_EQ(0, first->getOpacity());
    first->setColor(Color3B::RED);
    first->setOpacity(255);
    const int letter = count(look(label), Color4B::RED);
    EXPECT_GT(letter, 50) << "it shows on a label that is transparent and green";
    EXPECT_EQ(0, count(look(label), Color4B::GREEN));
    label->enableShadow(Color4B::BLUE, Size(100, 0));
    EXPECT_EQ(letter, count(look(label), Color4B::BLUE));

    label->setOpacity(255);
    EXPECT_EQ(letter, count(look(label), Color4B::RED));
    EXPECT_EQ(letter, count(look(label), Color4B::GREEN));
    label->setColor(Color3B::YELLOW);
    EXPECT_EQ(2 * letter, count(look(label), Color4B::YELLOW));

    // Letters that appear one after the other, while the label and its parent change.
    first->setOpacity(0);
    auto* panel = stage.scene();
    panel->setCascadeOpacityEnabled(true);
    panel->setCascadeColorEnabled(true);
    const std::function<void()> changes[]{
        [] {},
        [&] { panel->setOpacity(0), panel->setOpacity(255); },
        [&] { panel->setColor(Color3B::RED), panel->setColor(Color3B::WHITE); },
        [&] { label->setHorizontalAlignment(TextHAlignment::RIGHT); },
        [&] { label->setString("HH"); },
        [&] { first->runAction(DelayTime::create(9)), label->setString("HH "); },
    };
    for (const auto& change : changes) {
        change();
        const Picture typed = look(label);
        EXPECT_EQ(letter, count(typed, Color4B::YELLOW)) << &change - changes;
        EXPECT_EQ(letter, count(typed, Color4B::BLUE)) << &change - changes;
    }
    panel->setOpacity(0);
    first->setOpacity(255);
    EXPECT_EQ(0, countInk(look(label))) << "letters fade with their panel";
    panel->setOpacity(255);
    for (const char* text : {"HH", "HH "}) {
        first->setOpacity(0);
        label->setString(text);
        EXPECT_EQ(2 * letter, count(look(label), Color4B::YELLOW)) << "another text, or one that goes on";
        first->stopAllActions();
    }
}

TEST_F(LabelTest, DrawsEffects)
{
    // The colour of the shadow doesn't depend on that of the text.
    for (Label* label : oneOfEach("123")) {
        label->setTextColor(Color4B::RED);
        const Picture text = look(label);
        const bool hasOwnColors =
            label->getFontAtlas() && label->getFontAtlas()->getFont().getInk() == Font::Ink::PICTURE;
        EXPECT_EQ(hasOwnColors, count(text, Color4B::RED) == 0);
        label->enableShadow(Color4B::BLUE, Size(40, 20));
        EXPECT_EQ(0, count(text, Color4B::BLUE));
        EXPECT_GT(count(look(label), Color4B::BLUE), 10);
        label->setOpacity(0);
        EXPECT_EQ(0, countInk(look(label)));
    }

    // A texture with colours and alpha in separate images.
    std::vector<std::uint8_t> etc(16 + 2 * 8);
    std::ranges::copy(std::string("tex\0\4\0\4\0\4\0\4\0\1", 13), etc.begin());
    auto twoPictures = makeRef<Texture2D>();
    ASSERT_TRUE(twoPictures->initWithTex0Data(etc));

    using P = GLProgram;
    const TTFConfig plain{.fontFilePath = ttf, .fontSize = 24},
        distance{.fontFilePath = ttf, .distanceFieldEnabled = true};
    const struct {
        TTFConfig config;
        std::function<void(Label&)> change;
        const char* program;
    } cases[]{
        {plain, [](Label&) {}, P::SHADER_NAME_LABEL_NORMAL},
        {plain, [](Label& l) { l.enableGlow(Color4B::RED); }, P::SHADER_NAME_LABEL_NORMAL},
        {plain, [](Label& l) { l.enableOutline(Color4B::RED); }, P::SHADER_NAME_LABEL_NORMAL},
        {plain, [](Label& l) { l.enableOutline(Color4B::RED, 2); }, P::SHADER_NAME_LABEL_OUTLINE},
        {distance, [](Label&) {}, P::SHADER_NAME_LABEL_DISTANCEFIELD_NORMAL},
        {distance, [](Label& l) { l.enableGlow(Color4B::RED); }, P::SHADER_NAME_LABEL_DISTANCEFIELD_GLOW},
        {distance, [](Label& l) { l.enableOutline(Color4B::RED, 2); }, P::SHADER_NAME_LABEL_OUTLINE},
        {plain, [&](Label& l) { l.setBMFontFilePath(pictures); }, P::SHADER_NAME_POSITION_TEXTURE_COLOR},
        {plain, [&](Label& l) { l.setCharMap(twoPictures, 4, 4, 't'); }, P::SHADER_NAME_POSITION_TEXTURE_COLOR_KTXA},
    };
    for (auto& test : cases) {
        auto* label = Label::createWithTTF(test.config, "text");
        test.change(*label);
        EXPECT_EQ(GLProgramCache::getInstance()->getGLProgram(test.program), label->getGLProgram()) << test.program;
    }
}

TEST_F(LabelTest, HasSpaceForTheOutlineOfEachLetter)
{
    const auto widthOf = [](int outlineSize) {
        return Label::createWithTTF({.fontFilePath = ttf, .fontSize = 24, .outlineSize = outlineSize}, "text")
            ->getContentSize()
            .width;
    };
    EXPECT_NEAR(widthOf(0) + 4 * 2 * 3, widthOf(3), 2);
}

TEST_F(LabelTest, DistanceFieldsKeepTheirScale)
{
    auto* label = Label::createWithTTF({.fontFilePath = ttf, .fontSize = 25, .distanceFieldEnabled = true}, "text");
    const Size size = label->getBoundingBox().size;
    EXPECT_NEAR(Label::createWithTTF("text", ttf, 25)->getContentSize().width, size.width, 4);
    EXPECT_EQ(1, label->getScale());
    label->setScale(2);
    label->setCCBFontSize(50);
    EXPECT_EQ(2, label->getScaleX());
    EXPECT_NEAR(size.width * 4, label->getBoundingBox().size.width, 0.01f);
    label->enableOutline(Color4B::RED, 1);
    EXPECT_EQ(2, label->getScaleY());
    EXPECT_NEAR(size.width * 4 + 16, label->getBoundingBox().size.width, 8) << "each letter has its outline";
}

// A text that grows from scale 0 must have the same line breaks all the time.
TEST_F(LabelTest, WrapsInPointsAtAnyScale)
{
    const std::string text = "some words that take a few lines";
    const auto measure = [&](bool distanceField, float scale) {
        auto* label =
            Label::createWithTTF({.fontFilePath = ttf, .fontSize = 20, .distanceFieldEnabled = distanceField}, text);
        label->setDimensions(100, 0);
        label->setScale(scale);
        label->getContentSize();
        label->setScale(1);
        return std::pair(label->getStringNumLines(), label->getBoundingBox().size.width);
    };
    for (bool distanceField : {false, true})
        for (float scale : {0.0f, 0.3f, 3.0f}) {
            const auto [lines, width] = measure(distanceField, scale);
            EXPECT_EQ(4, lines) << distanceField << scale;
            EXPECT_NEAR(100, width, 0.01f);
        }
}

TEST_F(LabelTest, KeepsItsColorsInASharedProgramState)
{
    auto* node = Node::create();
    const Color4B colors[]{Color4B::RED, Color4B::GREEN, Color4B::BLUE};
    auto* state = GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_LABEL_OUTLINE);
    for (int outlineSize : {0, 2})
        for (int i = 0; i < 3; ++i) {
            auto* label = Label::createWithTTF({.fontFilePath = ttf, .fontSize = 30, .outlineSize = outlineSize}, "HH");
            label->setTextColor(colors[i]);
            label->enableOutline(Color4B::BLACK);
            if (outlineSize) label->setGLProgramState(state);
            label->setPosition(50 * (i - 1), outlineSize ? -20 : 20);
            node->addChild(label);
        }
    const Picture picture = look(node);
    for (const Color4B& color : colors) EXPECT_GT(count(picture, color), 100);
    EXPECT_EQ(4, stage.director()->getRenderer()->getDrawnBatches()) << "plain ones are drawn together";
}

TEST_F(LabelTest, ShowsMoreSystemTextThanATextureHolds)
{
    std::string lines;
    for (int i = 0; i < 1000; ++i) lines += "H\n";
    for (const std::string& text : {lines, std::string(2000, 'H')}) {
        auto* label = Label::createWithSystemFont(text, "Sans", 20);
        const Size size = label->getContentSize();
        EXPECT_GT(std::max(size.width, size.height), 20000);
        const int ink = countInk(look(label));
        EXPECT_GT(ink, 50);
        label->setAnchorPoint({size.width > size.height ? 1 - 100 / size.width : 0.5f,
            size.height > size.width ? 50 / size.height : 0.5f});
        EXPECT_GT(countInk(look(label)), ink / 4) << "its end";
    }
}

TEST_F(LabelTest, IsSharpUnlessItMoves)
{
    Node* node = Node::create();
    auto* label = Label::createWithTTF("text", ttf, 20);
    node->addChild(label);
    const Picture text = look(node);
    label->setPosition(0.3f, 0.2f);
    EXPECT_FALSE(text == look(node));
    EXPECT_TRUE(text == look(node));
    label->setPosition(10.3f, 0.2f);
    const Picture further = look(node);
    EXPECT_TRUE(std::equal(text.begin(), text.end() - 10, further.begin() + 10));
}

TEST_F(LabelTest, SurvivesThePurgeOfItsFont)
{
    RefPtr label = Label::createWithTTF("SUN", ttf, 150);
    const Picture text = look(label);
    for (char letter = 'A'; letter < 'z'; ++letter) label->getFontAtlas()->getGlyph(letter);
    ASSERT_TRUE(label->getFontAtlas()->getTexture(1)) << "the letters must take two pages";
    label->getFontAtlas()->getGlyph('1');   // not uploaded yet

    stage.director()->purgeCachedData();
    EXPECT_FALSE(label->getFontAtlas()->getTexture(1));
    label->getFontAtlas()->getGlyph('X');   // gets the position of an old letter
    EXPECT_TRUE(isAlike(text, look(label)));
}

TEST_F(LabelTest, UpdatesItsLayoutBeforeGettersReturn)
{
    auto* label = Label::createWithTTF("two words", ttf, 20);
    label->setWidth(60);
    EXPECT_EQ(2, label->getStringNumLines());
    EXPECT_EQ(60, label->getContentSize().width);
    EXPECT_EQ(Rect(-30, -23, 60, 46), label->getBoundingBox());
    label->setScaleX(-1);
    label->setString("more words");
    EXPECT_EQ(2, label->getStringNumLines());
    label->setString("b\xC3");   // an incomplete UTF-8 character
    EXPECT_EQ(2, label->getStringLength());
    EXPECT_EQ(1, label->getStringNumLines());
}

TEST_F(LabelTest, IsMeasuredInPoints)
{
    const auto sizes = [] {
        std::vector<float> widths, heights;
        for (Label* label : oneOfEach("123")) {
            label->setDimensions(200, 0);
            label->setString("1\n234");
            heights.push_back(label->getContentSize().height);
            label->setDimensions(0, 0);
            widths.push_back(label->getContentSize().width);
        }
        widths.insert(widths.end(), heights.begin(), heights.end());
        return widths;
    };
    const auto pixels = sizes();
    stage.director()->setContentScaleFactor(2);
    const auto points = sizes();
    // At a scale of 2, bitmap fonts have half the size in points. Other fonts are drawn with more pixels instead.
    const float expected[]{1, 0.5f, 0.5f, 1, 1, 0.5f, 0.5f, 1};
    for (std::size_t i = 0; i < pixels.size(); ++i) EXPECT_NEAR(expected[i], points[i] / pixels[i], 0.03f) << i;
}

TEST_F(LabelTest, KeepsItsSizeWhenTheContentScaleFactorChanges)
{
    const auto make = [] { return Label::createWithSystemFont("text", "Sans", 20); };
    const RefPtr seen = make(), unseen = make();
    look(seen);
    const Size size = unseen->getContentSize();
    stage.director()->setContentScaleFactor(2);
    EXPECT_TRUE(look(seen) == look(unseen));
    EXPECT_EQ(size, unseen->getContentSize());

    // The text stays in place if a game sets the size of the node.
    const RefPtr resized = make(), other = make();
    for (Label* label : {resized.get(), other.get()}) label->setAnchorPoint(Vec2::ZERO);
    look(other);
    resized->getContentSize();
    resized->setContentSize({300, 100});
    EXPECT_TRUE(look(other) == look(resized));
}

TEST_F(LabelTest, SurvivesTheFunctionsOfABatchNode)
{
    for (Label* label : oneOfEach("123")) {
        label->addChild(Node::create());
        label->removeChild(Node::create());
        label->setTexture(nullptr);
        label->increaseAtlasCapacity();
        label->insertQuadFromSprite(Sprite::create(), 0);
        label->appendChild(Sprite::create());
        label->removeSpriteFromAtlas(Sprite::create());
        label->removeChildAtIndex(0, true);
        EXPECT_GT(countInk(look(label)), 100);
    }
}

TEST_F(LabelTest, DrawsSystemTextWithAnyProgram)
{
    auto* label = Label::createWithSystemFont("text", "Sans", 30);
    label->setTextColor(Color4B::RED);
    label->setTextSpriteShader(GLProgramState::create(GLProgram::SHADER_NAME_POSITION_TEXTURE_A8_COLOR));
    look(label);
    EXPECT_GT(count(look(label), Color4B::WHITE), 50);
    label->setTextSpriteShader(nullptr);
    EXPECT_GT(count(look(label), Color4B::RED), 50);
}

TEST_F(LabelTest, LogsAPathWithoutAFont)
{
    Label::createWithSystemFont("text", "Unknown", 20);   // a system font may have any name
    Label::createWithSystemFont("text", std::filesystem::absolute("games/text/res/fonts") / ttf, 20);
    EXPECT_EQ("", logged);
    Label::createWithSystemFont("text", "fonts/none.ttf", 20);
    EXPECT_NE(std::string::npos, logged.find("fonts/none.ttf can't be used as a font"));
}
