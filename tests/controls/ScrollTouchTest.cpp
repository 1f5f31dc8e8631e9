#include "engine/scene/event/EventDispatcher.h"
#include "tests/controls/TouchStage.h"

using namespace cc;
using namespace cc::extension;

namespace {

// Each kind of node in each kind of container: a touch that scrolls taps nothing, and a touch that moves by a few
// points still taps.

using Parameters = std::tuple<TouchStage::Container, TouchStage::Target>;

std::string getName(const testing::TestParamInfo<Parameters>& test)
{
    const auto& [container, target] = test.param;
    return TouchStage::getTestName(std::string(target.name) + " in " + container.name);
}

class TouchInContainerTest : public TouchStage, public testing::WithParamInterface<Parameters> {
protected:
    std::string play(const std::function<void()>& act)
    {
        const auto& [container, target] = GetParam();
        return TouchStage::play(container, target, act);
    }
    Vec2 getDirection() const { return std::get<Container>(GetParam()).direction; }

    /// A menu reports only taps. The others report that a touch was cancelled.
    std::string cancelled() const { return dynamic_cast<Menu*>(target) ? "" : "c"; }
};

class TapInContainerTest : public TouchInContainerTest {};
INSTANTIATE_TEST_SUITE_P(, TapInContainerTest,
    testing::Combine(testing::ValuesIn(TouchStage::getContainers()), testing::ValuesIn(TouchStage::getTapTargets())),
    getName);

class TapInListTest : public TouchInContainerTest {};
INSTANTIATE_TEST_SUITE_P(, TapInListTest,
    testing::Combine(testing::ValuesIn(TouchStage::getLists()), testing::ValuesIn(TouchStage::getTapTargets())),
    getName);

class DragInContainerTest : public TouchInContainerTest {};
INSTANTIATE_TEST_SUITE_P(, DragInContainerTest,
    testing::Combine(testing::ValuesIn(TouchStage::getContainers()), testing::ValuesIn(TouchStage::getDragTargets())),
    getName);

class TouchInFlungListTest : public TouchInContainerTest {};
INSTANTIATE_TEST_SUITE_P(Taps, TouchInFlungListTest,
    testing::Combine(testing::ValuesIn(TouchStage::getLists()), testing::ValuesIn(TouchStage::getTapTargets())),
    getName);
INSTANTIATE_TEST_SUITE_P(Drags, TouchInFlungListTest,
    testing::Combine(testing::ValuesIn(TouchStage::getLists()), testing::ValuesIn(TouchStage::getDragTargets())),
    getName);

}

TEST_P(TapInContainerTest, ATouchThatMovesByAFewPointsIsATap)
{
    EXPECT_EQ("e", play([&] {
        turnedPages = 0;
        press();
        move({{3, 2}, {-6, 0}, {0, 6}, {4, -4}});
        lift();
        stage.steps(3);
    }));
    EXPECT_EQ(Vec2::ZERO, scrolled);
    EXPECT_EQ(0, turnedPages) << "a tap turns no page";
}

TEST_P(TapInContainerTest, ATouchThatScrollsIsNoTap)
{
    const Vec2 direction = getDirection();
    const std::string events = play([&] { swipe(direction); });
    EXPECT_EQ(cancelled(), events);
    EXPECT_GE(scrolled.dot(direction), 40 * 60);

    for (const bool hasMoved : {true, false}) {   // a flick so quick that it has at most one move before its end
        const std::string events = play([&] {
            press();
            if (hasMoved) move({direction});
            stage.touchEnded(middle.x + direction.x, middle.y + direction.y);
            stage.steps(direction.x == 0 || !pages ? 3 : 0);
        });
        EXPECT_EQ(cancelled(), events);
        EXPECT_GE(scrolled.dot(direction), 40 * 60);
    }
}

