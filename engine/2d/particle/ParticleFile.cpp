#include "engine/2d/particle/ParticleFile.h"

#include "engine/2d/particle/ParticleSystem.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/image/Image.h"
#include "engine/image/ZipUtils.h"
#include "engine/renderer/texture/TextureCache.h"

#include <cmath>

namespace cc {

namespace {

/// Reads the values of a dictionary. If a key is missing, the output stays unchanged.
class Reader {
public:
    explicit Reader(const ValueMap& dictionary) : _dictionary(dictionary) {}

    const Value& operator[](const std::string& key) const { return valueAt(_dictionary, key); }

    void read(const std::string& key, bool& out) const
    {
        if (const Value& value = (*this)[key]; !value.isNull()) out = value.asBool();
    }
    void read(const std::string& key, float& out) const
    {
        const Value& value = (*this)[key];
        if (!value.isNull()) out = std::isfinite(value.asFloat()) ? value.asFloat() : 0;
    }
    template<class Whole> void read(const std::string& key, Whole& out) const
    {
        if (const Value& value = (*this)[key]; !value.isNull()) out = Whole(value.asInt());
    }
    void read(const std::string& key, Vec2& out) const
    {
        read(key + "x", out.x);
        read(key + "y", out.y);
    }
    void read(const std::string& key, Color4F& out) const
    {
        read(key + "Red", out.r);
        read(key + "Green", out.g);
        read(key + "Blue", out.b);
        read(key + "Alpha", out.a);
    }

    void read(const EmitterProperty& property, EmitterSettings& out) const
    {
        const std::string key(property.fileKey), varianceKey(property.varianceKey);
        const auto readMember = [&](auto& value) {
            if constexpr (requires { value.variance; }) {
                read(key, value.mean);
                read(varianceKey.empty() ? key + "Variance" : varianceKey, value.variance);
            } else {
                read(key, value);
            }
        };
        if (!key.empty()) std::visit([&](auto member) { readMember(out.*member); }, property.member);
    }

private:
    const ValueMap& _dictionary;
};

EmitterSettings readSettings(const Reader& file)
{
    EmitterSettings settings{.midColorPercent1 = 0, .midColorPercent2 = 0, .midColorPercent3 = 0};
    file.read("emitterType", settings.emitterMode);
    for (const EmitterProperty& property : emitterProperties)
        if (!property.onlyIn || property.onlyIn == settings.emitterMode) file.read(property, settings);

    // An effect must look as in its editor. Editors disagree about the direction of the y axis, and the one that writes
    // a `configName` drops the fractions of some values.
    int yCoordFlipped = 1;
    file.read("yCoordFlipped", yCoordFlipped);
    const bool hasConfigName = !file["configName"].asString().empty();
    settings.movesBackwards = hasConfigName && yCoordFlipped != -1;
    settings.circlesMirrored = yCoordFlipped == 1;
    if (hasConfigName)
        for (auto* range : {&settings.startRadius, &settings.endRadius, &settings.rotatePerSecond})
            range->mean = std::trunc(range->mean);
    return settings;
}

/// Null if there is no such file.
Texture2D* findPicture(std::string name, const std::string& folder)
{
    if (name.empty()) return nullptr;
    if (!folder.empty()) name = folder + name.substr(name.rfind('/') + 1);
    auto* files = FileUtils::getInstance();
    const bool notifies = files->isPopupNotify();
    files->setPopupNotify(false);   // the image may be embedded instead
    auto* texture = TextureCache::getInstance()->addImage(name);
    files->setPopupNotify(notifies);
    return texture;
}

/// Null if the image is damaged.
Texture2D* readEmbeddedPicture(const std::string& text, const std::string& name)
{
    auto* cache = TextureCache::getInstance();
    // The key depends on the content, because many files use the same image name.
    const std::string key = "/particles/" + std::to_string(std::hash<std::string>()(text));
    if (auto* texture = cache->getTextureForKey(key)) return texture;
    const Data file = ZipUtils::inflateMemory(base64Decode(text).bytes());
    auto image = makeRef<Image>();
    return image->initWithImageData(file.bytes(), name) ? cache->addImage(image, key) : nullptr;
}

}

std::optional<ParticleFile> ParticleFile::read(
    const ValueMap& dictionary, const std::string& folder, const std::string& name)
{
    const Reader file(dictionary);
    ParticleFile result;
    result.settings = readSettings(file);
    file.read("maxParticles", result.totalParticles);
    file.read("sourcePosition", result.position);
    result.blendFunc = {GLenum(file["blendFuncSource"].asInt()), GLenum(file["blendFuncDestination"].asInt())};

    using Mode = EmitterSettings::Mode;
    const Mode mode = result.settings.emitterMode;
    if (mode != Mode::GRAVITY && mode != Mode::RADIUS) {
        log("%s: there is no emitter type %d", name.c_str(), int(mode));
        return {};
    }
    if (result.totalParticles > ParticleSystem::maxParticles) {
        log("%s: %d particles are more than %d", name.c_str(), result.totalParticles, ParticleSystem::maxParticles);
        return {};
    }

    const std::string picture = file["textureFileName"].asString(), embedded = file["textureImageData"].asString();
    result.texture = findPicture(picture, folder);
    if (result.texture) return result;
    if (!embedded.empty()) {
        result.texture = readEmbeddedPicture(embedded, name);
        if (!result.texture) return {};
    } else if (!picture.empty()) {
        log("%s: there is no image %s", name.c_str(), picture.c_str());
    }
    return result;
}

}
