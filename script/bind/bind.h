// How Lua reaches the engine: a class that scripts see is a list of its functions.
//
//     const Classes sprites = {
//         CLASS(Sprite, Node,                                   // the C++ class, T from here on, and its base in Lua
//             PLAIN(getTexture, isFlippedX, setFlippedX),       // as the engine declares them, static ones too
//             FN(setTexture, with<Texture2D*>, with<string>),   // a method with several forms, tried in this order
//             STATIC(create, with<>, with<string, Rect>),       // the same for a static function
//             {"getFrame", calls<&T::getSpriteFrame>},          // under another name in Lua
//             {"setBlendFunc", [](Sprite& self, GLenum from, GLenum to) { self.setBlendFunc({from, to}); }},
//             {"new", calls<made<T>>}),                         // the plain constructor
//     };
//
// A list stands in script/api/, is declared in script/api/api.h and opened in script/api/api.cpp. A test walks the names
// in tests/script/names.txt and calls each function with all kinds of nonsense: what is bound stands there too.
//
// - A hand-written function is a lambda with C++ types, or the name of a function in `calls`. `T&` as its first parameter
//   makes it a method. Where forms call the engine differently, `method<T>(lambda, with<>...)` takes a generic lambda.
// - `Function("status", calls<&T::getStatus>).asField()` looks like a field to scripts.
// - `TABLE(gl, ...)` is a plain table of functions, called with a dot. Services add `.lastCount()` or `.likeLua()`.
// - A call whose arguments fit no form, or whose self is no living object of the class, does nothing and returns nothing.
//   The log says so once for each place in a script. `nameOf` is what it calls a type; so do the pages in docs/api.
// - nil or a dead object reaches the engine as null only in functions named "set..." and in lines marked `.orNil()`.
// - What the engine points to without owning it, such as a target, must not be set by scripts to something that may die.
// - A type crosses by two functions, found by overload: `bool take(Lua&, int at, T&)` answers whether the value fits,
//   `int give(Lua&, const T&)` pushes it and answers how many Lua values it became. What has none does not compile. Those
//   of the engine's types are in script/host/values.h, with `Rest`, `Any`, `Truth`, `OrEmpty` and `Nil` for unusual
//   arguments. A Lua function is a `Callback`, which any std::function of the engine can hold.
#pragma once

#include "engine/base/Ref.h"

#include <lua.hpp>

#include <cmath>
#include <concepts>
#include <functional>
#include <limits>
#include <map>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace script {

/// What Lua can hold. One Lua value stands for an object as long as it lives, and turns empty when it is destroyed; it
/// does not keep the object alive.
using Object = cc::ScriptObject;

inline constexpr int noFit = -1;

/// What scripts' authors read where a type stands: a name, or an object's class with something around it.
struct TypeName {
    const char* name;
    const std::type_info* object = nullptr;
    const char* after = "";
    const std::type_info* enumeration = nullptr;   // docs/api lists its values
    const char* values = nullptr;                  // that list, for other numbers
};

/// One way to call a function.
struct Form {
    const TypeName* const* arguments;   // null ends them
    const TypeName* result;
};

/// A call from Lua.
struct Lua {
    lua_State* state;
    int first = 1;            // the stack index of the first argument
    int count = 0;            // of arguments
    bool allowsNil = false;   // nil may stand for an object
    bool hasLost = false;     // an argument is gone, and counts as nil
    bool isService = false;   // there nil is no text, and more arguments than needed do not matter
    Object* self = nullptr;

    /// Notes for an error message where the arguments do not fit: of all forms, the one that went furthest counts.
    int refuse(int at, const TypeName& wants)
    {
        if (at >= wrong) wrong = at, wanted = &wants;
        return noFit;
    }
    int wrong = 0;
    const TypeName* wanted = nullptr;
};

/// The Lua value that stands for an object.
struct Handle {
    /// Null once it is destroyed, and already while it is: its destructor may call scripts.
    Object* living() const { return object && counted && counted->getReferenceCount() == 0 ? nullptr : object; }

    Object* object;
    const void* mark;         // tells our values from other userdata
    const cc::Ref* counted;   // the same object, if it is one that has owners
    int ownedReferences = 0;
    bool ownsObject = false;
    bool isCalledOwned = false;   // by tolua.takeownership

