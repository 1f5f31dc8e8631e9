#pragma once

#include "engine/3d/resource/MaterialResource.h"
#include "engine/3d/resource/ParticleEffectResource.h"
#include "engine/3d/scene/EmitterType.h"
#include "engine/3d/scene/SceneNode.h"

namespace H3D {

struct EmitterNodeTpl {
    static std::optional<EmitterNodeTpl> parse(const XMLNode& element);

    RefPtr<MaterialResource> material;
    RefPtr<ParticleEffectResource> effect;
    int maxCount = 0;
    int respawnCount = 0;   // number of births in each slot of the pool; negative for no limit
    float delay = 0, emissionRate = 0;
    float spreadAngle = 0;   // degrees
    Vec3f force{};           // a velocity that is added to that of all particles
    Vec3f accDirection{};
    float accSpeed = 0;
    EmitterType type{};
};

/// A pool of particles, which are thrown along the emitter's -z axis. They are in world coordinates, and move only in
/// `update`.
class EmitterNode : public SceneNode {
public:
    enum Param {
        MatResI = 700,
        PartEffResI,
        MaxCountI,
        RespawnCountI,
        ShapeI,
        DelayF,
        EmissionRateF,
        SpreadAngleF,
        ForceF3,
        AccSpeedF,
        AccDirectionF3
    };
    static constexpr int maxParticles = 100000, maxParticlesOfAll = 2000000;   // of one emitter, and of all together

    /// The particles' data for shaders. Dead particles are included, with a size of 0.
    struct Looks {
        std::vector<Vec3f> positions;
        std::vector<cc::Vec2> sizesAndRotations;
        std::vector<cc::Color4F> colors;
    };

    explicit EmitterNode(const EmitterNodeTpl& tpl);
    ~EmitterNode() override { s_particlesOfAll -= _particles.size(); }

    void update(float timeDelta);

    const MaterialResource* getMaterial() const { return _settings.material; }
    const Looks& getLooks() const { return _looks; }
    bool isAnyAlive(std::size_t first, std::size_t count) const;

    bool isRenderable() const override { return true; }
    std::optional<int> getParamI(int param) const override;
    bool setParamI(int param, int value) override;
    float* findParamF(int param, int compIdx) override;

private:
    using enum ParticleChannel::Name;

    struct ParticleData {
        bool isAlive() const { return life > 0; }

        float life = 0, lifeSpan = 0;   // remaining time, and total time
        float age = 0;                  // 0 at birth, 1 at death
        int births = 0;
        Vec3f direction, emitterVelocity, force, acceleration;
        Vec3f lastPosition;   // before the last step
        std::array<float, ParticleChannel::count> start{};
    };

    void onParamFSet(int param, int compIdx) override;
    void setMaxParticleCount(int count);
    void updateBudget(float dt);
    bool canSpawn(const ParticleData& slot) const;
    float calcSpacing() const;
    void createParticle(std::size_t i, const Vec3f& position, const Vec3f& emitterVelocity, float dt);
    void updateParticle(std::size_t i, float dt);
    float valueOf(ParticleChannel::Name channel, const ParticleData& particle) const;
    Vec3f fly(const ParticleData& particle, const Vec3f& from, float dt) const;

    EmitterNodeTpl _settings;
    std::vector<ParticleData> _particles;
    Looks _looks;
    float _budget = 0;    // births in this update
    float _savings = 0;   // fraction of a birth that is left for the next update
    std::optional<Vec3f> _lastPosition;

    static inline int s_particlesOfAll = 0;
};

}
