#include "engine/scene/action/Animate.h"

#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/sprite/Sprite.h"

#include <algorithm>

namespace cc {

Animate* Animate::reverse() const
{
    auto frames = _animation->getFrames();
    frames.reorder([](auto& list) { std::ranges::reverse(list); });
    auto* animation = Animation::create(frames, _animation->getDelayPerUnit(), _animation->getLoops());
    animation->setRestoreOriginalFrame(_animation->getRestoreOriginalFrame());
    return create(animation);
}

void Animate::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    auto* sprite = dynamic_cast<Sprite*>(target);
    _originalFrame = sprite && _animation->getRestoreOriginalFrame() ? sprite->getSpriteFrame() : nullptr;
    _shown = -1;
    _isPlaying = false;
    if (!_originalFrame) return;
    for (const Animate* other : Running<Animate>::on(target))
        if (other->_isPlaying) _originalFrame = other->_originalFrame;
    _running.begin(target, this);
}

void Animate::stop()
{
    _running.end();
    ActionInterval::stop();
}

void Animate::update(float time)
{
    auto* sprite = dynamic_cast<Sprite*>(_target.get());
    const RefPtr animation(_animation);   // a copy, because a listener may set another animation
    const auto& frames = animation->getFrames();
    if (!sprite || frames.empty()) return;
    const auto next = frameAt(time);
    if (next != _shown) sprite->setSpriteFrame(frames[next % frames.size()]->getSpriteFrame());
    _isPlaying = time < 1;
    if (!_isPlaying && _originalFrame) sprite->setSpriteFrame(_originalFrame);

    // Send the events of skipped frames, too, but of one loop at most.
    const auto first = std::max(_shown + 1, next - frames.size() + 1);
    _shown = next;
    for (auto i = first; i <= next && _target && !frames.empty(); ++i) {
        const RefPtr<AnimationFrame> frame(frames[i % frames.size()]);
        if (frame->getUserInfo().empty()) continue;
        DisplayedFrame displayed{_target, &frame->getUserInfo()};
        _target->getEventDispatcher()->dispatchCustomEvent(EVENT_FRAME_DISPLAYED, &displayed);
    }
}

void Animate::setAnimation(Animation* animation)
{
    if (!animation) return;
    _animation = animation;
    initWithDuration(animation->getDuration() * animation->getLoops());
}

std::int64_t Animate::frameAt(float time) const
{
    const auto& frames = _animation->getFrames();
    const std::int64_t lastLoop = std::max(_animation->getLoops(), 1u) - 1;
    const double now = std::min(std::max(0.0f, time), 1.0f) * double(lastLoop + 1);   // in loops; 0 for NaN
    const auto loop = std::min(std::int64_t(now), lastLoop);
    double units = (now - loop) * _animation->getTotalDelayUnits();
    std::ptrdiff_t frame = 0;
    while (frame + 1 < frames.size() && units >= frames[frame]->getDelayUnits())
        units -= frames[frame++]->getDelayUnits();
    return loop * frames.size() + frame;
}

}
