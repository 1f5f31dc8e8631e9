#include "script/host/values.h"

#include "engine/base/Value.h"
#include "engine/text/FontDefinition.h"
#include "engine/text/TTFConfig.h"
#include "engine/ui/layout/LayoutParameter.h"
#include "script/host/tables.h"

#include <charconv>

namespace script {

bool take(Lua& lua, int at, cc::Vec2& v) { return takeNumbers<"x", "y">(lua, at, v.x, v.y); }
bool take(Lua& lua, int at, cc::Vec3& v) { return takeNumbers<"x", "y", "z">(lua, at, v.x, v.y, v.z); }
bool take(Lua& lua, int at, cc::Vec4& v) { return takeNumbers<"x", "y", "z", "w">(lua, at, v.x, v.y, v.z, v.w); }
bool take(Lua& lua, int at, cc::Size& s) { return takeNumbers<"width", "height">(lua, at, s.width, s.height); }
bool take(Lua& lua, int at, cc::Rect& r) { return take(lua, at, r.origin) && take(lua, at, r.size); }
bool take(Lua& lua, int at, cc::Color3B& c) { return takeNumbers<"r", "g", "b">(lua, at, c.r, c.g, c.b); }
bool take(Lua& lua, int at, cc::Color4B& c) { return takeNumbers<"r", "g", "b", "a">(lua, at, c.r, c.g, c.b, c.a); }
bool take(Lua& lua, int at, cc::Color4F& c) { return takeNumbers<"r", "g", "b", "a">(lua, at, c.r, c.g, c.b, c.a); }
bool take(Lua& lua, int at, cc::AffineTransform& t)
{
    return takeNumbers<"a", "b", "c", "d", "tx", "ty">(lua, at, t.a, t.b, t.c, t.d, t.tx, t.ty);
}
bool take(Lua& lua, int at, cc::BlendFunc& f) { return takeNumbers<"src", "dst">(lua, at, f.src, f.dst); }
bool take(Lua& lua, int at, cc::ui::Margin& m)
{
    return takeNumbers<"left", "top", "right", "bottom">(lua, at, m.left, m.top, m.right, m.bottom);
}

int give(Lua& lua, const cc::Vec2& v) { return giveTable(lua, "x", v.x, "y", v.y); }
int give(Lua& lua, const cc::Vec3& v) { return giveTable(lua, "x", v.x, "y", v.y, "z", v.z); }
int give(Lua& lua, const cc::Size& s) { return giveTable(lua, "width", s.width, "height", s.height); }
int give(Lua& lua, const cc::Rect& r)
{
    return giveTable(lua, "x", r.origin.x, "y", r.origin.y, "width", r.size.width, "height", r.size.height);
}
int give(Lua& lua, const cc::Color3B& c) { return giveTable(lua, "r", c.r, "g", c.g, "b", c.b); }
int give(Lua& lua, const cc::Color4B& c) { return giveTable(lua, "r", c.r, "g", c.g, "b", c.b, "a", c.a); }
int give(Lua& lua, const cc::Color4F& c) { return giveTable(lua, "r", c.r, "g", c.g, "b", c.b, "a", c.a); }
int give(Lua& lua, const cc::AffineTransform& t)
{
    return giveTable(lua, "a", t.a, "b", t.b, "c", t.c, "d", t.d, "tx", t.tx, "ty", t.ty);
}
int give(Lua& lua, const cc::BlendFunc& f) { return giveTable(lua, "src", f.src, "dst", f.dst); }
int give(Lua& lua, const cc::ui::Margin& m)
{
    return giveTable(lua, "left", m.left, "top", m.top, "right", m.right, "bottom", m.bottom);
}

bool take(Lua& lua, int at, cc::FontDefinition& font)
{
    if (!lua_istable(lua.state, at)) return false;
    font = {};
    if (!takeField(lua, at, "fontName", font.fontName)) font.fontName = "Arial";
    if (!takeField(lua, at, "fontSize", font.fontSize)) font.fontSize = 32;
    font.horizontalAlignment = {};
    font.verticalAlignment = {};
    takeField(lua, at, "fontAlignmentH", font.horizontalAlignment);
    takeField(lua, at, "fontAlignmentV", font.verticalAlignment);
    takeField(lua, at, "fontFillColor", font.fillColor);
    takeField(lua, at, "fontDimensions", font.dimensions);

    auto& shadow = font.shadow;
    if (LuaBoolean enabled; takeField(lua, at, "shadowEnabled", enabled)) {
        shadow.enabled = enabled;
        if (enabled) shadow.offset = {5, 5}, shadow.blur = 1, shadow.opacity = 1;
        takeField(lua, at, "shadowOffset", shadow.offset);
        takeField(lua, at, "shadowBlur", shadow.blur);
        takeField(lua, at, "shadowOpacity", shadow.opacity);
    }

    auto& stroke = font.stroke;
    if (LuaBoolean enabled; !takeField(lua, at, "strokeEnabled", enabled) || !enabled) return true;
    stroke.enabled = true;
    stroke.color = cc::Color3B::BLUE;
    stroke.size = 1;
    takeField(lua, at, "strokeColor", stroke.color);
    takeField(lua, at, "strokeSize", stroke.size);
    return true;
}

int give(Lua& lua, const cc::FontDefinition& font)
{
    return giveTable(lua, "fontName", font.fontName, "fontSize", font.fontSize, "fontAlignmentH",
        font.horizontalAlignment, "fontAlignmentV", font.verticalAlignment, "fontFillColor", font.fillColor,
        "fontDimensions", font.dimensions, "shadowEnabled", font.shadow.enabled, "shadowOffset", font.shadow.offset,
        "shadowBlur", font.shadow.blur, "shadowOpacity", font.shadow.opacity, "strokeEnabled", font.stroke.enabled,
        "strokeColor", font.stroke.color, "strokeSize", font.stroke.size);
}

bool take(Lua& lua, int at, cc::TTFConfig& config)
{
    if (!lua_istable(lua.state, at)) return false;
    config = {.fontSize = 0};
    takeField(lua, at, "fontFilePath", config.fontFilePath);
    takeField(lua, at, "fontSize", config.fontSize);
    takeField(lua, at, "glyphs", config.glyphs);
    takeField(lua, at, "customGlyphs", config.customGlyphs);
    takeField(lua, at, "distanceFieldEnabled", config.distanceFieldEnabled);
    takeField(lua, at, "outlineSize", config.outlineSize);
    return true;
}

int give(Lua& lua, const cc::TTFConfig& config)
{
    return giveTable(lua, "fontFilePath", config.fontFilePath, "fontSize", config.fontSize, "glyphs", config.glyphs,
        "customGlyphs", config.customGlyphs, "distanceFieldEnabled", config.distanceFieldEnabled, "outlineSize",
        config.outlineSize);
}

// ---- the types of a property list

namespace {

/// Limits the nesting, because a table may contain itself. Each level leaves some values on the stack.
bool isTooDeep(lua_State* L) { return lua_gettop(L) > 400 || !lua_checkstack(L, LUA_MINSTACK); }

template<class T> bool takeAs(Lua& lua, int at, cc::Value& out)
{
    T value;
    if (!take(lua, at, value)) return false;
    out = std::move(value);
    return true;
}

/// Reads the value on top of the stack as an element of a container, where numbers become strings. Null for a type that
/// a container can't hold.
bool takeElement(Lua& lua, cc::Value& out)
{
    switch (const int at = lua_gettop(lua.state); lua_type(lua.state, at)) {
    case LUA_TNIL: return true;
    case LUA_TNUMBER: return takeAs<std::string>(lua, at, out);
    default: return take(lua, at, out);
    }
}

/// Calls `add` with each key, as a text, and its value. False when a value is nested too deeply.
template<class Add> bool takePairs(Lua& lua, int at, Add add)
{
    lua_State* L = lua.state;
    if (!lua_istable(L, at) || isTooDeep(L)) return false;
    for (lua_pushnil(L); lua_next(L, at); lua_pop(L, 1)) {
        std::string key;
        if (!lua_isstring(L, -2) || !take(lua, lua_gettop(L) - 1, key)) continue;
        cc::Value value;
        if (!takeElement(lua, value)) {
            lua_pop(L, 2);
            return false;
        }
        if (!value.isNull()) add(key, std::move(value));
    }
    return true;
}

bool isArray(lua_State* L, int at)
{
    lua_rawgeti(L, at, 1);
    bool result = !lua_isnil(L, -1);
    lua_pop(L, 1);
    return result;
}

}

bool take(Lua& lua, int at, cc::Value& out)
{
    switch (lua_type(lua.state, at)) {
    case LUA_TNIL: out = ""; return true;
    case LUA_TNUMBER: out = lua_tonumber(lua.state, at); return true;
    case LUA_TBOOLEAN: out = bool(lua_toboolean(lua.state, at)); return true;
    case LUA_TSTRING: return takeAs<std::string>(lua, at, out);
    case LUA_TTABLE:
        return isArray(lua.state, at) ? takeAs<cc::ValueVector>(lua, at, out) : takeAs<cc::ValueMap>(lua, at, out);
    default: return true;
    }
}

bool take(Lua& lua, int at, cc::ValueVector& out)
{
    lua_State* L = lua.state;
    if (!lua_istable(L, at) || isTooDeep(L)) return false;
    for (int i = 1, size = lua_objlen(L, at); i <= size; ++i) {
        lua_rawgeti(L, at, i);
        cc::Value value;
        bool taken = takeElement(lua, value);
        lua_pop(L, 1);
        if (!taken) return false;
        if (!value.isNull()) out.push_back(std::move(value));
    }
    return true;
}

bool take(Lua& lua, int at, cc::ValueMap& out)
{
    return takePairs(lua, at, [&](const std::string& key, cc::Value value) { out[key] = std::move(value); });
}

bool take(Lua& lua, int at, cc::ValueMapIntKey& out)
{
    return takePairs(lua, at, [&](const std::string& key, cc::Value value) {
        int number = 0;
        std::from_chars(key.data(), key.data() + key.size(), number);
        out[number] = std::move(value);
    });
}

template<std::same_as<cc::Value> T> int give(Lua& lua, const T& value)
{
    using Type = cc::Value::Type;
    switch (value.getType()) {
    case Type::INTEGER:
    case Type::FLOAT:
    case Type::DOUBLE: return give(lua, value.asDouble());
    case Type::BOOLEAN: return give(lua, value.asBool());
    case Type::STRING: return give(lua, value.asString());
    case Type::VECTOR: return give(lua, value.asValueVector());
    case Type::MAP: return give(lua, value.asValueMap());
    case Type::INT_KEY_MAP: return give(lua, value.asIntKeyMap());
    default: return lua_pushnil(lua.state), 1;
    }
}
template int give(Lua&, const cc::Value&);

int give(Lua& lua, const cc::ValueVector& values)
{
    luaL_checkstack(lua.state, LUA_MINSTACK, "nested too deeply");
    lua_createtable(lua.state, values.size(), 0);
    int i = 0;
    for (auto& value : values) {
        give(lua, value);
        if (lua_isnil(lua.state, -1)) lua_pop(lua.state, 1);   // so that the array has no holes
        else lua_rawseti(lua.state, -2, ++i);
    }
    return 1;
}

namespace {

template<class Map, class Key> int giveMap(Lua& lua, const Map& values, Key textOf)
{
    luaL_checkstack(lua.state, LUA_MINSTACK, "nested too deeply");
    lua_createtable(lua.state, 0, values.size());
    for (auto& [key, value] : values) {
        give(lua, textOf(key));
        give(lua, value);
        lua_rawset(lua.state, -3);
    }
    return 1;
}

}

int give(Lua& lua, const cc::ValueMap& values)
{
    return giveMap(lua, values, [](const std::string& key) { return std::string_view(key); });
}
int give(Lua& lua, const cc::ValueMapIntKey& values)
{
    return giveMap(lua, values, [](int key) { return std::to_string(key); });
}

// ---- arrays

bool take(Lua& lua, int at, cc::Mat4& out)
{
    if (!lua_istable(lua.state, at)) return true;
    for (int i = 1, size = std::min<int>(16, lua_objlen(lua.state, at)); i <= size; ++i) {
        lua_rawgeti(lua.state, at, i);
        out.m[i - 1] = float(lua_tonumber(lua.state, -1));
        lua_pop(lua.state, 1);
    }
    return true;
}
int give(Lua& lua, const cc::Mat4& matrix) { return giveArray(lua, std::span(matrix.m)); }

bool take(Lua& lua, int at, std::vector<cc::Vec2>& out)
{
    if (!lua_istable(lua.state, at)) return false;
    out.resize(lua_objlen(lua.state, at));
    bool arePoints = true;
    for (std::size_t i = 0; arePoints && i < out.size(); ++i) {
        lua_rawgeti(lua.state, at, i + 1);
        arePoints = take(lua, lua_gettop(lua.state), out[i]);
        lua_pop(lua.state, 1);
    }
    return arePoints;
}

bool take(Lua& lua, int at, std::span<const std::uint8_t>& out)
{
    if (lua_type(lua.state, at) != LUA_TSTRING) return false;
    std::size_t size;
    auto* bytes = reinterpret_cast<const std::uint8_t*>(lua_tolstring(lua.state, at, &size));
    out = {bytes, size};
    return true;
}

}
