#include "engine/skeleton/SkeletonAnimation.h"

#include "engine/base/Complaint.h"
#include "engine/skeleton/spAtlas.h"

namespace sp {

using Keep = cc::RefPtr<SkeletonAnimation>;   // keeps the node alive during calls of its listener, which may remove it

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
    _isPosed = true;
    Skeleton::update(delta);
    _state.update(delta * timeScale);
    _state.apply(getSkeleton());
    getSkeleton().updateWorldTransform();
}

/// Before the first update, draws the first pose of the animation, but then restores the old pose, because another
/// animation may be set until that update.
void SkeletonAnimation::draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated)
{
    if (_isPosed) return Skeleton::draw(renderer, transform, transformUpdated);
    spSkeleton& skeleton = getSkeleton();
    const auto bones = skeleton.bones;
    const auto slots = skeleton.slots;
    const auto drawOrder = skeleton.drawOrder;
    _state.show(skeleton);
    skeleton.updateWorldTransform();
    Skeleton::draw(renderer, transform, transformUpdated);
    std::ranges::copy(bones, skeleton.bones.begin());   // copied in place, because bones and slots point to each other
    std::ranges::copy(slots, skeleton.slots.begin());
    skeleton.drawOrder = drawOrder;
}

void SkeletonAnimation::setMix(const std::string& fromAnimation, const std::string& toAnimation, float duration)
{
    _mixes.setMixByName(fromAnimation, toAnimation, duration);
}

spTrackEntry* SkeletonAnimation::setAnimation(int trackIndex, const std::string& name, bool loop)
{
    const Keep keep(this);
    const spAnimation* animation = findAnimation(name);
    return animation ? _state.setAnimation(trackIndex, *animation, loop) : nullptr;
}

spTrackEntry* SkeletonAnimation::addAnimation(int trackIndex, const std::string& name, bool loop, float delay)
{
    const spAnimation* animation = findAnimation(name);
    return animation ? _state.addAnimation(trackIndex, *animation, loop, delay) : nullptr;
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
    _listener(this, trackIndex, type, event, loopCount);
}

const spAnimation* SkeletonAnimation::findAnimation(const std::string& name)
{
    const spAnimation* animation = getSkeleton().data.findAnimation(name);
    if (!animation) cc::complain("Sp: Animation not found: " + name);
    return animation;
}

}
