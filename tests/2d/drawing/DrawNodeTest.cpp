#include "engine/2d/drawing/DrawNode.h"
#include "engine/renderer/Renderer.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class DrawNodeTest : public testing::Test {
protected:
    DrawNodeTest()
    {
        stage.director()->setProjection(Director::Projection::_2D);
        stage.scene()->addChild(node);
    }

    /// Draws a frame, and returns the colours at these positions.
    std::string look(std::initializer_list<Vec2> points)
    {
        stage.step();
        std::string letters;
        for (const Vec2& point : points) letters += test::letterOf(stage.pixel(int(point.x), int(point.y)));
        return letters;
    }

    test::Stage stage{64, 64};
    DrawNode* node = DrawNode::create();
};

TEST_F(DrawNodeTest, DrawsRoundDots)
{
    node->drawDot({32, 32}, 10, Color4F::RED);
    EXPECT_EQ("rrr.", look({{32, 32}, {41, 32}, {32, 23}, {40, 40}}));
}

TEST_F(DrawNodeTest, DrawsLinesWithRoundEnds)
{
    node->drawSegment({20, 32}, {44, 32}, 8, Color4F::GREEN);
    EXPECT_EQ("ggggg", look({{32, 32}, {32, 25}, {32, 38}, {13, 32}, {50, 32}}));
    EXPECT_EQ("....", look({{32, 22}, {32, 41}, {13, 38}, {51, 25}}));
}

TEST_F(DrawNodeTest, ShowsEachLineOfOnePixel)
{
    for (int i = 4; i < 32; i += 3) {
        node->drawSegment({2, float(i)}, {62, float(i)}, 0.5f, Color4F::RED);
        node->drawSegment({float(2 * i), 34}, {float(2 * i), 62}, 0.5f, Color4F::RED);
    }
    stage.step();
    for (int i = 4; i < 32; i += 3)
        for (int along = 4; along < 30; ++along) {
            EXPECT_EQ(255, stage.pixel(2 * along, i - 1).r + stage.pixel(2 * along, i).r) << i << " " << along;
            EXPECT_EQ(255, stage.pixel(2 * i - 1, 32 + along).r + stage.pixel(2 * i, 32 + along).r)
                << i << " " << along;
        }
}

TEST_F(DrawNodeTest, FillsPolygonsInsideTheirBorder)
{
    const Vec2 square[] = {{16, 16}, {16, 48}, {48, 48}, {48, 16}};
    node->drawPolygon(square, Color4F::RED, 4, Color4F::BLUE);
    EXPECT_EQ("rrbbbb..", look({{32, 32}, {21, 21}, {18, 32}, {13, 32}, {50, 50}, {13, 13}, {10, 32}, {53, 32}}));

    node->clear();
    node->drawPolygon(square, Color4F::RED, 0, Color4F::BLUE);
    EXPECT_EQ("rrr..", look({{32, 32}, {17, 17}, {46, 46}, {14, 32}, {49, 32}}));
}

TEST_F(DrawNodeTest, FillsHalfTransparentPolygonsEvenly)
{
    std::vector<Vec2> square{{16, 16}, {16, 48}, {48, 48}, {48, 16}};
    for (const char* order : {"clockwise", "counter-clockwise"}) {
        SCOPED_TRACE(order);
        node->clear();
        node->drawPolygon(square, {1, 1, 1, 0.5f}, 0, {});
        stage.step();
        for (int x = 0; x < 64; ++x) {
            const int level = x >= 16 && x < 48 ? 127 : 0;
            ASSERT_EQ(level, stage.pixel(x, 32).r) << x;
            ASSERT_EQ(level, stage.pixel(32, x).r) << x;
        }
        std::ranges::reverse(square);
    }
}

TEST_F(DrawNodeTest, DrawsNothingForShapesWithoutSize)
{
    node->drawPolygon({}, Color4F::RED, 1, Color4F::RED);
    node->drawPolygon(std::array{Vec2(32, 32)}, Color4F::RED, 1, Color4F::RED);
    node->drawCubicBezier({10, 10}, {20, 60}, {40, 60}, {50, 10}, 0, Color4F::RED);
    stage.step();
    EXPECT_EQ(0, stage.director()->getRenderer()->getDrawnVertices());
}

TEST_F(DrawNodeTest, LimitsTheBorderAtSharpCorners)
{
    node->drawPolygon(std::array{Vec2(10, 32), Vec2(40, 32), Vec2(10, 32)}, Color4F::RED, 2, Color4F::RED);
    EXPECT_EQ("rr..", look({{20, 31}, {20, 32}, {60, 32}, {20, 40}}));
}

TEST_F(DrawNodeTest, FillsTheAreaBelowCurves)
{
    node->drawQuadraticBezier({0, 0}, {32, 64}, {64, 0}, 20, Color4F::BLUE);   // its highest point is at y = 32
    EXPECT_EQ("bb..", look({{32, 2}, {32, 30}, {32, 34}, {4, 30}}));
    node->clear();
    node->drawCubicBezier({0, 0}, {0, 64}, {64, 64}, {64, 0}, 20, Color4F::BLUE);   // its highest point is at y = 48
    EXPECT_EQ("bb..", look({{32, 2}, {32, 46}, {32, 50}, {1, 40}}));
}

TEST_F(DrawNodeTest, DrawsAllShapesInOneCallUntilTheyAreCleared)
{
    node->drawTriangle({0, 0}, {0, 20}, {20, 0}, Color4F::RED);
    node->drawDot({50, 50}, 5, Color4F::BLUE);
    node->setPosition(4, 0);
    EXPECT_EQ("rb.", look({{6, 2}, {54, 50}, {2, 2}}));
    EXPECT_EQ(1, stage.director()->getRenderer()->getDrawnBatches());
    node->clear();
    EXPECT_EQ("..", look({{6, 2}, {54, 50}}));
}

}
