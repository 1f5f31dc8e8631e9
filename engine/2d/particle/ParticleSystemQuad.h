#pragma once

#include "engine/2d/particle/ParticleSystem.h"
#include "engine/2d/sprite/TextureCorners.h"

namespace cc {

class SpriteFrame;

/// Shows its particles as squares with a picture.
class ParticleSystemQuad : public ParticleSystem {
public:
    static ParticleSystemQuad* create();   // without a picture, which it needs to be seen
    static ParticleSystemQuad* create(const std::string& plistFile);
    static ParticleSystemQuad* create(const ValueMap& dictionary);   // as a file has it
    static ParticleSystemQuad* createWithTotalParticles(int numberOfParticles);
    std::string getDescription() const override;

    void setTexture(Texture2D* texture) override;   // the whole of it
    void setTextureWithRect(Texture2D* texture, const Rect& rect);
    void setDisplayFrame(SpriteFrame* spriteFrame);   // null changes nothing
    using ParticleSystem::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    void show(Texture2D* texture, const Rect& rect, bool rotated);
    void write(const sParticle& particle, const Mat4& fromHome, V3F_C4B_T2F_Quad& quad) const;

    TextureCorners _corners;
};

}
