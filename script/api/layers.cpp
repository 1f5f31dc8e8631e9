#include "engine/2d/drawing/TouchTrailLayer.h"
#include "engine/2d/node/LayerGradient.h"
#include "engine/2d/node/LayerMultiplex.h"
#include "engine/director/Device.h"
#include "engine/event/EventDispatcher.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

/// How a script wants a layer to receive touches, keys and the accelerometer, and the listeners that see to it. The
/// events go to the Lua functions that are registered for the layer. It stands apart from the layer's own input.
class LayerInput : public Ref {
public:
    explicit LayerInput(Layer& layer) : _layer(&layer), _dispatcher(layer.getEventDispatcher()) {}
    ~LayerInput() override
    {
        listen(touch, nullptr);
        listen(keyboard, nullptr);
        listen(accelerometer, nullptr);
    }

    struct TouchSettings {
        int mode = 0;       // 0: all touches of an event together; else one at a time
        int priority = 0;   // 0: the layer's place in the scene
        bool swallows = false;
        bool operator==(const TouchSettings&) const = default;
    };
    void setTouchSettings(const TouchSettings& newSettings)
    {
        if (newSettings == settings) return;
        settings = newSettings;
        if (isTouchEnabled) setTouchEnabled(true);
    }
    void setTouchEnabled(bool enabled)
    {
        isTouchEnabled = enabled;
        listen(touch,
            !enabled        ? nullptr
            : settings.mode ? listenToOneTouch()
                            : listenToAllTouches(),
            settings.priority);
    }
    void setKeyboardEnabled(bool enabled)
    {
        isKeyboardEnabled = enabled;
        listen(keyboard, enabled ? listenToKeys() : nullptr);
    }
    void setAccelerometerEnabled(bool enabled)
    {
        isAccelerometerEnabled = enabled;
        Device::setAccelerometerEnabled(enabled);
        listen(accelerometer, enabled ? listenToAccelerometer() : nullptr);
    }

    /// Replaces a listener, or takes it away.
    void listen(RefPtr<EventListener>& current, EventListener* next, int priority = 0)
    {
        if (current) _dispatcher->removeEventListener(current);
        current = next;
        if (!next) return;
        if (priority) _dispatcher->addEventListenerWithFixedPriority(next, priority);
        else _dispatcher->addEventListenerWithSceneGraphPriority(next, _layer);
    }

    RefPtr<EventListener> touch, keyboard, accelerometer;
    TouchSettings settings;
    bool isTouchEnabled = false, isKeyboardEnabled = false, isAccelerometerEnabled = false;

private:
    using Code = EventTouch::EventCode;

    auto sendTouch(Code code) const
    {
        return [=, layer = _layer](Touch* touch, Event* event) {
            return sendScriptEvent(TouchScriptData{int(code), layer, touch, event});
        };
    }
    auto sendTouches(Code code) const
    {
        return [=, layer = _layer](const std::vector<Touch*>& touches, Event* event) {
            sendScriptEvent(TouchesScriptData{int(code), layer, touches, event});
        };
    }

    EventListener* listenToOneTouch() const
    {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->setSwallowTouches(settings.swallows);
        listener->onTouchBegan = sendTouch(Code::BEGAN);
        listener->onTouchMoved = sendTouch(Code::MOVED);
        listener->onTouchEnded = sendTouch(Code::ENDED);
        listener->onTouchCancelled = sendTouch(Code::CANCELLED);
        return listener;
    }
    EventListener* listenToAllTouches() const
    {
        auto* listener = EventListenerTouchAllAtOnce::create();
        listener->onTouchesBegan = sendTouches(Code::BEGAN);
        listener->onTouchesMoved = sendTouches(Code::MOVED);
        listener->onTouchesEnded = sendTouches(Code::ENDED);
        listener->onTouchesCancelled = sendTouches(Code::CANCELLED);
        return listener;
    }
    EventListener* listenToKeys() const
    {
        auto* listener = EventListenerKeyboard::create();
        listener->onKeyReleased = [layer = _layer](EventKeyboard::KeyCode key, Event*) {
            sendScriptEvent(KeypadScriptData{int(key), layer});
        };
        return listener;
    }
    EventListener* listenToAccelerometer() const
    {
        return EventListenerAcceleration::create([layer = _layer](Acceleration* acceleration, Event*) {
            sendScriptEvent(AccelerationScriptData{layer, *acceleration});
        });
    }

    Layer* _layer;
    RefPtr<EventDispatcher> _dispatcher;
};

LayerInput* findInput(Layer& self) { return ScriptHandlerMgr::getInstance()->getAttachment<LayerInput>(&self); }

