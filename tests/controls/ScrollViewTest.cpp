#include "engine/controls/ScrollView.h"

#include "engine/scene/node/LayerColor.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;
using namespace cc::extension;
using enum ScrollView::Direction;

namespace {

class ScrollViewTest : public testing::Test {
protected:
    /// The view has 200 by 200 points and is in the lower left corner of the window.
    ScrollView* makeView(float width, float height)
    {
        auto* container = LayerColor::create(Color4B::RED, width, height);
        auto* view = ScrollView::create({200, 200}, container);
        stage.scene()->addChild(view);
        return view;
    }
    /// Moves a touch in steps that are too long for a tap.
    void drag(Vec2 from, Vec2 offset, int steps = 4)
    {
        stage.touchBegan(from.x, from.y);
        for (int i = 0; i < steps; ++i) {
            from += offset * (1.0f / steps);
            stage.touchMoved(from.x, from.y);
        }
    }
    int framesUntilRest(ScrollView* view)
    {
        int frames = 0;
        for (Vec2 before(-1, -1); before != view->getContentOffset(); ++frames) {
            before = view->getContentOffset();
            stage.step();
            if (frames < 2) before.x = -1e9f;   // timers start one frame later
        }
        return frames;
    }

    test::Stage stage{480, 320};
};

}

TEST_F(ScrollViewTest, KeepsOffsetsWithinTheLimits)
{
    auto* view = makeView(300, 100);
    EXPECT_EQ(Vec2(-100, 100), view->minContainerOffset());
    EXPECT_EQ(Size(300, 100), view->getContentSize());
    EXPECT_EQ(Rect(0, 0, 200, 200), view->getBoundingBox());
    view->setContentOffset({50, 0});
    EXPECT_EQ(Vec2(50, 0), view->getContentOffset());
    view->setBounceable(false);
    view->setContentOffset({50, 0});
    EXPECT_EQ(Vec2(0, 100), view->getContentOffset());
}

TEST_F(ScrollViewTest, ScrollsWithATouchAndContinuesByInertia)
{
    for (const bool bounceable : {true, false}) {
        auto* view = makeView(200, 2000);
        view->setDirection(VERTICAL);
        view->setBounceable(bounceable);
        view->setContentOffset({0, -1000});
        drag({100, 100}, {40, 40});   // the first of four steps only starts the scrolling
        EXPECT_NEAR(-970, view->getContentOffset().y, 0.1f);
        stage.touchEnded(140, 140);
        EXPECT_GT(framesUntilRest(view), 40);
        EXPECT_NEAR(-970 + 180, view->getContentOffset().y, 25);   // starts with 10 points per frame and gets slower
        view->removeFromParent();
    }
}

TEST_F(ScrollViewTest, KeepsTheInertiaOfOneAxisIfTheOtherHasNothingToScroll)
{
    for (const bool bounceable : {true, false}) {
        auto* view = makeView(2000, 100);
        view->setBounceable(bounceable);
        view->setContentOffset({-1000, 100});
        drag({100, 100}, {40, 4});
        stage.touchEnded(140, 104);
        stage.steps(90);
        EXPECT_NEAR(-970 + 180, view->getContentOffset().x, 25);
        EXPECT_EQ(100, view->getContentOffset().y);
        view->removeFromParent();
    }
}

TEST_F(ScrollViewTest, ScrollsInSmallStepsMillionsOfPointsFromTheStart)
{
    auto* view = makeView(200, 50'000'000);
    view->setContentOffset({0, -40'000'000});   // here, floats are 4 points apart
    drag({100, 50}, {0, 10}, 1);
    for (int y = 61; y <= 100; ++y) stage.touchMoved(100, y);
    EXPECT_EQ(-40'000'000 + 40, view->getContentOffset().y);
}

TEST_F(ScrollViewTest, AnimatesOffsetsWithAnActionOfTheContainer)
{
    auto* view = makeView(1000, 1000);
    const RefPtr container = view->getContainer();
    view->setContentOffsetInDuration({-600, -600}, 1);
    stage.steps(5);
    container->stopAllActions();
    const Vec2 stopped = view->getContentOffset();
    stage.steps(5);
    EXPECT_EQ(stopped, view->getContentOffset());

    view->setContentOffset({-300, -300}, true);
    stage.scene()->addChild(container);   // keeps it when the view is destroyed
    view->removeFromParent();
    stage.steps(20);
    EXPECT_EQ(stopped, container->getPosition());
}

