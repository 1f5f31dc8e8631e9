#include "engine/scene/event/EventDispatcher.h"
#include "tests/controls/TouchStage.h"

using namespace cc;
using namespace cc::extension;

namespace {

/// Which touches count as taps on a node, for each kind of node.
class TapTest : public TouchStage, public testing::WithParamInterface<TouchStage::Target> {
protected:
    bool isMenu() const { return dynamic_cast<Menu*>(target); }   // a menu reports only taps

    bool isHighlighted() const
    {
        if (auto* widget = dynamic_cast<ui::Widget*>(target)) return widget->isHighlighted();
        if (auto* control = dynamic_cast<Control*>(target)) return control->isHighlighted();
        return static_cast<Menu*>(target)->getPressedItem();
    }
};

INSTANTIATE_TEST_SUITE_P(, TapTest, testing::ValuesIn(TouchStage::getTapTargets()),
    [](const auto& test) { return TouchStage::getTestName(test.param.name); });

}

/// A game may close a menu at the end of any touch. The item under that touch is bought all the same.
TEST_P(TapTest, ATargetThatIsHiddenByTheEndOfTheTouchIsTapped)
{
    EXPECT_EQ("e", play(GetParam(), [&] {
        auto* closer = EventListenerTouchOneByOne::create();
        closer->onTouchBegan = [](Touch*, Event*) { return true; };
        closer->onTouchEnded = [this](Touch*, Event*) { target->getParent()->setVisible(false); };
        stage.scene()->getEventDispatcher()->addEventListenerWithFixedPriority(closer, -1);
        press();
        lift();
        closer->stopListening();
    }));
}

TEST_P(TapTest, ATargetThatWasHiddenRemovedOrDisabledEarlierIsNotTapped)
{
    const std::tuple<const char*, std::function<void()>, bool> rows[]{
        {"in a hidden dialog", [this] { target->getParent()->setVisible(false); }, true},
        {"removed", [this] { target->removeFromParent(); }, false},
        {"removed with its dialog", [this] { target->getParent()->removeFromParent(); }, false},
        {"disabled",
            [this] {
                if (auto* widget = dynamic_cast<ui::Widget*>(target)) widget->setEnabled(false);
                else if (auto* control = dynamic_cast<Control*>(target)) control->setEnabled(false);
                else static_cast<MenuItem*>(target->getChildren().front())->setEnabled(false);
            },
            true},
    };
    for (const auto& [name, change, reportsCancel] : rows) {
        SCOPED_TRACE(name);
        const std::string events = play(GetParam(), [&] {
            press();
            change();
            stage.step();
            EXPECT_FALSE(heard.ends_with('c')) << "the touch is judged only at its end";
            lift();
            stage.step();
        });
        EXPECT_EQ(reportsCancel && !isMenu() ? "c" : "", events);
    }
}

/// When the target is resumed or added again, it continues with the touch, or gets "cancelled" if the touch has ended
/// meanwhile.
TEST_P(TapTest, APausedOrRemovedTargetGetsNoEventsAndIsNotHighlighted)
{
    const std::pair<std::function<void()>, std::function<void()>> absences[]{
        {[this] { target->pause(); }, [this] { target->resume(); }},
        {[this] { target->removeFromParentAndCleanup(false); }, [this] { stage.scene()->addChild(target); }},
    };
    for (const auto& [leave, comeBack] : absences) {
        for (const bool isInTime : {true, false}) {
            const std::string events = play(GetParam(), [&] {
                const RefPtr keep(target);
                press();
                EXPECT_TRUE(isHighlighted());
                leave();
                EXPECT_FALSE(isHighlighted());
                heard.clear();
                stage.touchMoved(middle.x + 1, middle.y);
                if (!isInTime) lift();
                EXPECT_EQ("", heard);
                comeBack();
                stage.step();
                stage.touchMoved(middle.x + 2, middle.y);
                EXPECT_EQ(isInTime, isHighlighted());
                lift();
            });
            EXPECT_EQ(isInTime ? "e" : isMenu() ? "" : "c", events);
        }
    }
}

