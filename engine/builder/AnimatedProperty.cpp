#include "engine/builder/AnimatedProperty.h"

#include "engine/base/Log.h"
#include "engine/builder/CCBActions.h"
#include "engine/builder/RelativePositioning.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/Sequence.h"

namespace ccb {

using namespace cc;

namespace {

/// Converts the value of a keyframe to the type that a property needs. It accepts any type, because scripts can set
/// base values.
struct Goal {
    const CCBKeyframe& keyframe;
    int relativeTo;
    Size container;

    float number() const { return keyframe.value.asFloat(); }
    std::uint8_t byte() const { return keyframe.value.asByte(); }
    bool flag() const { return keyframe.value.asBool(); }
    Vec2 pair() const { return {elementOf(keyframe.value, 0).asFloat(), elementOf(keyframe.value, 1).asFloat()}; }
    Vec2 position() const { return getAbsolutePosition(pair(), PositionType(relativeTo), container); }
    Vec2 scale() const { return pair() * getScaleFactor(ScaleType(relativeTo)); }
    SpriteFrame* frame() const { return dynamic_cast<SpriteFrame*>(keyframe.object.get()); }
    Color3B color() const
    {
        ValueMap parts = keyframe.value.asValueMap();
        return {parts["r"].asByte(), parts["g"].asByte(), parts["b"].asByte()};
    }
};

using Step = ActionInterval*;

Step after(float seconds, FiniteTimeAction* change) { return Sequence::create(DelayTime::create(seconds), change); }

struct Animatable {
    std::string_view name;
    void (*set)(Node& node, const Goal& goal);
    Step (*step)(float seconds, const Goal& goal);
};

constexpr Animatable animatables[] = {
    {"position", [](Node& node, const Goal& goal) { node.setPosition(goal.position()); },
        [](float seconds, const Goal& goal) -> Step { return MoveTo::create(seconds, goal.position()); }},
    {"scale", [](Node& node, const Goal& goal) { setRelativeScale(node, goal.scale()); },
        [](float seconds, const Goal& goal) -> Step {
            return ScaleTo::create(seconds, goal.scale().x, goal.scale().y);
        }},
    {"skew",
        [](Node& node, const Goal& goal) {
            node.setSkewX(goal.pair().x);
            node.setSkewY(goal.pair().y);
        },
        [](float seconds, const Goal& goal) -> Step { return SkewTo::create(seconds, goal.pair().x, goal.pair().y); }},
    {"rotation", [](Node& node, const Goal& goal) { node.setRotation(goal.number()); },
        [](float seconds, const Goal& goal) -> Step { return CCBRotateTo::create(seconds, goal.number()); }},
    {"rotationX", [](Node& node, const Goal& goal) { node.setRotationSkewX(goal.number()); },
        [](float seconds, const Goal& goal) -> Step { return CCBRotateXTo::create(seconds, goal.number()); }},
    {"rotationY", [](Node& node, const Goal& goal) { node.setRotationSkewY(goal.number()); },
        [](float seconds, const Goal& goal) -> Step { return CCBRotateYTo::create(seconds, goal.number()); }},
    {"opacity", [](Node& node, const Goal& goal) { node.setOpacity(goal.byte()); },
        [](float seconds, const Goal& goal) -> Step { return FadeTo::create(seconds, goal.byte()); }},
    {"color", [](Node& node, const Goal& goal) { node.setColor(goal.color()); },
        [](float seconds, const Goal& goal) -> Step {
            const auto [red, green, blue] = goal.color();
            return TintTo::create(seconds, red, green, blue);
        }},
    {"visible", [](Node& node, const Goal& goal) { node.setVisible(goal.flag()); },
        [](float seconds, const Goal& goal) {
            return goal.flag() ? after(seconds, Show::create()) : after(seconds, Hide::create());
        }},
    {"displayFrame", [](Node& node, const Goal& goal) { CCBSetSpriteFrame::show(node, goal.frame()); },
        [](float seconds, const Goal& goal) { return after(seconds, CCBSetSpriteFrame::create(goal.frame())); }},
};

const Animatable* findAnimatable(std::string_view name)
{
    const auto* found = std::ranges::find(animatables, name, &Animatable::name);
    return found == std::end(animatables) ? nullptr : found;
}

Step eased(Step step, const CCBKeyframe& from)
{
    if (dynamic_cast<Sequence*>(step)) return step;   // it waits and then jumps, so easing has no effect

    using enum CCBKeyframe::EasingType;
    switch (from.easingType) {
    case INSTANT: return CCBEaseInstant::create(step);
    case LINEAR: return step;
    case CUBIC_IN: return EaseIn::create(step, from.easingOpt);
    case CUBIC_OUT: return EaseOut::create(step, from.easingOpt);
    case CUBIC_IN_OUT: return EaseInOut::create(step, from.easingOpt);
    case ELASTIC_IN: return EaseElasticIn::create(step, from.easingOpt);
    case ELASTIC_OUT: return EaseElasticOut::create(step, from.easingOpt);
    case ELASTIC_IN_OUT: return EaseElasticInOut::create(step, from.easingOpt);
    case BOUNCE_IN: return EaseBounceIn::create(step);
    case BOUNCE_OUT: return EaseBounceOut::create(step);
    case BOUNCE_IN_OUT: return EaseBounceInOut::create(step);
    case BACK_IN: return EaseBackIn::create(step);
    case BACK_OUT: return EaseBackOut::create(step);
    case BACK_IN_OUT: return EaseBackInOut::create(step);
    }
    log("CCBReader: Unkown easing type %d", int(from.easingType));
    return step;
}

}

AnimatedProperty::AnimatedProperty(Node& node, const std::string& name, const Value& baseValue, const Size& container)
    : _node(node), _name(name), _relativeTo(elementOf(baseValue, 2).asInt()), _container(container)
{}

void AnimatedProperty::goTo(const CCBKeyframe& keyframe, float seconds) const
{
    if (seconds > 0) {
        if (Step step = stepTo(keyframe, seconds)) _node.runAction(step);
    } else if (const Animatable* animatable = findAnimatable(_name)) {
        animatable->set(_node, {keyframe, _relativeTo, _container});
    } else {
        log("unsupported property name is %s", _name.c_str());
    }
}

ActionInterval* AnimatedProperty::actionThrough(const std::vector<CCBKeyframe>& keyframes, float delay) const
{
    if (keyframes.size() < 2) return nullptr;
    Vector<FiniteTimeAction*> steps;
    if (const float wait = delay + keyframes.front().time; wait > 0) steps.pushBack(DelayTime::create(wait));
    for (std::size_t i = 1; i < keyframes.size(); ++i) {
        const CCBKeyframe &from = keyframes[i - 1], &to = keyframes[i];
        if (Step step = stepTo(to, to.time - from.time)) steps.pushBack(eased(step, from));
    }
    return Sequence::create(steps);
}

ActionInterval* AnimatedProperty::stepTo(const CCBKeyframe& keyframe, float seconds) const
{
    if (const Animatable* animatable = findAnimatable(_name))
        return animatable->step(seconds, {keyframe, _relativeTo, _container});
    log("CCBReader: Failed to create animation for property: %s", _name.c_str());
    return nullptr;
}

const Value& elementOf(const Value& list, std::size_t index)
{
    const ValueVector& elements = list.asValueVector();
    return index < elements.size() ? elements[index] : Value::Null;
}

}
