#include "script/host/NativeModules.h"
#include "engine/base/Log.h"
#include "script/host/LuaEngine.h"
#include "script/host/TickerMgr.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace {

std::string heard;

bool holds(const char* code) { return cc::LuaEngine::getInstance()->getLuaStack().executeString(code); }

template<int number> int answer(lua_State* L) { return lua_pushinteger(L, number), 1; }

TEST(NativeModules, IgnoreRepeatedAndLateRegistrations)
{
    script::register_method("_oracle", "ask", answer<1>);
    script::register_method("_oracle", "ask", answer<2>);
    script::init();
    script::register_method("_oracle", "late", answer<3>);
    EXPECT_TRUE(holds("assert(_oracle.ask() == 1 and _oracle.late == nil)"));
}

TEST(NativeModules, CallScriptsAndRestoreTheStack)
{
    ASSERT_TRUE(holds("function onFine(text) given = text return 1, 2 end function onFailing(text) error(text) end"));
    heard.clear();
    cc::setLogSink([](std::string_view line) { heard += line; });
    const int top = lua_gettop(script::get_state());
    for (const std::string name : {"onFine", "onFailing", "onMissing"}) {
        script::push_funs(name);
        script::TypeConverter<std::string>::push_value("for " + name);
        script::do_call(1);
        EXPECT_EQ(top, lua_gettop(script::get_state())) << name;
    }
    cc::setLogSink(nullptr);
    EXPECT_TRUE(holds("assert(given == 'for onFine')"));
    EXPECT_EQ(1, std::ranges::count(heard, '\n'));
    EXPECT_NE(heard.npos, heard.find(":1: for onFailing"));
}

TEST(TickerMgr, CallsTheNewestTickerFirstInEveryFrame)
{
    struct Letter : Ticker {
        explicit Letter(char letter) : letter(letter) {}
        void tick(float) override { heard += letter; }
        char letter;
    };
    test::Stage stage;
    TickerMgr::instance().init();
    for (char letter : {'a', 'b'}) TickerMgr::instance().add_ticker(std::make_shared<Letter>(letter));
    heard.clear();
    stage.steps(2);
    EXPECT_EQ("baba", heard);
}

}
