// Binds the engine to Lua. For each class that scripts can use, there is a list of its functions:
//
//     const Classes sprites = {
//         CLASS(Sprite, Node,                                   // the C++ class, called T below, and its base in Lua
//             PLAIN(getTexture, isFlippedX, setFlippedX),       // as the engine declares them, also static functions
//             FN(setTexture, with<Texture2D*>, with<string>),   // a method with several overloads, tried in this order
//             STATIC(create, with<>, with<string, Rect>),       // the same for a static function
//             {"getFrame", calls<&T::getSpriteFrame>},          // a function with another name in Lua
//             {"setBlendFunc", [](Sprite& self, GLenum from, GLenum to) { self.setBlendFunc({from, to}); }},
//             {"new", calls<made<T>>}),                         // the constructor
//     };
//
// The lists are in script/api/. Declare a new list in script/api/api.h, and open it in script/api/api.cpp. From then on,
// tests/script/names.lua calls each of its functions with many kinds of invalid arguments.
//
// - A hand-written function is a lambda with C++ types, or the name of a function in `calls`. With `T&` as its first
//   parameter, it is a method. If its overloads call the engine differently, pass a generic lambda to
//   `method<T>(lambda, with<>...)`.
// - `Function("status", calls<&T::getStatus>).asField()` looks like a field to scripts.
// - `TABLE(gl, ...)` is a plain table of functions, which scripts call with a dot. Services add `.lastCount()` or
//   `.likeLua()`.
// - A call does nothing and returns nothing if its arguments match no overload, or if self is not a living object of
//   the class. It is logged with the line of the script. `nameOf` is the name of a type in the log and in docs/api.
// - The engine gets nil or a destroyed object as null only in functions whose names begin with "set", and in those that
//   are marked with `.orNil()`.
// - Scripts must not be able to set a pointer that the engine doesn't own, such as a target, because its object may be
//   destroyed while the engine still uses the pointer.
// - Two overloaded functions convert each type: `bool take(Lua&, int at, T&)` reads a Lua value, and returns false if
//   it isn't valid for the type. `int give(Lua&, const T&)` pushes a value, and returns the number of Lua values. A
//   type without them doesn't compile. Those of the engine's types are in script/host/values.h, with `Rest`, `Any`,
//   `LuaBoolean`, `OrEmpty` and `Nil` for unusual arguments. A Lua function is a `script::Callback`, which any
//   `cc::Callback` and std::function of the engine can hold.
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

/// An object that Lua can hold. It has a single Lua value, which becomes empty when the object is destroyed. Lua
/// doesn't keep the object alive.
using Object = cc::ScriptObject;

inline constexpr int noFit = -1;

/// The name of a type in the log and in docs/api. For objects, the name of the class is between `name` and `after`.
struct TypeName {
    const char* name;
    const std::type_info* object = nullptr;
    const char* after = "";
    const std::type_info* enumeration = nullptr;   // docs/api lists its values
    const char* values = nullptr;                  // the same list for a number without an enumeration
};

/// The types of the arguments and the result in one overload of a function.
struct Overload {
    const TypeName* const* arguments;   // ends with null
    const TypeName* result;
};

/// A call from Lua.
struct Lua {
    lua_State* state;
    int first = 1;            // the stack index of the first argument
    int count = 0;            // the number of arguments
    bool allowsNil = false;   // nil may stand for an object
    bool hasLost = false;     // an argument is a destroyed object, which counts as nil
    bool isService = false;   // for services: nil isn't a valid string, and additional arguments are ignored
    Object* self = nullptr;
    bool lacksFunction = false;   // an argument that should be a function has another type

    /// Stores the first invalid argument for the error message. Of several overloads, the message describes the one with
    /// the most valid arguments.
    int refuse(int at, const TypeName& wants)
    {
        if (at >= wrong) wrong = at, wanted = &wants;
        return noFit;
    }
    int wrong = 0;
    const TypeName* wanted = nullptr;
};

/// The content of an object's Lua value.
struct Handle {
    /// Null when the object is destroyed. Null also during its destructor, which may call scripts.
    Object* living() const { return object && counted && counted->getReferenceCount() == 0 ? nullptr : object; }

    Object* object;
    const void* mark;         // distinguishes these values from other userdata
    const cc::Ref* counted;   // the same object if it is reference-counted, otherwise null
    int ownedReferences = 0;
    bool ownsObject = false;
    bool isCalledOwned = false;   // set by tolua.takeownership

