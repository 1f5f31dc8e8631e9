#include "engine/scene/action/Sequence.h"

#include "engine/base/Complaint.h"
#include "engine/scene/action/ActionEase.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/Blink.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/Speed.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

std::string calls;

/// Writes its letter to `calls` in each step, and an upper-case one at the end.
class Noted : public ActionInterval {
public:
    Noted(char letter, float duration) : _letter(letter) { initWithDuration(duration); }
    Noted* clone() const override { return autoreleased<Noted>(*this); }
    Noted* reverse() const override { return autoreleased<Noted>(char(_letter + 1), _duration); }
    void update(float time) override { calls += time < 1 ? _letter : char(std::toupper(_letter)); }

private:
    char _letter;
};
Noted* note(char letter, float duration = 1) { return autoreleased<Noted>(letter, duration); }
CallFunc* call(char letter)
{
    return CallFunc::create([=] { calls += letter; });
}

struct SequenceTest : testing::Test {
    std::string run(Action* action, std::initializer_list<float> steps)
    {
        calls.clear();
        node->runAction(action);
        for (float step : steps) {
            node->getActionManager()->update(step);
            calls += ' ';
        }
        node->stopAllActions();
        return calls;
    }
    test::Stage stage{100, 100};
    Node* node = Node::create();

    SequenceTest() { stage.scene()->addChild(node); }
};

TEST_F(SequenceTest, RunsActionsInOrder)
{
    const struct {
        const char* what;
        RefPtr<Action> action;
        std::initializer_list<float> steps;
        const char* calls;
    } cases[] = {
        {"a sequence", Sequence::create(note('a'), note('b')), {0, 0.5f, 0.5f, 0.5f, 0.5f}, "a a Ab b B "},
        {"all at once", Sequence::create(note('a'), call('1'), note('b'), call('2')), {0, 9}, "a A1B2 "},
        {"instants alone", Sequence::create(call('1'), call('2')), {0, 1, 1}, "12   "},
        {"one action", Sequence::create(note('a')), {0, 1}, "a A "},
        {"backwards", Sequence::create(note('a'), call('1'), note('p'))->reverse(), {0, 9}, "q Q1B "},
        {"a spawn", Spawn::create(note('a'), note('b', 2), call('1')), {0, 1, 0.5f, 0.5f}, "ab1 Ab b B "},
        {"a spawn backwards", Spawn::create(note('a'), note('p', 2))->reverse(), {0, 0.5f, 1, 1}, "q q bq BQ "},
        {"a repetition", Repeat::create(note('a'), 2), {0, 0.5f, 1, 1}, "a a Aa A "},
        {"repeated instants", Repeat::create(call('1'), 3), {0, 1, 1}, "1 11  "},
        {"no repetition", Repeat::create(note('a'), 0), {0, 1}, "  "},
        {"for ever", RepeatForever::create(note('a')), {0, 0.5f, 0.75f, 7.5f, 0.1f}, "a a Aaa Aaa a "},
        {"instants for ever", RepeatForever::create(Sequence::create(call('1'))), {0, 1, 1, 1}, "1 1 1 1 "},
        {"for ever within others", Sequence::create(RepeatForever::create(note('a')), note('b')), {0, 1.5f}, "a Ab "},
    };
    for (auto& [what, action, steps, expected] : cases) {
        EXPECT_EQ(run(action->clone(), steps), expected) << what;
        EXPECT_EQ(run(action, steps), expected) << what;
        EXPECT_EQ(run(action, steps), expected) << what << ", again";
    }
}

TEST_F(SequenceTest, RepeatsForEverWithoutDelay)
{
    node->runAction(RepeatForever::create(MoveBy::create(1, {4, 0})));
    stage.steps(11, 0.35f);   // the first step starts the action
    EXPECT_NEAR(node->getPositionX(), 4 * 3.5f, 1e-3f);
}

TEST_F(SequenceTest, IsNullIfAnActionIsMissing)
{
    FiniteTimeAction* none = nullptr;
    EXPECT_FALSE(Sequence::create({}));
    EXPECT_FALSE(Sequence::create(note('a'), none));
    EXPECT_FALSE(Sequence::create(note('a'), MoveTo::create(1, {}))->reverse());
    EXPECT_FALSE(Spawn::create({}));
    EXPECT_FALSE(Repeat::create(none, 1));
    EXPECT_FALSE(RepeatForever::create(nullptr));
    EXPECT_FALSE(TargetedAction::create(node, none));
    EXPECT_FALSE(TargetedAction::create(nullptr, note('a')));
    EXPECT_FALSE(EaseIn::create(nullptr, 1));
}

