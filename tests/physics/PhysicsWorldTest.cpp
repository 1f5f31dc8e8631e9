#include "tests/physics/World.h"

namespace test {

class Space : public World {};

TEST_F(Space, StepsAtItsOwnRateAndSpeed)
{
    auto* body = addBox(0, 100);
    body->setGravityEnable(false);
    body->setVelocity({100, 0});
    world().setUpdateRate(2);
    world().setUpdateRate(0);
    world().setSpeed(3);
    world().setSpeed(-1);
    pass(1, 0.016f);
    EXPECT_EQ(0, body->getPosition().x);
    pass(1, 0.017f);
    EXPECT_NEAR(0.033f * 3 * 100, body->getPosition().x, 0.001f);
    world().setSpeed(0);
    pass(4);
    EXPECT_NEAR(0.033f * 3 * 100, body->getPosition().x, 0.001f);
}

TEST_F(Space, TakesEqualStepsWhateverFramesTake)
{
    const auto play = [this](std::initializer_list<float> frames) {
        stage.run(Scene::createWithPhysics());
        addGround();
        auto *box = addBox(100, 30), *other = addBox(105, 55);
        box->setVelocity({20, 0});
        for (int i = 0; i < 30; ++i)
            for (const float seconds : frames) {
                world().setSpeed(1 / 60.0 / double(seconds));
                pass(1, seconds);
            }
        return std::tuple(box->getPosition(), box->getRotation(), other->getPosition());
    };
    EXPECT_EQ(play({1 / 60.0f, 1 / 60.0f, 1 / 60.0f}), play({0.0161f, 0.0334f, 0.00713f}));
}

TEST_F(Space, LosesTimeOnlyInAFrameOfMoreThanTenSteps)
{
    auto* body = addBox(0, 100);
    body->setGravityEnable(false);
    body->setVelocity({100, 0});
    struct Case {
        int updateRate;
        float speed, frame, longest;   // the duration of a usual frame, and about the longest time that passes in one
        float timeScale = 1;           // 3 is fast forward
    };
    for (const auto& [updateRate, speed, frame, longest, timeScale] :
        {Case{1, 1, 0.016f, 1 / 6.0f}, Case{1, 0.5f, 0.016f, 1 / 6.0f}, Case{1, 5, 0.016f, 0.8f},
            Case{4, 1, 0.016f, 0.64f}, Case{1, 1, 0.2f, 2}, Case{1, 1, 0.016f, 0.5f, 3}}) {
        world().setUpdateRate(updateRate);
        world().setSpeed(speed);
        stage.director()->getScheduler()->setTimeScale(timeScale);
        const auto advance = [&](float lastFrame) {   // returns the time that has passed in the world
            const float before = body->getPosition().x;
            pass(updateRate - 1, frame);
            pass(1, lastFrame);
            return (body->getPosition().x - before) / 100;
        };
        for (int i = 0; i < 10; ++i) advance(frame);
        const float perFrame = timeScale * speed * frame, usual = updateRate * perFrame;
        for (const auto& [lastFrame, expected] : {std::pair(frame, usual), {frame * 6, usual + 5 * perFrame},
                 {frame, usual}, {3.0f, longest}, {frame, usual}})
            EXPECT_NEAR(expected, advance(lastFrame), lastFrame == 3 ? expected / 4 : 0.0001f)
                << updateRate << " " << speed << " " << frame << " " << timeScale;
    }
}

TEST_F(Space, KeepsPaceWithSlowFramesThatVary)
{
    auto* body = addBox(0, 100);
    body->setGravityEnable(false);
    body->setVelocity({100, 0});
    pass(1, 0.016f);
    float before = 0;
    for (int i = 0; i < 5; ++i) {
        before = body->getPosition().x;
        pass(1, 0.034f);
        pass(1, 0.066f);
    }
    EXPECT_NEAR(10, body->getPosition().x - before, 0.01f);
}

TEST_F(Space, GoesOnWhateverBecomesOfTheScenesOwnUpdates)
{
    auto* body = addBox(50, 100);
    const auto falls = [&] {
        const float before = body->getPosition().y;
        pass(10);
        return body->getPosition().y < before;
    };
    const RefPtr scene = stage.scene();
    scene->scheduleUpdate();
    scene->unscheduleUpdate();
    EXPECT_TRUE(falls());
    scene->pause();
    EXPECT_FALSE(falls());
    scene->resume();
    stage.run(Scene::create());
    EXPECT_FALSE(falls());
    stage.run(scene);
    EXPECT_TRUE(falls());
}

TEST_F(Space, MovesToTheNewSchedulerOfItsScene)
{
    const auto scheduler = makeRef<Scheduler>();
    auto* physics = Scene::createWithPhysics();
    auto* node = Node::create();
    node->setPhysicsBody(PhysicsBody::createCircle(5));
    physics->addChild(node);
    stage.run(physics);
    physics->setScheduler(scheduler);
    stage.step();
    const float height = node->getPositionY();
    stage.steps(3);
    EXPECT_EQ(height, node->getPositionY());
    for (int i = 0; i < 3; ++i) scheduler->update(0.1f);
    EXPECT_GT(height, node->getPositionY());
}

TEST_F(Space, ContainsTheBodiesOfAllNodesInItsScene)
{
    auto* physics = Scene::createWithPhysics();
    auto *parent = Node::create(), *child = Node::create();
    auto* body = PhysicsBody::create();
    parent->setPosition(10, 20);
    parent->setRotation(30);
    parent->addChild(child);
    child->setPhysicsBody(body);
    child->setAnchorPoint({0, 0});
    EXPECT_EQ(Vec2::ANCHOR_MIDDLE, child->getAnchorPoint());

    physics->addChild(parent);
    EXPECT_EQ(physics->getPhysicsWorld(), body->getWorld());
    EXPECT_EQ(Vec2(10, 20), body->getPosition());
    EXPECT_NEAR(30, body->getRotation(), 1e-3f);
    child->setPhysicsBody(PhysicsBody::create());
    EXPECT_EQ(physics->getPhysicsWorld(), child->getPhysicsBody()->getWorld());

    parent->removeFromParent();
    EXPECT_TRUE(physics->getPhysicsWorld()->getAllBodies().empty());

    auto *grandparent = Node::create(), *stepparent = Node::create();
    physics->addChild(grandparent);
    grandparent->addChild(stepparent);
    stepparent->addChild(child);
    EXPECT_EQ(1, physics->getPhysicsWorld()->getAllBodies().size());
    grandparent->removeFromParent();
    EXPECT_TRUE(physics->getPhysicsWorld()->getAllBodies().empty());
}

/// A jump, a rope that swings down, and a tower on a slow machine, as on the computer of the game's author.
TEST_F(Space, PlaysTheSameAtEachFrameRate)
{
    struct Result {
        float jump = 0, rope = 0;
        Vec2 tower;
    };
    const auto play = [this](int rate) {
        stage.run(Scene::createWithPhysics());
        world().setGravity({0, -900});
        addGround();
        auto *hero = addBox(-100, 11), *last = addBox(300, 400, 4);
        last->setDynamic(false);
        for (int i = 1; i <= 8; ++i) {
            auto* link = PhysicsBody::createBox({i < 8 ? 20.0f : 40.0f, i < 8 ? 4.0f : 40.0f});
            add(link, {300 + 20.0f * float(i), 400});
            auto* pin = PhysicsJointPin::construct(last, link, {290 + 20 * float(i), 400});
            pin->setCollisionEnable(false);
            world().addJoint(pin);
            last = link;
        }
        for (int i = 0; i < 6; ++i) addBox(100, 26 + 50 * float(i), 50);
        PhysicsBody* top = world().getAllBodies().back();
        pass(rate, 1 / float(rate));
        hero->setVelocity({0, 600});
        Result result;
        for (int frame = 0; frame < 40 * rate; ++frame) {
            pass(1, 1 / float(rate));
            result.jump = std::max(result.jump, hero->getPosition().y);
            result.rope = std::max(result.rope, last->getPosition().distance({300, 400}));
        }
        result.tower = top->getPosition();
        return result;
    };
    for (const int rate : {20, 30, 60, 144}) {
        const auto [jump, rope, tower] = play(rate);
        EXPECT_NEAR(11 + 600 * 600 / 1800 + 600 / 120, jump, 1) << rate;   // in steps of 1/60 s, as games were tuned
        EXPECT_NEAR(160, rope, 2) << rate;
        EXPECT_TRUE(near({100, 276}, tower, 2)) << rate;
    }
}

TEST_F(Space, LetsATowerStandStillInUnevenFrames)
{
    world().setGravity({0, -900});
    addGround();
    const auto play = [this](int seconds) {   // returns the highest speed of the top box
        float fastest = 0;
        for (int i = 0; i < 60 * seconds; ++i) {
            pass(1, i % 60 == 0 ? 0.0247f : i % 60 == 1 ? 0.0087f : 1 / 60.0f);   // one late frame in each second
            fastest = std::max(fastest, world().getAllBodies().back()->getVelocity().length());
        }
        return fastest;
    };
    for (int i = 0; i < 8; ++i) addBox(100 + float(i % 3), 31 + 60 * float(i), 60);
    play(40);
    EXPECT_LT(play(5), 5);
    EXPECT_TRUE(near({101, 450}, world().getAllBodies().back()->getPosition(), 3));
}

TEST_F(Space, LetsAHeapLieStillInUnevenFrames)
{
    world().setGravity({0, -900});
    add(PhysicsBody::createEdgeBox({300, 400}), {0, 200});
    for (int i = 0; i < 60; ++i) {
        auto* ball = PhysicsBody::createCircle(12, {1, 0, 0.5f});
        ball->setContactTestBitmask(-1);
        add(ball, {27.0f * float(i % 10) - 120, 27.0f * float(i / 10) + 15});
    }
    int hits = 0;
    countContacts(hits);
    for (int i = 0; i < 400; ++i) {
        if (i == 300) hits = 0;   // the heap has come to rest
        pass(1, i % 2 ? 0.013f : 0.02f);
    }
    EXPECT_LT(hits, 10);
}

TEST_F(Space, FindsBodiesByTag)
{
    auto *first = addBox(20, 100), *second = addBox(80, 100);
    first->setTag(5);
    second->setTag(5);
    EXPECT_EQ(first, world().getBody(5));
    world().removeBody(5);
    EXPECT_EQ(second, world().getBody(5));
    EXPECT_EQ(1, world().getAllBodies().size());
    world().removeBody(6);
    world().removeAllBodies();
    EXPECT_EQ(nullptr, second->getWorld());
    EXPECT_EQ(nullptr, world().getShape({80, 100}));
}

TEST_F(Space, AnswersWhatIsWhere)
{
    PhysicsShape* boxes[3];
    for (int i = 0; i < 3; ++i) boxes[i] = addBox(30 + 50 * i, 100)->getFirstShape();
    std::vector<PhysicsShape*> found;
    int limit = 100;
    auto collect = [&](PhysicsWorld& from, PhysicsShape& shape) {
        EXPECT_EQ(&world(), &from);
        found.push_back(&shape);
        return int(found.size()) < limit;
    };
    auto collectHit = [&](PhysicsWorld& from, const PhysicsRayCastInfo& hit) {
        if (hit.shape == boxes[1]) {
            EXPECT_TRUE(near({70, 100}, hit.contact));
            EXPECT_TRUE(near({-1, 0}, hit.normal));
            EXPECT_NEAR(0.7f, hit.fraction, 0.001f);
        }
        return collect(from, *hit.shape);
    };
    auto count = [&](auto query) {
        found.clear();
        query();
        return found.size();
    };
    EXPECT_EQ(2u, count([&] { world().rayCast(collectHit, {0, 100}, {100, 100}); }));
    EXPECT_EQ(2u, count([&] { world().queryRect(collect, {0, 100, 75, 50}); }));
    EXPECT_EQ(1u, count([&] { world().queryPoint(collect, {85, 105}); }));
    EXPECT_EQ(boxes[1], found[0]);
    EXPECT_EQ(0u, count([&] { world().queryPoint(collect, {55, 100}); }));
    limit = 1;
    EXPECT_EQ(1u, count([&] { world().rayCast(collectHit, {0, 100}, {200, 100}); }));
    EXPECT_EQ(1u, count([&] { world().queryRect(collect, {0, 0, 200, 200}); }));
    world().queryRect(nullptr, {0, 0, 200, 200});

    world().queryRect(
        [](auto& world, auto& shape) { return world.removeBody(shape.getBody()), true; }, {0, 0, 90, 200});
    EXPECT_EQ(1, world().getAllBodies().size());
    EXPECT_EQ(nullptr, world().getShape({30, 100}));
}

TEST_F(Space, TellsTheNearestHitOfARayFirst)
{
    for (const float x : {100, 40, 160, 130, 70}) addBox(x, 100)->setDynamic(x > 100);
    for (const float end : {0, 200}) {
        std::vector<float> ways;
        const auto note = [&](auto&, const PhysicsRayCastInfo& hit) {
            ways.push_back(std::abs(hit.shape->getBody()->getPosition().x - hit.start.x));
            return ways.size() < 4;
        };
        world().rayCast(note, {200 - end, 100}, {end, 100});
        EXPECT_EQ((std::vector<float>{40, 70, 100, 130}), ways);
    }

    // A slope behind a box, with a bounding box that begins before it.
    world().removeAllBodies();
    const PhysicsBody *box = addBox(100, 100), *hit = nullptr;
    add(PhysicsBody::createEdgeSegment({20, 200}, {180, 60}), {0, 0});
    const auto keep = [&](auto&, const PhysicsRayCastInfo& info) {
        hit = info.shape->getBody();
        return false;
    };
    world().rayCast(keep, {0, 100}, {200, 100});
    EXPECT_EQ(box, hit);
}

TEST_F(Space, ReportsTheNormalOfAnEdgeOnWhichARayBegins)
{
    add(PhysicsBody::createCircle(10), {50, 100});
    addBox(100, 100);
    for (const float x : {50, 100}) {
        int count = 0;
        const auto check = [&](auto&, const PhysicsRayCastInfo& hit) {
            EXPECT_TRUE(near({0, 1}, hit.normal)) << x;
            return ++count;
        };
        world().rayCast(check, {x, 110}, {x, 90});
        EXPECT_EQ(1, count);
    }
}

TEST_F(Space, TellsTheTopmostOfStillCardsFirst)
{
    for (int i = 0; i < 10; ++i) addBox(100 + 3.0f * i, 100, 60)->setDynamic(false);
    EXPECT_EQ(world().getAllBodies().back()->getFirstShape(), world().getShapes({110, 100}).front());
}

TEST_F(Space, ShowsItselfToDevelopers)
{
    auto *box = addBox(50, 100), *shelf = addBox(150, 100);
    for (auto* body : {box, shelf}) body->setDynamic(false);
    shelf->setEnable(false);
    world().addJoint(PhysicsJointDistance::construct(box, shelf, {}, {}));
    world().setDebugDrawMask(PhysicsWorld::DEBUGDRAW_SHAPE);
    stage.step();
    EXPECT_EQ(255, stage.pixel(40, 100).r);
    EXPECT_NEAR(77, stage.pixel(50, 100).r, 2);
    EXPECT_EQ(Color4B::BLACK, stage.pixel(150, 100));

    shelf->setEnable(true);
    box->setDynamic(true);
    box->setGravityEnable(false);
    world().setDebugDrawMask(PhysicsWorld::DEBUGDRAW_JOINT);
    stage.step();
    EXPECT_EQ(Color4B::BLUE, stage.pixel(100, 100));
    EXPECT_EQ(255, stage.pixel(48, 100).g);
    EXPECT_EQ(Color4B::BLACK, stage.pixel(40, 105));
    auto children = stage.scene()->getChildrenCount();
    world().setDebugDrawMask(PhysicsWorld::DEBUGDRAW_NONE);
    EXPECT_EQ(children - 1, stage.scene()->getChildrenCount());
}

}
