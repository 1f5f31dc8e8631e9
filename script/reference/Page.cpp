#include "script/reference/Page.h"

#include <algorithm>
#include <fstream>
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

/// The types on the page, and the links to classes, leave out the module: "Node" for "cc.Node".
std::string withoutModules(const std::string& type)
{
    static const std::regex module("\\w+\\.(?=\\w)");
    return std::regex_replace(type, module, "");
}

/// The notes behind a call: the meaning of its numbers, and the comment in the source.
std::string notesOn(const Api& api, const Api::Call& call)
{
    std::string notes;
    const auto addValues = [&](const Api::Value& value) {
        if (value.values.empty()) return;
        const std::string name = call.arguments.size() > 1 && !value.name.empty() ? value.name + ": " : "";
        notes += " [" + name + (value.values == api.pixelFormats ? "see Pixel formats" : value.values) + "]";
    };
    std::ranges::for_each(call.arguments, addValues);
    addValues(call.result);
    if (!call.comment.empty()) notes += " " + call.comment;
    return notes;
}

/// A line of the page.
struct Line {
    std::string call, notes;
};

Line lineOf(const Api& api, const std::string& name, const Api::Call& call)
{
    std::string text = name + "(";
    for (std::size_t i = 0; i < call.arguments.size(); ++i) {
        const std::string &argument = call.arguments[i].name, type = withoutModules(call.arguments[i].type);
        const char* mark = i < call.needed ? "" : "?";
        if (i > 0) text += ", ";
        if (!argument.empty() && type != "...") text += argument + mark + ": " + type;
        else text += type + mark;
    }
    return {
        text + ")" + (call.result.type.empty() ? "" : " -> ") + withoutModules(call.result.type), notesOn(api, call)};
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

std::vector<Line> linesOf(const Api& api, const Api::Class& described)
{
    std::vector<Line> lines;
    for (auto& [value, comment] : described.fields)
        lines.push_back({"." + value.name + ": " + withoutModules(value.type), notesOn(api, {{}, 0, value, comment})});
    const auto add = [&](const Line& line) {
        if (lines.empty() || !absorb(lines.back(), line)) lines.push_back(line);
    };
    for (const Api::Function& function : described.functions) {
        const std::string name = (function.isMethod ? ":" : described.prefix) + function.name;
        for (const Api::Call& call : function.calls) add(lineOf(api, name, call));
    }
    for (auto& [name, value] : described.constants) lines.push_back({name + " = " + value, ""});
    return lines;
}

/// A link to the heading with this text.
std::string linkTo(const std::string& heading, const std::string& text)
{
    std::string anchor;
    for (const char c : heading)
        if (std::isalnum(c) || c == '_' || c == ' ') anchor += c == ' ' ? '-' : char(std::tolower(c));
    return "[" + text + "](#" + anchor + ")";
}

/// Throws if the list of sections lacks a chapter, so that a new chapter can't be forgotten.
void checkSections(const Api& api)
{
    for (auto& [chapter, classes] : api.chapters)
        if (std::ranges::find(sections, chapter, &Section::chapter) == std::end(sections))
            throw std::logic_error("the list of sections in script/reference/Page.cpp lacks " + chapter);
}

/// The classes of a section. Main classes come first, and classes that have no effect come last.
std::vector<const Api::Class*> classesOf(const Api& api, const Section& section)
{
    std::vector<const Api::Class*> classes;
    const auto& all = api.chapters.at(section.chapter);
    for (const char* name : section.mainClasses) {
        const auto found = std::ranges::find(all, name, [](auto& each) { return withoutModules(each.path); });
        if (found == all.end())
            throw std::logic_error(std::string("script/reference/Page.cpp names a class that doesn't exist: ") + name);
        classes.push_back(&*found);
    }
    for (const Api::Class& each : all)
        if (std::ranges::find(classes, &each) == classes.end()) classes.push_back(&each);
    std::ranges::stable_partition(
        classes, [](const Api::Class* each) { return !each->comment.starts_with("Has no effect"); });
    return classes;
}

void writeContents(std::ostream& out, const Api& api)
{
    for (const Section& section : sections) {
        const auto classes = classesOf(api, section);
        out << "- " << linkTo(section.title, section.title);
        for (std::size_t i = 0; i < section.mainClasses.size(); ++i)
            out << (i == 0 ? ": " : ", ") << linkTo(classes[i]->path, classes[i]->path);
        out << "\n";
    }
}

void writeClass(std::ostream& out, const Api& api, const Api::Class& described)
{
    std::string about = described.comment;
    if (!described.base.empty())
        about +=
            (about.empty() ? "" : " ") + ("Based on " + linkTo(described.base, withoutModules(described.base))) + ".";
    out << "\n### " << described.path << "\n" << (about.empty() ? "" : "\n" + about + "\n") << "\n```\n";
    for (const Line& line : linesOf(api, described))
        out << line.call << (line.notes.empty() ? "" : "   --") << line.notes << "\n";
    out << "```\n";
}

}

std::string writePage(const Api& api, const std::filesystem::path& guide)
{
    checkSections(api);
    std::ostringstream out;
    out << intro;
    writeContents(out, api);
    out << "- [Pixel formats](#pixel-formats)\n\n"
        << std::ifstream(guide).rdbuf()
        << "\n`tools/reference.cpp` generates this page from the source code and [`guide.md`](guide.md).\n";
    for (const Section& section : sections) {
        out << "\n## " << section.title << "\n";
        for (const Api::Class* each : classesOf(api, section)) writeClass(out, api, *each);
    }
    out << "\n## Pixel formats\n\nThe numbers that stand for the format of the pixels in a texture or an image: "
        << api.pixelFormats << ".\n";
    return out.str();
}

}
