#include "engine/scene/action/ActionCamera.h"
#include "engine/scene/action/ActionEase.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/ActionTween.h"
#include "engine/scene/action/Blink.h"
#include "engine/scene/action/Follow.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/action/Shake3D.h"
#include "engine/scene/action/Speed.h"
#include "engine/scene/sprite/ProgressTimer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

PointArray* through(const std::vector<Vec2>& points)
{
    auto* array = PointArray::create(0);
    for (const Vec2& point : points) array->addControlPoint(point);
    return array;
}

class TweenedNode : public Node, public ActionTweenDelegate {
public:
    void updateTweenAction(float value, const std::string& key) override { numbers[key] = value; }
    std::map<std::string, float> numbers;
};

/// The properties that an action changes, as numbers.
using Look = std::vector<float> (*)(Node&);
std::vector<float> position(Node& node) { return {node.getPositionX(), node.getPositionY()}; }
std::vector<float> scale(Node& node) { return {node.getScaleX(), node.getScaleY(), node.getScaleZ()}; }
std::vector<float> skew(Node& node) { return {node.getSkewX(), node.getSkewY()}; }
std::vector<float> rotation(Node& node) { return {node.getRotationSkewX(), node.getRotationSkewY()}; }
std::vector<float> rotation3D(Node& node)
{
    const Vec3 r = node.getRotation3D();
    return {r.x, r.y, r.z};
}
std::vector<float> opacity(Node& node) { return {float(node.getOpacity())}; }
std::vector<float> color(Node& node)
{
    return {float(node.getColor().r), float(node.getColor().g), float(node.getColor().b)};
}
std::vector<float> percentage(Node& node) { return {static_cast<ProgressTimer&>(node).getPercentage()}; }
std::vector<float> number(Node& node) { return {static_cast<TweenedNode&>(node).numbers["n"]}; }
std::vector<float> visible(Node& node) { return {float(node.isVisible())}; }

struct MovingTest : testing::Test {
    static void prepare(Node& node)
    {
        node.setPosition(10, 20);
        node.setScale(2, 4);
        node.setScaleZ(3);
        node.setRotation3D({0, 0, 350});
        node.setSkewX(10);
        node.setSkewY(0);
        node.setOpacity(100);
        node.setColor({100, 150, 200});
        if (auto* timer = dynamic_cast<ProgressTimer*>(&node)) timer->setPercentage(0);
    }
    test::Stage stage{100, 100};
};