TEST_P(DragInContainerTest, ASliderKeepsATouchThatMoves)
{
    EXPECT_NE("", play([&] {
        press();
        for (int i = 1; i <= 6; ++i) move({getDirection() * (i / 6.0f)});
        move({Vec2::ZERO});
        lift();
    }));
    EXPECT_EQ(Vec2::ZERO, scrolled);
}

TEST_P(TouchInFlungListTest, ATouchThatStopsTheInertiaOnlyScrolls)
{
    EXPECT_EQ("", play([&] {
        const Vec2 start = getOffset();
        fling();
        const Vec2 stopped = getOffset();
        const float y = middle.y + stopped.y - start.y;   // where the target is now
        stage.touchBegan(middle.x, y);
        stage.steps(5);
        EXPECT_EQ(stopped, getOffset());
        for (const float distance : {20, 40}) {
            stage.touchMoved(middle.x, y + distance);
            stage.step();
        }
        EXPECT_GT(getOffset().y, stopped.y + 15) << "the list follows the touch";
        stage.touchEnded(middle.x, y + 40);
    }));
}

TEST_P(TapInListTest, TouchesThatScrollInTurnAreNoTaps)
{
    const std::string events = play([&] {
        stage.touchBegan(190, 5, 1);
        for (int y = 10; y <= 25; y += 5) {
            stage.step();
            stage.touchMoved(190, y, 1);
        }
        const Vec2 before = getOffset();
        stage.touchBegan(middle.x, middle.y + 15);   // where the target is now, before the first touch ends
        stage.touchEnded(190, 25, 1);
        for (int y = 20; y <= 35; y += 5) move({{0, float(y)}});
        EXPECT_GT(getOffset().y, before.y + 10);
        lift();
    });
    EXPECT_TRUE(events == "c" || events.empty()) << events;
}

TEST_P(TapInListTest, ATargetThatAnotherTouchHasScrolledAwayIsNotTapped)
{
    const std::string events = play([&] {
        stage.touchBegan(middle.x, middle.y, 1);
        stage.touchBegan(190, 5);
        for (int y = 15; y <= 65; y += 10) {
            stage.step();
            stage.touchMoved(190, y);
        }
        stage.touchEnded(190, 65);
        const Vec2 before = getOffset();
        for (int y = 60; y <= 110; y += 10) {
            stage.step();
            stage.touchMoved(middle.x, y, 1);
        }
        EXPECT_GE(getOffset().y, before.y + 40) << "now the first touch scrolls";
        stage.touchMoved(middle.x, middle.y + 60, 1);   // where the target is now
        stage.touchEnded(middle.x, middle.y + 60, 1);
    });
    EXPECT_TRUE(events == "c" || events.empty()) << events;
    EXPECT_EQ(events, play([&] {
        stage.touchBegan(middle.x, middle.y, 1);
        stage.touchBegan(190, 5);
        for (int y = 15; y <= 35; y += 10) stage.touchMoved(190, y);
        stage.touchEnded(middle.x, middle.y, 1);
        stage.touchEnded(190, 35);
    }));
}

namespace {

// Lists and their inertia

class ListTouchTest : public TouchStage, public testing::WithParamInterface<TouchStage::Container> {
protected:
    std::string play(const std::function<void()>& act, const Target& target = getTapTargets()[0])
    {
        return TouchStage::play(GetParam(), target, act);
    }
};
INSTANTIATE_TEST_SUITE_P(, ListTouchTest, testing::ValuesIn(TouchStage::getLists()),
    [](const auto& test) { return TouchStage::getTestName(test.param.name); });

}

TEST_P(ListTouchTest, AListStaysWhereATouchHasStoppedItsInertia)
{
    play([&] {
        fling();
        stage.touchBegan(190, 100);
        const Vec2 stopped = getOffset();
        stage.step();
        stage.touchMoved(190, 104);
        stage.touchEnded(190, 104);
        stage.steps(30);
        EXPECT_EQ(stopped, getOffset());
    });
}

