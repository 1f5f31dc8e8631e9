#include "engine/controls/ControlButton.h"

#include "engine/text/Label.h"
#include "tests/controls/ControlStage.h"

using namespace cc;
using namespace cc::extension;
using enum Control::State;

namespace {

class ControlButtonTest : public ControlStage {
protected:
    /// The button has 80 by 40 points and is in the middle of the window.
    ControlButton* makeButton(const char* title = "")
    {
        auto* button = ControlButton::create(Label::createWithSystemFont(title, "Sans", 12), background("r"));
        button->setPreferredSize({80, 40});
        return put(button);
    }
    static std::string titleOf(ControlButton* button)
    {
        return dynamic_cast<LabelProtocol&>(*button->getTitleLabel()).getString();
    }
};

}

TEST_F(ControlButtonTest, ReportsTouches)
{
    struct {
        const char* name;
        void (*prepare)(ControlButton&);
        std::vector<float> positions;   // x positions of the touch, relative to the middle of the button
        const char* events;
    } cases[]{
        {"tap", [](auto&) {}, {0, 0}, "1 32 "},
        {"out and in again", [](auto&) {}, {0, 10, 60, 70, 30, 30}, "1 2 16 4 8 32 "},
        {"out", [](auto&) {}, {0, 60, 60}, "1 16 64 "},
        {"disabled", [](auto& button) { button.setEnabled(false); }, {0, 10, 10}, ""},
        {"selected", [](auto& button) { button.setSelected(true); }, {0, 10, 60, 60}, "1 64 "},
    };
    for (auto& [name, prepare, positions, events] : cases) {
        auto* button = makeButton();
        std::string heard;
        button->addTargetWithActionForControlEvents(
            nullptr, [&](Ref*, int event) { heard += std::to_string(event) + " "; }, 511);
        prepare(*button);
        stage.touchBegan(100 + positions.front(), 100);
        for (std::size_t i = 1; i + 1 < positions.size(); ++i) stage.touchMoved(100 + positions[i], 100);
        stage.touchEnded(100 + positions.back(), 100);
        EXPECT_EQ(events, heard) << name;
        button->removeFromParent();
    }
}

TEST_F(ControlButtonTest, ReportsTwoTapsAtTheSameTime)
{
    int taps = 0;
    makeButton()->addTargetWithActionForControlEvents(
        nullptr, [&](Ref*, int) { ++taps; }, Control::TOUCH_UP_INSIDE);
    for (int finger : {0, 1}) stage.touchBegan(100, 100, finger);
    for (int finger : {0, 1}) stage.touchEnded(100, 100, finger);
    EXPECT_EQ(2, taps);
}

TEST_F(ControlButtonTest, GivesItsPartsItsColourAndOpacity)
{
    auto* button = makeButton("title");
    button->setBackgroundSpriteForState(background("w"), NORMAL);
    button->setColor(Color3B::GREEN);
    EXPECT_EQ(Color3B::GREEN, button->getTitleLabel()->getDisplayedColor());
    button->needsLayout();
    EXPECT_EQ(Color3B::WHITE, button->getTitleLabel()->getDisplayedColor()) << "the colour of the title";
    EXPECT_EQ("g", look({{65, 100}}));

    button->setOpacity(102);
    EXPECT_EQ(102, button->getBackgroundSprite()->getOpacity());
    stage.scene()->setCascadeOpacityEnabled(true);
    stage.scene()->setOpacity(128);
    EXPECT_EQ(51, button->getTitleLabel()->getDisplayedOpacity());
}

TEST_F(ControlButtonTest, DoesNotChangePartsThatHaveAnotherParent)
{
    auto* button = makeButton();
    const RefPtr background = button->getBackgroundSprite();
    background->removeFromParent();
    put(background.get())->addChild(button);
    background->setColor(Color3B::GREEN);
    button->setOpacity(102);
    EXPECT_EQ(Color3B::GREEN, button->getDisplayedColor());
    EXPECT_EQ(255, background->getOpacity());
}

