#pragma once

#include "engine/2d/sprite/SpriteFrame.h"
#include "engine/base/Value.h"

namespace cc {

/// A picture that an animation shows for some time.
class AnimationFrame : public Ref {
public:
    static AnimationFrame* create(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo = {});
    bool initWithSpriteFrame(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo = {});
    AnimationFrame* clone() const;   // with a sprite frame of its own

    SpriteFrame* getSpriteFrame() const { return _spriteFrame; }
    void setSpriteFrame(SpriteFrame* frame) { _spriteFrame = frame; }
    float getDelayUnits() const { return _delayUnits; }
    void setDelayUnits(float delayUnits) { _delayUnits = delayUnits; }
    const ValueMap& getUserInfo() const { return _userInfo; }   // for whoever listens to the animation
    void setUserInfo(const ValueMap& userInfo) { _userInfo = userInfo; }

private:
    RefPtr<SpriteFrame> _spriteFrame;
    float _delayUnits = 0;
    ValueMap _userInfo;
};

}
