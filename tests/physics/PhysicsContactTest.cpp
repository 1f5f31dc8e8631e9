#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/scene/director/TransitionScene.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/physics/World.h"

namespace test {

class Contact : public World {
protected:
    Contact()
    {
        world().setGravity({});
        a = addBox(50, 100), b = addBox(100, 100);
        for (auto* body : {a, b}) body->setContactTestBitmask(-1);
        a->setVelocity({100, 0});   // touches b after 18 steps
    }

    EventListenerPhysicsContact* listen(EventListenerPhysicsContact* listener = EventListenerPhysicsContact::create())
    {
        listener->onContactBegin = [this](PhysicsContact& contact) {
            ++begun;
            return tell(contact, PhysicsContact::EventCode::BEGIN, letCollide);
        };
        listener->onContactPreSolve = [this](PhysicsContact& contact, PhysicsContactPreSolve& solve) {
            if (preSolve) preSolve(solve);
            return tell(contact, PhysicsContact::EventCode::PRESOLVE, letTouch);
        };
        listener->onContactPostSolve = [this](PhysicsContact& contact, const PhysicsContactPostSolve&) {
            tell(contact, PhysicsContact::EventCode::POSTSOLVE);
        };
        listener->onContactSeparate = [this](PhysicsContact& contact) {
            tell(contact, PhysicsContact::EventCode::SEPARATE);
        };
        stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
        return listener;
    }
    bool tell(const PhysicsContact& contact, PhysicsContact::EventCode code, bool answer = true)
    {
        EXPECT_EQ(code, contact.getEventCode());
        char sign = " bops"[int(code)];
        if (phases.empty() || phases.back() != sign) phases += sign;
        return answer;
    }
    bool passed() { return a->getVelocity().x > 99; }

