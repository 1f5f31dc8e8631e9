#include "engine/studio/animation/ActionFrame.h"

#include "engine/scene/action/ActionEase.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/node/Node.h"

namespace ccs {

using namespace cc;

namespace {

/// Applies any of the engine's easings, by its number in the file.
class EaseByType : public ActionEase {
public:
    EaseByType(ActionInterval* action, tweenfunc::TweenType type, std::vector<float> parameters)
        : _type(type), _parameters(std::move(parameters))
    {
        initWithAction(action);
    }
    EaseByType* clone() const override { return autoreleased<EaseByType>(*this); }

private:
    float bend(float time) const override { return tweenTo(time, _type, _parameters); }

    tweenfunc::TweenType _type;
    std::vector<float> _parameters;
};

}

ActionFrame::ActionFrame(Json frame)
    : _index(frame.integer("frameid")), _easingType(frame.choice<tweenfunc::TweenType>("tweenType"))
{
    for (Json parameter : frame.list("tweenParameter")) _easingParameters.push_back(parameter.asNumber());
}

ActionInterval* ActionFrame::getAction(float duration, const ActionFrame* source) const
{
    return autoreleased<EaseByType>(getLinearAction(duration, source), _easingType, _easingParameters);
}

ActionInterval* ActionMoveFrame::getLinearAction(float duration, const ActionFrame*) const
{
    return MoveTo::create(duration, _position);
}

ActionInterval* ActionScaleFrame::getLinearAction(float duration, const ActionFrame*) const
{
    return ScaleTo::create(duration, _scale.x, _scale.y);
}

ActionInterval* ActionRotationFrame::getLinearAction(float duration, const ActionFrame* source) const
{
    auto* from = dynamic_cast<const ActionRotationFrame*>(source);
    // Rotate by the whole angle, not by the shorter rotation.
    if (from) return RotateBy::create(duration, _rotation - from->_rotation);
    return RotateTo::create(duration, _rotation);
}

ActionInterval* ActionFadeFrame::getLinearAction(float duration, const ActionFrame*) const
{
    return FadeTo::create(duration, _opacity);
}

ActionInterval* ActionTintFrame::getLinearAction(float duration, const ActionFrame*) const
{
    return TintTo::create(duration, _color.r, _color.g, _color.b);
}

}
