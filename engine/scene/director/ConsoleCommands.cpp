#include "engine/scene/director/ConsoleCommands.h"

#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/gl/Configuration.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/console/Console.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/node/Scene.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <optional>

namespace cc {

namespace {

using namespace std::string_literals;
using StringUtils::format;

/// Sends a long answer. Clients get a prompt before it, and another one after it.
void report(Console& console, int client, std::string_view text)
{
    console.sendPrompt(client);
    console.send(client, text);
}

/// Returns the state that "on" or "off" requests. For other arguments, sends the current state.
std::optional<bool> readSwitch(Console& console, int client, const std::string& arguments, const char* what, bool state)
{
    if (arguments == "on") return true;
    if (arguments == "off") return false;
    console.send(client, format("%s is: %s\n", what, state ? "on" : "off"));
    return {};
}

void refuse(Console& console, int client, const std::string& arguments, const char* supported)
{
    console.send(client, format("Unsupported argument: '%s'. Supported arguments: %s", arguments.c_str(), supported));
}

void config(Console& console, int client, const std::string&)
{
    report(console, client, Configuration::getInstance()->getInfo());
}

void debugMessages(Console& console, int client, const std::string& arguments)
{
    if (auto on = readSwitch(console, client, arguments, "Debug message", console.isLogSent())) console.setLogSent(*on);
}

void exit(Console& console, int client, const std::string&) { console.disconnect(client); }

void fileUtils(Console& console, int client, const std::string& arguments)
{
    auto* files = FileUtils::getInstance();
    if (arguments == "flush") return files->purgeCachedEntries();
    if (!arguments.empty()) return refuse(console, client, arguments, "'flush' or nothing");
    std::string text = "\nSearch Paths:\n";
    for (auto& path : files->getSearchPaths()) text += path + "\n";
    text += "\nResolution Order:\n";
    for (auto& folder : files->getSearchResolutionsOrder()) text += folder + "\n";
    text += "\nWriteble Path:\n" + files->getWritablePath() + "\n";
    text += "\nFull Path Cache:\n";
    for (auto& [name, path] : files->getFullPathCache()) text += name + " -> " + path + "\n";
    report(console, client, text);
}

void fps(Console& console, int client, const std::string& arguments)
{
    auto* director = Director::getInstance();
    if (auto on = readSwitch(console, client, arguments, "FPS", director->isDisplayStats()))
        director->setDisplayStats(*on);
}

void help(Console& console, int client, const std::string&)
{
    std::string text = "\nAvailable commands:\n\0"s;
    for (auto& [name, command] : console.getCommands())
        text += "\t" + name + std::string(3 - std::min<std::size_t>(name.size() / 8, 3), '\t') + command.help + "\n";
    console.send(client, text);
}

void projection(Console& console, int client, const std::string& arguments)
{
    constexpr const char* names[] = {"2d", "3d", "custom", "unknown"};
    auto* director = Director::getInstance();
    const unsigned current = std::min(unsigned(director->getProjection()), 3u);   // scripts may set any number
    if (arguments.empty()) console.send(client, format("Current projection: %s\n", names[current]));
    else if (arguments == "2d") director->setProjection(Director::Projection::_2D);
    else if (arguments == "3d") director->setProjection(Director::Projection::_3D);
    else refuse(console, client, arguments, "'2d' or '3d'\n");
}

void resolution(Console& console, int client, const std::string& arguments)
{
    auto* director = Director::getInstance();
    GLView* view = director->getOpenGLView();
    if (!view) return;
    int width, height, policy;
    if (std::sscanf(arguments.c_str(), "%d%d%d", &width, &height, &policy) == 3 && policy >= 0 &&
        policy <= int(ResolutionPolicy::UNKNOWN))
        return view->setDesignResolutionSize(width, height, ResolutionPolicy(policy));

    const Size points = director->getWinSize(), pixels = director->getWinSizeInPixels();
    const Size design = view->getDesignResolutionSize();
    const Rect visible = view->getVisibleRect();
    console.send(
        client, format("Window Size:\n\t%d x %d (points)\n\t%d x %d (pixels)\n\t%d x %d (design resolution)\n"
                       "Resolution Policy: %d\nVisible Rect:\n\torigin: %d x %d\n\tsize: %d x %d\n",
                    int(points.width), int(points.height), int(pixels.width), int(pixels.height), int(design.width),
                    int(design.height), int(view->getResolutionPolicy()), int(visible.origin.x), int(visible.origin.y),
                    int(visible.size.width), int(visible.size.height)));
}

/// Returns the number of nodes.
int describe(Node* node, int depth, std::string& text)
{
    text += std::string(depth, '-') + " " + node->getDescription() + "\n";
    int nodes = 1;
    for (Node* child : node->getChildren()) nodes += describe(child, depth + 1, text);
    return nodes;
}

void sceneGraph(Console& console, int client, const std::string&)
{
    std::string text = "\n";
    Scene* scene = Director::getInstance()->getRunningScene();
    const int nodes = scene ? describe(scene, 0, text) : 0;
    report(console, client, text + format("Total Nodes: %d\n", nodes));
}

void textures(Console& console, int client, const std::string& arguments)
{
    auto* cache = Director::getInstance()->getTextureCache();
    if (arguments == "flush") cache->removeAllTextures();
    else if (arguments.empty()) report(console, client, cache->getCachedTextureInfo());
    else refuse(console, client, arguments, "'flush' or nothing");
}

void direct(Console& console, int client, const std::string& arguments)
{
    if (arguments == "help" || arguments == "-h")
        return console.send(client,
            "available director directives:\n"
            "\tpause, pause all scheduled timers, the draw rate will be 4 FPS to reduce CPU consumption\n"
            "\tend, exit this app.\n"
            "\tresume, resume all scheduled timers\n"
            "\tstop, Stops the animation. Nothing will be drawn.\n"
            "\tstart, Restart the animation again, Call this function only if [director stop] was called earlier\n");
    using Directive = std::pair<const char*, void (Director::*)()>;
    for (auto [name, function] : {Directive{"pause", &Director::pause}, {"resume", &Director::resume},
             {"stop", &Director::stopAnimation}, {"start", &Director::startAnimation}, {"end", &Director::end}})
        if (arguments == name) (Director::getInstance()->*function)();
}

/// Reads numbers with single spaces between them. Empty if the text contains anything else.
std::optional<std::vector<float>> readNumbers(std::string_view text)
{
    constexpr float farthest = 32768;
    std::vector<float> numbers;
    while (true) {
        float number;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || !(std::fabs(number) <= farthest)) return {};
        numbers.push_back(number);
        text.remove_prefix(end - text.data());
        if (text.empty()) return numbers;
        if (text[0] != ' ') return {};
        text.remove_prefix(1);
    }
}

/// Simulates a finger that moves along a straight line, pixel by pixel.
void drag(const Vec2& from, const Vec2& to)
{
    static std::intptr_t finger = 1 << 30;   // far from the IDs of real fingers
    using enum platform::TouchPhase;
    GLView* view = Director::getInstance()->getOpenGLView();
    // Send the touches through the surface, like real ones, because a touch may also end text input.
    CCEAGLView* surface = view ? view->getEAGLView() : nullptr;
    if (!surface) return;
    platform::TouchPoint point{++finger, from.x, from.y};
    surface->touches(began, {&point, 1});
    const Vec2 offset = to - from;
    const float length = std::max(std::fabs(offset.x), std::fabs(offset.y));
    for (float done = 1; done < length; ++done) {
        point.x = from.x + offset.x * done / length;
        point.y = from.y + offset.y * done / length;
        surface->touches(moved, {&point, 1});
    }
    point.x = to.x, point.y = to.y;
    surface->touches(ended, {&point, 1});
}

void touch(Console& console, int client, const std::string& arguments)
{
    if (arguments == "help" || arguments == "-h")
        return console.send(client, "available touch directives:\n"
                                    "\ttap x y: simulate touch tap at (x,y)\n"
                                    "\tswipe x1 y1 x2 y2: simulate touch swipe from (x1,y1) to (x2,y2).\n");
    const auto blank = std::min(arguments.find(' '), arguments.size());
    const bool swipe = arguments.compare(0, blank, "swipe") == 0;
    if (!swipe && arguments.compare(0, blank, "tap") != 0) return;
    const auto numbers = readNumbers(std::string_view(arguments).substr(std::min(blank + 1, arguments.size())));
    if (!numbers || numbers->size() != (swipe ? 4 : 2)) return console.send(client, "touch: invalid arguments.\n");
    const Vec2 from(numbers->front(), numbers->at(1));
    drag(from, swipe ? Vec2(numbers->at(2), numbers->back()) : from);
}

constexpr struct {
    const char *name, *help;
    void (*run)(Console& console, int client, const std::string& arguments);
} commands[] = {
    {"config", "Print the Configuration object", config},
    {"debugmsg", "Whether or not to forward the debug messages on the console. Args: [on | off]", debugMessages},
    {"exit", "Close connection to the console", exit},
    {"fileutils", "Flush or print the FileUtils info. Args: [flush | ] ", fileUtils},
    {"fps", "Turn on / off the FPS. Args: [on | off] ", fps}, {"help", "Print this message", help},
    {"projection", "Change or print the current projection. Args: [2d | 3d]", projection},
    {"resolution", "Change or print the window resolution. Args: [width height resolution_policy | ]", resolution},
    {"scenegraph", "Print the scene graph", sceneGraph},
    {"texture", "Flush or print the TextureCache info. Args: [flush | ] ", textures},
    {"director", "director commands, type -h or [director help] to list supported directives", direct},
    {"touch", "simulate touch event via console, type -h or [touch help] to list supported directives", touch},
    {"upload", "upload file. Args: [filename base64_encoded_data]", nullptr},   // handled by Console::receive
};

}

void addConsoleCommands(Console& console)
{
    for (auto [name, help, run] : commands)
        console.addCommand({name, help, run ? std::bind_front(run, std::ref(console)) : Console::Command().callback});
}

}
