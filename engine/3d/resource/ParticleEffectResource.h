#pragma once

#include "engine/3d/resource/Resource.h"

#include <array>

namespace H3D {

class XMLNode;

struct anchorPair {
    float percent = 0, value = 0;
};

/// How one property of a particle begins, and how it changes with the age: 0 at birth, 1 at death.
struct ParticleChannel {
    enum Name {
        MoveVel,
        RotVel,
        Drag,   // how much of the emitter's own motion it takes along
        Size,
        ColR,
        ColG,
        ColB,
        ColA,
        TangSpeed,
        RadialSpeed,
        StretchScale,   // only stored
        ResistFactor,
        count
    };

    float at(float start, float age) const { return start * ((endRate - 1) * age + 1); }
    float colorAt(float start, float age) const;   // on the curve of the anchors, if that is enabled

    float startMin = 0, startMax = 0;
    float endRate = 0;   // a factor of the start
    bool enabled = false;
    std::vector<anchorPair> anchors;
};

/// How the particles of an emitter live and die.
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
