#pragma once

#include "engine/base/Scheduler.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace test {

/// A stage whose frames deliver the results of other threads.
class Network : public testing::Test {
protected:
    /// Steps frames until the condition is true. Returns false if that takes longer than a minute.
    bool stepUntil(const std::function<bool()>& condition)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!condition() && std::chrono::steady_clock::now() < end) stage.step();
        return condition();
    }

    Stage stage{1, 1};
};

}
