#include "engine/scene/director/Application.h"

#include "engine/scene/director/Device.h"
#include "engine/scene/event/CCAccelerometerDispatcher.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace cc;
using platform::Orientation;

namespace {

class Game : public Application {
public:
    explicit Game(bool launches) : _launches(launches) {}

private:
    bool applicationDidFinishLaunching() override { return _launches; }
    void applicationDidEnterBackground() override {}
    void applicationWillEnterForeground() override {}

    bool _launches;
};

/// The platform of the test, but with another device.
class FakePlatform : public platform::Platform, public platform::Device {
public:
    explicit FakePlatform(Platform& real) : _real(real) {}

    std::string language() const override { return spoken; }
    bool isTablet() const override { return tablet; }
    Orientation orientation() const override { return held; }
    bool startAccelerometer(double seconds, std::function<void(const platform::Acceleration&)> callback) override
    {
        interval = seconds;
        onSample = callback;
        return hasAccelerometer;
    }
    void stopAccelerometer() override { onSample = nullptr; }

    std::string spoken;
    bool tablet = false, hasAccelerometer = true;
    Orientation held = Orientation::portrait;
    double interval = 0;
    std::function<void(const platform::Acceleration&)> onSample;

private:
    platform::RunLoop& runLoop() override { return _real.runLoop(); }
    platform::Surface& surface() override { return _real.surface(); }
    platform::Storage& storage() override { return _real.storage(); }
    platform::Device& device() override { return *this; }
    platform::TextRenderer& textRenderer() override { return _real.textRenderer(); }

    Platform& _real;
};

class ApplicationTest : public testing::Test {
protected:
    test::Stage stage;
    FakePlatform device{*platform::Platform::getInstance()};
};

TEST_F(ApplicationTest, AGameThatDoesNotLaunchEndsTheRunLoopWithAFailure)
{
    Game game(false);
    EXPECT_EQ(0, game.run());
    EXPECT_EQ(1, platform::Platform::getInstance()->runLoop().run());
}

TEST_F(ApplicationTest, TheFrameIntervalIsAMultipleOfTheRefreshInterval)
{
    Game game(true);
    for (const auto& [seconds, refreshes] : {std::pair{1 / 60.0, 1}, {1 / 30.0, 2}, {0.25, 15}, {1 / 45.0, 1},
             {0.001, 1}, {-1.0, 1}, {0.1, 6}, {double(NAN), 6}, {double(INFINITY), 6}}) {
        game.setAnimationInterval(seconds);
        EXPECT_EQ(refreshes, CCDirectorCaller::sharedDirectorCaller()->getInterval()) << seconds;
    }
    CCDirectorCaller::destroy();
}

TEST_F(ApplicationTest, ReportsTheLanguageAndTypeOfTheDevice)
{
    const Game game(true);
    for (const auto& [code, language] : {std::pair{"zh", LanguageType::CHINESE}, {"en", LanguageType::ENGLISH},
             {"pl", LanguageType::POLISH}, {"sv", LanguageType::ENGLISH}}) {
        device.spoken = code;
        EXPECT_EQ(language, game.getCurrentLanguage()) << code;
        EXPECT_EQ(code, game.getCurrentLanguageCode());
    }
    EXPECT_EQ(Application::Platform::PHONE, game.getTargetPlatform());
    EXPECT_EQ(163, Device::getDPI());
    device.tablet = true;
    EXPECT_EQ(Application::Platform::TABLET, game.getTargetPlatform());
    EXPECT_EQ(132, Device::getDPI());
}

TEST_F(ApplicationTest, AccelerationIsRotatedWithTheScreen)
{
    Acceleration heard;
    auto* listener = EventListenerAcceleration::create([&](Acceleration* sample, Event*) { heard = *sample; });
    stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);

    CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerEnabled(true);
    CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerInterval(0.5f);
    EXPECT_EQ(0.5, device.interval);
    for (const auto& [held, x, y] :
        {std::tuple{Orientation::portrait, 0.2, 0.5}, {Orientation::portraitUpsideDown, -0.5, -0.2},
            {Orientation::landscapeRight, -0.5, 0.2}, {Orientation::landscapeLeft, 0.5, -0.2}}) {
        device.held = held;
        device.onSample({0.2, 0.5, -0.9, 7});
        EXPECT_EQ((std::array{x, y, -0.9, 7.0}), (std::array{heard.x, heard.y, heard.z, heard.timestamp}));
    }
    CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerEnabled(false);
    EXPECT_FALSE(device.onSample);
}

TEST_F(ApplicationTest, LogsAMissingAccelerometerOnce)
{
    auto* accelerometer = CCAccelerometerDispatcher::sharedAccelerometerDispather();
    for (const bool hasOne : {true, false}) {
        device.hasAccelerometer = hasOne;
        testing::internal::CaptureStdout();
        accelerometer->setAccelerometerEnabled(true);
        accelerometer->setAccelerometerInterval(0.5f);
        accelerometer->setAccelerometerEnabled(false);
        const std::string log = testing::internal::GetCapturedStdout();
        EXPECT_EQ(hasOne ? 0 : 1, std::ranges::count(log, '\n')) << log;
    }
}

}