TEST_P(ListTouchTest, ATouchThatStopsAListCanTurnThePageAroundIt)
{
    play([&] {
        if (!pages) return;
        fling();
        stage.touchBegan(150, 100);
        for (int x = 130; x >= 30; x -= 20) {
            stage.step();
            stage.touchMoved(x, 100);
        }
        EXPECT_LE(getPageOffset()().x, -100);
        stage.touchEnded(30, 100);
    });
}

TEST_P(ListTouchTest, InertiaStartsWithTheLatestSpeedOfTheTouch)
{
    const auto flick = [&](std::initializer_list<float> steps, int rest) {
        float distance = 0;   // after the end of the touch
        play([&] {
            stage.touchBegan(190, 10);
            float y = 10;
            for (const float step : steps) {
                stage.step();
                stage.touchMoved(190, y += step);
            }
            stage.steps(rest);
            const float before = getOffset().y;
            stage.touchEnded(190, y);
            stage.steps(90);
            distance = getOffset().y - before;
        });
        return distance;
    };
    EXPECT_NEAR(0, flick({10, 10, 10, 10, 10, 10}, 18), 1) << "the touch has rested";
    const float even = flick({10, 10, 10, 10, 10, 10}, 0);
    EXPECT_GT(even, 100);
    EXPECT_NEAR(even, flick({10, 10, 10, 10, 10, 10}, 3), 1) << "the finger is lifted a little later";
    EXPECT_GT(flick({10, 10, 10, 10, 10, 1}, 0), even / 4) << "a tiny last step";
    EXPECT_GT(flick({1, 1, 1, 10, 10, 10, 10}, 0), even / 2) << "a slow start";
}

TEST_P(ListTouchTest, AFlickScrollsEquallyFarOnEachTarget)
{
    const auto flick = [&](const Target& target) {
        const auto act = [&] {
            press();
            move({GetParam().direction});
            lift();
            stage.steps(90);
        };
        play(act, target);
        return scrolled.y;
    };
    const float distance = flick(getTapTargets()[0]);
    EXPECT_GT(distance, 2 * GetParam().direction.y);
    for (const auto& target : getTapTargets()) EXPECT_NEAR(distance, flick(target), 1) << target.name;
}

TEST_P(ListTouchTest, AScriptListenerStopsAListAndKeepsTheTouch)
{
    const Target card{"", [](TouchStage& test) {
                          auto* card = Node::create();
                          auto* listener = EventListenerTouchOneByOne::create();
                          listener->setSwallowTouches(true);
                          listener->onTouchBegan = [](Touch* touch, Event*) { return touch->getLocation().x < 180; };
                          listener->onTouchEnded = [&test](Touch*, Event*) { test.heard += 'e'; };
                          listener->onTouchCancelled = [&test](Touch*, Event*) { test.heard += 'c'; };
                          card->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, card);
                          return card;
                      }};
    const auto act = [&] {
        fling();
        heard.clear();
        press();
        const Vec2 stopped = getOffset();
        move({{0, 20}, {0, 40}, {0, 60}});
        EXPECT_EQ(stopped, getOffset());
        lift();
    };
    EXPECT_EQ("e", play(act, card));
}

namespace {

class ScrollTouchTest : public TouchStage {};

}

/// A game may load more rows at the end of the touch.
TEST_F(ScrollTouchTest, AListReportsTheTouchThatStopsIt)
{
    auto* list = makeList();
    fill(list, Node::create());
    for (ui::Widget* row : list->getItems()) row->setTouchEnabled(false);
    record(list);
    fling();
    EXPECT_EQ("bmmmmme", takeHeard());
    stage.tap(100, 50);
    EXPECT_EQ("be", takeHeard());
    fling();
    takeHeard();
    fling();
    EXPECT_EQ("bmmmmme", takeHeard());
}

