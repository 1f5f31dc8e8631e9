#include "script/bind/bind.h"

#include "engine/base/Callback.h"
#include "engine/base/Complaint.h"
#include "engine/scene/action/Action.h"
#include "script/bind/Collected.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>
#include <typeindex>
#include <unordered_map>

namespace script {
namespace {

lua_State* state;
lua_State* caller;        // the state of the current call from Lua: the main state or a coroutine
std::thread::id thread;   // the thread that runs scripts

const char mark = 0;
// The peer of an object is a table with the fields that scripts have added to it. Objects without one share this value.
constexpr int noPeer = LUA_REGISTRYINDEX;

struct Type : Class {
    int table;   // a registry reference to the table of functions, which is also the metatable of the objects
};
std::vector<Type> types;
std::map<std::string, Module> modules;
// Indices in `types`; other classes have the index of their nearest base.
std::unordered_map<std::type_index, std::size_t> numbers;

/// The most derived class of the object that is open to scripts. Searches from the end, because base classes come
/// first.
const Type* typeOf(const Object& object)
{
    if (auto known = numbers.find(typeid(object)); known != numbers.end()) return &types[known->second];
    auto type = std::find_if(types.rbegin(), types.rend(), [&](const Type& type) { return type.is(&object); });
    if (type == types.rend()) return nullptr;
    numbers[typeid(object)] = types.rend() - type - 1;
    return &*type;
}

const Class& ownerOf(lua_State* L) { return *static_cast<const Class*>(lua_touserdata(L, lua_upvalueindex(2))); }

/// Whether the value before the colon can belong to the class: a table, an object of the class, or a destroyed object.
/// Otherwise the script has probably used a dot, and the function misses its first argument.
bool isCalledOnClass(lua_State* L)
{
    if (lua_istable(L, 1) || lua_isnoneornil(L, 1)) return true;
    const Handle* self = handle(L, 1);
    return self && (!self->living() || ownerOf(L).is(self->object));
}

/// "Node:addChild" or "gl.clear"
std::string pathOf(const Function& function, const Class& owner)
{
    return std::string(owner.name) + (owner.is ? ":" : ".") + function.name;
}

const char* nameInErrors(const Function& function) { return function.error ? function.error : function.name; }

/// "Sprite" for an object, even if it is destroyed, "class Sprite" for the class, or Lua's own type.
std::string typeNameAt(lua_State* L, int at)
{
    if (lua_isuserdata(L, at) && !handle(L, at)) return luaL_typename(L, at);
    std::string name = typeAt(L, at);
    const std::size_t module = name.starts_with("class ") ? 6 : 0, dot = name.rfind('.');
    if (dot != name.npos) name.erase(module, dot + 1 - module);
    return name;
}

/// ": the Sprite was destroyed" and advice, or an empty text.
std::string lossAt(lua_State* L, int at)
{
    const Handle* value = handle(L, at);
    if (!value || value->living()) return "";
    const std::string name = typeNameAt(L, at);
    const char* advice = name == "Scene" ? "create a new one each time" : "keep objects with retain or a parent";
    return ": the " + name + " was destroyed; " + advice;
}

/// ": use cc.Director:getInstance()" if the value is a class where the script needs an object. Otherwise an empty text.
std::string adviceForClassAt(lua_State* L, int at)
{
    const std::string name = typeAt(L, at);
    if (!name.starts_with("class ")) return "";
    for (const char* maker : {"getInstance", "create"}) {
        lua_getfield(L, at, maker);
        const bool exists = !lua_isnil(L, -1);
        lua_pop(L, 1);
        if (exists) return ": use " + name.substr(6) + ":" + maker + "()";
    }
    return "";
}

/// Whether the value before the colon is correct: an object of the class, or the class itself.
bool isCalledOnOwner(const Lua& lua, const Function& function, const Class& owner)
{
    if (function.binding.isSelf) return function.binding.isSelf(lua.self);
    if (!owner.is) return true;   // a plain table, called with a dot
    lua_State* L = lua.state;
    if (lua_isnoneornil(L, 1) || !isCalledOnClass(L)) return false;
    lua_getfield(L, 1, function.name);   // the value may be a class that a script has derived
    const bool hasFunction = !lua_isnil(L, -1);
    lua_pop(L, 1);
    return hasFunction;
}

/// Whether the script called `object.name(...)` with a dot. Then the first argument was taken for the object.
bool isCalledWithDot(lua_State* L)
{
    lua_Debug call;
    return lua_getstack(L, 0, &call) && lua_getinfo(L, "n", &call) && std::string_view(call.namewhat) == "field";
}

/// "Scene:addChild takes (Node) or (Node, number), not (table)", or another problem with the call.
std::string describe(const Lua& lua, const Function& function, const Class& owner)
{
    lua_State* L = lua.state;
    const std::string name = pathOf(function, owner);
    const int end = lua.first + lua.count;   // above these are copies that were made to read the arguments
    for (int at = 1; at < end; ++at)
        if (const std::string loss = lossAt(L, at); !loss.empty()) return name + loss;
    const char* advice = owner.is && isCalledWithDot(L) ? ": use a colon, not a dot" : "";
    if (!isCalledOnOwner(lua, function, owner))
        return name + " is called on " + typeNameAt(L, 1) + (*advice ? advice : adviceForClassAt(L, 1));

    std::string text = name + " takes ";
    for (const Overload* overload = function.binding.overloads; overload && overload->arguments; ++overload)
        text += (overload == function.binding.overloads ? "" : " or ") + argumentsOf(*overload);
    text += ", not (";
    for (int at = lua.first; at < end; ++at) text += (at == lua.first ? "" : ", ") + typeNameAt(L, at);
    return text + ")" + advice;
}

/// The file and line of the script that called the engine. Empty if there is none. Returns nothing if the line has just
/// caused the same warning.
std::optional<std::string> newLocation(lua_State* L, const std::string& about)
{
    lua_Debug caller;
    std::string location;
    for (int level = 1; location.empty() && lua_getstack(L, level, &caller); ++level) {
        lua_getinfo(L, "Sl", &caller);
        if (caller.currentline <= 0) continue;   // pcall and other functions that are not written in Lua
        location = std::string(caller.short_src) + ":" + std::to_string(caller.currentline) + ": ";
    }
    // The game may work in spite of the call, and repeat it for hours.
    return isRepeated(location + about, 10) ? std::nullopt : std::optional(location);
}

/// Logs a call that does nothing, or not what the script expects.
void complain(const Lua& lua, const Function& function, const Class& owner)
{
    const auto location = newLocation(lua.state, std::string(owner.name) + function.name);
    if (location) cc::log("%s%s", location->c_str(), describe(lua, function, owner).c_str());
}

int run(Lua& lua, const Function& function)
{
    cc::RefPtr<const cc::Ref> keep;   // a script that the engine calls meanwhile may release the object
    if (function.binding.isSelf) {
        Handle* self = handle(lua.state, 1);
        lua.self = self ? self->living() : nullptr;
        if (!function.binding.isSelf(lua.self)) return lua.refuse(1, noArgument);
        keep = self->counted;
    } else if (ownerOf(lua.state).is && !isCalledOnClass(lua.state)) {
        complain(lua, function, ownerOf(lua.state));   // only a warning, because the value before the colon isn't used
    }
    return function.binding.run(lua, function.binding.method);
}

int raise(Lua& lua, const Function& function)
{
    lua_State* L = lua.state;
    const char* name = nameInErrors(function);
    if (function.binding.isSelf && lua_isnil(L, 1)) return luaL_error(L, "invalid 'self' in function '%s'", name);
    const std::string found = lua_isnone(L, lua.wrong) ? noArgument.name : typeAt(L, lua.wrong);
    return luaL_error(L, "error in function '%s'.\n     argument #%d is '%s'; '%s' expected.\n", name, lua.wrong,
        found.c_str(), textOf(*lua.wanted).c_str());
}

/// Whether the call ends something that has already ended with its object, such as an action or a dialog. That isn't a
/// mistake.
bool isTooLate(const Lua& lua, const Function& function)
{
    constexpr std::string_view verbs[] = {"stop", "remove", "unregister", "unschedule"};
    const auto isInName = [&](std::string_view verb) { return std::string_view(function.name).starts_with(verb); };
    return std::ranges::any_of(verbs, isInName) && !lossAt(lua.state, lua.wrong).empty();
}

/// Handles a call with invalid arguments.
int refuse(Lua& lua, const Function& function)
{
    const Class& owner = ownerOf(lua.state);
    if (owner.policy == MismatchPolicy::likeLua)
        return luaL_typerror(lua.state, lua.wrong, textOf(*lua.wanted).c_str());
    if (owner.policy == MismatchPolicy::raising || function.error) return raise(lua, function);
    if (!isTooLate(lua, function)) complain(lua, function, owner);
    return 0;
}

int dispatch(Lua& lua)
{
    auto& function = *static_cast<const Function*>(lua_touserdata(lua.state, lua_upvalueindex(1)));
    const struct Serving {
        ~Serving() { caller = outer; }   // after an error too
        lua_State* outer;
    } serving{std::exchange(caller, lua.state)};
    lua.allowsNil = function.allowsNil;
    const std::size_t removed = cc::removedFunctions;
    try {
        const int results = run(lua, function);
        if (results == noFit) return refuse(lua, function);
        if (lua.hasLost) complain(lua, function, ownerOf(lua.state));
        if (lua.lacksFunction && removed == cc::removedFunctions)
            warn(pathOf(function, ownerOf(lua.state)) + " gets no function, and will call nothing");
        return results;
    } catch (const std::exception& error) {
        return fail(lua.state, error);
    }
}

/// The Lua function behind all functions of classes and of plain tables. `first` is the stack index of the first
/// argument: 2 for a call with a colon, 1 for a call with a dot.
template<int first> int dispatch(lua_State* L)
{
    Lua lua{L, first, lua_gettop(L) - first + 1};
    return dispatch(lua);
}

/// The Lua function behind all functions of services.
template<bool lastCount> int serve(lua_State* L)
{
    Lua lua{.state = L, .count = lua_gettop(L), .isService = true};
    if (lastCount) {
        auto& function = *static_cast<const Function*>(lua_touserdata(L, lua_upvalueindex(1)));
        int wanted = 0;
        while (function.binding.overloads->arguments[wanted]) ++wanted;
        lua_settop(L, std::max(lua.count, wanted));   // missing arguments are nil
        lua.first += lua_gettop(L) - wanted;
        lua.count = wanted;
    }
    return dispatch(lua);
}

lua_CFunction dispatcherOf(const Class& owner, const Function& function)
{
    if (owner.policy == MismatchPolicy::logging && function.binding.fastCall && !function.isField)
        return function.binding.fastCall;
    if (owner.policy == MismatchPolicy::lastCount) return serve<true>;
    if (owner.policy == MismatchPolicy::likeLua) return serve<false>;
    return owner.is ? dispatch<2> : dispatch<1>;
}

/// Manages the fields that scripts add to objects. This is written in Lua, because LuaJIT compiles it: through a C
/// function, it takes eight times as long to read `enemy.speed`.
///
/// The table of a class is the metatable of its objects and its own `__index`. So Lua finds their functions without a
/// call. Objects with a peer get another metatable, whose `__index` looks into the peer first.
constexpr char fieldsInLua[] = R"lua(
    local function open(registry)
        -- The peers of living objects, because compiled code can't read the environment of an object. Only that keeps
        -- the peer: a strong reference here would also keep an object whose fields refer to the object itself.
        local peers = setmetatable({}, {__mode = 'kv'})
        local metatables, classes = {}, {}   -- of objects with a peer: the metatable of each class, and the reverse

