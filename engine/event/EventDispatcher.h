#pragma once

#include "engine/base/Current.h"
#include "engine/base/Vector.h"
#include "engine/event/EventListener.h"

#include <functional>
#include <string>
#include <unordered_map>

namespace cc {

class Scene;

/// Brings every event to its listeners: first those with a priority below 0, then those of nodes, the topmost node
/// first, then the rest. Listeners may come and go while an event is on its way; what is new hears the next one.
///
/// Who claims a touch hears of its way and its end. It is judged once, when the finger leaves: a widget or a control that
/// is switched off by then, or lies in something hidden, hears that the touch is cancelled. Before that, it is so only for
/// who leaves the stage, and for a button in a list that scrolls. A listener that was paused or switched off at the end is
/// told as soon as it can hear again: to it, too, the touch is cancelled.
class EventDispatcher : public Ref, public Current<EventDispatcher> {
public:
    /// `root` answers the scene that runs: its drawing order counts.
    explicit EventDispatcher(std::function<Scene*()> root);
    ~EventDispatcher() override;

    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    void addEventListenerWithFixedPriority(EventListener* listener, int fixedPriority);   // not 0
    EventListenerCustom* addCustomEventListener(
        const std::string& eventName, const std::function<void(EventCustom*)>& callback);

    void removeEventListener(EventListener* listener);
    void removeEventListenersForTarget(Node* target, bool recursive = false);
    static void forget(Node* node);   // which dies: any dispatcher may know it, not only its own
    void removeEventListenersForType(EventListener::Type type);
    void removeCustomEventListeners(const std::string& eventName);
    void removeAllEventListeners();   // but those that wait for the game to leave or return to the foreground

    void pauseEventListenersForTarget(Node* target, bool recursive = false);
    void resumeEventListenersForTarget(Node* target, bool recursive = false);
    void setPriority(EventListener* listener, int fixedPriority);
    void setDirtyForNode(Node*) { ++_drawingOrder; }   // its place in the drawing order may have changed

    void dispatchEvent(Event* event);
    void dispatchCustomEvent(const std::string& eventName, void* userData = nullptr);
    void cancelMissedTouches();   // called each frame
    /// For what scrolls, once it follows a finger: those in it wait in vain for a tap, and so do those around it, unless
    /// they may still take the touch themselves. The sender goes on hearing of it. Other fingers that rest on something in
    /// it tap nothing either, but may scroll it next.
    void takeTouch(int finger, const Node& taker, const Node* sender = nullptr, bool fromOuter = true);
    static void shareTouches(const EventListener& listener, EventListener& other);
    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }
    bool isDispatching() const { return _depth > 0; }

private:
    /// All listeners with one id, in the order in which they are called.
    struct Listeners {
        std::vector<RefPtr<EventListener>> inOrder;   // null for one that was removed
        std::vector<RefPtr<EventListener>> removed;   // kept until the walk ends: one of them may be running
        std::size_t gaps = 0;                         // how many are null
        unsigned sortedFor = 0;                       // the drawing order it stands in; 0 for none
        int walks = 0;
    };
    using ListenerMap = std::unordered_map<std::string, Listeners>;   // by their ids

    /// What the end of a touch is to who has claimed it.
    enum class Press {
        TAP,             // one, unless a player can't reach it any more by then
        TAP_WHILE_OFF,   // one: it has switched itself off when the finger came down, and sells when that leaves
        DRAG,            // it moves with the finger, and is dropped
        NO_TAP           // another finger has scrolled it away or hidden it
    };
    /// Somebody who hears of a touch until it ends.
    struct Follower {
        RefPtr<EventListener> listener;
        RefPtr<Touch> touch;
        Press press;
        Node* getThing() const { return listener->_owner ? listener->_node : nullptr; }   // null for those of scripts
    };

    bool hearsPlayer() const;
    template<class Work> void dispatchDuring(Work work);
    void add(EventListener* listener, Node* node, int fixedPriority);
    void insert(EventListener* listener);
    template<class Condition> void removeIf(Condition condition);
    void tidy(ListenerMap::iterator list);
    static void settle(Listeners& list);
    void setPaused(Node* target, bool recursive, bool paused);
    void sort(Listeners& list);
    template<class Receive> void deliver(Event* event, const std::string& listenerID, Receive receive);
    static bool hears(const EventListener& listener) { return listener._enabled && !listener._paused; }
    template<class Receive> static bool call(EventListener& listener, Event* event, Receive receive);
    void dispatchTouchEvent(EventTouch* event);
    void offer(Touch* touch, EventTouch* event);
    bool stopsAround(const Node& node, Touch* touch) const;
    void pass(Touch* touch, EventTouch* event);
    std::vector<Follower>::iterator find(const EventListener& listener, const Touch* touch);
    void follow(EventListener& listener, Touch* touch);
    void keepDragged(const EventListener& listener, const Touch* touch);
    static bool isOn(const EventListener& listener);
    static bool isSeen(const Follower& follower);
    static bool isTap(const Follower& follower);
    bool hasMissedEnd(const Follower& follower) const;
    template<class Condition> void cancelIf(Condition condition);

    std::function<Scene*()> _root;
    bool _enabled = false;
    int _depth = 0;               // of dispatches within dispatches
    unsigned _drawingOrder = 1;   // counts its changes
    const Node* _lastRoot = nullptr;
    ListenerMap _listeners;
    std::unordered_multimap<Node*, EventListener*> _listenersOfNode;
    std::vector<RefPtr<EventListener>> _added;   // while an event was on its way
    std::vector<Follower> _followers;
};

}
