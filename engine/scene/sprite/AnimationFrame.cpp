#include "engine/scene/sprite/AnimationFrame.h"

namespace cc {

AnimationFrame* AnimationFrame::create(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo)
{
    return cc::create<AnimationFrame>(
        [&](AnimationFrame& frame) { return frame.initWithSpriteFrame(spriteFrame, delayUnits, userInfo); });
}

bool AnimationFrame::initWithSpriteFrame(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo)
{
    _spriteFrame = spriteFrame;
    _delayUnits = delayUnits;
    _userInfo = userInfo;
    return true;
}

AnimationFrame* AnimationFrame::clone() const
{
    return create(_spriteFrame ? _spriteFrame->clone() : nullptr, _delayUnits, _userInfo);
}

}
