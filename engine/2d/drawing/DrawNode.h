#pragma once

#include "engine/2d/node/Node.h"
#include "engine/2d/sprite/BlendProtocol.h"
#include "engine/renderer/QuadBuffer.h"

#include <initializer_list>
#include <span>

namespace cc {

struct BatchCommand;

/// Draws dots, lines and filled shapes, which stay until they are cleared. They have the colours that they were drawn with,
/// whatever the node's own colour and opacity are.
class DrawNode : public Node, public BlendProtocol {
public:
    static DrawNode* create() { return createWithInit<DrawNode>(); }
    bool init() override;

    void drawDot(const Vec2& position, float radius, const Color4F& color);
    void drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color);   // with round ends
    /// A convex shape. Its border reaches by its width to both sides of the edge.
    void drawPolygon(
        std::span<const Vec2> points, const Color4F& fillColor, float borderWidth, const Color4F& borderColor);
    void drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color);
    /// Fills the area between the curve and the straight line from its begin to its end.
    void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
        unsigned segments, const Color4F& color);
    /// Fills the area between the curve and the straight line from its begin to its end.
    void drawQuadraticBezier(
        const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments, const Color4F& color);
    void clear() { _quads.clear(); }

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    void onDraw(const Mat4& transform, bool transformUpdated);   // draws at once

private:
    /// A point of a shape, and where it lies as seen from the middle of a disc: nothing shows beyond a radius of 1.
    struct Corner {
        Vec2 position, onDisc;
    };
    BatchCommand batchAt(const Mat4& transform) const;
    void addStrip(std::initializer_list<Corner> corners, const Color4F& color);
    template<class Curve> void addFan(const Vec2& origin, unsigned segments, const Color4F& color, Curve curve);

    QuadBuffer _quads;   // a triangle has its last corner twice
};

}
