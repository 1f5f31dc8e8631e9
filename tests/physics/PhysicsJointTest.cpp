#include "engine/base/AutoreleasePool.h"
#include "engine/scene/action/PropertyAction.h"
#include "tests/physics/World.h"

namespace test {

class Joint : public World {
protected:
    Joint()
    {
        a = addBox(50, 100), b = addBox(100, 100);
        a->setDynamic(false);
    }
    float gap() { return a->getPosition().distance(b->getPosition()); }
    float angle() { return b->getRotation() - a->getRotation(); }   // degrees, clockwise

    PhysicsBody *a, *b;
};

TEST_F(Joint, EachHoldsInItsWay)
{
    const Vec2 left{-20, 0}, right{20, 0};
    auto spin = [this] { b->setAngularVelocity(3); };
    struct {
        std::function<PhysicsJoint*()> make;
        std::function<bool()> holds;
        std::function<void()> push = [] {};
    } const cases[] = {
        {[&] {
             return PhysicsJointPin::construct(a, b, {75, 100});
         },
            [&] {
                return near({75, 100}, b->local2World({-25, 0}), 1);
            }},
        {[&] { return PhysicsJointLimit::construct(a, b, {}, {}); }, [&] { return gap() < 51; }},
        {[&] { return PhysicsJointLimit::construct(a, b, {}, {}, 0, 80); }, [&] { return gap() > 60 && gap() < 81; }},
        {[&] { return PhysicsJointDistance::construct(a, b, {}, {}); }, [&] { return std::abs(gap() - 50) < 1; }},
        {[&] { return PhysicsJointSpring::construct(a, b, right, left, 500, 5); }, [&] { return gap() < 70; }},
        {[&] {
             return PhysicsJointGroove::construct(a, b, {50, -30}, {50, 30}, {});
         },
            [&] {
                return near({100, 70}, b->getPosition(), 1);
            }},
        {[&] { return PhysicsJointRotaryLimit::construct(a, b); }, [&] { return std::abs(angle()) < 1; }, spin},
        {[&] { return PhysicsJointRotaryLimit::construct(a, b, 0, 0.5f); },
            [&] { return std::abs(angle() + 28.6f) < 4; }, spin},
        {[&] { return PhysicsJointRotarySpring::construct(a, b, 1e5f, 1e4f); }, [&] { return std::abs(angle()) < 5; },
            spin},
        {[&] { return PhysicsJointRatchet::construct(a, b, 0, 0.1f); }, [&] { return angle() < -100; }, spin},
        {[&] { return PhysicsJointRatchet::construct(a, b, 0, -0.1f); }, [&] { return angle() > -10; }, spin},
        {[&] { return PhysicsJointGear::construct(a, b, 0, 2); }, [&] { return std::abs(angle()) < 1; }, spin},
        {[&] { return PhysicsJointMotor::construct(a, b, 1); }, [&] { return std::abs(angle() - 57.3f) < 2; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        b->getNode()->setPosition(100, 100);
        b->getNode()->setRotation(0);
        b->setVelocity({});
        b->setAngularVelocity(0);
        PhysicsJoint* joint = c.make();
        world().addJoint(joint);
        c.push();
        pass(61);
        EXPECT_TRUE(c.holds());
        world().removeJoint(joint);
        EXPECT_TRUE(a->getJoints().empty() && b->getJoints().empty());
    }
}

TEST_F(Joint, LetsBodiesPassThatAlreadyTouch)
{
    auto* box = addBox(50, 120);   // rests on a
    pass(60);
    EXPECT_NEAR(120, box->getPosition().y, 1);
    auto* rope = PhysicsJointLimit::construct(a, box, {}, {}, 0, 40);
    rope->setCollisionEnable(false);
    world().addJoint(rope);
    pass(60);
    EXPECT_LT(box->getPosition().y, 90);
}

TEST_F(Joint, FixedOnesKeepPlaceAndAngleAndLetTheirBodiesOverlap)
{
    auto* joint = PhysicsJointFixed::construct(a, b, {60, 90});
    EXPECT_FALSE(joint->isCollisionEnabled());
    world().addJoint(joint);
    b->setAngularVelocity(5);
    pass(100);
    EXPECT_TRUE(near({60, 90}, a->getNode()->getPosition()));
    EXPECT_TRUE(near({60, 90}, b->getNode()->getPosition(), 0.5f));
    EXPECT_NEAR(0, b->getRotation(), 0.5f);
    joint->setMaxForce(100);
    EXPECT_EQ(100, joint->getMaxForce());
}

TEST_F(Joint, FixedOnesBringNodesToAPointOfTheScene)
{
    auto* layer = Node::create();
    layer->setPosition(100, 0);
    stage.scene()->addChild(layer);
    auto* inLayer = PhysicsBody::createBox({20, 20});
    add(inLayer, {0, 100}, layer);
    PhysicsJointFixed::construct(a, inLayer, {60, 90});
    EXPECT_TRUE(near({60, 90}, a->getPosition()));
    EXPECT_TRUE(near({60, 90}, inLayer->getPosition()));
    EXPECT_TRUE(near({-40, 90}, inLayer->getNode()->getPosition()));
}

TEST_F(Joint, WorksWhileItIsEnabledAndInTheWorld)
{
    RefPtr joint = PhysicsJointDistance::construct(a, b, {}, {});
    EXPECT_EQ(nullptr, joint->getWorld());
    EXPECT_FALSE(joint->isEnabled());
    auto falls = [&] {
        b->getNode()->setPosition(100, 100);
        b->setVelocity({});
        pass(60);
        return gap() > 52;
    };
    EXPECT_TRUE(falls());
    world().addJoint(joint);
    world().addJoint(joint);
    EXPECT_TRUE(joint->isEnabled());
    EXPECT_FALSE(falls());
    joint->setEnable(false);
    EXPECT_TRUE(falls());
    joint->setEnable(true);
    EXPECT_FALSE(falls());
    joint->removeFormWorld();
    EXPECT_TRUE(falls());
    EXPECT_EQ(1, b->getJoints().size());
    PhysicsJoint::destroy(joint);
    PhysicsJoint::destroy(joint);
    PhysicsJoint::destroy(nullptr);
    EXPECT_TRUE(b->getJoints().empty());
}

TEST_F(Joint, HangsOnAStaticBodyThatIsDisabled)
{
    auto *hook = addBox(170, 150), *weight = addBox(170, 100);
    hook->setDynamic(false);
    world().addJoint(PhysicsJointDistance::construct(hook, weight, {}, {}));
    hook->setEnable(false);
    pass(60);
    EXPECT_TRUE(near({170, 100}, weight->getPosition(), 1));
}

TEST_F(Joint, ALoadHangsStillOnARopeOfSmallLinks)
{
    PhysicsBody *last = addBox(170, 190, 4), *load = nullptr;
    last->setDynamic(false);
    for (float top = 190; !load; top -= 10) {
        const bool isLoad = top == 100;
        const Size size = isLoad ? Size(35, 35) : Size(4, 10);
        auto* next = PhysicsBody::createBox(size);
        add(next, {170, top - size.height / 2});
        auto* pin = PhysicsJointPin::construct(last, next, {170, top});
        pin->setCollisionEnable(false);
        world().addJoint(pin);
        last = next;
        if (isLoad) load = next;
    }
    for (int second = 0; second < 10; ++second) {
        pass(60);
        EXPECT_TRUE(near({170, 82.5f}, load->getPosition(), 0.5f));
    }
}

/// A rope must not tear because the level has many crates elsewhere.
TEST_F(Joint, ALoadHangsStillInALevelWithManyCrates)
{
    world().setGravity({0, -900});
    add(PhysicsBody::createEdgeSegment({0, 0}, {9000, 0}), {});
    for (int i = 0; i < 200; ++i) addBox(1000 + 32.0f * i, 16, 30);
    PhysicsBody* last = PhysicsBody::createCircle(5);
    last->setDynamic(false);
    add(last, {0, 500});
    for (int i = 0; i < 16; ++i) {
        const float top = 500 - 16.0f * i;
        const bool isLoad = i == 15;
        auto* next = isLoad ? PhysicsBody::createBox({40, 40}) : PhysicsBody::createCircle(5);
        add(next, {0, top - (isLoad ? 20 : 8)});
        auto* pin = PhysicsJointPin::construct(last, next, {0, top});
        pin->setCollisionEnable(false);
        world().addJoint(pin);
        last = next;
    }
    for (int second = 0; second < 6; ++second) {
        pass(60);
        EXPECT_TRUE(near({0, 240}, last->getPosition(), 2));
    }
}

/// A rope bridge has no slack, so its own weight stretches its joints.
TEST_F(Joint, AnEmptyBridgeComesToRest)
{
    world().setGravity({0, -900});
    PhysicsBody *last = addBox(0, 300), *middle = nullptr;
    last->setDynamic(false);
    for (float left = 10; left <= 410; left += 20) {
        auto* next = addBox(left + 10, 300, 18);
        if (left == 410) next->setDynamic(false);
        if (left == 210) middle = next;
        auto* pin = PhysicsJointPin::construct(last, next, {left, 300});
        pin->setCollisionEnable(false);
        world().addJoint(pin);
        last = next;
    }
    pass(600);
    const float height = middle->getPosition().y;
    EXPECT_GT(height, 260);
    for (int frame = 0; frame < 60; ++frame) {
        pass(1);
        EXPECT_NEAR(height, middle->getPosition().y, 1);
    }
}

/// The usual flipper or crane: a motor turns a blade from one limit to the other.
TEST_F(Joint, AMotorTurnsBackFromALimitAtOnceHoweverLongItHasWaited)
{
    for (const bool isLimitFirst : {false, true}) {
        stage.run(Scene::createWithPhysics());
        auto *post = addBox(0, 100), *blade = PhysicsBody::createBox({80, 20});
        post->setDynamic(false);
        add(blade, {40, 100});
        auto* pin = PhysicsJointPin::construct(post, blade, {0, 100});
        pin->setCollisionEnable(false);
        PhysicsJoint* limit = PhysicsJointRotaryLimit::construct(post, blade, -0.5f, 0.5f);
        auto* motor = PhysicsJointMotor::construct(post, blade, 10);
        world().addJoint(pin);
        world().addJoint(isLimitFirst ? limit : motor);
        world().addJoint(isLimitFirst ? motor : limit);
        pass(600);
        for (const float rate : {-10, 10}) {
            EXPECT_NEAR(std::copysign(28.65f, -rate), blade->getRotation(), 0.1f) << isLimitFirst;
            EXPECT_GT(std::abs(blade->getRotation()), 28.648f);   // or scripts that compare it would never turn it back
            motor->setRate(rate);
            pass(7);   // 1 radian takes 6 frames
        }
        EXPECT_NEAR(28.65f, blade->getRotation(), 0.1f) << isLimitFirst;
    }
}

TEST_F(Joint, AMotorKeepsAFlipperAtItsHingeWhenItBeginsBeyondALimit)
{
    auto *post = addBox(0, 100), *blade = PhysicsBody::createBox({120, 30});
    post->setDynamic(false);
    add(blade, {50, 100});
    auto* pin = PhysicsJointPin::construct(post, blade, {0, 100});
    pin->setCollisionEnable(false);
    world().addJoint(pin);
    world().addJoint(PhysicsJointRotaryLimit::construct(post, blade, 0.5f, 1));
    world().addJoint(PhysicsJointMotor::construct(post, blade, 12));
    pass(60);
    EXPECT_TRUE(near({0, 100}, blade->local2World({-50, 0}), 5));
}

/// The player catches the ball with a flipper that he holds up.
TEST_F(Joint, ABallStaysOnARaisedFlipper)
{
    const PhysicsMaterial wood{1, 0, 0.5f};
    for (const bool hasMotor : {true, false}) {
        stage.run(Scene::createWithPhysics());
        world().setGravity({0, -1000});
        auto *post = addBox(0, 100), *blade = PhysicsBody::createBox({120, 20}, wood);
        post->setDynamic(false);
        add(blade, {50, 100});
        auto* ball = PhysicsBody::createCircle(10, wood);
        add(ball, {80, 300});
        auto* pin = PhysicsJointPin::construct(post, blade, {0, 100});
        pin->setCollisionEnable(false);
        world().addJoint(pin);
        world().addJoint(PhysicsJointRotaryLimit::construct(post, blade, -0.5f, 0));
        if (hasMotor) world().addJoint(PhysicsJointMotor::construct(post, blade, -12));
        for (int frame = 0; frame < 120; ++frame) {
            if (!hasMotor) blade->setAngularVelocity(12);
            pass(1);
            EXPECT_LT(ball->getVelocity().y, 10) << hasMotor;
        }
        EXPECT_TRUE(near({80, 120}, ball->getPosition(), 5)) << hasMotor;
    }
}

TEST_F(Joint, AMotorAtRestHoldsACraneWithAHeavyLoad)
{
    auto *post = addBox(0, 300), *arm = PhysicsBody::createBox({200, 10}), *load = PhysicsBody::createBox({30, 30});
    post->setDynamic(false);
    add(arm, {100, 300});
    add(load, {195, 220});
    load->setMass(20 * arm->getMass());
    auto* hinge = PhysicsJointPin::construct(post, arm, {0, 300});
    hinge->setCollisionEnable(false);
    world().addJoint(hinge);
    world().addJoint(PhysicsJointMotor::construct(post, arm, 0));
    world().addJoint(PhysicsJointPin::construct(arm, load, {195, 300}));
    pass(600);
    EXPECT_NEAR(0, arm->getRotation(), 0.01f);
}

TEST_F(Joint, AMotorDoesNotShootAwayWhatItPressesAgainstAWall)
{
    world().setGravity({0, -1000});
    auto *floor = PhysicsBody::createBox({2000, 20}), *wall = PhysicsBody::createBox({20, 100});
    auto *arm = PhysicsBody::createBox({12, 140}), *crate = PhysicsBody::createBox({50, 50});
    for (PhysicsBody* body : {floor, wall}) body->setDynamic(false);
    add(floor, {300, 40});
    add(wall, {430, 100});
    add(arm, {300, 130});
    add(crate, {360, 75});
    world().addJoint(PhysicsJointPin::construct(floor, arm, {300, 200}));
    world().addJoint(PhysicsJointMotor::construct(floor, arm, -1));
    float top = 0;
    for (int i = 0; i < 900; ++i) {
        pass(1);
        top = std::max(top, crate->getPosition().y);
    }
    EXPECT_LT(top, 600);   // otherwise tens of thousands
}

TEST_F(Joint, ASpringThatRunsWildDoesNotEndTheGame)
{
    auto *hook = addBox(170, 150), *weight = addBox(170, 100);
    hook->setDynamic(false);
    world().addJoint(PhysicsJointSpring::construct(hook, weight, {}, {1, 1}, 1e8f, 0));
    pass(600);
    EXPECT_TRUE(std::isfinite(weight->getNode()->getPositionY()));
}

TEST_F(Joint, DiesWithEitherBody)
{
    world().addJoint(PhysicsJointPin::construct(a, b, {75, 100}));
    a->getNode()->removeFromParent();
    EXPECT_TRUE(b->getJoints().empty());
    {
        RefPtr free = PhysicsBody::create();
        PhysicsJointPin::construct(b, free, {75, 100});
        EXPECT_EQ(1, b->getJoints().size());
        free = nullptr;
        cc::PoolManager::getInstance()->getCurrentPool()->clear();
    }
    EXPECT_TRUE(b->getJoints().empty());
}

TEST_F(Joint, TiesWhatCannotMoveWithoutHarm)
{
    b->setDynamic(false);
    world().addJoint(PhysicsJointPin::construct(a, b, {75, 100}));
    world().addJoint(PhysicsJointMotor::construct(a, b, 1));
    pass(3);
    b->setDynamic(true);
    b->setRotationEnable(false);
    pass(100);
    EXPECT_TRUE(near({100, 100}, b->getPosition(), 0.1f));   // the joint holds it, so it doesn't even swing
    EXPECT_EQ(0, b->getRotation());
    b->setMass(PHYSICS_INFINITY);
    pass(3);

    EXPECT_EQ(nullptr, PhysicsJointPin::construct(a, nullptr, {}));
    EXPECT_EQ(nullptr, PhysicsJointPin::construct(a, a, {}));
    EXPECT_EQ(nullptr, PhysicsJointFixed::construct(nullptr, b, {}));
    EXPECT_EQ(nullptr, PhysicsJointGroove::construct(a, b, {}, {}, {}));
    EXPECT_EQ(nullptr, PhysicsJointGear::construct(a, b, 0, 0));
    EXPECT_EQ(nullptr, PhysicsJointRatchet::construct(a, b, 0, 0));
}

// Gears compare the angles of two bodies, so cc.RotateBy must not drop whole turns of a body.
TEST_F(Joint, KeepsItsTurnsWhileAnActionRotatesABody)
{
    constexpr float turns = 360 * 100000;
    a->getNode()->setRotation(turns);
    auto* turn = RotateBy::create(1, 360);
    turn->startWithTarget(a->getNode());
    turn->update(1);
    EXPECT_EQ(turns + 360, a->getNode()->getRotation());
}

}