    static inline Handle* last;   // what a call last found. It has an object, so Lua has put nothing else in its place
};
Handle* findHandle(lua_State*, int at);
inline Handle* handle(lua_State* L, int at)
{
    void* value = lua_touserdata(L, at);
    return value && value == Handle::last ? Handle::last : findHandle(L, at);
}

// ---- to the engine

bool take(Lua&, int at, bool&);
inline bool take(Lua& lua, int at, double& out)
{
    int isNumber;
    out = lua_tonumberx(lua.state, at, &isNumber);
    return isNumber;
}
bool take(Lua&, int at, std::string&);
bool take(Lua&, int at, std::string_view&);   // valid during the call, like the next one
bool take(Lua&, int at, const char*&);
bool take(Lua&, int at, Object*&);

/// Drops the fraction. A byte or a short keeps the low bits, a larger number stops at the limits of its type.
template<class Whole> Whole whole(double number)
{
    using Limits = std::numeric_limits<std::conditional_t<(sizeof(Whole) < sizeof(int)), int, Whole>>;
    if (std::isnan(number)) return 0;
    if (number <= double(Limits::min())) return Whole(Limits::min());
    return number < double(Limits::max()) ? Whole((long long)(number)) : Whole(Limits::max());
}

template<class T>
concept Number = std::is_arithmetic_v<T> || std::is_enum_v<T>;

template<Number T> bool take(Lua& lua, int at, T& out)
{
    double number;
    if (!take(lua, at, number)) return false;
    if constexpr (std::is_enum_v<T>) out = T{std::underlying_type_t<T>(whole<int>(number))};   // may be none of them
    else if constexpr (std::is_integral_v<T>) out = whole<T>(number);
    else out = T(number);
    return true;
}

template<class T> bool is(const Object* object)
{
    static const std::type_info* last;   // the class that passed last time: dynamic_cast is slow
    if (!object) return false;
    if (&typeid(*object) == last) return true;
    if (!dynamic_cast<const T*>(object)) return false;
    last = &typeid(*object);
    return true;
}

template<std::derived_from<Object> T> bool take(Lua& lua, int at, T*& out)
{
    Object* object;
    if (!take(lua, at, object)) return false;
    out = is<T>(object) ? static_cast<T*>(object) : nullptr;
    return out || !object;
}

// ---- to Lua

int give(Lua&, bool);
inline int give(Lua& lua, double value) { return lua_pushnumber(lua.state, value), 1; }
int give(Lua&, const char*);   // nil for null
int give(Lua&, std::string_view);
int give(Lua&, const std::string&);
int give(Lua&, const Object*);
int give(Lua&, const void*) = delete;
template<Number T> int give(Lua& lua, T number) { return give(lua, double(number)); }

/// "cc.Sprite" for an object, living or not, "class cc.Sprite" for its class, or Lua's own type.
std::string typeAt(lua_State*, int at);

/// Pushes the table in which an object keeps what scripts have put there. False when it has none yet.
bool pushPeer(lua_State*, int at);

/// Gives the object at index 1 the table on top of the stack to keep its own fields in, or none for nil.
void setPeer(lua_State*);

/// As messages and docs/api write it, with the classes' names in Lua: "(Node, number)".
std::string textOf(const TypeName&);
std::string argumentsOf(const Form&);

/// Whether the object's own class is open to scripts. Another object counts as the nearest base that is.
bool isOpen(const Object&);

/// Tells a script's author about a call, once for each place in the script.
void warn(const std::string& text);
void warnOfStranger(lua_State*, int at, const TypeName& list);   // which is left out of the list

// ---- a call

/// The types of the arguments in one form of a function.
template<class... A> struct With {};
template<class... A> inline constexpr With<A...> with;

template<class T> inline constexpr TypeName nameOf{"table"};
template<std::derived_from<Object> T> inline constexpr TypeName nameOf<T*>{"", &typeid(T)};
template<Number T> inline constexpr TypeName nameOf<T>{"number"};
template<Number T>
requires std::is_enum_v<T>
inline constexpr TypeName nameOf<T>{.name = "number", .enumeration = &typeid(T)};
template<> inline constexpr TypeName nameOf<void>{""};
template<> inline constexpr TypeName nameOf<bool>{"boolean"};
template<> inline constexpr TypeName nameOf<std::string>{"string"};
template<> inline constexpr TypeName nameOf<std::string_view>{"string"};
template<> inline constexpr TypeName nameOf<const char*>{"string"};
inline constexpr TypeName noArgument{"[no object]"};