TEST_F(ControlButtonTest, ShowsABackgroundForEachState)
{
    auto* button = makeButton();
    const Vec2 middle(100, 100);
    button->setBackgroundSpriteForState(background("g"), HIGHLIGHTED);
    button->setHighlighted(true);
    EXPECT_EQ("g", look({middle}));
    button->setEnabled(false);
    button->setHighlighted(false);
    EXPECT_EQ(DISABLED, button->getState());
    EXPECT_EQ("r", look({middle})) << "the normal background replaces a missing one";
    button->setBackgroundSpriteForState(background("b"), NORMAL);
    EXPECT_EQ("b", look({middle}));
    button->setBackgroundSpriteForState(button->getBackgroundSprite(), NORMAL);
    button->setTitleLabelForState(button->getTitleLabel(), NORMAL);
    EXPECT_EQ("b", look({middle}));
}

TEST_F(ControlButtonTest, ShrinksTheCornersOfALowBackground)
{
    addFrame("nine",
        "rgb"
        "bwr"
        "gbw",
        3, 10);
    auto* button = makeButton();
    button->setBackgroundSpriteForState(background("nine"), NORMAL);
    button->setPreferredSize({60, 10});
    EXPECT_EQ("rgb", look({{72, 103}, {100, 103}, {128, 103}}));
    EXPECT_EQ("gbw", look({{72, 97}, {100, 97}, {128, 97}}));
}

TEST_F(ControlButtonTest, AddsTheColoursOfTheHighlight)
{
    auto* button = makeButton();
    const auto pressed = [&] {
        button->setHighlighted(true);
        stage.step();
        const Color4B color = stage.pixel(100, 100);
        button->setHighlighted(false);
        return color;
    };
    button->setAdditiveMode(true);   // ignored, since there is no highlighted background yet
    button->setBackgroundSpriteForState(background("b"), HIGHLIGHTED);
    EXPECT_EQ(Color4B::BLUE, pressed());
    button->setAdditiveMode(true);
    EXPECT_EQ(Color4B::MAGENTA, pressed());
    EXPECT_EQ("r", look({{100, 100}}));
    button->setAdditiveMode(false);
    EXPECT_EQ(Color4B::BLUE, pressed());
}

TEST_F(ControlButtonTest, ShowsATitleForEachState)
{
    auto* button = makeButton("one");
    EXPECT_EQ("one", button->getTitleForState(HIGHLIGHTED));
    button->setTitleForState("two", HIGHLIGHTED);
    button->setHighlighted(true);
    EXPECT_EQ("two", titleOf(button));
    button->setTitleForState("", NORMAL);
    button->setHighlighted(false);
    EXPECT_EQ("", titleOf(button));

    button = makeButton();
    dynamic_cast<LabelProtocol&>(*button->getTitleLabel()).setString("own");
    stage.tap(100, 100);
    EXPECT_EQ("own", titleOf(button)) << "a label without a title keeps its text";
}

TEST_F(ControlButtonTest, IsAsLargeAsItsTitleOrItsPreferredSize)
{
    auto* button = put(ControlButton::create("OK", "Sans", 20));
    const Size title = button->getTitleLabel()->getContentSize();
    EXPECT_EQ(title + Size(16, 4), button->getContentSize());
    button->setMargins(10, 5);
    EXPECT_EQ(title + Size(20, 10), button->getContentSize());
    button->setPreferredSize({100, 0});
    EXPECT_EQ(Size(100, title.height), button->getContentSize());
    button->setPreferredSize({100, 40});
    EXPECT_EQ(Size(100, 40), button->getContentSize());
    button->setPreferredSize(Size::ZERO);
    EXPECT_EQ(title + Size(20, 10), button->getContentSize());
}

TEST_F(ControlButtonTest, GrowsWhileItIsPressed)
{
    const RefPtr button = makeButton();
    button->setScale(0.5f);
    stage.touchBegan(100, 100);
    stage.steps(10);
    EXPECT_FLOAT_EQ(0.55f, button->getScale());
    stage.touchEnded(100, 100);
    stage.steps(2);
    stage.touchBegan(100, 100);   // again, while it shrinks
    stage.steps(10);
    EXPECT_FLOAT_EQ(0.55f, button->getScale());
    stage.touchEnded(100, 100);
    stage.steps(2);
    button->removeFromParent();   // while it shrinks again
    put(button.get());
    EXPECT_FLOAT_EQ(0.5f, button->getScale());
    stage.tap(100, 100);
    stage.steps(10);
    EXPECT_FLOAT_EQ(0.5f, button->getScale());
}
