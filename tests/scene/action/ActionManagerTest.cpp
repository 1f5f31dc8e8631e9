#include "engine/scene/action/ActionManager.h"

#include "engine/scene/action/Follow.h"
#include "engine/scene/action/Speed.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

/// Takes one second. In each step, it writes down its progress and calls a function of the test.
class TestAction : public ActionInterval {
public:
    explicit TestAction(std::function<void()> then = [] {}) : _then(std::move(then)) { initWithDuration(1); }
    TestAction* clone() const override { return create(_then); }
    static TestAction* create(std::function<void()> then = [] {})
    {
        auto* action = new TestAction(std::move(then));
        action->autorelease();
        return action;
    }
    void update(float time) override
    {
        times.push_back(time);
        _then();
    }
    std::vector<float> times;

private:
    std::function<void()> _then;
};

struct ActionManagerTest : testing::Test {
    test::Stage stage{100, 100};
    ActionManager* manager = stage.director()->getActionManager();
    RefPtr<Node> node = Node::create();
};

TEST_F(ActionManagerTest, ProgressGoesFromZeroToOne)
{
    auto* action = TestAction::create();
    manager->addAction(action, node, false);
    for (int i = 0; i < 4; ++i) manager->update(0.4f);
    manager->update(0.4f);
    EXPECT_EQ(action->times, (std::vector{0.0f, 0.4f, 0.8f, 1.0f}));
    EXPECT_EQ(manager->getNumberOfRunningActionsInTarget(node), 0);
    EXPECT_EQ(action->getTarget(), nullptr);
}

TEST_F(ActionManagerTest, AnActionWithoutDurationEnds)
{
    for (float duration : {0.0f, -1.0f, NAN}) {
        auto* action = TestAction::create();
        action->initWithDuration(duration);
        manager->addAction(action, node, false);
        manager->update(0.1f);
        manager->update(0.1f);
        EXPECT_EQ(action->times, (std::vector{0.0f, 1.0f}));
    }
}

TEST_F(ActionManagerTest, PausesByNode)
{
    auto* first = TestAction::create();
    auto* second = TestAction::create();
    const RefPtr<Node> other = Node::create();
    manager->addAction(first, node, true);
    manager->addAction(TestAction::create(), node, false);   // the node stays paused
    manager->addAction(second, other, false);
    manager->update(0.1f);
    EXPECT_EQ(first->times.size(), 0u);
    const auto paused = manager->pauseAllRunningActions();
    EXPECT_EQ(paused.size(), 1);
    EXPECT_EQ(paused[0], other);
    manager->resumeTarget(node);
    manager->update(0.1f);
    manager->resumeTargets(paused);
    manager->update(0.1f);
    EXPECT_EQ(first->times.size(), 2u);
    EXPECT_EQ(second->times.size(), 2u);
}

TEST_F(ActionManagerTest, WaitsUntilItsNodeIsInTheScene)
{
    auto* action = TestAction::create();
    node->runAction(action);
    stage.steps(3, 1);
    EXPECT_TRUE(action->times.empty());
    stage.scene()->addChild(node);
    stage.steps(2, 0.25f);
    EXPECT_EQ(action->times, (std::vector{0.0f, 0.25f}));
}

TEST_F(ActionManagerTest, FindsByTag)
{
    auto* action = TestAction::create();
    action->setTag(7);
    manager->addAction(TestAction::create(), node, false);
    manager->addAction(action, node, false);
    EXPECT_EQ(manager->getActionByTag(7, node), action);
    manager->removeActionByTag(7, node);
    manager->removeActionByTag(7, node);
    EXPECT_EQ(manager->getActionByTag(7, node), nullptr);
    EXPECT_EQ(manager->getNumberOfRunningActionsInTarget(node), 1);
    manager->removeAllActionsFromTarget(nullptr);
    manager->removeAction(nullptr);
}

TEST_F(ActionManagerTest, AnActionRunsOnOneNode)
{
    auto* action = TestAction::create();
    const RefPtr<Node> other = Node::create();
    for (Node* target : {node.get(), other.get(), other.get()}) manager->addAction(action, target, false);
    manager->update(0.1f);
    EXPECT_EQ(action->times.size(), 1u);
    EXPECT_EQ(action->getTarget(), other);
    EXPECT_EQ(manager->getNumberOfRunningActionsInTarget(node), 0);
}

TEST_F(ActionManagerTest, AStoppedActionCanStartAgain)
{
    auto* action = TestAction::create();
    manager->addAction(action, node, false);
    action->stop();
    manager->addAction(action, node, false);
    manager->update(0.25f);
    manager->update(0.25f);
    EXPECT_EQ(action->times, (std::vector{0.0f, 0.25f}));
}

