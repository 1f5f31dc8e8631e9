#pragma once

#include "engine/math/Color.h"

#include <optional>
#include <span>
#include <string_view>
#include <variant>

namespace cc {

/// Gives each new particle a random value, which differs from the mean by the variance at most.
template<class T> struct Range {
    T mean{}, variance{};
};

/// How an emitter creates particles, and how they move and change. Distances are in points, times in seconds, angles in
/// degrees.
struct EmitterSettings {
    enum class Mode { GRAVITY, RADIUS };   // particles fly under forces, or circle around the emitter
    /// Particles stay in the scene, stay in the parent, or move with the emitter.
    enum class PositionType { FREE, RELATIVE, GROUPED };
    /// Special values: `endless` for `duration`, `sameAsStart` for `endSize` and `endRadius`.
    static constexpr float endless = -1, sameAsStart = -1;

    Mode emitterMode = Mode::GRAVITY;
    PositionType positionType = PositionType::FREE;
    float duration = 0;
    float emissionRate = 0;   // particles per second
    Range<float> life{};

    Vec2 sourcePosition{}, posVar{};
    Range<float> angle{};

    Range<float> startSize{}, endSize{};
    Range<float> startStretchY{1, 0}, endStretchY{1, 0};   // height divided by width
    Range<float> startSpin{}, endSpin{}, offsetSpin{};     // offsetSpin is added to the other two

    Range<Color4F> startColor{};
    bool useMidColor1 = false, useMidColor2 = false, useMidColor3 = false;
    /// Fractions of the life, from 0 to 1.
    float midColorPercent1 = 0.25f, midColorPercent2 = 0.5f, midColorPercent3 = 0.75f;
    Range<Color4F> midColor1{}, midColor2{}, midColor3{};
    Range<Color4F> endColor{};

    // Oscillations around the position of a particle: two for each axis.
    Range<float> amplitudeX{}, periodX{1, 0}, amplitudeXEx{}, periodXEx{1, 0};
    Range<float> amplitudeY{}, periodY{1, 0}, amplitudeYEx{}, periodYEx{1, 0};

    // Gravity mode
    Vec2 gravity{};
    Range<float> speed{}, radialAccel{}, tangentialAccel{};
    bool rotationIsDir = false;   // new particles are rotated to their direction of flight

    // Radius mode
    Range<float> startRadius{}, endRadius{};
    Range<float> rotatePerSecond{};

    float accumulateTime = 0, accumulateDelta = 0.1f;   // simulated, in these steps, before the first frame
    bool playFullEffect = false;                        // the engine only stores this value, for scripts

    // Effect editors disagree about the direction of the y axis.
    bool movesBackwards = false;    // gravity mode: particles move against their direction
    bool circlesMirrored = false;   // radius mode: upside down
};

/// Connects a setting with its names in scripts, particle files and scene files.
struct EmitterProperty {
    std::string_view name;      // "life" stands for getLife and getLifeVar, and their setters
    std::string_view fileKey;   // empty if files don't contain it; for the variance, "Variance" is added
    std::variant<bool EmitterSettings::*, float EmitterSettings::*, Vec2 EmitterSettings::*,
        EmitterSettings::Mode EmitterSettings::*, EmitterSettings::PositionType EmitterSettings::*,
        Range<float> EmitterSettings::*, Range<Color4F> EmitterSettings::*>
        member;
    std::optional<EmitterSettings::Mode> onlyIn = {};   // to be ignored in files of the other mode
    std::string_view varianceKey = {};                  // if it isn't fileKey + "Variance"
};
extern const std::span<const EmitterProperty> emitterProperties;

}
