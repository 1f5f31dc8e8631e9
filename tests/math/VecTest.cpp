#include "engine/math/Vec.h"

#include <gtest/gtest.h>

namespace cc {

TEST(Vec2, NormalizeKeepsZeroAndUnitVectors)
{
    EXPECT_EQ(Vec2(0, 0).getNormalized(), Vec2(0, 0));
    EXPECT_EQ(Vec2(0.6f, 0.8f).getNormalized(), Vec2(0.6f, 0.8f));
    EXPECT_TRUE(Vec2(30, -40).getNormalized().equals({0.6f, -0.8f}));
}

TEST(Vec2, RotatesCounterClockwiseAroundThePivot)
{
    const Vec2 turned = Vec2(3, 1).rotateByAngle({1, 1}, 90 * degreesToRadians);
    EXPECT_NEAR(turned.x, 1, 1e-6);
    EXPECT_NEAR(turned.y, 3, 1e-6);
}

TEST(Vec2, FindsTheIntersectionOfLines)
{
    float s = -1, t = -1;
    EXPECT_TRUE(Vec2::isLineIntersect({0, 0}, {4, 0}, {1, 2}, {1, 1}, &s, &t));
    EXPECT_FLOAT_EQ(s, 0.25f);
    EXPECT_FLOAT_EQ(t, 2);   // beyond the end of CD, because lines have no end

    EXPECT_FALSE(Vec2::isLineIntersect({0, 0}, {4, 0}, {0, 1}, {4, 1}, &s, &t));
    EXPECT_FALSE(Vec2::isLineIntersect({1, 1}, {1, 1}, {0, 0}, {4, 1}, &s, &t));
    EXPECT_FLOAT_EQ(s, 0.25f);
}

}
