#include "platform/desktop/OffscreenSurface.h"
#include "platform/linux/LinuxDevice.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

using namespace platform;

namespace {

class DeviceTest : public testing::Test {
protected:
    std::unique_ptr<OffscreenSurface> surface = OffscreenSurface::create(64, 32);
    TemporaryFolder sensors;
    LinuxDevice device{*surface, false, sensors.path()};
};

TEST_F(DeviceTest, ReturnsTheLanguageOfTheUser)
{
    struct {
        const char *all, *messages, *lang, *expected;
    } cases[]{
        {"", "", "", "en"},
        {"", "", "C.UTF-8", "en"},
        {"POSIX", "de_DE", "de_DE", "en"},
        {"", "", "zh_CN.UTF-8", "zh"},
        {"", "fr@euro", "de", "fr"},
        {"sv-SE", "fr", "de", "sv"},
    };
    for (const auto& [all, messages, lang, expected] : cases) {
        setenv("LC_ALL", all, 1);
        setenv("LC_MESSAGES", messages, 1);
        setenv("LANG", lang, 1);
        EXPECT_EQ(expected, device.language());
    }
}

TEST_F(DeviceTest, ReportsTheAccelerationInUnitsOfGravity)
{
    sensors.write("iio:device0/name", "a light sensor");
    for (const auto& [file, text] :
        // The device lies on a slope.
        {std::pair{"scale", "0.0980665"}, {"x_raw", "0"}, {"y_raw", "-50"}, {"z_raw", "100"}})
        sensors.write(std::string("iio:device1/in_accel_") + file, text);

    std::vector<Acceleration> samples;
    device.startAccelerometer(0, [&](const Acceleration& sample) {
        samples.push_back(sample);
        device.stopAccelerometer();
    });
    device.pollAccelerometer();
    device.pollAccelerometer();
    ASSERT_EQ(1u, samples.size());
    EXPECT_NEAR(0, samples[0].x, 1e-9);
    EXPECT_NEAR(0.5, samples[0].y, 1e-9);
    EXPECT_NEAR(-1, samples[0].z, 1e-9);
}

TEST_F(DeviceTest, HasNoSamplesWithoutASensor)
{
    EXPECT_FALSE(device.startAccelerometer(0, [](const Acceleration&) { FAIL(); }));
    device.pollAccelerometer();
}

}