/// A bouncing ease passes the border between both movements several times.
TEST_F(SequenceTest, FollowsABouncingEasing)
{
    auto* sequence = Sequence::create(MoveBy::create(9, {9, 0}), call('1'), MoveBy::create(1, {0, 1}));
    auto* action = EaseBounceOut::create(sequence);
    action->startWithTarget(node);
    calls.clear();
    for (float time : {0.0f, 0.35f, 0.5f, 0.7f}) {
        action->update(time);
        const float part = 10 * tweenfunc::tween(time, tweenfunc::Curve::bounce, tweenfunc::Mode::out);
        EXPECT_FLOAT_EQ(node->getPositionX(), std::min(part, 9.0f)) << time;
        EXPECT_NEAR(node->getPositionY(), std::max(part - 9, 0.0f), 1e-5f) << time;
    }
    action->update(1);
    EXPECT_EQ(node->getPosition(), Vec2(9, 1));
    EXPECT_EQ(calls, "1");
}

TEST_F(SequenceTest, AnInnerActionCanBeReplaced)
{
    auto* repeat = Repeat::create(note('a'), 3);
    auto* around = Repeat::create(repeat, 1);
    auto* replace =
        Sequence::create(CallFunc::create([=] { repeat->setInnerAction(note('b')); }), DelayTime::create(1));
    repeat->setInnerAction(replace);
    EXPECT_EQ(run(around, {0, 1.5f, 1}), " Bb Bb ");
    repeat->setInnerAction(around);   // the action would contain itself
    EXPECT_NE(repeat->getInnerAction(), around);
}

/// Scripts may use one action in two sequences. It then moves only the node that started it last, and ends for both.
TEST_F(SequenceTest, ASharedActionMovesTheNodeThatStartedItLast)
{
    Node* other = Node::create();
    stage.scene()->addChild(other);
    auto* shared = MoveBy::create(1, {4, 0});
    const RefPtr<Action> around[] = {Sequence::create(shared, DelayTime::create(1)),
        Spawn::create(shared, DelayTime::create(1)), Repeat::create(shared, 2), RepeatForever::create(shared),
        EaseIn::create(shared, 2), TargetedAction::create(other, shared), Speed::create(shared, 1)};
    for (auto& action : around) {
        node->runAction(action);
        other->runAction(Sequence::create(DelayTime::create(0.4f), shared));
        stage.steps(3, 0.25f);
        other->stopAllActions();
        stage.steps(3, 0.25f);
        node->stopAllActions();
    }
    EXPECT_GT(other->getPositionX(), 0);
}

TEST_F(SequenceTest, DoesNotStopASharedActionOnAnotherNode)
{
    Node* other = Node::create();
    stage.scene()->addChild(other);
    auto* shared = MoveBy::create(1, {4, 0});
    node->runAction(Sequence::create(shared, DelayTime::create(0.5f)));
    other->runAction(Sequence::create(DelayTime::create(1), shared));
    stage.steps(10, 0.25f);
    EXPECT_EQ(other->getPositionX(), 4);
}

TEST_F(SequenceTest, LogsASharedActionOnlyIfANodeLosesIt)
{
    Node* other = Node::create();
    stage.scene()->addChild(other);
    auto* move = MoveBy::create(0.5f, {4, 0});
    auto* pause = DelayTime::create(0.5f);
    auto* hide = Hide::create();
    const auto wait = [](float seconds) { return DelayTime::create(seconds); };
    const struct {
        const char* what;
        RefPtr<Action> first, second;
        bool isLogged;
    } cases[] = {
        {"overlapping", Sequence::create(wait(0.25f), move), Sequence::create(wait(0.5f), move), true},
        {"repeated", RepeatForever::create(move), RepeatForever::create(move), true},
        {"one after the other", Sequence::create(move, wait(1)), Sequence::create(wait(0.75f), move), false},
        {"a delay", Sequence::create(pause, move), Sequence::create(wait(0.25f), pause), false},
        {"without a duration", Sequence::create(hide, wait(1)), Sequence::create(hide, wait(1)), false},
    };
    static std::string logged;
    const auto log = std::exchange(complain, [](const std::string& text) { logged += text; });
    for (const auto& [what, first, second, isLogged] : cases) {
        logged.clear();
        node->runAction(first);
        other->runAction(second);
        stage.steps(6, 0.25f);
        node->stopAllActions();
        other->stopAllActions();
        EXPECT_EQ(isLogged, logged.find("give each node a clone()") != logged.npos) << what;
    }
    complain = log;
}

TEST_F(SequenceTest, CanBeRestartedByItsOwnAction)
{
    RefPtr<Action> loop;
    loop = Sequence::create(note('a'), CallFunc::create([&] { node->runAction(loop); }), note('b'));
    EXPECT_EQ(run(loop, {0, 1, 0, 0.5f, 0.5f}), "a Aa a a Aa ");
}

