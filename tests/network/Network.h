#pragma once

#include "engine/base/Scheduler.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace test {

/// Frames in which what happens on other threads arrives.
class Network : public testing::Test {
protected:
    /// Lets frames pass until the condition holds. False when it still doesn't after a minute.
    bool stepUntil(const std::function<bool()>& condition)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!condition() && std::chrono::steady_clock::now() < end) stage.step();
        return condition();
    }

    Stage stage{1, 1};
};

}
