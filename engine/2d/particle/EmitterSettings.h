#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vec.h"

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
/// degrees. The comments behind the settings are also the reference for authors of games.
struct EmitterSettings {
    enum class Mode { GRAVITY, RADIUS };
    enum class PositionType { FREE, RELATIVE, GROUPED };
    /// Special values: `endless` for `duration`, `sameAsStart` for `endSize` and `endRadius`.
    static constexpr float endless = -1, sameAsStart = -1;

    Mode emitterMode = Mode::GRAVITY;                 // particles fly under forces, or circle around the emitter
    PositionType positionType = PositionType::FREE;   // they stay in the scene or the parent, or move with the emitter
    float duration = 0;                               // of the emission; -1 for an endless one
    float emissionRate = 0;                           // particles per second
    Range<float> life{};                              // of each particle

    Vec2 sourcePosition{};   // of new particles, relative to the emitter
    Vec2 posVar{};           // variance of the source position
    Range<float> angle{};    // direction of new particles: 0 is right, 90 is up; in radius mode, 0 is left, 90 is down

    Range<float> startSize{};   // width of a new particle
    Range<float> endSize{};     // width at the end of the life; -1 for the same as at the start
    Range<float> startStretchY{1, 0}, endStretchY{1, 0};   // height divided by width
    Range<float> startSpin{}, endSpin{};                   // rotation of the picture, clockwise
    Range<float> offsetSpin{};                             // added to the spin at the start and at the end

    Range<Color4F> startColor{};                                             // of a new particle
    bool useMidColor1 = false, useMidColor2 = false, useMidColor3 = false;   // whether midColor1 to 3 are used
    float midColorPercent1 = 0.25f;   // part of the life after which particles have midColor1, from 0 to 1
    float midColorPercent2 = 0.5f;    // part of the life after which particles have midColor2, from 0 to 1
    float midColorPercent3 = 0.75f;   // part of the life after which particles have midColor3, from 0 to 1
    Range<Color4F> midColor1{}, midColor2{}, midColor3{};   // between startColor and endColor
    Range<Color4F> endColor{};                              // at the end of the life

    Range<float> amplitudeX{}, periodX{1, 0};       // of a horizontal oscillation
    Range<float> amplitudeXEx{}, periodXEx{1, 0};   // of a second horizontal oscillation
    Range<float> amplitudeY{}, periodY{1, 0};       // of a vertical oscillation
    Range<float> amplitudeYEx{}, periodYEx{1, 0};   // of a second vertical oscillation

    Vec2 gravity{};                   // in gravity mode: acceleration of all particles
    Range<float> speed{};             // in gravity mode: speed of new particles
    Range<float> radialAccel{};       // in gravity mode: acceleration away from the emitter
    Range<float> tangentialAccel{};   // in gravity mode: acceleration around the emitter, counter-clockwise
    bool rotationIsDir = false;       // in gravity mode: new particles are rotated to their direction of flight

    Range<float> startRadius{};   // in radius mode: distance of new particles from the emitter
    Range<float> endRadius{};     // in radius mode: distance at the end of the life; -1 for the same as at the start
    Range<float> rotatePerSecond{};   // in radius mode: angle by which particles circle in a second, counter-clockwise

    float accumulateTime = 0;       // simulated before the first frame
    float accumulateDelta = 0.1f;   // length of the steps of this simulation
    bool playFullEffect = false;    // the engine only stores this value, for scripts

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