/// A game may pause a level for a moment at each hit. A mouse that rests sends no event between the press and its end.
TEST_P(TapTest, ATargetThatWasPausedDuringARestingTouchIsTapped)
{
    EXPECT_EQ("e", play(GetParam(), [&] {
        press();
        target->pause();
        stage.step();
        target->resume();
        lift();
    }));
}

/// A target that hides itself may only be blinking. If another touch has hidden the target, it isn't tapped.
TEST_P(TapTest, ATargetThatHidesItselfIsStillTapped)
{
    const auto hide = [this] { (isMenu() ? target->getChildren().front() : target)->setVisible(false); };
    const auto tapAfter = [&](const std::function<void()>& change) {
        return play(GetParam(), [&] {
            press();
            change();
            stage.step();
            lift();
        });
    };
    EXPECT_EQ("e", tapAfter(hide));
    EXPECT_EQ(isMenu() ? "" : "c", tapAfter([&] {
        auto* close = put(ui::Button::create("r", "", "", frame), 20, 20);
        close->addTouchEventListener([&](Ref*, Type type) {
            if (type == Type::ENDED) hide();
        });
        stage.step();
        stage.touchBegan(20, 20, 1);
        stage.touchEnded(20, 20, 1);
        EXPECT_FALSE(target->isVisible() && target->getChildren().front()->isVisible());
    }));
}

TEST_P(TapTest, ATapIsPossibleWhileAnotherTouchRestsInATable)
{
    const Container table = getLists()[2];
    EXPECT_EQ("eR", play(table, GetParam(), [&] {
        stage.touchBegan(190, 150, 1);   // on a row
        press();
        stage.step();
        lift();
        EXPECT_EQ(std::string::npos, heard.find('R'));
        stage.touchEnded(190, 150, 1);
    }));
    play(table, GetParam(), [&] {
        press();
        stage.touchBegan(190, 10, 1);
        for (int y = 20; y <= 60; y += 10) {
            stage.step();
            stage.touchMoved(190, y, 1);
        }
        stage.touchEnded(190, 60, 1);
        lift();
    });
    EXPECT_EQ(40, scrolled.y) << "the second touch scrolls";
}

/// The menu has forgotten the first touch when the second one begins.
TEST_P(TapTest, ATargetThatWasRemovedDuringATouchIsTappedOnceByANewTouch)
{
    const std::string events = play(GetParam(), [&] {
        const RefPtr keep(target);
        press();
        target->removeFromParentAndCleanup(false);
        stage.scene()->addChild(target);
        stage.touchBegan(middle.x, middle.y, 1);
        stage.touchEnded(middle.x, middle.y, 1);
        if (isMenu()) lift();
    });
    EXPECT_EQ("e", events);
}

namespace {

class ButtonTapTest : public TouchStage {};

}

TEST_F(ButtonTapTest, AButtonThatDisablesItselfDuringATouchIsStillTapped)
{
    const std::function<void(ui::Button*)> disable = [](auto* self) { self->setEnabled(false); };
    const std::pair<Type, std::function<void(ui::Button*)>> rows[]{{Type::BEGAN, disable}, {Type::MOVED, disable},
        {Type::BEGAN, [](auto* self) { self->setVisible(false); }},
        {Type::BEGAN, [](auto* self) { self->getWidgetParent()->setEnabled(false); }}};
    for (const auto& [moment, change] : rows) {
        auto* panel = put(ui::Layout::create(), 0, 0);
        auto* button = ui::Button::create("r", "", "", frame);
        button->setPosition(middle);
        panel->addChild(button);
        int taps = 0;
        button->addTouchEventListener([&](Ref*, Type type) {
            if (type == moment) change(button);
            taps += type == Type::ENDED;
        });
        stage.touchBegan(middle.x, middle.y, 0);
        stage.touchBegan(middle.x, middle.y, 1);
        stage.step();
        stage.touchMoved(middle.x + 1, middle.y, 0);
        stage.touchEnded(middle.x + 1, middle.y, 0);
        stage.touchEnded(middle.x, middle.y, 1);
        EXPECT_EQ(1, taps);
        panel->removeFromParent();
    }
}

