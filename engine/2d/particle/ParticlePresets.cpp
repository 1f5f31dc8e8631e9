#include "engine/2d/particle/ParticlePresets.h"

#include "engine/image/Image.h"
#include "engine/math/View.h"
#include "engine/renderer/texture/TextureCache.h"

#include <algorithm>

namespace cc {

namespace {

struct Preset {
    ParticlePreset name;
    int count;
    bool additive;
    Vec2 position;   // as a fraction of the window's width and height
    Vec2 offset;     // added to it, in points
    EmitterSettings settings;
};

constexpr Vec2 center{0.5f, 0.5f};
constexpr Color4F black{0, 0, 0, 1};

using enum ParticlePreset;

const Preset presets[] = {
    {FIRE, 250, true, {0.5f, 0}, {0, 60},
        {
            .life = {3, 0.25f},
            .posVar = {40, 20},
            .angle = {90, 10},
            .startSize = {54, 10},
            .startColor = {{0.76f, 0.25f, 0.12f, 1}},
            .endColor = {black},
            .speed = {60, 20},
        }},
    {FIREWORKS, 1500, false, center, {},
        {
            .life = {3.5f, 1},
            .angle = {90, 20},
            .startSize = {8, 2},
            .startColor = {{0.5f, 0.5f, 0.5f, 1}, {0.5f, 0.5f, 0.5f, 0.1f}},
            .endColor = {{0.1f, 0.1f, 0.1f, 0.2f}, {0.1f, 0.1f, 0.1f, 0.2f}},
            .gravity = {0, -90},
            .speed = {180, 50},
        }},
    {SUN, 350, true, center, {},
        {
            .life = {1, 0.5f},
            .angle = {90, 360},
            .startSize = {30, 10},
            .startColor = {{0.76f, 0.25f, 0.12f, 1}},
            .endColor = {black},
            .speed = {20, 5},
        }},
    {GALAXY, 200, true, center, {},
        {
            .life = {4, 1},
            .angle = {90, 360},
            .startSize = {37, 10},
            .startColor = {{0.12f, 0.25f, 0.76f, 1}},
            .endColor = {black},
            .speed = {60, 10},
            .radialAccel = {-80},
            .tangentialAccel = {80},
        }},
    {FLOWER, 250, true, center, {},
        {
            .life = {4, 1},
            .angle = {90, 360},
            .startSize = {30, 10},
            .startColor = {{0.5f, 0.5f, 0.5f, 1}, {0.5f, 0.5f, 0.5f, 0.5f}},
            .endColor = {black},
            .speed = {80, 10},
            .radialAccel = {-60},
            .tangentialAccel = {15},
        }},
    {METEOR, 150, true, center, {},
        {
            .life = {2, 1},
            .angle = {90, 360},
            .startSize = {60, 10},
            .startColor = {{0.2f, 0.4f, 0.7f, 1}, {0, 0, 0.2f, 0.1f}},
            .endColor = {black},
            .gravity = {-200, 200},
            .speed = {15, 5},
        }},
    {SPIRAL, 500, false, center, {},
        {
            .life = {12},
            .angle = {90},
            .startSize = {20},
            .startColor = {{0.5f, 0.5f, 0.5f, 1}, {0.5f, 0.5f, 0.5f, 0}},
            .endColor = {{0.5f, 0.5f, 0.5f, 1}, {0.5f, 0.5f, 0.5f, 0}},
            .speed = {150},
            .radialAccel = {-380},
            .tangentialAccel = {45},
        }},
    {EXPLOSION, 700, false, center, {},
        {
            .duration = 0.1f,
            .life = {5, 2},
            .angle = {90, 360},
            .startSize = {15, 10},
            .startColor = {{0.7f, 0.1f, 0.2f, 1}, {0.5f, 0.5f, 0.5f, 0}},
            .endColor = {{0.5f, 0.5f, 0.5f, 0}, {0.5f, 0.5f, 0.5f, 0}},
            .speed = {70, 40},
        }},
    {SMOKE, 200, false, {0.5f, 0}, {},
        {
            .life = {4, 1},
            .posVar = {20, 0},
            .angle = {90, 5},
            .startSize = {60, 10},
            .startColor = {{0.8f, 0.8f, 0.8f, 1}, {0.02f, 0.02f, 0.02f, 0}},
            .endColor = {black},
            .speed = {25, 10},
        }},
    {SNOW, 700, false, {0.5f, 1}, {0, 10},
        {
            .emissionRate = 10,
            .life = {45, 15},
            .angle = {-90, 5},
            .startSize = {10, 5},
            .startColor = {{1, 1, 1, 1}},
            .endColor = {{1, 1, 1, 0}},
            .gravity = {0, -1},
            .speed = {5, 1},
            .radialAccel = {0, 1},
            .tangentialAccel = {0, 1},
        }},
    {RAIN, 1000, false, {0.5f, 1}, {},
        {
            .emissionRate = 20,
            .life = {4.5f},
            .angle = {-90, 5},
            .startSize = {4, 2},
            .startColor = {{0.7f, 0.8f, 1, 1}},
            .endColor = {{0.7f, 0.8f, 1, 0.5f}},
            .gravity = {10, -10},
            .speed = {130, 30},
            .radialAccel = {0, 1},
            .tangentialAccel = {0, 1},
        }},
};

/// A soft white disc.
Texture2D* getDefaultTexture()
{
    static const std::string key = "/__firePngData";
    auto* cache = TextureCache::getInstance();
    if (auto* texture = cache->getTextureForKey(key)) return texture;
    constexpr int size = 32;
    std::array<std::uint8_t, size * size * 4> pixels;
    auto* out = pixels.data();
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const float distance = Vec2(x - (size - 1) / 2.0f, y - (size - 1) / 2.0f).length() / (size / 2);
            const float brightness = std::max(0.0f, 1 - distance);
            out = std::fill_n(out, 4, std::uint8_t(255 * brightness * brightness * (3 - 2 * brightness)));
        }
    auto image = makeRef<Image>();
    const bool isPremultiplied = true;
    image->initWithRawData(pixels, size, size, 8, isPremultiplied);
    return cache->addImage(image, key);
}

const Preset& find(ParticlePreset name) { return *std::ranges::find(presets, name, &Preset::name); }

}

int getParticleCount(ParticlePreset preset) { return find(preset).count; }

void applyPreset(ParticleSystemQuad& system, ParticlePreset name)
{
    const Preset& preset = find(name);
    const Size& window = View::size;
    EmitterSettings settings = preset.settings;
    settings.endSize.mean = EmitterSettings::sameAsStart;
    const bool isEndless = settings.duration == 0;
    if (settings.emissionRate == 0)   // the highest rate at which the system isn't full too early
        settings.emissionRate = system.getTotalParticles() / (isEndless ? settings.life.mean : settings.duration);
    if (isEndless) settings.duration = EmitterSettings::endless;
    if (preset.position.y == 1) settings.posVar.x = window.width / 2;   // rain and snow fall across the whole window

    system.getSettings() = settings;
    system.setPosition(
        window.width * preset.position.x + preset.offset.x, window.height * preset.position.y + preset.offset.y);
    system.setTexture(getDefaultTexture());
    system.setBlendAdditive(preset.additive);
    if (name == SUN) system.setOpacityModifyRGB(false);   // its colours are not multiplied by their opacity
}

}
