#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/physics/World.h"

#include <cmath>
#include <functional>

namespace test {

class Velocity : public World {
protected:
    /// Starts a world with a floor at a height of 0.
    void begin()
    {
        stage.director()->getEventDispatcher()->removeAllEventListeners();
        stage.run(Scene::createWithPhysics());
        world().setGravity({0, -900});
        addGround()->setContactTestBitmask(-1);
    }
    PhysicsBody* addHero(float y)
    {
        auto* hero = PhysicsBody::createBox({20, 20}, {1, 0, 0.5f});
        hero->setRotationEnable(false);
        hero->setContactTestBitmask(-1);
        add(hero, {0, y});
        return hero;
    }
    static void jump(PhysicsBody* hero, float speed) { hero->setVelocity({hero->getVelocity().x, speed}); }
    /// The height that a body reaches within some seconds. `act` is called before each frame.
    float highest(
        PhysicsBody* body, float seconds, int rate, const std::function<void()>& act = [] {})
    {
        float height = body->getPosition().y;
        for (int frame = 0; frame < int(seconds * float(rate)); ++frame) {
            act();
            pass(1, 1 / float(rate));
            height = std::max(height, body->getPosition().y);
        }
        return height;
    }
};

/// In a single step per frame, to which games are tuned, a jump was higher than in the textbook by speed / 120.
TEST_F(Velocity, LiftsJumpsAsHighAsGamesExpect)
{
    constexpr float speed = 600, expected = 10 + speed * speed / 1800 + speed / 120;
    for (const int rate : {30, 60, 144}) {
        begin();
        auto* hero = addHero(10);
        pass(10);
        jump(hero, speed);
        EXPECT_NEAR(expected, highest(hero, 1.5f, rate), 1.5f) << rate;
        hero->applyImpulse({0, hero->getMass() * speed});
        EXPECT_NEAR(expected, highest(hero, 1.5f, rate), 1.5f) << rate << ", by an impulse";
        jump(hero, speed);
        const auto walk = [hero] { hero->setVelocity({10, hero->getVelocity().y}); };
        EXPECT_NEAR(expected, highest(hero, 1.5f, rate, walk), 1.5f) << rate << ", and walks in the air";
    }
}

/// Some games let a new level settle like this.
TEST_F(Velocity, LiftsNoBirdsWhenAGameSkipsSomeTime)
{
    begin();
    auto* bird = addHero(100);
    const auto fly = [bird] { bird->setVelocity({5, 0}); };
    highest(bird, 0.2f, 60, fly);
    world().setSpeed(100);
    EXPECT_NEAR(100, highest(bird, 0.05f, 60, fly), 1);
}

/// The two share their momentum, because the crate isn't tied to him.
TEST_F(Velocity, LiftsAHeroLessHighWithACrateOnHisHead)
{
    for (const int rate : {30, 60, 144}) {
        begin();
        auto *hero = addHero(10), *crate = addHero(30);
        crate->setMass(hero->getMass());
        pass(10);
        jump(hero, 600);
        EXPECT_NEAR(10 + 300 * 300 / 1800, highest(hero, 1, rate), 6) << rate;
    }
}

TEST_F(Velocity, HoldsForAFrameAgainstGravityAndFriction)
{
    for (const int rate : {30, 60, 144}) {
        begin();
        auto *bird = addHero(100), *hero = addHero(11);
        for (int frame = 0; frame < rate; ++frame) {
            bird->setVelocity({100, 0});
            hero->setVelocity({100, hero->getVelocity().y});
            pass(1, 1 / float(rate));
        }
        EXPECT_TRUE(near({100, 100}, bird->getPosition(), 0.1f)) << rate;
        EXPECT_TRUE(near({100, 11}, hero->getPosition(), 0.2f)) << rate;
    }
}

TEST_F(Velocity, KeepsACraneAtItsHeightWithItsLoad)
{
    for (const int rate : {30, 60, 144}) {
        begin();
        auto *crane = addHero(200), *load = addHero(150);
        load->setMass(3 * crane->getMass());
        world().addJoint(PhysicsJointPin::construct(crane, load, {0, 200}));
        for (int frame = 0; frame < 3 * rate; ++frame) {
            crane->setVelocity({50, 0});
            pass(1, 1 / float(rate));
        }
        EXPECT_NEAR(200, crane->getPosition().y, 3) << rate;
    }
}

/// A plunger throws its ball as far on a slow phone.
TEST_F(Velocity, SwingsOnASpringByTheSameLengthInSlowFrames)
{
    for (const int rate : {30, 60, 144}) {
        begin();
        auto *base = addHero(100), *plunger = addHero(200);
        base->setDynamic(false);
        world().addJoint(PhysicsJointSpring::construct(base, plunger, {}, {}, 3000 * plunger->getMass(), 0));
        pass(10, 1 / float(rate));
        jump(plunger, 550);
        EXPECT_NEAR(200 + 550 / std::sqrt(3000.0f), highest(plunger, 1, rate), 1) << rate;
    }
}

/// Otherwise the enemy would cost the hero all his lives at once.
TEST_F(Velocity, KeepsAnEnemyInContactWithTheHeroWhomHePushes)
{
    begin();
    PhysicsBody* bodies[] = {PhysicsBody::createBox({20, 20}), PhysicsBody::createBox({20, 20})};
    for (PhysicsBody* body : bodies) {
        body->setRotationEnable(false);
        body->setContactTestBitmask(-1);
        add(body, {body == bodies[0] ? 0.0f : 60, 10});
    }
    pass(10);   // until both stand
    int hits = 0;
    countContacts(hits);
    for (int frame = 0; frame < 180; ++frame) {
        for (PhysicsBody* body : bodies) body->setVelocity({body == bodies[0] ? 0.0f : -70, body->getVelocity().y});
        pass(1);
    }
    EXPECT_TRUE(hits == 1 || hits == 2) << hits;
}

/// The same if a contact function throws the two apart, and the enemy's script lets him walk on.
TEST_F(Velocity, KeepsAnEnemyInContactWhomAContactFunctionThrowsBack)
{
    struct Touch {
        Vec2 enemy, hero;   // their velocities afterwards
        float speed, restitution;
    };
    for (const int rate : {30, 60, 144})
        for (const Touch& touch :
            {Touch{{200, 0}, {}, 60, 0}, {{200, 100}, {}, 60, 0}, {{40, 0}, {-40, 0}, 210, 0.5f}}) {
            begin();
            auto *hero = addHero(10), *enemy = addHero(10);
            enemy->getNode()->setPosition(60.5f, 10);   // so that the two touch in the middle of a frame
            for (auto* body : {hero, enemy}) body->getFirstShape()->setRestitution(touch.restitution);
            int hits = 0;
            auto* listener = EventListenerPhysicsContact::create();
            listener->onContactBegin = [&](const PhysicsContact& contact) {
                const PhysicsBody *a = contact.getShapeA()->getBody(), *b = contact.getShapeB()->getBody();
                if (!a->isDynamic() || !b->isDynamic()) return true;   // the enemy lands on the ground
                enemy->setVelocity(touch.enemy);
                hero->setVelocity(touch.hero);
                return ++hits > 0;
            };
            stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
            highest(enemy, 3, rate, [&] { enemy->setVelocity({-touch.speed, enemy->getVelocity().y}); });
            EXPECT_EQ(1, hits) << rate << " " << touch.enemy.x << " " << touch.enemy.y;
        }
}

/// In many survival games, each hit costs the hero a part of his life. Here, the world is seen from above.
TEST_F(Velocity, LetsEnemiesWhoJostleHitTheHeroAgainAndAgain)
{
    for (const int rate : {30, 60}) {
        begin();
        world().setGravity({});
        auto* hero = addHero(200);
        PhysicsBody* enemies[5];
        for (int i = 0; i < 5; ++i) {
            enemies[i] = PhysicsBody::createCircle(12, {1, 0, 0.5f});
            enemies[i]->setRotationEnable(false);
            enemies[i]->setContactTestBitmask(-1);
            add(enemies[i], {i % 2 == 0 ? 100.0f : -100, 200 + 30.0f * i});
        }
        int hits = 0;
        countContacts(hits);
        highest(hero, 10, rate, [&] {
            hero->setVelocity({});
            for (PhysicsBody* enemy : enemies) {
                const Vec2 path = hero->getPosition() - enemy->getPosition();
                enemy->setVelocity(path * (60 / path.length()));
            }
        });
        EXPECT_GT(hits, 150) << rate;
    }
}

/// Otherwise a game would play the sound of a hit again and again.
TEST_F(Velocity, KeepsAHeroInContactWithTheCrateThatHePushes)
{
    begin();
    auto *hero = addHero(10), *crate = PhysicsBody::createBox({20, 20}, {1, 0, 0.5f});
    crate->setContactTestBitmask(-1);
    add(crate, {40, 10});
    pass(10);   // until both stand
    int hits = 0;
    countContacts(hits);
    for (int frame = 0; frame < 120; ++frame) {
        if (hero->getVelocity().x < 120) hero->applyImpulse({10 * hero->getMass(), 0});
        pass(1);
    }
    EXPECT_EQ(1, hits);
    EXPECT_LT(100, crate->getPosition().x);
}

/// The world is seen from above, and the hero bounces off walls.
TEST_F(Velocity, KeepsAHeroWhoPullsACartInContactWithAWall)
{
    begin();
    world().setGravity({});
    auto *hero = addHero(100), *cart = addHero(70), *wall = PhysicsBody::createBox({20, 20});
    wall->setDynamic(false);
    wall->setContactTestBitmask(-1);
    add(wall, {100, 100});
    for (auto* body : {hero, wall}) body->getFirstShape()->setRestitution(0.5f);
    world().addJoint(PhysicsJointPin::construct(hero, cart, {0, 85}));
    int hits = 0;
    countContacts(hits);
    highest(hero, 3, 60, [hero] { hero->setVelocity({80, 0}); });
    EXPECT_EQ(1, hits);
}

TEST_F(Velocity, KeepsAHeroInContactWithTheBallThatHeDribbles)
{
    begin();
    auto *hero = addHero(10), *ball = PhysicsBody::createCircle(20, {1, 0, 0.5f});
    ball->setContactTestBitmask(-1);
    add(ball, {40, 20});
    pass(10);   // until both lie still
    int hits = 0;
    countContacts(hits);
    for (int frame = 0; frame < 300; ++frame) {
        hero->setVelocity({80, hero->getVelocity().y});
        pass(1);
    }
    EXPECT_TRUE(hits == 1 || hits == 2) << hits;
    EXPECT_NEAR(400, hero->getPosition().x, 20);
}

/// Many enemies turn round when they find that their velocity is zero, or points the other way.
TEST_F(Velocity, ShowsAHeroThatHeHasBouncedOffAWallOrACrate)
{
    for (const int rate : {30, 60, 144})
        for (const float speed : {60, 200, 230}) {
            begin();
            auto *hero = addHero(10), *obstacle = PhysicsBody::createBox({20, 20}, {1, 1, 0});
            hero->getFirstShape()->setRestitution(0.5f);
            obstacle->setRotationEnable(false);
            obstacle->setContactTestBitmask(-1);
            add(obstacle, {50, 10});
            int hits = 0;
            countContacts(hits);
            for (const bool isWall : {false, true}) {
                obstacle->setDynamic(!isWall);
                obstacle->getNode()->setPosition(50, 10);
                hero->getNode()->setPosition(0, 10);
                pass(2);
                hits = 0;
                while (hits == 0) {
                    hero->setVelocity({speed, hero->getVelocity().y});
                    pass(1, 1 / float(rate));
                }
                EXPECT_NEAR(speed * (isWall ? -0.5f : 0.25f), hero->getVelocity().x, 8) << speed << " " << rate;
                if (!isWall) { EXPECT_NEAR(speed * 0.75f, obstacle->getVelocity().x, 8) << speed << " " << rate; }
                for (int frame = 0; isWall && frame < 10; ++frame) {
                    hero->setVelocity({speed, hero->getVelocity().y});
                    pass(1, 1 / float(rate));
                }
                if (isWall) {
                    EXPECT_EQ(0, hero->getVelocity().x) << "pressed against the wall, " << speed << " " << rate;
                }
            }
        }
}

TEST_F(Velocity, LetsADroneHoverByImpulses)
{
    for (const int rate : {30, 60, 144}) {
        begin();
        auto* drone = PhysicsBody::createCircle(10);
        add(drone, {0, 100});
        for (int frame = 0; frame < 5 * rate; ++frame) {
            pass(1, 1 / float(rate));
            drone->applyImpulse({0, drone->getMass() * 900 / float(rate)});
        }
        EXPECT_NEAR(100, drone->getPosition().y, 0.5f) << rate;
    }
}

/// In many games, only a hero with this vertical speed may jump.
TEST_F(Velocity, IsExactlyZeroOnTheGround)
{
    begin();
    add(PhysicsBody::createEdgeSegment({-9000, 0}, {9000, 0}), {0, 10});   // its length leads to rounding errors
    auto* hero = PhysicsBody::createBox({30, 30}, {1, 0, 0});
    hero->setRotationEnable(false);
    add(hero, {0, 35});
    for (int frame = 0; frame < 120; ++frame) {
        pass(1);
        if (frame >= 60) { EXPECT_EQ(0, hero->getVelocity().y) << frame; }
        hero->setVelocity({100, hero->getVelocity().y});
    }
}

/// A contact function sets the velocity during a step, and gravity acts at the end of this step. So the hero rises less
/// high than after a jump that begins between two frames.
TEST_F(Velocity, ThrowsHeroesOffBouncePadsAsHighAsGamesExpect)
{
    constexpr float speed = 600, expected = 10 + speed * speed / 1800 - speed / 120;
    for (const int rate : {30, 60, 144})
        for (float height = 50; height < 100; height += 7) {
            begin();
            auto* hero = addHero(height);
            bool isThrown = false;
            auto* pad = EventListenerPhysicsContact::create();
            pad->onContactBegin = [&](PhysicsContact&) {
                jump(hero, speed);
                return isThrown = true;
            };
            stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(pad, 1);
            while (!isThrown) pass(1, 1 / float(rate));
            EXPECT_NEAR(expected, highest(hero, 1, rate), 3) << rate << ", from " << height;
        }
}

TEST_F(Velocity, LetsANewArrowStopAtTheWallInFrontOfIt)
{
    for (const int rate : {30, 60, 144})
        for (const float restitution : {0.0f, 0.5f}) {
            begin();
            auto *wall = PhysicsBody::createBox({20, 200}, {1, 1, 0}),
                 *arrow = PhysicsBody::createCircle(4, {1, restitution, 0});
            wall->setDynamic(false);
            add(wall, {28, 100});
            add(arrow, {0, 100});
            arrow->setVelocity({1800, 0});
            for (int frame = 0; frame < 2; ++frame) {
                pass(1, 1 / float(rate));
                EXPECT_LT(arrow->getPosition().x, 15) << rate << " " << restitution;
            }
            if (restitution == 0) { EXPECT_NEAR(14, arrow->getPosition().x, 1) << rate; }
        }
}

/// Games create bullets near the middle of the character that shoots.
TEST_F(Velocity, TakesABulletOutOfTheShooterBeforeTheyTouch)
{
    begin();
    auto* hero = addHero(11);
    pass(10);
    for (const float speed : {900, -900}) {
        auto* bullet = PhysicsBody::createCircle(3);
        bullet->setVelocity({speed, 0});
        add(bullet, {0, 14});
        pass(6);
        EXPECT_NEAR(speed / 10, bullet->getPosition().x, 0.1f);
        EXPECT_TRUE(near({0, 11}, hero->getPosition(), 0.2f));
    }
}

TEST_F(Velocity, LetsABulletOfASlowFrameHitAnEnemyNearby)
{
    begin();
    addHero(11);
    pass(10);
    auto* bullet = PhysicsBody::createCircle(3);
    bullet->setVelocity({1000, 0});
    add(bullet, {-70, 14});
    pass(1, 0.12f);
    pass(3);
    EXPECT_GT(0, bullet->getPosition().x);   // behind the enemy otherwise
}

/// As in pool: the ball leaves along the line between the centres.
TEST_F(Velocity, SendsABallThatIsHitHalfAwayAtTheRightAngle)
{
    for (const float speed : {300, 410, 520}) {
        begin();
        auto *cue = PhysicsBody::createCircle(10, {1, 1, 0}), *ball = PhysicsBody::createCircle(10, {1, 1, 0});
        for (PhysicsBody* each : {cue, ball}) each->setGravityEnable(false);
        add(cue, {-60, 100});
        add(ball, {0, 110});
        pass(1);
        cue->setVelocity({speed, 0});
        pass(30);
        const Vec2 path = ball->getPosition() - Vec2(0, 110);
        EXPECT_NEAR(30, std::atan2(path.y, path.x) * 57.2958f, 0.3f) << speed;
    }
}

/// Otherwise the ball would slow it down, and the script would drive it for more frames, and hit harder.
TEST_F(Velocity, TurnsAFlipperAsFarAsTheGameSaysWhateverLiesOnIt)
{
    begin();
    auto *pin = PhysicsBody::createCircle(2), *flipper = PhysicsBody::createBox({120, 20}, {1, 0, 0});
    pin->setDynamic(false);
    pin->setCollisionBitmask(0);
    add(pin, {0, 100});
    add(flipper, {50, 100});
    world().addJoint(PhysicsJointPin::construct(pin, flipper, {0, 100}));
    add(PhysicsBody::createCircle(10, {10, 0, 0}), {80, 120});
    for (int frame = 1; frame < 4; ++frame) {
        flipper->setAngularVelocity(10);
        pass(1);
        EXPECT_NEAR(-9.55f * float(frame), flipper->getRotation(), 2);
    }
}

/// Also if a script calls setVelocity(getVelocity()) in each frame, as it may do to limit the speed.
TEST_F(Velocity, KeepsABallBouncingAtTheSameHeight)
{
    for (const int rate : {30, 60, 144})
        for (const bool isSet : {false, true}) {
            begin();
            world().getAllBodies().front()->getFirstShape()->setRestitution(1);
            auto* ball = PhysicsBody::createCircle(10, {1, 1, 0});
            add(ball, {0, 300});
            const auto limit = [=] {
                if (isSet) ball->setVelocity(ball->getVelocity());
            };
            highest(ball, 30, rate, limit);
            EXPECT_NEAR(300, highest(ball, 2, rate, limit), 4) << rate << (isSet ? ", set" : "");
        }
}

TEST_F(Velocity, KeepsItsMomentumInCollisionsAndJoints)
{
    for (const int rate : {30, 60, 144})
        for (const bool isJoined : {false, true}) {
            begin();
            world().setGravity({});
            PhysicsBody* bodies[] = {
                PhysicsBody::createCircle(10, {1, 1, 0}), PhysicsBody::createCircle(10, {1, 1, 0})};
            for (PhysicsBody* body : bodies) {
                body->setRotationEnable(false);
                add(body, {body == bodies[0] ? 0.0f : 43, 100});
            }
            if (isJoined) world().addJoint(PhysicsJointFixed::construct(bodies[0], bodies[1], {20, 100}));
            bodies[0]->setVelocity({300, 0});
            for (int frame = 0; frame < rate; ++frame) {
                pass(1, 1 / float(rate));
                for (PhysicsBody* body : bodies) body->setVelocity(body->getVelocity());
            }
            EXPECT_NEAR(isJoined ? 150 : 0, bodies[0]->getVelocity().x, 2) << rate;
            EXPECT_NEAR(isJoined ? 150 : 300, bodies[1]->getVelocity().x, 2) << rate;
        }
}

TEST_F(Velocity, StopsAnArrowThatSticksToWhatItHits)
{
    begin();
    auto *arrow = addHero(100), *wall = addHero(100);
    wall->getNode()->setPosition(60, 100);
    wall->setDynamic(false);
    arrow->setVelocity({300, 0});
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [arrow](PhysicsContact&) {
        arrow->setVelocity({});
        arrow->setGravityEnable(false);
        return true;
    };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    pass(30);
    const Vec2 position = arrow->getPosition();
    pass(60);
    EXPECT_TRUE(near(position, arrow->getPosition(), 0.1f));
}

TEST_F(Velocity, StaysZeroWithStrongDamping)
{
    for (const int rate : {30, 60}) {
        begin();
        auto* body = PhysicsBody::createCircle(10);
        body->setLinearDamping(1000);
        add(body, {0, 100});
        pass(2 * rate, 1 / float(rate));
        EXPECT_NEAR(100, body->getPosition().y, 0.5f) << rate;
    }
}

/// A script may call setAngularVelocity(getAngularVelocity()) in each frame to limit the spin.
TEST_F(Velocity, DoesNotDriveAPendulumWhoseSpinIsSet)
{
    for (const int rate : {30, 60}) {
        begin();
        auto *pin = PhysicsBody::createCircle(2), *rod = PhysicsBody::createBox({100, 10}, {1, 0, 0});
        pin->setDynamic(false);
        pin->setCollisionBitmask(0);
        add(pin, {0, 200});
        add(rod, {50, 200});
        world().addJoint(PhysicsJointPin::construct(pin, rod, {0, 200}));
        const float height = highest(rod, 20, rate, [=] { rod->setAngularVelocity(rod->getAngularVelocity()); });
        EXPECT_NEAR(200, height, 1) << rate;
    }
}

}
