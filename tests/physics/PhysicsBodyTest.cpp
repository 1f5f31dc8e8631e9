#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/physics/World.h"

#include <cmath>

namespace test {

class Body : public World {};

TEST_F(Body, FallsOntoTheGroundAndStaysThere)
{
    addGround();
    Node* box = addBox(100, 50)->getNode();
    for (PhysicsBody* body : world().getAllBodies()) body->setContactTestBitmask(-1);
    int hits = 0;
    countContacts(hits);
    pass(10);
    EXPECT_LT(box->getPositionY(), 50);
    pass(300);
    EXPECT_NEAR(box->getPositionY(), 11, 0.5f);   // half of the box, and the border of 1 around the ground
    EXPECT_NEAR(box->getPositionX(), 100, 0.5f);
    EXPECT_EQ(2, hits) << "bounces once";
}

/// In pool, pinball and peg games, a ball must leave another one or a peg at the angle of the textbook.
TEST_F(Body, LeavesOthersAtTheRightAngle)
{
    world().setGravity({});
    const PhysicsMaterial rubber{1, 1, 0};
    for (const bool isPeg : {true, false})
        for (int i = 0; i < 50; ++i) {
            auto *target = PhysicsBody::createCircle(10, rubber), *ball = PhysicsBody::createCircle(10, rubber);
            target->setDynamic(!isPeg);
            add(target, {});
            add(ball, {-150 - 0.83f * float(i), -10});   // hits half of the target
            ball->setVelocity({300 + 20 * float(i), 0});
            pass(60);
            const Vec2 end = isPeg ? ball->getVelocity() : target->getVelocity();
            const float angle = std::atan2(end.y, end.x) * 57.29578f;
            EXPECT_NEAR(isPeg ? -120 : 30, angle, isPeg ? 3 : 10) << i;
            for (PhysicsBody* body : {target, ball}) body->getNode()->removeFromParent();
        }
}

TEST_F(Body, StandsUprightAfterAFall)
{
    world().setGravity({0, -900});
    addGround();
    for (float height = 150; height < 300; height += 10) {
        auto* pillar = PhysicsBody::createBox({10, 60}, {1, 0, 0.5f});
        add(pillar, {0, height});
        pass(120);
        EXPECT_NEAR(31, pillar->getPosition().y, 1) << height;
        pillar->getNode()->removeFromParent();
    }
}

/// In a game where blocks are stacked, one sound would become eight otherwise.
TEST_F(Body, LandsOnATowerWithoutMakingItHop)
{
    world().setGravity({0, -900});
    addGround();
    for (const float y : {21, 61, 101, 141, 181, 221, 261, 301, 400}) {
        auto* block = PhysicsBody::createBox({60, 40}, {1, 0, 0.5f});
        block->setContactTestBitmask(-1);
        add(block, {0, y});
    }
    pass(10);   // the last block still falls
    int hits = 0;
    countContacts(hits);
    pass(120);
    EXPECT_EQ(1, hits);
}

TEST_F(Body, LandsWithoutAJumpWhereFramesAreUneven)
{
    addGround();
    auto* box = PhysicsBody::createBox({20, 20}, {1, 0, 0.5f});   // with the restitution 0
    add(box, {100, 150});
    box->setVelocity({0, -400});
    for (int i = 0; i < 60; ++i) {
        pass(1, i % 2 ? 1 / 60.0f : 1 / 30.0f);
        EXPECT_LT(box->getVelocity().y, 1) << i;
    }
}

TEST_F(Body, MovesItsNodeWithinTurnedAndMovedParents)
{
    Node* outer = Node::create();
    outer->setPosition(40, 10);
    outer->setRotation(90);
    Node* inner = Node::create();
    inner->setRotation(-60);
    outer->addChild(inner);
    stage.scene()->addChild(outer);
    auto* body = PhysicsBody::createBox({10, 10});
    Node* node = add(body, {20, 0}, inner);
    Vec2 start = inner->convertToWorldSpace({20, 0});
    EXPECT_TRUE(near(start, body->getPosition()));
    EXPECT_NEAR(30, body->getRotation(), 0.001f);

    body->setGravityEnable(false);
    body->setVelocity({60, 0});
    pass(10);
    EXPECT_TRUE(near(start + Vec2(10, 0), body->getPosition(), 0.01f));
    EXPECT_TRUE(near(start + Vec2(10, 0), inner->convertToWorldSpace(node->getPosition()), 0.01f));
    EXPECT_NEAR(0, node->getRotation(), 0.01f);
}

TEST_F(Body, FollowsItsNodeWhenTheGameMovesThat)
{
    auto* body = addBox(10, 20);
    body->getNode()->setPosition(50, 60);
    body->getNode()->setRotation(45);
    EXPECT_EQ(Vec2(50, 60), body->getPosition());
    EXPECT_NEAR(45, body->getRotation(), 0.001f);
    EXPECT_EQ(body->getFirstShape(), world().getShape({50, 60 + 13}));   // one of its corners, found without a step
    EXPECT_EQ(nullptr, world().getShape({10, 20}));
}

TEST_F(Body, OffsetsMoveTheBodyButNotTheNode)
{
    auto* body = addBox(10, 20);
    body->setPositionOffset({5, 0});
    body->setRotationOffset(0.4f);   // changes of less than half a degree are ignored
    EXPECT_EQ(0, body->getRotationOffset());
    body->setRotationOffset(90);
    EXPECT_EQ(Vec2(10, 20), body->getPosition());
    EXPECT_NEAR(0, body->getRotation(), 0.001f);
    EXPECT_TRUE(near({15, 20 - 1}, body->local2World({1, 0})));
    EXPECT_TRUE(near({1, 0}, body->world2Local({15, 20 - 1})));
    world().setGravity({});
    pass(1);
    EXPECT_TRUE(near({10, 20}, body->getNode()->getPosition()));
}

TEST_F(Body, AddsUpMassAndMoment)
{
    auto* body = PhysicsBody::create();
    EXPECT_EQ(1, body->getMass());
    EXPECT_EQ(200, body->getMoment());
    body->addMass(1.5f);   // replaces the default mass
    EXPECT_EQ(1.5f, body->getMass());
    body->addMass(-2);
    EXPECT_EQ(1, body->getMass());
    body->addMass(3);
    EXPECT_EQ(3, body->getMass());
    body->setMass(-1);
    body->setMass(NAN);
    EXPECT_EQ(3, body->getMass());
    body->addMass(PHYSICS_INFINITY);
    body->addMass(-PHYSICS_INFINITY);
    EXPECT_EQ(PHYSICS_INFINITY, body->getMass());

    auto* box = PhysicsBody::createBox({4, 2}, {2, 0, 0});
    EXPECT_EQ(16, box->getMass());
    EXPECT_NEAR(16 * (16 + 4) / 12.0f, box->getMoment(), 0.001f);
    box->addShape(PhysicsShapeBox::create({1, 1}, {5, 0, 0}), false);
    EXPECT_EQ(16, box->getMass());
    box->getFirstShape()->setDensity(1);
    EXPECT_EQ(8, box->getMass());
    box->removeShape(box->getFirstShape());
    EXPECT_EQ(1, box->getMass());
}

TEST_F(Body, ShapesGoFromOneBodyToAnother)
{
    auto *a = addBox(20, 100), *b = addBox(150, 100);
    RefPtr shape = a->getFirstShape();
    shape->setTag(7);
    b->addShape(shape);
    EXPECT_TRUE(a->getShapes().empty());
    EXPECT_EQ(shape, b->getShape(7));
    EXPECT_EQ(b, shape->getBody());
    EXPECT_EQ(nullptr, world().getShape({20, 100}));
    EXPECT_EQ(2, world().getShapes({150, 100}).size());
    b->removeShape(7);
    EXPECT_EQ(nullptr, shape->getBody());
    EXPECT_EQ(1, world().getShapes({150, 100}).size());
    EXPECT_EQ(nullptr, b->addShape(nullptr));
}

TEST_F(Body, ForcesLastAndImpulsesDont)
{
    world().setGravity({});
    auto *pushed = addBox(20, 100), *kicked = addBox(100, 100);
    pushed->setMass(2);
    pushed->setResting(true);
    pushed->applyForce({120, 0});   // wakes it
    kicked->setMass(2);
    kicked->applyImpulse({120, 0});
    pass(30);
    EXPECT_NEAR(30, pushed->getVelocity().x, 0.01f);
    EXPECT_NEAR(60, kicked->getVelocity().x, 0.01f);
    pushed->resetForces();
    pass(30);
    EXPECT_NEAR(30, pushed->getVelocity().x, 0.01f);
    pushed->setVelocityLimit(10);
    pass(1);
    EXPECT_NEAR(10, pushed->getVelocity().x, 0.01f);
    kicked->setMoment(10);
    kicked->setVelocity({});
    kicked->applyImpulse({0, 5}, {4, 0});
    EXPECT_NEAR(2, kicked->getAngularVelocity(), 0.001f);
    EXPECT_TRUE(near({0, 2.5f + 2 * 4}, kicked->getVelocityAtLocalPoint({4, 0})));
}

TEST_F(Body, TurnsByTheFormulaHoweverLargeItIs)
{
    world().setGravity({});
    auto *anchor = addBox(20, 100), *body = addBox(100, 100);
    anchor->setDynamic(false);
    for (const float moment : {1e3f, 1e12f, 1e19f}) {
        SCOPED_TRACE(moment);
        body->setMoment(moment);
        body->setAngularVelocity(0);
        body->applyTorque(2 * moment);
        pass(30);
        EXPECT_NEAR(1, body->getAngularVelocity(), 0.001f);   // torque * time / moment
        body->resetForces();
        auto* spring = PhysicsJointRotarySpring::construct(anchor, body, 100 * moment, 0);
        world().addJoint(spring);
        spring->setRestAngle(spring->getRestAngle() + 0.1f);
        body->setAngularVelocity(0);
        pass(1);
        EXPECT_NEAR(-100 * 0.1f / 60, body->getAngularVelocity(), 0.001f);   // stiffness * angle * time / moment
        world().removeJoint(spring);
    }
}

TEST_F(Body, DampingStopsItButNeverTurnsItRound)
{
    world().setGravity({});
    auto* body = addBox(20, 100);
    body->setVelocity({10, 0});
    body->setAngularVelocity(1);
    body->setLinearDamping(5);
    body->setAngularDamping(2.5f);
    pass(1, 0.1f);
    EXPECT_NEAR(5, body->getVelocity().x, 0.001f);
    EXPECT_NEAR(0.75f, body->getAngularVelocity(), 0.001f);
    body->setLinearDamping(12);
    pass(1, 0.1f);
    EXPECT_EQ(0, body->getVelocity().x);
}

TEST_F(Body, WithoutGravityItFloatsWhateverChanges)
{
    auto* body = addBox(100, 100);
    body->setGravityEnable(false);
    body->setMass(5);
    world().setGravity({0, -500});
    body->setDynamic(false);
    body->setGravityEnable(true);   // has no effect on a static body
    body->setDynamic(true);
    body->resetForces();
    pass(30);
    EXPECT_EQ(Vec2(100, 100), body->getNode()->getPosition());
    body->setGravityEnable(true);
    pass(30);
    EXPECT_LT(body->getNode()->getPositionY(), 100);
}

TEST_F(Body, StaticOnesStandAndOthersLandOnThem)
{
    auto *shelf = addBox(100, 50, 40), *box = addBox(100, 90);
    shelf->setDynamic(false);
    shelf->setVelocity({100, 0});
    shelf->applyForce({1000, 0});
    pass(200);
    EXPECT_EQ(Vec2(100, 50), shelf->getPosition());
    EXPECT_NEAR(80, box->getPosition().y, 0.5f);
    shelf->getNode()->setPosition(100, 20);   // moves like a lift
    pass(200);
    EXPECT_NEAR(50, box->getPosition().y, 0.5f);
    shelf->setDynamic(true);
    pass(60);
    EXPECT_LT(shelf->getPosition().y, 10);
}

TEST_F(Body, StandsOnAPlatformThatAppearsUnderIt)
{
    auto *platform = addBox(100, -300, 40), *hero = addBox(100, 100);
    platform->setDynamic(false);
    pass(1);
    platform->getNode()->setPosition(100, 70);
    for (int i = 0; i < 60; ++i) {
        pass(1);
        EXPECT_NEAR(100, hero->getPosition().y, 1) << i;
    }
}

TEST_F(Body, IsNotThrownByAFloorThatTheGamePlaces)
{
    auto *old = addBox(100, 90, 100), *box = addBox(100, 150);
    old->setDynamic(false);
    pass(10);
    old->getNode()->removeFromParent();
    auto* floor = PhysicsBody::createBox({300, 20});
    floor->setDynamic(false);
    add(floor, {0, 0})->setPosition(100, 130);
    for (int i = 0; i < 60; ++i) {
        pass(1);
        EXPECT_NEAR(150, box->getPosition().y, 1) << i;
    }
}

TEST_F(Body, IsNotThrownByAPlatformFromAPool)
{
    auto *platform = addBox(100, 500, 40), *box = addBox(100, 100);
    platform->setDynamic(false);
    pass(10);
    const RefPtr node(platform->getNode());
    node->setPosition(100, 510);
    node->removeFromParentAndCleanup(false);
    pass(10);
    box->setVelocity({0, 0});
    node->setPosition(100, box->getNode()->getPositionY() - 29.5f);
    stage.scene()->addChild(node.get());
    for (int i = 0; i < 60; ++i) {
        pass(1);
        EXPECT_NEAR(node->getPositionY() + 30, box->getPosition().y, 1) << i;
    }
}

TEST_F(Body, RidesOnALiftThatIsAddedAgainInEachFrame)
{
    auto *lift = addBox(100, 50, 40), *box = addBox(100, 80);
    lift->setDynamic(false);
    pass(10);
    const RefPtr node(lift->getNode());
    for (int i = 0; i < 60; ++i) {
        const bool isMovedFirst = i < 30;
        if (isMovedFirst) node->setPosition(100, node->getPositionY() + 2);
        node->removeFromParentAndCleanup(false);
        stage.scene()->addChild(node.get());
        if (!isMovedFirst) node->setPosition(100, node->getPositionY() + 2);
        pass(1);
    }
    EXPECT_NEAR(node->getPositionY() + 30, box->getPosition().y, 1);
}

TEST_F(Body, StaticOnesReportEachOtherOnceBothAskForIt)
{
    auto *door = addBox(100, 50), *wall = addBox(110, 50);
    int contacts = 0;
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [&](auto&&...) { return ++contacts > 0; };
    stage.scene()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, stage.scene());
    for (auto* body : {door, wall}) body->setDynamic(false);
    pass(2);
    EXPECT_EQ(0, contacts);
    int expected = 0;
    for (const auto& [category, tests, otherCategory, otherTests, areReported] :
        std::initializer_list<std::tuple<int, int, int, int, bool>>{{-1, -1, -1, -1, true}, {1, 2, 2, 1, true},
            {2, 1, 2, 1, false}, {2, 1, 1, 2, true}, {1 << 31, 4, 4, 1 << 31, true}, {1, 2, 1, 2, false}}) {
        door->setCategoryBitmask(category);
        door->setContactTestBitmask(tests);
        wall->setCategoryBitmask(otherCategory);
        wall->setContactTestBitmask(otherTests);
        pass(2);
        EXPECT_EQ(expected += areReported, contacts) << category << " " << otherCategory;
        door->getNode()->setPosition(500, 50);
        pass(5);   // ends the contact
        door->getNode()->setPosition(100, 50);
    }
}

