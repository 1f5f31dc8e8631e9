#include "engine/event/IMEDispatcher.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

using namespace cc;

namespace {

std::string story;   // the calls that the fields below got, in order

class Field : public IMEDelegate {
public:
    explicit Field(std::string name) : _name(std::move(name)) {}

    bool mayAttach = true, mayDetach = true;
    std::function<void()> onAsked, onDetached, onKeyboard;

private:
    void tell(const std::string& what) { story += _name + " " + what + "; "; }
    static bool answer(bool mayChange, const std::function<void()> onAsked)
    {
        if (onAsked) onAsked();
        return mayChange;
    }

    bool canAttachWithIME() override { return answer(mayAttach, onAsked); }
    void didAttachWithIME() override { tell("attached"); }
    bool canDetachWithIME() override { return answer(mayDetach, onAsked); }
    void didDetachWithIME() override
    {
        tell("detached");
        if (onDetached) onDetached();
    }
    void insertText(std::string_view text) override { tell("gets " + std::string(text)); }
    void deleteBackward() override { tell("deletes"); }
    void keyboardWillShow(const IMEKeyboardNotificationInfo&) override
    {
        tell("sees the keyboard");
        if (onKeyboard) onKeyboard();
    }

    std::string _name;
};

class IMEDispatcherTest : public testing::Test {
protected:
    IMEDispatcherTest() { story.clear(); }

    IMEDispatcher& dispatcher = *IMEDispatcher::sharedDispatcher();
    Field a{"a"};
    std::unique_ptr<Field> b = std::make_unique<Field>("b");
};

TEST_F(IMEDispatcherTest, TextGoesToTheOneThatIsAttached)
{
    dispatcher.dispatchInsertText("lost");
    EXPECT_TRUE(a.attachWithIME());
    dispatcher.dispatchInsertText("x");
    dispatcher.dispatchInsertText("");
    EXPECT_TRUE(b->attachWithIME());
    dispatcher.dispatchDeleteBackward();
    EXPECT_FALSE(a.detachWithIME());
    EXPECT_TRUE(b->detachWithIME());
    dispatcher.dispatchDeleteBackward();
    EXPECT_EQ("a attached; a gets x; a detached; b attached; b deletes; b detached; ", story);
}

TEST_F(IMEDispatcherTest, BothMustAgreeToAChange)
{
    a.mayAttach = false;
    EXPECT_FALSE(a.attachWithIME());
    EXPECT_TRUE(b->attachWithIME());
    EXPECT_FALSE(a.attachWithIME());
    a.mayAttach = true;
    b->mayDetach = false;
    EXPECT_FALSE(a.attachWithIME());
    EXPECT_FALSE(b->detachWithIME());
    dispatcher.dispatchInsertText("x");
    EXPECT_EQ("b attached; b gets x; ", story);
}

TEST_F(IMEDispatcherTest, OneThatDiesIsForgotten)
{
    EXPECT_TRUE(b->attachWithIME());
    b = nullptr;
    dispatcher.dispatchInsertText("lost");
    EXPECT_TRUE(a.attachWithIME());

    b = std::make_unique<Field>("b");
    a.onDetached = [this] { b = nullptr; };
    EXPECT_FALSE(b->attachWithIME());
    dispatcher.dispatchInsertText("lost");
    EXPECT_EQ("b attached; a attached; a detached; ", story);
}

TEST_F(IMEDispatcherTest, OneThatDiesWhileSomebodyIsAskedIsNotAttached)
{
    const auto destroy = [this] { b = nullptr; };
    b->onAsked = destroy;
    EXPECT_FALSE(b->attachWithIME());

    b = std::make_unique<Field>("b");
    EXPECT_TRUE(a.attachWithIME());
    a.onAsked = destroy;
    EXPECT_FALSE(b->attachWithIME());
    dispatcher.dispatchInsertText("x");
    EXPECT_EQ("a attached; a gets x; ", story);
}

TEST_F(IMEDispatcherTest, OneThatLeavesBeforeItsTurnIsNotAttached)
{
    EXPECT_TRUE(a.attachWithIME());
    a.onDetached = [this] { b->detachWithIME(); };
    EXPECT_FALSE(b->attachWithIME());
    dispatcher.dispatchInsertText("lost");
    EXPECT_TRUE(b->attachWithIME());
    EXPECT_EQ("a attached; a detached; b attached; ", story);
}

TEST_F(IMEDispatcherTest, AllSeeTheKeyboardTheNewestFirst)
{
    Field c("c");
    c.onKeyboard = [this] { b = nullptr; };
    dispatcher.dispatchKeyboardWillShow({});
    EXPECT_EQ("c sees the keyboard; a sees the keyboard; ", story);
}

}
