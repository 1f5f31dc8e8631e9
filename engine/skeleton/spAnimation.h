#pragma once

#include "engine/skeleton/spTimeline.h"

namespace sp {

/// Timelines that play together. Playing doesn't change an animation, so any number of skeletons can share it.
struct spAnimation {
    void addTimeline(spTimeline timeline);
    void apply(spSkeleton& skeleton, Step step, bool loop) const;

    std::string name;
    float duration = 0;   // the time of its last key
    std::vector<spTimeline> timelines{};
};

}
