#include "app/NativeBridge.h"
#include "app/AppDelegate.h"
#include "app/NativeCall.h"
#include "tests/app/TestPhone.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

using test::holds;

TEST(NativeBridge, CallsNativeMethodsAndReturnsTheirResults)
{
    test::Stage stage;
    cc::LuaEngine::getInstance();
    script::open("_G", app::nativeBridge);
    app::addNativeMethod("Sharing", "share:", [](const app::NativeArguments& arguments) {
        std::get<script::Callback>(arguments.at("done"))(std::get<float>(arguments.at("scene")));
        return cc::Value(std::get<std::string>(arguments.at("text")));
    });
    app::addNativeMethod("Sharing", "start", [](auto&) { return cc::Value(); });
    app::addNativeMethod("Sharing", "fail", [](auto&) -> cc::Value { throw std::runtime_error("no"); });

    EXPECT_TRUE(holds(R"lua(
        local function call(...) return {LuaObjcBridge.callStaticMethod(...)} end
        local scene
        local answer = call('Sharing', 'share', {text = 'hello', scene = 2, done = function(s) scene = s end})
        assert(answer[1] == true and answer[2] == 'hello' and scene == 2)
        answer = call('Sharing', 'start', nil)
        assert(answer[1] == true and answer[2] == nil)
        for code, arguments in pairs {
            [-1] = {'Sharing'}, [-2] = {'Nobody', 'start', 0}, [-3] = {'Sharing', 'start', {}}, [-4] = {'Sharing', 'fail', 0}
        } do
            answer = call(unpack(arguments))
            assert(answer[1] == false and answer[2] == code)
        end
        assert(call(nil, 'start', 0)[2] == -1)
    )lua"));
}

TEST(NativeCall, PassesUpToSixArgumentsToScripts)
{
    ASSERT_TRUE(holds("calls = {} function onNativeCall(...) calls[#calls + 1] = table.concat({...}, ' ') end"));
    app::NativeCall::call("none", {});
    app::NativeCall::call("one", {"1"});
    app::NativeCall::call("seven", {"1", "2", "3", "4", "5", "6", "7"});
    EXPECT_TRUE(holds("assert(table.concat(calls, ', ') == 'one 1, seven 1 2 3 4 5 6')"));
}

TEST(AppDelegate, PausesTheGameInTheBackgroundAndNotifiesScripts)
{
    test::Stage stage;
    app::AppDelegate game({});
    ASSERT_TRUE(holds("function onApplicationDidEnterBackground() events = 'left' end "
                      "function onApplicationWillEnterForeground() events = events .. ' returned' end"));
    game.applicationDidEnterBackground();
    const unsigned frames = stage.director()->getTotalFrames();
    stage.steps(3);
    EXPECT_EQ(frames, stage.director()->getTotalFrames());
    game.applicationWillEnterForeground();
    stage.steps(3);
    EXPECT_LT(frames, stage.director()->getTotalFrames());
    EXPECT_TRUE(holds("assert(events == 'left returned')"));
}

}