        local getfenv, getmetatable, setfenv, setmetatable =
            debug.getfenv, debug.getmetatable, debug.setfenv, debug.setmetatable
        local find, next, rawset, type = string.find, next, rawset, type

        local addField   -- the `__newindex` of most classes

        -- For objects with a peer. It is separate from addField, because LuaJIT can't inline a function that calls C.
        local function setField(object, name, value) (peers[object] or getfenv(object))[name] = value end

        local function createMetatable(class)
            local metatable = {}
            for name, value in next, class do
                if type(name) == 'string' and find(name, '^__') then metatable[name] = value end
            end
            function metatable.__index(object, name)
                local value = (peers[object] or getfenv(object))[name]
                if value ~= nil then return value end
                local index = class.__index
                if type(index) == 'function' then return index(object, name) end
                return index[name]
            end
            if metatable.__newindex == addField then metatable.__newindex = setField end
            metatable.__metatable = class             -- scripts get the class as the metatable
            registry[metatable] = registry[class]     -- for typeAt
            metatables[class], classes[metatable] = metatable, class
            return metatable
        end

        local function setPeer(object, peer)
            local metatable = getmetatable(object)
            local class = classes[metatable] or metatable
            setfenv(object, peer or registry)
            peers[object] = peer
            setmetatable(object, peer and (metatables[class] or createMetatable(class)) or class)
        end

