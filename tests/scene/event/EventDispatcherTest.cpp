#include "engine/scene/event/EventDispatcher.h"

#include "engine/base/Complaint.h"
#include "engine/scene/event/Touch.h"
#include "tests/image/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

/// Its listeners write their names to `heard` when they get the event "ping" or a touch.
struct EventDispatcherTest : testing::Test {
    test::Stage stage{100, 100};
    EventDispatcher* dispatcher = stage.director()->getEventDispatcher();
    std::string heard;

    Node* node(Node* parent, int localZ, float globalZ = 0)
    {
        Node* node = Node::create();
        node->setGlobalZOrder(globalZ);
        parent->addChild(node, localZ);
        return node;
    }
    EventListenerCustom* listener(const std::string& name, std::function<void()> then = {})
    {
        return EventListenerCustom::create("ping", [this, name, then](EventCustom*) {
            heard += name + " ";
            if (then) then();
        });
    }
    EventListenerCustom* listen(const std::string& name, Node* node, std::function<void()> then = {})
    {
        auto* created = listener(name, then);
        dispatcher->addEventListenerWithSceneGraphPriority(created, node);
        return created;
    }
    EventListenerCustom* listen(const std::string& name, int priority, std::function<void()> then = {})
    {
        auto* created = listener(name, then);
        dispatcher->addEventListenerWithFixedPriority(created, priority);
        return created;
    }
    /// Claims each touch, and writes down its events.
    EventListenerTouchOneByOne* listenToTouches(const std::string& name, Node* node, bool claims = true)
    {
        auto* created = EventListenerTouchOneByOne::create();
        created->onTouchBegan = [=, this](Touch*, Event*) { return heard += name + "began ", claims; };
        created->onTouchMoved = [=, this](Touch*, Event*) { heard += name + "moved "; };
        created->onTouchEnded = [=, this](Touch*, Event*) { heard += name + "ended "; };
        created->onTouchCancelled = [=, this](Touch*, Event*) { heard += name + "cancelled "; };
        dispatcher->addEventListenerWithSceneGraphPriority(created, node);
        return created;
    }
    std::string ping()
    {
        dispatcher->dispatchCustomEvent("ping");
        return std::exchange(heard, {});
    }
    std::string touch()
    {
        stage.tap(50, 50);
        return std::exchange(heard, {});
    }
};

TEST_F(EventDispatcherTest, CallsListenersByPriorityAndDrawingOrder)
{
    Node* parent = node(stage.scene(), 0);
    Node* sibling = node(stage.scene(), 1);
    auto* late = listen("late", 10);
    listen("early", -5);
    listen("below", node(parent, -1));
    listen("parent", parent);
    listen("above", node(parent, 0));
    listen("sibling", sibling);
    listen("global", node(node(parent, -3), 0, 1));
    EXPECT_EQ(ping(), "early global sibling above parent below late ");

    sibling->setLocalZOrder(-1);
    EXPECT_EQ(ping(), "early global above parent below sibling late ");

    dispatcher->setPriority(late, -9);
    EXPECT_EQ(ping(), "late early global above parent below sibling ");
}

TEST_F(EventDispatcherTest, FollowsChangesOfTheDrawingOrder)
{
    auto *below = node(stage.scene(), 0), *above = node(stage.scene(), 0);
    listen("below", below);
    listen("above", above);
    EXPECT_EQ("above below ", ping());
    stage.scene()->reorderChild(below, 3);
    EXPECT_EQ("below above ", ping());
    above->setLocalZOrder(4);
    EXPECT_EQ("above below ", ping());
}

TEST_F(EventDispatcherTest, CallsListenersOnlyWhileTheirNodeIsInTheScene)
{
    Node* away = Node::create();
    listen("node", away);
    EXPECT_EQ(ping(), "");
    stage.scene()->addChild(away);
    EXPECT_EQ(ping(), "node ");
    dispatcher->pauseEventListenersForTarget(stage.scene(), true);
    EXPECT_EQ(ping(), "");
    dispatcher->resumeEventListenersForTarget(stage.scene(), true);
    EXPECT_EQ(ping(), "node ");
    dispatcher->pauseEventListenersForTarget(away);
    listen("second", away);
    EXPECT_EQ(ping(), "node second ") << "a new listener wakes the others of its node";
    away->removeFromParent();
    stage.step();   // destroys the node, and so removes its listener
    EXPECT_EQ(ping(), "");
}