/// The state in the middle and at the end of each action. If an action can be reversed, the reverse ends in the initial
/// state.
TEST_F(MovingTest, EndsWithTheRequestedValues)
{
    const std::vector<Vec2> corners{{0, 0}, {10, 0}, {10, 10}};
    const ccBezierConfig curve{{30, 40}, {10, 80}, {30, 80}};
    const struct {
        const char* what;
        RefPtr<ActionInterval> action;
        Look look;
        std::vector<float> middle, end;
        bool leadsBack = false;
    } cases[] = {
        {"MoveTo", MoveTo::create(2, {30, 40}), position, {20, 30}, {30, 40}},
        {"MoveBy", MoveBy::create(2, {30, 40}), position, {25, 40}, {40, 60}, true},
        {"JumpTo", JumpTo::create(2, {30, 40}, 12, 1), position, {20, 42}, {30, 40}},
        {"JumpBy", JumpBy::create(2, {30, 40}, 12, 2), position, {25, 40}, {40, 60}, true},
        {"BezierTo", BezierTo::create(2, curve), position, {20, 67.5f}, {30, 40}},
        {"BezierBy", BezierBy::create(2, curve), position, {28.75f, 85}, {40, 60}, true},
        {"CardinalSplineTo", CardinalSplineTo::create(2, through(corners), 1), position, {10, 0}, {10, 10}},
        {"CardinalSplineBy", CardinalSplineBy::create(2, through(corners), 1), position, {20, 20}, {20, 30}, true},
        {"CatmullRomBy", CatmullRomBy::create(2, through({{0, 0}, {8, 0}})), position, {14, 20}, {18, 20}, true},
        {"CatmullRomTo through one point", CatmullRomTo::create(2, through({{5, 6}})), position, {5, 6}, {5, 6}},
        {"Shake3D", Shake3D::create(2, 8, 4, 50, 3), position, {10, 20}, {10, 20}, true},
        {"ScaleTo", ScaleTo::create(2, 6), scale, {4, 5, 4.5f}, {6, 6, 6}},
        {"ScaleTo in the plane", ScaleTo::create(2, 6, 8), scale, {4, 6, 3}, {6, 8, 3}},
        {"ScaleBy", ScaleBy::create(2, 2), scale, {3, 6, 4.5f}, {4, 8, 6}, true},
        {"ScaleBy in the plane", ScaleBy::create(2, 2, 0.5f), scale, {3, 3, 3}, {4, 2, 3}, true},
        {"SkewTo", SkewTo::create(2, 20, 30), skew, {15, 15}, {20, 30}},
        {"SkewBy", SkewBy::create(2, 20, 30), skew, {20, 15}, {30, 30}, true},
        {"RotateTo the short way", RotateTo::create(2, 30), rotation, {10, 10}, {30, 30}},
        {"RotateTo with two angles", RotateTo::create(2, 330, -20), rotation, {340, -15}, {330, -20}},
        {"RotateBy", RotateBy::create(2, 720), rotation, {710, 710}, {1070, 1070}, true},
        {"RotateBy with two angles", RotateBy::create(2, 10, 20), rotation, {355, 360}, {360, 370}, true},
        {"RotateBy in space", RotateBy::create(2, {10, 20, 30}), rotation3D, {5, 10, 365}, {10, 20, 380}, true},
        {"FadeTo", FadeTo::create(2, 200), opacity, {150}, {200}},
        {"FadeIn", FadeIn::create(2), opacity, {178}, {255}, true},
        {"FadeOut", FadeOut::create(2), opacity, {50}, {0}, true},
        {"TintTo", TintTo::create(2, 200, 100, 0), color, {150, 125, 100}, {200, 100, 0}},
        {"TintBy", TintBy::create(2, 100, -50, 0), color, {150, 125, 200}, {200, 100, 200}, true},
        {"TintBy beyond light and dark", TintBy::create(2, 400, -400, 0), color, {255, 0, 200}, {255, 0, 200}},
        {"ProgressTo", ProgressTo::create(2, 80), percentage, {40}, {80}},
        {"ProgressFromTo", ProgressFromTo::create(2, 60, 80), percentage, {70}, {80}},
        {"ActionTween", ActionTween::create(2, "n", 4, 8), number, {6}, {8}},
        {"Blink", Blink::create(2, 1), visible, {1}, {1}, true},
        {"Blink thrice", Blink::create(2, 3), visible, {1}, {1}, true},
        {"DelayTime", DelayTime::create(2), position, {10, 20}, {10, 20}, true},
    };
    for (auto& [what, action, look, middle, end, leadsBack] : cases) {
        SCOPED_TRACE(what);
        Node* node = autoreleased<TweenedNode>();
        if (look == percentage) node = ProgressTimer::create(Sprite::create());
        stage.scene()->addChild(node);
        prepare(*node);
        const auto start = look(*node);
        for (RefPtr<ActionInterval> run : {action, RefPtr(action->clone())}) {
            prepare(*node);
            run->startWithTarget(node);
            run->update(0.5f);
            EXPECT_EQ(look(*node), middle);
            run->stop();
            prepare(*node);
            node->runAction(run);
            stage.steps(4, 1);
            EXPECT_EQ(look(*node), end);
            EXPECT_EQ(node->getNumberOfRunningActions(), 0);
        }
        ActionInterval* back = action->reverse();
        if (!leadsBack) continue;
        ASSERT_TRUE(back);
        node->runAction(back);
        stage.steps(4, 1);
        EXPECT_EQ(look(*node), start);
    }
}

