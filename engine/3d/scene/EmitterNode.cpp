#include "engine/3d/scene/EmitterNode.h"

#include "engine/3d/core/StatManager.h"
#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/resource/ResourceManager.h"

namespace H3D {

static float randomBetween(float from, float to) { return from + (to - from) * randomFraction(); }

std::optional<EmitterNodeTpl> EmitterNodeTpl::parse(const XMLNode& element)
{
    if (!element.has({"material", "particleEffect", "maxCount", "respawnCount"})) return {};
    EmitterNodeTpl emitter{Modules::resMan().add<MaterialResource>(element.text("material")),
        Modules::resMan().add<ParticleEffectResource>(element.text("particleEffect")), element.integer("maxCount"),
        element.integer("respawnCount")};
    const auto vector = [&](auto... names) { return Vec3f(element.number(names)...); };
    emitter.force = vector("forceX", "forceY", "forceZ");
    emitter.accDirection = vector("AccX", "AccY", "AccZ");
    emitter.type = {EmitterType::shapeOf(element.text("Type", "Emitter_Ellipsoid")),
        vector("LongAxis", "HeightAxis", "ShortAxis"), vector("CubeLength", "CubeWidth", "CubeHeight"),
        element.number("Radius")};
    element.readNumbers({{"delay", emitter.delay}, {"emissionRate", emitter.emissionRate},
        {"spreadAngle", emitter.spreadAngle}, {"AccSpeed", emitter.accSpeed}});
    return emitter;
}

EmitterNode::EmitterNode(const EmitterNodeTpl& tpl) : SceneNode(NodeType::Emitter), _settings(tpl)
{
    setMaxParticleCount(tpl.maxCount);
}

void EmitterNode::update(float dt)
{
    if (dt == 0 || !_settings.effect) return;
    updateTree();
    const StatManager::Stopwatch stopwatch(StatManager::ParticleSimTime);
    updateBudget(dt);
    const Vec3f position = translationOf(getAbsTrans());
    const Vec3f motion = position - _lastPosition.value_or(position);
    _lastPosition = position;

    // If the emitter moves, new particles are distributed along its path, so that its trail has no gaps.
    const float spacing = calcSpacing();
    float behind = 0;
    for (std::size_t i = 0; i < _particles.size(); ++i) {
        if (_budget >= 1 && canSpawn(_particles[i])) {
            createParticle(i, position - motion * behind, motion * (1 / dt), dt);
            behind += spacing;
            --_budget;
        }
        if (_particles[i].isAlive()) updateParticle(i, dt);
    }
    _bBox = BoundingBox::around(_looks.positions).thickened();
}

bool EmitterNode::isAnyAlive(std::size_t first, std::size_t count) const
{
    return std::ranges::any_of(std::span(_particles).subspan(first, count), &ParticleData::isAlive);
}

std::optional<int> EmitterNode::getParamI(int param) const
{
    switch (param) {
    case MatResI: return handleOf(_settings.material);
    case PartEffResI: return handleOf(_settings.effect);
    case MaxCountI: return _settings.maxCount;
    case RespawnCountI: return _settings.respawnCount;
    default: return {};
    }
}

bool EmitterNode::setParamI(int param, int value)
{
    switch (param) {
    case MatResI:
        assignResource(_settings.material, value, "Invalid handle in h3dSetNodeParamI for H3DEmitter::MatResI");
        return true;
    case PartEffResI:
        assignResource(_settings.effect, value, "Invalid handle in h3dSetNodeParamI for H3DEmitter::PartEffResI");
        return true;
    case MaxCountI: setMaxParticleCount(value); return true;
    case RespawnCountI: _settings.respawnCount = value; return true;
    case ShapeI: _settings.type = {EmitterType::shapeOf(value)}; return true;
    default: return false;
    }
}

float* EmitterNode::findParamF(int param, int compIdx)
{
    switch (param) {
    case DelayF: return &_settings.delay;
    case EmissionRateF: return &_settings.emissionRate;
    case SpreadAngleF: return &_settings.spreadAngle;
    case ForceF3: return component(_settings.force, compIdx);
    case AccSpeedF: return &_settings.accSpeed;
    case AccDirectionF3: return component(_settings.accDirection, compIdx);
    default: return nullptr;
    }
}

void EmitterNode::onParamFSet(int param, int compIdx)
{
    // Scripts set x, y and z one after the other.
    if (param == AccDirectionF3 && compIdx == 2) _settings.accDirection.normalize();
}

void EmitterNode::setMaxParticleCount(int count)
{
    s_particlesOfAll -= _particles.size();
    count = std::clamp(count, 0, std::min(maxParticles, maxParticlesOfAll - s_particlesOfAll));
    _settings.maxCount = count;
    s_particlesOfAll += count;
    _particles = std::vector<ParticleData>(count);
    _looks = {std::vector<Vec3f>(count), std::vector<cc::Vec2>(count), std::vector<cc::Color4F>(count)};
}

/// Saves fractions of a birth for the next update, so that the frame rate makes no difference.
void EmitterNode::updateBudget(float dt)
{
    if (_settings.delay > 0) {
        _settings.delay -= dt;
        _budget = 0;   // a full pool may have left a rest
        return;
    }
    _savings = std::modf(_savings + _settings.emissionRate * dt, &_budget);
}

bool EmitterNode::canSpawn(const ParticleData& slot) const
{
    return !slot.isAlive() && (_settings.respawnCount < 0 || slot.births < _settings.respawnCount);
}

/// The distance between new particles, as a fraction of the emitter's motion.
float EmitterNode::calcSpacing() const
{
    int births = 0;
    for (auto slot = _particles.begin(); slot != _particles.end() && births < _budget; ++slot)
        births += canSpawn(*slot);
    return 1.0f / std::max(births, 1);
}

void EmitterNode::createParticle(std::size_t i, const Vec3f& position, const Vec3f& emitterVelocity, float dt)
{
    const auto& effect = _settings.effect->getSettings();
    ParticleData& particle = _particles[i];
    particle.lastPosition = _looks.positions[i] = position + _settings.type.pickOffset();
    particle.lifeSpan = randomBetween(effect.lifeMin, effect.lifeMax);
    particle.life = particle.lifeSpan - dt;
    particle.births += particle.births < std::numeric_limits<int>::max();

    const float spread = _settings.spreadAngle / 2 * degreesToRadians;
    const Vec3f angles{randomBetween(-spread, spread), randomBetween(-spread, spread), randomBetween(-spread, spread)};
    particle.direction = compose({}, fromEulerAngles(angles)) * forwardOf(getAbsTrans());
    particle.emitterVelocity = emitterVelocity;
    particle.force = _settings.force;
    particle.acceleration = _settings.accDirection * _settings.accSpeed;
    for (std::size_t k = 0; k < particle.start.size(); ++k)
        particle.start[k] = randomBetween(effect.channels[k].startMin, effect.channels[k].startMax);
    _looks.sizesAndRotations[i] = {0, randomBetween(0, 360)};   // the first update sets the size
}

void EmitterNode::updateParticle(std::size_t i, float dt)
{
    const auto& effect = _settings.effect->getSettings();
    ParticleData& particle = _particles[i];
    particle.age = 1 - particle.life / particle.lifeSpan;
    const auto color = [&](ParticleChannel::Name channel) {
        return effect.channels[channel].colorAt(particle.start[channel], particle.age);
    };
    _looks.colors[i] = {color(ColR), color(ColG), color(ColB), color(ColA)};

    Vec3f& position = _looks.positions[i];
    if (effect.moveToCenter) {
        position += normalized(translationOf(getAbsTrans()) - position) * (valueOf(MoveVel, particle) * dt);
    } else {
        const Vec3f next = fly(particle, position, dt);
        particle.lastPosition = position;
        position = next;
    }

    auto& [size, rotation] = _looks.sizesAndRotations[i];
    rotation += (effect.randomRotation ? randomBetween(0, 360) : valueOf(RotVel, particle)) * degreesToRadians * dt;
    size = particle.life > dt ? 2 * valueOf(Size, particle) : 0;
    particle.life -= dt;
}

float EmitterNode::valueOf(ParticleChannel::Name channel, const ParticleData& particle) const
{
    return _settings.effect->getSettings().channels[channel].at(particle.start[channel], particle.age);
}

/// The particle's position after this step.
Vec3f EmitterNode::fly(const ParticleData& particle, const Vec3f& from, float dt) const
{
    const float lived = particle.lifeSpan - particle.life;
    const Vec3f lastStep = from - particle.lastPosition;
    Vec3f velocity = particle.force + particle.direction * valueOf(MoveVel, particle) +
                     particle.emitterVelocity * valueOf(Drag, particle) + particle.acceleration * (2 * lived - dt);
    const float tangential = valueOf(TangSpeed, particle), radial = valueOf(RadialSpeed, particle);
    if (tangential != 0 || radial != 0) {   // the particle swirls in the plane of its curved path
        const Vec3f along = normalized(lastStep);
        const Vec3f outwards = normalized(cross(along, normalized(cross(along, normalized(velocity * dt)))));
        velocity += along * tangential + outwards * radial;
    }
    const Vec3f step = velocity * dt;

    const float resistance = valueOf(ResistFactor, particle);
    if (resistance == 0 || lived < 1.5 * dt) return from + step;
    return from + normalized(step) * (lastStep.length() * (resistance * 0.04f + 0.96f) * 0.9865f);
}

}
