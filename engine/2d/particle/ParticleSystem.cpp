#include "engine/2d/particle/ParticleSystem.h"

#include "engine/2d/particle/ParticleBatchNode.h"
#include "engine/2d/particle/ParticleFile.h"
#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/file/PropertyList.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/node/Scene.h"
#include "engine/scene/sprite/TextureProgram.h"

#include <numbers>
#include <tuple>

namespace cc {

namespace {

/// A random number from -1 to 1. A separate generator is fast, gives the same sequence in each run, and leaves the
/// random numbers of scripts alone.
float pick()
{
    static std::uint32_t state = 0x9E3779B9;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return float(std::int32_t(state)) * 0x1p-31f;
}

float pick(const Range<float>& range) { return range.mean + range.variance * pick(); }

float pickPositive(const Range<float>& range) { return std::max(0.0f, pick(range)); }

Color4F pick(const Range<Color4F>& range)
{
    const auto channel = [](float mean, float variance) {
        // std::fmin and std::fmax replace NaN, which a script may have set.
        return std::fmin(std::fmax(mean + variance * pick(), 0.0f), 1.0f);
    };
    const auto& [mean, variance] = range;
    return {channel(mean.r, variance.r), channel(mean.g, variance.g), channel(mean.b, variance.b),
        channel(mean.a, variance.a)};
}

sParticle::Swing pickSwing(const Range<float>& amplitude, const Range<float>& period)
{
    constexpr float pi = std::numbers::pi_v<float>;
    sParticle::Swing swing{pick(amplitude), pi * pick(), 2 * pi / pick(period)};
    if (!std::isfinite(swing.frequency)) swing.amplitude = 0;
    return swing;
}

std::array<sParticle::Stage, 4> pickStages(const EmitterSettings& s)
{
    std::array<sParticle::Stage, 4> stages;
    auto next = stages.begin();
    float reached = 0;
    for (auto& [isUsed, percent, color] : {
             std::tuple(s.useMidColor1, s.midColorPercent1, &s.midColor1),
             std::tuple(s.useMidColor2, s.midColorPercent2, &s.midColor2),
             std::tuple(s.useMidColor3, s.midColorPercent3, &s.midColor3),
         }) {
        if (!isUsed || !(percent > reached && percent < 1)) continue;
        *next++ = {pick(*color), percent};
        reached = percent;
    }
    *next = {pick(s.endColor), 1};
    return stages;
}

}

Color4F sParticle::colorAt(float part) const
{
    const Color4F* from = &startColor;
    float since = 0;
    const Stage* stage = stages.data();
    for (; part > stage->until; ++stage) {
        from = &stage->color;
        since = stage->until;
    }
    const float t = (part - since) / (stage->until - since);
    const auto between = [t](float a, float b) { return a + (b - a) * t; };
    const Color4F& to = stage->color;
    return {between(from->r, to.r), between(from->g, to.g), between(from->b, to.b), between(from->a, to.a)};
}

// ---- creation

ParticleSystem* ParticleSystem::create(const std::string& plistFile)
{
    return cc::create<ParticleSystem>([&](ParticleSystem& system) { return system.initWithFile(plistFile); });
}

ParticleSystem* ParticleSystem::createWithTotalParticles(int numberOfParticles)
{
    return cc::create<ParticleSystem>(
        [&](ParticleSystem& system) { return system.initWithTotalParticles(numberOfParticles); });
}

bool ParticleSystem::initWithTotalParticles(int numberOfParticles)
{
    setTotalParticles(numberOfParticles);
    return true;
}

bool ParticleSystem::initWithFile(const std::string& plistFile)
{
    const auto* files = FileUtils::getInstance();
    const std::string path = files->fullPathForFilename(plistFile);
    const Data file = files->getDataFromFile(path);
    const Value list = file.isNull() ? Value() : readPropertyList(file.text(), path);
    if (list.getType() == Value::Type::MAP) return load(list.asValueMap(), StringUtils::folderOf(plistFile), path);
    if (file.isNull() || !list.isNull()) complain(path + ": no such particle file");
    return false;
}

bool ParticleSystem::initWithDictionary(const ValueMap& dictionary, const std::string& dirname)
{
    return load(dictionary, dirname, "a particle dictionary");
}

bool ParticleSystem::load(const ValueMap& dictionary, const std::string& dirname, const std::string& name)
{
    const auto file = ParticleFile::read(dictionary, dirname, name);
    if (!file || !initWithTotalParticles(file->totalParticles)) return false;
    _settings = file->settings;
    _settings.emissionRate = _totalParticles / _settings.life.mean;
    setPosition(file->position);
    _blendFunc = file->blendFunc;
    setTexture(file->texture);
    return true;
}

// ---- simulation

void ParticleSystem::setTotalParticles(int totalParticles)
{
    _totalParticles = std::clamp(totalParticles, 0, maxParticles);
    _particles.reserve(_totalParticles);
    if (_settings.life.mean != 0) _settings.emissionRate = _rateOfTotal = _totalParticles / _settings.life.mean;
    resetSystem();
}

bool ParticleSystem::addParticle()
{
    if (isFull()) return false;
    _particles.push_back(makeParticle(getPositionAtHome()));
    _hasRun = true;
    return true;
}

void ParticleSystem::stopSystem()
{
    _active = false;
    _elapsed = _settings.duration;
    _emitCounter = 0;
}

void ParticleSystem::resetSystem()
{
    _active = true;
    _hasRun = false;
    _elapsed = 0;
    _leftOver = _particles.size();
}

void ParticleSystem::onEnter()
{
    Node::onEnter();
    scheduleUpdateWithPriority(1);
}

void ParticleSystem::update(float delta)
{
    Node::update(delta);
    if (!_isWarm) {
        _isWarm = true;
        warmUp();
    }
    _realUpdate(delta, canBeSeen());
}

void ParticleSystem::warmUp()
{
    constexpr float maxSteps = 10000;
    const float delta = _settings.accumulateDelta;
    if (!(delta > floatEpsilon)) return;
    for (float steps = std::min(_settings.accumulateTime / delta, maxSteps); steps >= 1; --steps) _realUpdate(delta);
}

void ParticleSystem::_realUpdate(float delta, bool visible)
{
    // Before the emission, or a full system couldn't emit its next burst.
    if (visible) {
        _particles.erase(_particles.begin(), _particles.begin() + _leftOver);
        _leftOver = 0;
    }
    if (isEmitting()) {
        if (visible) emit(delta);
        if (_settings.duration != EmitterSettings::endless && _settings.duration < _elapsed) {
            // If a game has reduced the particles of an explosion, it may end before the first one is due, and would
            // show nothing. A low rate that the game has set itself is intended.
            if (!_hasRun && _settings.emissionRate == _rateOfTotal)
                while (addParticle()) {}
            stopSystem();
            _hasRun = true;
        }
    }
    if (!visible) return;
    age(delta);
    if (_autoRemoveOnFinish && _hasRun && !isEmitting() && _particles.empty()) removeFromParent();
}

void ParticleSystem::age(float delta)
{
    const bool flies = _settings.emitterMode == EmitterSettings::Mode::GRAVITY;
    for (std::size_t i = 0; i < _particles.size();) {
        sParticle& particle = _particles[i];
        particle.age += delta;
        if (particle.age < particle.life) {
            if (flies) fly(particle, delta);
            ++i;
        } else {
            particle = _particles.back();   // the last particle takes this index, and is processed next
            _particles.pop_back();
        }
    }
}

void ParticleSystem::emit(float delta)
{
    _elapsed += delta;
    if (isFull()) return;
    _emitCounter += delta;
    const float interval = 1 / _settings.emissionRate;
    if (!(_emitCounter > interval)) return;
    const Vec2 emitterPosition = getPositionAtHome();
    for (; _emitCounter > interval && !isFull(); _emitCounter -= interval)
        _particles.push_back(makeParticle(emitterPosition));
    _hasRun = true;
}

sParticle ParticleSystem::makeParticle(const Vec2& emitterPosition) const
{
    const EmitterSettings& s = _settings;
    const float angle = pick(s.angle) * degreesToRadians, speed = pick(s.speed), spin = pick(s.offsetSpin);
    const float size = pickPositive(s.startSize), radius = pick(s.startRadius);
    sParticle particle{
        .age = 0,
        .life = pickPositive(s.life),
        .emitterPosition = emitterPosition,
        .position = s.sourcePosition + Vec2(s.posVar.x * pick(), s.posVar.y * pick()),
        .direction = Vec2(std::cos(angle), std::sin(angle)) * speed,
        .radialAccel = pick(s.radialAccel),
        .tangentialAccel = pick(s.tangentialAccel),
        .size = {size, s.endSize.mean == EmitterSettings::sameAsStart ? size : pickPositive(s.endSize)},
        .stretchY = {pickPositive(s.startStretchY), pickPositive(s.endStretchY)},
        .rotation = {spin + pick(s.startSpin), spin + pick(s.endSpin)},
        .radius = {radius, s.endRadius.mean == EmitterSettings::sameAsStart ? radius : pick(s.endRadius)},
        .angle = angle,
        .angularSpeed = pick(s.rotatePerSecond) * degreesToRadians,
        .swingX = pickSwing(s.amplitudeX, s.periodX),
        .swingXEx = pickSwing(s.amplitudeXEx, s.periodXEx),
        .swingY = pickSwing(s.amplitudeY, s.periodY),
        .swingYEx = pickSwing(s.amplitudeYEx, s.periodYEx),
        .startColor = pick(s.startColor),
        .stages = pickStages(s),
    };
    if (s.rotationIsDir && s.emitterMode == EmitterSettings::Mode::GRAVITY) {
        const float turn = -particle.direction.angle() / degreesToRadians - particle.rotation.start;
        particle.rotation.start += turn;
        particle.rotation.end += turn;
    }
    return particle;
}

void ParticleSystem::fly(sParticle& particle, float delta) const
{
    Vec2 acceleration = _settings.gravity;
    if (particle.radialAccel != 0 || particle.tangentialAccel != 0) {
        const Vec2 outwards = particle.position.getNormalized();
        acceleration += outwards * particle.radialAccel + Vec2(-outwards.y, outwards.x) * particle.tangentialAccel;
    }
    particle.direction += acceleration * delta;
    particle.position += particle.direction * (_settings.movesBackwards ? -delta : delta);
}

// ---- texture and blending

void ParticleSystem::setTexture(Texture2D* texture)
{
    if (texture == _texture) return;
    useProgramFor(texture, _texture, *this);
    _texture = texture;
    updateBlendFunc();
}

void ParticleSystem::setBlendFunc(const BlendFunc& blendFunc)
{
    if (blendFunc == _blendFunc) return;
    _blendFunc = blendFunc;
    updateBlendFunc();
}

void ParticleSystem::setBlendAdditive(bool additive)
{
    _blendFunc = additive ? BlendFunc::ADDITIVE : blendFor(_texture);
}

void ParticleSystem::updateBlendFunc()
{
    if (!_texture) return;
    _opacityModifyRGB = false;
    if (_blendFunc != BlendFunc::ALPHA_PREMULTIPLIED) return;
    _opacityModifyRGB = _texture->hasPremultipliedAlpha();
    _blendFunc = blendFor(_texture);
}

// ---- position

ParticleBatchNode* ParticleSystem::getBatchNode() const { return dynamic_cast<ParticleBatchNode*>(_parent); }

int ParticleSystem::getAtlasIndex() const
{
    const auto* batchNode = getBatchNode();
    if (!batchNode) return _atlasIndex;
    int index = 0;
    for (const Node* system : batchNode->getChildren()) {
        if (system == this) break;
        index += static_cast<const ParticleSystem*>(system)->_totalParticles;
    }
    return index;
}

const Mat4& ParticleSystem::getNodeToParentTransform() const
{
    if (!getBatchNode()) return Node::getNodeToParentTransform();
    Mat4::createTranslation(_position.x, _position.y, _positionZ, &_transform);
    _transformDirty = true;   // outside of a batch, the transform is different
    return _transform;
}

void ParticleSystem::setParent(Node* parent)
{
    const auto* batchNode = getBatchNode();
    auto* texture = batchNode && !parent ? batchNode->getTexture() : nullptr;
    if (texture) ParticleSystem::setTexture(texture);   // keeps the texture of the batch
    Node::setParent(parent);
}

Vec2 ParticleSystem::getOffset(const sParticle& particle, float part) const
{
    Vec2 offset = particle.position;
    if (_settings.emitterMode == EmitterSettings::Mode::RADIUS) {
        const float angle = particle.angle + particle.angularSpeed * particle.age, radius = particle.radius.at(part);
        offset = Vec2(-std::cos(angle), _settings.circlesMirrored ? std::sin(angle) : -std::sin(angle)) * radius;
    }
    offset.x += particle.swingX.at(particle.age) + particle.swingXEx.at(particle.age);
    offset.y += particle.swingY.at(particle.age) + particle.swingYEx.at(particle.age);
    return offset;
}

Vec2 ParticleSystem::getPositionAtHome() const
{
    using enum EmitterSettings::PositionType;
    if (_settings.positionType == GROUPED) return Vec2::ZERO;
    return PointApplyTransform(
        Vec2::ZERO, _settings.positionType == FREE ? getTransformToScene() : getNodeToParentTransform());
}

Mat4 ParticleSystem::getTransformFromHome() const
{
    using enum EmitterSettings::PositionType;
    constexpr Mat4 toOrigin(0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1);
    if (_settings.positionType == GROUPED) return toOrigin;
    return _settings.positionType == FREE ? getTransformToScene().getInversed() : getParentToNodeTransform();
}

/// The transform from the emitter to the scene. Free particles stay in the coordinates of the scene, so that they move
/// with a scene that slides in.
Mat4 ParticleSystem::getTransformToScene() const
{
    Mat4 transform = getNodeToParentTransform();
    const Node* scene = _parent ? _parent->getScene() : nullptr;
    for (const Node* node = _parent; node != scene; node = node->getParent())
        transform = node->getNodeToParentTransform() * transform;
    return transform;
}

}