TEST_F(MovingTest, SimultaneousMovementsAddUp)
{
    Node* node = Node::create();
    stage.scene()->addChild(node);
    node->runAction(MoveTo::create(1, {100, 0}));
    node->runAction(JumpBy::create(1, {0, 20}, 16, 1));
    stage.step(0.1f);
    stage.step(0.5f);
    EXPECT_EQ(node->getPosition(), Vec2(50, 26));
    node->setPosition(node->getPosition() + Vec2(0, 7));   // a script also moves the node
    stage.steps(2, 0.5f);
    EXPECT_EQ(node->getPosition(), Vec2(100, 27));
}

/// For example, the player taps another point while the hero is still on his way.
TEST_F(MovingTest, TheNewestActionReachesItsTarget)
{
    const auto move = [](float duration, const Vec2& point) { return MoveTo::create(duration, point); };
    const auto hover = Sequence::create(move(0.25f, {0, 8}), move(0.25f, {0, 0}));
    const auto path = Sequence::create(move(0.5f, {40, 60}), move(0.5f, {80, 60}));
    const struct {
        const char* what;
        RefPtr<ActionInterval> older, newer;   // the newer one starts after half a second
        Vec2 middle, end;                      // the position after another half second, and when both have ended
    } cases[]{
        {"back", move(0.75f, {80, 0}), move(0.5f, {0, 0}), {0, 0}, {0, 0}},
        {"a detour", move(2, {80, 0}), Sequence::create(move(0.5f, {0, 60}), DelayTime::create(9)), {0, 60}, {80, 60}},
        {"a detour in the air", JumpTo::create(2, {80, 0}, 40, 1), move(0.5f, {0, 60}), {0, 60}, {80, 0}},
        {"a jump back", BezierTo::create(2, {{80, 0}, {0, 9}, {80, 9}}), JumpTo::create(0.5f, {0, 0}, 9, 1), {0, 0},
            {80, 0}},
        {"in the air", JumpTo::create(1, {0, 0}, 40, 1), move(0.5f, {80, 0}), {80, 0}, {80, 0}},
        {"a title that hovers and flies away", RepeatForever::create(hover), move(0.5f, {80, 60}), {80, 60}, {0, 0}},
        {"a button that has nearly arrived", EaseExponentialOut::create(move(1.5f, {80, 0})), move(0.5f, {0, 0}),
            {0, 0}, {0, 0}},
        {"a card that is played on its way to the hand", move(1.5f, {-60, -60}), move(0.25f, {80, -10}), {80, -10},
            {80, -10}},
        {"sideways and upwards", move(1, {80, 0}), move(0.5f, {40, 60}), {80, 60}, {80, 60}},
        {"on a grid, right and up", move(2, {80, 0}), move(0.5f, {80, 20}), {80, 20}, {80, 20}},
        {"caught and carried", move(1.75f, {0, 80}), path, {40, 60}, {80, 60}},
        {"aside while falling", move(2, {0, 80}), Sequence::create(move(0.5f, {40, 20}), DelayTime::create(9)),
            {40, 50}, {40, 80}},
        {"aside while falling, before another node moves", move(2, {0, 80}),
            Sequence::create(move(0.5f, {40, 20}), TargetedAction::create(Node::create(), move(9, {0, 99}))), {40, 50},
            {40, 80}},
        {"aside until it has landed", move(1, {0, 80}), Sequence::create(move(0.5f, {40, 40}), move(0.5f, {0, 40})),
            {40, 80}, {0, 80}},
        {"a leap of two parts", move(2, {80, 8}), Sequence::create(move(0.25f, {20, 52}), move(0.25f, {20, 2})),
            {50, 2}, {80, 8}},
        {"a leap with a rest", move(2, {80, 8}),
            Sequence::create(move(0.25f, {20, 52}), DelayTime::create(0.125f), move(0.25f, {20, 2})), {50, 21.5f},
            {80, 8}},
        {"a hop between two parts", Sequence::create(move(1.25f, {40, 0}), move(1, {80, 0})),
            JumpTo::create(0.5f, {16, 0}, 16, 1), {40, 0}, {80, 0}},
        {"back after a delay", move(2, {80, 0}), Sequence::create(DelayTime::create(0.25f), move(2, {20, 0})),
            {37.5f, 0}, {20, 0}},
        {"nowhere while falling", move(2, {0, 80}), move(0.5f, {0, 20}), {0, 50}, {0, 80}},
        {"a shake on a round trip", BezierTo::create(2, {{0, 0}, {80, 80}, {-80, 80}}),
            Sequence::create(move(0.125f, {30, 45}), move(0.125f, {22.5f, 45})), {2.8125f, 56.25f}, {0, 0}},
        {"a hop on a slope", move(2, {80, 40}), JumpTo::create(0.5f, {20, 10}, 16, 1), {50, 10}, {80, 40}},
    };
    for (const auto& [what, older, newer, middle, end] : cases) {
        SCOPED_TRACE(what);
        Node* node = Node::create();
        stage.scene()->addChild(node);
        node->runAction(older);
        stage.steps(3, 0.25f);   // the first step only starts the action
        node->runAction(newer);
        stage.steps(3, 0.25f);
        EXPECT_EQ(node->getPosition(), middle);
        stage.steps(9, 0.25f);
        EXPECT_EQ(node->getPosition(), end);
    }
}

