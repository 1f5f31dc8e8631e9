// The actions that only timelines need.
#pragma once

#include "engine/scene/action/ActionEase.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace ccb {

/// Sets the sprite frame of a sprite. Does nothing if the frame is null, or if the node isn't a sprite.
class CCBSetSpriteFrame : public cc::ActionInstant {
public:
    static CCBSetSpriteFrame* create(cc::SpriteFrame* frame) { return cc::autoreleased<CCBSetSpriteFrame>(frame); }
    explicit CCBSetSpriteFrame(cc::SpriteFrame* frame) : _frame(frame) {}
    CCBSetSpriteFrame* clone() const override { return create(_frame); }

    static void show(cc::Node& node, cc::SpriteFrame* frame);   // sets it immediately

protected:
    void act() override { show(*_target, _frame); }

private:
    cc::RefPtr<cc::SpriteFrame> _frame;
};

/// Plays a sound once. Ignores the editor's settings for pitch, pan and gain, because games are tuned to sounds without
/// them.
class CCBSoundEffect : public cc::ActionInstant {
public:
    static CCBSoundEffect* actionWithSoundFile(const std::string& file, float /*pitch*/, float /*pan*/, float /*gain*/)
    {
        return cc::autoreleased<CCBSoundEffect>(file);
    }
    explicit CCBSoundEffect(std::string file) : _file(std::move(file)) {}
    CCBSoundEffect* clone() const override { return cc::autoreleased<CCBSoundEffect>(_file); }

protected:
    void act() override;

private:
    std::string _file;
};

/// Rotates to an angle by the difference of the numbers, not by the shorter rotation: from 350 to 10 degrees, it turns
/// back by 340 degrees.
template<float (cc::Node::*getAngle)() const, void (cc::Node::*setAngle)(float)>
class TurnTo : public cc::PropertyAction {
public:
    static TurnTo* create(float duration, float angle) { return cc::autoreleased<TurnTo>(duration, angle); }
    TurnTo(float duration, float angle) : PropertyAction(duration, turn, to, {angle}) {}
    TurnTo* clone() const override { return cc::autoreleased<TurnTo>(*this); }

private:
    static constexpr Property turn{[](const cc::Node& node) { return Numbers{(node.*getAngle)()}; },
        [](cc::Node& node, const Numbers& numbers) { (node.*setAngle)(numbers[0]); }};
};
using CCBRotateTo = TurnTo<&cc::Node::getRotation, &cc::Node::setRotation>;
using CCBRotateXTo = TurnTo<&cc::Node::getRotationSkewX, &cc::Node::setRotationSkewX>;
using CCBRotateYTo = TurnTo<&cc::Node::getRotationSkewY, &cc::Node::setRotationSkewY>;

/// Holds another action at its start, and jumps to its end when the time is over.
class CCBEaseInstant : public cc::ActionEase {
public:
    static CCBEaseInstant* create(cc::ActionInterval* action) { return cc::createWithInit<CCBEaseInstant>(action); }
    bool init(cc::ActionInterval* action) { return initWithAction(action); }
    CCBEaseInstant* clone() const override { return cc::autoreleased<CCBEaseInstant>(*this); }
    CCBEaseInstant* reverse() const override { return create(getInnerAction()->reverse()); }

protected:
    float bend(float time) const override { return time < 1 ? 0 : 1; }
};

}