template<class... A> inline constexpr const TypeName* namesOf[] = {&nameOf<A>..., nullptr};
template<class R, class... A> inline constexpr Form formOf{namesOf<A...>, &nameOf<std::decay_t<R>>};

/// Keeps an argument during a call: the engine may call scripts meanwhile, and these may let go of it.
template<class T> struct Kept {
    explicit Kept(const T&) {}
};
template<std::derived_from<cc::Ref> T> struct Kept<T*> : cc::RefPtr<const cc::Ref> {
    using RefPtr::RefPtr;
};

/// Takes one argument after the other, then calls the engine with them. Answers the number of results, or noFit.
template<class Engine, class... Taken> int run(Lua& lua, const Engine& engine, With<>, Taken&... taken)
{
    if (lua.count != sizeof...(taken) && !lua.isService) return lua.refuse(lua.first + sizeof...(taken), noArgument);
    if constexpr (std::is_void_v<decltype(engine(taken...))>) return engine(taken...), 0;
    else return give(lua, engine(taken...));
}
template<class Engine, class Next, class... Rest, class... Taken>
int run(Lua& lua, const Engine& engine, With<Next, Rest...>, Taken&... taken)
{
    const int at = lua.first + sizeof...(taken);
    Next next{};
    if (!take(lua, at, next)) return lua.refuse(at, nameOf<Next>);
    const Kept<Next> keep(next);
    return run(lua, engine, With<Rest...>{}, taken..., next);
}

// ---- a function

/// Calls a method of the engine. One instance serves all classes: it depends only on the types of arguments and result.
template<class Method, class R, class... A> int runMethod(Lua& lua, const void* method)
{
    return run(
        lua, [&](A&... a) -> R { return (lua.self->**static_cast<const Method*>(method))(a...); }, With<A...>{});
}

/// Calls `Engine` on self, or on nothing when T is void.
template<class T, class Engine, class... A> decltype(auto) callEngine(Object* self, A&... a)
{
    if constexpr (std::is_void_v<T>) return Engine{}(a...);
    else return Engine{}(static_cast<T&>(*self), a...);
}
template<class T, class Engine, class... A> int runForm(Lua& lua, With<A...> form)
{
    return run(
        lua, [&](A&... a) -> decltype(auto) { return callEngine<T, Engine>(lua.self, a...); }, form);
}
template<class T, class Engine, class... A> constexpr Form formWith(With<A...>)
{
    return formOf<decltype(callEngine<T, Engine>(nullptr, std::declval<A&>()...)), A...>;
}
/// Calls it in the first form that the arguments fit.
template<class T, class Engine, class... Forms> int runForms(Lua& lua, const void*)
{
    int results = noFit;
    (void)(((results = runForm<T, Engine>(lua, Forms{})) != noFit) || ...);
    return results;
}

template<class T, class Engine, class... Forms> inline constexpr Form formsOf[] = {formWith<T, Engine>(Forms{})..., {}};
template<class R, class... A> inline constexpr Form formsOfMethod[] = {formOf<R, A...>, {}};

template<class Method, class Own, Own method> inline constexpr Method methodAs = static_cast<Method>(method);

/// Whether games call methods of the class for many objects in every frame. Those that take numbers are then compiled as
/// one piece each, which takes a third off the time of a call and adds half a kilobyte to the program.
template<class T> inline constexpr bool isBusy = false;

template<class Form> inline constexpr bool takesNumbers = false;
template<class... A> inline constexpr bool takesNumbers<With<A...>> = (Number<A> && ...);

int callMethod(lua_State*);                    // how Lua calls all other methods
int fail(lua_State*, const std::exception&);   // raises what the engine threw

