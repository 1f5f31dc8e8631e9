#pragma once

#include "script/bind/Callback.h"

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

    /// A file as a function, or an empty one.
    script::Callback loadScriptFile(const std::string& filename);

private:
    script::Callback load(std::string_view code, const std::string& name);

    lua_State* _state;
};

}