TEST_F(MovingTest, TheNewestCutSceneMovesItsActor)
{
    Node* actor = Node::create();
    stage.scene()->addChild(actor);
    for (float x : {80, 0}) {
        stage.scene()->runAction(TargetedAction::create(actor, MoveTo::create(1, {x, 0})));
        stage.steps(3, 0.25f);
    }
    stage.steps(3, 0.25f);
    EXPECT_EQ(actor->getPosition(), Vec2(0, 0));
}

/// Two enemies fall. One of them dodges, and a copy of this action moves the other one to the same point.
TEST_F(MovingTest, ACopyForAnotherNodeReachesItsTarget)
{
    Node* enemies[]{Node::create(), Node::create()};
    for (Node* enemy : enemies) stage.scene()->addChild(enemy);
    enemies[0]->runAction(MoveTo::create(2, {0, 80}));
    auto* dodge = MoveTo::create(1, {40, 0});
    enemies[0]->runAction(dodge);
    enemies[1]->setPosition(80, 80);
    stage.scene()->runAction(TargetedAction::create(enemies[1], dodge->clone()));
    stage.steps(9, 0.25f);
    EXPECT_EQ(enemies[0]->getPosition(), Vec2(40, 80));
    EXPECT_EQ(enemies[1]->getPosition(), Vec2(40, 0));
}

/// For example, a snake gets an action for each square, or a player for each position that the server sends.
TEST_F(MovingTest, ConsecutiveActionsMoveWithoutAPause)
{
    Node* node = Node::create();
    stage.scene()->addChild(node);
    for (int step = 0; step < 8; ++step) {
        if (step % 2 == 0) node->runAction(MoveTo::create(0.5f, {4.0f * (step + 2), 0}));
        stage.step(0.25f);
        EXPECT_EQ(node->getPosition(), Vec2(4.0f * step, 0));
    }
}

TEST_F(MovingTest, RotationKeepsTheSkew)
{
    Node* node = Node::create();
    stage.scene()->addChild(node);
    node->setRotationSkewY(20);
    node->runAction(RotateBy::create(1, 90));
    stage.steps(2, 1);
    EXPECT_EQ(Vec2(node->getRotationSkewX(), node->getRotationSkewY()), Vec2(90, 110));
}