/// What an action may do during its step. `left` is the number of actions that remain, and the other two numbers tell
/// how many steps the actions before and after it have taken.
TEST_F(ActionManagerTest, ActionsMayStartAndStopActions)
{
    RefPtr<TestAction> before, self, after;
    const struct {
        const char* what;
        std::function<void()> change;
        int left, stepsBefore, stepsAfter;
    } cases[] = {
        {"remove itself", [&] { manager->removeAction(self); }, 2, 1, 1},
        {"remove the one before", [&] { manager->removeAction(before); }, 2, 1, 1},
        {"remove the one after", [&] { manager->removeAction(after); }, 2, 1, 0},
        {"remove all of the node", [&] { manager->removeAllActionsFromTarget(node); }, 0, 1, 0},
        {"remove everything", [&] { manager->removeAllActions(); }, 0, 1, 0},
        {"start another", [&] { manager->addAction(TestAction::create(), node, false); }, 4, 1, 1},
        {"start again", [&] { manager->addAction(self, self->times.size() > 1 ? nullptr : node.get(), false); }, 3, 1,
            1},
        {"let time pass", [&] { manager->update(1); }, 3, 1, 1},
        {"stop itself", [&] { self->stop(); }, 2, 1, 1},
    };
    for (auto& [what, change, left, stepsBefore, stepsAfter] : cases) {
        before = TestAction::create(), self = TestAction::create(change), after = TestAction::create();
        for (auto* action : {before.get(), self.get(), after.get()}) manager->addAction(action, node, false);
        manager->update(0.1f);
        EXPECT_EQ(manager->getNumberOfRunningActionsInTarget(node), left) << what;
        EXPECT_EQ(before->times.size(), std::size_t(stepsBefore)) << what;
        EXPECT_EQ(after->times.size(), std::size_t(stepsAfter)) << what;
        manager->removeAllActions();
    }
}

TEST_F(ActionManagerTest, ActionsThatStartEachOtherDoNotBlockTheFrame)
{
    int calls = 0;
    std::function<void()> again = [&] {
        ++calls;
        manager->addAction(TestAction::create(again), calls % 2 ? node : RefPtr(Node::create()), false);
    };
    again();
    for (int i = 0; i < 3; ++i) manager->update(0.1f);
    EXPECT_GE(calls, 3);
    manager->removeAllActions();
}

TEST_F(ActionManagerTest, KeepsANodeAliveThroughItsOwnAction)
{
    int steps = 0;
    Node* removed = Node::create();
    stage.scene()->addChild(removed);
    removed->runAction(TestAction::create([&] {
        removed->removeFromParent();
        removed->setTag(++steps);
    }));
    stage.steps(3);
    EXPECT_EQ(steps, 1);
}

TEST_F(ActionManagerTest, SpeedScalesTime)
{
    auto* inner = TestAction::create();
    auto* speed = Speed::create(inner, 2);
    manager->addAction(speed, node, false);
    manager->update(0.25f);
    manager->update(0.25f);
    EXPECT_EQ(inner->times.back(), 0.5f);
    speed->setSpeed(4);
    manager->update(0.25f);
    EXPECT_EQ(manager->getNumberOfRunningActionsInTarget(node), 0);
    EXPECT_EQ(speed->clone()->getSpeed(), 4);

    manager->addAction(speed, node, false);
    auto* other = TestAction::create();
    speed->setInnerAction(other);
    manager->update(0.1f);
    EXPECT_EQ(other->times.size(), 1u);
    EXPECT_EQ(speed->reverse(), nullptr) << "Speed has no reverse";
    EXPECT_EQ(Speed::create(nullptr, 1), nullptr);
}

TEST_F(ActionManagerTest, FollowKeepsTheNodeInTheMiddle)
{
    Node* world = Node::create();
    Node* hero = Node::create();
    stage.scene()->addChild(world);
    world->addChild(hero);
    const struct {
        Vec2 hero;
        Rect boundary;
        Vec2 world;
    } cases[] = {
        {{300, 20}, Rect::ZERO, {-250, 30}}, {{300, 20}, {0, 0, 320, 200}, {-220, 0}},
        {{100, 100}, {0, 0, 320, 200}, {-50, -50}},
        {{10, 10}, {0, 0, 60, 60}, {20, 20}},   // the world is smaller than the window
    };
    for (auto& [position, boundary, expected] : cases) {
        hero->setPosition(position);
        auto* follow = Follow::create(hero, boundary);
        world->runAction(follow);
        stage.step();
        EXPECT_EQ(world->getPosition(), expected);
        world->stopAllActions();
    }
    world->runAction(Follow::create(hero));
    hero->removeFromParent();
    stage.step();
    EXPECT_EQ(world->getNumberOfRunningActions(), 0);
}

}
