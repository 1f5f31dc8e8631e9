#include "engine/text/TextFieldTTF.h"

#include "engine/base/StringUtils.h"
#include "platform/Platform.h"
#include "tests/text/TextTest.h"

#include <functional>

using namespace cc;

namespace {

std::string story;   // the calls of the delegate, in order

class Delegate : public TextFieldDelegate {
public:
    bool refuses = false;

private:
    bool tell(const std::string& what) { return story += what + "; ", refuses; }
    bool onTextFieldAttachWithIME(TextFieldTTF*) override { return tell("attach"); }
    bool onTextFieldDetachWithIME(TextFieldTTF*) override { return tell("detach"); }
    bool onTextFieldInsertText(TextFieldTTF*, std::string_view text) override
    {
        return tell(text == "\n" ? "return" : "insert " + std::string(text));
    }
    bool onTextFieldDeleteBackward(TextFieldTTF*, std::string_view text) override
    {
        return tell("delete " + std::string(text));
    }
};

class TextFieldTTFTest : public TextTest {
protected:
    TextFieldTTFTest()
    {
        story.clear();
        field->initWithPlaceHolder("name", "Sans", 20);
    }

    static bool isKeyboardOpen() { return platform::Platform::getInstance()->surface().isKeyboardShown(); }
    /// The visible text and its colour.
    std::string shown() const
    {
        const bool isPlaceHolder = field->getTextColor() == Color4B(127, 127, 127, 255);
        return (isPlaceHolder ? "grey " : "") + field->Label::getString();
    }

    IMEDispatcher& keyboard = *IMEDispatcher::sharedDispatcher();
    RefPtr<TextFieldTTF> field = makeRef<TextFieldTTF>();
};

}

TEST_F(TextFieldTTFTest, ShowsTypedText)
{
    keyboard.dispatchInsertText("lost");
    EXPECT_EQ("grey name", shown());
    EXPECT_TRUE(field->attachWithIME());
    EXPECT_TRUE(isKeyboardOpen());
    keyboard.dispatchInsertText("a");
    keyboard.dispatchInsertText("\u00E9\u4F60");
    EXPECT_EQ("a\u00E9\u4F60", shown());
    EXPECT_EQ(3, field->getCharCount());
    field->setSecureTextEntry(true);
    EXPECT_EQ("\u2022\u2022\u2022", shown());
    EXPECT_EQ("a\u00E9\u4F60", field->getContentText());

    keyboard.dispatchDeleteBackward();
    EXPECT_EQ("a\u00E9", field->getString());
    for (int i = 0; i < 3; ++i) keyboard.dispatchDeleteBackward();
    EXPECT_EQ("grey name", shown());

    field->setSecureTextEntry(false);
    keyboard.dispatchInsertText("ab\ncd");   // the line feed closes the keyboard
    EXPECT_EQ("ab", shown());
    EXPECT_FALSE(isKeyboardOpen());
}

TEST_F(TextFieldTTFTest, ShowsComposedText)
{
    field->attachWithIME();
    keyboard.dispatchComposeText("ni");
    EXPECT_EQ("ni", shown());
    EXPECT_EQ("", field->getString());
    keyboard.dispatchInsertText("\u4F60");
    keyboard.dispatchComposeText("hao");
    EXPECT_EQ("\u4F60hao", shown());
    field->setSecureTextEntry(true);
    EXPECT_EQ("\u2022\u2022\u2022\u2022", shown());
    field->detachWithIME();
    EXPECT_EQ("\u4F60hao", field->getString());
}

TEST_F(TextFieldTTFTest, AllowsItsDelegateToRejectChanges)
{
    Delegate delegate;
    field->setDelegate(&delegate);
    delegate.refuses = true;
    EXPECT_FALSE(field->attachWithIME());
    EXPECT_FALSE(isKeyboardOpen());
    delegate.refuses = false;
    EXPECT_TRUE(field->attachWithIME());
    keyboard.dispatchInsertText("ab");
    delegate.refuses = true;
    keyboard.dispatchInsertText("c\n");
    keyboard.dispatchDeleteBackward();
    keyboard.dispatchInsertText("\n");
    EXPECT_FALSE(field->detachWithIME());
    EXPECT_TRUE(isKeyboardOpen());
    EXPECT_EQ("ab", field->getString());
    EXPECT_EQ("attach; attach; insert ab; insert c; delete b; return; detach; ", story);
}

