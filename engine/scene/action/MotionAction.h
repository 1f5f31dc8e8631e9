#pragma once

#include "engine/scene/action/Action.h"
#include "engine/scene/action/PointArray.h"

namespace cc {

/// Base class of actions that move their target along a path. "By" means relative to the initial position of the node,
/// "To" means to a given position. Simultaneous movements add up, including movements by scripts. But if several
/// actions lead a node to different points, only the newest one moves it. When that one ends first, the older one goes
/// on to its own point. This applies to x and y separately.
class MotionAction : public ActionInterval {
public:
    enum Kind { by, to };
    MotionAction(Kind kind, float duration, const Vec2& destination) : _kind(kind), _destination(destination)
    {
        initWithDuration(duration);
    }
    MotionAction* clone() const override = 0;
    MotionAction* reverse() const override;   // null for actions such as MoveTo
    void startWithTarget(Node* target) override;
    void update(float time) override;
    bool visitMovements(const MovementVisitor& visit) override { return visit(*this); }

    // For ActionManager, which decides which action leads a node along x, and which along y.
    bool hasDestination() const { return _kind == to; }
    /// How far the path leads away from its start, which is the node's position if the action hasn't started yet. x or
    /// y is 0 if the path doesn't change it.
    Vec2 getExtent(const Vec2& start) const;
    /// When this action leads the node along an axis: never, only if its path changes the x or y, or always.
    enum class Lead { never, whileMoving, always };
    void setLead(Lead x = Lead::always, Lead y = Lead::always) { _x.lead = x, _y.lead = y; }
    /// Whether this action leads the node along an axis now, so that older actions have to wait. Before its first step,
    /// it lets them move the node once more, and then begins at the position where they have left it.
    bool takesOver(const Node* node, float Vec2::*axis);

protected:
    /// The position on the path, in the coordinates of the parent. The default path is a straight line.
    virtual Vec2 positionAt(float time) const;
    virtual void turnRound() { _destination = -_destination; }

    /// The origin of the given points: the start of the path for "By" actions, otherwise (0, 0).
    const Vec2& origin() const { return _kind == by ? _start : Vec2::ZERO; }

    Kind _kind;
    Vec2 _destination;
    Vec2 _start;   // of the path, in the coordinates of the parent

private:
    /// The movement along x or y.
    struct Track {
        Lead lead = Lead::always;
        bool isInterrupted = false;   // by a newer action at the last step, or by an older one before the first step
        float shift = 0;              // movement by other actions and scripts since the start
        /// The distance from the path after an interruption. It shrinks evenly until the end; this is its value at the
        /// start.
        float detour = 0;
    };
    bool canReturnFrom(const Vec2& position) const;   // to the path after an interruption