    static constexpr Rect all{-1000, -1000, 2000, 2000};
    PhysicsBody *a, *b;
    bool letCollide = true, letTouch = true;   // the results of the listener for "begin" and "presolve"
    int begun = 0;
    std::string phases;   // the events in order, without repetitions: b(egin), pres(o)lve, (p)ostsolve, (s)eparate
    std::function<void(PhysicsContactPreSolve&)> preSolve;
};

TEST_F(Contact, HasPhases)
{
    auto* listener = listen();
    auto begin = listener->onContactBegin;
    listener->onContactBegin = [&](PhysicsContact& contact) {
        const PhysicsContactData* data = contact.getContactData();
        EXPECT_EQ(nullptr, contact.getPreContactData());
        EXPECT_EQ(2, data->count);
        EXPECT_NEAR(90, data->points[0].x, 2);
        bool first = contact.getShapeA()->getBody() == a;
        EXPECT_TRUE(near({first ? 1.0f : -1.0f, 0}, data->normal));
        return begin(contact);
    };
    pass(60);
    EXPECT_EQ("bops", phases);
    EXPECT_FALSE(passed());
}

TEST_F(Contact, LetsItsListenerRaiseALift)
{
    listen();
    world().setGravity({0, -500});
    PhysicsBody *lift = a, *box = b;
    lift->setDynamic(false);
    box->setPosition({50, 120});
    preSolve = [&](auto&) { lift->getNode()->setPositionY(lift->getNode()->getPositionY() + 2); };
    pass(60);
    EXPECT_GT(lift->getPosition().y, 140);
    EXPECT_NEAR(lift->getPosition().y + 20, box->getPosition().y, 2);
}

// A listener can let heroes through a platform from below by comparing the positions of their nodes.
TEST_F(Contact, ShowsALiftOnItsWayInFastForward)
{
    listen();
    world().setGravity({0, -1});
    PhysicsBody *lift = a, *box = b;
    lift->setDynamic(false);
    lift->setPosition({50, 100});
    box->setPosition({50, 120});
    float lowest = 1000;
    preSolve = [&](auto&) {
        const float height = lift->getNode()->getPositionY();
        EXPECT_EQ(lift->getPosition().y, height);
        lowest = std::min(lowest, height);
    };
    stage.director()->getScheduler()->setTimeScale(3);
    pass(2);
    lowest = 1000;
    lift->getNode()->setPositionY(106);
    pass(1);
    EXPECT_NEAR(100.5f, lowest, 0.01f);   // a short step after 100
    EXPECT_EQ(106, lift->getNode()->getPositionY());
}

TEST_F(Contact, LetsItsListenerMoveALiftOnItsWay)
{
    listen();
    world().setGravity({0, -1});
    a->setDynamic(false);
    Node* lift = a->getNode();
    stage.director()->getScheduler()->setTimeScale(3);
    for (const bool isPlaced : {false, true}) {
        a->setPosition({50, 100});
        b->setPosition({50, 120});
        b->setVelocity({});
        pass(2);
        preSolve = [&](auto&) {
            lift->setPositionY(isPlaced ? 132 : lift->getPositionY() + 0.1f);
            preSolve = nullptr;
        };
        lift->setPositionY(106);
        pass(1);
        EXPECT_NEAR(isPlaced ? 132 : 106.1f, lift->getPositionY(), 0.01f);
    }
}

TEST_F(Contact, HappensBetweenStaticBodiesThatTheGameMoves)
{
    listen();
    for (auto* body : {a, b}) body->setDynamic(false);
    for (float x : {90, 50}) {
        a->getNode()->setPosition(x, 100);
        pass(2);
        EXPECT_TRUE(near({x, 100}, a->getPosition()));
    }
    EXPECT_EQ("bos", phases);
}

TEST_F(Contact, BeginsOnceWhateverMasksBecomeOfWhatTheGameMoves)
{
    listen();
    for (const int others : {0, 500}) {
        SCOPED_TRACE(others);
        stage.run(Scene::createWithPhysics());
        for (int i = 0; i < others; ++i) addBox(30.0f * i, -500)->setDynamic(false);
        PhysicsBody *ship = PhysicsBody::createCircle(10), *rock = PhysicsBody::createCircle(10);
        for (auto* body : {ship, rock}) {
            body->setDynamic(false);
            body->setCategoryBitmask(body == ship ? 1 : 2);
            body->setContactTestBitmask(body == ship ? 2 : 1);
            add(body, {body == ship ? 50.0f : 100.0f, 100});
        }
        begun = 0;
        for (int i = 0; i < 30; ++i) {
            ship->getNode()->setPosition(70 + i, 100);
            rock->getNode()->setPosition(100, 100 + i / 10.0f);
            // The rock is harmless for 7 frames.
            if (i == 15 || i == 22) rock->setCategoryBitmask(i == 15 ? 4 : 2);
            pass(1);
        }
        EXPECT_EQ(1, begun);
    }
}

TEST_F(Contact, BeginsInAFullWorldWhenATrapThatStandsStillIsArmed)
{
    listen();
    for (int i = 0; i < 500; ++i) addBox(30.0f * i, -500)->setDynamic(false);
    PhysicsBody *trap = PhysicsBody::createCircle(10), *post = PhysicsBody::createCircle(10);
    for (auto* body : {trap, post}) {
        body->setDynamic(false);
        body->setCategoryBitmask(body == trap ? 4 : 2);
        body->setContactTestBitmask(body == trap ? 2 : 1);
        add(body, {50, 50});
    }
    pass(2);
    EXPECT_EQ(0, begun);
    trap->setCategoryBitmask(1);
    pass(2);
    EXPECT_EQ(1, begun);
}

TEST_F(Contact, LetsTheGameReactBeforeTheNextOneInASlowFrame)
{
    listen();
    letCollide = false;
    addBox(121, 100)->setContactTestBitmask(-1);
    a->setVelocity({400, 0});
    pass(1);
    pass(1, 0.15f);   // long enough to reach both boxes
    EXPECT_EQ(1, begun);
    pass(10);
    EXPECT_EQ(2, begun);
    EXPECT_NEAR(50 + 400 * (0.15f + 11 / 60.0f), a->getPosition().x, 0.01f);   // the body makes up for the time
}

TEST_F(Contact, LetsTheGameRemoveABulletBeforeTheNextOneAt30FramesASecond)
{
    listen();
    letCollide = false;
    a->setVelocity({});
    for (int i = 0; i < 5; ++i) addBox(330 + 21.0f * i, 0)->setContactTestBitmask(-1);
    pass(1, 1 / 30.0f);
    for (int shot = 0; shot < 10; ++shot) {
        auto* bullet = PhysicsBody::createCircle(3);
        bullet->setContactTestBitmask(-1);
        add(bullet, {4.0f * shot, 0});
        bullet->setVelocity({1200, 0});
        for (begun = 0; begun == 0;) pass(1, 1 / 30.0f);
        EXPECT_EQ(1, begun) << shot;
        bullet->getNode()->removeFromParent();
    }
}

TEST_F(Contact, DoesNotSlowAShotThatPassesATriggerInEachFrame)
{
    listen();
    for (int i = 0; i < 100; ++i) {
        auto* trigger = PhysicsBody::createBox({4, 30});
        trigger->setDynamic(false);
        trigger->setContactTestBitmask(-1);
        trigger->setCollisionBitmask(0);
        add(trigger, {1000 + 10.0f * float(i), 0});
    }
    auto* shot = PhysicsBody::createCircle(3);
    shot->setContactTestBitmask(-1);
    add(shot, {950, 0});
    shot->setVelocity({1000, 0});
    pass(60);
    EXPECT_NEAR(1950, shot->getPosition().x, 1000 / 60.0f);   // up to a frame late
}

TEST_F(Contact, DoesNotDelayAHeroWithASmallSensor)
{
    listen();
    letCollide = false;
    a->addShape(PhysicsShapeCircle::create(1))->setCollisionBitmask(0);
    a->setVelocity({660, 0});
    for (int frame = 1; frame < 10; ++frame) {
        pass(1);
        EXPECT_NEAR(50 + 11 * frame, a->getPosition().x, 0.1f) << frame;
    }
}

TEST_F(Contact, LetsAGameUseABulletAgainAfterAHit)
{
    a->setVelocity({});
    const RefPtr bullet = PhysicsBody::createCircle(3);
    const RefPtr node = add(bullet, {150, 100});
    bullet->setContactTestBitmask(-1);
    listen()->onContactBegin = [&](const PhysicsContact&) {
        node->removeFromParent();
        return false;
    };
    bullet->setVelocity({-1500, 0});
    pass(3);   // into b
    EXPECT_EQ(nullptr, node->getParent());
    node->setPosition(100, 100);   // within b, which it leaves before contacts are found
    bullet->setVelocity({-1500, 0});
    stage.scene()->addChild(node);
    pass(1);
    EXPECT_EQ(75, node->getPositionX());
}

TEST_F(Contact, LetsAGameUseABallAgainAfterABounce)
{
    a->setRotationEnable(false);
    b->setDynamic(false);
    for (auto* body : {a, b}) body->getFirstShape()->setRestitution(1);
    const RefPtr ball = a->getNode();
    int hits = 0;
    listen()->onContactPostSolve = [&](auto&&...) {
        if (++hits == 2) ball->removeFromParent();
    };
    for (; ball->getParent(); pass(1)) a->setVelocity({600, 0});
    ball->setPosition(0, 0);
    a->setVelocity({60, 0});
    stage.scene()->addChild(ball);
    pass(2);
    EXPECT_NEAR(2, ball->getPositionX(), 0.01f);
}

TEST_F(Contact, SurvivesAWildFrictionInALevelThatScrolls)
{
    listen();
    preSolve = [](PhysicsContactPreSolve& solve) {
        solve.setFriction(-300);   // the velocity soon isn't a number any more
        solve.setSurfaceVelocity({50, 0});
    };
    world().setGravity({0, -900});
    b->setDynamic(false);
    a->getNode()->setPosition(100, 120);
    for (int i = 0; i < 100; ++i) {
        for (PhysicsBody* body : {a, b}) body->getNode()->setPositionY(body->getNode()->getPositionY() - 1);
        pass(1);
    }
    EXPECT_EQ(0, b->getPosition().y);
}

TEST_F(Contact, LetsTheGameReactBeforeNewBodiesTakePart)
{
    const auto addAnother = [&] {
        auto* body = addBox(100, 100);
        body->setContactTestBitmask(-1);
        return body;
    };
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [&](auto&&...) { return ++begun < 100 && addAnother(); };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    addAnother();
    pass(1);
    EXPECT_EQ(1, begun);
    pass(1);
    EXPECT_GT(begun, 1);
}

TEST_F(Contact, KeepsStepsShortAfterASlowFrameAlsoIfOneBeginsInEachFrame)
{
    listen();
    add(PhysicsBody::createEdgeSegment({0, 200}, {0, 2000}), {200, 0});
    std::vector<PhysicsBody*> balls;
    for (int i = 0; i < 40; ++i) {
        balls.push_back(PhysicsBody::createCircle(10));
        add(balls.back(), {185 - 1.5f * i, 200 + 30.0f * i});
        balls.back()->setVelocity({200, 0});
    }
    pass(1);
    for (int i = 0; i < 20; ++i) {
        addBox(100, 100)->setContactTestBitmask(-1);
        pass(1, i == 0 ? 0.15f : 1 / 60.0f);
    }
    EXPECT_GE(begun, 20);
    for (const PhysicsBody* ball : balls) EXPECT_LT(ball->getPosition().x, 200);
}

TEST_F(Contact, NamesTheShapesInTheSameOrderEachTime)
{
    std::vector<PhysicsShape*> firsts;
    listen()->onContactBegin = [&](PhysicsContact& contact) {
        firsts.push_back(contact.getShapeA());
        return true;
    };
    stage.run(Scene::createWithPhysics());
    world().setGravity({});
    PhysicsBody* hero = addBox(0, 100);
    hero->setContactTestBitmask(2);
    hero->setVelocity({120, 0});
    for (int i = 1; i <= 12; ++i) {
        PhysicsBody* coin = addBox(50.0f * i, 100);
        coin->setDynamic(false);
        coin->setCategoryBitmask(2);
        coin->setContactTestBitmask(1);
        coin->setCollisionBitmask(0);
    }
    pass(330);
    EXPECT_EQ(std::vector(12, hero->getFirstShape()), firsts);
}

TEST_F(Contact, GoesByTheMasksAsTheyWereWhenItBegan)
{
    listen()->onContactBegin = [&](PhysicsContact&) {
        a->setCollisionBitmask(0);
        return true;
    };
    pass(60);
    EXPECT_FALSE(passed());
}

TEST_F(Contact, CanBeRefused)
{
    listen();
    letCollide = false;
    pass(60);
    EXPECT_EQ("bs", phases);
    EXPECT_TRUE(passed());
}

TEST_F(Contact, CanBeIgnoredOrChangedBeforeItIsSolved)
{
    listen();
    preSolve = [](PhysicsContactPreSolve& solve) { solve.ignore(); };
    pass(60);
    EXPECT_EQ("bos", phases);
    EXPECT_TRUE(passed());

    a->getNode()->setPosition(50, 100);
    preSolve = [](PhysicsContactPreSolve& solve) {
        EXPECT_EQ(0.25f, solve.getRestitution());
        solve.setRestitution(1);
    };
    pass(60);
    EXPECT_NEAR(0, a->getVelocity().x, 0.1f);   // the other body has all of the velocity
    EXPECT_NEAR(100, b->getVelocity().x, 0.1f);
}

/// A spike that takes a life point in each call must not take more of them on slow machines, or with shorter steps.
TEST_F(Contact, AsksListenersOnceInAFrameAndKeepsWhatTheySet)
{
    for (const float seconds : {1 / 144.0f, 1 / 60.0f, 1 / 30.0f}) {
        stage.run(Scene::createWithPhysics());
        addGround()->setContactTestBitmask(-1);
        auto* box = addBox(100, 11);
        box->setContactTestBitmask(-1);
        listen();
        int calls = 0;
        preSolve = [&](PhysicsContactPreSolve& solve) {
            ++calls;
            solve.setFriction(0);
        };
        pass(10, seconds);
        box->setVelocity({100, 0});
        calls = 0;
        pass(20, seconds);
        EXPECT_EQ(20, calls) << seconds;
        EXPECT_NEAR(100, box->getVelocity().x, 0.1f) << seconds << ": it slides without friction";
        stage.director()->getEventDispatcher()->removeAllEventListeners();
    }
}

/// Many scripts note in both functions whether a hero is on the ground, and look at that once in a frame.
TEST_F(Contact, IsSeenInOneFrameAtLeastHoweverShortItIs)
{
    listen();
    addGround()->setContactTestBitmask(-1);
    auto* ball = PhysicsBody::createCircle(10, {1, 2, 0});
    ball->setContactTestBitmask(-1);
    add(ball, {-100, 50});
    ball->setVelocity({0, -600});
    int seen = 0;
    for (int frame = 0; frame < 10; ++frame) {
        pass(1);
        seen += !phases.empty() && phases.back() != 's';
    }
    EXPECT_EQ(1, begun);
    EXPECT_EQ(1, seen);
    EXPECT_EQ('s', phases.back());
}

/// Many scripts note in `begin` and `separate` whether a hero is on the ground. If the end of the last tile came after
/// the begin of the next one, he could never jump.
TEST_F(Contact, EndsBeforeTheNextOneBeginsOnTiles)
{
    world().setGravity({0, -900});
    for (int i = 0; i < 20; ++i) {
        auto* tile = PhysicsBody::createBox({32, 32});
        tile->setDynamic(false);
        tile->setContactTestBitmask(-1);
        add(tile, {32.0f * i, -16});
    }
    auto* hero = PhysicsBody::createBox({30, 40}, {1, 0, 0.5f});
    hero->setRotationEnable(false);
    hero->setContactTestBitmask(-1);
    add(hero, {0, 20});
    for (const PhysicsBody* body : {a, b}) body->getNode()->removeFromParent();
    bool isOnGround = false;
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [&](auto&&...) { return isOnGround = true; };
    listener->onContactSeparate = [&](auto&&...) { isOnGround = false; };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    int framesOnGround = 0;
    for (int frame = 0; frame < 100; ++frame) {
        hero->setVelocity({100, hero->getVelocity().y});
        pass(1);
        framesOnGround += isOnGround;
    }
    EXPECT_GT(framesOnGround, 85);
}

/// A ball that rattles between two bumpers scores again and again, but not several times in a frame. A body that only
/// trembles between others, as in a heap, makes no sounds.
TEST_F(Contact, BeginsAgainAndAgainIfABallRattles)
{
    listen();
    a->setVelocity({});
    const PhysicsMaterial rubber{1, 1, 0};
    for (const auto& [speed, space, hits] : {std::tuple{900, 4.0f, 40}, {50, 0.2f, 3}}) {
        begun = 0;
        PhysicsBody* walls[] = {PhysicsBody::createEdgeSegment({-210, -100}, {-210, 100}, rubber, 0),
            PhysicsBody::createEdgeSegment({space - 190, -100}, {space - 190, 100}, rubber, 0)};
        auto* ball = PhysicsBody::createCircle(10, rubber);
        for (PhysicsBody* body : {walls[0], walls[1], ball}) {
            body->setContactTestBitmask(-1);
            add(body, body == ball ? Vec2(space / 2 - 200, 0) : Vec2());
        }
        ball->setVelocity({float(speed), 0});
        pass(60);
        EXPECT_NEAR(hits, begun, 10) << speed;   // the ball has hit the walls more than 200 times
        EXPECT_NEAR(speed, ball->getVelocity().length(), 1);
        ball->getNode()->setPosition(space / 2 - 200, 0);
        ball->setVelocity({});
        pass(2);
        EXPECT_EQ('s', phases.back()) << "the contact ends when the ball has stopped between the walls, " << speed;
        for (PhysicsBody* body : {walls[0], walls[1], ball}) body->getNode()->removeFromParent();
    }
}

/// For example, a hero jumps through a ledge, and his feet are above it for less than a frame. He has to land on it.
TEST_F(Contact, AsksListenersAgainIfTheShapesPartForLessThanAFrame)
{
    world().setGravity({0, -9000});
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactPreSolve = [](PhysicsContact& contact, auto&&...) {
        const PhysicsBody *a = contact.getShapeA()->getBody(), *b = contact.getShapeB()->getBody();
        return (a->isDynamic() ? a : b)->getVelocity().y <= 0;
    };
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    auto* ledge = PhysicsBody::createBox({20000, 10});
    ledge->setDynamic(false);
    ledge->setContactTestBitmask(-1);
    add(ledge, {0, 295});
    std::vector<PhysicsBody*> heroes;   // in the ledge; they rise to above its top or to some points below
    for (int i = 0; i < 60; ++i) {
        heroes.push_back(PhysicsBody::createCircle(18, {1, 0, 0.5f}));
        heroes.back()->setRotationEnable(false);
        heroes.back()->setContactTestBitmask(-1);
        add(heroes.back(), {50.0f * i, 310});
        heroes.back()->setVelocity({0, 300 + 2.0f * i});
    }
    pass(20);
    for (const PhysicsBody* hero : heroes) EXPECT_GT(hero->getPosition().y, 300);
}

/// If a script removes a body during a contact, onContactSeparate is still called, and gets both bodies and nodes.
TEST_F(Contact, EndsAtTheLatestWhenABodyLeaves)
{
    int ended = 0;
    listen()->onContactSeparate = [&](PhysicsContact& contact) {
        ++ended;
        for (const auto* shape : {contact.getShapeA(), contact.getShapeB()})
            EXPECT_NE(nullptr, shape->getBody()->getNode());
    };
    addGround()->setContactTestBitmask(-1);
    auto* ball = PhysicsBody::createCircle(10, {1, 2, 0});
    ball->setContactTestBitmask(-1);
    add(ball, {-100, 45});
    ball->setVelocity({0, -600});
    while (begun == 0) pass(1);
    EXPECT_GT(ball->getVelocity().y, 0) << "it has already left the ground";
    EXPECT_EQ(0, ended);
    ball->getNode()->removeFromParent();
    EXPECT_EQ(1, ended);
}

TEST_F(Contact, HasNoEffectIfTheListenerRefusesItBeforeItIsSolved)
{
    listen();
    letTouch = false;
    pass(60);
    EXPECT_TRUE(passed());
}

TEST_F(Contact, TheLastListenerDecides)
{
    listen();
    letCollide = false;
    auto* silent = EventListenerPhysicsContact::create();
    silent->onContactSeparate = [](PhysicsContact&) {};
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(silent, 2);
    pass(60);
    EXPECT_FALSE(passed());
}

TEST_F(Contact, MasksAndGroupsDecide)
{
    struct {
        int categoryA, collisionA, testA, groupA, categoryB, collisionB, testB, groupB;
        bool collide, reported;
    } const cases[] = {
        {-1, -1, 0, 0, -1, -1, 0, 0, true, false},   // the defaults
        {-1, -1, -1, 0, -1, -1, 0, 0, true, false},
        {1, 2, 2, 0, 2, 1, 1, 0, true, true},
        {1, 2, 2, 0, 2, 2, 1, 0, false, true},
        {1, 1, 1, 0, 2, 2, 2, 0, false, false},
        {1, 0, 0, 5, 2, 0, 0, 5, true, false},
        {1, 0, 0, 5, 2, 0, 0, 6, false, false},
        {-1, -1, -1, -5, -1, -1, -1, -5, false, false},
    };
    listen();
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        a->getNode()->setPosition(50, 100);
        b->getNode()->setPosition(100, 100);
        pass(5);
        a->setVelocity({100, 0});
        b->setVelocity({});
        a->setCategoryBitmask(c.categoryA), a->setCollisionBitmask(c.collisionA), a->setContactTestBitmask(c.testA);
        b->setCategoryBitmask(c.categoryB), b->setCollisionBitmask(c.collisionB), b->setContactTestBitmask(c.testB);
        a->setGroup(c.groupA), b->setGroup(c.groupB);
        begun = 0;
        pass(30);
        EXPECT_EQ(c.collide, !passed());
        EXPECT_EQ(c.reported, begun > 0);
    }
}