LayerInput& inputOf(Layer& self)
{
    if (auto* input = findInput(self)) return *input;
    auto input = makeRef<LayerInput>(self);
    ScriptHandlerMgr::getInstance()->attach(&self, input);
    return *input;
}

/// Answers nothing at all for a layer whose input no script has touched.
template<auto get> auto ask(Layer& self)
{
    auto* input = findInput(self);
    return input ? std::optional(get(*input)) : std::nullopt;
}

void registerTouch(
    Layer& self, const Callback& handler, Truth isMultiTouch = {}, OrEmpty<int> priority = {}, Truth swallows = {true})
{
    inputOf(self).setTouchSettings({!isMultiTouch, priority, swallows});
    addHandler<HandlerType::TOUCHES>(self, handler);
}

/// Takes the Lua function away, and the listener that feeds it.
template<HandlerType type, auto listener> void unregister(Layer& self)
{
    if (auto* input = findInput(self)) input->listen(input->*listener, nullptr);
    removeHandler<type>(self);
}

}

const Classes layers = {
    CLASS(Layer, Node, PLAIN(create),
        {"registerScriptTouchHandler",
            method<T>([](auto&... a) { registerTouch(a...); }, with<Callback>, with<Callback, Truth>,
                with<Callback, Truth, OrEmpty<int>>, with<Callback, Truth, OrEmpty<int>, Truth>)},
        {"registerScriptKeypadHandler", calls<addHandler<HandlerType::KEYPAD>>},
        {"registerScriptAccelerateHandler", calls<addHandler<HandlerType::ACCELEROMETER>>},
        {"unregisterScriptTouchHandler", calls<unregister<HandlerType::TOUCHES, &LayerInput::touch>>},
        {"unregisterScriptKeypadHandler", calls<unregister<HandlerType::KEYPAD, &LayerInput::keyboard>>},
        {"unregisterScriptAccelerateHandler",
            calls<unregister<HandlerType::ACCELEROMETER, &LayerInput::accelerometer>>},

        {"setTouchEnabled", [](Layer& self, Truth enabled) { inputOf(self).setTouchEnabled(enabled); }},
        {"setTouchMode",
            [](Layer& self, OrEmpty<int> mode) {
                auto& input = inputOf(self);
                input.setTouchSettings({mode, input.settings.priority, input.settings.swallows});
            }},
        {"setSwallowsTouches",
            [](Layer& self, Truth swallows) {
                auto& input = inputOf(self);
                input.setTouchSettings({input.settings.mode, input.settings.priority, swallows});
            }},
        {"setKeyboardEnabled", [](Layer& self, Truth enabled) { inputOf(self).setKeyboardEnabled(enabled); }},
        {"setAccelerometerEnabled", [](Layer& self, Truth enabled) { inputOf(self).setAccelerometerEnabled(enabled); }},
        {"setAccelerometerInterval", [](Layer&, OrEmpty<float> seconds) { Device::setAccelerometerInterval(seconds); }},

        {"isTouchEnabled", calls<ask<[](LayerInput& input) { return input.isTouchEnabled; }>>},
        {"getTouchMode", calls<ask<[](LayerInput& input) { return input.settings.mode; }>>},
        {"isSwallowsTouches", calls<ask<[](LayerInput& input) { return input.settings.swallows; }>>},
        {"isKeyboardEnabled", calls<ask<[](LayerInput& input) { return input.isKeyboardEnabled; }>>},
        {"isAccelerometerEnabled", calls<ask<[](LayerInput& input) { return input.isAccelerometerEnabled; }>>}),

    CLASS(LayerColor, Layer, PLAIN(changeWidth, changeHeight, changeWidthAndHeight),
        STATIC(create, with<>, with<Color4B>, with<Color4B, float, float>),
        {"setBlendFunc", calls<setBlendFunc<LayerColor>>}),
    CLASS(LayerGradient, LayerColor,
        PLAIN(getStartColor, setStartColor, getEndColor, setEndColor, getStartOpacity, setStartOpacity, getEndOpacity,
            setEndOpacity, getVector, setVector, isCompressedInterpolation, setCompressedInterpolation),
        STATIC(create, with<>, with<Color4B, Color4B, Vec2>, with<Color4B, Color4B>)),
    CLASS(TouchTrailLayer, Layer, PLAIN(setMultipleEnabled),
        STATIC(create, with<string>, with<string, int>, with<string, int, float>, with<string, int, float, float>,
            with<string, int, float, float, bool>, with<string, int, float, float, bool, bool>)),
    CLASS(LayerMultiplex, Layer, PLAIN(addLayer, switchTo, switchToAndReleaseMe),
        {"create", [](OneOrMore<Vector<Layer*>> layers) { return LayerMultiplex::createWithArray(layers); }}),
};

}
