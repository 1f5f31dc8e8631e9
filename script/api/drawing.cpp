// Nodes that draw in special ways, and functions for scripts that draw by themselves.
#include "engine/2d/drawing/ClippingNode.h"
#include "engine/2d/drawing/DrawNode.h"
#include "engine/2d/drawing/DrawingPrimitives.h"
#include "engine/2d/drawing/MotionStreak.h"
#include "engine/2d/drawing/RenderTexture.h"
#include "engine/image/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgram.h"
#include "engine/scene/sprite/ProgressTimer.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

/// Creates an image of the content. The script must release it.
Image* newImage(RenderTexture& self, bool flipImage = true)
{
    const auto image = self.newImage(flipImage);
    if (!image) return nullptr;
    image->retain();
    ++ownedReferences(*image);
    return image;
}

using Points = std::vector<Vec2>;

/// Draws a convex polygon. The border extends by `borderWidth` to both sides of each edge.
void drawPolygon(DrawNode& self, const Points& points, unsigned count, const Color4F& fill, OrEmpty<float> borderWidth,
    const Color4F& borderColor)
{
    if (count <= points.size()) self.drawPolygon(std::span(points).first(count), fill, borderWidth, borderColor);
}

/// A table of points. The next argument is the number of points to read, and all of these must exist.
struct CountedPoints : Points {};
bool take(Lua& lua, int at, CountedPoints& out)
{
    if (!lua_istable(lua.state, at)) return false;
    for (int i = 1, count = whole<int>(lua_tonumber(lua.state, at + 1)); i <= count; ++i) {
        lua_rawgeti(lua.state, at, i);
        const bool isPoint = script::take(lua, lua_gettop(lua.state), out.emplace_back());
        lua_pop(lua.state, 1);
        if (!isPoint) return false;
    }
    return true;
}

/// A table of points. A table with other elements counts as an empty one.
struct PointsOrNone : Points {};
bool take(Lua& lua, int at, PointsOrNone& out)
{
    if (!script::take(lua, at, static_cast<Points&>(out))) out.clear();
    return lua_istable(lua.state, at);
}

/// A node that is drawn by a Lua function.
class GLNode : public Node {
public:
    static GLNode* create() { return createWithInit<GLNode>(); }

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override
    {
        const auto callScript = [=, this] {
            const Callback handler = ScriptHandlerMgr::getInstance()->getObjectHandler(this, HandlerType::GL_NODE_DRAW);
            handler(transform, transformUpdated);
            GL::allResetToCache();   // the script may have changed the state of OpenGL
        };
        renderer->addCommand({.globalOrder = _globalZOrder, .owner = this, .func = callScript});
    }
};

}

const Classes drawing = {
    CLASS(ClippingNode, Node,
        PLAIN(getStencil, setStencil, getAlphaThreshold, setAlphaThreshold, isInverted, setInverted),
        STATIC(create, with<>, with<Node*>).orNil()),

    CLASS(RenderTexture, Node,
        PLAIN(begin, end, clear, clearDepth, clearStencil, setKeepMatrix, setVirtualViewport, isAutoDraw, setAutoDraw,
            getClearFlags, setClearFlags, getClearColor, setClearColor, getClearDepth, setClearDepth, getClearStencil,
            setClearStencil, getSprite, setSprite),
        {"endToLua", calls<&T::end>},   // `end` is a keyword in Lua
        FN(beginWithClear, with<float, float, float, float>, with<float, float, float, float, float>,
            with<float, float, float, float, float, int>),
        {"newImage", method<T>([](auto&... a) { return newImage(a...); }, with<>, with<bool>)},
        {"saveToFile", method<T>([](RenderTexture& self, const string& name,
                                     auto&... /*format*/) { return self.saveToFile(name); },
                           with<string>, with<string, int>)},   // the name decides the format
        FN(initWithWidthAndHeight, with<int, int, PixelFormat>, with<int, int, PixelFormat, unsigned>),
        STATIC(create, with<int, int>, with<int, int, PixelFormat>, with<int, int, PixelFormat, unsigned>),
        {"new", calls<made<T>>}),

    CLASS(MotionStreak, Node,
        PLAIN(reset, getTexture, setTexture, tintWithColor, isStartingPositionInitialized,
            setStartingPositionInitialized, isFastMode, setFastMode),
        STATIC(create, with<float, float, float, Color3B, Texture2D*>, with<float, float, float, Color3B, string>),
        {"setBlendFunc", calls<setBlendFunc<T>>}),

    CLASS(ProgressTimer, Node,
        PLAIN(create, getSprite, setSprite, getType, setType, getPercentage, setPercentage, getMidpoint, setMidpoint,
            getBarChangeRate, setBarChangeRate, isReverseDirection, setReverseDirection)),

    CLASS(DrawNode, Node,
        PLAIN(create, drawDot, drawSegment, drawTriangle, drawQuadraticBezier, drawCubicBezier, clear, onDraw),
        {"drawPolygon", calls<drawPolygon>}, {"setBlendFunc", calls<setBlendFunc<T>>}),

    CLASS(GLNode, Node, PLAIN(create), {"setShaderProgram", calls<&T::setGLProgram>},
        {"registerScriptDrawHandler", onSelfOrNil<T>(calls<addHandler<HandlerType::GL_NODE_DRAW>>, with<OnlyFunction>)},
        {"unregisterScriptDrawHandler", onSelfOrNil<T>(calls<removeHandler<HandlerType::GL_NODE_DRAW>>, with<>)})
        .raising(),

    TABLE(DrawPrimitives, {"drawPoint", calls<DrawPrimitives::drawPoint>},
        {"drawPoints", [](const CountedPoints& points, unsigned /*count*/) { DrawPrimitives::drawPoints(points); }},
        {"drawLine", calls<DrawPrimitives::drawLine>}, {"drawRect", calls<DrawPrimitives::drawRect>},
        {"drawSolidRect", calls<DrawPrimitives::drawSolidRect>},
        Function("drawPoly", [](const CountedPoints& points, unsigned /*count*/,
                                 bool closed) { DrawPrimitives::drawPoly(points, closed); })
            .orError("ccDrawPoly"),
        {"drawSolidPoly", [](const CountedPoints& points, unsigned /*count*/,
                              const Color4F& color) { DrawPrimitives::drawSolidPoly(points, color); }},
        {"drawCircle", function([](auto&... a) { DrawPrimitives::drawCircle(a...); },
                           with<Vec2, float, float, unsigned, bool>, with<Vec2, float, float, unsigned, bool, float>,
                           with<Vec2, float, float, unsigned, bool, float, float>)},
        {"drawSolidCircle",
            function([](auto&... a) { DrawPrimitives::drawSolidCircle(a...); }, with<Vec2, float, float, unsigned>,
                with<Vec2, float, float, unsigned, float>, with<Vec2, float, float, unsigned, float, float>)},
        {"drawQuadBezier", calls<DrawPrimitives::drawQuadBezier>},
        {"drawCubicBezier", calls<DrawPrimitives::drawCubicBezier>},
        {"drawCatmullRom",
            [](const PointsOrNone& points, unsigned segments) { DrawPrimitives::drawCatmullRom(points, segments); }},
        {"drawCardinalSpline",
            [](const PointsOrNone& points, float tension, unsigned segments) {
                DrawPrimitives::drawCardinalSpline(points, tension, segments);
            }},
        {"drawColor4B", calls<DrawPrimitives::setDrawColor4B>}, {"drawColor4F", calls<DrawPrimitives::setDrawColor4F>},
        {"setPointSize", calls<DrawPrimitives::setPointSize>})
        .raising(),
};

}
