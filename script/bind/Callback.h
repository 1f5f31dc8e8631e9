#pragma once

#include "script/bind/bind.h"

#include <memory>

namespace script {

// The steps of a call to Lua, for where `Call` does not fit.
int pushMessageHandler(lua_State*);   // answers its index, and makes room for the arguments
void pushGlobal(lua_State*, const char* name);
bool callProtected(lua_State*, int arguments, int handler);   // leaves all results; false after an error

/// A call from the engine to Lua. An error in a script is one log line, and the game goes on.
class Call {
public:
    explicit Call(const char* global);   // may be no function: then nothing is called
    explicit Call(int function);
    ~Call();   // leaves the stack as it was: a script may be running below
    Call(const Call&) = delete;

    explicit operator bool() const { return _isFunction; }

    /// Answers whether the function ran to its end.
    template<class... A> bool run(const A&... a)
    {
        if (!_isFunction) return false;
        int arguments = 0;
        ((arguments += give(_lua, a)), ...);
        return callProtected(_lua.state, arguments, _bottom);
    }
    /// What the script answered: a number without its fraction, 1 for true, 0 for anything else.
    int status() const;
    /// The answer as this type, or an empty value.
    template<class R> R answer()
    {
        R result{};
        return take(_lua, _bottom + 1, result) ? result : R{};
    }

private:
    Lua _lua;
    int _bottom;   // the index of the message handler; the function, and later its results, lie above
    bool _isFunction;
};

/// Calls a global function of the scripts with these arguments. 0 when there is none.
template<class... A> int call(const char* global, const A&... a)
{
    Call call(global);
    return call.run(a...) ? call.status() : 0;
}

/// The numbers under which the engine keeps Lua functions. 0 stands for none. Who was
/// given a number drops it once: another function may get it then.
int keepFunction(lua_State*, int at);
int keepFunctionAgain(int number);
void dropFunction(int number);

/// A Lua function that the engine keeps, with all copies of this. An empty one does nothing.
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
    /// The answer as this type, or an empty value.
    template<class R, class... A> R ask(const A&... a) const
    {
        Call call(number());
        return call.run(a...) ? call.answer<R>() : R{};
    }

private:
    friend bool take(Lua&, int at, Callback&);
    std::shared_ptr<const int> _function;
};

/// Any value fits, and one that is no function makes an empty callback.
bool take(Lua&, int at, Callback&);

/// Hands a message about a script to the scripts' own `__G__TRACKBACK__`, or logs it with the calls that led there.
void report(const char* message);

}