TEST_F(ButtonTapTest, AHandlerMayCancelTheOtherTouchesOfItsWidget)
{
    const std::pair<const char*, std::function<void(ui::Widget*)>> rows[]{
        {"cancels all", [this](auto*) { stage.director()->getOpenGLView()->cancelAllTouches(); }},
        {"removes the widget", [](auto* self) { self->removeFromParent(); }},
    };
    for (const auto& [name, act] : rows) {
        for (const int first : {0, 1}) {
            SCOPED_TRACE(std::string(name) + ", touch " + std::to_string(first));
            const RefPtr box = ui::CheckBox::create("r", "", "g", "", "", frame);
            onPage(Node::create());
            const RefPtr book = pages;
            for (ui::Widget* widget : {static_cast<ui::Widget*>(box), static_cast<ui::Widget*>(book)}) {
                stage.scene()->removeAllChildren();
                put(widget, widget == box ? 100 : 0, widget == box ? 50 : 0);
                widget->addTouchEventListener([&, widget](Ref*, Type type) {
                    if (type == Type::ENDED) act(widget);
                });
                stage.step();
                for (const int touch : {0, 1}) stage.touchBegan(100, 50, touch);
                for (const int touch : {0, 1}) stage.touchMoved(widget == box ? 101 : 60, 50, touch);
                stage.touchEnded(widget == box ? 101 : 60, 50, first);
                stage.step();
                if (!widget->getParent()) stage.scene()->addChild(widget);
                stage.touchEnded(widget == box ? 101 : 60, 50, 1 - first);
                stage.steps(30);
                EXPECT_FALSE(widget->isHighlighted());
            }
            EXPECT_EQ(Vec2::ZERO, book->getPage(0)->getPosition());
            stage.scene()->removeAllChildren();
        }
    }
}

/// The dialog may be shown again while the finger is still down.
TEST_F(ButtonTapTest, AControlThatRemovesItsDialogWhenItIsPressedDoesNotStayPressed)
{
    const RefPtr dialog = Node::create();
    const auto close = [&](Ref*, int) { dialog->removeFromParentAndCleanup(false); };
    const RefPtr button = ControlButton::create(background("r"));
    button->setPreferredSize({40, 20});
    button->addTargetWithActionForControlEvents(nullptr, close, Control::TOUCH_DOWN);
    const RefPtr slider = ControlSlider::create(sprite("r"), sprite("g"), sprite("b"));
    slider->addTargetWithActionForControlEvents(nullptr, close, Control::VALUE_CHANGED);
    const RefPtr table = makeTable();
    bool isRowHighlighted = false;
    table->onCell = [&](TableView*, TableViewCell*, TableView::CellEvent event) {
        isRowHighlighted = event == TableView::CellEvent::HIGHLIGHT;
        if (isRowHighlighted) close(nullptr, 0);
    };
    const std::pair<Node*, std::function<bool()>> rows[]{
        {button, [&] { return button->isHighlighted(); }},
        {slider, [&] { return slider->isSelected(); }},
        {table, [&] { return isRowHighlighted; }},
    };
    for (const auto& [node, isPressed] : rows) {
        SCOPED_TRACE(typeid(*node).name());
        dialog->removeAllChildren();
        dialog->addChild(node);
        node->setPosition(node == table ? Vec2::ZERO : middle);
        stage.scene()->addChild(dialog);
        stage.step();
        press();
        EXPECT_FALSE(dialog->getParent());
        EXPECT_FALSE(isPressed());
        lift();
        dialog->removeFromParent();
    }
}
