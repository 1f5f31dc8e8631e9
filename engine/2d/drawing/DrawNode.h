#pragma once

#include "engine/renderer/QuadBuffer.h"
#include "engine/scene/node/Node.h"
#include "engine/scene/sprite/BlendProtocol.h"

#include <initializer_list>
#include <span>

namespace cc {

struct BatchCommand;

/// Draws dots, lines and filled shapes, which stay until `clear` is called. The node's own colour and opacity don't
/// affect them.
class DrawNode : public Node, public BlendProtocol {
public:
    static DrawNode* create() { return createWithInit<DrawNode>(); }
    bool init() override;

    void drawDot(const Vec2& position, float radius, const Color4F& color);
    void drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color);   // with round ends
    /// The polygon must be convex. Its border extends by `borderWidth` to both sides of the edge.
    void drawPolygon(
        std::span<const Vec2> points, const Color4F& fillColor, float borderWidth, const Color4F& borderColor);
    void drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color);
    /// Fills the area between the curve and the straight line from its start to its end.
    void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
        unsigned segments, const Color4F& color);
    /// Fills the area between the curve and the straight line from its start to its end.
    void drawQuadraticBezier(
        const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments, const Color4F& color);
    void clear() { _quads.clear(); }

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    void onDraw(const Mat4& transform, bool transformUpdated);   // draws immediately

private:
    /// A corner of a shape. `onDisc` is its position relative to a disc with a radius of 1: the shader hides pixels
    /// outside of the disc, which makes lines end round.
    struct Corner {
        Vec2 position, onDisc;
    };
    void updateColor() override;
    BatchCommand batchAt(const Mat4& transform) const;
    void addStrip(std::initializer_list<Corner> corners, const Color4F& color);
    template<class Curve> void addFan(const Vec2& origin, unsigned segments, const Color4F& color, Curve curve);

    QuadBuffer _quads;   // triangles are quads with the last corner twice
};

}
