#include "engine/armature/data/AnimationData.h"

#include <cmath>

namespace ccs {

int wholeFrames(float frames)
{
    constexpr float limit = 1 << 24;   // a float counts exactly up to here
    return std::isnan(frames) ? 0 : int(std::clamp(frames, -limit, limit));
}

void FrameData::copy(const BaseData* other)
{
    BaseData::copy(other);
    auto* frame = dynamic_cast<const FrameData*>(other);
    if (!frame) return;
    duration = frame->duration;
    tweenEasing = frame->tweenEasing;
    easingParams = frame->easingParams;
    isTween = frame->isTween;
    displayIndex = frame->displayIndex;
    blendFunc = frame->blendFunc;
}

void AnimationData::addMovement(MovementData* movement)
{
    movementDataMap.insert(movement->name, movement);
    movementNames.push_back(movement->name);
}

}
