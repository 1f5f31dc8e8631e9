#include "engine/scene/action/ActionCamera.h"
#include "engine/scene/action/ActionEase.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/ActionTween.h"
#include "engine/scene/action/Animate.h"
#include "engine/scene/action/Blink.h"
#include "engine/scene/action/Follow.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/action/Shake3D.h"
#include "engine/scene/action/Speed.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

using Actions = Vector<FiniteTimeAction*>;
using Points = std::vector<Vec2>;

/// `points` contains the two control points and the end point.
template<class Bezier> std::optional<Bezier*> createBezier(float duration, const Points& points)
{
    if (points.size() < 3) return warn("A Bezier curve needs two control points and an end"), std::nullopt;
    return Bezier::create(duration, {points[2], points[0], points[1]});
}

PointArray* toArray(const Points& points)
{
    auto* array = PointArray::create(std::ssize(points));
    for (const Vec2& point : points) array->addControlPoint(point);
    return array;
}
PointArray* toArray(Nil) { return nullptr; }

template<class Spline, class... A>
std::optional<Spline*> createSpline(float duration, const Points& points, A... tension)
{
    if (points.empty()) return warn("A spline needs points"), std::nullopt;
    return Spline::create(duration, toArray(points), tension...);
}

/// Returns nothing if the action has no points.
std::optional<Points> getPoints(CardinalSplineTo& self)
{
    if (!self.getPoints()) return std::nullopt;
    return self.getPoints()->getControlPoints();
}

constexpr auto initSpline = [](auto& self, float duration, const auto& points, auto... tension) {
    return self.initWithDuration(duration, toArray(points), tension...);
};

struct Table : Any {};   // `callsInLua` passes it to the function

/// The function gets the node that runs the action. If you pass a table after the function, the first call gets it too.
CallFunc* createCall(const Callback& function, Table /*table*/ = {})
{
    return CallFuncN::create([=](Node* target) { function(target); });
}

}

const Classes actions = {
    CLASS(Action, Ref,
        PLAIN(startWithTarget, stop, isDone, clone, reverse, getTarget, setTarget, getOriginalTarget, setOriginalTarget,
            getTag, setTag),
        {"update", calls<&T::updateIfRunning>}, {"step", calls<&T::stepIfRunning>}),
    CLASS(FiniteTimeAction, Action, PLAIN(getDuration, setDuration)),
    CLASS(ActionInterval, FiniteTimeAction, PLAIN(getElapsed, getAmplitudeRate, setAmplitudeRate)),
    CLASS(Speed, Action, PLAIN(create, getInnerAction, setInnerAction, getSpeed, setSpeed)),
    CLASS(Follow, Action, STATIC(create, with<Node*, Rect>, with<Node*>), PLAIN(isBoundarySet),
        {"setBoudarySet", calls<&T::setBoundarySet>}),
    CLASS(ActionManager, Ref,
        PLAIN(update, addAction, removeAllActions, removeAllActionsFromTarget, removeAction, removeActionByTag,
            getActionByTag, getNumberOfRunningActionsInTarget, pauseTarget, resumeTarget, pauseAllRunningActions,
            resumeTargets),
        {"new", calls<made<T>>}),

    // ---- combined actions
    CLASS(Sequence, ActionInterval, STATIC(create, with<Actions>, with<OneOrMore<Actions>>)),
    CLASS(Spawn, ActionInterval, STATIC(create, with<Actions>, with<OneOrMore<Actions>>)),
    CLASS(
        Repeat, ActionInterval, STATIC(create, with<FiniteTimeAction*, Times>), PLAIN(getInnerAction, setInnerAction)),
    CLASS(RepeatForever, ActionInterval, PLAIN(create, getInnerAction, setInnerAction)),
    CLASS(TargetedAction, ActionInterval, PLAIN(create, getForcedTarget, setForcedTarget)),
    CLASS(DelayTime, ActionInterval, PLAIN(create)),

    // ---- movements
    CLASS(MoveBy, ActionInterval, PLAIN(create)),
    CLASS(MoveTo, MoveBy, PLAIN(create)),
    CLASS(JumpBy, ActionInterval, PLAIN(create)),
    CLASS(JumpTo, JumpBy, PLAIN(create)),
    CLASS(BezierBy, ActionInterval, {"create", calls<createBezier<T>>}),
    CLASS(BezierTo, BezierBy, {"create", calls<createBezier<T>>}),
    CLASS(CardinalSplineTo, ActionInterval, {"new", calls<made<T>>},
        {"initWithDuration", method<T>(initSpline, with<float, Nil, float>, with<float, Points, float>)},
        {"getPoints", calls<getPoints>},
        {"updatePosition",
            [](T& self, const Vec2& point) {
                if (self.getTarget()) self.updatePosition(point);
            }}),
    CLASS(CardinalSplineBy, CardinalSplineTo, {"create", calls<createSpline<T, float>>}),
    CLASS(CatmullRomTo, CardinalSplineTo, {"create", calls<createSpline<T>>},
        {"initWithDuration", method<T>(initSpline, with<float, Nil>, with<float, Points>)}),
    CLASS(CatmullRomBy, CardinalSplineBy, {"create", calls<createSpline<T>>},
        {"initWithDuration", method<T>(initSpline, with<float, Nil>, with<float, Points>)}),
    CLASS(Shake3D, ActionInterval, PLAIN(create), {"update", calls<&T::updateIfRunning>}),

    // ---- properties
    CLASS(ScaleTo, ActionInterval,
        STATIC(create, with<float, float>, with<float, float, float>, with<float, float, float, float>)),
    CLASS(ScaleBy, ScaleTo,
        STATIC(create, with<float, float>, with<float, float, float>, with<float, float, float, float>)),
    CLASS(SkewTo, ActionInterval, PLAIN(create)),
    CLASS(SkewBy, SkewTo, PLAIN(create)),
    CLASS(RotateTo, ActionInterval, STATIC(create, with<float, float>, with<float, float, float>)),
    CLASS(RotateBy, ActionInterval, STATIC(create, with<float, float>, with<float, float, float>, with<float, Vec3>)),
    CLASS(FadeTo, ActionInterval, PLAIN(create)),
    CLASS(FadeIn, FadeTo, PLAIN(create, setReverseAction)),
    CLASS(FadeOut, FadeTo, PLAIN(create, setReverseAction)),
    CLASS(TintTo, ActionInterval, PLAIN(create)),
    CLASS(TintBy, ActionInterval, PLAIN(create)),
    CLASS(ProgressTo, ActionInterval, PLAIN(create)),
    CLASS(ProgressFromTo, ActionInterval, PLAIN(create)),
    CLASS(ActionTween, ActionInterval, PLAIN(create)),
    CLASS(Blink, ActionInterval, PLAIN(create)),
    CLASS(Animate, ActionInterval, PLAIN(create, getAnimation, setAnimation)),
    CLASS(ActionCamera, ActionInterval, PLAIN(getEye, getCenter, setCenter, getUp, setUp, reverse),
        FN(setEye, with<Vec3>, with<float, float, float>), {"new", calls<made<T>>}),
    CLASS(OrbitCamera, ActionCamera, PLAIN(create),
        // Does nothing, because it can't return results through its arguments.
        {"sphericalRadius", [](T&, Any, Any, Any) {}}),

    // ---- instants
    CLASS(ActionInstant, FiniteTimeAction),
    CLASS(Show, ActionInstant, PLAIN(create)),
    CLASS(Hide, ActionInstant, PLAIN(create)),
    CLASS(ToggleVisibility, ActionInstant, PLAIN(create)),
    CLASS(RemoveSelf, ActionInstant, STATIC(create, with<>, with<bool>)),
    CLASS(FlipX, ActionInstant, PLAIN(create)),
    CLASS(FlipY, ActionInstant, PLAIN(create)),
    CLASS(Place, ActionInstant, PLAIN(create)),
    CLASS(CallFunc, ActionInstant, PLAIN(execute, getTargetCallback, setTargetCallback),
        {"create", function([](auto&... a) { return createCall(a...); }, with<Callback>, with<Callback, Table>)}),
};