/// Floats are imprecise for very large angles, so RotateBy removes whole turns from them. It keeps smaller angles,
/// because games may count the turns.
TEST_F(MovingTest, RotatesSmoothlyAfterManyTurns)
{
    constexpr float turns = 360 * 100000;
    const struct {
        const char* what;
        ActionInterval* turn;
        Vec3 start, expected;   // after a quarter of the turn
    } cases[]{
        {"a thousand turns", RotateBy::create(1, 360), {0, 0, 360000}, {0, 0, 360090}},
        {"many turns", RotateBy::create(1, 360), {0, 0, turns}, {0, 0, 90}},
        {"back", RotateBy::create(1, 360)->reverse(), {0, 0, -turns - 36}, {0, 0, -126}},
        {"in space", RotateBy::create(1, {4, 8, 12}), {turns, -turns, 20}, {1, 2, 23}},
    };
    for (auto& [what, turn, start, expected] : cases) {
        Node* node = Node::create();
        node->setRotation3D(start);
        turn->startWithTarget(node);
        EXPECT_EQ(node->getRotation3D(), start) << what;
        turn->update(0.25f);
        EXPECT_EQ(node->getRotation3D(), expected) << what;
    }
}

TEST_F(MovingTest, BlinkingEndsVisiblyWhenStopped)
{
    Node* node = Node::create();
    stage.scene()->addChild(node);
    const RefPtr<Action> blinks[]{Blink::create(1, 1), Speed::create(Blink::create(1, 1), 1)};
    for (auto& blink : blinks) {
        node->runAction(blink);
        stage.step(0.1f);
        EXPECT_FALSE(node->isVisible());
        node->stopAllActions();
        EXPECT_TRUE(node->isVisible());
    }

    node->runAction(Blink::create(1, 1));
    stage.step(0.1f);
    node->runAction(Blink::create(1, 1));   // for example, the player is hit again
    stage.steps(30, 0.1f);
    EXPECT_TRUE(node->isVisible());
}

TEST_F(MovingTest, ReversedFadesRestoreTheOpacity)
{
    Node* node = Node::create();
    stage.scene()->addChild(node);
    node->setOpacity(100);
    auto* out = FadeOut::create(1);
    node->runAction(Sequence::create(out, out->reverse()));
    stage.steps(4, 1);
    EXPECT_EQ(node->getOpacity(), 100);
    node->runAction(FadeOut::create(1)->reverse());   // the reverse of an action that never ran
    stage.steps(3, 1);
    EXPECT_EQ(node->getOpacity(), 255);
}

TEST_F(MovingTest, CopiesOfAFadeRestoreTheOpacityOfEachNode)
{
    auto* out = FadeOut::create(1);
    const RefPtr blink = Sequence::create(out, out->reverse());
    Node* nodes[] = {Node::create(), Node::create(), Node::create()};
    for (int i = 0; i < 3; ++i) {
        stage.scene()->addChild(nodes[i]);
        nodes[i]->setOpacity(200 - 50 * i);
        nodes[i]->runAction(i ? blink->clone() : blink.get());
    }
    stage.steps(4, 1);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(nodes[i]->getOpacity(), 200 - 50 * i);
}

TEST_F(MovingTest, FollowKeepsItsNodeInTheMiddle)
{
    auto *world = Node::create(), *platform = Node::create(), *hero = Node::create();
    stage.scene()->addChild(world);
    world->addChild(platform);
    platform->addChild(hero);
    world->setScale(0.5f);
    platform->setPosition(300, 200);
    hero->setPosition(10, 20);
    auto* background = Node::create();
    stage.scene()->addChild(background);
    background->runAction(Follow::create(platform));
    world->runAction(Follow::create(hero));
    stage.steps(3);
    EXPECT_EQ(hero->convertToWorldSpace({0, 0}), Vec2(50, 50));
    EXPECT_EQ(background->getPosition(), Vec2(-250, -150));

    const struct {
        Rect boundary;
        Vec2 expected;   // position of the world
    } cases[] = {
        {{0, 0, 400, 400}, {-100, -60}},   // the hero is at (310, 220), and 200 x 200 points are visible
        {{250, 0, 400, 230}, {-125, -15}},
        {{300, 200, 100, 20}, {-125, -55}},   // a world that is smaller than the window is centred
    };
    for (const auto& [boundary, expected] : cases) {
        world->stopAllActions();
        world->runAction(Follow::create(hero, boundary));
        stage.step();
        EXPECT_EQ(world->getPosition(), expected);
    }
    stage.scene()->setPosition(-30, 10);   // a view of the world that isn't in the centre of the window
    stage.step();
    EXPECT_EQ(world->getPosition(), cases[2].expected);
    hero->removeFromParent();
    stage.steps(2);
    EXPECT_EQ(world->getNumberOfRunningActions(), 0);
}

