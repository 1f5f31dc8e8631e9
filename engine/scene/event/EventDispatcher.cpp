#include "engine/scene/event/EventDispatcher.h"

#include "engine/base/Complaint.h"
#include "engine/math/View.h"
#include "engine/scene/node/Scene.h"

#include <algorithm>
#include <memory>

namespace cc {

namespace {

const std::string& listenerIDFor(const Event& event)
{
    switch (event.getType()) {
    case Event::Type::KEYBOARD: return EventListenerKeyboard::LISTENER_ID;
    case Event::Type::ACCELERATION: return EventListenerAcceleration::LISTENER_ID;
    case Event::Type::MOUSE: return EventListenerMouse::LISTENER_ID;
    case Event::Type::FOCUS: return EventListenerFocus::LISTENER_ID;
    default: return static_cast<const EventCustom&>(event).getEventName();
    }
}

bool isFromPlayer(const Event& event)
{
    return event.getType() != Event::Type::CUSTOM && event.getType() != Event::Type::FOCUS;
}

/// Whether a listener can handle the event. Scripts may name a custom event or a custom listener like the id of the
/// listeners for touches or keys, so the id alone doesn't say that.
bool understands(EventListener::Type listener, const Event& event)
{
    const bool isCustom = listener == EventListener::Type::CUSTOM;
    if (event.getType() == Event::Type::CUSTOM) return isCustom;
    return event.getType() != Event::Type::TOUCH || !isCustom;
}

int depthBelow(const Node* root, const Node* node)   // -1 for a node that isn't in this tree
{
    int depth = 0;
    for (; node && node != root; node = node->getParent()) ++depth;
    return node ? depth : -1;
}

/// Compares only the parents of both nodes. That is faster than numbering all nodes of a scene whenever one has moved.
bool isDrawnBefore(const Node* a, const Node* b, const Node* root)
{
    int depthA = depthBelow(root, a), depthB = depthBelow(root, b);
    if (depthA < 0 || depthB < 0) return depthA < 0 && depthB >= 0;   // nodes outside of the scene are below all others
    if (a->getGlobalZOrder() != b->getGlobalZOrder()) return a->getGlobalZOrder() < b->getGlobalZOrder();

    const Node *childA = nullptr, *childB = nullptr;   // the children of the common parent
    const auto ascend = [](const Node*& node, const Node*& child) {
        child = node;
        node = node->getParent();
    };
    for (; depthA > depthB; --depthA) ascend(a, childA);
    for (; depthB > depthA; --depthB) ascend(b, childB);
    while (a != b) {
        ascend(a, childA);
        ascend(b, childB);
    }
    // A node is drawn after its children with a local Z order below 0, and before the others.
    if (!childA) return childB && childB->getLocalZOrder() >= 0;
    if (!childB) return childA->getLocalZOrder() < 0;
    return a->isDrawnBefore(childA, childB);
}

/// All existing dispatchers. The list itself is never destroyed, because nodes are destroyed until the process ends.
std::vector<EventDispatcher*>& dispatchers()
{
    static auto* list = new std::vector<EventDispatcher*>;
    return *list;
}

}

EventDispatcher::EventDispatcher(std::function<Scene*()> root) : _root(std::move(root))
{
    dispatchers().push_back(this);
}

EventDispatcher::~EventDispatcher()
{
    std::erase(dispatchers(), this);
    removeIf([](auto&) { return true; });
}

void EventDispatcher::addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node)
{
    if (node) add(listener, node, 0);
}

void EventDispatcher::addEventListenerWithFixedPriority(EventListener* listener, int fixedPriority)
{
    if (fixedPriority == 0) return complain("EventDispatcher: priority 0 is reserved for listeners of nodes");
    add(listener, nullptr, fixedPriority);
}

EventListenerCustom* EventDispatcher::addCustomEventListener(
    const std::string& eventName, const Callback<void(EventCustom*)>& callback)
{
    auto* listener = EventListenerCustom::create(eventName, callback);
    addEventListenerWithFixedPriority(listener, 1);
    return listener;
}

void EventDispatcher::removeEventListener(EventListener* listener)
{
    if (!listener || listener->_dispatcher != this) return;
    RefPtr keep(listener);
    listener->_dispatcher = nullptr;
    auto [ofNode, end] = _listenersOfNode.equal_range(listener->_node);
    listener->_node = nullptr;
    ofNode = std::find_if(ofNode, end, [&](auto& entry) { return entry.second == listener; });
    if (ofNode != end) _listenersOfNode.erase(ofNode);
    if (std::erase(_added, listener)) return;

    auto list = _listeners.find(listener->_listenerID);
    list->second.removed.push_back(std::move(list->second.inOrder[listener->_index]));
    if (list->second.walks == 0) tidy(list);
}

void EventDispatcher::removeEventListenersForTarget(Node* target, bool recursive)
{
    for (auto found = _listenersOfNode.find(target); found != _listenersOfNode.end();
         found = _listenersOfNode.find(target))
        removeEventListener(found->second);
    if (!recursive) return;
    target->forEachChild([this](Node* child) { removeEventListenersForTarget(child, true); });
}