    static inline Handle* last;   // the last result of `handle`; it has an object, so Lua hasn't reused its memory
};
Handle* findHandle(lua_State*, int at);
inline Handle* handle(lua_State* L, int at)
{
    void* value = lua_touserdata(L, at);
    return value && value == Handle::last ? Handle::last : findHandle(L, at);
}

// ---- from Lua to the engine

bool take(Lua&, int at, bool&);
inline bool take(Lua& lua, int at, double& out)
{
    int isNumber;
    out = lua_tonumberx(lua.state, at, &isNumber);
    return isNumber;
}
bool take(Lua&, int at, std::string&);
bool take(Lua&, int at, std::string_view&);   // valid during the call, like const char*
bool take(Lua&, int at, const char*&);
bool take(Lua&, int at, Object*&);

/// Removes the fraction. Types smaller than int keep the low bits; larger types are limited to their range.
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
    /// May be a number that the enum doesn't have.
    if constexpr (std::is_enum_v<T>) out = T{std::underlying_type_t<T>(whole<int>(number))};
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

// ---- from the engine to Lua

int give(Lua&, bool);
inline int give(Lua& lua, double value) { return lua_pushnumber(lua.state, value), 1; }
int give(Lua&, const char*);   // nil for null
int give(Lua&, std::string_view);
int give(Lua&, const std::string&);
int give(Lua&, const Object*);
int give(Lua&, const void*) = delete;
template<Number T> int give(Lua& lua, T number) { return give(lua, double(number)); }

/// "cc.Sprite" for an object, even if it is destroyed, "class cc.Sprite" for its class, or Lua's own type.
std::string typeAt(lua_State*, int at);

/// Pushes the table with the fields that scripts have added to an object. Returns false if there is none yet.
bool pushPeer(lua_State*, int at);

/// Uses the table on top of the stack for the fields of the object at index 1. Nil removes its table.
void setPeer(lua_State*);

/// The text for the log and docs/api, with the names of classes in Lua: "(Node, number)".
std::string textOf(const TypeName&);
std::string argumentsOf(const Overload&);

/// Whether the object's own class is open to scripts. Otherwise scripts see the object as its nearest open base class.
bool isOpen(const Object&);

/// Whether an error or a wrong call has also occurred within the last second. It isn't logged again then: mistakes in
/// every frame would hide the first one, which may be their cause. Each time the mistake returns later, this second
/// becomes `growth` times as long.
bool isRepeated(const std::string& mistake, int growth = 1);

/// Logs a problem with the current call from a script, and the line of the script.
void warn(const std::string& text);
void warnOfWrongElement(lua_State*, int at, const TypeName& list);   // an element that is left out because of its type

// ---- a call

/// The types of the arguments in one overload of a function.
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
template<class R, class... A> inline constexpr Overload overloadOf{namesOf<A...>, &nameOf<std::decay_t<R>>};

/// Retains an argument during a call, because a script that the engine calls meanwhile may release it.
template<class T> struct Kept {
    explicit Kept(const T&) {}
};
template<std::derived_from<cc::Ref> T> struct Kept<T*> : cc::RefPtr<const cc::Ref> {
    using RefPtr::RefPtr;
};

/// Converts the arguments one after another, then calls the engine with them. Returns the number of results, or noFit
/// if an argument is invalid.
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

/// Calls a method of the engine. This template depends only on the types of the arguments and the result, so all
/// classes share its instances.
template<class Method, class R, class... A> int runMethod(Lua& lua, const void* method)
{
    return run(
        lua, [&](A&... a) -> R { return (lua.self->**static_cast<const Method*>(method))(a...); }, With<A...>{});
}

/// Calls `Engine` with self, or without it when T is void.
template<class T, class Engine, class... A> decltype(auto) callEngine(Object* self, A&... a)
{
    if constexpr (std::is_void_v<T>) return Engine{}(a...);
    else return Engine{}(static_cast<T&>(*self), a...);
}
template<class T, class Engine, class... A> int runOverload(Lua& lua, With<A...> arguments)
{
    return run(
        lua, [&](A&... a) -> decltype(auto) { return callEngine<T, Engine>(lua.self, a...); }, arguments);
}
template<class T, class Engine, class... A> constexpr Overload overloadWith(With<A...>)
{
    return overloadOf<decltype(callEngine<T, Engine>(nullptr, std::declval<A&>()...)), A...>;
}
/// Calls the first overload that accepts the arguments.
template<class T, class Engine, class... Overloads> int runOverloads(Lua& lua, const void*)
{
    int results = noFit;
    (void)(((results = runOverload<T, Engine>(lua, Overloads{})) != noFit) || ...);
    return results;
}