TEST_F(MovingTest, FollowIncludesMovementsInTheSameFrame)
{
    auto *world = Node::create(), *hero = Node::create();
    stage.scene()->addChild(world);
    world->addChild(hero);
    for (int i = 0; i < 2; ++i) world->runAction(Follow::create(hero));   // a game may forget to stop the first one
    world->runAction(ScaleTo::create(1, 3));
    hero->runAction(MoveBy::create(1, {300, 200}));
    for (int i = 0; i < 10; ++i) {
        stage.step(0.1f);
        const Vec2 seen = hero->convertToWorldSpace({0, 0});
        EXPECT_NEAR(50, seen.x, 0.001f);
        EXPECT_NEAR(50, seen.y, 0.001f);
    }
    world->runAction(Shake3D::create(1, 5, 0, 0, 2));
    for (const float swing : {0, 2, 4}) {
        stage.step(0.05f);
        EXPECT_NEAR(50 + 5 * std::sin(swing * 0.31416f), hero->convertToWorldSpace({0, 0}).x, 0.001f);
    }
    stage.steps(11, 0.1f);
    EXPECT_NEAR(50, hero->convertToWorldSpace({0, 0}).x, 0.001f);

    auto* aside = MoveBy::create(0.2f, {8, 0});
    world->runAction(Sequence::create({aside, aside->reverse()}));
    hero->runAction(MoveBy::create(0.4f, {30, 0}));
    for (const float sway : {0, 4, 4, -4, -4, 0}) {
        stage.step(0.1f);
        EXPECT_NEAR(50 + sway, hero->convertToWorldSpace({0, 0}).x, 0.001f);
    }

    // If the game sets the position of the world, it stays in this frame, and while the world is paused.
    const auto beginAnew = [&] {
        hero->setPosition({50, 50});
        world->setPosition({8, 0});
        world->pause();
    };
    for (Node* caller : {hero, world}) {
        world->resume();
        hero->runAction(MoveBy::create(0.2f, {40, 0}));
        caller->runAction(Sequence::create({DelayTime::create(0.2f), CallFunc::create(beginAnew)}));
        for (int i = 0; i < 4; ++i) stage.step(0.1f);
        EXPECT_EQ(Vec2(8, 0), world->getPosition());
    }
}

TEST_F(MovingTest, ActionsMayBeRemovedDuringFollow)
{
    auto *hero = Node::create(), *foe = Node::create();
    for (Node* node : {hero, foe}) stage.scene()->addChild(node);
    stage.scene()->runAction(Follow::create(hero));
    hero->runAction(CallFunc::create([&] {
        stage.scene()->stopAllActions();
        foe->stopAllActions();
    }));
    foe->runAction(MoveBy::create(1, {9, 0}));
    stage.steps(2);
    EXPECT_EQ(Vec2::ZERO, foe->getPosition());
}

TEST_F(MovingTest, ShakesKeepTheScaleOfScripts)
{
    Node* node = Node::create();
    stage.scene()->addChild(node);
    node->runAction(Shake3D::create(1, 5, 5, 0, 3));
    stage.step(0.1f);
    node->setScale(2, 3);   // for example, by a pinch
    for (int i = 0; i < 3; ++i) {
        node->runAction(Shake3D::create(1, 5, 5, 50, 3));
        stage.steps(2, 0.1f);
        EXPECT_GT(node->getScaleX(), 2.1f);
    }
    node->setScale(node->getScaleX() * 2, node->getScaleY() * 2);
    stage.steps(12, 0.1f);
    EXPECT_NEAR(4, node->getScaleX(), 0.0001f);
    EXPECT_NEAR(6, node->getScaleY(), 0.0001f);
}