TEST_F(ScrollViewTest, TreatsATouchThatHardlyMovesAsATap)
{
    auto* view = makeView(400, 400);
    drag({100, 100}, {3, 0}, 1);
    EXPECT_FALSE(view->isTouchMoved());
    drag({100, 100}, {0, 0}, 1);
    stage.touchMoved(110, 100);
    EXPECT_TRUE(view->isTouchMoved());
    EXPECT_EQ(Vec2::ZERO, view->getContentOffset());
    stage.touchEnded(110, 100);

    view->setContentOffset({50, 50});
    stage.tap(100, 100);
    stage.steps(20);
    EXPECT_EQ(Vec2(50, 50), view->getContentOffset()) << "only moves are kept within the limits";

    for (const float scale : {0.4f, 2.0f}) {   // scale of the dialog that contains the view
        stage.scene()->setScale(scale);
        const Vec2 start = view->convertToWorldSpace({150, 150});
        for (const float distance : {5.0f, 10.0f}) {
            drag(start, {distance, 0}, 1);
            EXPECT_EQ(distance > 7, view->isTouchMoved()) << distance << " at " << scale;
            stage.touchEnded(start.x + distance, start.y);
        }
    }
}

TEST_F(ScrollViewTest, BouncesAtItsEdges)
{
    const std::function<void()> endings[]{[&] { stage.touchEnded(180, 100); }, [&] { stage.touchCancelled(180, 100); }};
    for (auto& end : endings) {
        auto* view = makeView(400, 200);
        view->setDirection(HORIZONTAL);
        drag({100, 100}, {80, 0});
        EXPECT_GT(view->getContentOffset().x, 20);
        EXPECT_LT(view->getContentOffset().x, 50);
        end();
        stage.steps(60);
        EXPECT_EQ(Vec2::ZERO, view->getContentOffset());
        view->removeFromParent();
    }
}

TEST_F(ScrollViewTest, EndsAnAnimatedOffsetWithADragOrAnotherOffset)
{
    auto* view = makeView(1000, 1000);
    int calls = 0;
    view->onScroll = [&](ScrollView*) { ++calls; };
    view->setContentOffset({-600, -600}, true);
    stage.steps(5);
    EXPECT_GT(calls, 2);
    view->setContentOffset({-100, -100});
    stage.steps(20);
    EXPECT_EQ(Vec2(-100, -100), view->getContentOffset());

    for (const Vec2 offset : {Vec2(-600, -600), Vec2(50, 50)})   // within the limits and beyond them
        for (const int frames : {1, 20}) {
            view->setContentOffset(offset, true);
            stage.steps(5);
            stage.touchBegan(100, 100);
            stage.steps(frames);
            stage.touchEnded(100, 100);
            stage.steps(20);
            EXPECT_EQ(offset, view->getContentOffset()) << "after a tap of " << frames << " frames";
        }

    view->setContentOffset({-600, -600}, true);
    stage.steps(5);
    drag({100, 100}, {0, 40});
    const Vec2 held = view->getContentOffset();
    stage.steps(20);
    EXPECT_EQ(held, view->getContentOffset());
    stage.touchEnded(100, 140);
    view->setContentOffset({-300, -300}, true);
    stage.steps(20);
    EXPECT_EQ(Vec2(-300, -300), view->getContentOffset());
}

TEST_F(ScrollViewTest, DoesNotCallAHandlerRecursively)
{
    auto* view = makeView(1000, 1000);
    int calls = 0;
    view->onScroll = [&](ScrollView* self) {
        ++calls;
        self->setContentOffset(self->getContentOffset() - Vec2(1, 1));
    };
    view->setContentOffset({-10, -10});
    EXPECT_EQ(1, calls);
    EXPECT_EQ(Vec2(-11, -11), view->getContentOffset());
    view->setZoomScale(2);
    EXPECT_EQ(1, view->getZoomScale());
}

TEST_F(ScrollViewTest, ClipsItsContent)
{
    auto* outer = makeView(400, 400);
    outer->setPosition(100, 50);
    auto* inner = ScrollView::create({100, 100}, LayerColor::create(Color4B::GREEN, 300, 300));
    inner->setPosition(150, 150);   // half of its width and height is visible
    outer->addChild(inner);
    auto* away = ScrollView::create({50, 50}, LayerColor::create(Color4B::BLUE, 300, 300));
    away->setPosition(250, 0);
    outer->addChild(away);
    stage.step();
    EXPECT_EQ(Color4B::RED, stage.pixel(110, 60));
    EXPECT_EQ(Color4B::GREEN, stage.pixel(290, 240));
    for (auto [x, y] : {std::pair(310, 240), {290, 260}, {95, 60}, {360, 60}})
        EXPECT_EQ(Color4B::BLACK, stage.pixel(x, y));

    stage.touchBegan(310, 210);
    EXPECT_FALSE(inner->isDragging()) << "outside of the outer view";
    stage.touchBegan(290, 240, 1);
    EXPECT_TRUE(inner->isDragging());
}