/// Editors export lists whose own touches are switched off.
TEST_F(ScrollTouchTest, AListFollowsTouchesOnItsButtonsUnlessAScriptHasDisabledItsTouches)
{
    for (const bool isDisabled : {false, true}) {
        auto* list = makeList();
        list->ui::Widget::setTouchEnabled(false);
        if (isDisabled) list->setTouchEnabled(false);
        const auto offset = fill(list, ui::Button::create("r", "", "", frame));
        const Vec2 start = offset();
        press();
        move({{0, 20}, {0, 40}, {0, 60}});
        EXPECT_EQ(Vec2(0, isDisabled ? 0 : 60), offset() - start);
        lift();
        stage.scene()->removeAllChildren();
    }
}

TEST_F(ScrollTouchTest, AScriptCanScrollAListWithTheTouchesOfAnotherWidget)
{
    auto* list = makeList();
    const auto offset = fill(list, Node::create());
    auto* cover = makePiece(stage.scene(), false);
    cover->addTouchEventListener([=](Ref*, Type type) {
        list->checkChildInfo(
            int(type), cover, type == Type::BEGAN ? cover->getTouchStartPos() : cover->getTouchMovePos());
    });
    for (const bool isAnotherResting : {true, false}) {
        const Vec2 start = offset();
        press();
        if (isAnotherResting) stage.touchBegan(middle.x + 20, middle.y, 1);
        move({{0, 20}, {0, 40}, {0, 60}});
        lift();
        EXPECT_EQ(Vec2(0, 60), offset() - start);
        stage.steps(60);
        EXPECT_EQ(isAnotherResting, offset().y - start.y == 60) << "the list goes on by inertia";
        stage.touchEnded(middle.x + 20, middle.y, 1);
    }
}

/// A script may turn a mouse wheel, or the touches of a plain node, into a touch on the list.
TEST_F(ScrollTouchTest, AScriptCanScrollAListWithoutATouch)
{
    auto* list = makeList();
    const auto offset = fill(list, Node::create());
    for (ui::Widget* sender : std::initializer_list<ui::Widget*>{list->getItem(1), list}) {
        const Vec2 start = offset();
        list->checkChildInfo(int(Type::BEGAN), sender, middle);
        for (int y = 10; y <= 60; y += 10) {
            stage.step();
            list->checkChildInfo(int(Type::MOVED), sender, middle + Vec2(0, y));
        }
        EXPECT_EQ(Vec2(0, 60), offset() - start);   // the script may forget to report the end
    }
    const Vec2 end = offset();
    list->checkChildInfo(int(Type::ENDED), list, middle + Vec2(0, 60));
    stage.steps(60);
    EXPECT_GT(offset().y, end.y) << "the list goes on by inertia";
}

TEST_F(ScrollTouchTest, ATableFollowsTheTouchThatMoves)
{
    const auto table = makeTable();
    const auto offset = fill(table, Node::create());
    const auto move = [&](int touch, float x) {   // in steps, since the first one only starts the scrolling
        for (int y = 20; y <= 60; y += 10) {
            stage.step();
            stage.touchMoved(x, y, touch);
        }
    };
    const std::pair<const char*, std::function<void()>> rows[]{
        {"beside one that rests", [&] { move(1, 150); }},
        {"the first of two", [&] { move(0, 50); }},
        {"the remaining one",
            [&] {
                stage.touchEnded(50, 10, 0);
                move(1, 150);
            }},
        {"one that began while another scrolled",
            [&] {
                stage.touchEnded(150, 10, 1);
                move(0, 50);
                stage.touchBegan(150, 10, 1);
                table->setContentOffset({0, -500});
                stage.touchEnded(50, 60, 0);
                move(1, 150);
            }},
    };
    for (const auto& [name, act] : rows) {
        SCOPED_TRACE(name);
        table->setContentOffset({0, -500});
        stage.touchBegan(50, 10, 0);
        stage.touchBegan(150, 10, 1);
        act();
        EXPECT_EQ(-460, offset().y);
        stage.touchEnded(50, 60, 0);
        stage.touchEnded(150, 60, 1);
        stage.steps(60);
    }
    EXPECT_EQ("", heard);
}