template<class T, class Engine, class... Overloads>
inline constexpr Overload overloadsOf[] = {overloadWith<T, Engine>(Overloads{})..., {}};
template<class R, class... A> inline constexpr Overload overloadsOfMethod[] = {overloadOf<R, A...>, {}};

template<class Method, class Own, Own method> inline constexpr Method methodAs = static_cast<Method>(method);

/// Whether games call methods of the class for many objects in every frame. Methods that take numbers are then compiled
/// into one function each. That reduces the time of a call by a third, and needs half a kilobyte for each method.
template<class T> inline constexpr bool isBusy = false;

/// Whether a value of the type is a number or a table of numbers, such as a point.
template<class T> inline constexpr bool isNumeric = Number<T>;

template<class Arguments> inline constexpr bool takesNumbers = false;
template<class... A> inline constexpr bool takesNumbers<With<A...>> = (isNumeric<A> && ...);

int callMethod(lua_State*);                    // the Lua function for all other methods
int fail(lua_State*, const std::exception&);   // converts a C++ exception to a Lua error

/// Tries the first overloads, as long as they take only numbers. `callMethod` handles all other cases.
template<class T, class Engine, class... Overloads> [[gnu::flatten]] int callFast(lua_State* L)
{
    Lua lua{L, 2, lua_gettop(L) - 1};
    const Handle* self = handle(L, 1);
    lua.self = self ? self->living() : nullptr;
    if (!is<T>(lua.self)) return callMethod(L);
    const cc::RefPtr<const cc::Ref> keep = self->counted;
    int results = noFit;
    // With a copy for each overload, `lua` itself stays in registers.
    const auto fits = [&](Lua copy, auto types) { return (results = runOverload<T, Engine>(copy, types)) != noFit; };
    try {
        (void)((!takesNumbers<Overloads> || fits(lua, Overloads{})) || ...);
    } catch (const std::exception& error) {
        return fail(L, error);
    }
    return results != noFit ? results : callMethod(L);
}
template<class T, class Engine, class First, class... Overloads> constexpr lua_CFunction fastCall(First, Overloads...)
{
    if constexpr (isBusy<T> && takesNumbers<First>) return callFast<T, Engine, First, Overloads...>;
    else return nullptr;
}

/// Refers to a function of the engine.
template<auto F> struct Calls {
    template<class Method, class Own> static constexpr const void* method = &methodAs<Method, Own, F>;
    template<class... A> decltype(auto) operator()(A&... a) const { return std::invoke(F, a...); }
};
template<auto F> inline constexpr Calls<F> calls;

/// How to call a function of the engine.
struct Binding {
    int (*run)(Lua&, const void* method) = nullptr;
    bool (*isSelf)(const Object*) = nullptr;   // null for a static function
    const void* method = nullptr;
    const Overload* overloads = nullptr;   // ends with an empty one
    bool takesSelf = false;                // called on an object, but checks that itself
    lua_CFunction fastCall = nullptr;      // a faster function for most calls, or null
};
/// A method or a static function whose overloads call the engine differently.
template<class T, class Engine, class... Overloads> constexpr Binding method(Engine, Overloads...)
{
    return {runOverloads<T, Engine, Overloads...>, is<T>, nullptr, overloadsOf<T, Engine, Overloads...>, false,
        fastCall<T, Engine>(Overloads{}...)};
}
template<class Engine, class... Overloads> constexpr Binding function(Engine, Overloads...)
{
    return {runOverloads<void, Engine, Overloads...>, nullptr, nullptr, overloadsOf<void, Engine, Overloads...>};
}

template<class Engine, class T, class R, class... A> constexpr Binding bindingOf(Engine, R (T::*)(A...))
{
    using Method = R (Object::*)(A...);
    return {runMethod<Method, R, std::decay_t<A>...>, is<T>, Engine::template method<Method, R (T::*)(A...)>,
        overloadsOfMethod<R, std::decay_t<A>...>, false, fastCall<T, Engine>(With<std::decay_t<A>...>{})};
}
template<class Engine, class T, class R, class... A> constexpr Binding bindingOf(Engine, R (T::*)(A...) const)
{
    using Method = R (Object::*)(A...) const;
    return {runMethod<Method, R, std::decay_t<A>...>, is<T>, Engine::template method<Method, R (T::*)(A...) const>,
        overloadsOfMethod<R, std::decay_t<A>...>, false, fastCall<T, Engine>(With<std::decay_t<A>...>{})};
}
template<class Engine, std::derived_from<Object> T, class R, class... A>
constexpr Binding bindingOf(Engine, R (*)(T&, A...))
{
    return method<T>(Engine{}, With<std::decay_t<A>...>{});
}
template<class Engine, class R, class... A> constexpr Binding bindingOf(Engine, R (*)(A...))
{
    return function(Engine{}, With<std::decay_t<A>...>{});
}

