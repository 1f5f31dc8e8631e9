#include "engine/2d/drawing/DrawingPrimitives.h"

#include "engine/math/Curve.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace cc::DrawPrimitives {

namespace {

Color4F drawColor = Color4F::WHITE;
float pointSize = 1;   // in pixels

void draw(GLenum mode, std::span<const Vec2> points, const Color4F& color)
{
    auto* program = GLProgramCache::getInstance()->getGLProgram(GLProgram::SHADER_NAME_POSITION_U_COLOR);
    if (!program) return;
    program->use();
    program->setUniformsForBuiltins();
    program->setUniformLocationWith4f(program->getUniformLocation("u_color"), color.r, color.g, color.b, color.a);
    program->setUniformLocationWith1f(program->getUniformLocation("u_pointSize"), pointSize);

    std::vector<V3F_C4B_T2F> vertices(points.size());
    std::ranges::transform(points, vertices.begin(), [](const Vec2& p) { return V3F_C4B_T2F{{p.x, p.y, 0}, {}, {}}; });
    Renderer::getInstance()->drawVertices(mode, vertices);
}

/// Divides a curve into straight segments. Empty for 0 segments.
template<class Curve> std::vector<Vec2> pointsOf(unsigned segments, Curve curve)
{
    segments = std::min(segments, maxCurveSegments);
    std::vector<Vec2> points;
    for (unsigned i = 0; i <= segments && segments > 0; ++i) points.push_back(curve(float(i) / segments));
    return points;
}

std::vector<Vec2> circle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX, float scaleY)
{
    return pointsOf(segments, [&](float t) {
        const float theta = 2 * std::numbers::pi_v<float> * t + angle;
        return center + Vec2(std::cos(theta) * scaleX, std::sin(theta) * scaleY) * radius;
    });
}

}

void setDrawColor4F(float r, float g, float b, float a) { drawColor = {r, g, b, a}; }
void setDrawColor4B(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a)
{
    drawColor = Color4F(Color4B(r, g, b, a));
}
void setPointSize(float size) { pointSize = size * View::scale; }

void drawPoint(const Vec2& point) { drawPoints({&point, 1}); }
void drawPoints(std::span<const Vec2> points) { draw(GL_POINTS, points, drawColor); }
void drawLine(const Vec2& from, const Vec2& to) { drawPoly(std::array{from, to}, false); }

void drawRect(const Vec2& origin, const Vec2& destination)
{
    drawPoly(std::array{origin, Vec2(destination.x, origin.y), destination, Vec2(origin.x, destination.y)}, true);
}

void drawPoly(std::span<const Vec2> points, bool closePolygon)
{
    draw(closePolygon ? GL_LINE_LOOP : GL_LINE_STRIP, points, drawColor);
}

void drawSolidPoly(std::span<const Vec2> points, const Color4F& color) { draw(GL_TRIANGLE_FAN, points, color); }

void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color)
{
    drawSolidPoly(std::array{origin, Vec2(destination.x, origin.y), destination, Vec2(origin.x, destination.y)}, color);
}

void drawCircle(
    const Vec2& center, float radius, float angle, unsigned segments, bool drawLineToCenter, float scaleX, float scaleY)
{
    auto points = circle(center, radius, angle, segments, scaleX, scaleY);
    if (drawLineToCenter) points.push_back(center);
    drawPoly(points, false);
}

void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX, float scaleY)
{
    drawSolidPoly(circle(center, radius, angle, segments, scaleX, scaleY), drawColor);
}

void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments)
{
    drawPoly(pointsOf(segments, [&](float t) { return quadraticBezierAt(origin, control, destination, t); }), false);
}

void drawCubicBezier(
    const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination, unsigned segments)
{
    drawPoly(
        pointsOf(segments, [&](float t) { return cubicBezierAt(origin, control1, control2, destination, t); }), false);
}

void drawCardinalSpline(std::span<const Vec2> points, float tension, unsigned segments)
{
    const auto last = std::ptrdiff_t(points.size()) - 1;
    if (last < 0) return;
    const auto point = [&](std::ptrdiff_t i) { return points[std::clamp<std::ptrdiff_t>(i, 0, last)]; };
    const auto curve = [&](float t) {
        const float position = t * points.size();
        const auto i = std::min(std::ptrdiff_t(position), last);
        return ccCardinalSplineAt(point(i - 1), point(i), point(i + 1), point(i + 2), tension, position - i);
    };
    drawPoly(pointsOf(segments, curve), false);
}

}