        function addField(object, name, value)
            if type(object) == 'table' then return rawset(object, name, value) end   -- its metatable is a class
            if getfenv(object) == registry then setPeer(object, {}) end
            getfenv(object)[name] = value
        end
        return peers, setPeer, addField
    end
    -- Without line numbers, these functions look like C functions, and the log names the line of the game.
    return loadstring(string.dump(open, true), '=[C]')(...)
)lua";
int peers, peerSetter, fieldAdder;   // registry references to the results of this code

/// Whether the function on top of the stack looks like a field to scripts.
bool isField(lua_State* L)
{
    if (lua_tocfunction(L, -1) != dispatch<2>) return false;
    lua_getupvalue(L, -1, 1);
    const bool isField = static_cast<const Function*>(lua_touserdata(L, -1))->isField;
    lua_pop(L, 1);
    return isField;
}

/// Reads object.key in a class that has functions marked with asField.
int getField(lua_State* L)
{
    lua_gettable(L, lua_upvalueindex(1));
    if (!isField(L)) return 1;
    lua_insert(L, 1);
    lua_call(L, 1, 1);
    return 1;
}

/// Sets object.key = value in a class that has functions marked with asField.
int setField(lua_State* L)
{
    lua_pushvalue(L, 2);
    lua_gettable(L, lua_upvalueindex(1));
    if (isField(L)) {
        lua_remove(L, 2);   // the function takes only the object and the value
    } else {
        lua_pop(L, 1);
        lua_rawgeti(L, LUA_REGISTRYINDEX, fieldAdder);
    }
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, 0);
    return 0;
}

