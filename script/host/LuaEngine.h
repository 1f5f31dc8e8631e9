#pragma once

#include "engine/base/ScriptEngine.h"
#include "script/host/LuaStack.h"

namespace cc {

/// Sends the events of the engine to the Lua functions that are registered for them.
class LuaEngine : public ScriptEngineProtocol {
public:
    /// Creates the instance at its first use, and sets it as the script engine.
    static LuaEngine* getInstance();

    LuaStack& getLuaStack() { return _stack; }

    ScriptType getScriptType() const override { return kScriptTypeLua; }
    void removeScriptObjectByObject(ScriptObject* object) override;
    void removeScriptHandler(int handler) override;
    int reallocateScriptHandler(int handler) override;
    int executeString(const char* code) override;
    int executeScriptFile(const char* filename) override;
    int executeGlobalFunction(const char* functionName) override;
    int sendEvent(const ScriptEvent& event) override;
    bool handlesEvents(const Ref& control, int events) const override;
    bool handleAssert(const char* message) override;
    bool parseConfig(ConfigType type, const std::string& text) override;

private:
    LuaEngine() = default;

    LuaStack _stack;
};

}
