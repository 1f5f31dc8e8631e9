#pragma once

#include "engine/2d/particle/EmitterSettings.h"
#include "engine/base/Value.h"
#include "engine/scene/node/ClippingArea.h"
#include "engine/scene/sprite/TextureProtocol.h"

#include <array>

namespace cc {

class ParticleBatchNode;

/// One particle. Most of its look is computed from its age when it is drawn. Only `position` and `direction` are
/// updated in each step.
struct sParticle {
    struct Change {
        float start, end;
        /// `part` is the elapsed fraction of the life.
        float at(float part) const { return start + (end - start) * part; }
    };
    struct Swing {
        float amplitude, phase, frequency;
        float at(float seconds) const { return amplitude > 0 ? amplitude * std::sin(phase + frequency * seconds) : 0; }
    };
    struct Stage {
        Color4F color;
        float until;   // fraction of the life at which this colour is reached
    };

    float age, life;
    /// Position of the emitter when the particle was created, if the particle doesn't move with it.
    Vec2 emitterPosition;
    Vec2 position;   // relative to emitterPosition
    Vec2 direction;
    float radialAccel, tangentialAccel;
    Change size, stretchY, rotation;
    Change radius;   // in radius mode, as are the angle and its speed
    float angle, angularSpeed;
    Swing swingX, swingXEx, swingY, swingYEx;
    Color4F startColor;
    std::array<Stage, 4> stages;   // the last one in use ends at 1

    Color4F colorAt(float part) const;
};

/// Creates, moves and ages particles. Only ParticleSystemQuad draws them. While the system is invisible, its time
/// stands still. Distances are in points, times in seconds, angles in degrees. A function whose name ends in `Var` sets
/// by how much a setting varies: with a life of 3 and a variance of 1, particles live from 2 to 4 seconds.
class ParticleSystem : public Node, public TextureProtocol {
public:
    static constexpr int maxParticles = 100000;

    // Null if the file can't be read.
    static ParticleSystem* create(const std::string& plistFile);
    static ParticleSystem* createWithTotalParticles(int numberOfParticles);
    bool init() override { return initWithTotalParticles(150); }
    virtual bool initWithTotalParticles(int numberOfParticles);
    bool initWithFile(const std::string& plistFile);
    /// `dirname` is the folder of the texture.
    bool initWithDictionary(const ValueMap& dictionary, const std::string& dirname = "");

    /// Changes apply to new particles.
    EmitterSettings& getSettings() { return _settings; }
    const EmitterSettings& getSettings() const { return _settings; }

    void setTotalParticles(int totalParticles);   // the maximum at the same time; restarts the system
    int getTotalParticles() const { return _totalParticles; }
    int getParticleCount() const { return int(_particles.size()); }
    bool isFull() const { return getParticleCount() >= _totalParticles; }
    bool addParticle();   // false when it is full
    bool isActive() const { return _active; }
    void stopSystem();    // ends the emission; existing particles live on
    void resetSystem();   // restarts the emission; existing particles disappear in the next step
    /// Whether the system removes itself from its parent when the emission has ended and the last particle has died. A
    /// system that is stopped before its first particle stays.
    void setAutoRemoveOnFinish(bool autoRemove) { _autoRemoveOnFinish = autoRemove; }
    bool isAutoRemoveOnFinish() const { return _autoRemoveOnFinish; }

    void update(float delta) override;
    void updateWithNoTime() { update(0); }
    void _realUpdate(float delta, bool visible = true);   // simulates one step

    void setTexture(Texture2D* texture) override;
    Texture2D* getTexture() const override { return _texture; }
    void setBlendFunc(const BlendFunc& blendFunc) override;
    void setBlendAdditive(bool additive);
    bool isBlendAdditive() const { return _blendFunc == BlendFunc::ADDITIVE; }
    void setOpacityModifyRGB(bool modify) override { _opacityModifyRGB = modify; }
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    ParticleBatchNode* getBatchNode() const;   // the parent, if it is a ParticleBatchNode; otherwise null
    int getAtlasIndex() const;   // in a batch, the maximum number of particles in the systems before this one
    void setAtlasIndex(int atlasIndex) { _atlasIndex = atlasIndex; }   // returned by getAtlasIndex outside of a batch
    const Mat4& getNodeToParentTransform() const override;
    void setParent(Node* parent) override;
    void onEnter() override;

protected:
    /// The position of a particle relative to `emitterPosition`.
    Vec2 getOffset(const sParticle& particle, float part) const;
    /// The transform from the particles' home to the emitter. The home is the coordinate system in which particles stay
    /// when the emitter moves.
    Mat4 getTransformFromHome() const;

    EmitterSettings _settings;
    std::vector<sParticle> _particles;   // all living particles

private:
    bool load(const ValueMap& dictionary, const std::string& dirname, const std::string& name);
    void warmUp();
    bool canBeSeen() const { return _displayedOpacity != 0 && isShown(*this); }
    /// True also if there can't be any particles, so that the duration ends.
    bool isEmitting() const { return _active && (_settings.emissionRate != 0 || _totalParticles == 0); }
    void age(float delta);
    void emit(float delta);
    Vec2 getPositionAtHome() const;
    Mat4 getTransformToScene() const;
    sParticle makeParticle(const Vec2& emitterPosition) const;
    void fly(sParticle& particle, float delta) const;
    void updateBlendFunc();

    int _totalParticles = 0;
    int _atlasIndex = 0;
    std::size_t _leftOver = 0;   // number of particles from before the last reset; they are first in the list
    float _rateOfTotal = 0;      // the emission rate that setTotalParticles computed last
    float _emitCounter = 0;      // in seconds, since the last particle
    float _elapsed = 0;          // in seconds, since the last reset
    bool _active = false;
    bool _hasRun = false;   // since the last reset, particles were created, or the duration has ended
    bool _isWarm = false;
    bool _autoRemoveOnFinish = false;
    bool _opacityModifyRGB = false;
    RefPtr<Texture2D> _texture;
};

}