TEST_F(Body, DisabledOnesAreNotThere)
{
    addGround();
    auto* box = addBox(100, 50);
    box->setEnable(false);
    pass(10);
    EXPECT_EQ(Vec2(100, 50), box->getPosition());
    EXPECT_EQ(nullptr, world().getShape({100, 50}));
    box->setEnable(true);
    EXPECT_EQ(box->getFirstShape(), world().getShape({100, 50}));
}

TEST_F(Body, RestsUntilSomethingHitsIt)
{
    auto *sleeper = addBox(100, 50), *waker = addBox(100, 120);
    sleeper->setResting(true);
    waker->setResting(true);
    waker->setResting(false);
    sleeper->setCategoryBitmask(1);
    sleeper->setContactTestBitmask(1);
    pass(20);
    EXPECT_TRUE(sleeper->isResting());
    EXPECT_EQ(Vec2(100, 50), sleeper->getPosition());
    pass(100);
    EXPECT_FALSE(sleeper->isResting());
    EXPECT_LT(sleeper->getPosition().y, 50);
}

TEST_F(Body, DoesNotRestOnWhatIsGone)
{
    const std::function<void()> changes[] = {
        [&] { world().getBody(7)->getNode()->removeFromParent(); },
        [&] { world().getBody(7)->setEnable(false); },
        [&] {
            world().setGravity({0, -200});
        },
    };
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        stage.run(Scene::createWithPhysics());
        addGround(80)->setTag(7);
        auto* box = addBox(100, 91);
        pass(60);
        box->setResting(true);
        pass(60);
        EXPECT_TRUE(box->isResting());
        change();
        EXPECT_FALSE(box->isResting());
    }
}

