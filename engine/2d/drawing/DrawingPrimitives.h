#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vec.h"

#include <span>

/// Functions that draw immediately, in one colour, with the current model-view matrix. Call them only while a frame is
/// drawn, for example in a CustomCommand.
namespace cc::DrawPrimitives {

// These apply to all later calls that have no colour parameter.
void setDrawColor4F(float r, float g, float b, float a);
void setDrawColor4B(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a);
void setPointSize(float size);

void drawPoint(const Vec2& point);
void drawPoints(std::span<const Vec2> points);
void drawLine(const Vec2& from, const Vec2& to);
void drawRect(const Vec2& origin, const Vec2& destination);
void drawPoly(std::span<const Vec2> points, bool closePolygon);
void drawSolidPoly(std::span<const Vec2> points, const Color4F& color);
void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color);

// `angle` is the direction of the first point, in radians.
void drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool drawLineToCenter,
    float scaleX = 1, float scaleY = 1);
void drawSolidCircle(
    const Vec2& center, float radius, float angle, unsigned segments, float scaleX = 1, float scaleY = 1);
void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments);
void drawCubicBezier(
    const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination, unsigned segments);
void drawCardinalSpline(std::span<const Vec2> points, float tension, unsigned segments);   // through all the points
inline void drawCatmullRom(std::span<const Vec2> points, unsigned segments)
{
    drawCardinalSpline(points, 0.5f, segments);
}

}
