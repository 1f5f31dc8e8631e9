#include "engine/scene/director/GLView.h"

#include "engine/renderer/gl/Target.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/scene/director/FakeSurface.h"
#include "tests/support/Stage.h"

#include <GLES2/gl2.h>
#include <gtest/gtest.h>

#include <cmath>

using namespace cc;
using enum ResolutionPolicy;
using enum platform::TouchPhase;

namespace {

class GLViewTest : public testing::Test {
protected:
    // The autorelease pool keeps the view for longer than the surface exists.
    ~GLViewTest() override { view->end(); }

    test::Stage stage;
    test::FakeSurface surface;
    RefPtr<GLView> view = GLView::createWithEAGLView(std::make_unique<CCEAGLView>(surface));
};

void expectNear(const Rect& expected, const Rect& actual)
{
    EXPECT_NEAR(expected.origin.x, actual.origin.x, 0.01);
    EXPECT_NEAR(expected.origin.y, actual.origin.y, 0.01);
    EXPECT_NEAR(expected.size.width, actual.size.width, 0.01);
    EXPECT_NEAR(expected.size.height, actual.size.height, 0.01);
}

TEST_F(GLViewTest, PoliciesFitTheDesignOntoTheScreen)
{
    struct {
        ResolutionPolicy policy;
        float scaleX, scaleY;
        Rect viewport, visible;
    } cases[]{
        {EXACT_FIT, 2.1333f, 2.4f, {0, 0, 2048, 1536}, {0, 0, 960, 640}},
        {SHOW_ALL, 2.1333f, 2.1333f, {0, 85.33f, 2048, 1365.33f}, {0, 0, 960, 640}},
        {NO_BORDER, 2.4f, 2.4f, {-128, 0, 2304, 1536}, {53.33f, 0, 853.33f, 640}},
        {FIXED_HEIGHT, 2.4f, 2.4f, {-0.8f, 0, 2049.6f, 1536}, {0, 0, 854, 640}},
        {FIXED_WIDTH, 2.1333f, 2.1333f, {0, 0, 2048, 1536}, {0, 0, 960, 720}},
    };
    int changes = 0;
    view->onDesignResolutionChanged = [&] { ++changes; };
    for (const auto& [policy, scaleX, scaleY, viewport, visible] : cases) {
        view->setDesignResolutionSize(960, 640, policy);
        EXPECT_NEAR(scaleX, view->getScaleX(), 0.0001);
        EXPECT_NEAR(scaleY, view->getScaleY(), 0.0001);
        expectNear(viewport, view->getViewPortRect());
        expectNear(visible, view->getVisibleRect());
    }
    EXPECT_EQ(5, changes);
}

TEST_F(GLViewTest, IgnoresInvalidSizes)
{
    view->setDesignResolutionSize(960, 640, SHOW_ALL);
    for (const float size : {0.0f, -1.0f, NAN, INFINITY}) {
        view->setDesignResolutionSize(size, 640, EXACT_FIT);
        view->setDesignResolutionSize(960, size, EXACT_FIT);
        view->setFrameSize(100, size);
    }
    EXPECT_EQ(Size(960, 640), view->getDesignResolutionSize());
    EXPECT_EQ(Size(2048, 1536), view->getFrameSize());
    EXPECT_EQ(SHOW_ALL, view->getResolutionPolicy());
}

TEST_F(GLViewTest, ViewportAndScissorBoxAreGivenInDesignUnits)
{
    view->setDesignResolutionSize(960, 640, SHOW_ALL);
    view->setViewPortInPoints(0, 0, 960, 640);
    GLint viewport[4];
    glGetIntegerv(GL_VIEWPORT, viewport);
    EXPECT_EQ((std::vector{0, 85, 2048, 1365}), std::vector(viewport, viewport + 4));

    view->setScissorInPoints(96, 64, 480, 320);
    const Rect box = view->getScissorRect();
    EXPECT_NEAR(96, box.getMinX(), 0.5);
    EXPECT_NEAR(64, box.getMinY(), 0.5);
    EXPECT_NEAR(480, box.size.width, 0.5);
    stage.director()->setViewport();
}

TEST_F(GLViewTest, TheViewportReachesBothEdgesAtAnyScale)
{
    for (int width = 900; width < 1100; ++width) {
        view->setFrameSize(width, 900);
        view->setDesignResolutionSize(960, 640, SHOW_ALL);
        view->setViewPortInPoints(0, 0, 960, 640);
        EXPECT_EQ(0, GL::getTarget().viewport.x);
        EXPECT_EQ(width, GL::getTarget().viewport.width);
    }
    stage.director()->setViewport();
}

TEST_F(GLViewTest, AResizedScreenShowsTheSamePartOfTheScene)
{
    struct {
        ResolutionPolicy policy;
        Rect viewport;
    } const cases[]{
        {EXACT_FIT, {0, 0, 512, 1536}},
        {SHOW_ALL, {0, 597.33f, 512, 341.33f}},
        {NO_BORDER, {-32, 576, 576, 384}},
        {FIXED_HEIGHT, {0, 576.15f, 512, 383.7f}},
        {FIXED_WIDTH, {0, 576, 512, 384}},
    };
    for (const auto& [policy, viewport] : cases) {
        view->setDesignResolutionSize(960, 640, policy);
        const Size design = view->getDesignResolutionSize();
        const float scale = view->getScaleX();
        surface.listener->resized(512, 1536);
        EXPECT_EQ(Size(512, 1536), view->getFrameSize());
        EXPECT_EQ(design, view->getDesignResolutionSize());
        expectNear(viewport, view->getViewPortRect());
        surface.listener->resized(2048, 1536);
        EXPECT_NEAR(scale, view->getScaleX(), 0.01);
    }
    view->setDesignResolutionSize(1024, 768, SHOW_ALL);
    surface.listener->resized(485, 364);
    expectNear({0, 0, 485, 364}, view->getViewPortRect());   // without a bar that is only a quarter of a pixel wide
}

class GLViewTouchTest : public GLViewTest {
protected:
    struct Heard {
        int id;
        Vec2 position;
        bool operator==(const Heard&) const = default;
    };

