#include "engine/math/Geometry.h"
#include "engine/math/Color.h"

#include <gtest/gtest.h>

namespace cc {

TEST(Geometry, ParsesPointsAndRectangles)
{
    const std::pair<const char*, Vec2> points[] = {
        {"{3.5, -4}", {3.5f, -4}},
        {"at {1,2} px", {1, 2}},
        {"{a,b}", {}},
        {"{1,2,3}", {}},
        {"{,2}", {}},
        {"{1,}", {}},
        {"{}", {}},
        {"}1,2{", {}},
        {"1,2", {}},
        {"", {}},
    };
    for (auto& [text, point] : points) EXPECT_EQ(PointFromString(text), point) << text;

    const std::pair<const char*, Rect> rects[] = {
        {"{{0,0},{32,64}}", {0, 0, 32, 64}},
        {" { { 1 , 2 } , { 3 , 4 } } ", {1, 2, 3, 4}},
        {"{{1,2},{3,4}", {}},
        {"{{1,2}{3,4}},", {}},
        {"{{1,2},{3}}", {}},
        {"{1,2}", {}},
        {"}}}{,", {}},
        {"", {}},
    };
    for (auto& [text, rect] : rects) EXPECT_EQ(RectFromString(text), rect) << text;
}

TEST(Geometry, RectanglesIncludeTheirEdges)
{
    const Rect rect(0, 0, 10, 10);
    EXPECT_TRUE(rect.containsPoint({10, 10}));
    EXPECT_FALSE(rect.containsPoint({10.1f, 10}));
    EXPECT_TRUE(rect.intersectsRect({10, 10, 5, 5}));
    EXPECT_FALSE(rect.intersectsRect({10.1f, 0, 5, 5}));
}

TEST(Geometry, AffineTransformsMatchTheirMatrices)
{
    const auto turned = AffineTransformRotate(AffineTransformTranslate(AffineTransform::IDENTITY, 5, 6), 1.5f);
    const auto t = AffineTransformConcat(turned, {2, 0, 0.5f, 3, 1, 1});
    Mat4 m;
    CGAffineToGL(t, m.m);
    const Vec2 point(7, -3), moved = PointApplyAffineTransform(point, t);
    EXPECT_NEAR(moved.x, PointApplyTransform(point, m).x, 1e-5);
    EXPECT_NEAR(moved.y, PointApplyTransform(point, m).y, 1e-5);

    const Vec2 back = PointApplyAffineTransform(moved, AffineTransformInvert(t));
    EXPECT_NEAR(back.x, point.x, 1e-5);
    EXPECT_NEAR(back.y, point.y, 1e-5);

    AffineTransform same;
    GLToCGAffine(m.m, &same);
    EXPECT_EQ(same, t);
}

TEST(Geometry, BoundingBoxesOfRotatedRectanglesHaveAPositiveSize)
{
    const auto turn = AffineTransformRotate(AffineTransform::IDENTITY, 90 * degreesToRadians);
    const Rect box = RectApplyAffineTransform({1, 2, 30, 40}, turn);
    EXPECT_NEAR(box.getMinX(), -42, 1e-4);
    EXPECT_NEAR(box.getMinY(), 1, 1e-4);
    EXPECT_NEAR(box.size.width, 40, 1e-4);
    EXPECT_NEAR(box.size.height, 30, 1e-4);
}

TEST(Geometry, RibbonsKeepTheirWidthAtCorners)
{
    const struct {
        Vec2 points[3];
        Vec2 edge;   // from the middle point to one of its vertices
    } ribbons[] = {
        {{{0, 0}, {10, 0}, {20, 0}}, {0, 2}},                               // straight on
        {{{0, 0}, {10, 0}, {10, 10}}, Vec2(-2, 2) * std::sqrt(0.5f)},       // round a corner
        {{{2, 3}, {0, 0}, {2, 3}}, Vec2(-3, 2) * (2 / std::sqrt(13.0f))},   // and straight back
    };
    for (auto& [points, edge] : ribbons) {
        Vec2 vertices[6];
        ccVertexLineToPolygon(points, 4, vertices, 0, 3);
        const Vec2 found = vertices[2] - points[1];
        EXPECT_NEAR(std::fabs(found.dot(edge)), 4, 1e-4) << found.x << ", " << found.y;
        EXPECT_NEAR((vertices[2] - vertices[3]).length(), 4, 1e-4);
    }
}

TEST(Geometry, RibbonsDoNotTwist)
{
    const Vec2 points[] = {{0, 0}, {10, 0}, {10, 10}, {20, 10}, {20, 0}};
    Vec2 vertices[10];
    ccVertexLineToPolygon(points, 2, vertices, 0, 5);
    for (int i = 0; i < 4; ++i) {
        const Vec2 along = points[i + 1] - points[i];
        auto isLeft = [&](const Vec2& v) { return along.x * (v.y - points[i].y) - along.y * (v.x - points[i].x) > 0; };
        EXPECT_EQ(isLeft(vertices[2 * i]), isLeft(vertices[2 * i + 2])) << "piece " << i;
    }
}

TEST(Geometry, RoundsUpToAPowerOfTwo)
{
    for (auto [x, power] : {std::pair(0, 0), {1, 1}, {3, 4}, {1024, 1024}, {1025, 2048}, {-5, 0}})
        EXPECT_EQ(ccNextPOT(x), power);
}

TEST(Color, ConvertsBetweenTypes)
{
    EXPECT_EQ(Color4B(Color4F(0.5f, 0.5f, 0.5f, 1)), Color4B(127, 127, 127, 255));
    EXPECT_FALSE(Color3B::WHITE != Color4B::WHITE);
    EXPECT_TRUE(Color3B::WHITE != Color4B(255, 255, 255, 254));
}

}
