#include "engine/base/Value.h"
#include "engine/scene/console/Console.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/Touch.h"
#include "engine/scene/node/Scene.h"
#include "script/api/common.h"

#include <thread>

namespace script {

using namespace cc;
using std::string;

namespace {

using Key = EventListenerKeyboard;
constexpr char keyEvents[] = "38 onKeyPressed, 39 onKeyReleased";
using KeyHandlers = ListenerHandlers<Key, keyEvents, HandlerType::KEY_FIRST, &Key::onKeyPressed, &Key::onKeyReleased>;

using Mouse = EventListenerMouse;
constexpr char mouseEvents[] = "48 onMouseDown, 49 onMouseUp, 50 onMouseMove, 51 onMouseScroll";
using MouseHandlers = ListenerHandlers<Mouse, mouseEvents, HandlerType::MOUSE_FIRST, &Mouse::onMouseDown,
    &Mouse::onMouseUp, &Mouse::onMouseMove, &Mouse::onMouseScroll>;

using One = EventListenerTouchOneByOne;
constexpr char touchEvents[] = "40 onTouchBegan, 41 onTouchMoved, 42 onTouchEnded, 43 onTouchCancelled";
using TouchHandlers = ListenerHandlers<One, touchEvents, HandlerType::TOUCH_FIRST, &One::onTouchBegan,
    &One::onTouchMoved, &One::onTouchEnded, &One::onTouchCancelled>;

using All = EventListenerTouchAllAtOnce;
constexpr char touchesEvents[] = "44 onTouchesBegan, 45 onTouchesMoved, 46 onTouchesEnded, 47 onTouchesCancelled";
using TouchesHandlers = ListenerHandlers<All, touchesEvents, HandlerType::TOUCHES_FIRST, &All::onTouchesBegan,
    &All::onTouchesMoved, &All::onTouchesEnded, &All::onTouchesCancelled>;

EventListener* createAccelerationListener(const Callback& handler)
{
    return EventListenerAcceleration::create([handler](Acceleration* sample, Event* event) {
        handler(event, sample->x, sample->y, sample->z, sample->timestamp);
    });
}

// Scripts can release only the references that they own.
void retain(Ref& self)
{
    self.retain();
    ++ownedReferences(self);
}
void release(Ref& self)
{
    int& owned = ownedReferences(self);
    if (owned > 0) --owned, self.release();
}
Ref* autorelease(Ref& self)
{
    int& owned = ownedReferences(self);
    if (owned > 0) --owned, self.autorelease();
    return &self;
}

EventDispatcher* makeEventDispatcher()
{
    return autoreleased<EventDispatcher>([] { return Director::getInstance()->getRunningScene(); });
}

/// Returns a listener that never calls the function. Use cc.EventListenerCustom:create instead.
EventListenerCustom* addIgnoredListener(EventDispatcher&, const string& name, Any /*callback*/)
{
    warn("EventDispatcher:addCustomEventListener doesn't call functions of scripts: "
         "pass the function to cc.EventListenerCustom:create, and the listener to addEventListenerWithFixedPriority");
    return EventListenerCustom::create(name, nullptr);
}

void addCommand(Console& self, const ValueMap& command, const decltype(Console::Command::callback)& handler)
{
    auto textOf = [&](const char* key) {
        auto text = command.find(key);
        return text == command.end() ? string() : text->second.asString();
    };
    self.addCommand({textOf("name"), textOf("help"), handler});
}

}

const Classes events = {
    CLASS(Console, void, PLAIN(stop, listenOnTCP, listenOnFileDescriptor, log, send),
        {"wait", [](Console&, int seconds) { std::this_thread::sleep_for(std::chrono::seconds(seconds)); }},
        {"addCommand", calls<addCommand>}),

    CLASS(Ref, void,
        {"getReferenceCount", [](T& self) { return self.getReferenceCount() - 1; }},   // the call itself holds one
        {"retain", calls<retain>}, {"release", calls<release>}, {"autorelease", calls<autorelease>}),

    CLASS(EventListener, Ref, PLAIN(setEnabled, isEnabled, clone, checkAvailable)),
    CLASS(EventListenerKeyboard, EventListener, PLAIN(create), {"clone", calls<KeyHandlers::clone>},
        {"registerScriptHandler", calls<KeyHandlers::set>}),
    CLASS(EventListenerMouse, EventListener, PLAIN(create), {"clone", calls<MouseHandlers::clone>},
        {"registerScriptHandler", calls<MouseHandlers::set>}),
    CLASS(EventListenerTouchOneByOne, EventListener, PLAIN(create), {"clone", calls<TouchHandlers::clone>},
        {"isSwallowTouches", calls<&T::isSwallowTouches>}, {"setSwallowTouches", calls<&T::setSwallowTouches>},
        {"registerScriptHandler", calls<TouchHandlers::set>}),
    CLASS(EventListenerTouchAllAtOnce, EventListener, PLAIN(create), {"clone", calls<TouchesHandlers::clone>},
        {"registerScriptHandler", calls<TouchesHandlers::set>}),
    CLASS(EventListenerAcceleration, EventListener, {"create", calls<createAccelerationListener>}),
    CLASS(EventListenerCustom, EventListener,
        {"create",
            [](const OrEmpty<string>& name, Callback handler) {
                return EventListenerCustom::create(name, [handler](EventCustom* event) { handler(event); });
            }}),
    CLASS(EventListenerFocus, EventListener),

    CLASS(Event, Ref, PLAIN(getType, isStopped, stopPropagation, getCurrentTarget)),
    CLASS(EventTouch, Event, PLAIN(getEventCode, setEventCode), {"new", calls<made<EventTouch>>}),
    CLASS(EventKeyboard, Event),
    CLASS(EventMouse, Event,
        PLAIN(getMouseButton, setMouseButton, getCursorX, getCursorY, setCursorPosition, getScrollX, getScrollY,
            setScrollData),
        {"new", calls<made<EventMouse, EventMouse::MouseEventType>>}),
    CLASS(EventAcceleration, Event),
    CLASS(EventCustom, Event, PLAIN(getEventName), {"new", calls<made<EventCustom, string>>}),
    CLASS(EventFocus, Event),

    CLASS(Touch, Ref,
        PLAIN(create, setTouchInfo, getLocation, getPreviousLocation, getStartLocation, getDelta, getLocationInView,
            getPreviousLocationInView, getStartLocationInView),
        {"getId", calls<&Touch::getID>}, {"init", [](Touch&) { return true; }}, {"new", calls<made<Touch>>}),

    CLASS(EventDispatcher, Ref,
        PLAIN(setEnabled, isEnabled, addEventListenerWithSceneGraphPriority, addEventListenerWithFixedPriority,
            setPriority, removeEventListener, removeEventListenersForType, removeCustomEventListeners,
            removeAllEventListeners, dispatchEvent),
        FN(pauseEventListenersForTarget, with<Node*, bool>, with<Node*>),
        FN(resumeEventListenersForTarget, with<Node*, bool>, with<Node*>),
        FN(removeEventListenersForTarget, with<Node*, bool>, with<Node*>),
        {"addCustomEventListener", calls<addIgnoredListener>}, {"new", calls<makeEventDispatcher>}),
};

}
