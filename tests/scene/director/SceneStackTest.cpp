#include "engine/scene/director/TransitionScene.h"
#include "tests/image/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

using namespace cc;

namespace {

std::string sceneCalls;

/// Writes its life cycle events to `sceneCalls`.
class TestScene : public Scene {
public:
    static TestScene* create(const std::string& name)
    {
        return cc::create<TestScene>([&](TestScene& scene) {
            scene._name = name;
            return scene.init();
        });
    }
    ~TestScene() override { write("died"); }
    void onEnter() override
    {
        Scene::onEnter();
        write("enter");
    }
    void onExitTransitionDidStart() override { write("leaving"); }
    void onExit() override
    {
        Scene::onExit();
        write("exit");
    }
    void cleanup() override
    {
        Scene::cleanup();
        write("cleanup");
    }

protected:
    void write(const char* call) const { sceneCalls += _name + "." + call + " "; }

private:
    std::string _name;
};

struct SceneStackTest : testing::Test {
    test::Stage stage{100, 100};
    Director* director = stage.director();

    void SetUp() override
    {
        stage.run(TestScene::create("A"));
        sceneCalls.clear();
    }
    void TearDown() override { sceneCalls.clear(); }
    std::string frame()
    {
        stage.step();
        return std::exchange(sceneCalls, {});
    }
};

TEST_F(SceneStackTest, ASceneReturnsWhenTheSceneAboveItIsPopped)
{
    director->pushScene(TestScene::create("B"));
    EXPECT_EQ(frame(), "A.leaving A.exit B.enter ");
    EXPECT_FALSE(director->isSendCleanupToScene());
    director->popScene();
    EXPECT_EQ(frame(), "B.leaving B.exit B.cleanup B.died A.enter ");
}

TEST_F(SceneStackTest, AReplacedSceneIsCleanedUp)
{
    director->replaceScene(TestScene::create("B"));
    EXPECT_EQ(frame(), "A.leaving A.exit A.cleanup A.died B.enter ");
    EXPECT_TRUE(director->isSendCleanupToScene());
}

TEST_F(SceneStackTest, ASceneThatReplacesItselfIsRestarted)
{
    const test::LogLines log;
    director->replaceScene(stage.scene());
    EXPECT_EQ(frame(), "A.leaving A.exit A.cleanup A.enter ");
    EXPECT_EQ(1u, log.lines.size());
}

TEST_F(SceneStackTest, ShowsOnlyTheLastOfSeveralScenes)
{
    auto* second = TestScene::create("C");
    director->replaceScene(TestScene::create("B"));
    director->replaceScene(second);
    director->replaceScene(second);
    EXPECT_EQ(frame(), "B.cleanup A.leaving A.exit A.cleanup A.died C.enter B.died ");
}

TEST_F(SceneStackTest, PushAndPopInOneFrameKeepTheRunningScene)
{
    director->pushScene(TestScene::create("B"));
    director->popScene();
    EXPECT_EQ(frame(), "B.cleanup B.died ");
}

TEST_F(SceneStackTest, PushAndReplaceInOneFrameKeepTheSceneBelow)
{
    director->pushScene(TestScene::create("B"));
    director->replaceScene(TestScene::create("C"));
    EXPECT_EQ(frame(), "B.cleanup A.leaving A.exit C.enter B.died ");
}

TEST_F(SceneStackTest, PopsSeveralScenesAtOnce)
{
    for (const char* name : {"B", "C", "D"}) {
        director->pushScene(TestScene::create(name));
        stage.step();
    }
    sceneCalls.clear();
    for (int level : {4, 5, -1}) director->popToSceneStackLevel(level);
    EXPECT_EQ(frame(), "");
    director->popToSceneStackLevel(2);
    EXPECT_EQ(frame(), "C.cleanup C.died D.leaving D.exit D.cleanup D.died B.enter ");
    director->popToRootScene();
    EXPECT_EQ(frame(), "B.leaving B.exit B.cleanup B.died A.enter ");
}

TEST_F(SceneStackTest, IgnoresNull)
{
    director->pushScene(nullptr);
    director->replaceScene(nullptr);
    EXPECT_EQ(frame(), "");
}

TEST_F(SceneStackTest, ReplaceWorksWithoutARunningScene)
{
    SceneStack scenes;
    scenes.replace(TestScene::create("B"));
    scenes.switchToNext();
    EXPECT_EQ(scenes.size(), 1);
    scenes.clear();
    EXPECT_EQ(frame(), "B.enter B.exit B.cleanup B.died ");
}

/// Starts the next scene itself, like transitions.
class Transition : public TestScene {
public:
    explicit Transition(Scene* next) : _next(next) {}
    bool isTransition() const override { return true; }
    void onEnter() override
    {
        TestScene::onEnter();
        _next->onEnter();
    }

private:
    RefPtr<Scene> _next;
};

TEST_F(SceneStackTest, ATransitionStartsAndEndsItsScenes)
{
    auto* next = TestScene::create("B");
    director->replaceScene(RefPtr<Scene>::adopt(new Transition(next)));
    EXPECT_EQ(frame(), "A.died .enter B.enter ");
    director->replaceScene(next);
    EXPECT_EQ(frame(), ".leaving .exit .cleanup .died ");
    EXPECT_EQ(stage.scene(), next);
}

TEST_F(SceneStackTest, StartsASceneThatInterruptsATransition)
{
    director->replaceScene(RefPtr<Scene>::adopt(new Transition(TestScene::create("B"))));
    stage.step();
    sceneCalls.clear();
    director->replaceScene(TestScene::create("C"));
    EXPECT_EQ(frame(), ".leaving .exit .cleanup B.died .died C.enter ");
}

/// Calls a function in each of its handlers.
class Restless : public Scene {
public:
    explicit Restless(const std::function<void()>& then) : _then(then) { init(); }
    void onEnter() override { Scene::onEnter(), _then(); }
    void onEnterTransitionDidFinish() override { Scene::onEnterTransitionDidFinish(), _then(); }
    void onExitTransitionDidStart() override { Scene::onExitTransitionDidStart(), _then(); }
    void onExit() override { Scene::onExit(), _then(); }
    void cleanup() override { Scene::cleanup(), ++cleanups, _then(); }
    int cleanups = 0;

private:
    const std::function<void()>& _then;
};

TEST_F(SceneStackTest, AHandlerMayRunAFrameDuringAChange)
{
    const std::function<void()> handler = [this] { stage.step(); };
    const auto scene = makeRef<Restless>(handler);
    director->pushScene(scene);
    director->popScene();   // cleans up at once, because the scene never ran
    EXPECT_EQ(1, scene->cleanups);
    director->pushScene(TestScene::create("B"));
    EXPECT_EQ("A.leaving A.exit B.enter ", frame());
}

/// Handlers request random changes. A simple list of scenes gives the expected result.
TEST_F(SceneStackTest, HandlersMayRequestAnyChange)
{
    std::mt19937 random(1);
    const auto upTo = [&](std::size_t number) { return random() % number; };
    std::vector<RefPtr<Restless>> scenes;   // all scenes that were created
    std::vector<Scene*> waiting{stage.scene()};
    std::map<Scene*, Scene*> leadsTo;   // from each transition to its new scene
    int budget = 0;
    std::function<void()> handler;
    const auto next = [&]() -> Scene* {
        Restless* scene = scenes.emplace_back(makeRef<Restless>(handler));
        if (upTo(4)) return scene;
        Scene* transition = TransitionScene::create(0.03f, scene);
        leadsTo[transition] = scene;
        transition->retain();   // so that no other scene gets its address
        return transition;
    };
    const auto change = [&] {
        const auto choice = upTo(waiting.size() > 1 ? 5 : 1);
        if (choice < 2) {
            Scene* scene = next();
            if (choice == 1) waiting.pop_back();
            waiting.push_back(scene);
            choice == 1 ? director->replaceScene(scene) : director->pushScene(scene);
        } else if (choice < 4) {
            waiting.pop_back();
            director->popScene();
        } else {
            waiting.resize(1 + upTo(waiting.size()));
            director->popToSceneStackLevel(int(waiting.size()));
        }
    };
    handler = [&] {
        if (budget > 0 && upTo(4) == 0) --budget, change();
    };

    for (int round = 0; round < 300; ++round) {
        SCOPED_TRACE(round);
        budget = 6;
        for (auto requests = upTo(5); requests > 0; --requests) {
            change();
            stage.steps(int(upTo(4)));   // sometimes during a transition
        }
        budget = 0;
        stage.steps(8);
        if (auto transition = leadsTo.find(waiting.back()); transition != leadsTo.end())
            waiting.back() = transition->second;
        ASSERT_EQ(waiting.back(), stage.scene());
        for (Restless* scene : scenes) {
            const bool isThere = std::ranges::any_of(
                waiting, [&](Scene* one) { return one == scene || (leadsTo.contains(one) && leadsTo[one] == scene); });
            ASSERT_EQ(scene == waiting.back(), scene->isRunning());
            ASSERT_EQ(scene->cleanups, isThere ? 0 : 1);
        }
    }
    director->popToRootScene();
    stage.step();
    for (auto [transition, scene] : leadsTo) transition->release();
}

}