/// A game may pause a level for a moment at each hit. That must not end a touch that is still a tap.
TEST_F(ScrollTouchTest, ARowOfATableThatWasPausedDuringATouchIsTapped)
{
    auto* table = makeTable();
    fill(table, Node::create());
    const std::tuple<const char*, std::string, std::function<void()>> rows[]{
        {"the touch rests", "R", [] {}},
        {"the touch trembles", "R",
            [&] {
                move({{2, 2}});
            }},
        {"the touch scrolls", "",
            [&] {
                move({{0, 20}, {0, 40}});
            }},
        {"another touch begins", "", [&] { stage.touchBegan(50, 50, 1); }},
        {"the table leaves the scene", "",
            [&] {
                const RefPtr keep(table);
                table->removeFromParentAndCleanup(false);
                stage.scene()->addChild(table);
            }},
    };
    for (const auto& [name, expected, act] : rows) {
        SCOPED_TRACE(name);
        press();
        table->pause();
        stage.step();
        table->resume();
        act();
        lift();
        EXPECT_EQ(expected, takeHeard());
        stage.touchCancelled(50, 50, 1);
        stage.steps(90);
    }
}

/// The table takes the touch from a button. That button closes the table when its touch is cancelled.
TEST_F(ScrollTouchTest, ATableThatWasRemovedWhileItTookATouchScrollsWhenItIsAddedAgain)
{
    const RefPtr table = makeTable();
    auto* button = ui::Button::create("r", "", "", frame);
    fill(table, button);
    button->addTouchEventListener([&](Ref*, Type type) {
        if (type == Type::CANCELED) table->removeFromParent();
    });
    const auto swipe = [&](float x) {
        stage.touchBegan(x, 50);
        for (int y = 60; y <= 90; y += 10) stage.touchMoved(x, y);
        stage.touchEnded(x, 90);
    };
    swipe(middle.x);
    EXPECT_FALSE(table->getParent());
    stage.scene()->addChild(table);
    stage.step();
    const Vec2 before = table->getContentOffset();
    swipe(190);   // beside the button
    EXPECT_EQ(before + Vec2(0, 30), table->getContentOffset());
}

TEST_F(ScrollTouchTest, ATouchOnAnInnerListStopsTheOuterOne)
{
    for (const bool isOuterTable : {false, true}) {
        for (const bool isInnerTable : {false, true}) {
            SCOPED_TRACE(std::string(isInnerTable ? "table" : "list") + " in a " + (isOuterTable ? "table" : "list"));
            ui::ListView* list = isInnerTable ? nullptr : makeList();
            TableView* table = isInnerTable ? makeTable() : nullptr;
            if (list) list->setSize({100, 50});
            else table->setViewSize({100, 50});
            Node* inner = list ? static_cast<Node*>(list) : table;
            const auto offset = isOuterTable ? fill(makeTable(), inner) : fill(makeList(), inner);
            stage.steps(2);
            fling();
            const Vec2 before = offset();
            stage.step();
            EXPECT_NE(before, offset());

            const Vec2 middle = inner->convertToWorldSpace({50, 25});
            stage.touchBegan(middle.x, middle.y);
            const Vec2 stopped = offset();
            stage.steps(5);
            EXPECT_EQ(stopped, offset());
            stage.touchEnded(middle.x, middle.y);
            stage.scene()->removeAllChildren();
            EXPECT_EQ("", takeHeard());
        }
    }
}

TEST_F(ScrollTouchTest, AWidgetGetsSwipesAcrossTheScrollingDirection)
{
    auto* view = put(ScrollView::create({200, 200}), 0, 0);
    view->setContentSize({200, 600});
    view->setDirection(ScrollView::Direction::VERTICAL);
    makePiece(view, false);
    press();
    for (int i = 1; i <= 7; ++i) move({{10.0f * i, 2.0f * i}});
    EXPECT_EQ("bmmmmmmm", takeHeard());
    EXPECT_EQ(Vec2::ZERO, view->getContentOffset());
}
