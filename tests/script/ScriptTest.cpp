#include "engine/audio/mixer/Mixer.h"
#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/file/XXTEAUtil.h"
#include "engine/scene/event/EventDispatcher.h"
#include "script/host/LuaEngine.h"
#include "script/host/values.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include <mutex>

#include <malloc.h>

// Each Lua file in this folder is a test. It fails when it raises an error. The global `stage` is an off-screen stage;
// frames only pass when the test calls it.

namespace {

test::Stage* stage;
std::string logged;
std::mutex logging;   // loader threads log, too

void keepLine(std::string_view line)
{
    std::lock_guard lock(logging);
    logged += line;
}

/// Returns the log lines since the last call.
std::string takeLog()
{
    std::lock_guard lock(logging);
    return std::exchange(logged, {});
}

/// Plays sounds for so many seconds. Returns the peaks of the left and the right channel.
std::pair<float, float> listenFor(double seconds)
{
    std::vector<float> samples;
    ccaudio::Mixer::step(seconds, &samples);
    float peaks[2] = {};
    for (std::size_t i = 0; i < samples.size(); ++i) peaks[i % 2] = std::max(peaks[i % 2], std::abs(samples[i]));
    return {peaks[0], peaks[1]};
}

/// Moves two fingers together or apart. `from` and `to` are their distances from the point between them.
void pinch(float x, float y, float from, float to)
{
    stage->touchBegan(x - from, y);
    stage->touchBegan(x + from, y, 1);
    constexpr int steps = 10;
    for (int i = 1; i <= steps; ++i) {
        stage->step();
        const float apart = from + (to - from) * i / steps;
        stage->touchMoved(x - apart, y);
        stage->touchMoved(x + apart, y, 1);
    }
    stage->step();
    stage->touchEnded(x - to, y);
    stage->touchEnded(x + to, y, 1);
}

/// All classes and tables of functions that scripts can use, such as "cc.Node" and "_G.gl".
std::vector<std::string> listClasses()
{
    std::vector<std::string> paths;
    for (auto& [chapter, module] : script::openModules())
        for (const script::Class& added : *module.classes) paths.push_back(module.name + "." + added.name);
    return paths;
}

void dispatch(const cc::RefPtr<cc::Event>& event) { stage->director()->getEventDispatcher()->dispatchEvent(event); }

}

namespace script {

using cc::Color4B;

extern const Classes serverClasses;
const Classes stageClasses = {
    TABLE(stage, {"step", [] { stage->step(); }},
        {"steps", function([](auto... a) { stage->steps(a...); }, with<int, float>, with<int>)},
        {"touchBegan",
            function([](auto... a) { stage->touchBegan(a...); }, with<float, float, int>, with<float, float>)},
        {"touchMoved",
            function([](auto... a) { stage->touchMoved(a...); }, with<float, float, int>, with<float, float>)},
        {"touchEnded",
            function([](auto... a) { stage->touchEnded(a...); }, with<float, float, int>, with<float, float>)},
        {"tap", [](float x, float y) { stage->tap(x, y); }}, {"pinch", calls<pinch>},
        {"type",
            [](std::string_view text) { platform::Platform::getInstance()->surface().listener->insertText(text); }},
        {"pressKey",
            [](cc::EventKeyboard::KeyCode key) {
                for (bool isPressed : {true, false}) dispatch(cc::makeRef<cc::EventKeyboard>(key, isPressed));
            }},
        {"accelerate",
            [](double x, double y, double z, double time) {
                dispatch(cc::makeRef<cc::EventAcceleration>(cc::Acceleration{x, y, z, time}));
            }},
        {"kilobytesInUse", [] { return mallinfo2().uordblks / 1024; }},   // always 0 under the sanitisers
        {"listen", calls<listenFor>}, {"pixel", [](int x, int y) { return stage->pixel(x, y); }},
        {"takeLog", calls<takeLog>}, {"classes", calls<listClasses>}),
};

}

class ScriptTest : public testing::TestWithParam<std::filesystem::path> {};

TEST_P(ScriptTest, RunsWithoutErrors)
{
    static lua_State* const L = [] {
        lua_State* state = cc::LuaEngine::getInstance()->getLuaStack().getLuaState();
        script::open("_G", script::stageClasses);
        script::open("_G", script::serverClasses);
        return state;
    }();
    cc::XXTEAUtil::getInstance()->setXXTEAKeyAndSign("0123456789abcdef", "SIGNSIGN");
    cc::FileUtils::getInstance()->setSearchPaths({std::filesystem::current_path() / "script/files/"});
    cc::FileUtils::getInstance()->setSearchResolutionsOrder({});   // the sample game prefers small pictures
    test::Stage testStage;
    stage = &testStage;
    cc::setLogSink(keepLine);

    ASSERT_EQ(0, luaL_dofile(L, "script/files/explain.lua")) << lua_tostring(L, -1);
    const int handler = lua_gettop(L);
    if (luaL_loadfile(L, GetParam().c_str()) || lua_pcall(L, 0, 0, handler)) FAIL() << lua_tostring(L, -1);
    lua_settop(L, handler - 1);
    stage->step();   // destroys the test's remaining objects, which must not fail
    cc::setLogSink(nullptr);
}

std::vector<std::filesystem::path> luaFiles()
{
    std::vector<std::filesystem::path> files;
    for (auto& entry : std::filesystem::directory_iterator("script"))
        if (entry.path().extension() == ".lua") files.push_back(entry.path());
    std::ranges::sort(files);
    // These two run last, because their random calls leave the 3D engine and OpenGL in any state.
    std::ranges::stable_partition(files, [](auto& file) { return file.stem() != "h3d" && file.stem() != "names"; });
    return files;
}

INSTANTIATE_TEST_SUITE_P(
    Files, ScriptTest, testing::ValuesIn(luaFiles()), [](auto& info) { return info.param.stem().string(); });