TEST_F(EventDispatcherTest, KeepsCustomEventsApartFromOthersWithTheSameName)
{
    auto* keys = EventListenerKeyboard::create();
    keys->onKeyPressed = keys->onKeyReleased = [&](EventKeyboard::KeyCode, Event*) { heard += "key "; };
    dispatcher->addEventListenerWithFixedPriority(keys, 1);
    dispatcher->dispatchCustomEvent(EventListenerKeyboard::LISTENER_ID);
    for (auto& name : {EventListenerTouchOneByOne::LISTENER_ID, EventListenerTouchAllAtOnce::LISTENER_ID})
        dispatcher->addCustomEventListener(name, [&](EventCustom*) { heard += "custom "; });
    EXPECT_EQ(touch(), "");
}

TEST_F(EventDispatcherTest, AllowsChangesOfListenersDuringAnEvent)
{
    auto witness = std::make_shared<int>();
    EventListener* second = nullptr;
    bool first = true;
    listen("first", 1, [&] {
        if (!std::exchange(first, false)) return;
        dispatcher->removeEventListener(second);
        EXPECT_EQ(witness.use_count(), 2) << "it may be running";
        listen("new", 3);
        dispatcher->removeEventListener(listen("brief", 4));
    });
    second = listen("second", 2, [witness] {});
    stage.step();   // from now on, only the dispatcher owns the listeners
    EXPECT_EQ(ping(), "first ");
    EXPECT_EQ(witness.use_count(), 1);
    EXPECT_EQ(ping(), "first new ");
}

TEST_F(EventDispatcherTest, KeepsAFunctionThatReplacesItself)
{
    auto* listener = listen("first", 1);
    const auto captured = std::make_shared<int>();
    listener->onCustomEvent = [&, listener, captured](EventCustom*) {
        std::weak_ptr watched(captured);   // a copy outside of the function, in case that is destroyed
        std::string& result = heard;
        listener->onCustomEvent = [&result](EventCustom*) { result += "second "; };
        result += watched.use_count() > 1 ? "kept " : "destroyed ";
    };
    EXPECT_EQ("kept ", ping());
    EXPECT_EQ("second ", ping());
    EXPECT_EQ(1, captured.use_count()) << "released after the call";
}

TEST_F(EventDispatcherTest, KeepsTheOrderWhenListenersAreRemoved)
{
    std::vector<EventListener*> listeners;
    for (int i = 9; i > 0; --i) listeners.push_back(listen(std::to_string(i), i));
    const auto remove = [&](std::initializer_list<int> priorities) {
        for (const int priority : priorities) dispatcher->removeEventListener(listeners[9 - priority]);
    };
    remove({2, 9});
    EXPECT_EQ(ping(), "1 3 4 5 6 7 8 ");
    remove({1, 8, 5});
    listen("new", 5);
    remove({4, 7});
    EXPECT_EQ(ping(), "3 new 6 ");
    remove({3, 6});
    EXPECT_EQ(ping(), "new ");
}

TEST_F(EventDispatcherTest, CallsAListenerOnceThatIsAddedAgainDuringAnEvent)
{
    RefPtr<EventListener> again;
    again = listen("again", 1, [&] {
        dispatcher->removeEventListener(again);
        dispatcher->addEventListenerWithFixedPriority(again, 1);
        dispatcher->addEventListenerWithFixedPriority(again, 2);
    });
    EXPECT_EQ(ping(), "again ");
    EXPECT_EQ(ping(), "again ");
    dispatcher->removeEventListener(again);
    EXPECT_EQ(ping(), "");
}

TEST_F(EventDispatcherTest, SendsAnEventDuringAnother)
{
    EventListener* gone = nullptr;
    int depth = 0;
    listen("a", 1, [&] {
        if (++depth != 1) return;
        dispatcher->setPriority(gone, 9);
        dispatcher->dispatchCustomEvent("ping");
        dispatcher->removeEventListener(gone);
        dispatcher->dispatchCustomEvent("ping");
    });
    gone = listen("gone", 2);
    listen("c", 3);
    EXPECT_EQ(ping(), "a a gone c a c c ");
}

TEST_F(EventDispatcherTest, SendsAStoppedEventAgain)
{
    EventCustom event("ping");
    auto* stopper = listen("stopper", 1, [&] { event.stopPropagation(); });
    listen("second", 2);
    listen("third", 3);
    dispatcher->dispatchEvent(&event);
    dispatcher->removeEventListener(stopper);
    dispatcher->dispatchEvent(&event);
    EXPECT_EQ(heard, "stopper second third ");
}