TEST_F(Contact, ListenersHearOnlyOfTheirs)
{
    auto* other = addBox(0, 0);
    b->setGroup(3);
    auto *shapeA = a->getFirstShape(), *shapeB = b->getFirstShape(), *otherShape = other->getFirstShape();
    std::pair<EventListenerPhysicsContact*, bool> cases[] = {
        {EventListenerPhysicsContactWithBodies::create(b, a), true},
        {EventListenerPhysicsContactWithBodies::create(a, other), false},
        {EventListenerPhysicsContactWithShapes::create(shapeB, shapeA), true},
        {EventListenerPhysicsContactWithShapes::create(shapeA, otherShape), false},
        {EventListenerPhysicsContactWithGroup::create(3), true},
        {EventListenerPhysicsContactWithGroup::create(4), false},
    };
    for (auto [listener, hears] : cases) {
        EXPECT_EQ(hears, listener->hitTest(shapeA, shapeB));
        EXPECT_EQ(hears, listener->hitTest(shapeB, shapeA));
        EXPECT_EQ(hears, listener->clone()->hitTest(shapeA, shapeB));
        EXPECT_FALSE(listener->hitTest(nullptr, nullptr));
    }
    EXPECT_EQ(nullptr, EventListenerPhysicsContactWithBodies::create(a, nullptr));
    listen(cases[0].first->clone());
    listen(cases[1].first);
    pass(60);
    EXPECT_EQ(1, begun);
}

