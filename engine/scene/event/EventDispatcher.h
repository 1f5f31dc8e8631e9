#pragma once

#include "engine/base/Current.h"
#include "engine/base/Vector.h"
#include "engine/scene/event/TouchArbiter.h"

#include <functional>
#include <string>
#include <unordered_map>

namespace cc {

class Scene;

/// Sends every event to its listeners: first those with a priority below 0, then those of nodes, beginning with the
/// topmost node, then the rest. Handlers may add and remove listeners. A listener that was added during an event gets
/// the next one.
class EventDispatcher : public Ref, public Current<EventDispatcher> {
public:
    /// `root` returns the running scene, whose drawing order decides which node is on top.
    explicit EventDispatcher(std::function<Scene*()> root);
    ~EventDispatcher() override;

    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    /// Any priority but 0. The listener stays in later scenes until you remove it.
    void addEventListenerWithFixedPriority(EventListener* listener, int fixedPriority);
    EventListenerCustom* addCustomEventListener(
        const std::string& eventName, const Callback<void(EventCustom*)>& callback);

    void removeEventListener(EventListener* listener);
    void removeEventListenersForTarget(Node* target, bool recursive = false);
    static void forget(Node* node);   // called for a node that is destroyed; removes its listeners from all dispatchers
    void removeEventListenersForType(EventListener::Type type);
    void removeCustomEventListeners(const std::string& eventName);
    /// Keeps the listeners for "event_come_to_foreground" and "event_come_to_background".
    void removeAllEventListeners();

    void pauseEventListenersForTarget(Node* target, bool recursive = false);
    void resumeEventListenersForTarget(Node* target, bool recursive = false);
    static void setNotificationNode(const Node* node) { s_notificationNode = node; }   // the Director keeps it alive
    /// Called for nodes that enter or leave the running tree. Both return true for a part of the Director's
    /// notification node, and false for a node in a scene. In the notification node, entering resumes only listeners
    /// for custom events: the game has to resume the others. They stay resumed when the node is shown again.
    /// exitAboveScenes also returns false for a node without listeners.
    bool enterAboveScenes(Node* node);
    bool exitAboveScenes(Node* node);
    void setPriority(EventListener* listener, int fixedPriority);
    void setDirtyForNode(Node*) { ++_drawingOrder; }   // its position in the drawing order may have changed

    bool hasListeners(const std::string& listenerID) const { return _listeners.contains(listenerID); }
    void dispatchEvent(Event* event);
    void dispatchCustomEvent(const std::string& eventName, void* userData = nullptr);
    TouchArbiter& getTouchArbiter() { return _touchArbiter; }
    void setEnabled(bool enabled) { _enabled = enabled; }   // the end of a transition to another scene enables it again
    bool isEnabled() const { return _enabled; }
    bool isDispatching() const { return _depth > 0; }

private:
    friend class TouchArbiter;
    using State = EventListener::State;

    /// All listeners with one id, in the order in which they are called.
    struct Listeners {
        std::vector<RefPtr<EventListener>> inOrder;   // null where a listener was removed
        std::vector<RefPtr<EventListener>> removed;   // kept until no event is being sent: one of them may be running
        std::size_t gaps = 0;                         // number of null pointers in inOrder
        unsigned sortedFor = 0;                       // the _drawingOrder that it was sorted for; 0 if it isn't sorted
        int walks = 0;                                // events that are being sent; a handler may send another one
    };
    using ListenerMap = std::unordered_map<std::string, Listeners>;   // by listener id

    using Receive = std::function<bool(EventListener&)>;   // returns true to stop the event

    bool acceptsInput() const;
    template<class Work> void dispatchDuring(Work work);
    void add(EventListener* listener, Node* node, int fixedPriority);
    static void checkNode(EventListener& listener, const Node& node);
    void insert(EventListener* listener);
    template<class Condition> void removeIf(Condition condition);
    void tidy(ListenerMap::iterator list);
    static void settle(Listeners& list);
    void setPaused(Node* target, bool recursive, bool paused);
    void sort(Listeners& list);
    void deliver(Event& event, const std::string& listenerID, const Receive& receive);
    bool canReceiveInput(const EventListener& listener) const;   // whether it would get touches and keys now
    void sendTo(EventListener& listener, Event& event);          // sends it to this listener alone
    static bool isActive(const EventListener& listener)
    {
        return listener._enabled && listener._state == State::ACTIVE;
    }
    template<class Function> static bool call(EventListener& listener, Event& event, Function function);

    std::function<Scene*()> _root;
    bool _enabled = false;
    int _depth = 0;               // nesting depth of the events that are being sent
    unsigned _drawingOrder = 1;   // incremented when nodes may be drawn in another order
    const Node* _lastRoot = nullptr;
    ListenerMap _listeners;
    std::unordered_multimap<Node*, EventListener*> _listenersOfNode;
    std::vector<RefPtr<EventListener>> _added;   // during an event; inserted afterwards
    TouchArbiter _touchArbiter{*this};           // decides which listeners get a touch

    static inline const Node* s_notificationNode = nullptr;
};

}
