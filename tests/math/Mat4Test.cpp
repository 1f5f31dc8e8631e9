#include "engine/math/Mat4.h"

#include <gtest/gtest.h>

namespace cc {

namespace {

void expectNear(const Mat4& a, const Mat4& b)
{
    for (int i = 0; i < 16; ++i) EXPECT_NEAR(a.m[i], b.m[i], 1e-5) << "element " << i;
}

Mat4 rotation(float aboutX, float aboutY)
{
    Mat4 x, y;
    Mat4::createRotationX(aboutX * degreesToRadians, &x);
    Mat4::createRotationY(aboutY * degreesToRadians, &y);
    return x * y;
}

const Mat4 sample(2, 3, 5, 7, 1, -4, 6, 8, 0, 2, -1, 3, 0.5f, 0, 2, 1);

}

TEST(Mat4, IsCreatedFromRowsAndStoredInColumns)
{
    EXPECT_EQ(sample.m[4], 3);
    EXPECT_EQ(sample.m[1], 1);
}

TEST(Mat4, CanBeMultipliedInPlace)
{
    const Mat4 other = rotation(20, 30), product = sample * other;
    Mat4 first = sample, second = other;
    Mat4::multiply(first, other, &first);
    Mat4::multiply(sample, second, &second);
    EXPECT_EQ(first, product);
    EXPECT_EQ(second, product);
}

TEST(Mat4, HasAnInverseUnlessItIsSingular)
{
    expectNear(sample.getInversed() * sample, Mat4::IDENTITY);

    Mat4 zero;
    Mat4::multiply(zero, 0, &zero);
    EXPECT_FALSE(zero.inverse());
    EXPECT_EQ(zero.getInversed(), zero);
}

TEST(Mat4, LookAtPutsTheTargetInFrontOfTheEye)
{
    Mat4 view;
    Mat4::createLookAt({1, 2, 3}, {1, 2, -7}, {0, 2, 0}, &view);
    Vec3 target(1, 2, -7), above(1, 3, 3);
    view.transformPoint(&target);
    view.transformPoint(&above);
    EXPECT_EQ(target, Vec3(0, 0, -10));
    EXPECT_EQ(above, Vec3(0, 1, 0));
}

TEST(Mat4, ProjectionsMapTheirBoundsToClipSpace)
{
    Mat4 flat, deep;
    Mat4::createOrthographicOffCenter(0, 960, 0, 640, -1024, 1024, &flat);
    Vec3 corner(960, 640, -1024);
    flat.transformPoint(&corner);
    EXPECT_EQ(corner, Vec3(1, 1, 1));

    Mat4::createPerspective(90, 1.5f, 10, 100, &deep);
    Vec4 nearCorner(15, 10, -10, 1), farCorner(150, 100, -100, 1);
    deep.transformVector(&nearCorner);
    deep.transformVector(&farCorner);
    EXPECT_NEAR(nearCorner.x / nearCorner.w, 1, 1e-5);
    EXPECT_NEAR(nearCorner.z / nearCorner.w, -1, 1e-5);
    EXPECT_NEAR(farCorner.y / farCorner.w, 1, 1e-5);
    EXPECT_NEAR(farCorner.z / farCorner.w, 1, 1e-5);

    for (float angle : {0.0f, 180.0f, 360.0f}) {
        Mat4 untouched = sample;
        Mat4::createPerspective(angle, 1.5f, 10, 100, &untouched);
        EXPECT_EQ(untouched, sample) << angle;
    }
}

TEST(Mat4, DecomposesIntoScaleRotationAndTranslation)
{
    for (auto [aboutX, aboutY] : {std::pair(20.f, 50.f), {180.f, 0.f}, {0.f, 180.f}, {180.f, 180.f}}) {
        Mat4 move;
        Mat4::createTranslation(7, 8, 9, &move);
        const Mat4 turn = rotation(aboutX, aboutY), size(2, 0, 0, 0, 0, 3, 0, 0, 0, 0, -4, 0, 0, 0, 0, 1);
        Vec3 scale, translation;
        Quaternion q;
        ASSERT_TRUE((move * turn * size).decompose(&scale, &q, &translation));
        EXPECT_EQ(translation, Vec3(7, 8, 9));
        EXPECT_NEAR(scale.x, 2, 1e-5);
        EXPECT_NEAR(scale.y, 3, 1e-5);
        EXPECT_NEAR(scale.z, -4, 1e-5);   // a mirrored matrix: the z axis takes the sign
        expectNear(turn, Mat4(1 - 2 * (q.y * q.y + q.z * q.z), 2 * (q.x * q.y - q.z * q.w), 2 * (q.x * q.z + q.y * q.w),
                             0, 2 * (q.x * q.y + q.z * q.w), 1 - 2 * (q.x * q.x + q.z * q.z),
                             2 * (q.y * q.z - q.x * q.w), 0, 2 * (q.x * q.z - q.y * q.w), 2 * (q.y * q.z + q.x * q.w),
                             1 - 2 * (q.x * q.x + q.y * q.y), 0, 0, 0, 0, 1));
    }

    Vec3 scale;
    Quaternion q;
    EXPECT_FALSE(Mat4(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1).decompose(&scale, &q, nullptr));
    EXPECT_EQ(scale, Vec3(1, 0, 1));
}

}
