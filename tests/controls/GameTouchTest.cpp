#include "engine/scene/event/EventDispatcher.h"
#include "tests/controls/TouchStage.h"

using namespace cc;
using namespace cc::extension;

namespace {

/// Uses of touches on which existing games rely.
class GameTouchTest : public TouchStage {
protected:
    void drag() { move({{5, 5}, {15, 15}, {25, 25}, {35, 35}, {45, 45}}); }

    /// A view that scrolls in both directions.
    ScrollView* makeMap()
    {
        auto* map = put(ScrollView::create({200, 200}), 0, 0);
        map->setContentSize({600, 600});
        return map;
    }

    /// Adds a listener that doesn't swallow touches. It writes B for "began" and E for "ended".
    EventListenerTouchOneByOne* listen(Node* node)
    {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->onTouchBegan = [this](Touch*, Event*) { return heard += 'B', true; };
        listener->onTouchEnded = [this](Touch*, Event*) { heard += 'E'; };
        node->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, node);
        return listener;
    }

    /// Makes a card follow the touch after the touch has moved by `distance`. If `leavesParent`, the card moves to the
    /// scene then.
    void liftAfter(float distance, ui::Widget* card, bool leavesParent)
    {
        card->addTouchEventListener([=, this](Ref*, Type type) {
            heard += "bmec"[int(type)];
            const Vec2 touch = card->getTouchMovePos();
            if (type != Type::MOVED || touch.distance(card->getTouchStartPos()) < distance) return;
            if (leavesParent && card->getParent() != stage.scene()) {
                const RefPtr keep(card);
                card->removeFromParentAndCleanup(false);
                stage.scene()->addChild(card);
            }
            card->setPosition(card->getParent()->convertToNodeSpace(touch));
        });
    }
};

}

TEST_F(GameTouchTest, AWidgetThatIsRemovedDuringADragGetsNoMoreEvents)
{
    const RefPtr hay = makePiece(stage.scene(), true);
    press();
    drag();
    hay->removeFromParent();
    lift();
    stage.step();
    EXPECT_FALSE(hay->isHighlighted());
    EXPECT_EQ("bmmmmm", heard);
}

/// For example, a level ends while the player draws a bow.
TEST_F(GameTouchTest, APressedWidgetGetsNoEventsAfterASceneChange)
{
    makePiece(stage.scene(), false);
    press();
    stage.director()->replaceScene(Scene::create());
    stage.step();
    lift();
    stage.step();
    EXPECT_EQ("b", heard);
}

TEST_F(GameTouchTest, AWidgetKeepsItsTouchIfItIsAddedAgainLater)
{
    const RefPtr card = makePiece(put(Node::create(), 0, 0), true);
    press();
    drag();
    card->removeFromParentAndCleanup(false);
    stage.steps(12);
    stage.scene()->addChild(card);
    drag();
    lift();
    EXPECT_EQ("bmmmmmmmmmme", heard);
}

TEST_F(GameTouchTest, AWidgetKeepsItsTouchWhenItIsDraggedOutOfAList)
{
    auto* list = makeList();
    fill(list, Node::create());
    liftAfter(12, makePiece(list->getItem(1), false), true);
    press();
    drag();
    lift();
    EXPECT_EQ("bmmmmme", heard);
}

TEST_F(GameTouchTest, AWidgetKeepsItsTouchWhenItIsDraggedOutOfAScrollView)
{
    liftAfter(30, makePiece(makeMap(), false), true);
    press();
    drag();
    lift();
    EXPECT_EQ("bmmmmme", heard);
    EXPECT_EQ(last, target->getPosition());
}

TEST_F(GameTouchTest, AScrollViewDoesNotScrollWhileAWidgetInItIsDragged)
{
    auto* map = makeMap();
    liftAfter(30, makePiece(map, false), false);
    press();
    drag();
    const Vec2 offset = map->getContentOffset();
    move({{60, 60}});
    EXPECT_EQ(offset, map->getContentOffset());
    lift();
    EXPECT_EQ("bmmmmmme", heard);
}

/// For example, the player drags a tower out of a tray on the map. The map scrolls as well, so the icon isn't tapped.
TEST_F(GameTouchTest, AWidgetInAScrollingViewGetsAllMovesButNoTap)
{
    auto* icon = makePiece(makeMap(), false);
    auto* tower = put(Node::create(), 0, 0);
    icon->addTouchEventListener([=, this](Ref*, Type type) {
        heard += "bmec"[int(type)];
        tower->setPosition(icon->getTouchMovePos());
    });
    press();
    drag();
    EXPECT_FALSE(icon->isHighlighted());
    lift();
    EXPECT_EQ(last, tower->getPosition());
    EXPECT_EQ("bmmmmmc", heard);
}

