#pragma once

#include "script/bind/Callback.h"

namespace cc {

/// Owns the Lua state, with the standard libraries, the engine's functions for scripts, and `require` for the game's
/// own files. There is only one. It is never closed, because objects that Lua knows may be destroyed until the process
/// ends.
class LuaStack {
public:
    LuaStack();
    LuaStack(const LuaStack&) = delete;

    lua_State* getLuaState() const { return _state; }

    // These functions log an error and return false.
    bool executeString(const std::string& code);
    bool executeScriptFile(const std::string& filename);   // plain or signed

    /// Loads a file as a function. Returns an empty one after an error.
    script::Callback loadScriptFile(const std::string& filename);

private:
    script::Callback load(std::string_view code, const std::string& name);

    lua_State* _state;
};

}
