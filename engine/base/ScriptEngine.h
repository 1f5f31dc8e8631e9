#pragma once

#include "engine/base/Permanent.h"
#include "engine/base/Ref.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace cc {

class Component;
class Event;
class Layer;
class Node;
class Touch;
struct Acceleration;

enum ScriptType { kScriptTypeNone, kScriptTypeLua, kScriptTypeMirrored };
enum class ScriptNodeAction { enter, exit, enterTransitionDidFinish, exitTransitionDidStart, cleanup };

// The events that the engine sends to scripts. Their pointers are valid only during the call.
struct NodeScriptData {
    Node* node;
    ScriptNodeAction action;
};
struct MenuScriptData {
    Node* item;
};
struct SchedulerScriptData {
    int handler;
    float elapse;
};
struct TouchScriptData {
    int actionType;   // EventTouch::EventCode
    Layer* layer;
    Touch* touch;
    Event* event;
};
struct TouchesScriptData {
    int actionType;
    Layer* layer;
    std::span<Touch* const> touches;
    Event* event;
};
struct KeypadScriptData {
    int actionType;   // the key
    Layer* layer;
};
struct AccelerationScriptData {
    Layer* layer;
    const Acceleration& acceleration;
};
struct ControlScriptData {
    Ref* control;
    int events;   // bits of Control::EventType
};
struct CommonScriptData {
    int handler;
    std::string_view eventName;
    Ref* eventSource = nullptr;
    std::string_view eventSourceClassName = "cc.Ref";
};
struct ComponentScriptData {
    Component* component;
    ScriptNodeAction action;
};
using ScriptEvent =
    std::variant<NodeScriptData, MenuScriptData, SchedulerScriptData, TouchScriptData, TouchesScriptData,
        KeypadScriptData, AccelerationScriptData, ControlScriptData, CommonScriptData, ComponentScriptData>;

/// The interface through which the engine uses a script language.
class ScriptEngineProtocol {
public:
    enum class ConfigType { NONE, TRIGGER };

    virtual ~ScriptEngineProtocol() = default;
    virtual ScriptType getScriptType() const = 0;

    virtual void removeScriptObjectByObject(ScriptObject* object) = 0;   // called by the object's destructor
    virtual void removeScriptHandler(int handler) = 0;
    virtual int reallocateScriptHandler(int handler) = 0;   // returns another handler for the same function
    virtual int executeString(const char* code) = 0;
    virtual int executeScriptFile(const char* filename) = 0;
    virtual int executeGlobalFunction(const char* functionName) = 0;   // returns 0 when there is no such function
    virtual int sendEvent(const ScriptEvent& event) = 0;   // returns the result of the handler, or 0 without one
    /// Whether a script has a handler for one of these events, which are bits of Control::EventType.
    virtual bool handlesEvents(const Ref& control, int events) const = 0;
    virtual bool handleAssert(const char* message) = 0;
    virtual void setCalledFromScript(bool) {}
    virtual bool isCalledFromScript() const { return false; }
    virtual bool parseConfig(ConfigType type, const std::string& text) = 0;
};

/// Holds the script engine, if the game has one.
class ScriptEngineManager : public Permanent<ScriptEngineManager> {
public:
    void setScriptEngine(std::unique_ptr<ScriptEngineProtocol> engine);
    ScriptEngineProtocol* getScriptEngine() const { return _scriptEngine.get(); }

private:
    std::unique_ptr<ScriptEngineProtocol> _scriptEngine;
};

/// Sends an event to the script engine. Returns the result of its handler, or 0 without one.
int sendScriptEvent(const ScriptEvent& event);

}
