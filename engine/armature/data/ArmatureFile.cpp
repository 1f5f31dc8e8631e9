#include "engine/armature/data/ArmatureFile.h"

#include "engine/base/Log.h"

#include <numbers>

namespace ccs {

void ArmatureFile::complain(const char* problem)
{
    if (!_hasComplained) cc::log("%s: %s", path.c_str(), problem);
    _hasComplained = true;
}

void ArmatureFile::addArmature(ArmatureData* armature)
{
    if (armature->hasTooManyBones()) complain("an armature has too many bones");
    else armatures.pushBack(armature);
}

void appendAfterDurations(MovementBoneData& track, FrameData* keyframe)
{
    keyframe->frameIndex = track.duration;
    track.duration = wholeFrames(track.duration + keyframe->duration);
    track.addFrameData(keyframe);
}

void closeTrack(MovementBoneData& track)
{
    if (track.frameList.empty()) return;
    const auto closing = cc::makeRef<FrameData>();
    closing->copy(track.frameList.back());
    closing->frameIndex = track.duration;
    track.addFrameData(closing);
}

void unwrapSkews(MovementBoneData& track)
{
    using std::numbers::pi;
    for (auto i = track.frameList.size() - 1; i > 0; --i) {
        for (auto skew : {&Pose::skewX, &Pose::skewY}) {
            float& before = track.frameList[i - 1]->*skew;
            const float step = track.frameList[i]->*skew - before;
            if (step < -pi) before -= 2 * pi;
            if (step > pi) before += 2 * pi;
        }
    }
}

}
