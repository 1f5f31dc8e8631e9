#pragma once

#include "engine/base/Value.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace cc {

/// One frame of an animation, with its duration in delay units.
class AnimationFrame : public Ref {
public:
    static AnimationFrame* create(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo = {});
    bool initWithSpriteFrame(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo = {});
    AnimationFrame* clone() const;   // also copies the sprite frame

    SpriteFrame* getSpriteFrame() const { return _spriteFrame; }
    void setSpriteFrame(SpriteFrame* frame) { _spriteFrame = frame; }
    float getDelayUnits() const { return _delayUnits; }
    void setDelayUnits(float delayUnits) { _delayUnits = delayUnits; }
    const ValueMap& getUserInfo() const { return _userInfo; }   // sent to listeners when the frame is shown
    void setUserInfo(const ValueMap& userInfo) { _userInfo = userInfo; }

private:
    RefPtr<SpriteFrame> _spriteFrame;
    float _delayUnits = 0;
    ValueMap _userInfo;
};

}
