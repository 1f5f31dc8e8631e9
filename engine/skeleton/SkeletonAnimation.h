#pragma once

#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/spAnimationState.h"

namespace sp {

/// A skeleton that plays its animations while it is in a running scene.
class SkeletonAnimation : public Skeleton {
public:
    using Listener = cc::Callback<void(
        SkeletonAnimation* node, int trackIndex, spEventType type, const spEvent* event, int loopCount)>;

    static SkeletonAnimation* createWithFile(
        const std::string& skeletonDataFile, const std::string& atlasFile, float scale = 1);
    explicit SkeletonAnimation(std::shared_ptr<const SkeletonFiles> files);

    void update(float delta) override;
    using Skeleton::draw;
    void draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;

    /// Sets the duration of the cross-fade from one animation to another, in seconds.
    void setMix(const std::string& fromAnimation, const std::string& toAnimation, float duration);

    // See spAnimationState. These functions log an unknown animation and return null.
    /// Plays an animation now. Higher tracks override lower ones.
    spTrackEntry* setAnimation(int trackIndex, const std::string& name, bool loop);
    /// Plays an animation after the last one of the track has played for `delay` seconds, or has ended if `delay` is 0.
    spTrackEntry* addAnimation(int trackIndex, const std::string& name, bool loop, float delay = 0);
    spTrackEntry* getCurrent(int trackIndex) const { return _state.getCurrent(trackIndex); }
    void clearTrack(int trackIndex = 0);
    void clearTracks();

    void setAnimationListener(Listener listener);
    virtual void onAnimationStateEvent(int trackIndex, spEventType type, const spEvent* event, int loopCount);

private:
    const spAnimation* findAnimation(const std::string& name);

    spAnimationStateData _mixes;
    spAnimationState _state;
    Listener _listener;
    bool _isPosed = false;   // true after the first update
};

}
