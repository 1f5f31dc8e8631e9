#include "engine/2d/particle/EmitterSettings.h"

namespace cc {

namespace {

using S = EmitterSettings;
using enum S::Mode;

constexpr EmitterProperty properties[] = {
    {"emitterMode", "", &S::emitterMode},   // must be the first, because it decides which of the others apply
    {"positionType", "", &S::positionType},
    {"duration", "duration", &S::duration},
    {"emissionRate", "", &S::emissionRate},
    {"life", "particleLifespan", &S::life},
    {"sourcePosition", "", &S::sourcePosition},
    {"posVar", "sourcePositionVariance", &S::posVar},
    {"angle", "angle", &S::angle},
    {"startSize", "startParticleSize", &S::startSize},
    {"endSize", "finishParticleSize", &S::endSize},
    {"startStretchY", "startParticleStretchY", &S::startStretchY},
    {"endStretchY", "startParticleStretchY", &S::endStretchY},   // files have no separate value for the end
    {"startSpin", "rotationStart", &S::startSpin},
    {"endSpin", "rotationEnd", &S::endSpin},
    {"offsetSpin", "rotationOffset", &S::offsetSpin},
    {"startColor", "startColor", &S::startColor},
    {"useMidColor1", "useMidColor1", &S::useMidColor1},
    {"useMidColor2", "useMidColor2", &S::useMidColor2},
    {"useMidColor3", "useMidColor3", &S::useMidColor3},
    {"midColorPercent1", "midColorPercent1", &S::midColorPercent1},
    {"midColorPercent2", "midColorPercent2", &S::midColorPercent2},
    {"midColorPercent3", "midColorPercent3", &S::midColorPercent3},
    {"midColor1", "midColor1", &S::midColor1},
    {"midColor2", "midColor2", &S::midColor2},
    {"midColor3", "midColor3", &S::midColor3},
    {"endColor", "finishColor", &S::endColor},
    {"amplitudeX", "amplitudeX", &S::amplitudeX},
    {"periodX", "periodX", &S::periodX},
    {"amplitudeXEx", "amplitudeXEx", &S::amplitudeXEx},
    {"periodXEx", "periodXEx", &S::periodXEx},
    {"amplitudeY", "amplitudeY", &S::amplitudeY},
    {"periodY", "periodY", &S::periodY},
    {"amplitudeYEx", "amplitudeYEx", &S::amplitudeYEx},
    {"periodYEx", "periodYEx", &S::periodYEx},
    {"gravity", "gravity", &S::gravity, GRAVITY},
    {"speed", "speed", &S::speed, GRAVITY},
    {"radialAccel", "radialAcceleration", &S::radialAccel, GRAVITY, "radialAccelVariance"},
    {"tangentialAccel", "tangentialAcceleration", &S::tangentialAccel, GRAVITY, "tangentialAccelVariance"},
    {"rotationIsDir", "rotationIsDir", &S::rotationIsDir, GRAVITY},
    {"startRadius", "maxRadius", &S::startRadius, RADIUS},
    {"endRadius", "minRadius", &S::endRadius, RADIUS},
    {"rotatePerSecond", "rotatePerSecond", &S::rotatePerSecond, RADIUS},
    {"accumulateTime", "", &S::accumulateTime},
    {"accumulateDelta", "", &S::accumulateDelta},
    {"playFullEffect", "", &S::playFullEffect},
};

}

constinit const std::span<const EmitterProperty> emitterProperties = properties;

}
