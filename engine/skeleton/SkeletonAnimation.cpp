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
    const Keep keep(this);
    const spAnimation* animation = findAnimation(name);
    if (!animation) return nullptr;
    const bool wasSeen = isSeen(trackIndex);
    spTrackEntry* entry = _state.setAnimation(trackIndex, *animation, loop);
    if (!wasSeen) showBeginning();
    return entry;
}

spTrackEntry* SkeletonAnimation::addAnimation(int trackIndex, const std::string& name, bool loop, float delay)
{
    const spAnimation* animation = findAnimation(name);
    if (!animation) return nullptr;
    const bool wasSeen = isSeen(trackIndex);
    spTrackEntry* entry = _state.addAnimation(trackIndex, *animation, loop, delay);
    if (!wasSeen) showBeginning();
    return entry;
}

/// Whether there is an animation that an update has shown.
bool SkeletonAnimation::isSeen(int trackIndex) const
{
    const spTrackEntry* entry = getCurrent(trackIndex);
    return entry && entry->lastTime >= 0;
}

/// It may be drawn before its next update.
void SkeletonAnimation::showBeginning()
{
    _state.show(getSkeleton());
    getSkeleton().updateWorldTransform();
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

const spAnimation* SkeletonAnimation::findAnimation(const std::string& name)
{
    const spAnimation* animation = getSkeleton().data.findAnimation(name);
    if (!animation) cc::complain("Sp: Animation not found: " + name);
    return animation;
}

}
