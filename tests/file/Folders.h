#pragma once

#include "engine/file/FileUtils.h"
#include "platform/Platform.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

/// A folder for the game, and one for its own data. Both are deleted after the test.
class Folders : public testing::Test {
protected:
    ~Folders() override
    {
        cc::FileUtils::destroyInstance();
        platform = nullptr;
        if (auto* older = platform::Platform::getInstance()) older->surface().makeCurrent();   // for tests with a stage
    }

    TemporaryFolder game, data;
    std::unique_ptr<platform::Platform> platform = platform::Platform::create(
        {.game = game.path(), .data = data.path(), .offscreen = true, .width = 1, .height = 1});
    cc::FileUtils* files = cc::FileUtils::getInstance();
};
