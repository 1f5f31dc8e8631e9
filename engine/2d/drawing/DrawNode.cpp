#include "engine/2d/drawing/DrawNode.h"

#include "engine/base/Complaint.h"
#include "engine/math/Curve.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/renderer/shader/GLProgramState.h"

#include <algorithm>

namespace cc {

/// The unit vector that points to the left of the line from one point to another.
static Vec2 normalOf(const Vec2& from, const Vec2& to) { return Vec2(from.y - to.y, to.x - from.x).getNormalized(); }

bool DrawNode::init()
{
    setGLProgramState(
        GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_POSITION_LENGTH_TEXTURE_COLOR));
    return true;
}

void DrawNode::drawDot(const Vec2& position, float radius, const Color4F& color)
{
    const auto corner = [&](float x, float y) { return Corner{position + Vec2(x, y) * radius, {x, y}}; };
    addStrip({corner(-1, -1), corner(-1, 1), corner(1, -1), corner(1, 1)}, color);
}

void DrawNode::drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color)
{
    const Vec2 side = normalOf(from, to), back(-side.y, side.x);
    const auto corner = [&](const Vec2& end, const Vec2& offset) { return Corner{end + offset * radius, offset}; };
    addStrip({corner(to, -side - back), corner(to, side - back), corner(to, -side), corner(to, side),
                 corner(from, -side), corner(from, side), corner(from, back - side), corner(from, back + side)},
        color);
}

void DrawNode::drawPolygon(
    std::span<const Vec2> points, const Color4F& fillColor, float borderWidth, const Color4F& borderColor)
{
    const std::size_t count = points.size();
    if (count < 2) return;
    const bool hasBorder = borderWidth > 0 && borderColor.a > 0;
    // Enlarges shapes without a border. With 0.5, shapes at integer positions would become a pixel larger.
    constexpr float rim = 0.49f;
    const float halfWidth = hasBorder ? borderWidth : rim;

    struct Joint {
        Vec2 side;           // the normal of the edge to the next point
        Vec2 inner, outer;   // where the outlines beside both edges meet
    };
    std::vector<Joint> joints(count);
    float area = 0;   // negative if the points are in clockwise order; then the left side is outside
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 &from = points[i], &to = points[(i + 1) % count];
        joints[i].side = normalOf(from, to);
        area += from.x * to.y - from.y * to.x;
    }
    for (std::size_t i = 0; i < count; ++i) {
        // The miter: the offset to the point where the outlines meet. At sharp corners this point is far away, so its
        // distance is limited.
        constexpr float sharpest = 0.02f;
        const Vec2 &before = joints[(i + count - 1) % count].side, &after = joints[i].side;
        const Vec2 miter = (before + after) * (1 / std::max(before.dot(after) + 1, sharpest));
        const Vec2 offset = miter * (area > 0 ? -halfWidth : halfWidth);
        joints[i].inner = points[i] - offset;
        joints[i].outer = points[i] + offset;
    }

    const auto filled = [&](std::size_t i) { return hasBorder ? points[i] : joints[i].outer; };
    for (std::size_t i = 2; i < count; ++i) drawTriangle(filled(0), filled(i - 1), filled(i), fillColor);
    for (std::size_t i = 0; hasBorder && i < count; ++i) {
        const auto& [side, inner, outer] = joints[i];
        const Joint& next = joints[(i + 1) % count];
        addStrip({{next.inner, -side}, {inner, -side}, {next.outer, side}, {outer, side}}, borderColor);
    }
}

void DrawNode::drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color)
{
    addStrip({{p1, {}}, {p2, {}}, {p3, {}}}, color);
}

void DrawNode::drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
    unsigned segments, const Color4F& color)
{
    addFan(origin, segments, color, [&](float t) { return cubicBezierAt(origin, control1, control2, destination, t); });
}

void DrawNode::drawQuadraticBezier(
    const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments, const Color4F& color)
{
    addFan(origin, segments, color, [&](float t) { return quadraticBezierAt(origin, control, destination, t); });
}

void DrawNode::draw(Renderer* renderer, const Mat4& transform, bool)
{
    // Copying more quads into a shared draw call takes longer than a draw call of their own.
    constexpr std::size_t few = 100;
    const bool isOwnProgram =
        _glProgramState && !GLProgramCache::getInstance()->isBuiltin(_glProgramState->getGLProgram());
    if (_quads.size() <= few && !isOwnProgram)   // the game's shader may need positions relative to the node
        return renderer->addCommand(QuadCommand{
            .globalOrder = _globalZOrder,
            .glProgramState = _glProgramState,
            .blendFunc = _blendFunc,
            .quads = _quads,
            .modelView = transform,
        });
    renderer->addCommand(batchAt(transform));
}

void DrawNode::onDraw(const Mat4& transform, bool) { Renderer::getInstance()->drawBatch(batchAt(transform)); }

void DrawNode::updateColor()
{
    if (_realOpacity < 255 || _realColor != Color3B::WHITE)
        complain("The shapes of a DrawNode keep their colour and opacity: call clear, and draw them again");
}

BatchCommand DrawNode::batchAt(const Mat4& transform) const
{
    return {
        .globalOrder = _globalZOrder,
        .glProgramState = _glProgramState,
        .blendFunc = _blendFunc,
        .quads = _quads,
        .quadCount = std::ptrdiff_t(_quads.size()),
        .modelView = transform,
    };
}

void DrawNode::addStrip(std::initializer_list<Corner> corners, const Color4F& color)
{
    // A game may lighten its colours to a little more than 1.
    if (std::max({color.r, color.g, color.b, color.a}) > 10)
        complain("A DrawNode takes colours from 0 to 1: divide the numbers by 255");
    const Color4B bytes(color);
    const auto vertex = [&](const Corner& corner) {
        const auto& [position, onDisc] = corner;
        return V3F_C4B_T2F{{position.x, position.y, 0}, bytes, {onDisc.x, onDisc.y}};
    };
    const auto last = corners.end() - 1;   // a triangle uses its last corner twice
    for (auto corner = corners.begin(); corner + 2 <= last; corner += 2)
        _quads.push_back(
            {vertex(corner[0]), vertex(corner[1]), vertex(corner[2]), vertex(*std::min(corner + 3, last))});
}

template<class Curve> void DrawNode::addFan(const Vec2& origin, unsigned segments, const Color4F& color, Curve curve)
{
    segments = std::min(segments, maxCurveSegments);
    for (unsigned i = 1; i < segments; ++i)
        drawTriangle(origin, curve(float(i) / segments), curve(float(i + 1) / segments), color);
}

}
