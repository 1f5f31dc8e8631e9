#pragma once

#include "engine/2d/drawing/ClippingArea.h"
#include "engine/2d/particle/EmitterSettings.h"
#include "engine/2d/sprite/TextureProtocol.h"
#include "engine/base/Value.h"

#include <array>

namespace cc {

class ParticleBatchNode;

/// One particle. What follows from its age is computed when it is drawn; only the flight has a memory.
struct sParticle {
    struct Change {
        float start, end;
        float at(float part) const { return start + (end - start) * part; }   // of its life
    };
    struct Swing {
        float amplitude, phase, frequency;
        float at(float seconds) const { return amplitude > 0 ? amplitude * std::sin(phase + frequency * seconds) : 0; }
    };
    struct Stage {
        Color4F color;
        float until;   // the part of its life after which it has this colour
    };

    float age, life;
    Vec2 emitterPosition;   // at its birth, for those that don't move with the emitter
    Vec2 position;          // seen from there
    Vec2 direction;
    float radialAccel, tangentialAccel;
    Change size, stretchY, rotation;
    Change radius;   // in radius mode, like the next two
    float angle, angularSpeed;
    Swing swingX, swingXEx, swingY, swingYEx;
    Color4F startColor;
    std::array<Stage, 4> stages;   // the last one in use lasts to the end

    Color4F colorAt(float part) const;
};

/// Makes particles, ages and moves them. It shows nothing: ParticleSystemQuad does. Where it can't be seen, its time
/// stands still.
class ParticleSystem : public Node, public TextureProtocol {
public:
    static constexpr int maxParticles = 100000;

    // Null for a file that can't be read.
    static ParticleSystem* create(const std::string& plistFile);
    static ParticleSystem* createWithTotalParticles(int numberOfParticles);
    bool init() override { return initWithTotalParticles(150); }
    virtual bool initWithTotalParticles(int numberOfParticles);
    bool initWithFile(const std::string& plistFile);
    bool initWithDictionary(const ValueMap& dictionary, const std::string& dirname = "");   // of its picture

    /// Changes count for new particles.
    EmitterSettings& getSettings() { return _settings; }
    const EmitterSettings& getSettings() const { return _settings; }

    void setTotalParticles(int totalParticles);   // at most as many live at a time; starts anew
    int getTotalParticles() const { return _totalParticles; }
    int getParticleCount() const { return int(_particles.size()); }
    bool isFull() const { return getParticleCount() >= _totalParticles; }
    bool addParticle();   // false when it is full
    bool isActive() const { return _active; }
    void stopSystem();    // what is there lives on
    void resetSystem();   // what is there dies with the next step
    /// It leaves its parent when its time is over and the last particle has died. One that is stopped before it has made
    /// any stays.
    void setAutoRemoveOnFinish(bool autoRemove) { _autoRemoveOnFinish = autoRemove; }
    bool isAutoRemoveOnFinish() const { return _autoRemoveOnFinish; }

    void update(float delta) override;
    void updateWithNoTime() { update(0); }
    void _realUpdate(float delta, bool visible = true);   // one step

    void setTexture(Texture2D* texture) override;
    Texture2D* getTexture() const override { return _texture; }
    void setBlendFunc(const BlendFunc& blendFunc) override;
    void setBlendAdditive(bool additive);
    bool isBlendAdditive() const { return _blendFunc == BlendFunc::ADDITIVE; }
    void setOpacityModifyRGB(bool modify) override { _opacityModifyRGB = modify; }
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    ParticleBatchNode* getBatchNode() const;   // its parent, if that is one
    int getAtlasIndex() const;                 // in a batch: how many particles the systems before it can have
    void setAtlasIndex(int atlasIndex) { _atlasIndex = atlasIndex; }   // only kept for scripts
    const Mat4& getNodeToParentTransform() const override;
    void setParent(Node* parent) override;
    void onEnter() override;

protected:
    /// Where a particle is drawn, seen from where the emitter was at its birth.
    Vec2 getOffset(const sParticle& particle, float part) const;
    /// Leads to the emitter's own space from the particles' home: the space in which they stay when it moves.
    Mat4 getTransformFromHome() const;

    EmitterSettings _settings;
    std::vector<sParticle> _particles;   // those that live

private:
    bool load(const ValueMap& dictionary, const std::string& dirname, const std::string& name);
    void warmUp();
    bool canBeSeen() const { return _displayedOpacity != 0 && isShown(*this); }
    /// Time passes also for one that may make none.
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
    std::size_t _leftOver = 0;   // so many of the first particles are from before the last reset
    float _rateOfTotal = 0;      // the emission rate that setTotalParticles computed last
    float _emitCounter = 0;      // seconds towards the next particle
    float _elapsed = 0;          // of the duration
    bool _active = false;
    bool _hasRun = false;   // since the start: it has made particles, or its time is over
    bool _isWarm = false;
    bool _autoRemoveOnFinish = false;
    bool _opacityModifyRGB = false;
    RefPtr<Texture2D> _texture;
};

}
