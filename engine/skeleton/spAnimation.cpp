#include "engine/skeleton/spAnimation.h"

#include <algorithm>

namespace sp {

void spAnimation::addTimeline(spTimeline timeline)
{
    const auto endOf = [](auto& kind) { return kind.frames.empty() ? 0 : kind.frames.back().time; };
    duration = std::max(duration, std::visit(endOf, timeline));
    timelines.push_back(std::move(timeline));
}

void spAnimation::apply(spSkeleton& skeleton, Step step, bool loop) const
{
    if (loop && duration > 0) {
        step.time = std::fmod(step.time, duration);
        // lastTime is below 0 in the first step. Keep that, because otherwise an event at time 0 would be skipped.
        if (step.lastTime > 0) step.lastTime = std::fmod(step.lastTime, duration);
    }
    for (const spTimeline& timeline : timelines) std::visit([&](auto& kind) { kind.apply(skeleton, step); }, timeline);
}

}
