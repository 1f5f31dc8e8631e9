#include "engine/scene/director/Director.h"

#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/action/Action.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/director/LegacyMatrix.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <utility>

using namespace cc;

namespace {

struct DirectorTest : testing::Test {
    test::Stage stage{100, 100};
    Director* director = stage.director();

    /// Calls the function in each update from now on.
    void onUpdate(std::function<void(float)> callback)
    {
        director->getScheduler()->schedulePerFrame(std::move(callback), this, 0, false);
    }
};

TEST_F(DirectorTest, AdvancesByTheTimeOfItsClock)
{
    std::vector<float> steps;
    onUpdate([&](float dt) { steps.push_back(dt); });
    const float before = View::time;
    stage.step(0.5f);
    const unsigned frames = director->getTotalFrames();
    stage.step(0);
    EXPECT_EQ(director->getTotalFrames(), frames) << "no time, no frame";
    EXPECT_FLOAT_EQ(before + 1 / 60.0f, View::time) << "for shaders";
    director->setFixAnimationInterval(true);
    stage.step(2);
    EXPECT_EQ(steps, (std::vector{0.5f, 1 / 60.0f}));
}

// The time of shaders starts again before it is too large for a float. Waves and scrolling textures don't jump then.
TEST_F(DirectorTest, TheTimeOfShadersStaysPreciseForDays)
{
    const double interval = director->getAnimationInterval();
    double elapsed = View::time;
    const auto drawAt = [&](double seconds) {
        director->setAnimationInterval(seconds - std::exchange(elapsed, seconds));
        director->setNextDeltaTimeZero(false);
        stage.step();
        return View::time;
    };
    constexpr double hour = 3600;
    for (double start : {elapsed + 1, 71000 - 0.1, 73 * hour, 1000 * hour}) {
        float last = drawAt(start);
        for (int frame = 1; frame < 12; ++frame) {
            const float next = drawAt(start + frame / 60.0);
            EXPECT_NEAR(std::sin(5 * next), std::sin(5 * last), 0.13) << start;
            EXPECT_NEAR(std::remainder(next - last, 1), 1 / 60.0, 0.012) << start;
            last = next;
        }
    }
    director->setAnimationInterval(interval);
}

TEST_F(DirectorTest, LoadingASceneTakesOneFrameOfGameTime)
{
    std::vector<float> steps;
    float trueTime = 0;   // real time, for timers that don't belong to a scene
    onUpdate([&](float dt) { steps.push_back(dt); });
    director->getScheduler()->scheduleScriptFunc([&](float dt) { trueTime += dt; }, 0, false);
    stage.step();
    steps.clear();
    director->replaceScene(Scene::create());
    for (const float seconds : {0.25f, 0.5f, 0.5f}) stage.step(seconds);
    EXPECT_EQ(steps, (std::vector{0.25f, 1 / 60.0f, 0.5f}));
    EXPECT_FLOAT_EQ(1.25f, trueTime);
}

TEST_F(DirectorTest, NoTimePassesWhileTheAnimationIsStopped)
{
    std::vector<float> steps;
    onUpdate([&](float dt) { steps.push_back(dt); });
    director->stopAnimation();
    stage.step(3600);
    director->startAnimation();
    director->setNextDeltaTimeZero(false);   // the first frame advances the time, too
    stage.step(0.5f);
    EXPECT_EQ(steps, std::vector{0.5f});
}

TEST_F(DirectorTest, APausedGameIsDrawnButNotUpdated)
{
    int updates = 0;
    onUpdate([&](float) { ++updates; });
    const double interval = director->getAnimationInterval();
    director->pause();
    director->pause();
    EXPECT_EQ(director->getAnimationInterval(), 0.25);
    const unsigned frames = director->getTotalFrames();
    const float time = View::time;
    stage.steps(4);   // a new interval restarts the clock, so the first step takes no time, and draws no frame
    EXPECT_EQ(director->getTotalFrames(), frames + 3);
    EXPECT_FLOAT_EQ(time + 3 * 0.25f, View::time) << "water flows on behind a pause menu";
    EXPECT_EQ(updates, 0);
    director->resume();
    EXPECT_EQ(director->getAnimationInterval(), interval);
    stage.steps(2);
    EXPECT_EQ(updates, 1);
    director->stopAnimation();
    stage.steps(2);
    EXPECT_EQ(updates, 1);
    director->startAnimation();
}

TEST_F(DirectorTest, TheNotificationNodeRunsButGetsNoTouches)
{
    const RefPtr panel = Node::create();
    const auto listen = [&] {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->onTouchBegan = [](auto...) {
            ADD_FAILURE();
            return true;
        };
        director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, panel);
    };
    listen();
    int events = 0;
    auto* listener = EventListenerCustom::create("online", [&](auto) { ++events; });
    director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, panel);
    panel->runAction(MoveBy::create(1, {10, 0}));
    director->setNotificationNode(panel);
    listen();
    stage.steps(2);
    EXPECT_GT(panel->getPositionX(), 0);
    stage.tap(5, 5);
    director->getEventDispatcher()->dispatchCustomEvent("online");
    director->setNotificationNode(nullptr);
    director->getEventDispatcher()->dispatchCustomEvent("online");
    EXPECT_EQ(1, events);
    stage.step();
    EXPECT_FALSE(panel->isRunning());

    const float before = panel->getPositionX();
    director->setNotificationNode(panel);   // its actions continue
    stage.step();
    EXPECT_GT(panel->getPositionX(), before);
}

