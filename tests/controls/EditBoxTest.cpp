#include "engine/controls/EditBox.h"

#include "engine/text/LabelProtocol.h"
#include "tests/scene/director/FakeSurface.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;
using namespace cc::extension;
using enum platform::TextKey;
using Words = std::vector<std::string>;

namespace {

platform::Surface& surface() { return platform::Platform::getInstance()->surface(); }

class EditBoxTest : public testing::Test {
protected:
    EditBoxTest() { stage.scene()->addChild(box); }

    EditBox* makeBox(float x = 100, float y = 100)
    {
        auto* box = EditBox::create({160, 40}, Scale9Sprite::create());
        box->setPosition(x, y);
        box->setFont("Sans", 20);
        box->onEvent = [this](std::string_view event, EditBox*) { events.emplace_back(event); };
        return box;
    }
    void type(const char* text) { surface().listener->insertText(text); }
    void press(platform::TextKey key, bool selecting = false) { surface().listener->editText(key, false, selecting); }
    Words takeEvents() { return std::exchange(events, {}); }

    Words events;   // outlives the boxes, which still send "ended" when the stage is closed
    test::Stage stage{480, 320};
    RefPtr<EditBox> box = makeBox();
};

}

TEST_F(EditBoxTest, OpensWithATapAndClosesWithTheReturnKey)
{
    EXPECT_EQ("", box->getText());
    stage.tap(100, 100);
    EXPECT_TRUE(surface().isKeyboardShown());
    type("a");
    type("b\n");
    EXPECT_FALSE(surface().isKeyboardShown());
    EXPECT_EQ((Words{"began", "changed", "changed", "ended", "return"}), takeEvents());
    EXPECT_EQ("ab", box->getText());
    type("c");
    EXPECT_EQ("ab", box->getText());
}

TEST_F(EditBoxTest, ClosesWithATouchOnAnotherBox)
{
    auto* other = makeBox(300, 100);
    stage.scene()->addChild(other);
    stage.tap(100, 100);
    stage.tap(300, 100);
    EXPECT_FALSE(box->isEditing());
    EXPECT_TRUE(other->isEditing());
    EXPECT_EQ((Words{"began", "ended", "return", "began"}), takeEvents());

    stage.tap(100, 100);
    takeEvents();
    other->openKeyboard();   // now this box has the keyboard
    type("x");
    EXPECT_TRUE(surface().isKeyboardShown());
    EXPECT_EQ("x", other->getText());
    EXPECT_EQ((Words{"ended", "return", "began", "changed"}), takeEvents());
}

TEST_F(EditBoxTest, MovesTheCaretWithATapAndSelectsWithADrag)
{
    stage.tap(100, 100);
    type("ab");
    stage.tap(26, 100);
    type("x");
    EXPECT_EQ("xab", box->getText());
    stage.touchBegan(170, 100);
    stage.touchMoved(26, 100);
    stage.touchEnded(26, 100);
    type("y");
    EXPECT_EQ("y", box->getText());

    box->setText("\u05E9\u05DC");   // is written from right to left
    stage.tap(26, 100);
    type("x");
    EXPECT_EQ("\u05E9\u05DCx", box->getText());
    EXPECT_TRUE(box->isEditing());
}

TEST_F(EditBoxTest, SendsNoButtonEventsWhileTheCaretMoves)
{
    int presses = 0;
    box->addTargetWithActionForControlEvents(
        nullptr, [&](Ref*, int) { ++presses; }, ~0);
    for (const bool closes : {false, true}) {
        for (const auto end : {&test::Stage::touchEnded, &test::Stage::touchCancelled}) {
            box->openKeyboard();
            stage.touchBegan(100, 100);
            if (closes) box->closeKeyboard();
            stage.touchMoved(110, 100);
            (stage.*end)(110, 100, 0);
            EXPECT_EQ(!closes, box->isEditing());
            EXPECT_EQ(0, presses);
        }
    }
}

TEST_F(EditBoxTest, CopiesAndPastesButNeverCopiesPasswords)
{
    box->openKeyboard();
    type("one");
    press(selectAll);
    press(copy);
    press(right);
    press(paste);
    EXPECT_EQ("oneone", box->getText());
    press(selectAll);
    press(cut);
    EXPECT_EQ("", box->getText());
    EXPECT_EQ("oneone", surface().clipboard());

    surface().setClipboard("two\nlines");
    press(paste);
    EXPECT_EQ("two lines", box->getText());
    box->setInputFlag(EditBox::InputFlag::PASSWORD);
    press(selectAll);
    press(cut);
    EXPECT_EQ("two lines", box->getText());
    EXPECT_EQ("two\nlines", surface().clipboard());
}

