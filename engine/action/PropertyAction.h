#pragma once

#include "engine/action/Action.h"
#include "engine/base/WeakPtr.h"

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>

namespace cc {

/// Base of the actions that lead some numbers of their target evenly from what they are to others.
class PropertyAction : public ActionInterval {
protected:
    using Numbers = std::array<float, 3>;   // a property has as many, or less
    struct Property {
        Numbers (*get)(const Node& node);
        void (*set)(Node& node, const Numbers& numbers);
    };
    static const Property scale, scaleXY, skew, rotation, rotation3D, opacity, color, percentage;
    enum Kind { to, by, times };   // what the given numbers do with those of the node

public:
    PropertyAction(float duration, const Property& property, Kind kind, const Numbers& given)
        : _property(&property), _kind(kind), _given(given)
    {
        initWithDuration(duration);
    }
    PropertyAction* clone() const override = 0;
    PropertyAction* reverse() const override;   // null for "To"
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    const Property* _property;
    Kind _kind;
    Numbers _given, _start{}, _end{};
};

/// One factor counts for all axes, two leave the third one alone.
class ScaleTo : public PropertyAction {
public:
    static ScaleTo* create(float duration, float factor);
    static ScaleTo* create(float duration, float scaleX, float scaleY);
    static ScaleTo* create(float duration, float scaleX, float scaleY, float scaleZ);
    using PropertyAction::PropertyAction;
    ScaleTo* clone() const override { return autoreleased<ScaleTo>(*this); }
};

/// Multiplies the scale.
class ScaleBy : public ScaleTo {
public:
    static ScaleBy* create(float duration, float factor);
    static ScaleBy* create(float duration, float scaleX, float scaleY);
    static ScaleBy* create(float duration, float scaleX, float scaleY, float scaleZ);
    using ScaleTo::ScaleTo;
    ScaleBy* clone() const override { return autoreleased<ScaleBy>(*this); }
};

class SkewTo : public PropertyAction {
public:
    static SkewTo* create(float duration, float skewX, float skewY);
    using PropertyAction::PropertyAction;
    SkewTo* clone() const override { return autoreleased<SkewTo>(*this); }
};

class SkewBy : public SkewTo {
public:
    static SkewBy* create(float duration, float skewX, float skewY);
    using SkewTo::SkewTo;
    SkewBy* clone() const override { return autoreleased<SkewBy>(*this); }
};

/// Turns the short way round.
class RotateTo : public PropertyAction {
public:
    static RotateTo* create(float duration, float angle);
    static RotateTo* create(float duration, float angleX, float angleY);
    using PropertyAction::PropertyAction;
    RotateTo* clone() const override { return autoreleased<RotateTo>(*this); }
    void startWithTarget(Node* target) override;
};

class RotateBy : public PropertyAction {
public:
    static RotateBy* create(float duration, float angle);
    static RotateBy* create(float duration, float angleX, float angleY);
    static RotateBy* create(float duration, const Vec3& angles);
    using PropertyAction::PropertyAction;
    RotateBy* clone() const override { return autoreleased<RotateBy>(*this); }
};

class FadeTo : public PropertyAction {
public:
    static FadeTo* create(float duration, std::uint8_t opacity) { return autoreleased<FadeTo>(duration, opacity); }
    FadeTo(float duration, std::uint8_t target) : PropertyAction(duration, opacity, to, {float(target)}) {}
    FadeTo* clone() const override { return autoreleased<FadeTo>(*this); }
    void startWithTarget(Node* target) override;

    /// Ends at the opacity that its target had before that action, or a copy of it.
    void setReverseAction(FadeTo* action) { _wanted = action ? action->_before : nullptr; }

private:
    /// What nodes were like before they began to fade; copies share one.
    struct Opacities {
        std::unordered_map<const Node*, std::pair<WeakPtr<Node>, Numbers>> ofNodes;
        std::size_t tidySize = 16;   // at which those that have died go
    };
    std::shared_ptr<Opacities> _before = std::make_shared<Opacities>(), _wanted;
};

/// Fades to one end. Its reverse leads each node back to what its opacity was.
template<std::uint8_t end> class Fade : public FadeTo {
public:
    static Fade* create(float duration) { return autoreleased<Fade>(duration); }
    explicit Fade(float duration) : FadeTo(duration, end) {}
    Fade* clone() const override { return autoreleased<Fade>(*this); }
    FadeTo* reverse() const override
    {
        auto* back = Fade<255 - end>::create(_duration);
        back->setReverseAction(const_cast<Fade*>(this));
        return back;
    }
};
using FadeIn = Fade<255>;
using FadeOut = Fade<0>;

class TintTo : public PropertyAction {
public:
    static TintTo* create(float duration, std::uint8_t red, std::uint8_t green, std::uint8_t blue);
    using PropertyAction::PropertyAction;
    TintTo* clone() const override { return autoreleased<TintTo>(*this); }
};

/// Each part of the colour stops at black and at full light.
class TintBy : public PropertyAction {
public:
    static TintBy* create(float duration, std::int16_t red, std::int16_t green, std::int16_t blue);
    using PropertyAction::PropertyAction;
    TintBy* clone() const override { return autoreleased<TintBy>(*this); }
};

/// Leads a ProgressTimer to a percentage.
class ProgressTo : public PropertyAction {
public:
    static ProgressTo* create(float duration, float percentage);
    using PropertyAction::PropertyAction;
    ProgressTo* clone() const override { return autoreleased<ProgressTo>(*this); }
};

class ProgressFromTo : public PropertyAction {
public:
    static ProgressFromTo* create(float duration, float from, float to);
    ProgressFromTo(float duration, float from, float end) : PropertyAction(duration, percentage, to, {end}), _from(from)
    {}
    ProgressFromTo* clone() const override { return autoreleased<ProgressFromTo>(*this); }
    ProgressFromTo* reverse() const override { return create(_duration, _given[0], _from); }
    void startWithTarget(Node* target) override;

private:
    float _from;
};

}
