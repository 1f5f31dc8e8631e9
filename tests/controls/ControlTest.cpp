#include "engine/controls/ControlButton.h"
#include "engine/controls/ControlColourPicker.h"
#include "engine/controls/ControlPotentiometer.h"
#include "engine/controls/ControlSlider.h"
#include "engine/controls/ControlStepper.h"
#include "engine/controls/ControlSwitch.h"
#include "engine/controls/ScrollView.h"
#include "tests/controls/ControlStage.h"

using namespace cc;
using namespace cc::extension;

namespace {

constexpr int allEvents = 511;

/// Behaviour that all controls have in common.
class ControlTest : public ControlStage {
protected:
    ControlTest()
    {
        panel->setPosition(100, 100);
        stage.scene()->addChild(panel);
    }

    struct Kind {
        const char* name;
        std::function<Control*(Node* parent)> make;
        Vec2 grip;   // position of a touch that presses it, relative to the parent
    };
    const std::vector<Kind> kinds{
        {"button", [](Node* parent) { return add(parent, ControlButton::create(background("r"))); }, {0, 0}},
        {"slider",
            [](Node* parent) { return add(parent, ControlSlider::create(sprite("r"), sprite("g"), sprite("b"))); },
            {0, 0}},
        {"switch",
            [](Node* parent) {
                return add(parent, ControlSwitch::create(sprite("w"), sprite("r"), sprite("g"), sprite("b")));
            },
            {0, 0}},
        {"stepper", [](Node* parent) { return add(parent, ControlStepper::create(sprite("r"), sprite("g"))); },
            {10, 0}},
        {"knob",
            [](Node* parent) {
                return add(
                    parent, ControlPotentiometer::create("knob_track.png", "knob_progress.png", "knob_thumb.png"));
            },
            {0, 10}},
        {"hue", [](Node* parent) { return add(parent, ControlColourPicker::create())->getHuePicker(); }, {-80, 0}},
        {"shade", [](Node* parent) { return add(parent, ControlColourPicker::create())->getcolourPicker(); }, {10, 10}},
    };
    template<class T> static T* add(Node* parent, T* control)
    {
        parent->addChild(control);
        return control;
    }

    bool isPushedAt(Control* control, const Vec2& position)
    {
        stage.touchBegan(100 + position.x, 100 + position.y);
        const bool isPushed = control->isPushed();
        stage.touchCancelled(100 + position.x, 100 + position.y);
        return isPushed;
    }

    RefPtr<Node> panel = Node::create();
};

}

TEST_F(ControlTest, TakesTouchesOnlyWhileItIsVisibleAndEnabled)
{
    for (auto& [name, make, grip] : kinds) {
        Control* control = make(panel);
        stage.step();
        EXPECT_TRUE(isPushedAt(control, grip)) << name;
        panel->setVisible(false);
        EXPECT_FALSE(isPushedAt(control, grip)) << name << " in a hidden panel";
        panel->setVisible(true);
        control->setEnabled(false);
        EXPECT_FALSE(isPushedAt(control, grip)) << name << " that is disabled";
        panel->removeAllChildren();

        auto* view = add(panel, ScrollView::create({200, 200}, Node::create()));
        view->setPosition(-100, -100);
        view->setContentOffset({100, 100});
        control = make(view->getContainer());
        stage.step();
        EXPECT_TRUE(isPushedAt(control, grip)) << name;
        view->setViewSize({5, 5});
        EXPECT_FALSE(isPushedAt(control, grip)) << name << " outside of the view that it scrolls in";
        panel->removeAllChildren();
    }
}

TEST_F(ControlTest, SendsNoValueAfterAnInterruptedPress)
{
    const std::tuple<const char*, std::function<void(Control*)>, bool> cuts[]{
        {"cancelled", [this](Control*) { stage.touchCancelled(100, 100); }, true},
        {"removed", [this](Control*) { panel->removeFromParent(); }, false},
        {"hidden", [this](Control*) { panel->setVisible(false); }, true},
        {"switched off", [](Control* control) { control->setEnabled(false); }, true},
    };
    for (auto& [name, make, grip] : kinds) {
        for (auto& [how, cut, sendsCancel] : cuts) {
            SCOPED_TRACE(std::string(name) + " that is " + how);
            Control* control = make(panel);
            stage.step();
            stage.touchBegan(100 + grip.x, 100 + grip.y);
            EXPECT_TRUE(control->isPushed());
            int values = 0, cancels = 0;
            control->addTargetWithActionForControlEvents(
                nullptr, [&](Ref*, int) { ++cancels; }, Control::TOUCH_CANCEL);
            control->addTargetWithActionForControlEvents(
                nullptr, [&](Ref*, int) { ++values; }, Control::VALUE_CHANGED | Control::TOUCH_UP_INSIDE);
            cut(control);
            stage.touchMoved(105 + grip.x, 105 + grip.y);
            stage.steps(8, 0.2f);
            stage.touchEnded(105 + grip.x, 105 + grip.y);
            EXPECT_EQ(0, values);
            EXPECT_EQ(sendsCancel && dynamic_cast<ControlButton*>(control) ? 1 : 0, cancels);
            EXPECT_FALSE(control->isPushed() || control->isSelected() || control->isHighlighted());
            panel->removeAllChildren();
            panel->setVisible(true);
            if (!panel->getParent()) stage.scene()->addChild(panel);
        }
    }
}

TEST_F(ControlTest, SurvivesHandlersThatRemoveHideOrDisableIt)
{
    const std::function<void(Control*)> changes[]{[this](Control*) { panel->removeAllChildren(); },
        [this](Control*) { panel->setVisible(false); }, [](Control* self) { self->setEnabled(!self->isEnabled()); }};
    for (auto& [name, make, grip] : kinds) {
        for (auto& change : changes) {
            for (int event = 1; event <= allEvents; event <<= 1) {
                Control* control = make(panel);
                stage.step();   // from now on, only the panel owns it
                control->addTargetWithActionForControlEvents(
                    nullptr, [&, control](Ref*, int) { change(control); }, event);
                const Vec2 position = grip + Vec2(100, 100);
                stage.touchBegan(position.x, position.y);
                for (float x : {position.x + 2, 199.0f, 199.5f, position.x}) stage.touchMoved(x, position.y);
                stage.touchEnded(position.x, position.y);
                stage.touchBegan(position.x, position.y);
                stage.touchCancelled(position.x, position.y);
                panel->removeAllChildren();
                panel->setVisible(true);
            }
        }
    }
}

TEST_F(ControlTest, AllowsChangesOfActionsDuringAnEvent)
{
    auto* control = put(Control::create());
    std::string heard;
    const auto say = [&](const char* word) { return [&heard, word](Ref*, int) { heard += word; }; };
    Node *first = panel, *second = control;
    control->addTargetWithActionForControlEvents(
        first,
        [&](Ref*, int event) {
            heard += std::to_string(event) + " ";
            control->removeTargetWithActionForControlEvents(second, Control::TOUCH_DOWN);
            control->addTargetWithActionForControlEvents(nullptr, say("new "), Control::TOUCH_DOWN);
        },
        Control::TOUCH_DOWN);
    control->addTargetWithActionForControlEvents(second, say("second "), Control::TOUCH_DOWN | Control::TOUCH_CANCEL);
    control->sendActionsForControlEvents(Control::TOUCH_CANCEL | Control::TOUCH_DOWN);
    EXPECT_EQ("1 second ", heard);
    control->removeTargetWithActionForControlEvents(first, allEvents);
    control->sendActionsForControlEvents(Control::TOUCH_DOWN);
    EXPECT_EQ("1 second new ", heard);
}
