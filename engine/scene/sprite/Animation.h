#pragma once

#include "engine/base/Value.h"
#include "engine/base/Vector.h"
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

/// A sequence of sprite frames and their durations. The action Animate plays it on a sprite.
class Animation : public Ref {
public:
    static Animation* create();
    static Animation* create(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops = 1);
    static Animation* createWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay = 0, unsigned loops = 1);
    bool initWithAnimationFrames(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops);
    bool initWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay = 0, unsigned loops = 1);
    Animation* clone() const;   // the copy shares the frame objects

    void addSpriteFrame(SpriteFrame* frame);   // adds a frame that is shown for one delay unit
    void addSpriteFrameWithFile(const std::string& filename);
    void addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect);
    const Vector<AnimationFrame*>& getFrames() const { return _frames; }
    void setFrames(const Vector<AnimationFrame*>& frames) { _frames = frames; }

    float getTotalDelayUnits() const;
    float getDelayPerUnit() const { return _delayPerUnit; }
    void setDelayPerUnit(float seconds) { _delayPerUnit = seconds; }
    float getDuration() const { return getTotalDelayUnits() * _delayPerUnit; }
    unsigned getLoops() const { return _loops; }
    void setLoops(unsigned loops) { _loops = loops; }
    /// Whether the sprite gets back its former frame when the animation ends.
    bool getRestoreOriginalFrame() const { return _restoreOriginalFrame; }
    void setRestoreOriginalFrame(bool restore) { _restoreOriginalFrame = restore; }

private:
    Vector<AnimationFrame*> _frames;
    float _delayPerUnit = 0;
    unsigned _loops = 1;
    bool _restoreOriginalFrame = false;
};

}
