#include "engine/physics/Chipmunk.h"
#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/image/Pictures.h"
#include "tests/physics/World.h"

#include <array>
#include <cmath>

namespace test {

/// A world with a floor of tiles at y = 0, and a wall of tiles at x = 480.
class Walls : public World {
protected:
    Walls()
    {
        world().setGravity({0, -900});
        for (int i = 0; i < 15; ++i) {
            addTile(16 + 32 * i, -16);
            addTile(496, 16 + 32 * i);
        }
    }
    void addTile(float x, float y)
    {
        auto* tile = PhysicsBody::createBox({32, 32}, {1, 1, 0.5f});
        tile->setDynamic(false);
        add(tile, {x, y});
    }
    PhysicsBody* addCharacter(const Vec2& position)
    {
        auto* character = PhysicsBody::createBox({20, 40}, {1, 0, 0.1f});
        character->setRotationEnable(false);
        add(character, position);
        return character;
    }
    /// Lets a character run to the right as games do: by setting its velocity in every frame.
    void run(PhysicsBody* character, int frames)
    {
        for (; frames > 0; --frames) {
            character->setVelocity({230, character->getVelocity().y});
            pass(1);
        }
    }
};

/// The positions must be exactly equal, or a hero far away would let heaps fall differently.
TEST_F(Walls, LeaveBodiesWithoutNewVelocitiesAlone)
{
    const auto play = [this](bool isOneMoved) {
        stage.run(Scene::createWithPhysics());
        world().setGravity({0, -900});
        addGround();
        std::vector<PhysicsBody*> heap;
        for (int i = 0; i < 12; ++i) heap.push_back(addBox(20 * (i % 4) + 7 * (i / 4), 11 + 21.0f * (i / 4)));
        auto* other = addBox(-150, 500);
        other->setGravityEnable(false);   // the landing of a body changes the number of solver iterations for all
        for (int frame = 0; frame < 200; ++frame) {
            if (isOneMoved) other->setVelocity({1, 0});
            pass(1);
        }
        std::vector<Vec2> positions;
        for (PhysicsBody* box : heap) positions.push_back(box->getPosition());
        return positions;
    };
    EXPECT_EQ(play(false), play(true));
}

TEST_F(Walls, StopACharacterThatRunsIntoThem)
{
    auto* character = addCharacter({100.5f, 170});
    run(character, 80);   // it lands where two tiles meet, and runs on after hardly any friction
    EXPECT_NEAR(100.5f + 230 * 80 / 60.0f, character->getPosition().x, 0.5f);
    run(character, 300);
    EXPECT_TRUE(near({470, 20}, character->getPosition(), 0.3f));
}

TEST_F(Walls, LetACharacterOntoALowStep)
{
    addTile(200, -15);
    addTile(300, -8);
    addBox(400, 5, 10)->setMass(1e9f);
    auto* character = addCharacter({100, 20});
    run(character, 300);
    EXPECT_TRUE(near({470, 20}, character->getPosition(), 0.3f));
}

TEST_F(Walls, LetACharacterUpStairs)
{
    addTile(240, 10);
    for (int i = 1; i < 8; ++i) addTile(240 + 32 * i, 16 * i);
    auto *door = PhysicsBody::createBox({32, 200}), *coin = PhysicsBody::createCircle(10);
    for (auto* body : {door, coin}) {
        body->setDynamic(false);
        body->setCollisionBitmask(0);
    }
    add(door, {304, 100});
    add(coin, {269, 48});
    auto* character = addCharacter({100, 20});
    for (int i = 0; i < 200; ++i) {
        const Vec2 last = character->getPosition();
        run(character, 1);
        EXPECT_LT(character->getPosition().y, std::min(last.y + 8, 148.2f)) << i << ": it flies";
    }
    EXPECT_TRUE(near({470, 148}, character->getPosition(), 0.3f));
    character->getNode()->setPosition(210, 20);
    run(character, 3);
    character->setVelocity({230, 400});
    for (float last = character->getPosition().y; last < 50; last = character->getPosition().y) {
        run(character, 1);
        EXPECT_NEAR(400 / 60.0f, character->getPosition().y - last, 1.5f) << "its jump at a step";
    }
}

TEST_F(Walls, LetASlowCharacterUpAStep)
{
    for (const float speed : {5, 20, 40}) {
        auto *step = PhysicsBody::createBox({100, 10}), *character = addCharacter({188, 20});
        step->setDynamic(false);
        add(step, {250, 5});
        for (int i = 0; i < 120; ++i) {
            character->setVelocity({speed, character->getVelocity().y});
            pass(1);
        }
        EXPECT_NEAR(30, character->getPosition().y, 0.3f) << speed;
        for (const PhysicsBody* body : {step, character}) body->getNode()->removeFromParent();
    }
}

TEST_F(Walls, LetACharacterRunOverAGapAndUnevenCrates)
{
    addTile(100, 184);
    addTile(174, 184);
    auto* character = addCharacter({100, 220});
    run(character, 22);
    EXPECT_TRUE(near({184, 220}, character->getPosition(), 4));
    for (int i = 0; i < 5; ++i) {
        auto* crate = addBox(320 + 32 * i, 16 + i % 2, 32 + 2 * (i % 2));
        crate->setMass(1e9f);
        crate->setMoment(1e12f);   // or a heavy crate would spin when the character touches it
    }
    character->getNode()->setPosition(320, 52);
    run(character, 30);
    EXPECT_TRUE(near({432, 53}, character->getPosition(), 6));
}

TEST_F(Walls, LetASlowCharacterWalkOverLooseCratesOfUnevenHeightAt30FramesASecond)
{
    for (int i = 0; i < 8; ++i) {
        const float height = 40 + 2 * float(i % 2);
        add(PhysicsBody::createBox({40, height}, {1, 0, 0.5f}), {60 + 41 * float(i), height / 2});
    }
    auto* character = PhysicsBody::createBox({30, 40}, {1, 0, 0.5f});
    character->setRotationEnable(false);
    add(character, {60, 60});
    for (int frame = 0; frame < 150; ++frame) {
        character->setVelocity({40, character->getVelocity().y});
        pass(1, 1 / 30.0f);
    }
    EXPECT_GT(character->getPosition().x, 200);
}

TEST_F(Walls, HitARoundCharacterOnlyOnceWhenItClimbs)
{
    auto *character = PhysicsBody::createCircle(20, {1, 0, 0.5f}), *spike = PhysicsBody::createBox({24, 24});
    character->setRotationEnable(false);
    spike->setDynamic(false);
    add(character, {100, 20});
    add(spike, {200, 12});
    for (auto* body : {character, spike}) body->setContactTestBitmask(-1);
    auto* listener = EventListenerPhysicsContact::create();
    int hits = 0;
    listener->onContactBegin = [&](PhysicsContact&) { return ++hits; };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    run(character, 60);
    EXPECT_GT(character->getPosition().x, 240);
    EXPECT_EQ(1, hits);
}

TEST_F(Walls, StopACharacterButNotItsSensors)
{
    for (int i = 0; i < 3; ++i) addTile(400, 16 + 32 * i);
    addTile(240, 0);
    for (PhysicsBody* tile : world().getAllBodies()) {
        tile->setGroup(-5);
        tile->setContactTestBitmask(-1);
    }
    const PhysicsShape* sensor = nullptr;
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [&](PhysicsContact& c) { return c.getShapeA() != sensor && c.getShapeB() != sensor; };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    void (*const ways[])(PhysicsShape&) = {[](PhysicsShape& shape) { shape.setCollisionBitmask(0); },
        [](PhysicsShape& shape) { shape.setGroup(-5); }, [](PhysicsShape& shape) { shape.setContactTestBitmask(-1); }};
    for (const auto& way : ways)
        for (const bool isLarge : {false, true}) {
            auto* character = addCharacter({100, 20});
            PhysicsShape* shape = PhysicsShapeBox::create({12, 6}, {}, {0, -22});
            if (isLarge) shape = PhysicsShapeCircle::create(100);
            way(*shape);
            sensor = character->addShape(shape);
            run(character, 24);
            EXPECT_TRUE(near({192, 20}, character->getPosition(), 1)) << &way - ways << isLarge;
            run(character, 90);
            EXPECT_TRUE(near({374, 20}, character->getPosition(), 0.3f)) << &way - ways << isLarge;
            character->getNode()->removeFromParent();
        }
}

TEST_F(Walls, StopACharacterWithASolidSwordAtAnEdge)
{
    auto* wall = PhysicsBody::createEdgeSegment({300, 0}, {300, 400});
    add(wall, {});
    for (const float x : {100, 101, 102, 103, 104, 105, 106}) {
        PhysicsBody* character = addCharacter({x, 20});
        character->addShape(PhysicsShapeBox::create({20, 6}, {1, 0, 0.1f}, {20, 0}));
        for (PhysicsBody* body : {wall, character}) body->setContactTestBitmask(-1);
        for (int frame = 0; frame < 60; ++frame) {
            character->setVelocity({400, character->getVelocity().y});
            pass(1);
        }
        EXPECT_LT(character->getPosition().x, 275);
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, StopACharacterAsIfItHadNoHatOrSword)
{
    addTile(272, 4);   // two steps of 20, and a wall of 32 behind them
    addTile(304, 24);
    addTile(336, 56);
    for (const Rect& sensor : {Rect(0, 30, 20, 20), Rect(35, 12, 50, 10), Rect(-35, 12, 50, 10)}) {
        auto* character = addCharacter({100, 20});
        character->addShape(PhysicsShapeBox::create(sensor.size, {}, sensor.origin))->setCollisionBitmask(0);
        run(character, 150);
        EXPECT_TRUE(near({310, 60}, character->getPosition(), 1)) << sensor.origin.x;
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, LetABallThatCannotRotateBounceOffAPeg)
{
    auto* peg = PhysicsBody::createCircle(10);
    peg->setDynamic(false);
    add(peg, {240, 300});
    for (int i = 0; i < 10; ++i) {
        auto* ball = PhysicsBody::createCircle(8);
        ball->setRotationEnable(false);
        add(ball, {246, 600 + 1.3f * i});
        pass(70);
        EXPECT_GT(ball->getPosition().x, 270) << i;
        ball->getNode()->removeFromParent();
    }
}

TEST_F(Walls, LetACharacterUpAStepWithACrateOnItsHead)
{
    addTile(240, -6);
    auto* character = addCharacter({214, 20});
    addBox(214, 48, 16)->setRotationEnable(false);
    pass(30);
    run(character, 60);
    EXPECT_GT(character->getPosition().x, 300);
}

/// A car can turn over, so it isn't a character.
TEST_F(Walls, LetACarOverLowSteps)
{
    for (int i = 0; i < 5; ++i) addTile(112 + 64 * i, -14);
    auto* car = PhysicsBody::createBox({40, 20}, {1, 0, 0.5f});
    add(car, {40, 10});
    run(car, 90);
    EXPECT_GT(car->getPosition().x, 300);
}

/// The frames are slow, because a landing slows down the character until the end of its frame.
TEST_F(Walls, LetACharacterRunOverBumps)
{
    for (const float x : {60, 160, 260, 360}) {
        auto* bump = PhysicsBody::createCircle(10);
        bump->setDynamic(false);
        add(bump, {x, -4});
    }
    auto* character = PhysicsBody::createBox({24, 36});
    character->setRotationEnable(false);
    add(character, {20, 18});
    for (int i = 0; i < 60; ++i) {
        character->setVelocity({200, character->getVelocity().y});
        pass(1, 1 / 30.0f);
    }
    EXPECT_NEAR(20 + 200 * 2, character->getPosition().x, 12);
}

/// Some scripts limit the velocity of a hero in each frame. While he is slower than the limit, they set the velocity
/// that he already has. That must not cancel the friction of his landing.
TEST_F(Walls, SlowDownACharacterThatLandsAlsoIfAScriptLimitsItsVelocity)
{
    for (const float restitution : {0.0f, 0.5f})
        for (const bool isLimited : {false, true}) {
            auto* character = PhysicsBody::createBox({20, 20}, {1, restitution, 0.5f});
            character->setRotationEnable(false);
            add(character, {20, 40});
            character->setVelocity({200, 0});
            for (int frame = 0; frame < 120; ++frame) {
                pass(1);
                if (isLimited) character->setVelocity(character->getVelocity());
            }
            EXPECT_NEAR(120, character->getPosition().x, 3) << restitution << isLimited;
            character->getNode()->removeFromParent();
        }
}

TEST_F(Walls, LetACrateSlideOverUnevenTiles)
{
    for (const float edge : {0.2f, 0.5f, 1.0f}) {
        for (int i = 0; i < 6; ++i) addTile(112 + 64 * i, edge - 16);
        for (const float size : {16, 30, 50}) {
            auto* crate = addBox(40, size / 2, size);
            crate->setVelocity({300, 0});
            pass(120);
            EXPECT_NEAR(240, crate->getPosition().x, 10) << edge << " " << size;
            crate->getNode()->removeFromParent();
        }
    }
}

TEST_F(Walls, LetARoundCharacterSlideOverLowStepsAfterAPush)
{
    for (int i = 0; i < 4; ++i) addTile(144 + 64 * i, -10);
    auto* character = PhysicsBody::createCircle(20, {1, 0, 0});
    character->setRotationEnable(false);
    add(character, {60, 20});
    character->setVelocity({250, 0});
    for (int frame = 0; frame < 70; ++frame) {
        pass(1);
        EXPECT_LT(character->getPosition().y, 26) << "an edge throws it up";
    }
    EXPECT_GT(character->getPosition().x, 300);
}

TEST_F(Walls, StopACharacterWhereTheyAreNoSteps)
{
    auto* character = addCharacter({100, 20});
    for (const float height : {12, 51}) {   // a step of 28 is too high for it, and a gap of 35 too low
        addTile(200, height);
        character->getNode()->setPosition(100, 20);
        run(character, 60);
        EXPECT_TRUE(near({174, 20}, character->getPosition(), 0.3f)) << height;
        world().removeBody(world().getAllBodies().back());
    }
    addTile(400, 100);
    for (const float start : {201, 209}) {   // its feet arrive slightly below the edge
        character->getNode()->setPosition(277, start);
        character->setVelocity({});
        run(character, 40);
        EXPECT_LT(character->getPosition().y, 116) << start << ": it must fall past the edge";
    }
    character->setGravityEnable(false);
    for (const float start : {115, 130}) {
        character->setVelocity({});
        character->getNode()->setPosition(350, start);
        run(character, 30);
        EXPECT_TRUE(near({374, start}, character->getPosition(), 0.5f))
            << start << ": without gravity, it doesn't climb";
    }
}

TEST_F(Walls, StopACharacterBelowACeilingThatIsTooLowForTheNextStep)
{
    for (int i = 0; i < 4; ++i) addTile(184 - 32 * i, 56);
    addTile(216, -4);
    auto* character = addCharacter({120, 20});
    run(character, 60);
    EXPECT_TRUE(near({190, 20}, character->getPosition(), 0.3f));
}

TEST_F(Walls, LetACharacterOntoALowStepBelowALowCeiling)
{
    for (const auto& [height, y] : {std::pair(8, 4), std::pair(20, 62)}) {
        auto* tile = PhysicsBody::createBox({300, float(height)});
        tile->setDynamic(false);
        add(tile, {300, float(y)});
    }
    auto* character = addCharacter({100, 20});
    run(character, 60);
    EXPECT_GT(character->getPosition().x, 300);
}

/// A character with a jetpack flies along a ceiling that slopes down, until the floor is too near.
TEST_F(Walls, LetACharacterFlyAlongASlopingCeiling)
{
    add(PhysicsBody::createEdgeSegment({0, 200}, {480, 30}), {});
    auto* character = addCharacter({40, 100});
    for (int i = 0; i < 200; ++i) {
        character->setVelocity({160, std::min(200.0f, character->getVelocity().y + 40)});
        pass(1);
    }
    EXPECT_TRUE(near({442, 20}, character->getPosition(), 6));
}

/// Seen from above, a character turns into a corridor as high as itself. It slips past a corner that touches up to a
/// third of its side, and stops at others.
TEST_F(Walls, LetACharacterPastTheirCorners)
{
    world().setGravity({});
    addTile(200, 300 + 36);
    addTile(200, 300 - 36);
    for (const float offset : {-20, -12, -3, 0, 3, 12, 20}) {
        auto* character = addCharacter({100, 300 + offset});
        run(character, 60);
        const Vec2 end = std::abs(offset) < 13 ? Vec2(328, 300) : Vec2(174, 300 + offset);
        EXPECT_TRUE(near(end, character->getPosition(), 4)) << offset;
        character->getNode()->removeFromParent();
    }
    auto* character = addCharacter({170, 312});
    for (int i = 0; i < 30; ++i) {
        character->setVelocity({230, 60});
        pass(1);
    }
    EXPECT_TRUE(near({174, 342}, character->getPosition(), 2)) << "it moves away from the corner";
}

/// Seen from above, a character slips past a corner through pellets, but not into a wall at its side. A listener
/// decides about both only when the character touches them.
TEST_F(Walls, HoldACharacterAtACornerIfTheyReportContacts)
{
    world().setGravity({});
    addTile(200, 34 + 16);   // leaves a gap that is too narrow by 6
    addTile(200, 300 + 36);
    addTile(200, 300 - 36);
    auto* pellet = PhysicsBody::createCircle(4);
    pellet->setDynamic(false);
    add(pellet, {174, 318});
    for (PhysicsBody* body : world().getAllBodies()) body->setContactTestBitmask(-1);
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [&](PhysicsContact& contact) {
        return contact.getShapeA()->getBody() != pellet && contact.getShapeB()->getBody() != pellet;
    };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    for (const auto& [start, end] : {std::pair(Vec2(100, 20.5f), Vec2(174, 20)), {Vec2(100, 292), Vec2(328, 300)}}) {
        auto* character = addCharacter(start);
        character->setContactTestBitmask(-1);
        run(character, 60);
        EXPECT_TRUE(near(end, character->getPosition(), 4)) << start.y;
        character->getNode()->removeFromParent();
    }
}

/// A character that climbs a ladder slips past the corner of the ceiling, but one that stands on a ledge stays there.
TEST_F(Walls, LetACharacterPastTheCornersOfCeilingsOnly)
{
    addTile(300, 100);
    for (const float overlap : {3, 6, 9}) {
        auto* character = addCharacter({274 + overlap, 20});
        for (int frame = 0; frame < 60; ++frame) {
            character->setVelocity({0, 150});
            pass(1);
        }
        const bool isPast = character->getPosition().y > 130;
        EXPECT_EQ(overlap < 7, isPast) << overlap;
        character->getNode()->setPosition(274 + overlap, 136);
        for (int frame = 0; frame < 30; ++frame) {
            character->setVelocity({0, character->getVelocity().y});
            pass(1);
        }
        EXPECT_TRUE(near({274 + overlap, 136}, character->getPosition(), 0.3f)) << overlap;
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, HoldTheCratesThatACharacterPushes)
{
    const PhysicsBody* crates[] = {addBox(300, 20, 40), addBox(350, 20, 40)};
    auto* character = addCharacter({200, 20});
    run(character, 300);
    EXPECT_TRUE(near({460, 20}, crates[1]->getPosition(), 1));
    EXPECT_TRUE(near({420, 20}, crates[0]->getPosition(), 1));
    EXPECT_TRUE(near({390, 20}, character->getPosition(), 2));
}

TEST_F(Walls, HoldARowOfSmallCratesThatACharacterPushesFast)
{
    PhysicsBody* crates[6];
    for (int i = 0; i < 6; ++i) {
        crates[i] = PhysicsBody::createBox({10, 10}, {0.1f, 0, 0.5f});
        add(crates[i], {150 + 14.0f * i, 5});
    }
    auto* character = addCharacter({100, 20});
    run(character, 60);
    EXPECT_NEAR(328, character->getPosition().x, 3) << "after a second";
    run(character, 200);
    // When it climbs the crates, it may kick some of them back.
    for (int i = 0; i < 6; ++i) EXPECT_LT(crates[i]->getPosition().x, 430 + 10 * i) << i;
    EXPECT_TRUE(near({470, 30}, character->getPosition(), 0.5f)) << "it climbs the crates when they are jammed";
}

TEST_F(Walls, HoldAPillarBetweenTwoRoundCharacters)
{
    for (const float left : {120, 180, 240})
        for (const float right : {-80, -160, -240}) {
            auto *pillar = PhysicsBody::createBox({14, 60}), *a = PhysicsBody::createCircle(18, {1, 0, 0.5f}),
                 *b = PhysicsBody::createCircle(18, {1, 0, 0.5f});
            for (PhysicsBody* character : {a, b}) character->setRotationEnable(false);
            add(pillar, {200, 31}), add(a, {100, 19}), add(b, {300, 19});
            float top = 0;
            for (int i = 0; i < 240; ++i) {
                a->setVelocity({left, a->getVelocity().y});
                b->setVelocity({right, b->getVelocity().y});
                pass(1);
                top = std::max(top, pillar->getPosition().y);
            }
            EXPECT_LT(top, 50) << left << " " << right;
            for (const PhysicsBody* body : {pillar, a, b}) body->getNode()->removeFromParent();
        }
}

TEST_F(Walls, HoldAPuckThatAMalletPressesAgainstThem)
{
    world().setGravity({});
    auto *puck = PhysicsBody::createCircle(10, {1, 1, 0}), *mallet = PhysicsBody::createCircle(30, {1, 0, 0});
    puck->setVelocityLimit(300);
    add(puck, {465, 200});
    add(mallet, {380, 210});
    for (int i = 0; i < 60; ++i) {
        // The mallet follows a finger that stays on the puck.
        mallet->setVelocity((puck->getPosition() - mallet->getPosition()) * 60);
        const Vec2 last = puck->getPosition();
        pass(1);
        EXPECT_LT(puck->getPosition().distance(last), 300 / 60.0f + 5) << i;
        EXPECT_LT(puck->getPosition().x, 480) << i;
        EXPECT_LT(puck->getVelocity().length(), 301) << i;
    }
}

TEST_F(Walls, StopNobodyWhomTheGameHasMovedAway)
{
    auto* character = addCharacter({465, 20});
    run(character, 20);
    character->getNode()->setPosition(100, 20);
    run(character, 1);
    EXPECT_NEAR(100 + 230 / 60.0f, character->getPosition().x, 0.1f);
}

TEST_F(Walls, ThrowNobodyOnceThePauseIsOver)
{
    auto* character = addCharacter({465, 20});
    character->getFirstShape()->setRestitution(1);
    run(character, 20);
    const Vec2 place = character->getPosition();
    world().setSpeed(0);
    run(character, 100);
    world().setSpeed(1);
    run(character, 1);
    EXPECT_TRUE(near(place, character->getPosition(), 1));
}

TEST_F(Walls, HoldATipThatStandsWhereTheyMeet)
{
    for (const float side : {-50.0f, 50.0f}) {
        auto* slope = PhysicsBody::createPolygon(std::array{Vec2(side, 0), Vec2(side, 30), Vec2()});
        slope->setDynamic(false);
        add(slope, {100, 100});
    }
    auto* tip = PhysicsBody::createPolygon(std::array{Vec2(0, -20), Vec2(-8, 20), Vec2(8, 20)});
    tip->setRotationEnable(false);
    add(tip, {101, 130});
    pass(200);
    EXPECT_TRUE(near({100, 120}, tip->getPosition(), 1));
}

TEST_F(Walls, LetACharacterUpARampButNotUpACliff)
{
    for (const Vec2 top : {Vec2(400, 400), Vec2(70, 400), Vec2(-70, 400)}) {
        const bool isRamp = top.x == top.y;
        auto* character = addCharacter({200, 20});
        RefPtr slope = add(PhysicsBody::createEdgeChain(std::array{Vec2(), top * 0.05f, top}), {300, 0});
        run(character, 60);
        EXPECT_EQ(isRamp, character->getPosition().y > 50) << top.x;
        for (int i = 0; i < 15 && !isRamp; ++i) {
            const float before = character->getPosition().x;
            run(character, 1);
            EXPECT_NEAR(before, character->getPosition().x, 1) << "it trembles at the foot of the cliff";
        }
        character->setVelocity({230, 600});
        run(character, 40);
        if (!isRamp) { EXPECT_NEAR(20 + 600 * 600 / (2 * 900.0f), character->getPosition().y, 25) << top.x; }
        character->getNode()->removeFromParent();
        slope->removeFromParent();
    }
}

TEST_F(Walls, LetACharacterRunThroughAValleyOfShortEdges)
{
    std::vector<Vec2> valley;
    for (float x = -300; x <= 300; x += 4) valley.emplace_back(x, 600 - 15 * std::cos(x / 100));
    auto* character = PhysicsBody::createCircle(18);
    character->setRotationEnable(false);
    add(character, {-200, 630});
    add(PhysicsBody::createEdgeChain(valley), {});
    for (PhysicsBody* body : world().getAllBodies()) body->setContactTestBitmask(-1);
    run(character, 100);
    EXPECT_NEAR(-200 + 230 * 100 / 60.0f, character->getPosition().x, 5);
}

TEST_F(Walls, DontLetACharacterSinkInWhenItWalksUphill)
{
    add(PhysicsBody::createEdgeChain(std::array{Vec2(), Vec2(100, 20), Vec2(400, 80)}), {0, 100});
    for (const float speed : {30, 50, 60, 70, 80, 90}) {
        auto* character = addCharacter({50, 135});
        for (int i = 0; i < 200; ++i) {
            character->setVelocity({speed, character->getVelocity().y});
            pass(1);
            const float corner = character->getPosition().x + 10;
            EXPECT_GT(character->getPosition().y, 119 + corner / 5) << speed;
        }
        character->getNode()->removeFromParent();
    }
}

/// A bounce off one wall leads away from the other, but the character still runs into both.
TEST_F(Walls, StopACharacterInACornerWhereItBounces)
{
    world().setGravity({});
    add(PhysicsBody::createEdgePolygon(std::array{Vec2(), Vec2(300, 0), Vec2(150, 260)}), {0, 600});
    for (int direction = 0; direction < 360; direction += 10) {
        auto* character = PhysicsBody::createCircle(14);
        character->setRotationEnable(false);
        add(character, {150, 690});
        const float angle = float(direction) * 0.017453f;
        const Vec2 velocity(200 * std::cos(angle), 200 * std::sin(angle));
        for (int i = 0; i < 120; ++i) {
            character->setVelocity(velocity);
            pass(1);
        }
        EXPECT_LT(character->getPosition().distance({150, 690}), 170) << direction;
        character->getNode()->removeFromParent();
    }
}

/// Many games let their hero jump only while he has a contact.
TEST_F(Walls, KeepACharacterOnTheGroundOfHills)
{
    std::vector<Vec2> hills;
    for (float x = 0; x <= 2500; x += 30) hills.emplace_back(x, 1020 + 20 * std::sin(x / 120));
    add(PhysicsBody::createEdgeChain(hills), {});
    int contacts = 0, framesWithoutGround = 0;
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [&](auto&&...) { return ++contacts > 0; };
    listener->onContactSeparate = [&](auto&&...) { --contacts; };
    stage.scene()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, stage.scene());
    for (const float speed : {60, 90, 120, 150}) {
        contacts = 0;
        auto* character = PhysicsBody::createCircle(15);
        character->setRotationEnable(false);
        add(character, {100, 1060});
        for (PhysicsBody* body : world().getAllBodies()) body->setContactTestBitmask(-1);
        for (int i = 0; i < 600; ++i) {
            character->setVelocity({speed, character->getVelocity().y});
            pass(1);
            framesWithoutGround += i > 60 && contacts == 0;
        }
        character->getNode()->removeFromParent();
    }
    EXPECT_LT(framesWithoutGround, 20);
}

/// Many games press their hero against the ground, so that it doesn't fly off hills.
TEST_F(Walls, HoldACharacterThatIsPressedAgainstASlope)
{
    add(PhysicsBody::createEdgeChain(std::array{Vec2(), Vec2(100, 50), Vec2(400, 200)}), {});
    auto* character = addCharacter({90, 76});
    pass(30);
    const Vec2 start = character->getPosition();
    for (int i = 0; i < 60; ++i) {
        character->setVelocity({30, -60});
        pass(1);
    }
    EXPECT_TRUE(near(start, character->getPosition(), 1));
}

TEST_F(Walls, LetACharacterJumpAndFallAlongThem)
{
    auto* character = addCharacter({460, 20});
    run(character, 10);
    const auto height = [&] { return character->getPosition().y - 20; };
    character->setVelocity({230, 600});
    run(character, 40);
    EXPECT_NEAR(600 * 600 / (2 * 900.0f), height(), 6);
    run(character, 45);
    EXPECT_NEAR(0, height(), 1);
}

TEST_F(Walls, LetARoundCharacterJumpAndFallBetweenThem)
{
    for (int i = 0; i < 8; ++i) addTile(432, 16 + 32 * i);
    for (int i = 0; i < 32; i += 3) {
        auto* character = PhysicsBody::createCircle(16, {1, 0, 0});
        character->setRotationEnable(false);
        add(character, {464, 100.0f + i});
        pass(60);
        EXPECT_NEAR(16, character->getPosition().y, 0.3f) << i;
        const float speed = 400 + 4 * i;
        character->setVelocity({230, speed});
        float top = 0;
        for (int frame = 0; frame < 40; ++frame) {
            run(character, 1);
            top = std::max(top, character->getPosition().y);
        }
        EXPECT_NEAR(16 + speed * speed / 1800, top, 6) << i;
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, LetACharacterFallIntoAShaftAsWideAsItself)
{
    for (int i = 0; i < 5; ++i) addTile(432, 16 + 32 * i);
    for (int i = 0; i < 32; i += 3) {
        auto* character = PhysicsBody::createBox({32.2f, 40}, {1, 0, 0});
        character->setRotationEnable(false);
        add(character, {464, 250.0f + i});
        pass(90);
        EXPECT_NEAR(20, character->getPosition().y, 0.3f) << i;
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, StopACharacterToTheLeft)
{
    addTile(50, 16);
    auto* character = addCharacter({100, 20});
    for (int i = 0; i < 60; ++i) {
        character->setVelocity({-230, character->getVelocity().y});
        pass(1);
    }
    EXPECT_TRUE(near({76, 20}, character->getPosition(), 0.3f));
}

TEST_F(Walls, StopACharacterWhoseFeetTouchATileBelowItsTop)
{
    const Vec2 skirt[] = {{-20, -20}, {0, 20}, {20, -20}};
    auto* character = PhysicsBody::createPolygon(skirt, {1, 0, 0});
    character->setRotationEnable(false);
    add(character, {450, 302});
    for (int i = 0; i < 90; ++i) {
        pass(1);
        EXPECT_LT(character->getPosition().x, 462) << i;
    }
}

TEST_F(Walls, LetNoCharacterSinkInWhenItLands)
{
    for (int i = 0; i < 32; ++i) {
        auto* character = addCharacter({100.0f + i, 150.0f + 7 * i});   // some land on one tile, some on two
        bool hasLanded = false;
        for (int frame = 0; frame < 40; ++frame) {
            pass(1, 1 / 30.0f);
            const float y = character->getPosition().y;
            EXPECT_GT(y, 19.8f) << i;
            EXPECT_TRUE(!hasLanded || y < 20.3f) << i << ": it hops";
            hasLanded = hasLanded || y < 20.3f;
        }
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, HoldACharacterThatFallsOntoStairs)
{
    for (int i = 0; i < 3; ++i) {
        addTile(200, 8 - 32 * i);
        addTile(232, 20 - 32 * i);
    }
    for (int i = 0; i < 200; ++i) {
        auto* character = addCharacter({206.0f + i % 20, 350.0f + 7 * (i / 20)});
        pass(90);
        EXPECT_GT(character->getPosition().y, 43) << i;
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, ThrowACharacterThatBouncesBackUp)
{
    for (int i = 0; i < 32; ++i) {
        auto* character = addCharacter({100.0f + i, 420});
        character->getFirstShape()->setRestitution(1);
        pass(60);
        EXPECT_GT(character->getVelocity().y + character->getPosition().y, 100) << i;
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, HoldACharacterThatTouchesATileWithTwoShapes)
{
    for (float height = 32; height < 60; height += 4) {
        auto* character = PhysicsBody::create();
        character->addShape(PhysicsShapeCircle::create(14, {1, 0, 0}, {0, -10}));
        character->addShape(PhysicsShapeBox::create({28, 30}, {1, 0, 0}, {0, 10}));
        character->setRotationEnable(false);
        add(character, {112, height});
        character->setVelocity({0, -500});
        pass(1, 1 / 15.0f);
        pass(60);
        EXPECT_NEAR(24, character->getPosition().y, 1) << height;
        character->getNode()->removeFromParent();
    }
}

TEST_F(Walls, HoldAHeapOfBoxesThatBounce)
{
    PhysicsBody *floor = PhysicsBody::createBox({200, 20}), *boxes[5];
    floor->setDynamic(false);
    add(floor, {100, 38});
    for (int i = 0; i < 5; ++i) {
        boxes[i] = PhysicsBody::createBox({20, 80});
        boxes[i]->setRotationEnable(false);
        add(boxes[i], {100, 110 + 90.0f * i});
    }
    for (int i = 0; i < 60; ++i) {
        pass(1);
        EXPECT_GT(boxes[2]->getPosition().y, 248 - 9) << i;
    }
}

TEST_F(Walls, CarryACharacterWhenTheyRise)
{
    auto *lift = PhysicsBody::createBox({200, 20}), *character = addCharacter({100, 130});
    lift->setMass(1e12f);
    lift->setGravityEnable(false);
    lift->setRotationEnable(false);
    lift->setVelocity({0, 100});
    add(lift, {100, 100});
    for (int i = 0; i < 60; ++i) {
        character->setVelocity({20, 0});
        pass(1);
    }
    EXPECT_NEAR(230, character->getPosition().y, 0.3f);
}

TEST_F(Walls, PushWhatIsBelowWhenTheySink)
{
    for (const bool isDriven : {true, false}) {
        auto *lift = PhysicsBody::createBox({200, 20}), *ball = PhysicsBody::createCircle(10), *crate = addBox(50, 10);
        lift->setMass(1e12f);
        lift->setRotationEnable(false);
        lift->setGravityEnable(isDriven);
        lift->setVelocity({0, -100});
        add(lift, {100, 130});
        ball->setGravityEnable(false);
        add(ball, {150, 105});
        crate->getFirstShape()->setRestitution(0);
        for (int i = 1; i < 66; ++i) {
            if (isDriven) lift->setVelocity({0, -100});
            pass(1);
            EXPECT_NEAR(130 - i * 100 / 60.0f, lift->getPosition().y, 0.3f) << "nothing slows it";
            if (i < 50) { EXPECT_LT(ball->getPosition().y, lift->getPosition().y - 18) << i; }
        }
        for (PhysicsBody* body : {lift, ball, crate}) body->getNode()->removeFromParent();
    }
}

TEST_F(Walls, LetACharacterFallOnWhenItLeavesThem)
{
    auto* character = addCharacter({200, 300});
    addTile(178.5f, 333);   // reaches 4.5 points over its head, and 3 points into it
    character->setVelocity({230, -100});
    run(character, 1);
    EXPECT_NEAR(-115, character->getVelocity().y, 1);
}

/// In a world that is seen from above. Otherwise a game would play the sound of a hit again and again.
TEST_F(Walls, StayInContactWithAHeroWhoRunsAgainstThem)
{
    world().setGravity({});
    auto* wall = PhysicsBody::createBox({20, 100});
    wall->setDynamic(false);
    wall->setContactTestBitmask(-1);
    add(wall, {100, 300});
    int hits = 0;
    countContacts(hits);
    for (const bool canRotate : {false, true})
        for (const float speed : {90, 150, 600}) {
            auto* hero = PhysicsBody::createBox({20, 20});
            hero->setRotationEnable(canRotate);
            hero->setContactTestBitmask(-1);
            add(hero, {50, 300});
            hits = 0;
            for (int i = 0; i < 120; ++i) {
                hero->setVelocity({speed, 0});
                pass(1);
            }
            EXPECT_EQ(1, hits) << canRotate << " " << speed;
            hero->getNode()->removeFromParent();
        }
}

TEST_F(Walls, CatchACharacterOnAHeavyPlatformThatSinks)
{
    auto *lift = PhysicsBody::createBox({200, 20}), *character = addCharacter({100, 350});
    lift->setMass(1e12f);
    lift->setRotationEnable(false);
    lift->setGravityEnable(false);
    lift->setVelocity({0, -50});
    add(lift, {100, 300});
    pass(60);
    EXPECT_NEAR(lift->getPosition().y + 30, character->getPosition().y, 0.3f);
    EXPECT_NEAR(-50, character->getVelocity().y, 1);
}

TEST_F(Walls, ThrowBackABallThatRollsSlowly)
{
    addGround();
    addTile(200, 20);
    auto* ball = PhysicsBody::createCircle(10, {1, 1, 0});
    add(ball, {150, 10});
    ball->setVelocity({40, 0});
    pass(90);
    EXPECT_NEAR(-40, ball->getVelocity().x, 1);
}

TEST_F(Walls, CarryATowerThatTheGameLifts)
{
    auto* lift = PhysicsBody::createBox({200, 20}, {1, 0, 1});
    lift->setDynamic(false);
    Node* node = add(lift, {100, 100});
    PhysicsBody* top = nullptr;
    for (int i = 0; i < 5; ++i) {
        top = PhysicsBody::createBox({30, 30}, {1, 0, 0.5f});
        add(top, {100, 125.0f + 30 * float(i)});
    }
    for (int i = 0; i < 8; ++i) {
        node->runAction(MoveBy::create(1, {0, i % 2 == 0 ? 60.0f : -60.0f}));
        pass(60);
    }
    EXPECT_TRUE(near({100, 245}, top->getPosition(), 3));
}

TEST_F(Walls, TakeACharacterAlongWhenTheGameLiftsThem)
{
    auto *lift = PhysicsBody::createBox({200, 20}), *character = addCharacter({100, 130});
    lift->setDynamic(false);
    Node* node = add(lift, {100, 100});
    for (int i = 0; i < 60; ++i) {
        node->setPosition(100, node->getPosition().y + 2);
        pass(1);
    }
    EXPECT_NEAR(node->getPosition().y + 30, character->getPosition().y, 1);
    node->setPosition(100, node->getPosition().y + 300);   // a jump of the lift leaves the character behind
    pass(1);
    EXPECT_NEAR(250, character->getPosition().y, 5);
}

TEST_F(Walls, TakeACharacterAlongIfAPauseBeginsWhenTheGameHasLiftedThem)
{
    auto *lift = PhysicsBody::createBox({200, 20}), *character = addCharacter({100, 130});
    lift->setDynamic(false);
    Node* node = add(lift, {100, 100});
    for (int i = 0; i < 30; ++i) {
        node->setPosition(100, node->getPosition().y + 6);
        if (i == 29) world().setSpeed(0);
        pass(1);
    }
    world().setSpeed(1);
    pass(1);
    EXPECT_NEAR(node->getPosition().y + 30, character->getPosition().y, 1);
}

TEST_F(Walls, StopACharacterThatIsTooWideForTheGapAboveAStep)
{
    auto* character = addCharacter({100, 40});   // 20 wide
    for (const Rect& wall : {Rect(0, 0, 400, 20), Rect(400, 0, 400, 40), Rect(0, 65, 390, 20)}) {
        auto* body = PhysicsBody::createBox(wall.size);
        body->setDynamic(false);
        add(body, {wall.getMidX(), wall.getMidY()});
    }
    run(character, 180);
    EXPECT_TRUE(near({390, 40}, character->getPosition(), 1));
}

TEST_F(Walls, DontThrowACharacterUpWhenTheGamePutsBothBackBesideAFastLift)
{
    auto *lift = PhysicsBody::createBox({100, 20}), *floor = PhysicsBody::createBox({100, 20});
    auto* character = addCharacter({300, 130});
    lift->setDynamic(false);
    floor->setDynamic(false);
    Node *liftNode = add(lift, {100, 100}), *floorNode = add(floor, {300, 100});
    add(PhysicsBody::createBox({30, 30}), {100, 125});
    pass(30);
    liftNode->runAction(MoveBy::create(1, {0, 600}));
    pass(10);
    for (Node* node : {floorNode, character->getNode()}) node->setPositionY(node->getPositionY() + 20);
    for (int i = 0; i < 10; ++i) {
        pass(1);
        EXPECT_NEAR(150, character->getPosition().y, 1) << i;
    }
}

TEST_F(Walls, TakeACharacterAlongWhenTheGameLowersThem)
{
    auto *lift = PhysicsBody::createBox({200, 20}), *character = addCharacter({100, 530});
    lift->setDynamic(false);
    Node* node = add(lift, {100, 500});
    for (int i = 0; i < 90; ++i) {
        node->setPosition(100, node->getPosition().y - 2);
        pass(1);
        if (i >= 30) { EXPECT_NEAR(node->getPosition().y + 30, character->getPosition().y, 0.3f) << i; }
    }
}

TEST_F(Walls, LetARoundCharacterWalkWhenTheGameLowersThem)
{
    auto *lift = PhysicsBody::createBox({2000, 20}), *character = PhysicsBody::createCircle(15);
    lift->setDynamic(false);
    add(lift, {0, 3000})->runAction(MoveBy::create(1, {0, -250}));
    character->setRotationEnable(false);
    add(character, {0, 3028});
    for (int i = 0; i < 60; ++i) {
        character->setVelocity({150, character->getVelocity().y});
        pass(1);
    }
    EXPECT_NEAR(150, character->getPosition().x, 3);
}

TEST_F(Walls, KeepACharacterOnALiftInUnevenFrames)
{
    world().setGravity({0, -900});
    int contacts = 0;
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [&](auto&&...) { return ++contacts > 0; };
    listener->onContactSeparate = [&](auto&&...) { --contacts; };
    stage.scene()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, stage.scene());
    enum Mover { ACTION, SCRIPT, SCROLLING };   // SCROLLING: a script moves all bodies, so that the screen follows them
    const auto ride = [&](float frameRate, float timeScale, float speed, Mover mover) {
        stage.director()->getScheduler()->setTimeScale(timeScale);
        auto *lift = PhysicsBody::createBox({200, 20}), *character = addCharacter({100, 3030});
        lift->setDynamic(false);
        for (PhysicsBody* body : {lift, character}) body->setContactTestBitmask(-1);
        Node *node = add(lift, {100, 3000}), *hero = character->getNode();
        if (mover == ACTION) node->runAction(MoveBy::create(100, {0, speed * 100}));
        int framesWithoutGround = 0;
        for (int i = 0; i < 300; ++i) {
            const float seconds =
                i % 50 == 49 && mover == ACTION ? 0.1f : (0.9f + 0.06f * float(i * 7 % 5)) / frameRate;
            character->setVelocity({0, character->getVelocity().y});
            pass(1, seconds);
            const float path = speed * timeScale * seconds;
            if (mover != ACTION) node->setPositionY(node->getPositionY() + path);
            if (mover == SCROLLING) hero->setPositionY(hero->getPositionY() + path);
            framesWithoutGround += contacts == 0;
        }
        for (Node* moved : {node, hero}) moved->removeFromParent();
        return framesWithoutGround;
    };
    for (const auto& [frameRate, timeScale] : {std::pair(60, 1), {60, 3}, {144, 1}})
        for (const float speed : {-120, 120})
            for (const Mover mover : {ACTION, SCRIPT, SCROLLING})
                // When the lift begins to sink, the character needs some frames to reach its speed.
                EXPECT_LT(ride(frameRate, timeScale, speed, mover), frameRate * 0.42f)
                    << frameRate << " " << timeScale << " " << speed << " " << mover;
}

TEST_F(Walls, AreAtOnceWhereTheGamePutsThem)
{
    world().setGravity({0, -900});
    Node *ground = addGround()->getNode(), *hero = addCharacter({100, 21})->getNode();
    auto* body = PhysicsBody::createBox({100, 10});
    body->setDynamic(false);
    Node* platform = add(body, {100, -50});
    for (const float height : {0, -150, -130, 250}) {
        const auto expectHeroOnGround = [&](const char* event) {
            for (const int frames : {1, 30}) {
                pass(frames, frames == 1 ? 0.1f : 1 / 60.0f);   // the first frame takes several steps
                EXPECT_NEAR(height + 21, hero->getPositionY(), 1) << event << " " << height;
            }
        };
        ground->setPositionY(height);
        hero->setPositionY(height + 21);
        expectHeroOnGround("the level begins again at");
        for (const float offset : {-20, 80}) {
            platform->setPositionY(height + offset);
            expectHeroOnGround("a platform is put below the hero, then above him, at");
        }
    }
}

TEST_F(Walls, DontThrowUpACharacterThatTheGamePutsOntoThem)
{
    Node *ground = addGround()->getNode(), *hero = addCharacter({100, 500})->getNode();
    pass(1);
    ground->setPositionY(200);
    hero->setPositionY(220);
    pass(3);
    EXPECT_NEAR(220, hero->getPositionY(), 1);
}

TEST_F(Walls, CatchACharacterThatTheGameKeepsOnWholePixels)
{
    world().setGravity({0, -900});
    std::vector<std::pair<Node*, Node*>> pairs;
    for (int i = 0; i < 50; ++i) {
        const float x = 100 * float(i);
        auto* hero = PhysicsBody::createBox({14, 24});
        hero->setRotationEnable(false);
        pairs.emplace_back(
            add(PhysicsBody::createEdgeSegment({-40, 0}, {40, 0}), {x, 0}), add(hero, {x, 200 + 4 * float(i)}));
    }
    for (int frame = 0; frame < 120; ++frame) {
        for (const auto& [lift, hero] : pairs) {
            lift->setPositionY(lift->getPositionY() + 5);
            hero->setPositionY(std::round(hero->getPositionY()));
        }
        pass(1);
    }
    for (const auto& [lift, hero] : pairs) EXPECT_GT(hero->getPositionY(), lift->getPositionY());
}

TEST_F(Walls, CarryACharacterBesideBodiesThatTheGameMovesAlong)
{
    world().setGravity({0, -900});
    auto* platform = PhysicsBody::createBox({300, 20});
    platform->setDynamic(false);
    Node *lift = add(platform, {100, 100}), *hero = addCharacter({50, 131})->getNode();
    Node *enemy = add(PhysicsBody::createBox({20, 20}), {200, 120}),
         *other = add(PhysicsBody::createBox({20, 20}), {230, 120});
    pass(30);
    for (int frame = 1; frame < 240; ++frame) {
        const float step = 3 * std::sin(float(frame) / 30);
        for (Node* node : {lift, enemy, other}) node->setPositionY(node->getPositionY() + step);
        pass(1, frame % 10 == 0 ? 1 / 30.0f : 1 / 60.0f);
        EXPECT_NEAR(lift->getPositionY() + 30, hero->getPositionY(), 7) << frame;
    }
}

TEST_F(Walls, ScrollWithACharacterWhileOtherBodiesStay)
{
    world().setGravity({0, -900});
    Node *ground = addGround()->getNode(), *hero = add(PhysicsBody::createBox({24, 40}, {1, 0, 0.5f}), {100, 20});
    for (const float y : {10, 900, 950}) add(PhysicsBody::createBox({20, 20}), {300, y});   // a crate and two meteors
    pass(30);
    for (int frame = 1; frame < 120; ++frame) {
        const float seconds = frame % 10 == 0 ? 1 / 10.0f : 1 / 60.0f;
        for (Node* node : {ground, hero}) node->setPositionY(node->getPositionY() - 400 * seconds);
        pass(1, seconds);
        if (frame < 30) continue;   // the character loses the ground as the movement begins
        EXPECT_NEAR(ground->getPositionY() + 20, hero->getPositionY(), 1) << frame;
    }
}

/// Games let dead heroes jump and fall off the screen by an action.
TEST_F(Walls, LetTheGameMoveADeadHeroThroughTheFloor)
{
    world().setGravity({0, -900});
    Node* hero = add(PhysicsBody::createBox({24, 40}), {100, 20});
    pass(30);
    for (int frame = 0; frame < 60; ++frame) {
        hero->setPositionY(hero->getPositionY() + 10 - float(frame));
        pass(1);
    }
    EXPECT_LT(hero->getPositionY(), -500);
}

TEST_F(Walls, DontStopActionsWhichIsLoggedOnce)
{
    const auto countLines = [this](const Vec2& from, const RefPtr<Action>& action) {
        stage.run(Scene::createWithPhysics());
        world().setGravity({0, -900});
        add(PhysicsBody::createEdgeSegment({-900, 0}, {900, 0}), {0, 50});
        add(PhysicsBody::createEdgeSegment({0, 50}, {0, 100}), {100, 0});
        Node* hero = add(PhysicsBody::createBox({20, 20}, {1, 0, 0.5f}), from);
        pass(10);
        const LogLines log;
        for (int i = 0; i < 2; ++i) {
            hero->runAction(action->clone());
            pass(100);
            hero->setPosition(from);
            pass(2);
        }
        return log.lines.size();
    };
    EXPECT_EQ(1u, countLines({50, 61}, JumpBy::create(1, {0, 0}, 60, 1)));
    EXPECT_EQ(1u, countLines({50, 61}, MoveBy::create(1, {100, 0})));
    EXPECT_EQ(0u, countLines({50, 61}, MoveBy::create(1, {30, 0}))) << "stops before the wall";
    EXPECT_EQ(0u, countLines({50, 61}, JumpBy::create(1, {0, -300}, 60, 1))) << "the hero dies";
    EXPECT_EQ(0u, countLines({50, 61}, MoveBy::create(1, {200, 0}))) << "leaves the level";
    EXPECT_EQ(0u, countLines({230, 61}, MoveBy::create(1, {-200, 0}))) << "enters the level";
    EXPECT_EQ(0u, countLines({50, 61}, MoveBy::create(0, {0, -30}))) << "is put below a ledge";
    auto* die = MoveBy::create(0.5f, {0, -300});
    auto* beginAgain = Place::create({50, 61});
    EXPECT_EQ(0u, countLines({50, 61}, Sequence::create(die, beginAgain)));
    const auto disable = CallFuncN::create([](Node* hero) { hero->getPhysicsBody()->setEnable(false); });
    EXPECT_EQ(0u, countLines({50, 61}, Sequence::create(MoveBy::create(1, {100, 0}), disable))) << "is used up";
}

TEST_F(Walls, ScrollSidewaysWithoutALogLine)
{
    Node *hero = add(PhysicsBody::createBox({20, 20}), {150, 100}),
         *wall = add(PhysicsBody::createEdgeSegment({0, -50}, {0, 50}), {161, 100});
    pass(10);
    const LogLines log;
    for (int frame = 0; frame < 5; ++frame) {
        for (Node* node : {hero, wall}) node->setPositionX(node->getPositionX() - 15);
        pass(1);
    }
    pass(2);
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(Walls, LetTheGameMoveADeadHeroThroughALift)
{
    auto* platform = PhysicsBody::createBox({200, 20});
    platform->setDynamic(false);
    Node *lift = add(platform, {100, 300}), *hero = addCharacter({100, 330})->getNode();
    for (int frame = 0; frame < 60; ++frame) {
        lift->setPositionY(lift->getPositionY() + 1);
        hero->setPositionY(hero->getPositionY() - 3);
        pass(1);
    }
    EXPECT_LT(hero->getPositionY(), lift->getPositionY() - 30);
}

/// A script keeps the character or the lift on the screen, while the lift rises.
TEST_F(Walls, ScrollDownWithACharacterOnARisingLift)
{
    enum Script { movesLiftFirst, scrollsFirst, movesLiftOnce, keepsLift, scrollsTwice, hasUnevenFrames, hasNoLedge };
    for (const float restitution : {0.0f, 0.5f})
        for (const Script script :
            {movesLiftFirst, scrollsFirst, movesLiftOnce, keepsLift, scrollsTwice, hasUnevenFrames, hasNoLedge}) {
            auto *platform = PhysicsBody::createBox({200, 20}, {1, restitution, 0.5f}),
                 *character = PhysicsBody::createBox({24, 40}, {1, restitution, 0.5f}),
                 *ledge = PhysicsBody::createBox({100, 20});
            for (auto* body : {platform, ledge}) body->setDynamic(false);
            character->setRotationEnable(false);
            ledge->setEnable(script != hasNoLedge);
            Node* const nodes[]{add(platform, {100, 100}), add(character, {100, 130}), add(ledge, {300, 100})};
            const auto& [lift, hero, other] = nodes;
            const auto move = [](Node* node, float distance) { node->setPositionY(node->getPositionY() + distance); };
            for (int frame = 0; frame < 300; ++frame) {
                const float scroll = script == keepsLift ? -1 : (130 - hero->getPositionY()) * 0.2f;
                if (script == movesLiftFirst) move(lift, 1);
                for (Node* node : nodes) move(node, script == movesLiftOnce && node == lift ? scroll + 1 : scroll);
                if (script == scrollsTwice)
                    for (Node* node : nodes) move(node, scroll);
                if (script >= scrollsFirst && script != movesLiftOnce) move(lift, 1);
                pass(1, script == hasUnevenFrames && frame % 2 ? 1 / 50.0f : 1 / 60.0f);
            }
            EXPECT_NEAR(lift->getPositionY() + 30, hero->getPositionY(), 0.5f) << script;
            for (Node* node : nodes) node->removeFromParent();
        }
}

/// A script keeps a jumping ball on the screen. Ledges and lifts that a listener opens don't lower the jump.
TEST_F(Walls, ScrollWithABallThatJumpsThroughALedge)
{
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [](PhysicsContact&) { return false; };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    const auto jump = [&](float ledgeHeight, float liftSpeed) {
        auto *ledge = PhysicsBody::createBox({100, 12}), *ball = PhysicsBody::createCircle(12);
        ledge->setDynamic(false);
        for (auto* body : {ledge, ball}) body->setContactTestBitmask(-1);
        Node* const nodes[]{add(ball, {100, 100}), add(ledge, {100, ledgeHeight})};
        ball->setVelocity({0, 700});
        float height = 0;
        for (int frame = 0; frame < 12; ++frame) {
            pass(1);
            const float scroll = 100 - ball->getPosition().y;
            height -= scroll;
            nodes[1]->setPositionY(nodes[1]->getPositionY() + liftSpeed);
            for (Node* node : nodes) node->setPositionY(node->getPositionY() + scroll);
        }
        for (Node* node : nodes) node->removeFromParent();
        return height;
    };
    const float free = jump(500, 0);
    for (float speed : {-1.5f, 0.0f, 1.5f})
        for (float height = 150; height < 170; ++height)
            EXPECT_NEAR(free, jump(height, speed), 2) << height << ", " << speed;
}

TEST_F(Walls, ScrollWithAnEnemyThatHasJustAppeared)
{
    world().setGravity({0, -900});
    Node* ground = addGround()->getNode();
    const auto scroll = [&](std::initializer_list<Node*> nodes, float seconds) {
        for (Node* node : nodes) node->setPositionY(node->getPositionY() - 300 * seconds);
        pass(1, seconds);
    };
    for (int frame = 0; frame < 30; ++frame) scroll({ground}, 1 / 60.0f);
    Node* enemy = add(PhysicsBody::createBox({30, 30}), {100, ground->getPositionY() + 15});
    pass(1);
    scroll({ground, enemy}, 0.1f);   // the game has loaded the picture of the enemy
    for (int frame = 0; frame < 30; ++frame) scroll({ground, enemy}, 1 / 60.0f);
    EXPECT_NEAR(ground->getPositionY() + 15, enemy->getPositionY(), 1);
}

TEST_F(Walls, ScrollWithACharacterWhomTheGamePressesDown)
{
    world().setGravity({0, -900});
    Node *ground = addGround()->getNode(), *hero = add(PhysicsBody::createBox({24, 40}, {1, 0, 0.5f}), {100, 20});
    for (int frame = 1; frame < 120; ++frame) {
        const float seconds = frame % 10 == 0 ? 1 / 10.0f : 1 / 60.0f;
        ground->setPositionY(ground->getPositionY() - 150 * seconds);
        hero->setPositionY(hero->getPositionY() - 210 * seconds);   // the player holds a button to climb down
        pass(1, seconds);
        EXPECT_GT(hero->getPositionY(), ground->getPositionY()) << frame;
    }
}

TEST_F(Walls, CarryACharacterIfTheGameMovesThemInEverySecondFrame)
{
    world().setGravity({0, -900});
    auto* platform = PhysicsBody::createBox({200, 20});
    platform->setDynamic(false);
    Node *lift = add(platform, {100, 100}), *hero = addCharacter({100, 131})->getNode();
    pass(30);
    for (int frame = 1; frame < 120; ++frame) {
        const int ticks = frame % 20 == 11 ? 6 : frame % 2;   // a slow frame catches up
        lift->setPositionY(lift->getPositionY() + 4 * float(ticks));
        pass(1, ticks == 6 ? 0.2f : 1 / 60.0f);
        EXPECT_NEAR(lift->getPositionY() + 30, hero->getPositionY(), 7) << frame;
    }
}

TEST_F(Walls, DontMoveACharacterThatTheGameMovesAlong)
{
    auto *lift = PhysicsBody::createBox({200, 20}), *character = addCharacter({100, 330});
    lift->setDynamic(false);
    Node* node = add(lift, {100, 300});
    pass(10);
    for (const float way : {-4, 4}) {
        for (int i = 0; i < 40; ++i) {
            for (Node* moved : {node, character->getNode()}) moved->setPosition(100, moved->getPosition().y + way);
            pass(1);
            EXPECT_NEAR(node->getPosition().y + 30, character->getPosition().y, 0.3f) << way << i;
        }
    }
}

TEST_F(Walls, PassThroughACharacterWhenTheGameMovesThemSideways)
{
    auto *saw = PhysicsBody::createCircle(18, {1, 0, 0.5f}), *character = addCharacter({200, 20});
    saw->setDynamic(false);
    Node* node = add(saw, {100, 20});
    for (int i = 0; i < 40; ++i) {
        node->setPosition(node->getPosition().x + 5, 20);
        pass(1);
    }
    EXPECT_LT(character->getPosition().x, 240);
}

TEST_F(Walls, KeepStillWhereTheGameLetsGoOfThem)
{
    auto* crate = PhysicsBody::createBox({20, 20});
    crate->setDynamic(false);
    Node* node = add(crate, {100, 60});
    pass(1);
    node->setPosition(110, 70);
    crate->setDynamic(true);
    pass(1);
    EXPECT_TRUE(near({110, 70}, crate->getPosition(), 0.3f));
}

TEST_F(Walls, PushWhatIsInTheWayWhenTheGameTurnsThem)
{
    auto *bar = PhysicsBody::createBox({200, 20}), *ball = PhysicsBody::createCircle(10, {1, 0, 1});
    bar->setDynamic(false);
    Node* node = add(bar, {200, 300});
    add(ball, {205, 320});
    pass(10);
    node->setRotation(90);   // a turn by more than 45 degrees at once doesn't push
    pass(3);
    EXPECT_TRUE(near({205, 320}, ball->getPosition(), 5));
    node->setRotation(0);
    ball->getNode()->setPosition(140, 320);
    ball->setVelocity({});
    for (int i = 0; i < 25; ++i) {
        pass(1);
        EXPECT_NEAR(20, bar->world2Local(ball->getPosition()).y, 3) << i;
        node->setRotation(i < 10 ? 1.5f * i : 1.5f * i - 360);   // some games keep the angle below 360 degrees
    }
}

TEST_F(Walls, ThrowNobodyWhoIsBelowWhenTheGameLowersThem)
{
    auto *paddle = PhysicsBody::createBox({200, 20}), *ball = PhysicsBody::createCircle(10);
    paddle->setDynamic(false);
    Node* node = add(paddle, {100, 500});
    add(ball, {100, 470});
    for (int i = 0; i < 10; ++i) {
        node->setPosition(100, node->getPosition().y - 15);
        ball->setVelocity(ball->getVelocity());
        pass(1);
    }
    EXPECT_GT(ball->getVelocity().y, -200);
    auto* character = addCharacter({100, 20});
    for (int i = 0; i < 20; ++i) {
        node->setPosition(100, 80 - 2 * i);
        pass(1, 1 / 30.0f);
        EXPECT_GT(character->getPosition().y, 19) << i;
    }
    pass(60);
    EXPECT_NEAR(20, character->getPosition().y, 1) << "below a press that has stopped";
}

TEST_F(Walls, HoldACrateBelowAPressThatWaits)
{
    for (const float scroll : {0, 1}) {   // sideways, in each frame
        stage.run(Scene::createWithPhysics());
        world().setGravity({0, -900});
        const auto addStone = [this](const Size& size, float y) {
            return add(PhysicsBody::createBox(size, {1, 0, 0.5f}), {100, y});
        };
        Node *press = addStone({100, 50}, 250), *floor = addStone({900, 20}, -9), *crate = addStone({30, 30}, 16);
        for (const Node* wall : {press, floor}) wall->getPhysicsBody()->setDynamic(false);
        for (int frame = 0; frame < 200; ++frame) {
            press->setPositionY(std::max(250 - 37.2f * float(frame), 27.0f));
            for (Node* node : {press, floor, crate}) node->setPositionX(node->getPositionX() - scroll);
            pass(1);
        }
        EXPECT_NEAR(16, crate->getPositionY(), 5) << scroll;
    }
}

TEST_F(Walls, ThrowABallBackAsFastAsItCame)
{
    world().setGravity({});
    auto* ball = PhysicsBody::createCircle(10, {1, 1, 0});
    add(ball, {465, 200});
    const float speed = 550;
    ball->setVelocity({speed, 0});
    pass(2);
    EXPECT_NEAR(-speed, ball->getVelocity().x, 1);
    pass(10);
    ball->getNode()->setPosition(64.1f, 9.95f);   // it lies where two tiles meet, and the game kicks it at them
    ball->setVelocity({});
    pass(1);
    ball->setVelocity({0, -speed});
    pass(1);
    EXPECT_NEAR(speed, ball->getVelocity().y, 2);
    world().setGravity({0, -900});
    addTile(300, -4);   // characters climb a step of this height, but balls bounce off
    ball->getNode()->setPosition(274.1f, 9.95f);
    ball->setVelocity({});
    pass(1);
    ball->setVelocity({speed, 0});
    pass(2);
    EXPECT_NEAR(-speed, ball->getVelocity().x, 20);
}

TEST_F(Walls, ThrowABallBackAtItsAngleWhereTheyLean)
{
    add(PhysicsBody::createEdgeSegment({0, 100}, {40, 400}, {1, 1, 0}), {});
    for (const bool isFlying : {true, false})
        for (const float restitution : {1, 2}) {
            world().setGravity({0, isFlying ? -900.0f : -0.1f});
            auto* ball = PhysicsBody::createCircle(10, {1, restitution, 0});
            ball->setGravityEnable(!isFlying);
            add(ball, {29.9f, 248.7f});   // it touches the wall, and the game kicks it at the wall
            pass(1);
            ball->setVelocity({-300, 0});
            pass(1);
            const Vec2 change = Vec2(294.8f, -39.3f) * (1 + restitution);
            EXPECT_TRUE(near(Vec2(-300, 0) + change, ball->getVelocity(), 1)) << isFlying << restitution;
            ball->getNode()->removeFromParent();
        }
}

TEST_F(Walls, StopABodyThatIsKickedAtTheEdgeOnWhichItLies)
{
    add(PhysicsBody::createEdgeSegment({0, 200}, {400, 200}), {});
    for (auto* body : {PhysicsBody::createCircle(10), PhysicsBody::createBox({20, 20})}) {
        add(body, {100, 210});
        pass(20);
        body->setVelocity({0, -6000});
        pass(20);
        EXPECT_GT(body->getPosition().y, 209);
        body->getNode()->removeFromParent();
    }
}

TEST_F(Walls, StopACarThatRunsIntoThem)
{
    auto* car = PhysicsBody::createBox({40, 20}, {1, 0, 0.5f});
    add(car, {400, 10});
    run(car, 120);
    EXPECT_TRUE(near({460, 10}, car->getPosition(), 0.5f));
}

/// Small bodies fall from up to 1200 points, onto an edge, and onto a lift that rises by 2 points a step.
TEST_F(Walls, StopSmallBodiesThatFallFast)
{
    const auto onto = [this](float liftSpeed, float seconds) {
        stage.run(Scene::createWithPhysics());
        world().setGravity({0, -900});
        auto* floor = PhysicsBody::createEdgeSegment({0, 0}, {2000, 0});
        Node* lift = add(floor, {});
        std::vector<Node*> nodes;
        for (float height = 50; height <= 1200; height += 50)
            for (auto* body :
                {PhysicsBody::createCircle(3), PhysicsBody::createCircle(10), PhysicsBody::createBox({40, 6})}) {
                body->setGroup(-1);   // they pass through each other
                nodes.push_back(add(body, {100 + height, height}));
            }
        for (float time = 0; time < 3; time += seconds) {
            lift->setPositionY(lift->getPositionY() + liftSpeed * seconds);
            pass(1, seconds);
        }
        return std::ranges::count_if(nodes, [&](Node* node) { return node->getPositionY() < lift->getPositionY(); });
    };
    for (const auto& [liftSpeed, rate] : {std::pair(0, 60), {0, 10}, {120, 60}, {120, 30}})
        EXPECT_EQ(0, onto(float(liftSpeed), 1 / float(rate))) << liftSpeed << " " << rate;
}

TEST_F(Walls, ThrowFastBallsBackForAMinute)
{
    world().setGravity({});
    add(PhysicsBody::createEdgeBox({150, 100}, {1, 1, 0}), {100, 300});
    for (const float speed : {500, 900, 1700}) {
        auto* ball = PhysicsBody::createCircle(5, {1, 1, 0});
        add(ball, {100, 300});
        ball->setVelocity(Vec2(0.8f, 0.6f) * speed);
        pass(3600);
        EXPECT_TRUE(near({100, 300}, ball->getPosition(), 90));
        EXPECT_NEAR(speed, ball->getVelocity().length(), 1);
        ball->getNode()->removeFromParent();
    }
}

TEST_F(Walls, KeepSlowMotionSlowAfterAHit)
{
    world().setGravity({});
    add(PhysicsBody::createEdgeSegment({300, 100}, {300, 300}, {1, 1, 0}), {});
    auto* ball = PhysicsBody::createCircle(5, {1, 1, 0});
    add(ball, {284, 200});
    ball->setVelocity({1200, 0});   // 20 points a step, so it reaches the edge in half a step
    pass(1);
    EXPECT_LT(ball->getVelocity().x, 0);
    world().setSpeed(0.1);
    const float before = ball->getPosition().x;
    pass(1);
    EXPECT_NEAR(before, ball->getPosition().x, 4.1f);
}

/// The head of the hammer is far from the pin, on which the centre of its body stays.
TEST_F(Walls, LeaveAHammerOnItsPin)
{
    world().setGravity({});
    auto *pin = PhysicsBody::createCircle(3), *hammer = PhysicsBody::createCircle(10, {1, 0, 0}, {100, 0});
    pin->setDynamic(false);
    pin->setCollisionBitmask(0);
    for (auto* body : {pin, hammer}) add(body, {200, 200});
    auto* post = PhysicsBody::createBox({8, 30});
    post->setDynamic(false);
    add(post, {200, 100});
    world().addJoint(PhysicsJointPin::construct(pin, hammer, {200, 200}));
    hammer->setAngularVelocity(-12);
    for (int frame = 0; frame < 60; ++frame) {
        pass(1);
        EXPECT_TRUE(near({200, 200}, hammer->getPosition(), 3));
    }
}

/// A fast ball that nothing stops is where its velocity takes it: along a floor of tiles, and through walls that a
/// listener opens.
TEST_F(Walls, DontDelayFastBallsThatPassThem)
{
    world().setGravity({});
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [](PhysicsContact&) { return false; };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    for (const float x : {100, 170, 290}) {
        auto* wall = PhysicsBody::createEdgeSegment({0, 100}, {0, 300});
        wall->setContactTestBitmask(-1);
        add(wall, {x, 0});
    }
    for (const float y : {4.95f, 200.0f}) {
        auto* ball = PhysicsBody::createCircle(5, {1, 0, 0});
        ball->setContactTestBitmask(-1);
        add(ball, {20, y});
        ball->setVelocity({1200, 0});
        pass(19);
        EXPECT_TRUE(near({400, y}, ball->getPosition(), 0.2f));
    }
}
}