/// Pushes the table of a class or of plain functions, which may already exist.
void pushFunctions(lua_State* L, const Class& added)
{
    lua_getfield(L, -1, added.name);
    if (!lua_istable(L, -1)) {
        lua_pop(L, 1);
        lua_newtable(L);
    }
    for (const Function* f = added.functions; f->name; ++f) {
        lua_pushlightuserdata(L, const_cast<Function*>(f));
        lua_pushlightuserdata(L, const_cast<Class*>(&added));
        lua_pushcclosure(L, dispatcherOf(added, *f), 2);
        lua_setfield(L, -2, f->name);
    }
    auto base = numbers.find(added.base);
    if (base == numbers.end()) return;
    lua_newtable(L);
    lua_rawgeti(L, LUA_REGISTRYINDEX, types[base->second].table);
    lua_setfield(L, -2, "__index");
    lua_setmetatable(L, -2);
}

/// Pushes a new Lua value for the object.
Handle* pushHandle(lua_State* L, const Object& object, const Type& type)
{
    auto* value = new (lua_newuserdata(L, sizeof(Handle)))
        Handle{const_cast<Object*>(&object), &mark, dynamic_cast<const cc::Ref*>(&object)};
    lua_pushvalue(L, noPeer);
    lua_setfenv(L, -2);
    lua_rawgeti(L, LUA_REGISTRYINDEX, type.table);
    lua_setmetatable(L, -2);
    return value;
}