void EventDispatcher::forget(Node* node)
{
    auto knowsIt = [node](EventDispatcher* dispatcher) { return dispatcher->_listenersOfNode.contains(node); };
    const auto& all = dispatchers();   // destroying a listener may destroy a dispatcher
    while (true) {
        const auto found = std::ranges::find_if(all, knowsIt);
        if (found == all.end()) return;
        RefPtr(*found)->removeEventListenersForTarget(node);
    }
}

void EventDispatcher::removeEventListenersForType(EventListener::Type type)
{
    if (type == EventListener::Type::CUSTOM) return;   // removeCustomEventListeners() removes them by name
    removeIf([type](auto& listener) { return listener._type == type; });
}

void EventDispatcher::removeCustomEventListeners(const std::string& eventName)
{
    removeIf([&](auto& listener) { return listener._listenerID == eventName; });
}

void EventDispatcher::removeAllEventListeners()
{
    removeIf([](auto& listener) {
        return listener._listenerID != "event_come_to_foreground" && listener._listenerID != "event_come_to_background";
    });
}

void EventDispatcher::pauseEventListenersForTarget(Node* target, bool recursive) { setPaused(target, recursive, true); }

void EventDispatcher::resumeEventListenersForTarget(Node* target, bool recursive)
{
    setPaused(target, recursive, false);
}

bool EventDispatcher::enterAboveScenes(Node* node)
{
    if (!node->isWithin(s_notificationNode) || node->getScene()) return false;
    for (auto [found, end] = _listenersOfNode.equal_range(node); found != end; ++found) {
        EventListener& listener = *found->second;
        if (listener._state == State::HIDDEN || listener._type == EventListener::Type::CUSTOM)
            listener._state = State::ACTIVE;
    }
    return true;
}

bool EventDispatcher::exitAboveScenes(Node* node)
{
    // Search for the scene only if it matters. Otherwise, removing a very deep tree would take seconds.
    if (!_listenersOfNode.contains(node) || node->getScene()) return false;
    for (auto [found, end] = _listenersOfNode.equal_range(node); found != end; ++found)
        if (found->second->_state == State::ACTIVE) found->second->_state = State::HIDDEN;
    _touchArbiter.clearPressed(*node);
    return true;
}

void EventDispatcher::setPriority(EventListener* listener, int fixedPriority)
{
    if (!listener || listener->_dispatcher != this || listener->_node) return;
    if (fixedPriority == listener->_fixedPriority) return;
    listener->_fixedPriority = fixedPriority;
    if (auto list = _listeners.find(listener->_listenerID); list != _listeners.end()) list->second.sortedFor = 0;
}

void EventDispatcher::dispatchEvent(Event* event)
{
    if (!event) return;
    const RefPtr keep(event);   // a listener may destroy its owner
    const bool isTouch = event->getType() == Event::Type::TOUCH;
    if (isTouch) _touchArbiter.cancelMissed();   // a menu that still waits for an end would refuse the next touch
    const bool isAccepted = isFromPlayer(*event) ? acceptsInput() : _enabled;
    if (!isAccepted) return;
    event->_stopped = false;   // a script may send an event again
    dispatchDuring([=, this] {
        if (isTouch) return _touchArbiter.dispatch(static_cast<EventTouch&>(*event));
        deliver(*event, listenerIDFor(*event), [event](EventListener& listener) {
            listener.receive(event);
            return false;
        });
    });
}

void EventDispatcher::dispatchCustomEvent(const std::string& eventName, void* userData)
{
    if (!_listeners.contains(eventName)) return;
    const auto event = makeRef<EventCustom>(eventName);   // scripts may keep it
    event->setUserData(userData);
    dispatchEvent(event);
    event->setUserData(nullptr);   // the data may be destroyed before the event
}

/// False during a transition. The game's own events are still sent then, because it has to know, for example, that a
/// hero has landed.
bool EventDispatcher::acceptsInput() const
{
    if (!_enabled) return false;
    const Scene* scene = _root();
    return !scene || !scene->isTransition();
}

template<class Work> void EventDispatcher::dispatchDuring(Work work)
{
    ++_depth;
    work();
    if (--_depth > 0 || _added.empty()) return;
    for (auto& listener : std::exchange(_added, {})) insert(listener);
}

void EventDispatcher::add(EventListener* listener, Node* node, int fixedPriority)
{
    if (!listener) return;
    if (!listener->checkAvailable())
        return complain("EventDispatcher: can't add a listener without a function; for touches, call "
                        "registerScriptHandler(function, 40), or 44 for EventListenerTouchAllAtOnce");
    RefPtr keep(listener);
    if (node) checkNode(*listener, *node);
    if (listener->_dispatcher)
        // A listener that is twice in the lists would be called twice.
        listener->_dispatcher->removeEventListener(listener);
    listener->_dispatcher = this;
    listener->_node = node;
    listener->_fixedPriority = fixedPriority;
    listener->_state = node ? State::PAUSED : State::ACTIVE;
    if (node) _listenersOfNode.emplace(node, listener);
    if (node && node->isRunning() && !enterAboveScenes(node))
        resumeEventListenersForTarget(node);   // also resumes its earlier listeners
    if (_depth > 0) _added.push_back(keep);
    else insert(listener);
}