#define EASE_FORMS(name, Base, ...)                                                                                    \
    CLASS(name##In, Base, STATIC(create, __VA_ARGS__)), CLASS(name##Out, Base, STATIC(create, __VA_ARGS__)),           \
        CLASS(name##InOut, Base, STATIC(create, __VA_ARGS__))

const Classes eases = {
    CLASS(ActionEase, ActionInterval, PLAIN(getInnerAction)),

    CLASS(EaseRateAction, ActionEase, PLAIN(getRate, setRate)),
    EASE_FORMS(Ease, EaseRateAction, with<ActionInterval*, float>),
    EASE_FORMS(EaseSine, ActionEase, with<ActionInterval*>),
    EASE_FORMS(EaseQuadraticAction, ActionEase, with<ActionInterval*>),
    EASE_FORMS(EaseCubicAction, ActionEase, with<ActionInterval*>),
    EASE_FORMS(EaseQuarticAction, ActionEase, with<ActionInterval*>),
    EASE_FORMS(EaseQuinticAction, ActionEase, with<ActionInterval*>),
    EASE_FORMS(EaseExponential, ActionEase, with<ActionInterval*>),
    EASE_FORMS(EaseCircleAction, ActionEase, with<ActionInterval*>),
    EASE_FORMS(EaseBack, ActionEase, with<ActionInterval*>),
    CLASS(EaseBounce, ActionEase),
    EASE_FORMS(EaseBounce, EaseBounce, with<ActionInterval*>),
    CLASS(EaseElastic, ActionEase, PLAIN(getPeriod, setPeriod)),
    EASE_FORMS(EaseElastic, EaseElastic, with<ActionInterval*, float>, with<ActionInterval*>),

    CLASS(EaseBezierAction, ActionEase, PLAIN(create, setBezierParamer)),
    CLASS(EaseUnitBezierAction, ActionEase, PLAIN(create, setBezierParamer)),
    CLASS(EaseSuperUnitBezierAction, ActionEase, PLAIN(create, addKey)),
};

/// Passes the table in the second argument of CallFunc:create to the first call.
const std::string_view callsInLua = R"lua(
local createCall, type, select = cc.CallFunc.create, type, select   -- a game may have globals with these names
function cc.CallFunc.create(class, ...)   -- the first call also gets the table
    local call, value = ...
    if type(call) ~= 'function' or type(value) ~= 'table' or select('#', ...) > 2 then
        return createCall(class, ...)
    end
    return createCall(class, function(target)
        local first = value
        value = nil
        if first then call(target, first) else call(target) end
    end)
end
)lua";

}