int collect(lua_State* L)
{
    if (Handle* value = handle(L, 1); value && value->ownsObject) {
        Handle::last = nullptr;
        delete std::exchange(value->object, nullptr);
    }
    return 0;
}

/// Lets `print(hero)` show "Sprite: 0x7f5c5c0d2b50". The text never changes, because games may use it as a key.
int describeObject(lua_State* L)
{
    lua_pushfstring(L, "%s: %p", typeNameAt(L, 1).c_str(), lua_topointer(L, 1));
    return 1;
}

/// Registers a class, so that Lua can hold its objects. The table of the class is on top of the stack.
void addType(lua_State* L, const char* module, const Class& added)
{
    bool hasFields = false;
    for (const Function* f = added.functions; f->name; ++f) hasFields |= f->isField;
    lua_pushvalue(L, -1);
    if (hasFields) lua_pushcclosure(L, getField, 1);
    lua_setfield(L, -2, "__index");
    if (hasFields) {
        lua_pushvalue(L, -1);
        lua_pushcclosure(L, setField, 1);
    } else {
        lua_rawgeti(L, LUA_REGISTRYINDEX, fieldAdder);
    }
    lua_setfield(L, -2, "__newindex");
    lua_pushcfunction(L, describeObject);
    lua_setfield(L, -2, "__tostring");
    lua_pushvalue(L, -1);
    const bool isGlobal = std::string_view(module) == "_G";
    lua_pushfstring(L, "%s%s%s", isGlobal ? "" : module, isGlobal ? "" : ".", added.name);
    lua_rawset(L, LUA_REGISTRYINDEX);   // for typeAt
    lua_pushvalue(L, -1);
    numbers[added.type] = types.size();
    types.push_back({added, luaL_ref(L, LUA_REGISTRYINDEX)});
}

}

Handle* findHandle(lua_State* L, int at)
{
    if (auto* value = static_cast<Handle*>(lua_touserdata(L, at))) {
        if (lua_objlen(L, at) != sizeof(Handle) || value->mark != &mark) return nullptr;
        if (value->object) Handle::last = value;
        return value;
    }
    if (!lua_istable(L, at)) return nullptr;
    lua_pushliteral(L, ".c_instance");   // made with tolua.inherit
    lua_rawget(L, at);
    Handle* instance = lua_isuserdata(L, -1) ? findHandle(L, lua_gettop(L)) : nullptr;
    lua_pop(L, 1);
    return instance;
}

int callMethod(lua_State* L) { return dispatch<2>(L); }

int fail(lua_State* L, const std::exception& error)
{
    auto& function = *static_cast<const Function*>(lua_touserdata(L, lua_upvalueindex(1)));
    return luaL_error(L, "error in function '%s'. %s", nameInErrors(function), error.what());
}

void start(lua_State* L)
{
    caller = state = L;
    thread = std::this_thread::get_id();
    cc::complain = [](const std::string& text) {
        if (std::this_thread::get_id() == thread) warn(text);
        else cc::log("%s", text.c_str());   // other threads don't run a script
    };
    Handle::last = nullptr;

    luaL_loadstring(L, fieldsInLua);
    lua_pushvalue(L, noPeer);
    lua_call(L, 1, 3);
    for (int* result : {&fieldAdder, &peerSetter, &peers}) *result = luaL_ref(L, LUA_REGISTRYINDEX);
}

