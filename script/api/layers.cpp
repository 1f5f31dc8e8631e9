#include "engine/2d/drawing/TouchTrailLayer.h"
#include "engine/2d/menu/Menu.h"
#include "engine/controls/Control.h"
#include "engine/controls/ScrollView.h"
#include "engine/scene/event/CCAccelerometerDispatcher.h"
#include "engine/scene/node/LayerGradient.h"
#include "engine/scene/node/LayerMultiplex.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

template<class... T> bool isOneOf(const Layer& layer) { return (dynamic_cast<const T*>(&layer) || ...); }

/// Whether the class of the layer handles touches itself. Then scripts must not change its touch settings.
bool needsTouches(const Layer& self) { return isOneOf<Menu, extension::Control, extension::ScrollView>(self); }

void registerTouch(Layer& self, const Callback& handler, LuaBoolean isMultiTouch = {}, OrEmpty<int> priority = {},
    LuaBoolean swallows = {true})
{
    if (needsTouches(self))
        return warn("Layer:registerScriptTouchHandler does nothing for a layer that handles touches itself");
    self.getInput().setTouchSettings({InputListeners::DispatchMode(!isMultiTouch), swallows, priority});
    addHandler<HandlerType::TOUCHES>(self, handler);
}

/// Removes the Lua function and its event listener.
template<HandlerType type, InputListeners::Kind kind> void unregister(Layer& self)
{
    if (kind != InputListeners::TOUCH || !needsTouches(self)) self.getInput().stop(kind);
    removeHandler<type>(self);
}

}

const Classes layers = {
    CLASS(Layer, Node, PLAIN(create),
        {"registerScriptTouchHandler",
            method<T>([](auto&... a) { registerTouch(a...); }, with<Callback>, with<Callback, LuaBoolean>,
                with<Callback, LuaBoolean, OrEmpty<int>>, with<Callback, LuaBoolean, OrEmpty<int>, LuaBoolean>)},
        {"registerScriptKeypadHandler", calls<addHandler<HandlerType::KEYPAD>>},
        {"registerScriptAccelerateHandler", calls<addHandler<HandlerType::ACCELEROMETER>>},
        {"unregisterScriptTouchHandler", calls<unregister<HandlerType::TOUCHES, InputListeners::TOUCH>>},
        {"unregisterScriptKeypadHandler", calls<unregister<HandlerType::KEYPAD, InputListeners::KEYBOARD>>},
        {"unregisterScriptAccelerateHandler",
            calls<unregister<HandlerType::ACCELEROMETER, InputListeners::ACCELEROMETER>>},

        {"setTouchEnabled", [](Layer& self, LuaBoolean enabled) { self.setTouchEnabled(enabled); }},
        {"setTouchMode", [](Layer& self, OrEmpty<Layer::DispatchMode> mode) { self.setTouchMode(mode); }},
        {"setSwallowsTouches", [](Layer& self, LuaBoolean swallows) { self.setSwallowsTouches(swallows); }},
        {"setKeyboardEnabled", [](Layer& self, LuaBoolean enabled) { self.setKeyboardEnabled(enabled); }},
        {"setAccelerometerEnabled", [](Layer& self, LuaBoolean enabled) { self.setAccelerometerEnabled(enabled); }},
        {"setAccelerometerInterval",
            [](Layer&, OrEmpty<float> seconds) {
                CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerInterval(seconds);
            }},
        PLAIN(isTouchEnabled, getTouchMode, isSwallowsTouches, isKeyboardEnabled, isAccelerometerEnabled)),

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