TEST_F(EventDispatcherTest, RejectsListenersWithoutAFunction)
{
    const test::LogLines log;
    listen("zero", 0);
    dispatcher->addEventListenerWithFixedPriority(EventListenerTouchOneByOne::create(), 1);
    dispatcher->addEventListenerWithFixedPriority(EventListenerKeyboard::create(), 1);
    EXPECT_EQ(3u, log.lines.size());
    dispatcher->addEventListenerWithFixedPriority(EventListenerAcceleration::create(nullptr), 1);
    EXPECT_EQ(ping(), "");
    stage.tap(1, 1);
    EventAcceleration acceleration({});
    dispatcher->dispatchEvent(&acceleration);
}

TEST_F(EventDispatcherTest, KeepsForegroundListenersWhenAllAreRemoved)
{
    listen("ping", 1);
    dispatcher->addCustomEventListener("event_come_to_foreground", [&](EventCustom*) { heard += "back "; });
    dispatcher->removeAllEventListeners();
    dispatcher->dispatchCustomEvent("event_come_to_foreground");
    EXPECT_EQ(ping(), "back ");
    dispatcher->removeCustomEventListeners("event_come_to_foreground");
    dispatcher->dispatchCustomEvent("event_come_to_foreground");
    EXPECT_EQ(heard, "");
}

TEST_F(EventDispatcherTest, SendsTouchesToTheListenersThatClaimThem)
{
    listenToTouches("below ", node(stage.scene(), 0));
    auto* above = listenToTouches("above ", node(stage.scene(), 1));
    auto* all = EventListenerTouchAllAtOnce::create();
    all->onTouchesBegan = [&](Touches touches, Event*) { heard += std::to_string(touches.size()); };
    dispatcher->addEventListenerWithSceneGraphPriority(all, stage.scene());
    EXPECT_EQ(touch(), "above began below began 1above ended below ended ");

    above->setSwallowTouches(true);
    EXPECT_EQ(touch(), "above began above ended ");

    above->onTouchBegan = [](Touch*, Event*) { return false; };
    EXPECT_EQ(touch(), "below began 1below ended ");
}

TEST_F(EventDispatcherTest, DoesNotMistakeANewTouchForOneWhoseEndWasMissed)
{
    auto* listener = listenToTouches("", stage.scene());
    stage.touchBegan(1, 1);
    listener->setEnabled(false);
    stage.touchEnded(1, 1);
    listener->setEnabled(true);
    listener->onTouchBegan = [](Touch*, Event*) { return false; };
    for (int i = 0; i < 10; ++i) {   // one of the new touches has the address of the first one
        stage.touchBegan(1, 1);
        stage.touchMoved(2, 2);
        stage.touchEnded(2, 2);
        stage.step();
    }
    EXPECT_EQ(heard, "began cancelled ");
}

TEST_F(EventDispatcherTest, CancelsTouchesWhoseEndAListenerHasMissed)
{
    const RefPtr<Node> target = node(stage.scene(), 0);
    auto* one = listenToTouches("", target);
    auto* all = EventListenerTouchAllAtOnce::create();
    all->onTouchesBegan = [&](Touches, Event*) { heard += "(began) "; };
    all->onTouchesEnded = [&](Touches, Event*) { heard += "(ended) "; };
    all->onTouchesCancelled = [&](Touches touches, Event*) { heard += touches.size() == 1 ? "(cancelled) " : "?"; };
    dispatcher->addEventListenerWithSceneGraphPriority(all, target);
    const struct {
        const char* what;
        std::function<void()> leave, comeBack;
    } cases[] = {
        {"paused", [&] { target->pause(); }, [&] { target->resume(); }},
        {"switched off", [&] { one->setEnabled(false), all->setEnabled(false); },
            [&] { one->setEnabled(true), all->setEnabled(true); }},
        {"with all others", [&] { dispatcher->setEnabled(false); }, [&] { dispatcher->setEnabled(true); }},
        {"off the stage", [&] { target->removeFromParentAndCleanup(false); }, [&] { stage.scene()->addChild(target); }},
    };
    for (auto& [what, leave, comeBack] : cases) {
        SCOPED_TRACE(what);
        stage.touchBegan(1, 1);
        leave();
        stage.step();
        comeBack();
        stage.touchMoved(2, 2);
        leave();
        stage.touchEnded(2, 2);
        stage.step();
        EXPECT_EQ(std::exchange(heard, {}), "began (began) moved ");
        comeBack();
        stage.step();
        EXPECT_EQ(std::exchange(heard, {}), "cancelled (cancelled) ");
        EXPECT_EQ(touch(), "began (began) ended (ended) ");
    }
}