TEST_F(SequenceTest, CanBeSkippedByItsOwnAction)
{
    Action* sequence = nullptr;
    sequence = Sequence::create(CallFunc::create([&] { sequence->update(1); }), note('a'), call('b'));
    EXPECT_EQ(run(sequence, {0}), "Ab ");
}

TEST_F(SequenceTest, FinishedActionsDoNotOverrideLaterOnes)
{
    node->runAction(Sequence::create(Blink::create(0.1f, 1), Hide::create(), DelayTime::create(0.1f)));
    stage.steps(4, 0.1f);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0);
    EXPECT_FALSE(node->isVisible());
}

TEST_F(SequenceTest, EndsWhenItsNodeIsRemoved)
{
    const auto reuse = [&] {
        EXPECT_FALSE(node->getParent());
        EXPECT_EQ(node->getNumberOfRunningActions(), 0);
        stage.scene()->addChild(node);
        node->runAction(note('n'));
    };
    const std::initializer_list<FiniteTimeAction*> waysToGo = {
        RemoveSelf::create(), CallFunc::create([&] { node->removeFromParent(); })};
    for (FiniteTimeAction* go : waysToGo) {
        node->runAction(RepeatForever::create(note('x')));
        auto* end = Sequence::create(note('a'), go, CallFunc::create(reuse), note('b'), call('1'));
        EXPECT_EQ(run(end, {0, 1, 0.5f, 1}), "xa XxxAbn n N ");
        const RefPtr keep(node);
        EXPECT_EQ(run(Repeat::create(Sequence::create(note('a'), go, call('1')), 3), {0, 9}), "a A1 ");
        stage.scene()->addChild(node);
    }

    RefPtr<Action> loop;
    const auto again = [&] {
        stage.scene()->addChild(node);
        node->runAction(loop);
    };
    loop = Sequence::create(note('a'), RemoveSelf::create(), CallFunc::create(again));
    EXPECT_EQ(run(loop, {0, 1, 0, 1, 0.5f}), "a Aa a Aa a ");
}

TEST_F(SequenceTest, RunsATargetedActionOnAnotherNode)
{
    Node* other = Node::create();
    stage.scene()->addChild(other);
    node->runAction(TargetedAction::create(other, MoveBy::create(2, {6, 0})));
    stage.steps(2, 1);   // the first one starts the action
    EXPECT_EQ(other->getPosition(), Vec2(3, 0));
    other->removeFromParent();
    stage.steps(3, 1);
    EXPECT_EQ(node->getPosition(), Vec2::ZERO);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0);
}

/// Scripts remove and restart nodes and actions from within each kind of action.
TEST_F(SequenceTest, SurvivesChangesByItsActions)
{
    RefPtr<Node> sibling;
    RefPtr<Action> action;
    const std::function<void()> deeds[] = {
        [&] { node->stopAllActions(); },
        [&] { node->removeFromParent(); },
        [&] { sibling->removeFromParent(); },
        [&] { node->getParent()->removeAllChildren(); },
        [&] {
            node->runAction(MoveBy::create(1, {1, 1}));
        },
        [&] { action->stop(); },
        [&] { node->runAction(action); },
        [&] { sibling->runAction(action); },
        [&] { stage.director()->replaceScene(Scene::create()); },
        [&] { stage.director()->getActionManager()->removeAllActions(); },
        [&] {
            node->stopAllActions();
            node->runAction(Sequence::create(MoveBy::create(1, {1, 1}), RemoveSelf::create()));
        },
    };
    using Wrap = Action* (*)(FiniteTimeAction*);
    const Wrap wraps[] = {
        [](FiniteTimeAction* deed) -> Action* { return deed; },
        [](FiniteTimeAction* deed) -> Action* {
            return Sequence::create(deed, MoveBy::create(0.1f, {1, 0}), deed);
        },
        [](FiniteTimeAction* deed) -> Action* {
            return Spawn::create(deed, MoveBy::create(0.1f, {1, 0}));
        },
        [](FiniteTimeAction* deed) -> Action* { return Repeat::create(deed, 3); },
        [](FiniteTimeAction* deed) -> Action* { return RepeatForever::create(Sequence::create(deed)); },
        [](FiniteTimeAction* deed) -> Action* { return Speed::create(EaseIn::create(Sequence::create(deed), 2), 2); },
    };
    for (auto& deed : deeds)
        for (Wrap wrap : wraps) {
            node = Node::create();
            sibling = Node::create();
            RefPtr keep(node);
            for (Node* child : {node, sibling.get()}) {
                stage.scene()->addChild(child);
                action = wrap(CallFunc::create(deed));
                child->runAction(action);
            }
            stage.steps(5, 0.07f);
            stage.run(Scene::create());
        }
}

}