TEST_F(TextFieldTTFTest, ClosesTheKeyboardWhenItExits)
{
    field->attachWithIME();
    field = nullptr;
    EXPECT_FALSE(isKeyboardOpen());
}

TEST_F(TextFieldTTFTest, HasItsCaretAfterTheLastLetter)
{
    constexpr int boxWidth = 120, boxHeight = 70, rowHeight = 20;
    constexpr int left = (width - boxWidth) / 2, top = (height + boxHeight) / 2;
    struct {
        const char* text;
        int row;   // row of the caret
    } const cases[]{
        {"", 0}, {"one", 0}, {"words that wrap here", 1}, {"one\n", 1}, {"one\n\ntwo", 2}, {"wwwwwwwwwwwww", 1}};
    field->setPlaceHolder("");
    field->setDimensions(boxWidth, boxHeight);
    field->setLineBreakWithoutSpace(true);
    for (const char* font : {"Sans", ttf}) {
        if (font == ttf) field->setTTFConfig({.fontFilePath = ttf, .fontSize = 16});
        else field->setSystemFont(font, 16);
        for (const auto& [text, row] : cases)
            for (int alignment = 0; alignment < 3; ++alignment) {
                SCOPED_TRACE(testing::Message() << font << " " << text << " " << alignment);
                field->setHorizontalAlignment(TextHAlignment(alignment));
                field->setString(text);
                const Picture without = look(field);
                field->attachWithIME();
                const Picture with = look(field);
                field->detachWithIME();
                field->attachWithIME();
                EXPECT_TRUE(with == look(field));
                field->detachWithIME();

                const auto [caret, same] = std::ranges::mismatch(with, without);
                ASSERT_NE(with.end(), caret);
                const int x = (caret - with.begin()) % width, y = (caret - with.begin()) / width;
                EXPECT_EQ(row, (top - y - rowHeight / 2) / rowHeight);
                int end = 0;   // right end of the letters in the caret's row
                for (int i = 0; i < width; ++i)
                    if (without[(y + rowHeight / 2) * width + i] != Color4B::BLACK) end = i + 1;
                if (end > 0) EXPECT_NEAR(end + 1, x, 2);
                else EXPECT_NEAR(left + boxWidth * alignment / 2, x, 1);
            }
    }
}

TEST_F(TextFieldTTFTest, MovesItsCaretAfterAnyChange)
{
    const std::function<void()> changes[]{
        [&] { field->setDimensions(120, 25); },
        [&] { field->setString("a long text that scrolls in its only row"); },
        [&] { field->setSystemFontSize(15); },
        [&] { field->setString(""); },
        [&] { field->setTTFConfig({.fontFilePath = ttf, .fontSize = 16}); },
        [&] { keyboard.dispatchInsertText("name"); },   // the same text as the placeholder
        [&] { field->setAlignment(TextHAlignment::RIGHT, TextVAlignment::BOTTOM); },
    };
    field->attachWithIME();
    look(field);
    for (const auto& change : changes) {
        change();
        look(field);   // the first frame after a move isn't as sharp as the next
        const Picture changed = look(field);
        field->detachWithIME();
        field->attachWithIME();
        EXPECT_TRUE(changed == look(field)) << &change - changes;
    }
}

TEST_F(TextFieldTTFTest, HasItsCaretAtTheTapThatOpensTheKeyboard)
{
    field->setDimensions(200, 70);
    field->setAlignment(TextHAlignment::CENTER);
    field->setString("one\ntwo\nthree");
    look(field);
    field->attachWithIME();
    field->moveCaretTo({300, 45}, false);
    keyboard.dispatchInsertText("!");
    EXPECT_EQ("one\ntwo!\nthree", field->getString());
    field->detachWithIME();

    for (const int boxHeight : {25, 50}) {   // a text that is too long shows its start, until the player types
        field->setDimensions(200, boxHeight);
        field->setAlignment(TextHAlignment::LEFT);
        field->setString("these are far more words than one row or two rows can hold");
        look(field);
        field->attachWithIME();
        field->moveCaretTo(Vec2(width / 2 - 99, height / 2 + boxHeight / 2 - 1), false);
        keyboard.dispatchInsertText("!");
        EXPECT_TRUE(field->getString().starts_with("!these")) << field->getString();
        field->detachWithIME();
    }
}