/// Logs the mistake of giving one listener to several nodes, usually in a loop. Games also move a listener on purpose: in
/// a later frame, for example to the card whose turn it is, or from a node that they have removed from its parent.
void EventDispatcher::checkNode(EventListener& listener, const Node& node)
{
    if (listener._firstUse < 0) listener._firstUse = View::time;
    const Node* former = listener._node;
    if (former && former != &node && former->getParent() && listener._firstUse == View::time)
        complain("EventDispatcher: a listener belongs only to the last node that it was given to; "
                 "give each node a clone()");
}

void EventDispatcher::insert(EventListener* listener)
{
    auto& list = _listeners[listener->_listenerID];
    listener->_index = list.inOrder.size();
    list.inOrder.push_back(listener);
    list.sortedFor = 0;
}

template<class Condition> void EventDispatcher::removeIf(Condition condition)
{
    Vector<EventListener*> found;
    auto collect = [&](auto& listeners) {
        for (EventListener* listener : listeners)
            if (listener && condition(*listener)) found.pushBack(listener);
    };
    for (auto& [id, list] : _listeners) collect(list.inOrder);
    collect(_added);
    for (auto* listener : found) removeEventListener(listener);
}

void EventDispatcher::tidy(ListenerMap::iterator list)
{
    auto& [inOrder, removed, gaps, sortedFor, walks] = list->second;
    if (removed.empty()) return;
    gaps += removed.size();
    const auto released = std::move(removed);   // released last, because destructors may remove other listeners
    // A closed screen removes thousands of listeners one by one, so don't move the rest each time.
    if (2 * gaps < inOrder.size()) return;
    settle(list->second);
    if (inOrder.empty()) _listeners.erase(list);
}

/// Closes the gaps, and stores in each listener its position.
void EventDispatcher::settle(Listeners& list)
{
    std::erase(list.inOrder, nullptr);
    list.gaps = 0;
    for (std::size_t i = 0; i < list.inOrder.size(); ++i) list.inOrder[i]->_index = i;
}

void EventDispatcher::setPaused(Node* target, bool recursive, bool paused)
{
    auto [found, end] = _listenersOfNode.equal_range(target);
    if (found != end) ++_drawingOrder;   // the node may just have entered the scene
    for (; found != end; ++found) found->second->_state = paused ? State::PAUSED : State::ACTIVE;
    if (paused) _touchArbiter.clearPressed(*target);
    if (!recursive) return;
    target->forEachChild([=, this](Node* child) { setPaused(child, true, paused); });
}

void EventDispatcher::sort(Listeners& list)
{
    const Node* root = _root();
    if (root != _lastRoot) ++_drawingOrder;
    _lastRoot = root;
    if (list.sortedFor == _drawingOrder || list.walks > 0) return;
    auto group = [](const EventListener* listener) {
        return listener->_node ? 1 : listener->_fixedPriority < 0 ? 0 : 2;
    };
    auto isBefore = [&](const EventListener* a, const EventListener* b) {
        if (group(a) != group(b)) return group(a) < group(b);
        if (!a->_node) return a->_fixedPriority < b->_fixedPriority;
        return root && isDrawnBefore(b->_node, a->_node, root);   // the topmost node gets it first
    };
    auto& inOrder = list.inOrder;
    if (list.gaps > 0) settle(list);
    if (!std::is_sorted(inOrder.begin(), inOrder.end(), isBefore)) {
        std::stable_sort(inOrder.begin(), inOrder.end(), isBefore);
        settle(list);
    }
    list.sortedFor = _drawingOrder;
}

/// Calls `receive` for each listener in turn, until it returns true.
void EventDispatcher::deliver(Event& event, const std::string& listenerID, const Receive& receive)
{
    auto list = _listeners.find(listenerID);
    if (list == _listeners.end()) return;
    auto& [inOrder, removed, gaps, sortedFor, walks] = list->second;
    sort(list->second);
    ++walks;
    for (auto& slot : inOrder) {
        EventListener* listener = slot;
        if (!listener || !isActive(*listener) || !understands(listener->_type, event)) continue;
        if (call(*listener, event, [&] { return receive(*listener); })) break;
    }
    if (--walks == 0) tidy(list);
}

bool EventDispatcher::canReceiveInput(const EventListener& listener) const
{
    return listener._dispatcher == this && isActive(listener) && acceptsInput();
}

void EventDispatcher::sendTo(EventListener& listener, Event& event)
{
    dispatchDuring([&] {
        call(listener, event, [&] {
            listener.receive(&event);
            return true;
        });
    });
}

template<class Function> bool EventDispatcher::call(EventListener& listener, Event& event, Function function)
{
    const RefPtr target(listener._node);   // the listener may remove the node, and use it afterwards
    event.setCurrentTarget(target);
    const bool isLast = function() || event.isStopped();
    event.setCurrentTarget(nullptr);
    return isLast;
}

}
