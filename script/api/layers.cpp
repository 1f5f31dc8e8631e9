#include "engine/2d/drawing/TouchTrailLayer.h"
#include "engine/2d/node/LayerGradient.h"
#include "engine/2d/node/LayerMultiplex.h"
#include "engine/event/CCAccelerometerDispatcher.h"
#include "engine/event/EventDispatcher.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

/// The input that a script has switched on for a layer, apart from the layer's own. It goes to the Lua functions that are
/// registered for the layer.
class LayerInput : public Ref, public InputReceiver {
public:
    explicit LayerInput(Layer& layer) : listeners(*this, layer), _layer(&layer) { listeners.setSwallowsTouches(false); }

    InputListeners listeners;

private:
    using Code = EventTouch::EventCode;

    int send(Code code, Touch* touch, Event* event) const
    {
        return sendScriptEvent(TouchScriptData{int(code), _layer, touch, event});
    }
    void send(Code code, Touches touches, Event* event) const
    {
        sendScriptEvent(TouchesScriptData{int(code), _layer, touches, event});
    }
    bool onTouchBegan(Touch* touch, Event* event) override { return send(Code::BEGAN, touch, event); }
    void onTouchMoved(Touch* touch, Event* event) override { send(Code::MOVED, touch, event); }
    void onTouchEnded(Touch* touch, Event* event) override { send(Code::ENDED, touch, event); }
    void onTouchCancelled(Touch* touch, Event* event) override { send(Code::CANCELLED, touch, event); }
    void onTouchesBegan(Touches touches, Event* event) override { send(Code::BEGAN, touches, event); }
    void onTouchesMoved(Touches touches, Event* event) override { send(Code::MOVED, touches, event); }
    void onTouchesEnded(Touches touches, Event* event) override { send(Code::ENDED, touches, event); }
    void onTouchesCancelled(Touches touches, Event* event) override { send(Code::CANCELLED, touches, event); }
    void onKeyReleased(EventKeyboard::KeyCode key, Event*) override
    {
        sendScriptEvent(KeypadScriptData{int(key), _layer});
    }
    void onAcceleration(Acceleration* acceleration, Event*) override
    {
        sendScriptEvent(AccelerationScriptData{_layer, *acceleration});
    }

    Layer* _layer;
};

LayerInput* findInput(Layer& self) { return ScriptHandlerMgr::getInstance()->getAttachment<LayerInput>(&self); }

InputListeners& inputOf(Layer& self)
{
    if (auto* input = findInput(self)) return input->listeners;
    auto input = makeRef<LayerInput>(self);
    ScriptHandlerMgr::getInstance()->attach(&self, input);
    return input->listeners;
}

/// Answers nothing at all for a layer whose input no script has touched.
template<auto get> auto ask(Layer& self)
{
    auto* input = findInput(self);
    return input ? std::optional(get(input->listeners)) : std::nullopt;
}

template<InputListeners::Kind kind> auto isEnabled(Layer& self)
{
    return ask<[](auto& input) { return input.isEnabled(kind); }>(self);
}

template<InputListeners::Kind kind> void enable(Layer& self, Truth enabled)
{
    if (kind == InputListeners::ACCELEROMETER)
        CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerEnabled(enabled);
    inputOf(self).setEnabled(kind, enabled);
}

void registerTouch(
    Layer& self, const Callback& handler, Truth isMultiTouch = {}, OrEmpty<int> priority = {}, Truth swallows = {true})
{
    inputOf(self).setTouchSettings({InputListeners::DispatchMode(!isMultiTouch), swallows, priority});
    addHandler<HandlerType::TOUCHES>(self, handler);
}

/// Takes the Lua function away, and the listener that feeds it.
template<HandlerType type, InputListeners::Kind kind> void unregister(Layer& self)
{
    if (auto* input = findInput(self)) input->listeners.stop(kind);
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
        {"unregisterScriptTouchHandler", calls<unregister<HandlerType::TOUCHES, InputListeners::TOUCH>>},
        {"unregisterScriptKeypadHandler", calls<unregister<HandlerType::KEYPAD, InputListeners::KEYBOARD>>},
        {"unregisterScriptAccelerateHandler",
            calls<unregister<HandlerType::ACCELEROMETER, InputListeners::ACCELEROMETER>>},

        {"setTouchEnabled", calls<enable<InputListeners::TOUCH>>},
        {"setTouchMode",
            [](Layer& self, OrEmpty<InputListeners::DispatchMode> mode) { inputOf(self).setTouchMode(mode); }},
        {"setSwallowsTouches", [](Layer& self, Truth swallows) { inputOf(self).setSwallowsTouches(swallows); }},
        {"setKeyboardEnabled", calls<enable<InputListeners::KEYBOARD>>},
        {"setAccelerometerEnabled", calls<enable<InputListeners::ACCELEROMETER>>},
        {"setAccelerometerInterval",
            [](Layer&, OrEmpty<float> seconds) {
                CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerInterval(seconds);
            }},

        {"isTouchEnabled", calls<isEnabled<InputListeners::TOUCH>>},
        {"getTouchMode", calls<ask<[](auto& input) { return input.getTouchSettings().mode; }>>},
        {"isSwallowsTouches", calls<ask<[](auto& input) { return input.getTouchSettings().swallows; }>>},
        {"isKeyboardEnabled", calls<isEnabled<InputListeners::KEYBOARD>>},
        {"isAccelerometerEnabled", calls<isEnabled<InputListeners::ACCELEROMETER>>}),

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