TEST_F(TextFieldTTFTest, PutsItsCaretBesideWholeCharacters)
{
    for (const std::string text : {"a\U0001F600", "a\U0001F44D\U0001F3FD", "e\u0301\u0323"}) {
        field->setString(text);
        field->attachWithIME();
        look(field);
        const float end = field->getContentSize().width;
        for (const float beforeEnd : {0.0f, 3.0f}) {
            field->moveCaretTo(field->convertToWorldSpace({end - beforeEnd, 10}), false);
            keyboard.dispatchInsertText("!");
            EXPECT_EQ(text + "!", field->getString());
            keyboard.dispatchDeleteBackward();
        }
        field->detachWithIME();
    }
}

TEST_F(TextFieldTTFTest, FadesWithItsPanelWhileItScrolls)
{
    stage.scene()->setCascadeOpacityEnabled(true);
    stage.scene()->setOpacity(128);
    field->setDimensions(100, 28);
    field->setString("HHHHHHHHHHHHHHHHHHHHHH");
    const auto findBrightest = [this] { return std::ranges::max(look(field), {}, [](auto& c) { return c.g; }).g; };
    const int brightest = findBrightest();
    field->attachWithIME();
    EXPECT_EQ(brightest, findBrightest());
}

TEST_F(TextFieldTTFTest, ScrollsToTheRowWithItsCaret)
{
    constexpr int boxWidth = 120, boxHeight = 50;
    const Vec2 topLeft((width - boxWidth) / 2 + 1, (height + boxHeight) / 2 - 1);
    field->setDimensions(boxWidth, boxHeight);
    field->setString("these are far more words than two rows can hold");
    field->attachWithIME();
    look(field);
    field->moveCaretTo(topLeft + Vec2(boxWidth, -boxHeight), false);
    keyboard.dispatchInsertText("!");
    EXPECT_TRUE(field->getString().ends_with("hold!")) << field->getString();
    keyboard.dispatchEditText(platform::TextKey::start, false, false);
    look(field);
    field->moveCaretTo(topLeft, false);
    keyboard.dispatchInsertText("?");
    EXPECT_TRUE(field->getString().starts_with("?these")) << field->getString();
}

TEST_F(TextFieldTTFTest, ShowsAccentsAboveAScrollingText)
{
    const auto findTop = [this] {
        const Picture picture = look(field);
        const auto ink = std::find_if(picture.rbegin(), picture.rend(), [](auto& c) { return c != Color4B::BLACK; });
        return (ink - picture.rbegin()) / width;
    };
    field->setString("ẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾẾ");
    for (const int boxHeight : {28, 50}) {   // one row, and two rows
        field->setDimensions(100, boxHeight);
        const auto top = findTop();
        field->attachWithIME();
        keyboard.dispatchEditText(platform::TextKey::start, false, false);
        EXPECT_EQ(top, findTop()) << boxHeight;
        field->detachWithIME();
    }
}

TEST_F(TextFieldTTFTest, SupportsTextFromRightToLeft)
{
    using enum platform::TextKey;
    field->setString("ab \u05E9\u05DC\u05D5\u05DD");
    const auto boxes = field->locate(u"ab \u05E9\u05DC\u05D5\u05DD");
    ASSERT_EQ(8u, boxes.size());
    EXPECT_NEAR(field->getContentSize().width, boxes[3].origin.x, 2);
    for (int i = 3; i < 7; ++i) {
        EXPECT_LT(boxes[i + 1].origin.x, boxes[i].origin.x) << i;
        EXPECT_FLOAT_EQ(boxes[i + 1].origin.x, boxes[i].getMaxX()) << i;
    }

    field->attachWithIME();
    keyboard.dispatchEditText(start, false, false);
    for (int i = 0; i < 5; ++i) keyboard.dispatchEditText(right, false, i > 0);
    const Picture picture = look(field);
    const int below = (height / 2 - 9) * width;   // a row of pixels below the letters
    int bars = 0;
    for (int x = 1; x < width; ++x)
        bars += picture[below + x] != Color4B::BLACK && picture[below + x - 1] == Color4B::BLACK;
    EXPECT_EQ(2, bars) << "the last two letters stand between those that are selected";
}
