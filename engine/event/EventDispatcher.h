#pragma once

#include "engine/base/Current.h"
#include "engine/base/Vector.h"
#include "engine/event/TouchArbiter.h"

#include <functional>
#include <string>
#include <unordered_map>

namespace cc {

class Scene;

/// Brings every event to its listeners: first those with a priority below 0, then those of nodes, the topmost node
/// first, then the rest. Listeners may come and go while an event is on its way; what is new hears the next one. Who claims
/// a touch hears its way and its end, by the rules of TouchArbiter.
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
    /// For nodes that enter or leave as a part of the Director's notification node; false for all other nodes. There,
    /// listeners get touches and keys only after the game has resumed them. They stay resumed when the node is shown again.
    bool enterAboveScenes(Node* node);
    bool exitAboveScenes(Node* node);
    void setPriority(EventListener* listener, int fixedPriority);
    void setDirtyForNode(Node*) { ++_drawingOrder; }   // its place in the drawing order may have changed

    void dispatchEvent(Event* event);
    void dispatchCustomEvent(const std::string& eventName, void* userData = nullptr);
    TouchArbiter& getTouchArbiter() { return _touchArbiter; }
    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }
    bool isDispatching() const { return _depth > 0; }

private:
    friend class TouchArbiter;

    /// All listeners with one id, in the order in which they are called.
    struct Listeners {
        std::vector<RefPtr<EventListener>> inOrder;   // null for one that was removed
        std::vector<RefPtr<EventListener>> removed;   // kept until the walk ends: one of them may be running
        std::size_t gaps = 0;                         // how many are null
        unsigned sortedFor = 0;                       // the drawing order it stands in; 0 for none
        int walks = 0;
    };
    using ListenerMap = std::unordered_map<std::string, Listeners>;   // by their ids

    using Receive = std::function<bool(EventListener&)>;   // answers whether the event goes no further

    bool hearsPlayer() const;
    template<class Work> void dispatchDuring(Work work);
    void add(EventListener* listener, Node* node, int fixedPriority);
    void insert(EventListener* listener);
    template<class Condition> void removeIf(Condition condition);
    void tidy(ListenerMap::iterator list);
    static void settle(Listeners& list);
    void setPaused(Node* target, bool recursive, bool paused);
    void sort(Listeners& list);
    void deliver(Event& event, const std::string& listenerID, const Receive& receive);
    bool canHear(const EventListener& listener) const;   // of what the player does
    void tell(EventListener& listener, Event& event);    // nobody else
    static bool hears(const EventListener& listener)
    {
        return listener._enabled && !listener._paused && !listener._hidden;
    }
    template<class Function> static bool call(EventListener& listener, Event& event, Function function);

    std::function<Scene*()> _root;
    bool _enabled = false;
    int _depth = 0;               // of dispatches within dispatches
    unsigned _drawingOrder = 1;   // counts its changes
    const Node* _lastRoot = nullptr;
    ListenerMap _listeners;
    std::unordered_multimap<Node*, EventListener*> _listenersOfNode;
    std::vector<RefPtr<EventListener>> _added;   // while an event was on its way
    TouchArbiter _touchArbiter{*this};
};

}