TEST_F(ScrollViewTest, ForgetsTouchesWhenItIsHiddenOrRemoved)
{
    auto* view = makeView(400, 400);
    stage.touchBegan(100, 100);
    view->setVisible(false);
    stage.touchEnded(100, 100);
    view->setVisible(true);
    drag({100, 100}, {-40, 0});
    EXPECT_NEAR(-30, view->getContentOffset().x, 0.1f);

    const RefPtr keep(view);
    view->removeFromParent();
    stage.touchEnded(60, 100);
    stage.scene()->addChild(view);
    drag({100, 100}, {-40, 0});
    EXPECT_NEAR(-60, view->getContentOffset().x, 0.1f);

    stage.touchMoved(300, 100);   // outside of the view
    view->removeFromParent();
    stage.scene()->addChild(view);
    stage.steps(20);
    EXPECT_EQ(0, view->getContentOffset().x);
}

TEST_F(ScrollViewTest, BouncesBackAfterInterruptions)
{
    const struct {
        const char* what;
        std::function<void(ScrollView&)> disturb;
        float rest;
    } cases[]{
        {"removed", [](auto& view) { view.removeFromParent(); }, -200},
        {"removed, and its actions kept", [](auto& view) { view.removeFromParentAndCleanup(false); }, -200},
        {"removed during an animated movement",
            [](auto& view) {
                view.setContentOffset({-100, 0}, true);
                view.removeFromParent();
            },
            -200},
        {"smaller",
            [](auto& view) {
                view.setContentSize({300, 200});
            },
            -100},
    };
    for (const auto& [what, disturb, rest] : cases) {
        const RefPtr view = makeView(400, 200);
        view->setDirection(HORIZONTAL);
        view->setContentOffset({-200, 0});
        drag({180, 100}, {-80, 0});
        stage.touchEnded(100, 100);
        while (view->getContentOffset().x < -215 || view->isDecelerating()) stage.step();
        disturb(*view);
        stage.steps(2);
        if (!view->getParent()) stage.scene()->addChild(view);
        stage.steps(30);
        EXPECT_EQ(Vec2(rest, 0), view->getContentOffset()) << what;
        view->removeFromParent();
    }
}

TEST_F(ScrollViewTest, SurvivesAHandlerThatRemovesItAtTheEndOfABounce)
{
    auto* view = makeView(400, 200);
    view->onScroll = [](ScrollView* self) {
        if (!self->isDragging() && self->getContentOffset() == Vec2::ZERO) self->removeFromParent();
    };
    drag({100, 100}, {80, 0});
    stage.touchEnded(180, 100);
    stage.steps(60);
    EXPECT_EQ(0, stage.scene()->getChildrenCount());
}

TEST_F(ScrollViewTest, ReportsAPinchWithoutChangingTheScale)
{
    auto* view = makeView(400, 400);
    view->getContainer()->setScale(2);
    view->setContentOffset({-100, -100});
    int zooms = 0;
    view->onZoom = [&](ScrollView*) { ++zooms; };
    stage.touchBegan(80, 100, 0);
    stage.touchBegan(120, 100, 1);
    stage.touchMoved(124, 100, 1);
    EXPECT_EQ(1, zooms);
    EXPECT_EQ(2, view->getZoomScale());
    EXPECT_EQ(Vec2(-100, -100), view->getContentOffset());
}

TEST_F(ScrollViewTest, ScrollsAgainAfterAPinchThatDisabledIt)
{
    auto* view = makeView(400, 400);
    view->onZoom = [](ScrollView* self) { self->setTouchEnabled(false); };
    for (const int finger : {0, 1}) stage.touchBegan(100, 100 + 10 * finger, finger);
    stage.touchMoved(180, 100, 1);
    for (const int finger : {0, 1}) stage.touchEnded(100, 100, finger);
    view->setTouchEnabled(true);
    view->setContentOffset({-100, -100});
    drag({100, 100}, {-40, 0});
    EXPECT_EQ(Vec2(-130, -100), view->getContentOffset());
}

TEST_F(ScrollViewTest, AddsAndRemovesChildrenInTheContainer)
{
    auto* view = makeView(400, 400);
    Node* container = view->getContainer();
    auto* child = Node::create();
    view->addChild(child);
    EXPECT_EQ(container, child->getParent());
    view->removeChild(child, true);
    EXPECT_EQ(0, container->getChildrenCount());
    view->addChild(child);
    view->removeAllChildren();
    EXPECT_EQ(0, container->getChildrenCount());
    EXPECT_EQ(view, container->getParent());
    view->setContainer(container);
    EXPECT_EQ(view, container->getParent());
    view->setContainer(stage.scene());
    EXPECT_EQ(container, view->getContainer());
    view->setContainer(child);
    EXPECT_EQ(nullptr, container->getParent());
}
