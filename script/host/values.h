// Conversions of the engine's types between Lua and C++. In Lua, most of them are tables with named fields.
#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Map.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/renderer/BlendFunc.h"
#include "script/bind/Callback.h"

#include <cstdint>
#include <optional>
#include <span>
#include <tuple>

namespace cc {
class Node;
struct FontDefinition;
struct TTFConfig;
class Value;
using ValueVector = std::vector<Value>;
using ValueMap = std::unordered_map<std::string, Value>;
using ValueMapIntKey = std::unordered_map<int, Value>;
}
namespace cc::ui {
struct Margin;
}

namespace script {

// ---- tables with named fields; a missing one reads as 0

bool take(Lua&, int at, cc::Vec2&);
bool take(Lua&, int at, cc::Vec3&);
bool take(Lua&, int at, cc::Vec4&);
bool take(Lua&, int at, cc::Size&);
bool take(Lua&, int at, cc::Rect&);
bool take(Lua&, int at, cc::Color3B&);
bool take(Lua&, int at, cc::Color4B&);
bool take(Lua&, int at, cc::Color4F&);
bool take(Lua&, int at, cc::AffineTransform&);
bool take(Lua&, int at, cc::BlendFunc&);
bool take(Lua&, int at, cc::ui::Margin&);
bool take(Lua&, int at, cc::FontDefinition&);
bool take(Lua&, int at, cc::TTFConfig&);
int give(Lua&, const cc::Vec2&);
int give(Lua&, const cc::Vec3&);
int give(Lua&, const cc::Size&);
int give(Lua&, const cc::Rect&);
int give(Lua&, const cc::Color3B&);
int give(Lua&, const cc::Color4B&);
int give(Lua&, const cc::Color4F&);
int give(Lua&, const cc::AffineTransform&);
int give(Lua&, const cc::BlendFunc&);
int give(Lua&, const cc::ui::Margin&);
int give(Lua&, const cc::FontDefinition&);
int give(Lua&, const cc::TTFConfig&);

template<> inline constexpr TypeName nameOf<cc::Vec2>{"{x, y}"};
template<> inline constexpr TypeName nameOf<cc::Vec3>{"{x, y, z}"};
template<> inline constexpr TypeName nameOf<cc::Vec4>{"{x, y, z, w}"};
template<std::derived_from<cc::Size> T> inline constexpr TypeName nameOf<T>{"{width, height}"};
template<> inline constexpr TypeName nameOf<cc::Rect>{"{x, y, width, height}"};
template<> inline constexpr TypeName nameOf<cc::Color3B>{"{r, g, b}"};
template<> inline constexpr TypeName nameOf<cc::Color4B>{"{r, g, b, a}"};
template<> inline constexpr TypeName nameOf<cc::Color4F>{"{r, g, b, a from 0 to 1}"};
template<> inline constexpr TypeName nameOf<cc::AffineTransform>{"{a, b, c, d, tx, ty}"};
template<> inline constexpr TypeName nameOf<cc::BlendFunc>{"{src, dst}"};
template<> inline constexpr TypeName nameOf<cc::ui::Margin>{"{left, top, right, bottom}"};
template<> inline constexpr TypeName nameOf<cc::FontDefinition>{"{fontName, fontSize, ...}"};
template<> inline constexpr TypeName nameOf<cc::TTFConfig>{"{fontFilePath, fontSize, ...}"};

template<> inline constexpr bool isBusy<cc::Node> = true;
template<> inline constexpr bool isNumeric<cc::Vec2> = true;
template<> inline constexpr bool isNumeric<cc::Vec3> = true;
template<> inline constexpr bool isNumeric<cc::Size> = true;
template<> inline constexpr bool isNumeric<cc::Color3B> = true;

// ---- the types of a property list

bool take(Lua&, int at, cc::Value&);         // accepts any value
bool take(Lua&, int at, cc::ValueVector&);   // in a ValueVector, ValueMap or ValueMapIntKey, numbers become strings
bool take(Lua&, int at, cc::ValueMap&);
bool take(Lua&, int at, cc::ValueMapIntKey&);
/// A template, because other types would otherwise be converted to a Value.
template<std::same_as<cc::Value> T> int give(Lua&, const T&);
int give(Lua&, const cc::ValueVector&);
int give(Lua&, const cc::ValueMap&);
int give(Lua&, const cc::ValueMapIntKey&);   // the keys become strings

template<> inline constexpr TypeName nameOf<cc::Value>{"any"};

// ---- arrays

template<> inline constexpr TypeName nameOf<cc::Mat4>{"{16 numbers}"};
template<> inline constexpr TypeName nameOf<std::vector<std::string>>{"{string, ...}"};
template<Number T> inline constexpr TypeName nameOf<std::vector<T>>{"{number, ...}"};
template<std::derived_from<std::vector<cc::Vec2>> T> inline constexpr TypeName nameOf<T>{"{{x, y}, ...}"};
template<> inline constexpr TypeName nameOf<std::span<const std::uint8_t>>{"string"};
template<class T> inline constexpr TypeName nameOf<cc::Vector<T*>>{"{", &typeid(T), ", ...}"};
// Accepts any value. Reads up to 16 numbers, column by column, and leaves the other elements unchanged.
bool take(Lua&, int at, cc::Mat4&);
int give(Lua&, const cc::Mat4&);
bool take(Lua&, int at, std::vector<cc::Vec2>&);           // false if an element isn't a point
bool take(Lua&, int at, std::span<const std::uint8_t>&);   // the bytes of a string, valid during the call

/// An array of strings or numbers. Skips elements of other types.
template<class T> bool take(Lua& lua, int at, std::vector<T>& out)
{
    if (!lua_istable(lua.state, at)) return false;
    for (int i = 1, size = lua_objlen(lua.state, at); i <= size; ++i) {
        lua_rawgeti(lua.state, at, i);
        if (T element{}; !lua_isnil(lua.state, -1) && take(lua, lua_gettop(lua.state), element)) out.push_back(element);
        lua_pop(lua.state, 1);
    }
    return true;
}

/// An array of objects. Skips other elements and logs them, except nil and false, which may stand for an object that
/// the game doesn't want.
template<class T> bool take(Lua& lua, int at, cc::Vector<T*>& out)
{
    if (!lua_istable(lua.state, at)) return false;
    Lua elements{lua.state};
    for (int i = 1, size = lua_objlen(lua.state, at); i <= size; ++i) {
        lua_rawgeti(lua.state, at, i);
        const int element = lua_gettop(lua.state);
        if (T * object; take(elements, element, object)) out.pushBack(object);
        else if (lua_toboolean(lua.state, element)) warnOfWrongElement(lua.state, element, nameOf<cc::Vector<T*>>);
        lua_pop(lua.state, 1);
    }
    return true;
}

template<class Elements> int giveArray(Lua& lua, const Elements& elements)
{
    lua_createtable(lua.state, elements.size(), 0);
    int i = 0;
    for (auto& element : elements) {
        give(lua, element);
        lua_rawseti(lua.state, -2, ++i);
    }
    return 1;
}
template<class T> int give(Lua& lua, const std::vector<T>& elements) { return giveArray(lua, elements); }
template<class T> int give(Lua& lua, std::span<T> elements) { return giveArray(lua, elements); }

/// Skips objects whose class is not open to scripts.
template<class T> int give(Lua& lua, const cc::Vector<T*>& objects)
{
    lua_createtable(lua.state, objects.size(), 0);
    int i = 0;
    for (T* object : objects) {
        if (!isOpen(*object)) continue;
        give(lua, object);
        lua_rawseti(lua.state, -2, ++i);
    }
    return 1;
}
template<class T> int give(Lua& lua, const cc::Map<std::string, T*>& objects)
{
    lua_newtable(lua.state);
    for (auto& [key, object] : objects) {
        if (!isOpen(*object)) continue;
        give(lua, key);
        give(lua, object);
        lua_rawset(lua.state, -3);
    }
    return 1;
}

// ---- special arguments and results

/// A function that the engine stores. Any other value removes the previous function.
template<class R, class... A> bool take(Lua& lua, int at, cc::Callback<R(A...)>& out)
{
    Callback function;
    take(lua, at, function);
    if (function) out = function;
    return true;
}
template<> inline constexpr TypeName nameOf<Callback>{"function"};
template<class R, class... A>
inline constexpr TypeName nameOf<cc::Callback<R(A...)>>{
    .name = "function or nil", .enumeration = [] {
        const std::type_info* event = nullptr;   // the type of its events
        ((std::is_enum_v<std::decay_t<A>> ? void(event = nameOf<std::decay_t<A>>.enumeration) : void()), ...);
        return event;
    }()};

/// Several results: a pair, a tuple or an array.
template<class T>
requires requires { std::tuple_size<T>::value; }
int give(Lua& lua, const T& results)
{
    constexpr int size = std::tuple_size_v<T>;
    if constexpr (size > LUA_MINSTACK / 2) lua_checkstack(lua.state, size);
    int count = 0;
    std::apply([&](auto&... result) { ((count += give(lua, result)), ...); }, results);   // in this order
    return count;
}
template<class A, class B> bool take(Lua& lua, int at, std::pair<A, B>& both)
{
    return take(lua, at, both.first) && take(lua, at + 1, both.second);
}

template<Number A, Number B> inline constexpr TypeName nameOf<std::pair<A, B>>{"number, number"};

/// One result, or none.
template<class T> inline constexpr TypeName nameOf<std::optional<T>> = nameOf<T>;
template<class T> int give(Lua& lua, const std::optional<T>& value) { return value ? give(lua, *value) : 0; }

/// An argument that must exist, but isn't used.
struct Any {};
template<> inline constexpr TypeName nameOf<Any>{"any"};
inline bool take(Lua&, int, Any&) { return true; }

/// Any number of arguments that aren't used.
struct Ignored {};
template<std::derived_from<Ignored> T> inline constexpr TypeName nameOf<T>{"..."};
inline bool take(Lua& lua, int at, Ignored&)
{
    lua.count = at - lua.first + 1;
    return true;
}

/// Nothing but nil.
struct Nil {};
template<> inline constexpr TypeName nameOf<Nil>{"nil"};
inline bool take(Lua& lua, int at, Nil&) { return lua_isnil(lua.state, at); }

/// A boolean as in Lua: all values except nil and false are true.
struct LuaBoolean {
    bool value;
    operator bool() const { return value; }
};
template<> inline constexpr TypeName nameOf<LuaBoolean>{"boolean"};
inline bool take(Lua& lua, int at, LuaBoolean& out)
{
    out.value = lua_toboolean(lua.state, at);
    return true;
}

/// An argument of type T. A value of another type counts as 0 or as an empty string.
template<class T> struct OrEmpty {
    T value{};
    operator const T&() const { return value; }
};
template<class T> inline constexpr TypeName nameOf<OrEmpty<T>> = nameOf<T>;
template<class T> bool take(Lua& lua, int at, OrEmpty<T>& out)
{
    if (!take(lua, at, out.value)) out.value = T{};
    return true;
}

/// All remaining arguments but nil, as if they came in a table.
template<class List> struct Rest : List {};
template<class List> inline constexpr TypeName nameOf<Rest<List>>{"..."};
template<class List> bool take(Lua& lua, int at, Rest<List>& out)
{
    lua_newtable(lua.state);
    const int table = lua_gettop(lua.state);
    for (int i = at, number = 0; i < lua.first + lua.count; ++i) {
        if (lua_isnil(lua.state, i)) continue;
        lua_pushvalue(lua.state, i);
        lua_rawseti(lua.state, table, ++number);
    }
    lua.count = at - lua.first + 1;
    return take(lua, table, static_cast<List&>(out));
}

/// Like Rest, but there must be at least one argument.
template<class List> struct OneOrMore : Rest<List> {};
template<class List> inline constexpr TypeName nameOf<OneOrMore<List>>{"..."};
template<class List> bool take(Lua& lua, int at, OneOrMore<List>& out)
{
    return at < lua.first + lua.count && take(lua, at, static_cast<Rest<List>&>(out));
}

}