/// For example, a panel scrolls to the nearest page at the end of a touch.
TEST_F(GameTouchTest, AWidgetAroundAScrollViewGetsTheTouchThatScrolls)
{
    auto* panel = makePiece(stage.scene(), false);
    panel->setSize({200, 200});
    auto* view = ScrollView::create({200, 200});
    view->setContentSize({600, 600});
    panel->addChild(view);
    press();
    drag();
    lift();
    EXPECT_NE(Vec2::ZERO, view->getContentOffset());
    EXPECT_EQ("bmmmmme", heard);
}

TEST_F(GameTouchTest, AListenerCanSetTheScrollOffsetAtTheEndOfATouch)
{
    for (const bool animated : {false, true}) {
        auto* map = makeMap();
        auto* level = Node::create();
        map->addChild(level);
        listen(level)->onTouchEnded = [=, this](Touch*, Event*) {
            heard += 'E';
            map->setContentOffset({-200, -200}, animated);
        };
        press();
        move({{-20, 0}, {-40, 0}, {-60, 0}});
        lift();
        stage.steps(60);
        EXPECT_EQ(Vec2(-200, -200), map->getContentOffset());
        map->removeFromParent();
    }
    EXPECT_EQ("BEBE", heard);
}

TEST_F(GameTouchTest, AWidgetCanBeTappedWhileItsScrollViewMoves)
{
    auto* map = makeMap();
    map->setContentOffset({-200, -200});
    fling();
    const Vec2 before = map->getContentOffset();
    stage.step();
    EXPECT_NE(before, map->getContentOffset());
    makePiece(map, false);
    target->setPosition(middle - map->getContentOffset());
    press();
    lift();
    EXPECT_EQ("be", heard);
}

TEST_F(GameTouchTest, AWidgetCanBeSwipedInAScrollViewThatHasNothingToScroll)
{
    auto* view = put(ScrollView::create({200, 200}), 0, 0);
    view->setContentSize({200, 200});
    makePiece(view, false);
    press();
    move({{20, 0}, {40, 0}});
    lift();
    EXPECT_EQ(Vec2::ZERO, view->getContentOffset());
    EXPECT_EQ("bmme", heard);
}

TEST_F(GameTouchTest, AWidgetCanBeTappedWhileItsScrollViewBouncesBack)
{
    auto* view = put(ScrollView::create({200, 200}), 0, 0);
    view->setContentSize({200, 200});
    makePiece(view, false);
    fling();
    press();
    lift();
    EXPECT_EQ("be", heard);
    stage.touchBegan(190, 5);
    EXPECT_TRUE(view->isDragging());
}

TEST_F(GameTouchTest, APinchNeitherScrollsNorTaps)
{
    const auto pinch = [&] {
        for (const int touch : {0, 1}) stage.touchBegan(80 + 40 * touch, 100, touch);
        for (int distance = 10; distance <= 50; distance += 10) {
            stage.step();
            stage.touchMoved(80 - distance, 100 - distance, 0);
            stage.touchMoved(120 + distance, 100 + distance, 1);
        }
        for (const int touch : {0, 1}) stage.touchEnded(30 + 140 * touch, 50 + 100 * touch, touch);
        stage.steps(30);
    };
    auto* map = makeMap();
    press();
    move({{50, 0}});
    lift();
    stage.steps(2);
    ASSERT_GT(map->getContentOffset().x, 0);
    pinch();
    EXPECT_EQ(Vec2::ZERO, map->getContentOffset()) << "it returns to its edge";

    auto* house = makePiece(map, false);
    house->setSize({100, 120});
    map->setContentSize({400, 900});
    for (const float scale : {1.0f, 0.5f}) {   // with the scale 0.5, its whole width is in view
        const Vec2 offset(scale < 1 ? 0 : -100, -100);
        map->getContainer()->setScale(scale);
        house->setScale(1 / scale);
        for (const int x : {300, 40, 160, 100}) {   // under no touch, the first, the second, both
            SCOPED_TRACE(std::to_string(x) + " at " + std::to_string(scale));
            map->setContentOffset(offset);
            house->setPosition((Vec2(x, 100) - offset) * (1 / scale));
            pinch();
            EXPECT_EQ(offset, map->getContentOffset());
            EXPECT_EQ(std::string::npos, takeHeard().find('e')) << "the house is tapped";
        }
    }
}

TEST_F(GameTouchTest, AScrollViewScrollsWithOneTouchWhileAnotherDragsAWidget)
{
    auto* map = makeMap();
    makePiece(map, true);
    press();
    stage.touchBegan(180, 180, 1);
    move({{10, 10}, {20, 20}});
    for (const int y : {160, 140, 120}) stage.touchMoved(180, y, 1);
    EXPECT_EQ(Vec2(0, -40), map->getContentOffset());
}

