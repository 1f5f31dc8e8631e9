#pragma once

#include "engine/2d/particle/ParticleSystemQuad.h"

namespace cc {

enum class ParticlePreset { FIRE, FIREWORKS, SUN, GALAXY, FLOWER, METEOR, SPIRAL, EXPLOSION, SMOKE, SNOW, RAIN };

int getParticleCount(ParticlePreset preset);   // the default number of particles
void applyPreset(ParticleSystemQuad& system, ParticlePreset preset);

/// A ready-made effect of soft dots, at a suitable position in the window.
template<ParticlePreset preset> class PresetSystem : public ParticleSystemQuad {
public:
    static PresetSystem* create() { return createWithInit<PresetSystem>(); }
    static PresetSystem* createWithTotalParticles(int numberOfParticles)
    {
        return cc::create<PresetSystem>(
            [&](PresetSystem& system) { return system.initWithTotalParticles(numberOfParticles); });
    }
    bool init() override { return initWithTotalParticles(cc::getParticleCount(preset)); }
    bool initWithTotalParticles(int numberOfParticles) override
    {
        const bool fine = ParticleSystemQuad::initWithTotalParticles(numberOfParticles);
        if (fine) applyPreset(*this, preset);
        return fine;
    }
};

using ParticleFire = PresetSystem<ParticlePreset::FIRE>;
using ParticleFireworks = PresetSystem<ParticlePreset::FIREWORKS>;
using ParticleSun = PresetSystem<ParticlePreset::SUN>;
using ParticleGalaxy = PresetSystem<ParticlePreset::GALAXY>;
using ParticleFlower = PresetSystem<ParticlePreset::FLOWER>;
using ParticleMeteor = PresetSystem<ParticlePreset::METEOR>;
using ParticleSpiral = PresetSystem<ParticlePreset::SPIRAL>;
using ParticleExplosion = PresetSystem<ParticlePreset::EXPLOSION>;
using ParticleSmoke = PresetSystem<ParticlePreset::SMOKE>;
using ParticleSnow = PresetSystem<ParticlePreset::SNOW>;
using ParticleRain = PresetSystem<ParticlePreset::RAIN>;

}
