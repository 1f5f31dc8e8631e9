#include "app/Alerts.h"

#include "engine/base/Log.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using cc::Color4B;

TEST(Alerts, BlockTheGameUntilAllAreClosed)
{
    test::Stage stage(160, 160);
    app::Alerts::destroyInstance();   // other tests may have left alerts open
    int touches = 0;
    auto* listener = cc::EventListenerTouchOneByOne::create();
    std::string ends;
    listener->onTouchBegan = [&](auto...) { return ++touches; };
    listener->onTouchEnded = [&](auto...) { ends += "ended"; };
    listener->onTouchCancelled = [&](auto...) { ends += "cancelled"; };
    stage.director()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, stage.scene());
    const auto isShown = [&] {
        stage.step();
        return stage.pixel(35, 100) != Color4B::BLACK;
    };
    stage.touchBegan(5, 5);
    static std::string log;
    cc::setLogSink([](std::string_view line) { log = line; });
    for (const char* title : {"one", "two"}) app::Alerts::getInstance()->show(title, "text", "close");
    cc::setLogSink(nullptr);
    EXPECT_TRUE(log.ends_with("touch tap 80 101\n")) << log;   // in pixels from the upper left corner
    stage.touchEnded(5, 5);
    EXPECT_EQ(1, std::exchange(touches, 0));
    EXPECT_EQ("cancelled", ends);
    EXPECT_TRUE(isShown());
    for (const int y : {59, 81, 100}) {   // the middle of the button, the message and the title
        int x = 35;
        while (x < 125 && stage.pixel(x, y) == stage.pixel(35, y)) ++x;
        EXPECT_LT(x, 125) << y;
    }
    stage.tap(5, 5);
    stage.tap(80, 100);   // not the button
    stage.touchBegan(5, 5);
    stage.touchEnded(80, 60);
    stage.tap(80, 60);
    EXPECT_TRUE(isShown());
    stage.tap(80, 60);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(0, touches);
    stage.tap(80, 60);
    EXPECT_EQ(1, touches);
}
