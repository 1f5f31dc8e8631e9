#pragma once

#include "engine/scene/action/CompositeAction.h"
#include "engine/scene/action/tweenfunc.h"

#include <vector>

namespace cc {

/// Base class of easings, which run another action with a changed progress.
class ActionEase : public CompositeAction {
public:
    bool initWithAction(ActionInterval* action);   // false without an action
    ActionEase* clone() const override = 0;
    ActionInterval* getInnerAction() const { return static_cast<ActionInterval*>(_actions.front().get()); }
    void update(float time) override { updateInner(*_actions.front(), bend(time)); }

protected:
    virtual float bend(float time) const { return time; }
};

// ---- named curves, each with the variants In, Out and InOut

/// The higher the rate, the steeper the curve. A rate of 1 is linear.
class EaseRateAction : public ActionEase {
public:
    float getRate() const { return _parameter; }
    void setRate(float rate) { _parameter = rate; }

protected:
    using Mode = tweenfunc::Mode;
    float bendAs(Mode mode, float time) const;

    float _parameter = 1;
};

template<tweenfunc::Curve curve> class EaseCurve : public ActionEase {
protected:
    using Mode = tweenfunc::Mode;
    float bendAs(Mode mode, float time) const { return tweenfunc::tween(time, curve, mode); }
};

class EaseBounce : public EaseCurve<tweenfunc::Curve::bounce> {};

class EaseElastic : public ActionEase {
public:
    float getPeriod() const { return _parameter; }   // duration of a swing, as a fraction of the whole
    void setPeriod(float period) { _parameter = period; }

protected:
    using Mode = tweenfunc::Mode;
    float bendAs(Mode mode, float time) const
    {
        return tweenfunc::tween(time, tweenfunc::Curve::elastic, mode, _parameter);
    }

    float _parameter = tweenfunc::defaultPeriod;
};

template<class Family, tweenfunc::Mode mode> class EaseForm : public Family {
public:
    static EaseForm* create(ActionInterval* action)
    {
        return cc::create<EaseForm>([action](EaseForm& ease) { return ease.initWithAction(action); });
    }
    /// `parameter` is the strength: 1 changes nothing, 2 is usual. For an elastic easing, it is the duration of a swing
    /// as a fraction of the whole action, 0.3 by default.
    static EaseForm* create(ActionInterval* action, float parameter)
    {
        auto* ease = create(action);
        if (ease) ease->_parameter = parameter;
        return ease;
    }
    EaseForm* clone() const override { return autoreleased<EaseForm>(*this); }
    ActionInterval* reverse() const override
    {
        using Back = EaseForm<Family, tweenfunc::opposite(mode)>;
        auto* action = this->getInnerAction()->reverse();
        if constexpr (requires { this->_parameter; }) return Back::create(action, this->_parameter);
        else return Back::create(action);
    }

protected:
    float bend(float time) const override { return Family::bendAs(mode, time); }
};

#define EASE_FORMS(name, ...)                                                                                          \
    using name##In = EaseForm<__VA_ARGS__, tweenfunc::Mode::in>;                                                       \
    using name##Out = EaseForm<__VA_ARGS__, tweenfunc::Mode::out>;                                                     \
    using name##InOut = EaseForm<__VA_ARGS__, tweenfunc::Mode::inOut>

EASE_FORMS(Ease, EaseRateAction);
EASE_FORMS(EaseSine, EaseCurve<tweenfunc::Curve::sine>);
EASE_FORMS(EaseQuadraticAction, EaseCurve<tweenfunc::Curve::quadratic>);
EASE_FORMS(EaseCubicAction, EaseCurve<tweenfunc::Curve::cubic>);
EASE_FORMS(EaseQuarticAction, EaseCurve<tweenfunc::Curve::quartic>);
EASE_FORMS(EaseQuinticAction, EaseCurve<tweenfunc::Curve::quintic>);
EASE_FORMS(EaseExponential, EaseCurve<tweenfunc::Curve::exponential>);
EASE_FORMS(EaseCircleAction, EaseCurve<tweenfunc::Curve::circle>);
EASE_FORMS(EaseElastic, EaseElastic);
EASE_FORMS(EaseBack, EaseCurve<tweenfunc::Curve::back>);
EASE_FORMS(EaseBounce, EaseBounce);
#undef EASE_FORMS

// ---- custom curves

/// The progress follows a cubic Bezier curve with four control values.
class EaseBezierAction : public ActionEase {
public:
    static EaseBezierAction* create(ActionInterval* action) { return createWithInit<EaseBezierAction>(action); }
    bool init(ActionInterval* action) { return initWithAction(action); }
    EaseBezierAction* clone() const override { return autoreleased<EaseBezierAction>(*this); }
    EaseBezierAction* reverse() const override;
    void setBezierParamer(float a, float b, float c, float d) { _values = {a, b, c, d}; }

protected:
    float bend(float time) const override { return tweenTo(time, tweenfunc::CUSTOM_EASING, _values); }

private:
    std::vector<float> _values;   // empty until they are set, which means linear
};

/// A curve from (0, 0) to (1, 1) with two control points, like `cubic-bezier` in CSS.
class EaseUnitBezierAction : public ActionEase {
public:
    static EaseUnitBezierAction* create(ActionInterval* action) { return createWithInit<EaseUnitBezierAction>(action); }
    bool init(ActionInterval* action) { return initWithAction(action); }
    EaseUnitBezierAction* clone() const override { return autoreleased<EaseUnitBezierAction>(*this); }
    EaseUnitBezierAction* reverse() const override;
    void setBezierParamer(float x1, float y1, float x2, float y2) { _control1 = {x1, y1}, _control2 = {x2, y2}; }

protected:
    float bend(float time) const override;

private:
    Vec2 _control1, _control2{1, 1};
};

/// A curve through keys. Each key has a time, a value, and two control values: `arriving` shapes the curve before the
/// key, `leaving` the curve after it.
class EaseSuperUnitBezierAction : public ActionEase {
public:
    static EaseSuperUnitBezierAction* create(ActionInterval* action)
    {
        return createWithInit<EaseSuperUnitBezierAction>(action);
    }
    bool init(ActionInterval* action) { return initWithAction(action); }
    EaseSuperUnitBezierAction* clone() const override { return autoreleased<EaseSuperUnitBezierAction>(*this); }
    EaseSuperUnitBezierAction* reverse() const override;
    void addKey(float time, float value, float arriving, float leaving);

protected:
    float bend(float time) const override;

private:
    struct Key {
        float time, value, arriving, leaving;
    };
    std::vector<Key> _keys;   // sorted by time
};

}
