// The connection between scripts and services outside the engine, such as sound or the store. Scripts call global
// tables of Lua C functions, and the services call global functions of the scripts.
#pragma once

#include "script/bind/Callback.h"

#include <string>

namespace script {

/// Registers a function for the global table `module`. Does nothing if the module already has a function of this name.
void register_method(const std::string& module, const std::string& name, lua_CFunction function);

/// Creates the global tables. It is called once, before the scripts start, so functions that are registered later are
/// missing.
void init();

lua_State* get_state();

/// Calls a global function with arguments that are pushed one by one. (`call` does the same in one step.)
///
///     push_funs("onVerifyCheck");
///     TypeConverter<std::string>::push_value(serialNumber);
///     do_call(1);
void push_funs(const std::string& name);
// Logs an error, does nothing if the function is missing, and restores the stack.
void do_call(int count);

template<class T> struct TypeConverter {
    static void push_value(const T& value)
    {
        Lua lua{get_state()};
        give(lua, value);
    }
};

}