TEST_F(DirectorTest, TheNotificationNodeGetsTouchesAfterResume)
{
    int touches = 0;
    const auto listen = [&](Node* node) {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->onTouchBegan = [&](auto...) { return ++touches, false; };
        director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, node);
    };
    for (const bool isEarly : {false, true}) {
        const RefPtr panel = Node::create();
        listen(panel);
        if (isEarly) panel->resume();
        director->setNotificationNode(panel);
        if (!isEarly) panel->resume();
        listen(panel);
        const auto touchesWhenShown = [&](Node* node) {
            director->setNotificationNode(node);
            touches = 0;
            stage.tap(5, 5);
            return touches;
        };
        EXPECT_EQ(1, touchesWhenShown(panel));
        EXPECT_EQ(0, touchesWhenShown(nullptr));
        EXPECT_EQ(1, touchesWhenShown(panel)) << "the game has resumed it once";
        panel->pause();
        EXPECT_EQ(0, touchesWhenShown(nullptr));
        EXPECT_EQ(0, touchesWhenShown(panel));
    }
}

TEST_F(DirectorTest, AnUpdateMayDrawButNotUpdate)
{
    int updates = 0, visits = 0;
    RefPtr<Node> inPool;
    auto* dispatcher = director->getEventDispatcher();
    dispatcher->addCustomEventListener(Director::EVENT_AFTER_VISIT, [&](EventCustom*) {
        ++visits;
        director->drawScene();
        director->mainLoop();
    });
    onUpdate([&](float) {
        ++updates;
        inPool = Node::create();
        director->drawScene();
        director->mainLoop();
        EXPECT_EQ(inPool->getReferenceCount(), 2u) << "a frame within a frame does not end it";
    });
    stage.step();
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(visits, 3);
    EXPECT_EQ(inPool->getReferenceCount(), 1u);
}

TEST_F(DirectorTest, ATouchMayRunAFrameButNotEndTheGame)
{
    auto* listener = EventListenerTouchOneByOne::create();
    int touches = 0;
    listener->onTouchBegan = [&](Touch*, Event*) {
        director->end();
        director->mainLoop();
        return ++touches, true;
    };
    director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, stage.scene());
    stage.tap(1, 1);
    EXPECT_EQ(touches, 1);
    EXPECT_EQ(director, Director::getInstance());
    EXPECT_TRUE(stage.scene());
}

TEST_F(DirectorTest, ServicesCanBeReplaced)
{
    struct Steps : Action {
        Steps* clone() const override { return nullptr; }
        bool isDone() const override { return false; }
        void step(float) override { ++count; }
        int count = 0;
    };
    const auto steps = makeRef<Steps>();
    director->setActionManager(makeRef<ActionManager>());
    director->setScheduler(makeRef<Scheduler>());
    director->setScheduler(nullptr);
    director->setActionManager(nullptr);
    EXPECT_TRUE(director->init());
    director->getActionManager()->addAction(steps, stage.scene(), false);
    stage.step();
    EXPECT_EQ(steps->count, 1);
}

TEST_F(DirectorTest, RemovesTheTimersOfADestroyedNode)
{
    int updates = 0;
    auto* scheduler = director->getScheduler();
    RefPtr node = makeRef<Node>();
    void* address = node;
    stage.scene()->addChild(node);
    scheduler->schedulePerFrame([&](float) { ++updates; }, address, 0, false);
    stage.scene()->removeChild(node, false);   // without a cleanup, because the node could be added again
    node = nullptr;
    scheduler->resumeTarget(address);
    stage.step();
    EXPECT_EQ(updates, 0);
}

