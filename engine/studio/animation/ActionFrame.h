#pragma once

#include "engine/file/Json.h"
#include "engine/scene/action/Action.h"
#include "engine/scene/action/tweenfunc.h"

#include <vector>

namespace ccs {

/// A keyframe of a UI animation. It contains the value of one property of a widget, and the easing up to that value.
class ActionFrame {
public:
    explicit ActionFrame(cc::Json frame);
    virtual ~ActionFrame() = default;

    int getFrameIndex() const { return _index; }
    /// Animates the widget from its current value to the value of this frame. `source` is the frame with the current
    /// value.
    cc::ActionInterval* getAction(float duration, const ActionFrame* source = nullptr) const;

protected:
    virtual cc::ActionInterval* getLinearAction(float duration, const ActionFrame* source) const = 0;

private:
    int _index;
    cc::tweenfunc::TweenType _easingType;
    std::vector<float> _easingParameters;
};

// An entry in the file can contain several kinds of frames: one for each class below whose `key` it has.

class ActionMoveFrame : public ActionFrame {
public:
    static constexpr auto key = "positionx";
    explicit ActionMoveFrame(cc::Json frame) : ActionFrame(frame), _position(frame.point(key, "positiony")) {}

private:
    cc::ActionInterval* getLinearAction(float duration, const ActionFrame*) const override;
    cc::Vec2 _position;
};

class ActionScaleFrame : public ActionFrame {
public:
    static constexpr auto key = "scalex";
    explicit ActionScaleFrame(cc::Json frame) : ActionFrame(frame), _scale(frame.point(key, "scaley")) {}

private:
    cc::ActionInterval* getLinearAction(float duration, const ActionFrame*) const override;
    cc::Vec2 _scale;
};

class ActionRotationFrame : public ActionFrame {
public:
    static constexpr auto key = "rotation";
    explicit ActionRotationFrame(cc::Json frame) : ActionFrame(frame), _rotation(frame.number(key)) {}

private:
    cc::ActionInterval* getLinearAction(float duration, const ActionFrame* source) const override;
    float _rotation;
};

class ActionFadeFrame : public ActionFrame {
public:
    static constexpr auto key = "opacity";
    explicit ActionFadeFrame(cc::Json frame) : ActionFrame(frame), _opacity(frame.byte(key)) {}

private:
    cc::ActionInterval* getLinearAction(float duration, const ActionFrame*) const override;
    std::uint8_t _opacity;
};

class ActionTintFrame : public ActionFrame {
public:
    static constexpr auto key = "colorr";
    explicit ActionTintFrame(cc::Json frame) : ActionFrame(frame), _color(frame.color(key, "colorg", "colorb")) {}

private:
    cc::ActionInterval* getLinearAction(float duration, const ActionFrame*) const override;
    cc::Color3B _color;
};

}
