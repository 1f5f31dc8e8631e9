#pragma once

#include "engine/skeleton/spSkeletonData.h"

#include <map>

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

}
