#include "script/reference/Definitions.h"

#include <regex>
#include <set>
#include <sstream>
#include <stdexcept>

namespace script {
namespace {

constexpr const char* intro = R"(---@meta _
-- What games can use, for editors with the Lua Language Server. `tools/reference.cpp` generates this file.
)";

/// Writes the types of the model in the notation of the server: "{cc.Node, ...}" becomes "cc.Node[]".
class Types {
public:
    explicit Types(const Api&);

    std::string ofArgument(const std::string& type) const { return translate(type, _arguments); }
    std::string ofResult(const std::string& type) const { return translate(type, _results); }

private:
    using Names = std::map<std::string, std::string>;
    static std::string translate(const std::string& type, const Names&);

    Names _arguments{
        {"", ""},
        {"any", "any"},
        {"boolean", "boolean"},
        {"function", "function"},
        {"nil", "nil"},
        {"number", "number"},
        {"string", "string|number"},   // the runtime converts numbers
        {"table", "table"},
        {"{fontName, fontSize, ...}", "table"},
        {"{fontFilePath, fontSize, ...}", "table"},
        {"{16 numbers}", "number[]"},
        {"{r, g, b, a from 0 to 1}", "{r: number, g: number, b: number, a: number}"},
        {"object", "any"},
        {"handle", "lightuserdata"},
        // several arguments or results
        {"...", "any ..."},
        {"node, slot, values ...", "any ..."},
    };
    Names _results;
};

Types::Types(const Api& api)
{
    for (auto& [chapter, classes] : api.chapters)
        for (const Api::Class& each : classes) _arguments[each.path] = each.path;
    _results = _arguments;
    _results["string"] = "string";
    _results["string or {number, ...}"] = "any";   // depends on a setting
    // The object may belong to a derived class. With "table", the server accepts functions that it doesn't know, and with
    // the option weakUnionCheck in .luarc.json, scripts can pass the object as one of a derived class.
    for (auto& [chapter, classes] : api.chapters)
        for (const Api::Class& each : classes)
            if (!each.base.empty()) _results[each.base] = each.base + "|table";
}

std::string Types::translate(const std::string& type, const Names& names)
{
    if (const auto known = names.find(type); known != names.end()) return known->second;
    static const std::regex list(R"(\{(.+), \.\.\.\})"),   // "{cc.Node, ...}"
        record(R"(\{(\w+(?:, \w+)+)\})"),                  // "{x, y}"
        numbers("\\d+ numbers"),                           // "16 numbers"
        either("(.+) or (.+)"), both("(.+), (.+)");
    std::smatch parts;
    const auto part = [&](int i) { return translate(parts[i], names); };
    if (std::regex_match(type, parts, list)) {
        const std::string element = part(1);
        return element.find('|') == element.npos ? element + "[]" : "(" + element + ")[]";
    }
    if (std::regex_match(type, parts, record))
        return "{" + std::regex_replace(parts.str(1), std::regex("\\w+"), "$&: number") + "}";
    if (std::regex_match(type, numbers)) return "number ...";
    if (std::regex_match(type, parts, either)) return part(1) + "|" + part(2);
    if (std::regex_match(type, parts, both)) return part(1) + ", " + part(2);
    throw std::logic_error("script/reference/Definitions.cpp can't translate the type " + type);
}

std::string commentOf(const std::string& text) { return text.empty() ? "" : "---" + text + "\n"; }

/// The help behind a type: the meaning of its numbers, and a comment.
std::string notesOn(const Api::Value& value, const std::string& comment = "")
{
    const std::string notes = value.values + (value.values.empty() || comment.empty() ? "" : ". ") + comment;
    return notes.empty() ? "" : " # " + notes;
}

/// Whether a name in C++ is a keyword of Lua. Lua's other keywords are also keywords of C++.
bool isKeyword(const std::string& name)
{
    static const std::set<std::string> keywords{
        "elseif", "end", "function", "in", "local", "nil", "repeat", "then", "until"};
    return keywords.contains(name);
}

std::string nameOf(const Api::Value& argument, std::size_t number)
{
    return argument.name.empty() ? "arg" + std::to_string(number)
                                 : argument.name + (isKeyword(argument.name) ? "_" : "");
}

void writeCall(std::ostream& out, const Types& types, const std::string& function, const Api::Call& call,
    const std::string& result)
{
    out << "\n" << commentOf(call.comment);
    std::string names;
    for (std::size_t i = 0; i < call.arguments.size(); ++i) {
        std::string type = types.ofArgument(call.arguments[i].type), name = nameOf(call.arguments[i], i + 1);
        if (type.ends_with(" ...")) type.resize(type.size() - 4), name = "...";
        out << "---@param " << name << (i < call.needed ? " " : "? ") << type << notesOn(call.arguments[i]) << "\n";
        names += (i == 0 ? "" : ", ") + name;
    }
    if (!result.empty()) out << "---@return " << result << notesOn(call.result) << "\n";
    out << "function " << function << "(" << names << ") end\n";
}

void writeClass(std::ostream& out, const Types& types, const Api::Class& described)
{
    const auto& [path, prefix, base, comment, fields, functions, constants] = described;
    if (!prefix.empty()) {   // global functions have no table
        out << "\n" << commentOf(comment) << "---@class " << path << (base.empty() ? "" : ": ") << base << "\n";
        for (auto& [value, note] : fields)
            out << "---@field " << value.name << " " << types.ofResult(value.type) << notesOn(value, note) << "\n";
        out << path << " = {}\n";
    }
    for (auto& [name, value] : constants) out << name << " = " << value << "\n";
    for (const Api::Function& function : functions)
        for (const Api::Call& call : function.calls) {
            if (isKeyword(function.name)) continue;                              // no script can write `texture:end()`
            const bool isOwn = !function.isMethod && call.result.type == path;   // `create` returns exactly this class
            writeCall(out, types, prefix + function.name, call, isOwn ? path : types.ofResult(call.result.type));
        }
}

/// Writes the tables that contain classes, such as `cc`.
void writeModules(std::ostream& out, const Api& api)
{
    std::set<std::string> modules;
    for (auto& [chapter, classes] : api.chapters)
        for (const Api::Class& each : classes)
            if (const auto dot = each.path.find('.'); dot != each.path.npos) modules.insert(each.path.substr(0, dot));
    for (const std::string& module : modules) out << "\n---@class " << module << "\n" << module << " = {}\n";
}

}

std::string writeDefinitions(const Api& api)
{
    const Types types(api);
    std::ostringstream out;
    out << intro;
    writeModules(out, api);
    for (auto& [chapter, classes] : api.chapters)
        for (const Api::Class& each : classes) writeClass(out, types, each);
    return out.str();
}

}
