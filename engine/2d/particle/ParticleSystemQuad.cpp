#include "engine/2d/particle/ParticleSystemQuad.h"

#include "engine/2d/particle/ParticleBatchNode.h"
#include "engine/base/StringUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/sprite/SpriteFrame.h"

#include <cfloat>

namespace cc {

namespace {

Rect boxAround(std::span<const V3F_C4B_T2F_Quad> quads)
{
    Vec2 low(FLT_MAX, FLT_MAX), high = -low;
    for (const auto& quad : quads)
        for (const auto* corner : {&quad.tl, &quad.bl, &quad.tr, &quad.br}) {
            low = {std::min(low.x, corner->vertices.x), std::min(low.y, corner->vertices.y)};
            high = {std::max(high.x, corner->vertices.x), std::max(high.y, corner->vertices.y)};
        }
    return {low, Size(high.x - low.x, high.y - low.y)};
}

}

ParticleSystemQuad* ParticleSystemQuad::create() { return createWithInit<ParticleSystemQuad>(); }

ParticleSystemQuad* ParticleSystemQuad::create(const std::string& plistFile)
{
    return cc::create<ParticleSystemQuad>([&](ParticleSystemQuad& system) { return system.initWithFile(plistFile); });
}

ParticleSystemQuad* ParticleSystemQuad::create(const ValueMap& dictionary)
{
    return cc::create<ParticleSystemQuad>(
        [&](ParticleSystemQuad& system) { return system.initWithDictionary(dictionary); });
}

ParticleSystemQuad* ParticleSystemQuad::createWithTotalParticles(int numberOfParticles)
{
    return cc::create<ParticleSystemQuad>(
        [&](ParticleSystemQuad& system) { return system.initWithTotalParticles(numberOfParticles); });
}

std::string ParticleSystemQuad::getDescription() const
{
    return StringUtils::format("<ParticleSystemQuad | Tag = %d, Total Particles = %d>", _tag, getTotalParticles());
}

void ParticleSystemQuad::setTexture(Texture2D* texture)
{
    const Rect whole(Vec2::ZERO, texture ? texture->getContentSize() : Size::ZERO);
    setTextureWithRect(texture, whole);
}

void ParticleSystemQuad::setTextureWithRect(Texture2D* texture, const Rect& rect) { show(texture, rect, false); }

void ParticleSystemQuad::setDisplayFrame(SpriteFrame* spriteFrame)
{
    if (spriteFrame) show(spriteFrame->getTexture(), spriteFrame->getRect(), spriteFrame->isRotated());
}

void ParticleSystemQuad::show(Texture2D* texture, const Rect& rect, bool rotated)
{
    ParticleSystem::setTexture(texture);
    _corners = texture ? TextureCorners(*texture, rect, rotated) : TextureCorners();
}

void ParticleSystemQuad::draw(Renderer* renderer, const Mat4& transform, bool)
{
    const auto* batchNode = getBatchNode();
    auto* texture = batchNode ? batchNode->getTexture() : getTexture();
    if (!texture || _displayedOpacity == 0) return;

    static std::vector<V3F_C4B_T2F_Quad> quads;   // the renderer copies them, so all systems share the memory
    quads.resize(std::max(quads.size(), _particles.size()));
    const Mat4 fromHome = getTransformFromHome();
    auto* quad = quads.data();
    for (const sParticle& particle : _particles) write(particle, fromHome, *quad++);
    const std::span written(quads.data(), _particles.size());
    const auto isInSight = [&](std::span<const V3F_C4B_T2F_Quad> quads) {
        const Rect box = boxAround(quads);
        Mat4 toBox;
        Mat4::createTranslation(box.origin.x, box.origin.y, 0, &toBox);
        return renderer->checkVisibility(transform * toBox, box.size);
    };
    constexpr std::size_t few = 32;   // mostly enough to see that the system is in the window
    if (!isInSight(written.first(std::min(few, written.size()))) && !isInSight(written)) return;
    renderer->addCommand(QuadCommand{
        .globalOrder = batchNode ? batchNode->getGlobalZOrder() : _globalZOrder,
        .texture = texture,
        .glProgramState = batchNode ? batchNode->getGLProgramState() : getGLProgramState(),
        .blendFunc = batchNode ? batchNode->getBlendFunc() : _blendFunc,
        .quads = written,
        .modelView = transform,
    });
}

/// Writes the quad of a particle at its current age.
void ParticleSystemQuad::write(const sParticle& particle, const Mat4& fromHome, V3F_C4B_T2F_Quad& quad) const
{
    const float part = particle.age < particle.life ? std::max(0.0f, particle.age / particle.life) : 1;
    Vec3 home(particle.emitterPosition.x, particle.emitterPosition.y, 0);
    fromHome.transformPoint(&home);
    const Vec2 center = Vec2(home.x, home.y) + getOffset(particle, part);

    Color4F color = particle.colorAt(part);
    if (isOpacityModifyRGB()) color = {color.r * color.a, color.g * color.a, color.b * color.a, color.a};
    const Color4B bytes(color);

    const float width = particle.size.at(part) / 2, height = width * particle.stretchY.at(part);
    const float turn = -particle.rotation.at(part) * degreesToRadians;
    const Vec2 direction = turn == 0 ? Vec2(1, 0) : Vec2(std::cos(turn), std::sin(turn));
    const Vec2 right = direction * width, up = Vec2(-direction.y, direction.x) * height;
    const auto corner = [&](const Vec2& at, const Tex2F& texture) {
        return V3F_C4B_T2F{{at.x, at.y, 0}, bytes, texture};
    };
    quad = {
        corner(center - right + up, _corners.tl),
        corner(center - right - up, _corners.bl),
        corner(center + right + up, _corners.tr),
        corner(center + right - up, _corners.br),
    };
}

}
