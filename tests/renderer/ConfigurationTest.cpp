#include "engine/renderer/gl/Configuration.h"

#include <gtest/gtest.h>

namespace cc {

TEST(Configuration, HasItsSettingsWithoutAGpu)
{
    Configuration::destroyInstance();   // another test may have opened a window
    const auto* configuration = Configuration::getInstance();
    EXPECT_EQ(configuration->getValue("cc.x.build_type").asString(), "RELEASE");
    EXPECT_EQ(configuration->getValue("cc.x.fps", 60).asInt(), 60);
    EXPECT_NE(configuration->getInfo().find("\tcc.x.version: cc 3.1.1\n"), std::string::npos);
    EXPECT_EQ(configuration->getMaxTextureSize(), 0);
    EXPECT_FALSE(configuration->supportsNPOT());
    EXPECT_FALSE(configuration->checkForGLExtension("GL"));
    Configuration::destroyInstance();
}

}
