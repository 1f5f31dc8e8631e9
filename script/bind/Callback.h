#pragma once

#include "script/bind/bind.h"

#include <memory>

namespace script {

// The steps of a call to Lua, for code that can't use `Call`.
int pushMessageHandler(lua_State*);   // returns its index, and reserves stack space for the arguments
void pushGlobal(lua_State*, const char* name);
/// Leaves all results on the stack; returns false after an error.
bool callProtected(lua_State*, int arguments, int handler);

/// A call from the engine to Lua. An error in a script is one log line, and the game goes on.
class Call {
public:
    explicit Call(const char* global);   // if this isn't a function, nothing is called
    explicit Call(int function);
    ~Call();   // restores the stack, because a script may be running
    Call(const Call&) = delete;

    explicit operator bool() const { return _isFunction; }

    /// Returns true if the function has run to its end.
    template<class... A> bool run(const A&... a)
    {
        if (!_isFunction) return false;
        int arguments = 0;
        ((arguments += give(_lua, a)), ...);
        return callProtected(_lua.state, arguments, _bottom);
    }
    bool hasResult() const { return !lua_isnoneornil(_lua.state, _bottom + 1); }
    /// The result as an integer: a number without its fraction, 1 for true, 0 for any other value.
    int status() const;
    /// The result as this type. An empty value if it has another type.
    template<class R> R resultAs()
    {
        R result{};
        return take(_lua, _bottom + 1, result) ? result : R{};
    }

private:
    Lua _lua;
    int _bottom;   // the stack index of the message handler; the function and later its results are above it
    bool _isFunction;
};

/// Calls a global function of the scripts. Returns its status, or 0 when there is no such function.
template<class... A> int call(const char* global, const A&... a)
{
    Call call(global);
    return call.run(a...) ? call.status() : 0;
}

/// The engine stores Lua functions under numbers. 0 stands for no function. Each number must be dropped exactly once,
/// because another function may get it afterwards.
int keepFunction(lua_State*, int at);
int keepFunctionAgain(int number);
void dropFunction(int number);

/// A reference to a Lua function, which exists as long as any copy of the reference. An empty one does nothing.
class Callback {
public:
    explicit operator bool() const { return bool(_function); }
    int number() const { return _function ? *_function : 0; }

    template<class... A> int operator()(const A&... a) const
    {
        if (!_function) return 0;
        Call call(number());
        return call.run(a...) ? call.status() : 0;
    }
    /// The result as this type. An empty value if it has another type.
    template<class R, class... A> R ask(const A&... a) const
    {
        Call call(number());
        return call.run(a...) ? call.resultAs<R>() : R{};
    }

private:
    friend bool take(Lua&, int at, Callback&);
    std::shared_ptr<const int> _function;
};

/// Accepts any value. If it isn't a function, the callback is empty, and the log says so unless a function is removed.
bool take(Lua&, int at, Callback&);

/// Passes an error message to the scripts' function `__G__TRACKBACK__`. If there is none, logs it with the call stack.
void report(const char* message);

}
