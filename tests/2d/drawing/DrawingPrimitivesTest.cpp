#include "engine/2d/drawing/DrawingPrimitives.h"
#include "engine/renderer/Renderer.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

/// Calls a function when the node is drawn.
class Painter : public Node {
public:
    using Node::draw;
    void draw(Renderer* renderer, const Mat4&, bool) override
    {
        renderer->addCommand(CustomCommand{.owner = this, .func = [this] { paint(); }});
    }

    std::function<void()> paint;
};

TEST(DrawPrimitives, DrawTheirShapes)
{
    struct {
        const char* name;
        void (*paint)();
        std::vector<Vec2> drawn, empty;
    } const cases[] = {
        {"point",
            [] {
                DrawPrimitives::drawPoint({32.5f, 32.5f});
            },
            {{32, 32}}, {{31, 32}, {33, 32}, {32, 30}}},
        {"large point",
            [] {
                DrawPrimitives::setPointSize(4);
                DrawPrimitives::drawPoint({32, 32});
                DrawPrimitives::setPointSize(1);
            },
            {{30, 30}, {33, 33}}, {{28, 32}, {35, 32}}},
        {"points",
            [] {
                DrawPrimitives::drawPoints(std::array{Vec2(5.5f, 5.5f), Vec2(9.5f, 5.5f)});
            },
            {{5, 5}, {9, 5}}, {{7, 5}}},
        {"line",
            [] {
                DrawPrimitives::drawLine({10, 20.5f}, {30, 20.5f});
            },
            {{11, 20}, {29, 20}}, {{8, 20}, {32, 20}}},
        {"rectangle",
            [] {
                DrawPrimitives::drawRect({10.5f, 10.5f}, {40.5f, 30.5f});
            },
            {{25, 10}, {25, 30}, {10, 20}, {40, 20}}, {{25, 20}, {8, 8}}},
        {"open triangle",
            [] {
                DrawPrimitives::drawPoly(std::array{Vec2(10.5f, 40.5f), Vec2(10.5f, 10.5f), Vec2(40.5f, 10.5f)}, false);
            },
            {{10, 25}, {25, 10}}, {{25, 25}}},
        {"closed triangle",
            [] {
                DrawPrimitives::drawPoly(std::array{Vec2(10.5f, 40.5f), Vec2(10.5f, 10.5f), Vec2(40.5f, 10.5f)}, true);
            },
            {{10, 25}, {25, 10}, {25, 25}}, {{20, 20}}},
        {"circle with a hand",
            [] {
                DrawPrimitives::drawCircle({32.5f, 32.5f}, 20, 0, 40, true);
            },
            {{52, 32}, {32, 52}, {42, 32}}, {{22, 32}, {32, 42}}},
        {"wide circle",
            [] {
                DrawPrimitives::drawCircle({32.5f, 32.5f}, 10, 0, 40, false, 2, 1);
            },
            {{52, 32}, {32, 42}}, {{42, 32}, {32, 52}}},
        {"disc",
            [] {
                DrawPrimitives::drawSolidCircle({32, 32}, 20, 0, 40);
            },
            {{32, 32}, {50, 32}, {32, 14}}, {{48, 48}, {53, 32}}},
        {"quadratic curve",
            [] {
                DrawPrimitives::drawQuadBezier({0, 0.5f}, {32, 64.5f}, {64, 0.5f}, 32);
            },
            {{32, 32}}, {{32, 10}, {32, 40}}},
        {"cubic curve",
            [] {
                DrawPrimitives::drawCubicBezier({0, 0.5f}, {0, 64.5f}, {64, 64.5f}, {64, 0.5f}, 32);
            },
            {{32, 48}}, {{32, 40}, {32, 56}}},
        {"one straight piece",
            [] {
                DrawPrimitives::drawQuadBezier({0, 20.5f}, {32, 64}, {64, 20.5f}, 1);
            },
            {{5, 20}, {32, 20}, {60, 20}}, {{32, 40}}},
        {"spline",
            [] {
                DrawPrimitives::drawCatmullRom(std::array{Vec2(5, 10.5f), Vec2(32, 40.5f), Vec2(60, 10.5f)}, 60);
            },
            {{32, 40}}, {{32, 10}, {32, 25}}},
        {"nothing",
            [] {
                DrawPrimitives::drawCircle({32, 32}, 20, 0, 0, true);
                DrawPrimitives::drawSolidCircle({32, 32}, 20, 0, 0);
                DrawPrimitives::drawQuadBezier({0, 0}, {32, 64}, {64, 0}, 0);
                DrawPrimitives::drawCardinalSpline({}, 1, 10);
                DrawPrimitives::drawPoints({});
            },
            {}, {{32, 32}, {52, 32}}},
    };

    test::Stage stage(64, 64);
    stage.director()->setProjection(Director::Projection::_2D);
    auto painter = makeRef<Painter>();
    stage.scene()->addChild(painter);
    DrawPrimitives::setDrawColor4B(0, 255, 0, 255);
    for (const auto& c : cases) {
        painter->paint = c.paint;
        stage.step();
        for (const Vec2& p : c.drawn)
            EXPECT_EQ(Color4B::GREEN, stage.pixel(p.x, p.y)) << c.name << ' ' << p.x << ' ' << p.y;
        for (const Vec2& p : c.empty)
            EXPECT_EQ(Color4B::BLACK, stage.pixel(p.x, p.y)) << c.name << ' ' << p.x << ' ' << p.y;
    }
}

TEST(DrawPrimitives, FillARectangleInItsOwnColour)
{
    test::Stage stage(64, 64);
    auto painter = makeRef<Painter>();
    stage.scene()->addChild(painter);
    painter->paint = [] {
        DrawPrimitives::setDrawColor4F(0, 1, 0, 1);
        DrawPrimitives::drawSolidRect({10, 10}, {30, 30}, Color4F::RED);
        DrawPrimitives::drawSolidCircle({50, 50}, 10, 0, 20);
    };
    stage.step();
    EXPECT_EQ(Color4B::RED, stage.pixel(20, 20));
    EXPECT_EQ(Color4B::GREEN, stage.pixel(50, 50));
}

}
