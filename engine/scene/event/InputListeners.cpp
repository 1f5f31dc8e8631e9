#include "engine/scene/event/InputListeners.h"

#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/TouchTarget.h"
#include "engine/scene/node/Node.h"

#include <functional>

namespace cc {

using std::bind_front;

static constexpr int aheadOfNodes = -1;

InputListeners::InputListeners(InputReceiver& receiver, Node& node) : _receiver(receiver), _node(&node) {}

InputListeners::InputListeners(InputReceiver& receiver, EventDispatcher* dispatcher)
    : _receiver(receiver), _node(nullptr), _dispatcher(dispatcher), _settings{.priority = aheadOfNodes}
{}

InputListeners::~InputListeners()
{
    for (Kind kind : {TOUCH, KEYBOARD, ACCELEROMETER}) stop(kind);
}

void InputListeners::setEnabled(Kind kind, bool enabled)
{
    _inputs[kind].enabled = enabled;
    if (!enabled) stop(kind);
    else if (!_inputs[kind].listener) start(kind);
}

void InputListeners::stop(Kind kind)
{
    const auto listener = std::exchange(_inputs[kind].listener, nullptr);
    if (listener) listener->stopListening();
}

void InputListeners::setTouchSettings(const TouchSettings& settings)
{
    if (settings == _settings) return;
    _settings = settings;
    if (!isEnabled(TOUCH)) return;
    stop(TOUCH);
    start(TOUCH);
}

EventListener* InputListeners::makeTouchListener(InputReceiver& receiver, const TouchSettings& settings)
{
    if (settings.mode != DispatchMode::ALL_AT_ONCE) {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->setSwallowTouches(settings.swallows);
        listener->setTarget(dynamic_cast<TouchTarget*>(&receiver));
        listener->onTouchBegan = bind_front(&InputReceiver::onTouchBegan, &receiver);
        listener->onTouchMoved = bind_front(&InputReceiver::onTouchMoved, &receiver);
        listener->onTouchEnded = bind_front(&InputReceiver::onTouchEnded, &receiver);
        listener->onTouchCancelled = bind_front(&InputReceiver::onTouchCancelled, &receiver);
        return listener;
    }
    auto* listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = bind_front(&InputReceiver::onTouchesBegan, &receiver);
    listener->onTouchesMoved = bind_front(&InputReceiver::onTouchesMoved, &receiver);
    listener->onTouchesEnded = bind_front(&InputReceiver::onTouchesEnded, &receiver);
    listener->onTouchesCancelled = bind_front(&InputReceiver::onTouchesCancelled, &receiver);
    return listener;
}

void InputListeners::start(Kind kind)
{
    auto& listener = _inputs[kind].listener;
    int priority = _node ? 0 : aheadOfNodes;
    if (kind == TOUCH) {
        listener = makeTouchListener(_receiver, _settings);
        priority = _settings.priority;
    } else if (kind == KEYBOARD) {
        auto* keys = EventListenerKeyboard::create();
        keys->onKeyPressed = bind_front(&InputReceiver::onKeyPressed, &_receiver);
        keys->onKeyReleased = bind_front(&InputReceiver::onKeyReleased, &_receiver);
        listener = keys;
    } else {
        listener = EventListenerAcceleration::create(bind_front(&InputReceiver::onAcceleration, &_receiver));
    }
    auto* dispatcher = _node ? _node->getEventDispatcher() : _dispatcher.get();
    if (priority == 0 && _node) dispatcher->addEventListenerWithSceneGraphPriority(listener, _node);
    else dispatcher->addEventListenerWithFixedPriority(listener, priority);
}

}