lua_State* mainState() { return state; }

void open(const char* module, const Classes& classes, const char* chapter)
{
    if (chapter) modules[chapter] = {module, &classes};
    lua_State* L = state;
    lua_getglobal(L, module);
    if (lua_isnil(L, -1)) {
        lua_pop(L, 1);
        lua_newtable(L);
        lua_pushvalue(L, -1);
        lua_setglobal(L, module);
    }
    for (const Class& added : classes) {
        pushFunctions(L, added);
        if (added.is) addType(L, module, added);
        lua_setfield(L, -2, added.name);
    }
    lua_pop(L, 1);
}

const std::map<std::string, Module>& openModules() { return modules; }

// ---- objects

int give(Lua& lua, const Object* object)
{
    lua_State* L = lua.state;
    if (object && object->_scriptID) return lua_rawgeti(L, LUA_REGISTRYINDEX, object->_scriptID), 1;
    const Type* type = object ? typeOf(*object) : nullptr;
    if (!type) return lua_pushnil(L), 1;

    pushHandle(L, *object, *type);
    lua_pushvalue(L, -1);
    object->_scriptID = luaL_ref(L, LUA_REGISTRYINDEX);
    return 1;
}

int give(Lua& lua, Collected&& result)
{
    lua_State* L = lua.state;
    const Type* type = result.object ? typeOf(*result.object) : nullptr;
    if (!type) return lua_pushnil(L), 1;
    lua_rawgeti(L, LUA_REGISTRYINDEX, type->table);
    lua_pushcfunction(L, collect);
    lua_setfield(L, -2, "__gc");   // only for such classes: a finaliser slows the collector down
    lua_pop(L, 1);
    pushHandle(L, *result.object, *type)->ownsObject = true;
    result.object.release();
    return 1;
}

std::string typeAt(lua_State* L, int at)
{
    const bool isTable = lua_istable(L, at);
    if (isTable) lua_pushvalue(L, at);
    else if (!lua_isuserdata(L, at) || !lua_getmetatable(L, at)) return luaL_typename(L, at);
    lua_rawget(L, LUA_REGISTRYINDEX);
    const std::string path = lua_isstring(L, -1) ? lua_tostring(L, -1) : "";
    lua_pop(L, 1);
    if (path.empty()) return isTable ? "table" : "[undefined]";
    return (isTable ? "class " : "") + path;
}

bool pushPeer(lua_State* L, int at)
{
    lua_getfenv(L, at);
    return !lua_rawequal(L, -1, noPeer) && lua_istable(L, -1);
}

void setPeer(lua_State* L)
{
    lua_rawgeti(L, LUA_REGISTRYINDEX, peerSetter);
    lua_pushvalue(L, 1);
    lua_pushvalue(L, -3);
    lua_call(L, 2, 0);
}

std::string textOf(const TypeName& type)
{
    if (!type.object) return type.name;
    const auto known = numbers.find(*type.object);
    return type.name + std::string(known == numbers.end() ? "object" : types[known->second].name) + type.after;
}

std::string argumentsOf(const Overload& overload)
{
    std::string text = "(";
    for (auto argument = overload.arguments; *argument; ++argument)
        text += (argument == overload.arguments ? "" : ", ") + textOf(**argument);
    return text + ")";
}

bool isOpen(const Object& object)
{
    const Type* type = typeOf(object);
    return type && type->type == typeid(object);
}