TEST_F(GameTouchTest, AScrollViewScrollsWithOneTouchDuringAndAfterATapOfAnother)
{
    auto* map = makeMap();
    makePiece(map, false);
    for (const bool movesDuringTap : {false, true}) {
        map->setContentOffset({0, 0});
        stage.touchBegan(180, 180, 1);
        press();
        if (movesDuringTap) stage.touchMoved(180, 160, 1);
        lift();
        EXPECT_EQ(movesDuringTap ? "bc" : "be", takeHeard());
        for (const int y : {140, 120, 100}) stage.touchMoved(180, y, 1);
        EXPECT_EQ(Vec2(0, -40), map->getContentOffset()) << movesDuringTap;
        stage.touchEnded(180, 100, 1);
    }
}

TEST_F(GameTouchTest, AScrollViewScrollsAfterTwoRestingTouchesButNotAfterAPinch)
{
    auto* map = makeMap();
    for (const bool isPinched : {false, true}) {
        map->setContentOffset({-50, -50});
        stage.touchBegan(50, 50, 1);
        stage.touchBegan(150, 150, 2);
        if (isPinched) stage.touchMoved(150, 110, 2);
        else stage.steps(60);
        stage.touchEnded(50, 50, 1);
        for (const int y : {100, 80, 60}) stage.touchMoved(150, y, 2);
        stage.touchEnded(150, 60, 2);
        EXPECT_EQ(isPinched ? Vec2(-50, -50) : Vec2(-50, -90), map->getContentOffset());
        stage.steps(60);   // inertia
    }
}

TEST_F(GameTouchTest, AScrollViewScrollsWhileAnotherTouchRestsOnAWidget)
{
    auto* map = makeMap();
    makePiece(map, false);
    press();
    stage.steps(60);
    stage.touchBegan(180, 180, 1);
    for (const int y : {160, 140, 120}) stage.touchMoved(180, y, 1);
    EXPECT_EQ(Vec2(0, -40), map->getContentOffset());
}

TEST_F(GameTouchTest, AListenerCanSetTheScrollOffsetDuringASwipe)
{
    auto* pages = makeMap();
    auto* listener = listen(put(Node::create(), 0, 0));   // in front of the pages
    bool isTurned = false;
    listener->onTouchMoved = [&](Touch*, Event*) {
        if (!std::exchange(isTurned, true)) pages->setContentOffset({-200, 0}, true);
    };
    press();
    move({{-20, 0}, {-40, 0}});
    lift();
    stage.steps(20);
    EXPECT_EQ(Vec2(-200, 0), pages->getContentOffset());
}

/// For example, a map lets houses have a touch until the touch drags the map.
TEST_F(GameTouchTest, AListenerCanBeginToSwallowATouchDuringADrag)
{
    makePiece(stage.scene(), false);
    auto* map = listen(put(Node::create(), 0, 0));
    map->onTouchMoved = [=](Touch* touch, Event*) { map->setSwallowTouches(touch->getLocation().x > middle.x + 20); };
    press();
    drag();
    lift();
    stage.step();
    EXPECT_EQ("BbmmEc", heard);
}

/// For example, the player takes a seed out of a tray, and a listener of the field moves it.
TEST_F(GameTouchTest, OtherListenersGetATouchAfterItsNodeWasRemoved)
{
    auto* seed = put(Node::create(), 0, 0);
    auto* listener = listen(seed);
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [=, this](Touch*, Event*) {
        seed->removeFromParent();
        return heard += 'B', true;
    };
    auto* field = EventListenerTouchAllAtOnce::create();
    field->onTouchesBegan = [this](Touches, Event*) { heard += 'b'; };
    field->onTouchesMoved = [this](Touches, Event*) { heard += 'm'; };
    field->onTouchesEnded = [this](Touches, Event*) { heard += 'e'; };
    seed->getEventDispatcher()->addEventListenerWithSceneGraphPriority(field, stage.scene());
    press();
    move({{10, 0}, {20, 0}});
    lift();
    EXPECT_EQ("Bmme", heard);
}

TEST_F(GameTouchTest, ATableRowThatIsUpdatedWhenItIsPressedIsTapped)
{
    auto* table = makeTable();
    fill(table, Node::create());
    table->onCell = [this](TableView* table, TableViewCell* cell, TableView::CellEvent event) {
        if (event == TableView::CellEvent::TOUCHED) heard += 'R';
        if (event != TableView::CellEvent::HIGHLIGHT) return;
        heard += 'h';
        table->updateCellAtIndex(cell->getIdx());
    };
    press();
    lift();
    EXPECT_EQ("hR", heard);
}

