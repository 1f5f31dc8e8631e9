#pragma once

#include "engine/skeleton/spTimeline.h"

namespace sp {

/// Timelines that play together. It is never changed by playing, so it may pose any number of skeletons.
struct spAnimation {
    void addTimeline(spTimeline timeline);
    void apply(spSkeleton& skeleton, Step step, bool loop) const;

    std::string name;
    float duration = 0;   // the time of its last key
    std::vector<spTimeline> timelines{};
};

}