TEST_F(Body, BelongsToOneNode)
{
    const RefPtr body = addBox(50, 100);
    Node *first = body->getNode(), *second = add(PhysicsBody::createBox({10, 10}), {150, 100});
    second->setPhysicsBody(body);
    EXPECT_EQ(nullptr, first->getPhysicsBody());
    first->removeFromParent();
    EXPECT_EQ(&world(), body->getWorld());
    EXPECT_EQ(Vec2(150, 100), body->getPosition());
    EXPECT_EQ(1, world().getAllBodies().size());
}

TEST_F(Body, NumbersThatAreNoneHurtNobody)
{
    auto *body = addBox(100, 50), *other = addBox(100, 70);
    PhysicsJointPin* pin = PhysicsJointPin::construct(body, other, {NAN, 0});
    world().addJoint(pin);
    auto* spring = PhysicsJointRotarySpring::construct(body, other, NAN, NAN);
    world().addJoint(spring);
    for (float bad : {NAN, PHYSICS_INFINITY, -PHYSICS_INFINITY, 1e23f}) {
        Vec2 v(bad, bad);
        body->setPosition(v);
        body->setRotation(bad);
        body->setVelocity(v);
        body->setAngularVelocity(bad);
        body->setVelocityLimit(bad);
        body->setAngularVelocityLimit(bad);
        body->applyForce(v, v);
        body->applyImpulse(v, v);
        body->applyTorque(bad);
        body->setLinearDamping(bad);
        body->setPositionOffset(v);
        body->setRotationOffset(bad);
        body->getFirstShape()->setMaterial({bad, bad, bad});
        body->addShape(PhysicsShapeBox::create({bad, 1}, {1, 1, 1}, v));
        body->setMoment(bad);
        pin->setMaxForce(bad);
        spring->setStiffness(bad);
        spring->setDamping(bad);
        world().setGravity(v);
        world().setSpeed(bad);
        world().getShapes(v);
        pass(3);
    }
    EXPECT_TRUE(std::isfinite(body->getVelocity().x));
}

TEST_F(Body, OutlivesItsWorld)
{
    RefPtr body = addBox(100, 50);
    RefPtr node = body->getNode();
    stage.run(Scene::create());
    pass(1);
    EXPECT_EQ(nullptr, body->getWorld());
    stage.run(Scene::createWithPhysics());
    stage.scene()->addChild(node);
    EXPECT_EQ(&world(), body->getWorld());
    pass(10);
    EXPECT_LT(node->getPositionY(), 50);
}

}
