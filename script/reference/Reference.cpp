#include "script/reference/Reference.h"

#include "script/host/values.h"
#include "script/reference/Declarations.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <regex>
#include <sstream>

namespace script {
namespace {

constexpr const char* head = R"(# Lua API reference

| task | call |
| --- | --- |
| hide or show a node | `node:setVisible(false)` |
| bring a node to the front (Z order) | `node:setLocalZOrder(1)`; its siblings have 0 by default |
| mirror (flip) a sprite | `sprite:setFlippedX(true)` |
| change a text | `label:setString 'Hello'` |
| show a health bar or progress bar | `bar = ccui.LoadingBar:create('bar.png', 100)`, then `bar:setPercent(40)` |
| draw a line | `drawing = cc.DrawNode:create()`, then `drawing:drawSegment({x = 0, y = 0}, {x = 90, y = 50}, 2, {r = 1, g = 1, b = 1, a = 1})` |
| shake the screen | `scene:runAction(cc.Shake3D:create(0.4, 8, 0, 3, 5))` |
| do something after an action or animation | `hero:runAction(cc.Sequence:create(jump, cc.CallFunc:create(function() print 'landed' end)))` |
| check whether two nodes touch (collision) | `overlap` in the [first game](../games.md#a-complete-game); with physics, [contacts](../physics.md#collisions) |
| play in slow motion | `cc.Director:getInstance():getScheduler():setTimeScale(0.3)`; 1 is the normal speed |
| load a picture in the background (preload) | `cc.Director:getInstance():getTextureCache():addImageAsync('star.png', function() print 'loaded' end)` |
| fade out the music; its volume stays 0 afterwards | `step = cc.CallFunc:create(function() audio:setMusicVolume(audio:getMusicVolume() - 0.1) end)`, then `scene:runAction(cc.Repeat:create(cc.Sequence:create(step, cc.DelayTime:create(0.1)), 10))` |
| save the high score | `settings = cc.UserDefault:getInstance()`, then `settings:setIntegerForKey('best', math.max(points, settings:getIntegerForKey 'best'))`; or save a [list with names](../recipes.md#best-scores-a-list-with-names) |
| scroll a list to its last row | `list:refreshView()`, then `list:jumpToBottom()` |
| paint with a finger, or fill a shape (flood fill) | [smooth lines](../shaders.md#draw-smooth-lines-paint-with-a-finger) and [reading pixels](../shaders.md#read-pixels-flood-fill) |
| run and jump, shoot, swap gems (match-3), flip cards, steer by tilting, follow with a camera, save with a screenshot | [recipes](../recipes.md) |
| quit the game | `cc.Director:getInstance():endToLua()` |

In these examples, `audio` is `cc.SimpleAudioEngine:getInstance()`. A node that you create, such as `bar`, is visible after
you add it to the scene: `scene:addChild(bar)`.

How to read this page:

- Call functions that are written as `cc.Sprite:create` on the class: `sprite = cc.Sprite:create('hero.png')`. Call functions
  that begin with a colon on an object of the class: `sprite:setTexture('other.png')`. Names that begin with a dot are fields.
- An object also has all functions of the class that its own class is based on.
- `{x, y}` is a table with these fields, such as `{x = 5, y = 6}`. `{string, ...}` is a list of strings.
- You can leave out arguments with a question mark, and all arguments after them.
- Brackets explain what numbers mean. If a function takes a function of yours, they list the events for which it is called.
  It gets the number of the event: `button:addTouchEventListener(function(button, event) if event == 2 then start() end end)`.
- [Constants and tables](numbers.md) explains all other numbers and the fields of tables.
- If you call a function with wrong arguments, it does nothing, and the log names the line of your script.

`tools/reference.cpp` generates this page.
)";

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

bool isObject(const TypeName& type) { return type.object && !*type.name; }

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

/// An overload of a function, as it appears on the page.
struct Call {
    struct Argument {
        std::string name, type, values;   // unknown ones are empty
        bool operator==(const Argument&) const = default;
    };
    std::vector<Argument> arguments;
    std::size_t needed;   // the others are optional
    Argument result;
    std::string comment;

    /// Merges a shorter call that only lacks the last argument.
    bool absorb(const Call& shorter)
    {
        if (shorter.arguments.size() + 1 != arguments.size() || shorter.result != result) return false;
        if (!std::equal(shorter.arguments.begin(), shorter.arguments.end(), arguments.begin())) return false;
        if (!shorter.comment.empty() && shorter.comment != comment) return false;
        needed = shorter.needed;
        return true;
    }
};

/// The name of an argument. If the source has none, the argument of a setter is named after the setter.
std::string nameOfArgument(
    const Function& function, const Declarations::Function* declared, std::size_t i, bool isOnlyOne)
{
    if (declared) return declared->parameters[i].name;
    const std::string_view name = function.name;
    if (!isOnlyOne || !name.starts_with("set") || name.size() == 3) return "";
    return char(std::tolower(name[3])) + std::string(name.substr(4));
}

/// The meaning of the numbers of this type, or an empty text.
std::string valuesOf(const Declarations& declarations, const TypeName& type)
{
    if (type.values) return type.values;
    return type.enumeration ? declarations.getValues(nameOfClass(*type.enumeration)) : "";
}

Call callOf(const Declarations& declarations, const Overload& overload, const Function& function,
    const Declarations::Function* declared)
{
    const auto describe = [&](const std::string& name, const TypeName& type, bool orNil) {
        return Call::Argument{
            name, textOf(type) + (orNil && isObject(type) ? " or nil" : ""), valuesOf(declarations, type)};
    };
    Call call{{}, 0, describe("", *overload.result, false), declared ? declared->comment : ""};
    while (const TypeName* type = overload.arguments[call.needed]) {
        const std::string name = nameOfArgument(function, declared, call.needed++, !overload.arguments[1]);
        call.arguments.push_back(describe(name, *type, function.allowsNil));
    }
    return call;
}

std::vector<Call> callsOf(
    const Declarations& declarations, const Function& function, const Declarations::Functions& declared)
{
    std::vector<Call> calls;
    const bool isEmpty = std::ranges::any_of(declared, &Declarations::Function::isEmpty);
    for (const Overload* overload = function.binding.overloads; overload && overload->arguments; ++overload)
        if (overload == function.binding.overloads || !isPadded(*overload))
            calls.push_back(callOf(declarations, *overload, function, findDeclaration(*overload, declared)));
    for (Call& call : calls)
        if (isEmpty) call.comment = "has no effect";
    std::ranges::stable_sort(calls, {}, [](const Call& call) { return call.arguments.size(); });
    for (auto call = calls.begin(); call != calls.end();) {
        const bool isAbsorbed = std::any_of(call + 1, calls.end(), [&](Call& other) { return other.absorb(*call); });
        call = isAbsorbed ? calls.erase(call) : call + 1;
    }
    return calls;
}

/// The notes behind a call: the meaning of its numbers, and the comment in the source.
std::string notesOn(const Call& call)
{
    std::string notes;
    const auto addValues = [&](const Call::Argument& argument) {
        const std::string name = call.arguments.size() > 1 && !argument.name.empty() ? argument.name + ": " : "";
        if (!argument.values.empty()) notes += " [" + name + argument.values + "]";
    };
    std::ranges::for_each(call.arguments, addValues);
    addValues(call.result);
    if (!call.comment.empty()) notes += " " + call.comment;
    // The comments in the source say null, but Lua has nil.
    return notes.empty() ? "" : "   --" + std::regex_replace(notes, std::regex("\\b([Nn])ull\\b"), "$1il");
}

/// A line of the page.
struct Line {
    std::string call, notes;
};

Line lineOf(const std::string& name, const Call& call)
{
    std::string text = name + "(";
    for (std::size_t i = 0; i < call.arguments.size(); ++i) {
        const auto& [argument, type, values] = call.arguments[i];
        const char* mark = i < call.needed ? "" : "?";
        text += (i > 0 ? ", " : "") + (argument.empty() || type == "..." ? type + mark : argument + mark + ": " + type);
    }
    return {text + ")" + (call.result.type.empty() ? "" : " -> ") + call.result.type, notesOn(call)};
}

Line lineOfField(const Declarations& declarations, const Function& field)
{
    const Overload *overloads = field.binding.overloads, &read = overloads[0];
    const bool isReadOnly = !overloads[1].arguments;
    const std::string values = valuesOf(declarations, *read.result);
    const std::string notes = (values.empty() ? "" : " [" + values + "]") + (isReadOnly ? " read only" : "");
    return {"." + std::string(field.name) + ": " + textOf(*read.result), notes.empty() ? "" : "   --" + notes};
}

/// The name and the type of the property that a getter or a setter is for. Empty for other functions.
std::string propertyOf(const Line& line)
{
    static const std::regex getter(R"(:(?:get|is)(\w+)\(\) -> (.+))"),
        setter(R"(:set(\w+)\((?:\w+: )?(.+?)(?: or nil)?\))");
    std::smatch match;
    const bool isOne = std::regex_match(line.call, match, getter) || std::regex_match(line.call, match, setter);
    return isOne ? match.str(1) + " " + match.str(2) : "";
}

/// Merges the next line into this one if both are for the same property and have compatible notes.
bool absorb(Line& line, const Line& next)
{
    const std::string property = propertyOf(line);
    if (property.empty() || property != propertyOf(next)) return false;
    if (!next.notes.starts_with(line.notes) && !line.notes.starts_with(next.notes)) return false;
    line = {line.call + ", " + next.call, std::max(line.notes, next.notes)};
    return true;
}

std::vector<Line> linesOf(const Declarations& declarations, const std::string& path, const Class& added)
{
    const std::string type = nameOfClass(added.type), onClass = added.is ? path + ":" : path == "_G" ? "" : path + ".";
    std::vector<Line> lines;
    const auto add = [&](const Line& line) {
        if (lines.empty() || !absorb(lines.back(), line)) lines.push_back(line);
    };
    for (const Function* f = added.functions; f->name; ++f) {
        const bool isMethod = f->binding.isSelf || f->binding.takesSelf;
        const std::string name = (isMethod ? ":" : onClass) + f->name;
        if (f->isField) add(lineOfField(declarations, *f));
        else if (!f->binding.overloads) add({name + "(...)", ""});
        else
            for (const Call& call : callsOf(declarations, *f, declarations.find(type, added.name, f->name, isMethod)))
                add(lineOf(name, call));
    }
    return lines;
}

/// The name of the class in scripts: "cc.Sprite", or "gl" for a global table.
std::string pathOf(const Module& module, const Class& added)
{
    return module.name == "_G" ? added.name : module.name + "." + added.name;
}

/// A link to the heading with this text.
std::string linkTo(const std::string& heading, const std::string& text)
{
    std::string anchor;
    for (const char c : heading)
        if (c != '.') anchor += char(std::tolower(c));
    return "[" + text + "](#" + anchor + ")";
}

std::string linkToBase(const Class& added)
{
    for (auto& [chapter, module] : openModules())
        for (const Class& other : *module.classes)
            if (other.is && other.type == added.base) return linkTo(pathOf(module, other), other.name);
    return "";
}

void writeClass(std::ostream& out, const Declarations& declarations, const std::string& path, const Class& added)
{
    std::string about = declarations.getComment(added.is ? nameOfClass(added.type) : added.name);
    if (const std::string base = linkToBase(added); !base.empty())
        about += (about.empty() ? "" : " ") + ("Based on " + base) + ".";
    out << "\n### " << path << "\n" << (about.empty() ? "" : "\n" + about + "\n") << "\n```\n";
    for (const Line& line : linesOf(declarations, path, added)) out << line.call << line.notes << "\n";
    out << "```\n";
}

}

std::string writeReference(const std::filesystem::path& project)
{
    const Declarations declarations(project);
    std::ostringstream out;
    out << head;
    for (auto& [chapter, module] : openModules()) {
        out << "\n## " << chapter << "\n";
        for (const Class& added : *module.classes) writeClass(out, declarations, pathOf(module, added), added);
    }
    return out.str();
}

}
