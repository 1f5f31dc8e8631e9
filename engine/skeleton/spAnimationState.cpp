#include "engine/skeleton/spAnimationState.h"

#include <utility>

namespace sp {

namespace {

/// Limits the recursion of a listener that starts a new animation at every event.
constexpr int maxListenerDepth = 8;

/// Whether the entry has reached its end in the last step.
bool completes(const spTrackEntry& entry)
{
    if (entry.loop) return std::fmod(entry.lastTime, entry.endTime) > std::fmod(entry.time, entry.endTime);
    return entry.lastTime < entry.endTime && entry.endTime <= entry.time;
}

int loopCountOf(const spTrackEntry& entry)
{
    constexpr double maxLoops = 1e9;
    return entry.endTime > 0 ? int(std::clamp(entry.limit(entry.time) / entry.endTime, -maxLoops, maxLoops)) : 0;
}

}

void spAnimationState::update(float delta)
{
    for (auto& [index, track] : _tracks)
        if (track.current) advance(index, delta * timeScale);
}

void spAnimationState::apply(spSkeleton& skeleton)
{
    auto events = std::move(_events);   // moved out, because a listener may call this function again
    for (auto& [index, track] : _tracks) {
        const Entry entry = track.current;
        if (!entry) continue;
        events.clear();
        pose(*entry, skeleton, events);
        report(index, entry, events);
    }
    _events = std::move(events);
}

void spAnimationState::show(spSkeleton& skeleton)
{
    std::vector<const spEvent*> unreported;
    for (auto& [index, track] : _tracks)
        if (track.current) pose(*track.current, skeleton, unreported);
}

spTrackEntry* spAnimationState::setAnimation(int trackIndex, const spAnimation& animation, bool loop)
{
    if (trackIndex < 0) return nullptr;
    _tracks[trackIndex].queue.clear();
    const auto entry = std::make_shared<spTrackEntry>(&animation, loop);
    setCurrent(trackIndex, entry);
    return getCurrent(trackIndex) == entry.get() ? entry.get() : nullptr;
}

spTrackEntry* spAnimationState::addAnimation(int trackIndex, const spAnimation& animation, bool loop, float delay)
{
    if (trackIndex < 0) return nullptr;
    Track& track = _tracks[trackIndex];
    const auto entry = std::make_shared<spTrackEntry>(&animation, loop);
    const Entry last = track.queue.empty() ? track.current : track.queue.back();
    if (last) track.queue.push_back(entry);
    else track.current = entry;   // plays immediately, without a START event

    if (delay > 0) entry->delay = delay;
    else if (last) entry->delay = last->endTime - _data.getMix(*last->animation, animation) + delay;
    return entry.get();
}

spTrackEntry* spAnimationState::getCurrent(int trackIndex) const
{
    const auto track = _tracks.find(trackIndex);
    return track == _tracks.end() ? nullptr : track->second.current.get();
}

void spAnimationState::clearTrack(int trackIndex)
{
    if (!getCurrent(trackIndex)) return;
    Track& track = _tracks[trackIndex];
    const Entry entry = track.current;
    notifyEnd(trackIndex, *entry);
    if (track.current != entry) return;   // a listener has already set the next entry
    track.current = nullptr;
    track.queue.clear();
}

void spAnimationState::clearTracks()
{
    for (auto& [index, track] : _tracks) clearTrack(index);
}

void spAnimationState::advance(int trackIndex, float delta)
{
    Track& track = _tracks[trackIndex];
    spTrackEntry& entry = *track.current;
    delta *= entry.timeScale;
    entry.time += delta;
    if (entry.previous) {
        entry.previous->time += delta;
        entry.mixTime += delta;
    }

    if (track.queue.empty()) {
        if (!entry.loop && entry.lastTime >= entry.endTime) clearTrack(trackIndex);
    } else if (entry.lastTime >= track.queue.front()->delay) {
        const Entry next = track.queue.front();
        track.queue.pop_front();
        setCurrent(trackIndex, next);
    }
}

/// Applies the previous animation while it fades out, and blends the entry over it.
void spAnimationState::pose(spTrackEntry& entry, spSkeleton& skeleton, std::vector<const spEvent*>& events)
{
    float alpha = 1;
    if (const spTrackEntry* previous = entry.previous.get()) {
        const double time = previous->limit(previous->time);
        previous->animation->apply(skeleton, {time, time}, previous->loop);
        alpha = std::min(1.0f, entry.mixTime / entry.mixDuration);
        if (alpha == 1) entry.previous = nullptr;
    }
    entry.animation->apply(
        skeleton, {entry.limit(entry.lastTime), entry.limit(entry.time), alpha, &events}, entry.loop);
}

/// Reports the events of the last step.
void spAnimationState::report(int trackIndex, const Entry& entry, const std::vector<const spEvent*>& events)
{
    const bool isComplete = completes(*entry);
    entry->lastTime = entry->time;
    for (const spEvent* event : events) notify(trackIndex, *entry, spEventType::EVENT, event);
    if (isComplete && !entry->hasEnded) notify(trackIndex, *entry, spEventType::COMPLETE, nullptr, loopCountOf(*entry));
}

void spAnimationState::setCurrent(int trackIndex, const Entry& entry)
{
    Track& track = _tracks[trackIndex];
    if (const Entry outgoing = track.current) {
        outgoing->previous = nullptr;
        notifyEnd(trackIndex, *outgoing);   // if a listener sets an animation here, the entry replaces it below
        entry->mixDuration = _data.getMix(*outgoing->animation, *entry->animation);
        if (entry->mixDuration > 0) entry->previous = outgoing;
    }
    track.current = entry;
    notify(trackIndex, *entry, spEventType::START);
}

/// Sends END only once. The entry is still on its track during the call, so a listener that replaces it would otherwise
/// cause a second END.
void spAnimationState::notifyEnd(int trackIndex, spTrackEntry& entry)
{
    if (entry.hasEnded) return;
    entry.hasEnded = true;
    notify(trackIndex, entry, spEventType::END);
}

void spAnimationState::notify(
    int trackIndex, const spTrackEntry& entry, spEventType type, const spEvent* event, int loopCount)
{
    if (_listenerDepth == maxListenerDepth) return;
    ++_listenerDepth;
    entry.listener(trackIndex, type, event, loopCount);
    listener(trackIndex, type, event, loopCount);
    --_listenerDepth;
}

}
