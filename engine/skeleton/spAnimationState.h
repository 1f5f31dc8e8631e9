#pragma once

#include "engine/base/Callback.h"
#include "engine/skeleton/spSkeletonData.h"

#include <deque>
#include <map>
#include <memory>

namespace sp {

/// How many seconds one animation takes to fade into another. Each direction has its own duration.
class spAnimationStateData {
public:
    explicit spAnimationStateData(const spSkeletonData& skeletonData) : _skeletonData(skeletonData) {}

    void setMix(const spAnimation& from, const spAnimation& to, float duration) { _mixes[{&from, &to}] = duration; }
    void setMixByName(std::string_view fromName, std::string_view toName, float duration)
    {
        const spAnimation *from = _skeletonData.findAnimation(fromName), *to = _skeletonData.findAnimation(toName);
        if (from && to) setMix(*from, *to, duration);
    }
    float getMix(const spAnimation& from, const spAnimation& to) const
    {
        const auto mix = _mixes.find({&from, &to});
        return mix == _mixes.end() ? defaultMix : mix->second;
    }

    float defaultMix = 0;

private:
    const spSkeletonData& _skeletonData;
    std::map<std::pair<const spAnimation*, const spAnimation*>, float> _mixes;
};

enum class spEventType { START, END, COMPLETE, EVENT };

/// The event is set only for EVENT, and loopCount only for COMPLETE. A listener may call the state's functions, but
/// must not destroy the state.
using spAnimationStateListener = cc::Callback<void(int trackIndex, spEventType, const spEvent*, int loopCount)>;

/// An animation on a track.
struct spTrackEntry {
    double limit(double moment) const { return loop ? moment : std::min<double>(moment, endTime); }

    const spAnimation* animation;
    bool loop;
    float endTime = animation->duration;
    float delay = 0;                  // the entry starts when the previous one has played for so many seconds
    double time = 0, lastTime = -1;   // a loop may play for days, and a float would then round each step
    float timeScale = 1;
    spAnimationStateListener listener{};   // called before the state's listener

    std::shared_ptr<spTrackEntry> previous{};   // the entry that fades out
    float mixTime = 0, mixDuration = 0;
    bool hasEnded = false;
};

/// Plays animations on numbered tracks. Higher tracks override lower ones. The animations of one track follow each
/// other with cross-fades.
class spAnimationState {
public:
    explicit spAnimationState(const spAnimationStateData& data) : _data(data) {}

    void update(float delta);
    void apply(spSkeleton& skeleton);
    /// Poses the skeleton at the current time, but doesn't report events. `apply` reports them later.
    void show(spSkeleton& skeleton);

    // An entry exists while it waits, plays or fades out. These functions return null for a negative track, or if a
    // listener has already replaced the entry.
    spTrackEntry* setAnimation(int trackIndex, const spAnimation& animation, bool loop);   // removes waiting entries
    /// With a delay of 0, the cross-fade ends together with the previous entry. A negative delay starts it earlier.
    spTrackEntry* addAnimation(int trackIndex, const spAnimation& animation, bool loop, float delay);
    spTrackEntry* getCurrent(int trackIndex) const;
    void clearTrack(int trackIndex);   // the skeleton keeps its pose
    void clearTracks();

    float timeScale = 1;
    spAnimationStateListener listener;

private:
    using Entry = std::shared_ptr<spTrackEntry>;   // shared, so that an entry survives the calls of its listeners
    struct Track {
        Entry current;
        std::deque<Entry> queue;
    };

    void advance(int trackIndex, float delta);
    void pose(spTrackEntry& entry, spSkeleton& skeleton, std::vector<const spEvent*>& events);
    void report(int trackIndex, const Entry& entry, const std::vector<const spEvent*>& events);
    void setCurrent(int trackIndex, const Entry& entry);
    void notifyEnd(int trackIndex, spTrackEntry& entry);
    void notify(
        int trackIndex, const spTrackEntry& entry, spEventType type, const spEvent* = nullptr, int loopCount = 0);

    const spAnimationStateData& _data;
    std::map<int, Track> _tracks;          // entries are never erased, so that listeners can't disturb an iteration
    std::vector<const spEvent*> _events;   // a member, so that its memory is reused in each frame
    int _listenerDepth = 0;
};

}
