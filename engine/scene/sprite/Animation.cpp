#include "engine/scene/sprite/Animation.h"

#include "engine/renderer/texture/TextureCache.h"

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

Animation* Animation::create() { return createWithSpriteFrames({}); }

Animation* Animation::create(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops)
{
    return cc::create<Animation>(
        [&](Animation& animation) { return animation.initWithAnimationFrames(frames, delayPerUnit, loops); });
}

Animation* Animation::createWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay, unsigned loops)
{
    return cc::create<Animation>(
        [&](Animation& animation) { return animation.initWithSpriteFrames(frames, delay, loops); });
}

bool Animation::initWithAnimationFrames(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops)
{
    _frames = frames;
    _delayPerUnit = delayPerUnit;
    _loops = loops;
    return true;
}

bool Animation::initWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay, unsigned loops)
{
    initWithAnimationFrames({}, delay, loops);
    for (SpriteFrame* frame : frames) addSpriteFrame(frame);
    return true;
}

Animation* Animation::clone() const
{
    auto* animation = create(_frames, _delayPerUnit, _loops);
    animation->setRestoreOriginalFrame(_restoreOriginalFrame);
    return animation;
}

void Animation::addSpriteFrame(SpriteFrame* frame) { _frames.pushBack(AnimationFrame::create(frame, 1)); }

void Animation::addSpriteFrameWithFile(const std::string& filename)
{
    if (auto* texture = TextureCache::getInstance()->addImage(filename))
        addSpriteFrameWithTexture(texture, {Vec2::ZERO, texture->getContentSize()});
}

void Animation::addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect)
{
    addSpriteFrame(SpriteFrame::createWithTexture(texture, rect));
}

float Animation::getTotalDelayUnits() const
{
    float units = 0;
    for (AnimationFrame* frame : _frames) units += frame->getDelayUnits();
    return units;
}

}