TEST_F(EditBoxTest, ShowsADotForEachCharacterOfAPassword)
{
    box->setInputFlag(EditBox::InputFlag::PASSWORD);
    box->openKeyboard();
    type("a你\U0001F600");
    int dots = 0;
    const std::function<void(Node*)> search = [&](Node* node) {
        auto* label = dynamic_cast<LabelProtocol*>(node);
        if (label && label->getString() == "●●●") ++dots;
        for (Node* child : node->getChildren()) search(child);
    };
    search(box);
    EXPECT_EQ(1, dots);
    press(left);   // past the last dot, which stands for two UTF-16 units
    type("b");
    EXPECT_EQ("a你b\U0001F600", box->getText());
}

TEST_F(EditBoxTest, LimitsOnlyTypedText)
{
    box->openKeyboard();
    box->setInputMode(EditBox::InputMode::NUMERIC);
    type("1a");
    type("2");
    EXPECT_EQ("2", box->getText());
    surface().setClipboard("xyz");
    press(paste);
    EXPECT_EQ("2xyz", box->getText());

    box->setInputMode(EditBox::InputMode::ANY);
    box->setMaxLength(5);
    takeEvents();
    type("ab");
    EXPECT_EQ(Words{}, takeEvents());
    type("b");
    EXPECT_EQ("2xyzb", box->getText());
    box->setText("one. two three");
    EXPECT_EQ(Words{"changed"}, takeEvents());
}

TEST_F(EditBoxTest, CapitalisesTypedText)
{
    struct {
        EditBox::InputFlag flag;
        const char* outcome;
    } cases[]{
        {EditBox::InputFlag::SENSITIVE, "one été. я"},
        {EditBox::InputFlag::CAPITAL_SENTENCES, "One été. Я"},
        {EditBox::InputFlag::CAPITAL_WORDS, "One Été. Я"},
        {EditBox::InputFlag::CAPITAL_LETTERS, "ONE ÉTÉ. Я"},
    };
    for (auto [flag, outcome] : cases) {
        box->setText("");
        box->setInputFlag(flag);
        box->openKeyboard();
        for (const char* letter : {"o", "n", "e", " ", "é", "t", "é", ".", " ", "я"}) type(letter);
        EXPECT_EQ(outcome, box->getText());
    }
    setenv("LC_ALL", "tr_TR.UTF-8", 1);
    type("iı");
    unsetenv("LC_ALL");
    EXPECT_EQ("ONE ÉTÉ. ЯİI", box->getText());
}

TEST_F(EditBoxTest, KeepsComposedTextWhenItCloses)
{
    box->openKeyboard();
    surface().listener->composeText("한");
    EXPECT_EQ("한", box->getText());
    EXPECT_EQ((Words{"began", "changed"}), takeEvents());
    type("한");
    EXPECT_EQ(Words{}, takeEvents());
    surface().listener->composeText("ma");
    box->closeKeyboard();
    EXPECT_EQ("한ma", box->getText());
    EXPECT_EQ((Words{"changed", "ended", "return"}), takeEvents());

    box->setInputMode(EditBox::InputMode::NUMERIC);
    box->openKeyboard();
    surface().listener->composeText("12a3");
    type("12a3 ");
    EXPECT_EQ("한ma123", box->getText());
}

TEST_F(EditBoxTest, LetsAHandlerCorrectTheTextWhileItIsComposed)
{
    box->onEvent = [this](std::string_view event, EditBox*) {
        events.emplace_back(event);
        std::string text = box->getText().substr(0, 9);
        std::erase(text, ' ');
        if (event == "changed") box->setText(text);
    };
    box->openKeyboard();
    for (const char* spelling : {"z", "zhang san", "zhang san feng"}) surface().listener->composeText(spelling);
    EXPECT_EQ("", box->getText());
    type("张三丰");
    EXPECT_EQ("张三丰", box->getText());
    EXPECT_EQ((Words{"began", "changed"}), takeEvents());

    box->setText("");
    surface().listener->composeText("li si");
    stage.tap(100, 100);
    EXPECT_EQ(Words{"changed"}, takeEvents());
    surface().listener->composeText(" a");
    box->closeKeyboard();
    EXPECT_EQ((Words{"changed", "ended", "return"}), takeEvents());
    EXPECT_EQ("lisia", box->getText());
}