TEST_F(Contact, OtherWorldsAreFreeMeanwhile)
{
    const RefPtr other = Scene::createWithPhysics();
    PhysicsWorld& there = *other->getPhysicsWorld();
    listen()->onContactBegin = [&](PhysicsContact&) {
        auto* body = PhysicsBody::createBox({20, 20});
        add(body, {50, 50}, other);
        EXPECT_EQ(body->getFirstShape(), there.getShape({50, 50}));
        for (int i = 0; i < 2; ++i) there.update(0.1f);
        EXPECT_LT(body->getPosition().y, 50);
        const RefPtr shape = body->addShape(PhysicsShapeCircle::create(5));
        body->removeShape(shape);
        b->addShape(shape);   // the world of b is locked, so the shape joins it later
        EXPECT_EQ(nullptr, there.getShape({150, 50}));
        add(a, {150, 50}, other);   // the world of a is locked, so the body leaves it later
        there.update(0.1f);
        return true;
    };
    pass(30);
    EXPECT_EQ(&there, a->getWorld());
    EXPECT_EQ(a->getFirstShape(), there.getShape({150, 50}));
    EXPECT_EQ(1, world().getAllBodies().size());
}

TEST_F(Contact, WhatAListenerHasRemovedHitsNobodyElse)
{
    b->getNode()->setPosition(100, 89);
    addBox(100, 111)->setContactTestBitmask(-1);   // a touches both in the same step
    auto* listener = listen();
    listener->onContactBegin = [&](PhysicsContact& contact) {
        ++begun;
        contact.getShapeA()->getBody()->getNode()->removeFromParent();
        contact.getShapeB()->getBody()->getNode()->removeFromParent();
        return true;
    };
    pass(30);
    EXPECT_EQ(1, begun);
    EXPECT_EQ(1, world().getAllBodies().size());
}