/// Tries the first forms, as long as they take numbers. What is unusual about a call is left to `callMethod`.
template<class T, class Engine, class... Forms> [[gnu::flatten]] int callAtOnce(lua_State* L)
{
    Lua lua{L, 2, lua_gettop(L) - 1};
    const Handle* self = handle(L, 1);
    lua.self = self ? self->living() : nullptr;
    if (!is<T>(lua.self)) return callMethod(L);
    const cc::RefPtr<const cc::Ref> keep = self->counted;
    int results = noFit;
    try {
        (void)((!takesNumbers<Forms> || (results = runForm<T, Engine>(lua, Forms{})) != noFit) || ...);
    } catch (const std::exception& error) {
        return fail(L, error);
    }
    return results != noFit ? results : callMethod(L);
}
template<class T, class Engine, class First, class... Forms> constexpr lua_CFunction onePiece(First, Forms...)
{
    if constexpr (isBusy<T> && takesNumbers<First>) return callAtOnce<T, Engine, First, Forms...>;
    else return nullptr;
}

/// Names a function of the engine.
template<auto F> struct Calls {
    template<class Method, class Own> static constexpr const void* method = &methodAs<Method, Own, F>;
    template<class... A> decltype(auto) operator()(A&... a) const { return std::invoke(F, a...); }
};
template<auto F> inline constexpr Calls<F> calls;

/// How to call the engine.
struct Way {
    int (*run)(Lua&, const void* method) = nullptr;
    bool (*isSelf)(const Object*) = nullptr;   // null for what is called on the class
    const void* method = nullptr;
    const Form* forms = nullptr;        // an empty one ends them
    bool takesSelf = false;             // called on an object, but sees to that itself
    lua_CFunction onePiece = nullptr;   // does the same for most calls, and faster
};
/// A method, or a static function, in several forms that call the engine differently.
template<class T, class Engine, class... Forms> constexpr Way method(Engine, Forms...)
{
    return {runForms<T, Engine, Forms...>, is<T>, nullptr, formsOf<T, Engine, Forms...>, false,
        onePiece<T, Engine>(Forms{}...)};
}
template<class Engine, class... Forms> constexpr Way function(Engine, Forms...)
{
    return {runForms<void, Engine, Forms...>, nullptr, nullptr, formsOf<void, Engine, Forms...>};
}

template<class Engine, class T, class R, class... A> constexpr Way wayOf(Engine, R (T::*)(A...))
{
    using Method = R (Object::*)(A...);
    return {runMethod<Method, R, std::decay_t<A>...>, is<T>, Engine::template method<Method, R (T::*)(A...)>,
        formsOfMethod<R, std::decay_t<A>...>, false, onePiece<T, Engine>(With<std::decay_t<A>...>{})};
}
template<class Engine, class T, class R, class... A> constexpr Way wayOf(Engine, R (T::*)(A...) const)
{
    using Method = R (Object::*)(A...) const;
    return {runMethod<Method, R, std::decay_t<A>...>, is<T>, Engine::template method<Method, R (T::*)(A...) const>,
        formsOfMethod<R, std::decay_t<A>...>, false, onePiece<T, Engine>(With<std::decay_t<A>...>{})};
}
template<class Engine, std::derived_from<Object> T, class R, class... A> constexpr Way wayOf(Engine, R (*)(T&, A...))
{
    return method<T>(Engine{}, With<std::decay_t<A>...>{});
}
template<class Engine, class R, class... A> constexpr Way wayOf(Engine, R (*)(A...))
{
    return function(Engine{}, With<std::decay_t<A>...>{});
}

/// A function of a class.
struct Function {
    const char* name = nullptr;   // null ends a list
    Way way;
    bool allowsNil = false;
    bool isField = false;
    const char* error = nullptr;

    constexpr Function() = default;
    constexpr Function(const char* name, Way way)
        : name(name), way(way), allowsNil(std::string_view(name).starts_with("set"))
    {}
    template<auto F> constexpr Function(const char* name, Calls<F> engine) : Function(name, wayOf(engine, F)) {}
    template<class Lambda>
    requires std::is_empty_v<Lambda>
    constexpr Function(const char* name, Lambda engine) : Function(name, wayOf(engine, +engine)) {}

    /// Lets nil stand for an object.
    constexpr Function orNil() const
    {
        Function f = *this;
        f.allowsNil = true;
        return f;
    }
    /// Lets scripts read and write it like a field: it is called with the new value, or without any.
    constexpr Function asField() const
    {
        Function f = *this;
        f.isField = true;
        return f;
    }
    /// Raises "error in function 'name'." for a call that does not fit.
    constexpr Function orError(const char* name) const
    {
        Function f = *this;
        f.error = name;
        return f;
    }
};

