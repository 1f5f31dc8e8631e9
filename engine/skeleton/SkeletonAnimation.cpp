#include "engine/skeleton/SkeletonAnimation.h"

#include "engine/base/Complaint.h"
#include "engine/skeleton/spAtlas.h"

namespace sp {

using Keep = cc::RefPtr<SkeletonAnimation>;   // wherever the listener may be called: it may remove the node

SkeletonAnimation* SkeletonAnimation::createWithFile(
    const std::string& skeletonDataFile, const std::string& atlasFile, float scale)
{
    auto files = SkeletonFiles::read(skeletonDataFile, atlasFile, scale);
    return files ? cc::autoreleased<SkeletonAnimation>(std::move(files)) : nullptr;
}

SkeletonAnimation::SkeletonAnimation(std::shared_ptr<const SkeletonFiles> files)
    : Skeleton(std::move(files)), _mixes(getSkeleton().data), _state(_mixes)
{
    _state.listener = std::bind_front(&SkeletonAnimation::onAnimationStateEvent, this);
}

void SkeletonAnimation::update(float delta)
{
    const Keep keep(this);
    Skeleton::update(delta);
    _state.update(delta * timeScale);
    _state.apply(getSkeleton());
    getSkeleton().updateWorldTransform();
}

void SkeletonAnimation::setMix(const std::string& fromAnimation, const std::string& toAnimation, float duration)
{
    _mixes.setMixByName(fromAnimation, toAnimation, duration);
}

spTrackEntry* SkeletonAnimation::setAnimation(int trackIndex, const std::string& name, bool loop)
{
    return enter(trackIndex, name,
        [&](const spAnimation& animation) { return _state.setAnimation(trackIndex, animation, loop); });
}

spTrackEntry* SkeletonAnimation::addAnimation(int trackIndex, const std::string& name, bool loop, float delay)
{
    return enter(trackIndex, name,
        [&](const spAnimation& animation) { return _state.addAnimation(trackIndex, animation, loop, delay); });
}

void SkeletonAnimation::clearTrack(int trackIndex)
{
    const Keep keep(this);
    _state.clearTrack(trackIndex);
}

void SkeletonAnimation::clearTracks()
{
    const Keep keep(this);
    _state.clearTracks();
}

void SkeletonAnimation::setAnimationListener(Listener listener) { _listener = std::move(listener); }

void SkeletonAnimation::onAnimationStateEvent(int trackIndex, spEventType type, const spEvent* event, int loopCount)
{
    if (const Listener listener = _listener) listener(this, trackIndex, type, event, loopCount);   // it may be replaced
}

/// Where no update has shown the track yet, its beginning is seen at once: it may be drawn before the next one.
spTrackEntry* SkeletonAnimation::enter(int trackIndex, const std::string& name, auto&& takeIntoTrack)
{
    const Keep keep(this);
    const spAnimation* animation = getSkeleton().data.findAnimation(name);
    if (!animation) return cc::complain("Sp: Animation not found: " + name), nullptr;
    const spTrackEntry* before = getCurrent(trackIndex);
    const bool wasSeen = before && before->lastTime >= 0;
    spTrackEntry* entry = takeIntoTrack(*animation);
    if (wasSeen) return entry;
    _state.show(getSkeleton());
    getSkeleton().updateWorldTransform();
    return entry;
}

}