TEST_F(MovingTest, AShakeRestoresThePosition)
{
    const auto run = [](Action* action) { return [action = RefPtr(action)](Node& node) { node.runAction(action); }; };
    const struct {
        const char* what;
        std::function<void(Node&)> meanwhile;
        Vec2 position = {10, 20};
        float scale = 1;
    } cases[]{
        {"ScaleTo", run(ScaleTo::create(0.2f, 3)), {10, 20}, 3},
        {"ScaleBy", run(ScaleBy::create(2, 3)), {10, 20}, 3},
        {"MoveTo", run(MoveTo::create(0.2f, {50, 60})), {50, 60}},
        {"JumpTo", run(JumpTo::create(2, {50, 60}, 10, 1)), {50, 60}},
        {"BezierTo", run(BezierTo::create(0.2f, {{50, 60}, {}, {}})), {50, 60}},
        {"CardinalSplineTo", run(CardinalSplineTo::create(0.2f, through({{0, 0}, {50, 60}}), 0)), {50, 60}},
        {"Place", run(Place::create({50, 60})), {50, 60}},
        {"another one", run(Shake3D::create(2, 3, 4, 50, 5))},
        {"stopped", [](Node& node) { node.stopAllActions(); }},
        {"two stopped",
            [&](Node& node) {
                node.runAction(Shake3D::create(1, 3, 4, 50, 5));
                stage.steps(2, 0.03f);
                node.stopAllActions();
            }},
        {"moved by others and stopped",
            [&](Node& node) {
                node.runAction(MoveTo::create(0.2f, {50, 60}));
                node.runAction(ScaleTo::create(0.2f, 3));
                stage.steps(3, 0.1f);
                node.stopAllActions();
            },
            {50, 60}, 3},
        {"placed and stopped",
            [](Node& node) {
                node.setPosition(50, 60);
                node.setScale(3);
                node.stopAllActions();
            },
            {50, 60}, 3},
        {"driven sideways and stopped",
            [](Node& node) {
                node.setPositionX(50);
                node.stopAllActions();
            },
            {50, 20}},
    };
    for (auto& [what, meanwhile, position, scale] : cases) {
        SCOPED_TRACE(what);
        Node* node = Node::create();
        stage.scene()->addChild(node);
        node->setPosition(10, 20);
        node->runAction(Shake3D::create(1, 8, 4, 50, 3));
        stage.steps(2, 0.1f);
        EXPECT_GT(node->getPositionX(), 15);
        EXPECT_GT(node->getScaleX(), 1.3f);
        meanwhile(*node);
        stage.steps(30, 0.1f);
        EXPECT_NEAR(0, node->getPosition().distance(position), 1e-4f);
        EXPECT_NEAR(scale, node->getScaleX(), 1e-5f);
    }
}

/// The visible position of a corner of a square.
TEST_F(MovingTest, OrbitCameraRotatesTheNode)
{
    Node* node = Node::create();
    node->setContentSize({20, 20});
    node->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    node->setPosition(50, 50);
    stage.scene()->addChild(node);
    auto* turn = OrbitCamera::create(1, 1, 0, 0, 180, 0, 0);
    const struct {
        ActionCamera* action;
        float time;
        Vec2 corner;
    } cases[] = {
        {turn, 0, {40, 40}},
        {turn, 0.5f, {50, 40}},
        {turn, 1, {60, 40}},
        {turn->reverse(), 1, {40, 40}},
        {OrbitCamera::create(1, 1, 0, 0, 60, 90, 0), 1, {40, 45}},
    };
    for (auto& [action, time, corner] : cases) {
        action->startWithTarget(node);
        action->update(time);
        const Vec2 seen = node->convertToWorldSpace({0, 0});
        EXPECT_NEAR(seen.x, corner.x, 1e-3f);
        EXPECT_NEAR(seen.y, corner.y, 1e-3f);
    }
    float radius, zenith, azimuth;
    turn->update(0.25f);
    turn->sphericalRadius(&radius, &zenith, &azimuth);
    EXPECT_FLOAT_EQ(radius, 1);
    EXPECT_FLOAT_EQ(zenith, 45);
    EXPECT_FLOAT_EQ(azimuth, 0);
}

}
