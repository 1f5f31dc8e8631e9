#pragma once

#include "engine/2d/particle/ParticleSystem.h"
#include "engine/scene/sprite/TextureCorners.h"

namespace cc {

class SpriteFrame;

/// A particle system that shows its particles as squares with a texture.
class ParticleSystemQuad : public ParticleSystem {
public:
    static ParticleSystemQuad* create();   // needs a texture to be visible
    static ParticleSystemQuad* create(const std::string& plistFile);
    static ParticleSystemQuad* create(const ValueMap& dictionary);   // with the keys of a particle file
    static ParticleSystemQuad* createWithTotalParticles(int numberOfParticles);
    std::string getDescription() const override;

    void setTexture(Texture2D* texture) override;   // shows the whole texture
    void setTextureWithRect(Texture2D* texture, const Rect& rect);
    void setDisplayFrame(SpriteFrame* spriteFrame);   // null has no effect
    using ParticleSystem::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    void show(Texture2D* texture, const Rect& rect, bool rotated);
    void write(const sParticle& particle, const Mat4& fromHome, V3F_C4B_T2F_Quad& quad) const;

    TextureCorners _corners;
};

}