    Track _x, _y;
    Vec2 _last;                 // position that this action has set last
    float _progress = 0;        // at the last step
    bool _hasStepped = false;   // since the start
};

class MoveBy : public MotionAction {
public:
    static MoveBy* create(float duration, const Vec2& offset) { return autoreleased<MoveBy>(by, duration, offset); }
    using MotionAction::MotionAction;
    MoveBy* clone() const override { return autoreleased<MoveBy>(*this); }
};

/// Moves its target to a point. If several actions lead a node to different points, the one that started last moves it.
/// This applies to x and y separately: with `y = node:getPositionY()`, a falling node moves aside and goes on falling.
class MoveTo : public MoveBy {
public:
    static MoveTo* create(float duration, const Vec2& position) { return autoreleased<MoveTo>(to, duration, position); }
    using MoveBy::MoveBy;
    MoveTo* clone() const override { return autoreleased<MoveTo>(*this); }
};

/// Moves its target in jumps.
class JumpBy : public MotionAction {
public:
    static JumpBy* create(float duration, const Vec2& offset, float height, int jumps)
    {
        return autoreleased<JumpBy>(by, duration, offset, height, jumps);
    }
    JumpBy(Kind kind, float duration, const Vec2& destination, float height, int jumps)
        : MotionAction(kind, duration, destination), _height(height), _jumps(jumps)
    {}
    JumpBy* clone() const override { return autoreleased<JumpBy>(*this); }

protected:
    Vec2 positionAt(float time) const override;

private:
    float _height;
    int _jumps;
};

class JumpTo : public JumpBy {
public:
    static JumpTo* create(float duration, const Vec2& position, float height, int jumps)
    {
        return autoreleased<JumpTo>(to, duration, position, height, jumps);
    }
    using JumpBy::JumpBy;
    JumpTo* clone() const override { return autoreleased<JumpTo>(*this); }
};

struct ccBezierConfig {
    Vec2 endPosition, controlPoint_1, controlPoint_2;
};

/// Moves along a cubic Bezier curve that begins at the node.
class BezierBy : public MotionAction {
public:
    static BezierBy* create(float duration, const ccBezierConfig& curve)
    {
        return autoreleased<BezierBy>(by, duration, curve);
    }
    BezierBy(Kind kind, float duration, const ccBezierConfig& curve)
        : MotionAction(kind, duration, curve.endPosition),
          _control1(curve.controlPoint_1),
          _control2(curve.controlPoint_2)
    {}
    BezierBy* clone() const override { return autoreleased<BezierBy>(*this); }

protected:
    Vec2 positionAt(float time) const override;
    void turnRound() override;

private:
    Vec2 _control1, _control2;
};

class BezierTo : public BezierBy {
public:
    static BezierTo* create(float duration, const ccBezierConfig& curve)
    {
        return autoreleased<BezierTo>(to, duration, curve);
    }
    using BezierBy::BezierBy;
    BezierTo* clone() const override { return autoreleased<BezierTo>(*this); }
};

/// Moves its target through points, with the same time between them. A tension of 0 gives the widest curves, 1 straight
/// lines.
class CardinalSplineTo : public MotionAction {
public:
    static CardinalSplineTo* create(float duration, PointArray* points, float tension)
    {
        return make<CardinalSplineTo>(duration, points, tension);
    }
    explicit CardinalSplineTo(Kind kind = to) : MotionAction(kind, 0, {}) {}
    bool initWithDuration(float duration, PointArray* points, float tension);
    CardinalSplineTo* clone() const override { return autoreleased<CardinalSplineTo>(*this); }
    CardinalSplineTo* reverse() const override;
    void startWithTarget(Node* target) override;   // does nothing without points

    PointArray* getPoints() const { return _points; }
    void updatePosition(const Vec2& point);   // moves the target; for "By", the point is relative to the start

protected:
    /// Null without points.
    template<class T, class... A> static T* make(const A&... a)
    {
        return cc::create<T>([&](T& action) { return action.initWithDuration(a...) && action.hasPoints(); });
    }
    Vec2 positionAt(float time) const override;

private:
    bool hasPoints() const { return _points && _points->count() > 0; }

    RefPtr<PointArray> _points;
    float _tension = 0;
};

class CardinalSplineBy : public CardinalSplineTo {
public:
    static CardinalSplineBy* create(float duration, PointArray* points, float tension)
    {
        return make<CardinalSplineBy>(duration, points, tension);
    }
    CardinalSplineBy() : CardinalSplineTo(by) {}
    CardinalSplineBy* clone() const override { return autoreleased<CardinalSplineBy>(*this); }
};

/// A cardinal spline with a tension of 0.5, which is the usual one.
template<class Spline> class CatmullRom : public Spline {
public:
    static CatmullRom* create(float duration, PointArray* points)
    {
        return Spline::template make<CatmullRom>(duration, points);
    }
    bool initWithDuration(float duration, PointArray* points)
    {
        return Spline::initWithDuration(duration, points, 0.5f);
    }
    CatmullRom* clone() const override { return autoreleased<CatmullRom>(*this); }
};
using CatmullRomTo = CatmullRom<CardinalSplineTo>;
using CatmullRomBy = CatmullRom<CardinalSplineBy>;

}