TEST_F(EditBoxTest, ClosesTheKeyboardWhenItCanNotBeUsed)
{
    const RefPtr panel = Node::create();
    stage.scene()->addChild(panel);
    panel->addChild(box);
    const std::function<void()> endings[]{[&] { panel->setVisible(false); }, [&] { box->setVisible(false); },
        [&] { box->setEnabled(false); }, [&] { panel->removeFromParent(); }};
    for (auto& end : endings) {
        box->openKeyboard();
        EXPECT_TRUE(surface().isKeyboardShown());
        end();
        stage.steps(2);
        EXPECT_FALSE(surface().isKeyboardShown());
        EXPECT_EQ((Words{"began", "ended", "return"}), takeEvents());
        panel->setVisible(true);
        box->setVisible(true);
        box->setEnabled(true);
    }
}

TEST_F(EditBoxTest, MovesUpForTheOnScreenKeyboard)
{
    test::FakeSurface phone;
    const RefPtr before = stage.director()->getOpenGLView();
    const RefPtr view = GLView::createWithEAGLView(std::make_unique<CCEAGLView>(phone));
    view->setDesignResolutionSize(phone.width() / 2.0f, phone.height() / 2.0f, ResolutionPolicy::EXACT_FIT);
    stage.director()->setOpenGLView(view);
    box->openKeyboard();
    const auto movedBy = [&](float height) {
        const platform::KeyboardFrame hidden{0, float(phone.height()), float(phone.width()), 2 * height};
        platform::KeyboardFrame shown = hidden;
        shown.y -= shown.height;
        phone.listener->keyboard(platform::KeyboardPhase::willShow, hidden, shown, 0.3f);
        return phone.moved / 2;
    };
    EXPECT_EQ(0, movedBy(75));
    EXPECT_EQ(24, movedBy(100));
    EXPECT_EQ(1, movedBy(77)) << "it keeps a margin of 4 below the box";
    phone.listener->keyboard(platform::KeyboardPhase::willHide, {}, {}, 0.3f);
    EXPECT_EQ(0, phone.moved);
    box->closeKeyboard();
    stage.director()->setOpenGLView(before);
    view->end();
}

TEST_F(EditBoxTest, SurvivesHandlersThatRemoveItOrOpenAnother)
{
    for (const char* ending : {"began", "changed", "ended", "return"}) {
        const RefPtr dialog = makeBox(200, 200);
        stage.scene()->addChild(dialog);
        dialog->onEvent = [&, ending](std::string_view event, EditBox* source) {
            events.emplace_back(event);
            if (event == ending) source->removeFromParent();
        };
        stage.step();
        dialog->openKeyboard();
        type("x");
        if (dialog->getParent()) dialog->closeKeyboard();
        EXPECT_FALSE(surface().isKeyboardShown()) << ending;
        EXPECT_EQ(1, std::ranges::count(events, "ended")) << ending;
        EXPECT_EQ(1, std::ranges::count(takeEvents(), "return")) << ending;
        stage.step();
    }

    auto* next = makeBox(300, 100);
    stage.scene()->addChild(next);
    box->onEvent = [&](std::string_view event, EditBox*) {
        if (event == "return") next->openKeyboard();
    };
    box->openKeyboard();
    type("\nz");
    type("z");
    EXPECT_TRUE(surface().isKeyboardShown());
    EXPECT_EQ("z", next->getText());

    // A box that is removed while it opens sends no event.
    const RefPtr gone = makeBox(200, 200);
    stage.scene()->addChild(gone);
    next->onEvent = [&](std::string_view event, EditBox*) {
        if (event == "ended") gone->removeFromParent();
    };
    takeEvents();
    gone->openKeyboard();
    EXPECT_FALSE(gone->isEditing());
    EXPECT_EQ(Words(), takeEvents());
}

TEST_F(EditBoxTest, ScrollsALongTextWithTheCaret)
{
    box->setFontColor(Color3B::RED);
    box->openKeyboard();
    const auto hasInk = [&](int fromX, int toX) {
        stage.step();
        for (int x = fromX; x < toX; ++x)
            for (int y = 85; y < 115; ++y)
                if (stage.pixel(x, y).r > 100) return true;
        return false;
    };
    surface().setClipboard(std::string(10000, 'W'));
    press(paste);
    EXPECT_TRUE(hasInk(150, 175));
    EXPECT_FALSE(hasInk(175, 200)) << "beside the box";
    press(start);
    type("    ");
    press(start);
    EXPECT_FALSE(hasInk(30, 40));
    EXPECT_TRUE(hasInk(150, 175));

    box->closeKeyboard();
    stage.tap(26, 100);   // a closed box shows the start of its text
    type("x");
    EXPECT_TRUE(box->getText().starts_with('x'));
}
