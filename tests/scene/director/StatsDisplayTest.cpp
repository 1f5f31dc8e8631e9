#include "engine/scene/director/StatsDisplay.h"

#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

/// The lowest and the highest row of the window that contain text.
std::pair<int, int> writtenRows(const test::Stage& stage)
{
    std::pair rows(-1, -1);
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 40; ++x) {
            if (stage.pixel(x, y) == Color4B::BLACK) continue;
            if (rows.first < 0) rows.first = y;
            rows.second = y;
        }
    return rows;
}

TEST(StatsDisplayTest, ShowsThreeLinesInTheCorner)
{
    test::Stage stage(200, 100);
    auto* director = stage.director();
    EXPECT_EQ(writtenRows(stage), std::pair(-1, -1));
    director->setDisplayStats(true);
    stage.steps(10, 0.05f);
    EXPECT_NEAR(director->getFrameRate(), 20, 0.01);
    EXPECT_GT(director->getSecondsPerFrame(), 0);
    const auto [lowest, highest] = writtenRows(stage);
    EXPECT_GE(lowest, 0);
    EXPECT_LT(lowest, 22);
    EXPECT_GE(highest, 44);
    EXPECT_LT(highest, 66);

    director->setContentScaleFactor(2);   // half as large, because there are twice as many pixels per point
    stage.step();
    EXPECT_LT(writtenRows(stage).second, 33);
}

}