/// The function "new": the plain constructor.
template<class T, class... A> T* made(A... a) { return cc::autoreleased<T>(a...); }

// ---- a class

/// What becomes of calls whose arguments do not fit.
enum class Manner {
    logging,     // they do nothing, and the log says so
    raising,     // they raise an error
    lastCount,   // as the first; and the last arguments count, so that a service can be called with a colon too
    likeLua,     // they raise the errors of Lua's own functions
};

struct Class {
    const char* name;
    const Function* functions;
    const std::type_info& type;
    const std::type_info& base;   // void for none
    bool (*is)(const Object*);    // null for a plain table of functions, called with a dot
    Manner manner = Manner::logging;

    Class raising() const { return {name, functions, type, base, is, Manner::raising}; }
    Class lastCount() const { return {name, functions, type, base, is, Manner::lastCount}; }
    Class likeLua() const { return {name, functions, type, base, is, Manner::likeLua}; }
};
using Classes = std::vector<Class>;

/// Prepares the one state that scripts run in.
void start(lua_State*);

/// That state, for calls from the engine.
lua_State* mainState();

/// Makes the classes fields of the global table `module`. A base comes before what derives from it.
/// The list stays. If it has a chapter in docs/api, that tells of it.
void open(const char* module, const Classes&, const char* chapter = nullptr);

struct Module {
    std::string name;
    const Classes* classes;
};
/// All that are open and have a chapter, by its name.
const std::map<std::string, Module>& openModules();

/// How many references to the object scripts own, of those that they retained or were given. They can release only
/// these: an object that scripts release too often would vanish from under the engine.
int& ownedReferences(const Object&);

/// Empties the Lua value of an object that is being destroyed.
void forget(const Object&);

}

#define CLASS(Name, Base, ...)                                                                                         \
    [] {                                                                                                               \
        using T = Name;                                                                                                \
        static constexpr script::Function functions[] = {__VA_ARGS__ __VA_OPT__(, ){}};                                \
        return script::Class{#Name, functions, typeid(T), typeid(Base), script::is<T>};                                \
    }()

#define TABLE(Name, ...)                                                                                               \
    [] {                                                                                                               \
        static constexpr script::Function functions[] = {__VA_ARGS__, {}};                                             \
        return script::Class{#Name, functions, typeid(void), typeid(void), nullptr};                                   \
    }()

#define FN(name, ...)                                                                                                  \
    script::Function(#name,                                                                                            \
        script::method<T>([](auto& self, auto&... a) -> decltype(auto) { return self.name(a...); }, __VA_ARGS__))

#define STATIC(name, ...)                                                                                              \
    script::Function(#name, script::function([](auto&... a) -> decltype(auto) { return T::name(a...); }, __VA_ARGS__))

// The preprocessor has no loop: it reads its own output again and again, and each time takes the next name.
#define PLAIN(...) SCRIPT_AGAIN4(SCRIPT_PLAIN(__VA_ARGS__))
#define SCRIPT_PLAIN(name, ...)                                                                                        \
    script::Function(#name, script::calls<&T::name>) __VA_OPT__(, SCRIPT_NEXT SCRIPT_PARENTHESES(__VA_ARGS__))
#define SCRIPT_NEXT() SCRIPT_PLAIN
#define SCRIPT_PARENTHESES ()
#define SCRIPT_AGAIN4(...) SCRIPT_AGAIN3(SCRIPT_AGAIN3(SCRIPT_AGAIN3(SCRIPT_AGAIN3(__VA_ARGS__))))
#define SCRIPT_AGAIN3(...) SCRIPT_AGAIN2(SCRIPT_AGAIN2(SCRIPT_AGAIN2(SCRIPT_AGAIN2(__VA_ARGS__))))
#define SCRIPT_AGAIN2(...) SCRIPT_AGAIN1(SCRIPT_AGAIN1(SCRIPT_AGAIN1(SCRIPT_AGAIN1(__VA_ARGS__))))
#define SCRIPT_AGAIN1(...) __VA_ARGS__
