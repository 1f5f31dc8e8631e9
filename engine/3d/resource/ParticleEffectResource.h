#pragma once

#include "engine/3d/resource/Resource.h"

#include <array>

namespace H3D {

class XMLNode;

struct anchorPair {
    float percent = 0, value = 0;
};

/// One property of particles: its start value, and how it changes with the particle's age, from 0 at birth to 1 at
/// death.
struct ParticleChannel {
    enum Name {
        MoveVel,
        RotVel,
        Drag,   // how much of the emitter's velocity the particle inherits
        Size,
        ColR,
        ColG,
        ColB,
        ColA,
        TangSpeed,
        RadialSpeed,
        StretchScale,   // stored, but without effect
        ResistFactor,
        count
    };

    float at(float start, float age) const { return start * ((endRate - 1) * age + 1); }
    float colorAt(float start, float age) const;   // interpolates between the anchors, if `enabled` is set

    float startMin = 0, startMax = 0;
    float endRate = 0;   // value at death, as a multiple of the start value
    bool enabled = false;
    std::vector<anchorPair> anchors;
};

/// The lifetime, movement and look of an emitter's particles.
class ParticleEffectResource : public Resource {
public:
    static constexpr auto type = ResourceType::ParticleEffect;

    struct Settings {
        float lifeMin = 0, lifeMax = 0;
        bool randomRotation = false, moveToCenter = false;
        std::array<ParticleChannel, ParticleChannel::count> channels;
    };

    ParticleEffectResource(const std::string& name, int flags) : Resource(type, "ParticleEffect", name, flags) {}

    const Settings& getSettings() const { return _settings; }

    std::optional<int> getElemCount(int elem) const override;
    bool setElemParamI(const ElemParam& which, int value) override;
    std::optional<float> getElemParamF(const ElemParam& which) const override;
    bool setElemParamF(const ElemParam& which, float value) override;

private:
    bool parse(std::string_view data) override;
    void initDefault() override { _settings = {}; }
    void readChannel(const XMLNode& element);

    Settings _settings;
};

}
