#pragma once

#include <lua.hpp>

#include <string>

namespace cc {

/// Owns the Lua state: the standard libraries, everything that scripts see of the engine, and `require` for the game's
/// own files. There is one, and it is never closed: objects that Lua knows may die until the process ends.
class LuaStack {
public:
    LuaStack();
    LuaStack(const LuaStack&) = delete;

    lua_State* getLuaState() const { return _state; }

    // An error is logged. These answer false for one.
    bool executeString(const std::string& code);
    bool executeScriptFile(const std::string& filename);   // plain or signed

private:
    bool execute(std::string_view code, const std::string& name);

    lua_State* _state;
};

}
