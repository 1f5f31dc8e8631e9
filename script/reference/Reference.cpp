#include "script/reference/Reference.h"

#include "engine/image/PixelFormat.h"
#include "script/host/values.h"
#include "script/reference/Declarations.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <regex>
#include <sstream>
#include <stdexcept>

namespace script {
namespace {

constexpr const char* intro = R"(# Lua API reference

First, [everyday tasks](#everyday-tasks) and [how to read this page](#how-to-read-this-page). Then all functions:

)";

/// A section of the page. Its main classes come first, and the list of contents links to them.
struct Section {
    const char *chapter, *title;
    std::vector<const char*> mainClasses;
};

/// All sections, in the order in which authors of games need them. Sections for older games come last.
const Section sections[] = {
    {"director", "Director, timers and the window", {"Director", "Scheduler", "GLView", "Application"}},
    {"nodes", "Nodes and scenes", {"Node", "Scene"}},
    {"sprites", "Sprites, sprite sheets and animations", {"Sprite", "SpriteFrameCache", "Animation"}},
    {"text", "Texts", {"Label"}},
    {"widgets", "Buttons, lists and other widgets",
        {"Button", "ImageView", "Text", "TextField", "CheckBox", "Slider", "LoadingBar", "ListView", "ScrollView",
            "PageView", "Layout", "RichText", "Widget"}},
    {"events", "Touches and other events",
        {"EventListenerTouchOneByOne", "EventListenerTouchAllAtOnce", "Touch", "EventDispatcher", "EventListenerCustom",
            "EventListenerAcceleration"}},
    {"actions", "Actions",
        {"MoveBy", "MoveTo", "RotateBy", "ScaleTo", "FadeIn", "FadeOut", "TintTo", "JumpBy", "Animate", "Sequence",
            "Spawn", "Repeat", "RepeatForever", "DelayTime", "CallFunc", "RemoveSelf", "Follow"}},
    {"eases", "Easing", {"EaseIn", "EaseOut", "EaseInOut", "EaseBackOut", "EaseBounceOut", "EaseElasticOut"}},
    {"audio", "Music and effects", {"SimpleAudioEngine"}},
    {"soundEvents", "Sound events", {"_fmod"}},
    {"files", "Settings and files", {"UserDefault", "FileUtils"}},
    {"layers", "Coloured areas and layers", {"LayerColor", "LayerGradient", "Layer"}},
    {"transitions", "Transitions between scenes",
        {"TransitionFade", "TransitionCrossFade", "TransitionSlideInR", "TransitionPageTurn"}},
    {"drawing", "Shapes, masks and drawing into textures",
        {"DrawNode", "ClippingNode", "ProgressTimer", "MotionStreak", "RenderTexture"}},
    {"particles", "Particles", {"ParticleSystemQuad", "ParticleSystem"}},
    {"tilemaps", "Tile maps", {"TMXTiledMap", "TMXLayer", "TMXObjectGroup"}},
    {"physics", "Physics", {"PhysicsBody", "PhysicsWorld", "EventListenerPhysicsContact", "PhysicsContact"}},
    {"controls", "Edit boxes, table views and older widgets", {"EditBox", "TableView", "ScrollView", "ControlButton"}},
    {"network", "HTTP, WebSockets and updates", {"XMLHttpRequest", "WebSocket", "AssetsManager"}},
    {"skeletons", "Skeletons", {"SkeletonAnimation"}},
    {"armatures", "Armatures", {"Armature", "ArmatureAnimation", "ArmatureDataManager", "Bone"}},
    {"effects", "Grid effects", {"NodeGrid", "Waves3D", "Ripple3D", "ShatteredTiles3D"}},
    {"textures", "Textures and images", {"TextureCache", "Texture2D", "Image"}},
    {"shaders", "Shaders", {"GLProgram", "GLProgramState"}},
    {"models", "3D models and 3D layers", {"Sprite3D", "Layer3D"}},
    {"engine3D", "3D engine", {"H3D"}},
    {"store", "Store", {"_ZuvIzuzo"}},
    {"nativeBridge", "Sharing", {"LuaObjcBridge"}},
    {"crashReports", "Crash reports", {"_wreckwatch"}},
    {"studio", "Files of the studio editor", {"GUIReader", "SceneReader", "ActionManagerEx"}},
    {"builder", "Files of the builder editor", {"CCBProxy", "CCBReader", "CCBAnimationManager"}},
    {"objects", "Lua fields and classes of objects", {"tolua"}},
    {"openGL", "OpenGL", {"gl"}},
    {"widgetParts", "Parts of widgets", {"Scale9Sprite"}},
    {"armatureRecords", "Data of armatures", {"ArmatureData"}},
    {"menus", "Older menus", {"Menu", "MenuItemImage"}},
    {"handlers", "Older event handlers", {"ScriptHandlerMgr"}},
    {"deprecated", "Older names", {"CCPoint", "CCArray", "CCString"}},
};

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
    if (type.enumeration && *type.enumeration == typeid(cc::PixelFormat)) return "see Pixel formats";   // a long list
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
        if (i > 0) text += ", ";
        if (!argument.empty() && type != "...") text += argument + mark + ": " + type;
        else text += type + mark;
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
        if (std::isalnum(c) || c == '_' || c == ' ') anchor += c == ' ' ? '-' : char(std::tolower(c));
    return "[" + text + "](#" + anchor + ")";
}

std::string linkToBase(const Class& added)
{
    for (auto& [chapter, module] : openModules())
        for (const Class& other : *module.classes)
            if (other.is && other.type == added.base) return linkTo(pathOf(module, other), other.name);
    return "";
}

std::string commentOn(const Declarations& declarations, const Class& added)
{
    return declarations.getComment(added.is ? nameOfClass(added.type) : added.name);
}

/// Throws if the list of sections lacks a chapter, so that a new chapter can't be forgotten.
void checkSections()
{
    for (auto& [chapter, module] : openModules())
        if (std::ranges::find(sections, chapter, &Section::chapter) == std::end(sections))
            throw std::logic_error("the list of sections in script/reference/Reference.cpp lacks " + chapter);
}

const Class& findClass(const Module& module, const std::string& name)
{
    for (const Class& each : *module.classes)
        if (each.name == name) return each;
    throw std::logic_error("script/reference/Reference.cpp names a class that doesn't exist: " + name);
}

void writeContents(std::ostream& out)
{
    for (const Section& section : sections) {
        const Module& module = openModules().at(section.chapter);
        out << "- " << linkTo(section.title, section.title);
        const char* separator = ": ";
        for (const char* name : section.mainClasses) {
            const std::string path = pathOf(module, findClass(module, name));
            out << separator << linkTo(path, path);
            separator = ", ";
        }
        out << "\n";
    }
}

/// The classes of a section. Main classes come first, and classes that have no effect come last.
std::vector<const Class*> classesOf(const Declarations& declarations, const Section& section)
{
    const Module& module = openModules().at(section.chapter);
    std::vector<const Class*> classes;
    for (const char* name : section.mainClasses) classes.push_back(&findClass(module, name));
    for (const Class& each : *module.classes)
        if (std::ranges::find(classes, &each) == classes.end()) classes.push_back(&each);
    std::ranges::stable_partition(
        classes, [&](const Class* each) { return !commentOn(declarations, *each).starts_with("Has no effect"); });
    return classes;
}

void writeClass(std::ostream& out, const Declarations& declarations, const std::string& path, const Class& added)
{
    std::string about = commentOn(declarations, added);
    if (const std::string base = linkToBase(added); !base.empty())
        about += (about.empty() ? "" : " ") + ("Based on " + base) + ".";
    out << "\n### " << path << "\n" << (about.empty() ? "" : "\n" + about + "\n") << "\n```\n";
    for (const Line& line : linesOf(declarations, path, added)) out << line.call << line.notes << "\n";
    out << "```\n";
}

}

std::string writeReference(const std::filesystem::path& project)
{
    checkSections();
    const Declarations declarations(project);
    std::ostringstream out;
    out << intro;
    writeContents(out);
    out << "- [Pixel formats](#pixel-formats)\n\n"
        << std::ifstream(project / "docs/api/guide.md").rdbuf()
        << "\n`tools/reference.cpp` generates this page from the source code and [`guide.md`](guide.md).\n";
    for (const Section& section : sections) {
        out << "\n## " << section.title << "\n";
        for (const Class* added : classesOf(declarations, section))
            writeClass(out, declarations, pathOf(openModules().at(section.chapter), *added), *added);
    }
    out << "\n## Pixel formats\n\nThe numbers that stand for the format of the pixels in a texture or an image: "
        << declarations.getValues(nameOfClass(typeid(cc::PixelFormat))) << ".\n";
    return out.str();
}

}