    GLViewTouchTest()
    {
        // Two pixels per unit, with bars of 256 pixels above and below.
        view->setDesignResolutionSize(1024, 512, SHOW_ALL);
        auto* listener = EventListenerTouchAllAtOnce::create();
        listener->onTouchesBegan = listener->onTouchesMoved = listener->onTouchesEnded =
            listener->onTouchesCancelled = [this](Touches touches, Event* event) {
                code = static_cast<EventTouch*>(event)->getEventCode();
                for (auto* touch : touches) heard.push_back({touch->getID(), touch->getLocationInView()});
            };
        stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    }
    std::vector<Heard> touch(platform::TouchPhase phase, const std::vector<platform::TouchPoint>& points)
    {
        heard.clear();
        surface.listener->touches(phase, points);
        return heard;
    }

    std::vector<Heard> heard;
    EventTouch::EventCode code{};
};

TEST_F(GLViewTouchTest, FingersBecomeTouchesInDesignUnits)
{
    EXPECT_EQ((std::vector<Heard>{{0, {10, 20}}, {1, {0, -128}}}), touch(began, {{77, 20, 296}, {78, 0, 0}}));
    EXPECT_EQ((std::vector<Heard>{{1, {5, 0}}}), touch(moved, {{78, 10, 256}, {79, 1, 1}}));
    EXPECT_EQ(EventTouch::EventCode::MOVED, code);
    EXPECT_EQ((std::vector<Heard>{{0, {10, 20}}}), touch(ended, {{77, 20, 296}}));
    EXPECT_EQ(EventTouch::EventCode::ENDED, code);
    EXPECT_EQ((std::vector<Heard>{{1, {5, 0}}}), touch(cancelled, {{77, 0, 0}, {78, 10, 256}}));
    EXPECT_EQ(EventTouch::EventCode::CANCELLED, code);
}

TEST_F(GLViewTouchTest, HasFiveTouchesAndReusesTheirIDs)
{
    EXPECT_EQ(5u, touch(began, {{10}, {11}, {12}, {13}, {14}, {15}}).size());
    EXPECT_EQ(0u, touch(began, {{16}}).size());
    touch(ended, {{12}});
    EXPECT_EQ(0u, touch(began, {{13}}).size()) << "is down already";
    EXPECT_EQ(2, touch(began, {{16}}).at(0).id);
}

TEST_F(GLViewTouchTest, OnlyEndsArriveWhileTheKeyboardIsOpen)
{
    view->setIMEKeyboardState(true);
    EXPECT_EQ(1u, touch(began, {{1}}).size()) << "a real one covers nothing";
    surface.listener->keyboard(platform::KeyboardPhase::willShow, {}, {0, 768, 2048, 768}, 0);
    EXPECT_EQ(0u, touch(moved, {{1}}).size());
    EXPECT_EQ(0u, touch(began, {{2}}).size());
    EXPECT_EQ(1u, touch(ended, {{1}, {2}}).size());
    view->setIMEKeyboardState(false);
    EXPECT_EQ(0, touch(began, {{1}}).at(0).id);
}

TEST_F(GLViewTouchTest, AnUnusedViewTakesNoInput)
{
    GLView::createWithEAGLView(std::make_unique<CCEAGLView>(surface));
    stage.step();   // destroys the view
    ASSERT_TRUE(surface.listener);
    EXPECT_EQ(1u, touch(began, {{1}}).size());
}

class KeyboardWatcher : public IMEDelegate {
public:
    std::vector<Rect> frames;

private:
    void keyboardWillShow(const IMEKeyboardNotificationInfo& info) override { frames.push_back(info.end); }
};

TEST_F(GLViewTest, TheKeyboardIsReportedInTheUnitsOfTheScene)
{
    KeyboardWatcher watcher;
    auto* eaglview = view->getEAGLView();
    eaglview->doAnimationWhenAnotherEditBeClicked();
    EXPECT_EQ(0u, watcher.frames.size());

    view->setDesignResolutionSize(1024, 1024, NO_BORDER);   // two pixels per unit; 256 pixels are cut off at the bottom
    surface.listener->keyboard(platform::KeyboardPhase::willShow, {0, 1536, 2048, 400}, {0, 1136, 2048, 400}, 0.25f);
    eaglview->doAnimationWhenAnotherEditBeClicked();
    EXPECT_EQ(std::vector(2, Rect(0, 0, 1024, 328)), watcher.frames);

    eaglview->doAnimationWhenKeyboardMove(0.25f, 30);
    EXPECT_EQ(60, surface.moved);
    eaglview->doAnimationWhenKeyboardMove(0.25f, -30);
    EXPECT_EQ(0, surface.moved) << "back to where it was";
}

}