TEST_F(Contact, IsNotHeardOfOnceItsSceneLeaves)
{
    listen();
    stage.director()->replaceScene(TransitionScene::create(1, Scene::create()));
    stage.steps(40);
    EXPECT_EQ(0, begun) << "a game that ends with a contact would end twice";
    EXPECT_FALSE(passed());
}

TEST_F(Contact, EndsWhereABodyGoesToAnotherNodeAlsoIfItsOwnIsRemovedThen)
{
    Node* other = addBox(300, 100)->getNode();
    listen()->onContactSeparate = [&](PhysicsContact&) { a->getNode()->removeFromParent(); };   // only the node owns a
    a->setVelocity({}), a->getNode()->setPosition(90, 100);
    stage.steps(2);
    other->setPhysicsBody(a);
    EXPECT_EQ(other, a->getNode());
    EXPECT_EQ(2, stage.scene()->getChildrenCount());
}

TEST_F(Contact, ListenersMayChangeTheWorld)
{
    auto shape = [&] { return b->getFirstShape(); };
    auto tie = [&] {
        auto* joint = PhysicsJointPin::construct(a, b, {100, 100});
        world().addJoint(joint);
        return joint;
    };
    std::function<void()> const changes[] = {
        [&] { b->removeShape(shape()); },
        [&] {
            RefPtr keep(shape());
            b->removeShape(keep);
            b->addShape(keep);
        },
        [&] { a->addShape(shape()); },
        [&] { b->setDynamic(false), b->getNode()->setPosition(130, 100); },
        [&] { b->setDynamic(false), b->setDynamic(true); },
        [&] { b->setMass(PHYSICS_INFINITY); },
        [&] { a->setResting(true), b->setResting(true); },
        [&] { b->setEnable(false), b->setEnable(true); },
        [&] { a->setEnable(false); },
        [&] { tie(); },
        [&] { PhysicsJoint::destroy(tie()); },
        [&] { tie(), b->getNode()->setPhysicsBody(nullptr); },
        [&] { tie()->removeFormWorld(); },
        [&] { tie(), b->getNode()->removeFromParent(); },
        [&] { b->setDynamic(false), b->getNode()->removeFromParent(), b->getNode()->setPosition(130, 100); },
        [&] { addBox(100, 100)->getNode()->removeFromParent(); },
        [&] { world().removeAllBodies(); },
        [&] { world().queryRect([&](auto&, auto& hit) { return world().removeBody(hit.getBody()), true; }, all); },
        [&] { stage.scene()->removeAllChildren(); },
    };
    auto* listener = listen();
    for (bool atBegin : {true, false}) {
        for (const auto& change : changes) {
            SCOPED_TRACE(&change - changes);
            bool changed = false;
            auto changeOnce = [&](PhysicsContact& contact) {
                bool now = atBegin == (contact.getEventCode() == PhysicsContact::EventCode::BEGIN);
                if (now && !std::exchange(changed, true)) change();
                return true;
            };
            listener->onContactBegin = changeOnce;
            listener->onContactSeparate = changeOnce;
            stage.scene()->removeAllChildren();
            a = addBox(85, 100), b = addBox(100, 100);
            RefPtr nodeA(a->getNode()), nodeB(b->getNode());
            for (auto* body : {a, b}) body->setContactTestBitmask(-1);
            pass(3);
            nodeA->setPosition(0, 100);
            pass(3);
            EXPECT_TRUE(changed);
        }
    }
    stage.scene()->removeAllChildren();
    EXPECT_TRUE(world().getAllBodies().empty());
    world().queryRect([](auto&, auto&) { return ADD_FAILURE() << "the world isn't empty", true; }, all);
}

}