TEST_F(GameTouchTest, AScrollViewThatCannotScrollStillReportsSwipes)
{
    auto* view = put(ScrollView::create({200, 200}), 0, 0);
    view->setContentSize({200, 200});
    view->setBounceable(false);
    auto* level = Node::create();
    view->addChild(level);
    listen(level)->onTouchEnded = [=, this](Touch*, Event*) { heard += view->isTouchMoved() ? 'S' : 'E'; };
    press();
    drag();
    lift();
    EXPECT_EQ("BS", heard);
}

TEST_F(GameTouchTest, ARowThatIsDraggedSidewaysOutOfAListIsNotTapped)
{
    auto* list = makeList();
    fill(list, Node::create());
    makePiece(list->getItem(1), false);
    press();
    move({{12, 0}});
    lift();
    EXPECT_EQ("bmc", heard);
}

TEST_F(GameTouchTest, ADoubleTapInOneFramePopsOneScene)
{
    stage.director()->pushScene(Scene::create());
    stage.step();
    auto* back = makePiece(stage.scene(), false);
    back->addTouchEventListener([this](Ref*, Type type) {
        if (type != Type::ENDED) return;
        heard += 'e';
        stage.director()->popScene();
    });
    for (int i = 0; i < 2; ++i) stage.tap(middle.x, middle.y);
    stage.step();
    EXPECT_EQ("e", heard);
}

// ---- a piece of a puzzle that the player drags

TEST_F(GameTouchTest, ADraggedWidgetKeepsItsTouchIfItIsHiddenMovedOrDisabled)
{
    const std::pair<const char*, std::function<void()>> rows[]{
        {"nothing happens", [] {}},
        {"it is hidden, and a copy shown instead", [this] { target->setVisible(false); }},
        {"its panel is disabled", [this] { static_cast<ui::Widget*>(target->getParent())->setEnabled(false); }},
        {"its shop slides out of the window",
            [this] {
                target->getParent()->setPosition(-100, 0);
                target->getParent()->setVisible(false);
            }},
        {"it moves to the scene, in front of all other nodes",
            [this] {
                const RefPtr keep(target);
                target->removeFromParentAndCleanup(false);
                stage.scene()->addChild(target);
            }},
        {"a tap of another finger hides it",
            [this] {
                auto* hide = put(ui::Button::create("r", "", "", frame), 20, 150);
                hide->addTouchEventListener([this](Ref*, Type type) {
                    if (type == Type::ENDED) target->setVisible(false);
                });
                stage.touchBegan(20, 150, 1);
                stage.touchEnded(20, 150, 1);
            }},
    };
    for (const auto& [isOnMap, moment] : {std::pair(false, 10), {true, 10}, {true, 0}, {true, 40}}) {
        for (const auto& [name, change] : rows) {
            SCOPED_TRACE(std::string(name) + (isOnMap ? " on a map" : "") + " after " + std::to_string(moment));
            auto* map = makeMap();
            auto* panel = ui::Layout::create();
            (isOnMap ? static_cast<Node*>(map) : stage.scene())->addChild(panel);
            makePiece(panel, true);
            press();
            for (const int distance : {0, 10, 20, 30, 40}) {
                move({Vec2(distance, distance)});
                if (distance == moment) change();
            }
            lift();
            EXPECT_EQ("bmmmmme", takeHeard());
            EXPECT_EQ(Vec2::ZERO, map->getContentOffset());
            stage.scene()->removeAllChildren();
        }
    }
}

TEST_F(GameTouchTest, ADraggedWidgetGetsNoMoreEventsIfItsTouchesAreDisabled)
{
    auto* piece = makePiece(stage.scene(), true);
    press();
    move({{10, 10}});
    piece->setTouchEnabled(false);
    const Vec2 hole = piece->getPosition();
    move({{20, 20}});
    lift();
    EXPECT_EQ("bm", heard);
    EXPECT_EQ(hole, piece->getPosition());
    EXPECT_FALSE(piece->isHighlighted());
}

TEST_F(GameTouchTest, AWidgetThatRemovesItselfIsNoLongerHighlighted)
{
    const RefPtr piece = makePiece(stage.scene(), false);
    piece->addTouchEventListener([&](Ref*, Type type) {
        if (type == Type::MOVED) piece->removeFromParent();
    });
    press();
    EXPECT_TRUE(piece->isHighlighted());
    stage.touchMoved(middle.x + 1, middle.y);
    EXPECT_FALSE(piece->isHighlighted());
}