/// A function of a class.
struct Function {
    const char* name = nullptr;   // null ends a list
    Binding binding;
    bool allowsNil = false;
    bool isField = false;
    const char* error = nullptr;

    constexpr Function() = default;
    constexpr Function(const char* name, Binding binding)
        : name(name), binding(binding), allowsNil(std::string_view(name).starts_with("set"))
    {}
    template<auto F> constexpr Function(const char* name, Calls<F> engine) : Function(name, bindingOf(engine, F)) {}
    template<class Lambda>
    requires std::is_empty_v<Lambda>
    constexpr Function(const char* name, Lambda engine) : Function(name, bindingOf(engine, +engine)) {}

    /// Accepts nil as an object.
    constexpr Function orNil() const
    {
        Function f = *this;
        f.allowsNil = true;
        return f;
    }
    /// Lets scripts use the function like a field. It is called without arguments to read the field, and with the new
    /// value to set it.
    constexpr Function asField() const
    {
        Function f = *this;
        f.isField = true;
        return f;
    }
    /// Raises "error in function 'name'." for a call with invalid arguments.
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

/// What happens to calls with invalid arguments.
enum class MismatchPolicy {
    logging,   // they do nothing, and are logged
    raising,   // they raise an error
    /// Like `logging`; only the last arguments are used, so that scripts can also call a service with a colon.
    lastCount,
    likeLua,   // they raise errors like Lua's own functions
};

struct Class {
    const char* name;
    const Function* functions;
    const std::type_info& type;
    const std::type_info& base;   // void for none
    bool (*is)(const Object*);    // null for a plain table of functions, called with a dot
    MismatchPolicy policy = MismatchPolicy::logging;

    Class raising() const { return {name, functions, type, base, is, MismatchPolicy::raising}; }
    Class lastCount() const { return {name, functions, type, base, is, MismatchPolicy::lastCount}; }
    Class likeLua() const { return {name, functions, type, base, is, MismatchPolicy::likeLua}; }
};
using Classes = std::vector<Class>;

/// Prepares the one state that scripts run in.
void start(lua_State*);

/// The Lua state, for calls from the engine.
lua_State* mainState();

/// Adds the classes to the global table `module`. Base classes come first. The list must exist as long as scripts run.
/// `chapter` is its chapter in docs/api, or null.
void open(const char* module, const Classes&, const char* chapter = nullptr);

struct Module {
    std::string name;
    const Classes* classes;
};
/// All modules that have a chapter, by the name of the chapter.
const std::map<std::string, Module>& openModules();

/// The number of references to the object that scripts own: they have retained it, or got it from a function such as
/// newImage. Scripts can release only these. Otherwise they could destroy an object that the engine still uses.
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

// The preprocessor has no loops. These macros expand their own output again and again, each time with the next name.
#define PLAIN(...) SCRIPT_AGAIN4(SCRIPT_PLAIN(__VA_ARGS__))
#define SCRIPT_PLAIN(name, ...)                                                                                        \
    script::Function(#name, script::calls<&T::name>) __VA_OPT__(, SCRIPT_NEXT SCRIPT_PARENTHESES(__VA_ARGS__))
#define SCRIPT_NEXT() SCRIPT_PLAIN
#define SCRIPT_PARENTHESES ()
#define SCRIPT_AGAIN4(...) SCRIPT_AGAIN3(SCRIPT_AGAIN3(SCRIPT_AGAIN3(SCRIPT_AGAIN3(__VA_ARGS__))))
#define SCRIPT_AGAIN3(...) SCRIPT_AGAIN2(SCRIPT_AGAIN2(SCRIPT_AGAIN2(SCRIPT_AGAIN2(__VA_ARGS__))))
#define SCRIPT_AGAIN2(...) SCRIPT_AGAIN1(SCRIPT_AGAIN1(SCRIPT_AGAIN1(SCRIPT_AGAIN1(__VA_ARGS__))))
#define SCRIPT_AGAIN1(...) __VA_ARGS__
