#include "engine/scene/event/IMEDispatcher.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

using namespace cc;

namespace {

std::string fieldCalls;   // the calls that the fields below got, in order

class Field : public IMEDelegate {
public:
    explicit Field(std::string name) : _name(std::move(name)) {}

    bool mayAttach = true, mayDetach = true;
    std::function<void()> onAsked, onDetached, onKeyboard;

private:
    void note(const std::string& call) { fieldCalls += _name + " " + call + "; "; }
    static bool answer(bool mayChange, const std::function<void()> onAsked)
    {
        if (onAsked) onAsked();
        return mayChange;
    }

    bool canAttachWithIME() override { return answer(mayAttach, onAsked); }
    void didAttachWithIME() override { note("attached"); }
    bool canDetachWithIME() override { return answer(mayDetach, onAsked); }
    void didDetachWithIME() override
    {
        note("detached");
        if (onDetached) onDetached();
    }
    void insertText(std::string_view text) override { note("gets " + std::string(text)); }
    void deleteBackward() override { note("deletes"); }
    void keyboardWillShow(const IMEKeyboardNotificationInfo&) override
    {
        note("sees the keyboard");
        if (onKeyboard) onKeyboard();
    }

    std::string _name;
};

class IMEDispatcherTest : public testing::Test {
protected:
    IMEDispatcherTest() { fieldCalls.clear(); }

    IMEDispatcher& dispatcher = *IMEDispatcher::sharedDispatcher();
    Field a{"a"};
    std::unique_ptr<Field> b = std::make_unique<Field>("b");
};

TEST_F(IMEDispatcherTest, SendsTextToTheAttachedDelegate)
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
    EXPECT_EQ("a attached; a gets x; a detached; b attached; b deletes; b detached; ", fieldCalls);
}

TEST_F(IMEDispatcherTest, AttachesADelegateOnlyIfBothAgree)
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
    EXPECT_EQ("b attached; b gets x; ", fieldCalls);
}

TEST_F(IMEDispatcherTest, ForgetsADestroyedDelegate)
{
    EXPECT_TRUE(b->attachWithIME());
    b = nullptr;
    dispatcher.dispatchInsertText("lost");
    EXPECT_TRUE(a.attachWithIME());

    b = std::make_unique<Field>("b");
    a.onDetached = [this] { b = nullptr; };
    EXPECT_FALSE(b->attachWithIME());
    dispatcher.dispatchInsertText("lost");
    EXPECT_EQ("b attached; a attached; a detached; ", fieldCalls);
}

TEST_F(IMEDispatcherTest, DoesNotAttachADelegateThatIsDestroyedByAQuestion)
{
    const auto destroy = [this] { b = nullptr; };
    b->onAsked = destroy;
    EXPECT_FALSE(b->attachWithIME());

    b = std::make_unique<Field>("b");
    EXPECT_TRUE(a.attachWithIME());
    a.onAsked = destroy;
    EXPECT_FALSE(b->attachWithIME());
    dispatcher.dispatchInsertText("x");
    EXPECT_EQ("a attached; a gets x; ", fieldCalls);
}

TEST_F(IMEDispatcherTest, DoesNotAttachADelegateThatIsDetachedMeanwhile)
{
    EXPECT_TRUE(a.attachWithIME());
    a.onDetached = [this] { b->detachWithIME(); };
    EXPECT_FALSE(b->attachWithIME());
    dispatcher.dispatchInsertText("lost");
    EXPECT_TRUE(b->attachWithIME());
    EXPECT_EQ("a attached; a detached; b attached; ", fieldCalls);
}

TEST_F(IMEDispatcherTest, ReportsTheKeyboardToAllDelegatesBeginningWithTheNewest)
{
    Field c("c");
    c.onKeyboard = [this] { b = nullptr; };
    dispatcher.dispatchKeyboardWillShow({});
    EXPECT_EQ("c sees the keyboard; a sees the keyboard; ", fieldCalls);
}

}
