// Services outside the engine, such as sound or the store, reach scripts as global tables of plain Lua C functions, and
// call back through global functions of the scripts.
#pragma once

#include "script/bind/Callback.h"

#include <string>

namespace script {

/// Notes a function for the global table `module`. Of two with the same module and name, the first one stays.
void register_method(const std::string& module, const std::string& name, lua_CFunction function);

/// Publishes the modules, before the scripts start. What is registered later is never seen.
void init();

lua_State* get_state();

/// A call of a global function, for arguments that are pushed one by one (`call` does all of it at once):
///
///     push_funs("onVerifyCheck");
///     TypeConverter<std::string>::push_value(serialNumber);
///     do_call(1);
void push_funs(const std::string& name);
void do_call(int count);   // logs an error, passes over a missing function, and leaves the stack as push_funs found it

template<class T> struct TypeConverter {
    static void push_value(const T& value)
    {
        Lua lua{get_state()};
        give(lua, value);
    }
};

}