TEST_F(EventDispatcherTest, CancelsATouchWhoseEndWasStopped)
{
    listenToTouches("below ", node(stage.scene(), 0));
    listenToTouches("above ", node(stage.scene(), 1))->onTouchEnded = [](Touch*, Event* event) {
        event->stopPropagation();
    };
    EXPECT_EQ(touch(), "above began below began ");
    stage.step();
    EXPECT_EQ(heard, "below cancelled ");
}

TEST_F(EventDispatcherTest, SendsNoTouchAfterACancelledTouchHasDisabledEvents)
{
    auto* listener = listenToTouches("", stage.scene());
    listener->onTouchCancelled = [this](Touch*, Event*) { dispatcher->setEnabled(false); };
    stage.touchBegan(1, 1);
    listener->setEnabled(false);
    stage.touchEnded(1, 1);
    listener->setEnabled(true);
    EXPECT_EQ(touch(), "began ");
    dispatcher->setEnabled(true);
}

TEST_F(EventDispatcherTest, LogsAListenerThatIsGivenToSeveralNodesInItsFirstFrame)
{
    Node *first = nullptr, *second = node(stage.scene(), 0), *third = node(stage.scene(), 0);
    const auto give = [&](EventListener* ping, Node* node) {
        dispatcher->addEventListenerWithSceneGraphPriority(ping, node);
    };
    const struct {
        const char* what;
        std::function<void(EventListener*)> then;
        bool isLogged;
    } cases[] = {
        {"to another node", [&](auto* ping) { give(ping, second); }, true},
        {"to the same node again", [&](auto* ping) { give(ping, first); }, false},
        {"a clone", [&](auto* ping) { give(ping->clone(), second); }, false},
        {"after its removal", [&](auto* ping) { dispatcher->removeEventListener(ping), give(ping, second); }, false},
        {"after the first node's removal", [&](auto* ping) { first->removeFromParent(), give(ping, second); }, false},
        {"in a later frame", [&](auto* ping) { stage.step(), give(ping, second), give(ping, third); }, false},
    };
    static std::string logged;
    const auto log = std::exchange(complain, [](const std::string& text) { logged += text; });
    for (const auto& [what, then, isLogged] : cases) {
        logged.clear();
        first = node(stage.scene(), 0);
        then(listen("ping", first));
        EXPECT_EQ(isLogged, logged.find("give each node a clone()") != logged.npos) << what;
    }
    complain = log;
}

TEST_F(EventDispatcherTest, DoesNotRegisterAClone)
{
    auto* listener = listen("one", 1);
    auto* clone = listener->clone();
    EXPECT_EQ(ping(), "one ");
    dispatcher->addEventListenerWithSceneGraphPriority(clone, stage.scene());
    EXPECT_EQ(ping(), "one one ");
}

TEST_F(EventDispatcherTest, SendsAClonedListenerTheRestOfItsTouches)
{
    auto* listener = listenToTouches("", stage.scene());
    stage.touchBegan(1, 1);
    dispatcher->addEventListenerWithSceneGraphPriority(listener->clone(), stage.scene());
    stage.touchEnded(1, 1);
    EXPECT_EQ(heard, "began ended ended ");
}

TEST_F(EventDispatcherTest, SendsKeysAndMouseEventsToTheirCallbacks)
{
    auto* keys = EventListenerKeyboard::create();
    keys->onKeyReleased = [&](EventKeyboard::KeyCode key, Event*) { heard += std::to_string(int(key)) + " "; };
    dispatcher->addEventListenerWithFixedPriority(keys, 1);
    for (bool pressed : {true, false}) {
        EventKeyboard event(EventKeyboard::KeyCode::KEY_BACK, pressed);
        dispatcher->dispatchEvent(&event);
    }
    auto* mouse = EventListenerMouse::create();
    mouse->onMouseScroll = [&](Event* event) {
        heard += std::to_string(int(static_cast<EventMouse*>(event)->getScrollY()));
    };
    dispatcher->addEventListenerWithFixedPriority(mouse, 1);
    EventMouse down(EventMouse::MouseEventType::MOUSE_DOWN), scroll(EventMouse::MouseEventType::MOUSE_SCROLL);
    scroll.setScrollData(0, 3);
    dispatcher->dispatchEvent(&down);
    dispatcher->dispatchEvent(&scroll);
    EXPECT_EQ(heard, "7 3");
}

}
