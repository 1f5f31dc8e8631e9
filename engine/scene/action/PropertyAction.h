#pragma once

#include "engine/base/WeakPtr.h"
#include "engine/scene/action/Action.h"

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>

namespace cc {

/// Base class of actions that change a property of their target linearly from its current value to another one.
class PropertyAction : public ActionInterval {
protected:
    using Numbers = std::array<float, 3>;   // properties with fewer numbers ignore the rest
    struct Property {
        Numbers (*get)(const Node& node);
        void (*set)(Node& node, const Numbers& numbers);
    };
    static const Property scale, scaleXY, skew, rotation, rotation3D, opacity, color, percentage;
    enum Kind { to, by, times };   // whether the given numbers are the final values, are added, or are factors

public:
    PropertyAction(float duration, const Property& property, Kind kind, const Numbers& given)
        : _property(&property), _kind(kind), _given(given)
    {
        initWithDuration(duration);
    }
    PropertyAction* clone() const override = 0;
    PropertyAction* reverse() const override;   // null for actions such as ScaleTo
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    const Property* _property;
    Kind _kind;
    Numbers _given, _start{}, _end{};
};

/// Scales its target. One factor applies to all axes; two factors leave the z axis unchanged.
class ScaleTo : public PropertyAction {
public:
    static ScaleTo* create(float duration, float factor);
    static ScaleTo* create(float duration, float scaleX, float scaleY);
    static ScaleTo* create(float duration, float scaleX, float scaleY, float scaleZ);
    using PropertyAction::PropertyAction;
    ScaleTo* clone() const override { return autoreleased<ScaleTo>(*this); }
};

/// Multiplies the scale of its target.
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

/// Rotates its target to an angle in degrees, in the shorter direction. For whole turns, use RotateBy.
class RotateTo : public PropertyAction {
public:
    static RotateTo* create(float duration, float angle);
    static RotateTo* create(float duration, float angleX, float angleY);
    using PropertyAction::PropertyAction;
    RotateTo* clone() const override { return autoreleased<RotateTo>(*this); }
    void startWithTarget(Node* target) override;
};

/// Adds an angle in degrees to the rotation of its target. If the rotation has reached four million degrees, the action
/// first subtracts whole turns, so that it stays smooth.
class RotateBy : public PropertyAction {
public:
    static RotateBy* create(float duration, float angle);
    static RotateBy* create(float duration, float angleX, float angleY);
    static RotateBy* create(float duration, const Vec3& angles);
    using PropertyAction::PropertyAction;
    RotateBy* clone() const override { return autoreleased<RotateBy>(*this); }
    void startWithTarget(Node* target) override;
};

class FadeTo : public PropertyAction {
public:
    static FadeTo* create(float duration, std::uint8_t opacity) { return autoreleased<FadeTo>(duration, opacity); }
    FadeTo(float duration, std::uint8_t target) : PropertyAction(duration, opacity, to, {float(target)}) {}
    FadeTo* clone() const override { return autoreleased<FadeTo>(*this); }
    void startWithTarget(Node* target) override;

    /// Makes this action end with the opacity that the target had before `action`, or a copy of it, has started.
    void setReverseAction(FadeTo* action) { _wanted = action ? action->_before : nullptr; }

private:
    /// The opacities of nodes before they started to fade. Copies of an action share one map.
    struct Opacities {
        std::unordered_map<const Node*, std::pair<WeakPtr<Node>, Numbers>> ofNodes;
        std::size_t tidySize = 16;   // destroyed nodes are removed when the map reaches this size
    };
    std::shared_ptr<Opacities> _before = std::make_shared<Opacities>(), _wanted;
};

/// Fades its target in or out. Before you fade in a new node, call `setOpacity(0)` on it. The reverse action restores
/// the former opacity of each node.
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

/// Adds to the colour of its target. Each channel stays between 0 and 255.
class TintBy : public PropertyAction {
public:
    static TintBy* create(float duration, std::int16_t red, std::int16_t green, std::int16_t blue);
    using PropertyAction::PropertyAction;
    TintBy* clone() const override { return autoreleased<TintBy>(*this); }
};

/// Changes the percentage of a ProgressTimer.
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
