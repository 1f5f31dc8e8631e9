#include "engine/file/FileUtils.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/event/IMEDispatcher.h"
#include "engine/ui/rich/RichText.h"
#include "engine/ui/rich/RichTextBox.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"
#include "platform/Platform.h"
#include "tests/ui/WidgetStage.h"

#include <filesystem>

using namespace cc;
using namespace cc::ui;

namespace {

class TextWidgetTest : public WidgetStage {
protected:
    static constexpr const char* ttf = "MicroHei.ttf";

    TextWidgetTest() { FileUtils::getInstance()->setSearchPaths({std::filesystem::absolute("games/text/res/fonts/")}); }
    ~TextWidgetTest() override { FileUtils::getInstance()->setSearchPaths({}); }

    /// Counts the pixels of a text with this colour. Antialiased pixels count too, unless they are nearly black.
    int countInk(const Color3B& color = Color3B::WHITE)
    {
        stage.steps(2);   // a text that has just moved is less sharp
        int ink = 0;
        for (int y = 0; y < 200; ++y)
            for (int x = 0; x < 200; ++x) {
                const Color4B pixel = stage.pixel(x, y);
                ink +=
                    pixel.r <= color.r && pixel.g <= color.g && pixel.b <= color.b && pixel.r + pixel.g + pixel.b > 90;
            }
        return ink;
    }
};

TEST_F(TextWidgetTest, IsAsLargeAsItsText)
{
    auto* text = put(Text::create("Some text", ttf, 20));
    const Size size = text->getSize();
    EXPECT_GT(size.width, 50);
    EXPECT_EQ(Text::Type::TTF, text->getType());
    text->setFontSize(40);
    EXPECT_GT(text->getSize().width, 1.8f * size.width);
    text->setFontName("Sans");
    EXPECT_EQ(Text::Type::SYSTEM, text->getType());
    EXPECT_EQ(40, text->getFontSize());

    text->setFontSize(20);
    text->setTextAreaSize({60, 100});
    stage.steps(2);
    EXPECT_EQ(Size(60, 100), text->getTextAreaSize()) << "also once it is drawn";
    EXPECT_EQ(Size(60, 100), text->getSize());
    text->setTextAreaSize({0, 0});
    const Size needed = text->getSize();
    text->ignoreContentAdaptWithSize(false);
    text->setSize({50, 70});
    stage.step();
    EXPECT_EQ(Size(50, 70), text->getVirtualRenderer()->getContentSize());
    text->ignoreContentAdaptWithSize(true);
    EXPECT_EQ(needed, text->getSize());
    text->ignoreContentAdaptWithSize(false);

    text->setString("one\ntwo\nthree\nfour");
    stage.step();
    EXPECT_NEAR(70, text->getVirtualRenderer()->getBoundingBox().size.height, 0.01f) << "what is larger is squeezed";
    text->setString("Some text");

    text->setTouchScaleChangeEnabled(true);
    text->setFlippedX(true);
    text->setHighlighted(true);
    stage.step();
    EXPECT_EQ(-1.5f, text->getVirtualRenderer()->getScaleX());
    EXPECT_EQ(1.5f, text->getVirtualRenderer()->getScaleY());
    text->setHighlighted(false);
    stage.step();
    EXPECT_EQ(1, text->getVirtualRenderer()->getScaleY());
}

TEST_F(TextWidgetTest, LooksTheSameAfterCloning)
{
    const auto check = [this](Widget* model) {
        put(model);
        stage.step();
        const int ink = countInk();
        const Size size = model->getSize();
        const RefPtr copy = model->clone();
        model->removeFromParent();
        put(copy.get());
        EXPECT_GT(ink, 30) << copy->getDescription();
        EXPECT_EQ(ink, countInk()) << copy->getDescription();
        EXPECT_EQ(size, copy->getSize()) << copy->getDescription();
        copy->removeFromParent();
    };
    auto* file = Text::create("file", ttf, 33);
    file->setTextColor(Color4B::GREEN);
    check(file);
    auto* outlined = Text::create("outline", ttf, 33);
    outlined->enableOutline(Color4B::RED, 2);
    check(outlined);
    auto* shaded = Text::create("shadow", ttf, 33);
    static_cast<Label*>(shaded->getVirtualRenderer())->enableShadow(Color4B::GREEN);
    check(shaded);
    auto* system = Text::create("a system font that wraps", "Serif", 22);
    system->setTextAreaSize({90, 120});
    system->setTextHorizontalAlignment(TextHAlignment::RIGHT);
    system->setTextVerticalAlignment(TextVAlignment::CENTER);
    check(system);
    auto* field = TextField::create("type", "Sans", 25);
    field->setPasswordEnabled(true);
    field->setText("secret");
    check(field);
    auto* large = TextField::create("type", "Sans", 25);
    large->setTextAreaSize({150, 60});
    check(large);
    check(TextBMFont::create("gold", "gold.fnt"));
    check(TextAtlas::create("123", "digits.png", 24, 36, "."));

    auto* rich = RichText::create();
    rich->pushBackElement(RichElementText::create(1, Color3B::RED, 255, "red", ttf, 30));
    check(rich);
    auto* box = RichTextBox::create("<color=00FF00FF>green</color> <u>line</u>", ttf, 30, {180, 100});
    box->setAnchorPoint(Vec2::ZERO);
    check(box);
}

TEST_F(TextWidgetTest, ShowsCharactersFromImages)
{
    auto* font = put(TextBMFont::create());
    font->setString("gold");
    EXPECT_EQ(Size::ZERO, font->getSize());
    EXPECT_EQ("gold", font->getString());
    font->setFntFile("gold.fnt");
    EXPECT_GT(font->getSize().width, 20);
    EXPECT_GT(countInk(), 50);
    font->removeFromParent();
    auto* digits = put(TextAtlas::create("10", "digits.png", 24, 36, "."));
    EXPECT_EQ(Size(48, 36), digits->getSize());
    EXPECT_GT(countInk(), 50);
}

class TextFieldTest : public TextWidgetTest {
protected:
    TextFieldTest()
    {
        field->addEventListener([this](Ref*, TextField::EventType type) { events += "adix"[int(type)]; });
        stage.step();
    }
    static bool isKeyboardOpen() { return platform::Platform::getInstance()->surface().isKeyboardShown(); }
    std::string shown() const { return static_cast<Label*>(field->getVirtualRenderer())->Label::getString(); }
    std::string eventsOfNextFrame()
    {
        stage.step();
        return std::exchange(events, {});
    }

