#include "script/reference/Api.h"

#include "engine/image/PixelFormat.h"
#include "script/host/values.h"
#include "script/reference/Declarations.h"

#include <cxxabi.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <regex>

namespace script {
namespace {

// ---- types

/// The C++ name of a class, without template arguments.
std::string nameOfClass(const std::type_info& type)
{
    const std::unique_ptr<char, decltype(&std::free)> text{
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free};
    std::string name = text.get();
    name.resize(std::min(name.find('<'), name.size()));
    constexpr std::string_view hidden = "(anonymous namespace)::";
    if (const auto at = name.find(hidden); at != std::string::npos) name.erase(at, hidden.size());
    return name;
}

/// The name of a class in scripts: "cc.Sprite", or "gl" for a global table.
std::string pathOf(const Module& module, const Class& added)
{
    return module.name == "_G" ? added.name : module.name + "." + added.name;
}

/// Empty if the class isn't open to scripts.
std::string pathOf(const std::type_info& type)
{
    for (auto& [chapter, module] : openModules())
        for (const Class& each : *module.classes)
            if (each.is && each.type == type) return pathOf(module, each);
    return "";
}

bool isObject(const TypeName& type) { return type.object && !*type.name; }

std::string notationOf(const TypeName& type, bool orNil)
{
    if (!type.object) return type.name;
    const std::string path = pathOf(*type.object);
    return type.name + (path.empty() ? "object" : path) + type.after + (orNil && isObject(type) ? " or nil" : "");
}

/// The meaning of the numbers of this type, or an empty text.
std::string valuesOf(const Declarations& declarations, const TypeName& type)
{
    if (type.values) return type.values;
    return type.enumeration ? declarations.getValues(nameOfClass(*type.enumeration)) : "";
}

// ---- declarations of overloads

/// Whether this type of an argument fits a type in a C++ declaration.
bool isAlike(const TypeName& type, const std::string& declared)
{
    if (isObject(type)) return ("::" + nameOfClass(*type.object) + "*").ends_with("::" + declared);
    const std::string_view name = type.name;
    const bool isText = declared.starts_with("string") || declared.starts_with("std::string") || declared == "char*";
    if (isText || name == "string") return isText && name == "string";
    const bool isPlain = std::islower(declared[0]) && declared.find_first_of("<*") == declared.npos;   // as int or bool
    return isPlain == (name == "boolean" || (name == "number" && !type.enumeration && !type.values));
}

std::ptrdiff_t countArguments(const Overload& overload)
{
    std::ptrdiff_t count = 0;
    while (overload.arguments[count]) ++count;
    return count;
}

/// Whether the last argument isn't used.
bool isPadded(const Overload& overload)
{
    return countArguments(overload) > 0 && overload.arguments[countArguments(overload) - 1] == &nameOf<Any>;
}

/// The declaration that names the arguments of the overload and has the most similar types. Null when there is none.
const Declarations::Function* findDeclaration(const Overload& overload, const Declarations::Functions& declared)
{
    const std::ptrdiff_t count = countArguments(overload);
    const Declarations::Function* best = nullptr;
    int bestLikeness = -1;
    for (const Declarations::Function& function : declared) {
        const auto& parameters = function.parameters;
        if (std::ssize(parameters) < count) continue;
        const bool isEnough = std::ssize(parameters) == count || parameters[count].hasDefault;
        int named = 0, likeness = isEnough;
        for (std::ptrdiff_t i = 0; i < count; ++i) {
            named += !parameters[i].name.empty();
            likeness += 2 * isAlike(*overload.arguments[i], parameters[i].type);
        }
        if ((named > 0 || count == 0) && likeness > bestLikeness) bestLikeness = likeness, best = &function;
    }
    return best;
}

// ---- calls

/// The name of an argument. If the source has none, the argument of a setter is named after the setter.
std::string nameOfArgument(
    const Function& function, const Declarations::Function* declared, std::size_t i, bool isOnlyOne)
{
    if (declared) return declared->parameters[i].name;
    const std::string_view name = function.name;
    if (!isOnlyOne || !name.starts_with("set") || name.size() == 3) return "";
    return char(std::tolower(name[3])) + std::string(name.substr(4));
}

/// The comments in the source say null, but Lua has nil.
std::string inWordsOfLua(const std::string& comment)
{
    static const std::regex null("\\b([Nn])ull\\b");
    return std::regex_replace(comment, null, "$1il");
}

Api::Call callOf(const Declarations& declarations, const Overload& overload, const Function& function,
    const Declarations::Function* declared)
{
    const auto describe = [&](const std::string& name, const TypeName& type, bool orNil) {
        return Api::Value{name, notationOf(type, orNil), valuesOf(declarations, type)};
    };
    Api::Call call{{}, 0, describe("", *overload.result, false), declared ? inWordsOfLua(declared->comment) : ""};
    while (const TypeName* type = overload.arguments[call.needed]) {
        const std::string name = nameOfArgument(function, declared, call.needed++, !overload.arguments[1]);
        call.arguments.push_back(describe(name, *type, function.allowsNil));
    }
    return call;
}

/// Merges a shorter call that only lacks the last argument.
bool absorb(Api::Call& call, const Api::Call& shorter)
{
    if (shorter.arguments.size() + 1 != call.arguments.size() || shorter.result != call.result) return false;
    if (!std::equal(shorter.arguments.begin(), shorter.arguments.end(), call.arguments.begin())) return false;
    if (!shorter.comment.empty() && shorter.comment != call.comment) return false;
    call.needed = shorter.needed;
    return true;
}

std::vector<Api::Call> callsOf(
    const Declarations& declarations, const Function& function, const Declarations::Functions& declared)
{
    std::vector<Api::Call> calls;
    const bool isEmpty = std::ranges::any_of(declared, &Declarations::Function::isEmpty);
    for (const Overload* overload = function.binding.overloads; overload->arguments; ++overload)
        if (overload == function.binding.overloads || !isPadded(*overload))
            calls.push_back(callOf(declarations, *overload, function, findDeclaration(*overload, declared)));
    for (Api::Call& call : calls)
        if (isEmpty) call.comment = "has no effect";
    std::ranges::stable_sort(calls, {}, [](const Api::Call& call) { return call.arguments.size(); });
    for (auto call = calls.begin(); call != calls.end();) {
        const bool isAbsorbed =
            std::any_of(call + 1, calls.end(), [&](Api::Call& other) { return absorb(other, *call); });
        call = isAbsorbed ? calls.erase(call) : call + 1;
    }
    return calls;
}

// ---- classes

/// The numbers in the Lua table of a class.
std::map<std::string, std::string> constantsOf(const Module& module, const Class& added, const std::string& prefix)
{
    std::map<std::string, std::string> constants;
    lua_State* L = mainState();
    const int top = lua_gettop(L);
    lua_getglobal(L, module.name.c_str());
    lua_getfield(L, -1, added.name);
    for (lua_pushnil(L); lua_next(L, -2); lua_pop(L, 1))
        if (lua_type(L, -1) == LUA_TNUMBER)
            constants[prefix + lua_tostring(L, -2)] =
                std::isinf(lua_tonumber(L, -1)) ? "math.huge" : lua_tostring(L, -1);
    lua_settop(L, top);
    return constants;
}

/// A field is bound as a function with one overload that reads it, and perhaps another one that sets it.
Api::Field fieldOf(const char* name, const std::vector<Api::Call>& calls)
{
    const Api::Value& value = calls[0].result;
    const std::string& comment = calls[0].comment;
    const std::string more = comment.empty() ? "" : ". " + comment;
    return {{name, value.type, value.values}, calls.size() == 1 ? "read only" + more : comment};
}

/// Copies the comments of getters to setters that have none, because editors show the help of a single function.
void copyCommentsToSetters(std::vector<Api::Function>& functions)
{
    static const std::regex prefix("^(get|is)(?=[A-Z])");
    for (const Api::Function& getter : functions) {
        const std::string name = std::regex_replace(getter.name, prefix, "set");
        const auto setter = std::ranges::find(functions, name, &Api::Function::name);
        if (setter == functions.end() || setter->calls.size() > 1) continue;   // overloads may set something else
        Api::Call& call = setter->calls[0];
        if (call.arguments.size() == 1 && call.comment.empty()) call.comment = getter.calls[0].comment;
    }
}

Api::Class classOf(const Declarations& declarations, const Module& module, const Class& added)
{
    const std::string path = pathOf(module, added), scope = path == "_G" ? "" : path + ".",
                      type = added.is ? nameOfClass(added.type) : added.name;
    Api::Class described{
        .path = path,
        .prefix = added.is ? path + ":" : scope,
        .base = pathOf(added.base),
        .comment = declarations.getComment(type),
        .constants = constantsOf(module, added, scope),
    };
    for (const Function* f = added.functions; f->name; ++f) {
        const bool isMethod = f->binding.isSelf || f->binding.takesSelf;
        const auto calls = callsOf(declarations, *f, declarations.find(type, added.name, f->name, isMethod));
        if (f->isField) described.fields.push_back(fieldOf(f->name, calls));
        else described.functions.push_back({f->name, isMethod, calls});
    }
    copyCommentsToSetters(described.functions);
    return described;
}

}

Api::Api(const std::filesystem::path& project)
{
    const Declarations declarations(project);
    pixelFormats = declarations.getValues(nameOfClass(typeid(cc::PixelFormat)));
    for (auto& [chapter, module] : openModules())
        for (const script::Class& added : *module.classes) {
            auto& classes = chapters[chapter];
            Class described = classOf(declarations, module, added);
            if (classes.empty() || classes.back().path != described.path) classes.push_back(std::move(described));
            else   // H3D has two lists
                std::ranges::move(described.functions, std::back_inserter(classes.back().functions));
        }
}

}
