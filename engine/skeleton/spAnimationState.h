#pragma once

#include "engine/skeleton/spAnimationStateData.h"

#include <deque>
#include <functional>
#include <memory>

namespace sp {

enum class spEventType { START, END, COMPLETE, EVENT };

/// Only an EVENT has an event, and only COMPLETE a count. It may call the state back, but must not destroy it.
using spAnimationStateListener = std::function<void(int trackIndex, spEventType, const spEvent*, int loopCount)>;

/// An animation on a track.
struct spTrackEntry {
    float limit(float moment) const { return loop ? moment : std::min(moment, endTime); }

    const spAnimation* animation;
    bool loop;
    float endTime = animation->duration;
    float delay = 0;   // it starts when the entry before it has played so long
    float time = 0, lastTime = -1;
    float timeScale = 1;
    spAnimationStateListener listener{};   // hears before that of the state

    std::shared_ptr<spTrackEntry> previous{};   // fades out beneath it
    float mixTime = 0, mixDuration = 0;
    bool hasEnded = false;
};

/// Plays animations on numbered tracks, a higher one over the lower ones. On each track, they fade into one another.
class spAnimationState {
public:
    explicit spAnimationState(const spAnimationStateData& data) : _data(data) {}

    void update(float delta);
    void apply(spSkeleton& skeleton);
    void show(spSkeleton& skeleton);   // the present moment; what happens in it is told when it is applied

    // An entry lives while it waits, plays or fades out. Null for a track below 0, or when a listener has replaced it.
    spTrackEntry* setAnimation(int trackIndex, const spAnimation& animation, bool loop);   // drops what waits
    /// A delay of 0 or less counts back from the moment at which the fade would end with the entry before it.
    spTrackEntry* addAnimation(int trackIndex, const spAnimation& animation, bool loop, float delay);
    spTrackEntry* getCurrent(int trackIndex) const;
    void clearTrack(int trackIndex);   // the skeleton stays in its pose
    void clearTracks();

    float timeScale = 1;
    spAnimationStateListener listener;

private:
    using Entry = std::shared_ptr<spTrackEntry>;   // whoever calls a listener holds the entry meanwhile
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
    std::map<int, Track> _tracks;          // none is ever erased, so that listeners can't disturb a walk over them
    std::vector<const spEvent*> _events;   // keeps its memory from frame to frame
    int _listenerDepth = 0;
};

}