    IMEDispatcher& keyboard = *IMEDispatcher::sharedDispatcher();
    TextField* field = put(TextField::create("name", "Sans", 20));
    std::string events;   // first letters of attached, detached, inserted and deleted
};

TEST_F(TextFieldTest, TakesTypedText)
{
    EXPECT_EQ("name", shown());
    EXPECT_EQ(Color4B(127, 127, 127, 255), static_cast<Label*>(field->getVirtualRenderer())->getTextColor());
    stage.tap(100, 100);
    EXPECT_TRUE(isKeyboardOpen());
    EXPECT_EQ("a", eventsOfNextFrame());
    keyboard.dispatchInsertText("ab");
    keyboard.dispatchInsertText("\u4F60");
    EXPECT_EQ("i", eventsOfNextFrame());
    keyboard.dispatchDeleteBackward();
    EXPECT_EQ("x", eventsOfNextFrame());
    EXPECT_EQ("ab", field->getStringValue());

    field->setMaxLengthEnabled(true);
    field->setMaxLength(4);
    keyboard.dispatchInsertText("\u4F60\u4F60\u4F60");
    EXPECT_EQ("ab\u4F60\u4F60", field->getStringValue());
    EXPECT_EQ("i", eventsOfNextFrame());
    keyboard.dispatchInsertText("c");
    EXPECT_EQ("", eventsOfNextFrame());
    field->setMaxLength(1);
    EXPECT_EQ("a", field->getStringValue());
    field->setMaxLength(-5);
    EXPECT_EQ("", field->getStringValue());
    EXPECT_EQ("", eventsOfNextFrame());

    keyboard.dispatchInsertText("\n");
    EXPECT_FALSE(isKeyboardOpen());
    EXPECT_EQ("d", eventsOfNextFrame());
    stage.tap(100, 100);
    EXPECT_EQ("a", eventsOfNextFrame());
    stage.tap(100, 100);
    EXPECT_TRUE(isKeyboardOpen());
    EXPECT_EQ("", eventsOfNextFrame()) << "the keyboard has stayed open";
    stage.tap(5, 5);
    EXPECT_FALSE(isKeyboardOpen());
    EXPECT_EQ("d", eventsOfNextFrame());
}

TEST_F(TextFieldTest, KeepsATextThatIsTooLong)
{
    field->setText("abcdef");
    field->setMaxLength(3);
    field->setMaxLengthEnabled(true);
    field->attachWithIME();
    keyboard.dispatchComposeText("ni");
    keyboard.dispatchInsertText("\u4F60");
    keyboard.dispatchEditText(platform::TextKey::left, false, true);
    keyboard.dispatchInsertText("x");
    EXPECT_EQ("abcdef", shown());
    keyboard.dispatchEditText(platform::TextKey::end, false, false);
    keyboard.dispatchDeleteBackward();
    EXPECT_EQ("abcde", shown());
}

TEST_F(TextFieldTest, KeepsComposedTextAfterATapElsewhere)
{
    field->setMaxLengthEnabled(true);
    field->setMaxLength(3);
    field->attachWithIME();
    keyboard.dispatchComposeText("한그");
    EXPECT_EQ("ai", eventsOfNextFrame());
    EXPECT_EQ("한그", field->getStringValue());
    keyboard.dispatchComposeText("하");
    EXPECT_EQ("x", eventsOfNextFrame());
    keyboard.dispatchComposeText("한국어로");
    EXPECT_EQ("한국어", field->getStringValue());
    field->didNotSelectSelf();
    EXPECT_EQ("한국어", field->getStringValue());
    EXPECT_EQ("di", eventsOfNextFrame());

    field->setText("");
    field->attachWithIME();
    keyboard.dispatchComposeText("zhang san feng");
    EXPECT_EQ("a", eventsOfNextFrame());
    EXPECT_EQ("zhang san feng", shown());
    EXPECT_EQ(field->getVirtualRendererSize(), field->getSize()) << "so that it begins at the same place";
    keyboard.dispatchInsertText("张三丰");
    EXPECT_EQ("张三丰", field->getStringValue());
    EXPECT_EQ("i", eventsOfNextFrame());

    field->setText("");
    field->attachWithIME();
    keyboard.dispatchComposeText("ha");
    keyboard.dispatchInsertText("\n");
    EXPECT_FALSE(isKeyboardOpen());
    EXPECT_EQ("ha", field->getStringValue());
}

TEST_F(TextFieldTest, OpensTheKeyboardForATapOnly)
{
    drag({100, 100}, {5, 5});
    EXPECT_FALSE(isKeyboardOpen());
    stage.touchBegan(100, 100);
    stage.touchCancelled(100, 100);
    EXPECT_FALSE(isKeyboardOpen());
    stage.tap(100, 100);
    EXPECT_TRUE(isKeyboardOpen());
}

TEST_F(TextFieldTest, ClosesTheKeyboardWhenItCanNotBeUsed)
{
    const std::pair<const char*, std::function<void(bool)>> switches[]{
        {"enabled", [&](bool on) { field->setEnabled(on); }},
        {"parent", [&](bool on) { stage.scene()->setVisible(on); }},
    };
    for (const auto& [what, turn] : switches) {
        SCOPED_TRACE(what);
        stage.tap(100, 100);
        turn(false);
        EXPECT_EQ("ad", eventsOfNextFrame());
        EXPECT_FALSE(isKeyboardOpen());

        field->attachWithIME();   // some games draw the text themselves
        stage.steps(3);
        EXPECT_TRUE(isKeyboardOpen());
        turn(true);
        stage.step();
        turn(false);
        stage.step();
        EXPECT_FALSE(isKeyboardOpen());
        turn(true);
        eventsOfNextFrame();
    }

    stage.tap(100, 100);
    field->setVisible(false);   // the field blinks, or the game draws the text itself
    EXPECT_EQ("a", eventsOfNextFrame());
    EXPECT_TRUE(isKeyboardOpen());
}

TEST_F(TextFieldTest, OpensAtOnceWhenATouchClosesAnotherField)
{
    auto* next = put(TextField::create("password", "Sans", 20), 100, 40);
    const auto come = [this](float x, float y) {
        stage.touchCancelled(x, y);
        stage.touchBegan(x, y);
    };
    come(100, 100);
    EXPECT_FALSE(isKeyboardOpen()) << "it may be about to scroll the form";
    field->attachWithIME();
    come(100, 40);
    keyboard.dispatchInsertText("x");
    EXPECT_EQ("x", next->getStringValue());
    come(5, 5);
    come(100, 40);
    EXPECT_FALSE(isKeyboardOpen());
}

TEST_F(TextFieldTest, IsEditedAtItsCaret)
{
    using enum platform::TextKey;
    const auto press = [&](platform::TextKey key, bool byWord = false, bool selecting = false) {
        keyboard.dispatchEditText(key, byWord, selecting);
    };
    const int ink = countInk();
    field->setText("one three");
    stage.tap(100, 100);
    EXPECT_EQ("a", eventsOfNextFrame());
    stage.tap(70, 100);   // a tap in the text doesn't close the keyboard
    EXPECT_EQ("", eventsOfNextFrame());
    press(end);
    press(left, true);
    keyboard.dispatchInsertText("two ");
    EXPECT_EQ("one two three", field->getStringValue());
    press(left, true, true);
    press(cut);
    EXPECT_EQ("one three", field->getStringValue());
    press(start);
    press(eraseRight);
    EXPECT_EQ("ix", eventsOfNextFrame());
    press(paste);
    EXPECT_EQ("two ne three", field->getStringValue());
    EXPECT_EQ("i", eventsOfNextFrame());

    press(selectAll);
    const int selected = countInk();
    press(end);
    EXPECT_GT(selected, 2 * countInk()) << "the selection is seen";
    press(selectAll);
    press(eraseLeft);
    EXPECT_GT(countInk(), ink) << "the placeholder and the caret";
}

TEST_F(TextFieldTest, ClosesTheKeyboardWhenItLeavesTheScene)
{
    const RefPtr keep(field);
    field->attachWithIME();
    field->removeFromParent();
    EXPECT_FALSE(isKeyboardOpen());
    put(field);
    stage.step();
    EXPECT_EQ("ad", eventsOfNextFrame());
}

TEST_F(TextFieldTest, ShowsLettersThatItsFontFileLacks)
{
    field->setFontName(ttf);
    field->setText("\u03A9\u0416\u00F1");
    EXPECT_EQ(nullptr, static_cast<Label*>(field->getVirtualRenderer())->getFontAtlas());
    EXPECT_GT(countInk(), 50);
}

TEST_F(TextFieldTest, HidesAPassword)
{
    field->setText("secret");
    field->setPasswordEnabled(true);
    EXPECT_EQ("******", shown());
    field->setPasswordStyleText("\u25CF");   // ignored, because it isn't an ASCII character
    EXPECT_EQ("******", shown());
    field->setPasswordStyleText("#");
    EXPECT_EQ("######", shown());
    EXPECT_EQ("secret", field->getStringValue());
    field->attachWithIME();
    keyboard.dispatchDeleteBackward();
    EXPECT_EQ("#####", shown());
    field->setText("");
    EXPECT_EQ("name", shown());
    field->didNotSelectSelf();
}

TEST_F(TextFieldTest, MayTakeTouchesInALargerArea)
{
    field->setTouchSize({150, 60});
    EXPECT_FALSE(field->hitTest({30, 75}));
    field->setTouchAreaEnabled(true);
    EXPECT_TRUE(field->hitTest({30, 75}));
    EXPECT_TRUE(field->hitTest({170, 125}));
    EXPECT_FALSE(field->hitTest({100, 135}));
}

TEST_F(TextFieldTest, SurvivesHandlersThatRemoveIt)
{
    field->addEventListener([&](Ref*, auto) { field->removeFromParent(); });
    stage.tap(100, 100);
    stage.steps(2);
    EXPECT_FALSE(isKeyboardOpen());
}

class RichTextTest : public TextWidgetTest {
protected:
    /// The texts of the labels, with a bar between the rows.
    std::string rows(Widget* widget)
    {
        stage.step();
        std::string texts;
        float y = 0;
        const auto& nodes = widget->getProtectedChildByTag(Node::INVALID_TAG)->getChildren();
        for (Node* node : nodes) {
            if (node->getPosition().y != y && !texts.empty()) texts += '|';
            y = node->getPosition().y;
            auto* label = dynamic_cast<Label*>(node->getChildrenCount() ? node->getChildren().back() : node);
            texts += label ? label->getString() : "[]";
        }
        return texts;
    }
    RichTextBox* open(const std::string& markup, float width = 180)
    {
        stage.scene()->removeAllChildren();
        auto* box = RichTextBox::create(markup, ttf, 20, {width, 180});
        box->setAnchorPoint(Vec2::ZERO);
        return put(box, 0, 0);
    }
};

TEST_F(RichTextTest, ReadsMarkup)
{
    struct {
        const char *markup, *rows;
    } const cases[]{
        {"plain", "plain"},
        {"a<br>b</br>c", "a|b|c"},
        {"a\nb", "a|[]|b"},
        {"\n", "[]"},
        {"a\nb\n\nc", "a|[]|b\n\nc"},
        {"<sizes=12>a</size>b", "ab"},
        {"a<bold>b</b>c<", "abold>b/b>c"},
        {"a<color>b", "ab"},
        {"a<color=FF0000FF b", "a"},
        {"a<img=\"missing.png\">b</img>c", "abc"},
        {"a<img=\"digits.png\">b", "a|[]|b"},
        {"a\xFF\u4F60", "a\xFF\u4F60"},
        {"", ""},
    };
    for (const auto& [markup, expected] : cases) EXPECT_EQ(expected, rows(open(markup))) << markup;
}

TEST_F(RichTextTest, GivesPartsTheirStyles)
{
    open("<color=FF0000FF>red</color>");
    const int red = countInk(Color3B::RED);
    EXPECT_GT(red, 50);
    EXPECT_EQ(red, countInk());
    open("<color=FF0000FF><size=40>red");
    EXPECT_GT(countInk(Color3B::RED), 2 * red);
    open("white");   // an open tag of one text doesn't affect the next one
    EXPECT_GT(countInk(), countInk(Color3B::RED));
    open("i<u=FF0000FF>i</u>");
    EXPECT_GT(countInk(Color3B::RED), 8);

    auto* part = RichTextBoxElementText::create("green", ttf, 20);
    part->color = Color3B::GREEN;
    stage.scene()->removeAllChildren();
    auto* line = put(RichTextBox::create());   // the colours of the parts also apply in a single row
    line->pushBackElement(part);
    EXPECT_GT(countInk(Color3B::GREEN), 50);
    line->pushBackElement(RichTextBoxElementCustomNode::create(Sprite::createWithSpriteFrameName("b.png")));
    EXPECT_GT(countInk(Color3B::BLUE), 700) << "a node keeps its own colours";
}

TEST_F(RichTextTest, FadesWithItsParents)
{
    auto* text = open("plain <u>underlined</u>");
    auto* panel = stage.scene();
    panel->setCascadeOpacityEnabled(true);
    panel->setCascadeColorEnabled(true);
    EXPECT_GT(countInk(), 100);
    panel->setColor(Color3B::RED);
    EXPECT_EQ(countInk(), countInk(Color3B::RED));
    panel->setOpacity(0);
    EXPECT_EQ(0, countInk());
    text->pushBackElement(RichTextBoxElementText::create("more", ttf, 20));
    EXPECT_EQ(0, countInk());
}

TEST_F(RichTextTest, KeepsUnchangedNodes)
{
    auto* text = put(RichText::create(), 0, 0);
    text->ignoreContentAdaptWithSize(false);
    text->setSize({150, 100});
    const auto add = [&](const char* words, int index) {
        text->insertElement(RichElementText::create(0, Color3B::WHITE, 255, words, ttf, 20), index);
    };
    const auto& nodes = text->getProtectedChildByTag(Node::INVALID_TAG)->getChildren();
    add("these words take two rows", 0);
    EXPECT_EQ("these words tak|e two rows", rows(text));
    const Node *first = nodes.at(0), *second = nodes.at(1);
    add("a", 1);
    EXPECT_EQ("these words tak|e two rowsa", rows(text));
    EXPECT_TRUE(nodes.at(0) == first && nodes.at(1) == second);
    add("b", 0);   // leaves less space for the words
    EXPECT_EQ("bthese words ta|ke two rowsa", rows(text));
    text->removeElement(0);
    EXPECT_EQ("these words tak|e two rowsa", rows(text));
    text->setSize({300, 100});
    EXPECT_EQ("these words take two rowsa", rows(text));
}

TEST_F(RichTextTest, LaysOutChangedPartsWhenOthersAreAdded)
{
    auto* box = open("", 80);
    const RefPtr node = Node::create();
    node->setContentSize({20, 10});
    const RefPtr word = RichTextBoxElementText::create("first", ttf, 20);
    box->pushBackElement(word);
    box->pushBackElement(RichTextBoxElementCustomNode::create(node));
    box->pushBackElement(RichTextBoxElementText::create("i", ttf, 20));
    EXPECT_EQ("first[]i", rows(box));
    const auto add = [&] { box->pushBackElement(RichTextBoxElementBR::create()); };

    node->setContentSize({60, 10});
    add();
    EXPECT_EQ("first|[]i", rows(box));
    word->text = "1";
    word->markChanged();
    add();
    EXPECT_EQ("1[]i", rows(box));
    box->removeElement(word);
    EXPECT_EQ("[]i", rows(box));
    EXPECT_EQ(0, node->getPositionX());

    auto* text = put(RichText::create());
    const RefPtr picture = RichElementImage::create(0, Color3B::WHITE, 255, "r.png", frame, 1);
    text->pushBackElement(picture);
    EXPECT_EQ("r", look({{100, 100}}));
    picture->init(0, Color3B::WHITE, 255, "g.png");
    text->pushBackElement(RichElementText::create(0, Color3B::WHITE, 255, "", ttf, 20));
    EXPECT_EQ("g", look({{100, 100}}));
}

TEST_F(RichTextTest, LooksLikeANewTextAfterAnyChanges)
{
    auto* box = open("", 80);
    std::vector<RefPtr<RichTextBoxElementText>> parts;
    unsigned random = 1;
    const auto pick = [&](std::size_t count) { return ((random = random * 1103515245 + 12345) >> 16) % count; };
    const auto words = [&] { return std::string("some words\nto wrap").substr(pick(10), pick(12)); };
    for (int i = 0; i < 200; ++i) {
        const std::size_t index = pick(3) ? parts.size() : pick(parts.size() + 1);
        parts.insert(parts.begin() + index, RichTextBoxElementText::create(words(), ttf, 20));
        box->insertElement(parts[index], int(index));
        if (pick(2)) {
            const std::size_t removed = pick(parts.size());
            box->removeElement(int(removed));
            parts.erase(parts.begin() + removed);
        } else {
            auto& changed = parts[pick(parts.size())];
            changed->text = words();
            changed->markChanged();
        }
        auto* fresh = put(RichTextBox::create("", ttf, 20, {80, 180}), 0, 0);
        for (const auto& part : parts) fresh->pushBackElement(part);
        ASSERT_EQ(rows(fresh), rows(box)) << i;
        fresh->removeFromParent();
    }
}

TEST_F(RichTextTest, WrapsAtTheEndOfARow)
{
    const std::string chinese(std::string("\u4F60\u597D") + "\u4F60\u597D\u4F60\u597D");
    EXPECT_EQ("\u4F60\u597D\u4F60|\u597D\u4F60\u597D", rows(open(chinese, 65)));
    EXPECT_EQ("i|\u4F60|\u597D", rows(open("i\u4F60\u597D", 3))) << "a row takes at least one letter";
    EXPECT_EQ("\u4F60|\uFFFD|\u597D", rows(open("\u4F60\xFF\u597D", 30))) << "broken bytes cost no letters";
    EXPECT_EQ("[]|\u4F60|\u597D| |\u4F60", rows(open("\n\u4F60\u597D\n\n\u4F60", 30)));
    const auto widthOf = [](const char* text) { return Label::createWithTTF(text, ttf, 20)->getContentSize().width; };
    const float half = widthOf("iiiiWWWW") / 2;
    EXPECT_EQ("iiii|WW|WW", rows(open("iiiiWWWW", half + 1))) << "half of the width takes half of the letters";
    EXPECT_EQ("WWW|Wiiii", rows(open("WWWWiiii", half + 1))) << "unless they would exceed the row by far";
    EXPECT_EQ("WW |iii", rows(open("WW iii", widthOf("WW")))) << "a space may exceed the row";
    for (const char* font : {ttf, "Sans"}) {
        const float width = Label::create("AVAVAV To", font, 20.9f)->getContentSize().width;
        EXPECT_EQ("AVAVAV To", rows(put(RichTextBox::create("AVAVAV To", font, 20.9f, {width, 50})))) << font;
    }
    constexpr const char* characters[]{"ที่", "น้ำ", "हिं", "क्ष", "কো", "கொ", "ນ້ຳ", "ខ្មែ", "န်", "مَّ", "שָׁ",
        "\u1112\u1161\u11AB", "e\u0301", "👍🏽", "👨‍👩‍👧", "🇫🇷", "❤️",
        "🏴󠁧󠁢󠁥󠁮󠁧󠁿"};
    for (const std::string one : characters)
        EXPECT_EQ(one + '|' + one, rows(put(RichTextBox::create(one + one, "Sans", 20, {1, 50})))) << "never inside";
    EXPECT_EQ("[]|abc", rows([&] {
        auto* box = open("", 50);
        auto* wide = Node::create();
        wide->setContentSize({90, 10});
        box->pushBackElement(RichTextBoxElementCustomNode::create(wide));
        box->pushBackElement(RichTextBoxElementText::create("abc", ttf, 20));
        return box;
    }()));

    auto* text = put(RichText::create(), 0, 0);
    text->ignoreContentAdaptWithSize(false);
    text->setSize({65, 100});
    text->setVerticalSpace(5);
    text->pushBackElement(RichElementText::create(0, Color3B::WHITE, 255, chinese, ttf, 20));
    EXPECT_EQ("\u4F60\u597D\u4F60|\u597D\u4F60\u597D", rows(text));
    std::string longText;   // more than a texture can hold in one line
    for (int i = 0; i < 2000; ++i) longText += "\u4F60";
    for (const char* font : {ttf, "Sans"}) {
        std::string shown = rows(put(RichTextBox::create(longText, font, 20, {150, 100})));
        EXPECT_GT(std::erase(shown, '|'), 100);
        EXPECT_TRUE(shown == longText);
    }
}

TEST_F(RichTextTest, KeepsActionsOfVisibleNodesRunning)
{
    auto* text = put(RichText::create(), 0, 0);
    text->ignoreContentAdaptWithSize(false);
    text->setSize({50, 100});
    text->setVerticalSpace(5);
    const RefPtr node = Node::create();
    node->setContentSize({60, 10});
    node->runAction(DelayTime::create(100));
    text->pushBackElement(RichElementCustomNode::create(0, Color3B::WHITE, 255, node));
    stage.step();
    EXPECT_EQ(80, node->getPositionY()) << "too wide for the first row, which stays empty";
    EXPECT_EQ(10, node->getTag());

    text->pushBackElement(RichElementText::create(1, Color3B::WHITE, 255, "more", ttf, 20));
    stage.step();
    EXPECT_EQ(1, node->getNumberOfRunningActions());
    text->removeElement(0);
    stage.step();
    EXPECT_EQ(1u, node->getReferenceCount()) << "an action would keep it for ever";
}

TEST_F(RichTextTest, CallsTheLinkThatIsTapped)
{
    auto* behind = put(Widget::create(), 0, 0);
    behind->setAnchorPoint(Vec2::ZERO);
    behind->ignoreContentAdaptWithSize(false);
    behind->setSize({200, 200});
    int taps = 0;
    behind->addTouchEventListener([&](Ref*, auto type) { taps += type == Widget::TouchEventType::ENDED; });
    auto* box = put(RichTextBox::create("", ttf, 20, {180, 180}), 0, 0);
    box->setAnchorPoint(Vec2::ZERO);
    box->pushBackElement(RichTextBoxElementText::create("text ", ttf, 20));
    auto* link = RichTextBoxElementText::create("linked", ttf, 20);
    std::string received;
    link->setTouchCallBack([&](const std::string& tag) { received += tag; }, "tag");
    box->pushBackElement(link);
    stage.step();
    stage.tap(70, 170);
    EXPECT_EQ("tag", std::exchange(received, {}));
    stage.tap(10, 170);
    EXPECT_EQ(1, taps);
    drag({70, 170}, {10, 170});
    EXPECT_EQ("", received);
    for (const auto hide :
        {+[](RichTextBox& b) { b.setVisible(false); }, +[](RichTextBox& b) { b.setEnabled(false); }}) {
        hide(*box);
        taps = 0;
        stage.tap(70, 170);
        EXPECT_EQ(1, taps);
        box->setVisible(true);
        box->setEnabled(true);
    }
    box->removeElement(link);
    stage.step();
    stage.tap(70, 170);
    EXPECT_EQ("", received);
}

}
