#include "script/host/LuaEngine.h"

#include "engine/math/View.h"
#include "engine/scene/event/Touch.h"
#include "engine/scene/node/Layer.h"
#include "script/host/ScriptHandlerMgr.h"
#include "script/host/values.h"

namespace cc {
namespace {

using HandlerType = ScriptHandlerMgr::HandlerType;

script::Callback handlerOf(const ScriptObject* object, HandlerType type)
{
    return ScriptHandlerMgr::getInstance()->getObjectHandler(object, type);
}

const char* nameOfTouchAction(int action)
{
    static constexpr const char* names[] = {"began", "moved", "ended", "cancelled"};
    return names[action];
}

Vec2 locationOf(const Touch& touch) { return View::toScene(touch.getLocationInView()); }

int deliver(const NodeScriptData& data)
{
    static constexpr const char* names[] = {"enter", "exit", "enterTransitionFinish", "exitTransitionStart", "cleanup"};
    return handlerOf(data.node, HandlerType::NODE)(names[int(data.action)]);
}

int deliver(const MenuScriptData& data)
{
    return handlerOf(data.item, HandlerType::MENU_CLICKED)(data.item->getTag(), data.item);
}

int deliver(const SchedulerScriptData& data)
{
    script::Call call(data.handler);
    return call.run(data.elapse) ? call.status() : 0;
}

int deliver(const TouchScriptData& data)
{
    const Vec2 location = locationOf(*data.touch);
    return handlerOf(data.layer, HandlerType::TOUCHES)(nameOfTouchAction(data.actionType), location.x, location.y);
}

int deliver(const TouchesScriptData& data)
{
    if (data.touches.empty()) return 0;
    std::vector<float> points;   // x, y and ID of each touch
    for (const Touch* touch : data.touches) {
        const Vec2 location = locationOf(*touch);
        points.insert(points.end(), {location.x, location.y, float(touch->getID())});
    }
    return handlerOf(data.layer, HandlerType::TOUCHES)(nameOfTouchAction(data.actionType), points);
}

int deliver(const KeypadScriptData& data)
{
    auto handler = handlerOf(data.layer, HandlerType::KEYPAD);
    switch (EventKeyboard::KeyCode(data.actionType)) {
    case EventKeyboard::KeyCode::KEY_BACK: return handler("backClicked");
    case EventKeyboard::KeyCode::KEY_MENU: return handler("menuClicked");
    default: return 0;
    }
}

int deliver(const AccelerationScriptData& data)
{
    const Acceleration& a = data.acceleration;
    return handlerOf(data.layer, HandlerType::ACCELEROMETER)(a.x, a.y, a.z, a.timestamp);
}

int deliver(const ControlScriptData& data)
{
    const RefPtr keep(data.control);
    int result = 0;
    ScriptHandlerMgr::forEachControlEvent(
        data.events, [&](HandlerType type) { result = handlerOf(data.control, type)(data.control, data.events); });
    return result;
}

int deliver(const CommonScriptData& data)
{
    script::Call call(data.handler);
    bool isDone = data.eventSource ? call.run(data.eventName, data.eventSource) : call.run(data.eventName);
    return isDone ? call.status() : 0;
}

int deliver(const ComponentScriptData&) { return 0; }   // only for script engines that mirror every object

}

LuaEngine* LuaEngine::getInstance()
{
    static LuaEngine* instance = [] {
        auto* engine = new LuaEngine;
        ScriptEngineManager::getInstance()->setScriptEngine(std::unique_ptr<ScriptEngineProtocol>(engine));
        return engine;
    }();
    return instance;
}

void LuaEngine::removeScriptObjectByObject(ScriptObject* object)
{
    ScriptHandlerMgr::getInstance()->removeObjectAllHandlers(object);
    script::forget(*object);
}

void LuaEngine::removeScriptHandler(int handler) { script::dropFunction(handler); }
int LuaEngine::reallocateScriptHandler(int handler)
{
    const int again = script::keepFunctionAgain(handler);
    return again ? again : -1;
}
int LuaEngine::executeString(const char* code) { return _stack.executeString(code); }
int LuaEngine::executeScriptFile(const char* filename) { return _stack.executeScriptFile(filename); }
int LuaEngine::executeGlobalFunction(const char* functionName) { return script::call(functionName); }

int LuaEngine::sendEvent(const ScriptEvent& event)
{
    return std::visit([](auto& data) { return deliver(data); }, event);
}

bool LuaEngine::handlesEvents(const Ref& control, int events) const
{
    bool result = false;
    ScriptHandlerMgr::forEachControlEvent(
        events, [&](HandlerType type) { result = result || handlerOf(&control, type); });
    return result;
}

bool LuaEngine::handleAssert(const char* message) { return script::Call("__G__TRACKBACK__").run(message); }

bool LuaEngine::parseConfig(ConfigType type, const std::string& text)
{
    return script::call("__onParseConfig", type, text);
}

}