bool isRepeated(const std::string& mistake, int growth)
{
    using Clock = std::chrono::steady_clock;
    struct Record {
        Clock::time_point latest;
        std::chrono::seconds pause{1};   // how long the mistake has to stay away before it is logged again
    };
    static std::unordered_map<std::string, Record> records;
    constexpr std::size_t most = 1000;   // limits the memory, because the texts of errors may contain a counter
    const auto now = Clock::now();
    const auto isOld = [&](const auto& known) { return now - known.second.latest >= known.second.pause; };
    if (records.size() == most && !std::erase_if(records, isOld)) records.clear();

    const auto [known, isNew] = records.try_emplace(mistake);
    const bool isRepeated = !isNew && !isOld(*known);
    if (!isNew && !isRepeated) known->second.pause *= growth;
    known->second.latest = now;
    return isRepeated;
}

void warn(const std::string& text)
{
    const auto location = newLocation(caller, text);
    if (location) cc::log("%s%s", location->c_str(), text.c_str());
}

void warnOfWrongElement(lua_State* L, int at, const TypeName& list)
{
    const std::string loss = lossAt(L, at);
    const bool needsAction = lua_isfunction(L, at) && *list.object == typeid(cc::FiniteTimeAction);
    const std::string advice = needsAction ? ": use cc.CallFunc:create" : adviceForClassAt(L, at);
    warn(textOf(list) + (loss.empty() ? " takes no " + typeNameAt(L, at) + advice : loss));
}

int& ownedReferences(const Object& object)
{
    Lua lua{state};
    give(lua, &object);   // creates the object's Lua value if there is none
    auto* value = static_cast<Handle*>(lua_touserdata(state, -1));
    lua_pop(state, 1);
    return value->ownedReferences;
}

void forget(const Object& object)
{
    lua_rawgeti(state, LUA_REGISTRYINDEX, object._scriptID);
    static_cast<Handle*>(lua_touserdata(state, -1))->object = nullptr;
    Handle::last = nullptr;
    if (pushPeer(state, -1)) {   // otherwise `peers` would grow with temporary objects until the next collection
        lua_rawgeti(state, LUA_REGISTRYINDEX, peers);
        lua_pushvalue(state, -3);
        lua_pushnil(state);
        lua_rawset(state, -3);
        lua_pop(state, 1);
    }
    lua_pop(state, 2);
    luaL_unref(state, LUA_REGISTRYINDEX, object._scriptID);
    object._scriptID = 0;
}

bool take(Lua& lua, int at, Object*& out)
{
    Handle* value = handle(lua.state, at);
    out = value ? value->living() : nullptr;
    lua.hasLost |= value && !out && at > 1;
    return out || (lua.allowsNil && (value || lua_isnil(lua.state, at)));
}

// ---- plain values

bool take(Lua& lua, int at, bool& out)
{
    out = lua_toboolean(lua.state, at);
    return lua_isboolean(lua.state, at) || lua_isnil(lua.state, at);
}

bool take(Lua& lua, int at, std::string_view& out)
{
    out = "";
    if (lua_isnil(lua.state, at)) return !lua.isService;
    // lua_tolstring would change the number itself into text, for the next overload, too.
    if (lua_type(lua.state, at) == LUA_TNUMBER) {
        lua_pushvalue(lua.state, at);
        at = lua_gettop(lua.state);
    }
    std::size_t size;
    const char* text = lua_tolstring(lua.state, at, &size);
    if (text) out = {text, size};
    return text;
}

bool take(Lua& lua, int at, const char*& out)
{
    std::string_view text;
    const bool isText = take(lua, at, text);
    out = text.data();   // Lua ends its texts with a zero
    return isText;
}

bool take(Lua& lua, int at, std::string& out)
{
    const int top = lua_gettop(lua.state);
    std::string_view text;
    const bool isText = take(lua, at, text);
    out = text;
    lua_settop(lua.state, top);
    return isText;
}

int give(Lua& lua, bool value) { return lua_pushboolean(lua.state, value), 1; }
int give(Lua& lua, const char* value) { return lua_pushstring(lua.state, value), 1; }
int give(Lua& lua, std::string_view value) { return lua_pushlstring(lua.state, value.data(), value.size()), 1; }
int give(Lua& lua, const std::string& value) { return give(lua, std::string_view(value)); }

}