TEST_F(DirectorTest, ExistsUntilItsNodesAreDestroyedAndCanStartAgain)
{
    /// Needs the Director until the end of its destructor.
    struct Mourner : Node {
        explicit Mourner(int& died) : died(died) {}
        ~Mourner() override
        {
            ++died;
            EXPECT_TRUE(Director::getInstance()->getRenderer());
            EXPECT_TRUE(Director::getInstance()->getTextureCache());
        }
        int& died;
    };
    int died = 0;
    stage.scene()->addChild(RefPtr<Node>::adopt(new Mourner(died)));
    (new Mourner(died))->autorelease();
    const unsigned number = director->getObjectID();
    director->popScene();
    stage.step();
    EXPECT_EQ(died, 2);

    test::Stage next(100, 100);
    EXPECT_NE(next.director()->getObjectID(), number);
    EXPECT_TRUE(next.scene());
}

TEST_F(DirectorTest, EndsOnceEvenIfAScriptKeepsIt)
{
    {
        const RefPtr kept(director);
        director->end();
        for (int i = 0; i < 2; ++i) director->mainLoop();
        Director::destroyInstance();   // at the end of the client
        EXPECT_EQ(kept->getReferenceCount(), 1);
    }
    test::Stage next(100, 100);
    EXPECT_TRUE(next.scene());
}

TEST_F(DirectorTest, IgnoresInvalidSettings)
{
    for (float factor : {0.0f, -1.0f, NAN, INFINITY}) director->setContentScaleFactor(factor);
    EXPECT_EQ(director->getContentScaleFactor(), 1);
    for (double seconds : {0.0, -1.0, double(NAN)}) director->setAnimationInterval(seconds);
    EXPECT_EQ(director->getAnimationInterval(), 1 / 60.0);
}

TEST_F(DirectorTest, SendsAnEventWhenTheProjectionChanges)
{
    int events = 0;
    director->getEventDispatcher()->addCustomEventListener(
        Director::EVENT_PROJECTION_CHANGED, [&](EventCustom* event) { events += event->getUserData() == director; });
    const Mat4 before = director->getMatrix(MATRIX_STACK_PROJECTION);
    director->setProjection(Director::Projection::CUSTOM);
    EXPECT_EQ(director->getMatrix(MATRIX_STACK_PROJECTION), before);
    director->setProjection(Director::Projection::_2D);
    EXPECT_NE(director->getMatrix(MATRIX_STACK_PROJECTION), before);
    EXPECT_EQ(events, 2);
}

TEST_F(DirectorTest, OldMatrixFunctionsChangeTheModelView)
{
    kmGLPushMatrix();
    kmGLTranslatef(10, 20, 0);
    EXPECT_EQ(director->getMatrix(MATRIX_STACK_MODELVIEW).m[13], 20);
    kmGLPopMatrix();
    EXPECT_EQ(director->getMatrix(MATRIX_STACK_MODELVIEW), Mat4::IDENTITY);
}

TEST_F(DirectorTest, LoadsShadersFromTheGame)
{
    auto* files = FileUtils::getInstance();
    director->createPkmaShader();   // before the files of the game can be found
    director->createOutlineShader({1, 0, 0}, 1, 1);
    EXPECT_FALSE(director->getPkmaShader());
    EXPECT_FALSE(director->getOutlineShader(0));
    EXPECT_FALSE(director->getStrokeProgramState(1, Color3B::RED, {10, 10}, Color3B::BLUE));

    const auto searchPaths = files->getSearchPaths();
    files->addSearchPath(std::filesystem::absolute("scene/director/files"));
    director->createPkmaShader();
    GLProgram* pkma = director->getPkmaShader();
    ASSERT_TRUE(pkma);
    director->destroyPkmaShader();
    director->destroyPkmaShader();
    EXPECT_EQ(director->getPkmaShader(), pkma);
    EXPECT_EQ(pkma->getAttribLocation("a_texCoord"), 2);

    director->createOutlineShader({1, 0, 0}, 1, 1);
    director->createOutlineShader({0, 1, 0}, 1, 1);
    EXPECT_TRUE(director->getOutlineShader(0));
    EXPECT_TRUE(director->getOutlineShader(1));
    EXPECT_NE(director->getOutlineShader(0), director->getOutlineShader(1));
    EXPECT_FALSE(director->getOutlineShader(2));
    EXPECT_FALSE(director->getOutlineShader(-1));

    auto* stroke = director->getStrokeProgramState(1, Color3B::RED, {10, 10}, Color3B::BLUE);
    ASSERT_TRUE(stroke);
    EXPECT_EQ(stroke, director->getStrokeProgramState(2, Color3B::GREEN, {10, 10}, Color3B::BLUE));
    files->setSearchPaths(searchPaths);
}

}
