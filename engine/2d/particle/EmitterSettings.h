#pragma once

#include "engine/math/Color.h"

#include <optional>
#include <span>
#include <string_view>
#include <variant>

namespace cc {

/// What new particles get: each a value of its own, at most the variance away from the mean.
template<class T> struct Range {
    T mean{}, variance{};
};

/// How an emitter makes particles, and what becomes of them. Distances are in points, times in seconds, angles in
/// degrees.
struct EmitterSettings {
    enum class Mode { GRAVITY, RADIUS };                     // particles fly under forces, or circle around the emitter
    enum class PositionType { FREE, RELATIVE, GROUPED };     // they stay in the scene, in its parent, or move with it
    static constexpr float endless = -1, sameAsStart = -1;   // a duration; an end size or end radius

    Mode emitterMode = Mode::GRAVITY;
    PositionType positionType = PositionType::FREE;
    float duration = 0;
    float emissionRate = 0;   // particles a second
    Range<float> life{};

    Vec2 sourcePosition{}, posVar{};
    Range<float> angle{};

    Range<float> startSize{}, endSize{};
    Range<float> startStretchY{1, 0}, endStretchY{1, 0};   // height to width
    Range<float> startSpin{}, endSpin{}, offsetSpin{};     // the offset counts for both

    Range<Color4F> startColor{};
    bool useMidColor1 = false, useMidColor2 = false, useMidColor3 = false;
    float midColorPercent1 = 0.25f, midColorPercent2 = 0.5f, midColorPercent3 = 0.75f;   // of the life, as fractions
    Range<Color4F> midColor1{}, midColor2{}, midColor3{};
    Range<Color4F> endColor{};

    // A particle swings around its place: twice along each axis.
    Range<float> amplitudeX{}, periodX{1, 0}, amplitudeXEx{}, periodXEx{1, 0};
    Range<float> amplitudeY{}, periodY{1, 0}, amplitudeYEx{}, periodYEx{1, 0};

    // Gravity mode
    Vec2 gravity{};
    Range<float> speed{}, radialAccel{}, tangentialAccel{};
    bool rotationIsDir = false;   // particles start turned to where they fly

    // Radius mode
    Range<float> startRadius{}, endRadius{};
    Range<float> rotatePerSecond{};

    float accumulateTime = 0, accumulateDelta = 0.1f;   // runs so long, in such steps, before it is first seen
    bool playFullEffect = false;                        // only kept for scripts

    // Editors don't agree on where up is.
    bool movesBackwards = false;    // gravity mode: against the direction of flight
    bool circlesMirrored = false;   // radius mode: upside down
};

/// One of the settings as scripts, particle files and scene files know it.
struct EmitterProperty {
    std::string_view name;      // "life" is read by getLife and getLifeVar
    std::string_view fileKey;   // empty: not in files; the variance is under fileKey + "Variance"
    std::variant<bool EmitterSettings::*, float EmitterSettings::*, Vec2 EmitterSettings::*,
        EmitterSettings::Mode EmitterSettings::*, EmitterSettings::PositionType EmitterSettings::*,
        Range<float> EmitterSettings::*, Range<Color4F> EmitterSettings::*>
        member;
    std::optional<EmitterSettings::Mode> onlyIn = {};   // files of the other mode have it too, but don't mean it
    std::string_view varianceKey = {};                  // where it is another one
};
extern const std::span<const EmitterProperty> emitterProperties;

}
