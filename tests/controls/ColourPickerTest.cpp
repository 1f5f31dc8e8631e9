#include "engine/controls/ControlColourPicker.h"
#include "tests/controls/ControlStage.h"

using namespace cc;
using namespace cc::extension;

namespace {

class ColourPickerTest : public ControlStage {
protected:
    /// The picker is in the middle of the window. The centre of its ring and its disc is at (90, 100).
    ControlColourPicker* makePicker()
    {
        auto* picker = put(ControlColourPicker::create());
        picker->addTargetWithActionForControlEvents(
            nullptr, [this](Ref*, int) { ++changes; }, Control::VALUE_CHANGED);
        return picker;
    }

    int changes = 0;
};

}

TEST_F(ColourPickerTest, ShowsColoursAndReportsOnlyTouches)
{
    auto* picker = makePicker();
    picker->setColor(Color3B::RED);
    EXPECT_EQ(0, changes);
    EXPECT_EQ(0, picker->getHuePicker()->getHue());
    EXPECT_EQ(1, picker->getcolourPicker()->getSaturation());
    EXPECT_EQ(1, picker->getcolourPicker()->getBrightness());
    stage.tap(90 + 70, 100);   // the opposite side of the ring
    EXPECT_EQ(Color3B(0, 255, 255), picker->getColor());
    stage.tap(90 + 50, 100);   // grey on the disc
    EXPECT_EQ(2, changes);
    const Color3B grey = picker->getColor();
    EXPECT_NEAR(grey.r, grey.g, 5);
    stage.tap(90 + 83, 100);
    EXPECT_EQ(2, changes);

    picker->setEnabled(false);
    stage.tap(90 + 70, 100);
    EXPECT_EQ(2, changes);
    EXPECT_EQ(128, picker->getHuePicker()->getSlider()->getOpacity());
}

TEST_F(ColourPickerTest, KeepsTheMarkerOnTheDisc)
{
    auto* disc = makePicker()->getcolourPicker();
    drag({90, 100}, {199, 100}, 1);
    EXPECT_EQ(disc->getStartPos() + Vec2(130, 65), disc->getSlider()->getPosition());
    EXPECT_NEAR(0, disc->getSaturation(), 0.02f);
    EXPECT_NEAR(0.46f, disc->getBrightness(), 0.01f);
}

TEST_F(ColourPickerTest, KeepsTheHueOfGreys)
{
    auto* picker = makePicker();
    picker->setColor(Color3B::GREEN);
    for (const Color3B& grey : {Color3B::WHITE, Color3B(128, 128, 128), Color3B::BLACK}) {
        picker->setColor(grey);
        EXPECT_EQ(120, picker->getHuePicker()->getHue());
        picker->hueSliderValueChanged(picker->getHuePicker(), 0);
        EXPECT_EQ(grey, picker->getColor());
    }
}

TEST_F(ColourPickerTest, ShowsARingAtAnyPosition)
{
    makePicker()->removeFromParent();                                 // loads the sprite sheet
    auto* ring = ControlHuePicker::create(stage.scene(), {10, 20});   // 170 points wide
    stage.scene()->addChild(ring);
    stage.tap(95 + 50, 105);
    EXPECT_EQ(0, ring->getHue());
    stage.tap(95, 105 + 70);
    EXPECT_FLOAT_EQ(270, ring->getHue());
    EXPECT_NEAR(95, ring->getSlider()->getPositionX(), 0.1f);
}

TEST_F(ColourPickerTest, SurvivesPartsThatScriptsKeep)
{
    const RefPtr ring = makePicker()->getHuePicker();
    stage.scene()->removeAllChildren();
    stage.step();
    ring->sendActionsForControlEvents(Control::VALUE_CHANGED);
    EXPECT_EQ(0, changes);
}

TEST_F(ColourPickerTest, SurvivesAHandlerThatRemovesIt)
{
    for (const int x : {70, 50}) {   // the ring and the disc
        auto* picker = makePicker();
        const auto remove = [this](Ref*, int) { stage.scene()->removeAllChildren(); };
        const auto ask = [](Ref* sender, int) { EXPECT_FALSE(static_cast<Node*>(sender)->isRunning()); };
        picker->addTargetWithActionForControlEvents(nullptr, remove, Control::VALUE_CHANGED);
        picker->addTargetWithActionForControlEvents(nullptr, ask, Control::VALUE_CHANGED);
        stage.step();
        stage.tap(90 + x, 100);
    }
    EXPECT_EQ(2, changes);
}

TEST_F(ColourPickerTest, IsNotCreatedWithoutItsSpriteSheet)
{
    useFiles("games/widgets/res/");
    EXPECT_EQ(nullptr, ControlColourPicker::create());
    EXPECT_EQ(nullptr, ControlHuePicker::create(stage.scene(), Vec2::ZERO));
    EXPECT_EQ(nullptr, ControlSaturationBrightnessPicker::create(nullptr, Vec2::ZERO));
}
