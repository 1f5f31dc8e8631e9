#include "engine/renderer/texture/TextureCache.h"

#include "engine/base/Caches.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/image/Image.h"

#include <algorithm>
#include <array>

namespace cc {

namespace {

std::string fullPath(const std::string& path) { return FileUtils::getInstance()->fullPathForFilename(path); }

}

TextureCache::~TextureCache() { stopDelivering(); }

Texture2D* TextureCache::addImage(const std::string& path)
{
    const std::string key = fullPath(path);
    if (key.empty()) return nullptr;
    if (auto* texture = _textures.at(key)) return texture;
    auto image = makeRef<Image>();
    return image->initWithImageFile(key) ? addImage(image, key) : nullptr;
}

Texture2D* TextureCache::addImage(Image* image, const std::string& key)
{
    if (auto* texture = _textures.at(key)) return texture;
    auto texture = makeRef<Texture2D>();
    if (!texture->initWithImage(image)) {
        log("%s can't become a texture", key.c_str());
        return nullptr;
    }
    _textures.insert(key, texture);
    return texture;
}

Texture2D* TextureCache::getWhiteTexture()
{
    static const std::string key = "/cc_2x2_white_image";
    if (auto* texture = getTextureForKey(key)) return texture;
    static constexpr auto pixels = [] {
        std::array<std::uint8_t, 2 * 2 * 4> pixels;
        pixels.fill(255);
        return pixels;
    }();
    auto image = makeRef<Image>();
    image->initWithRawData(pixels, 2, 2, 8);
    return addImage(image, key);
}

void TextureCache::addImageAsync(const std::string& path, const std::function<void(Texture2D*)>& callback)
{
    const std::string key = fullPath(path);
    if (auto* texture = _textures.at(key)) {
        if (callback) callback(texture);
        return;
    }
    if (auto request = std::ranges::find(
            _requests, key, [](auto& request) -> auto& { return request->path; });
        request != _requests.end())
        return (*request)->callbacks.push_back(callback);

    if (!_scheduler) {
        _scheduler = Scheduler::getInstance();   // a game may have set another one
        _scheduler->startDelivery(this, [this] { return deliverNext(); });
    }
    const std::shared_ptr request = _requests.emplace_back(std::make_shared<Request>(key, std::vector{callback}));
    // Other formats are converted when the texture is created: until then, the game may choose another default format,
    // and RGBA8888 can be converted to all of them.
    const bool converts = Texture2D::getDefaultAlphaPixelFormat() == PixelFormat::RGBA8888;
    const auto load = [&request = *request, converts](std::stop_token) {
        request.picture = loadPicture(request.path);
        if (converts && request.picture && request.picture->mipmaps < 2)
            request.picture->convertTo(PixelFormat::RGBA8888);
    };
    const auto finish = [request] { request->isRead = true; };
    _loader.run(load, finish, _scheduler);
}

/// Returns false if the next texture isn't decoded yet, or can wait for the next frame.
bool TextureCache::deliverNext()
{
    if (!_requests.front()->isRead) return false;
    const RefPtr keep(this);
    const auto request = std::move(_requests.front());
    _requests.pop_front();
    if (_requests.empty()) stopDelivering();

    RefPtr<Texture2D> texture = _textures.at(request->path);
    if (!texture && request->picture) {
        auto image = makeRef<Image>();
        image->initWithPicture(std::move(request->picture));
        texture = addImage(image, request->path);
        _disposal.run([picture = image->takePicture()](std::stop_token) {});
    }
    for (auto& callback : request->callbacks)
        if (callback) callback(texture);
    constexpr std::size_t fewRequests = 60;   // at one per frame, they take a second
    return _requests.size() > fewRequests;
}

void TextureCache::stopDelivering()
{
    if (_scheduler) _scheduler->endDelivery(this);
    _scheduler = nullptr;
}

bool TextureCache::reloadTexture(const std::string& fileName)
{
    const std::string key = fullPath(fileName);
    auto* texture = _textures.at(key);
    if (!texture) return addImage(key);
    auto image = makeRef<Image>();
    return image->initWithImageFile(key) && texture->initWithImage(image);
}

Texture2D* TextureCache::getTextureForKey(const std::string& key) const
{
    auto* texture = _textures.at(key);
    return texture ? texture : _textures.at(fullPath(key));
}

std::string TextureCache::getKeyForTexture(const Texture2D* texture) const
{
    const auto found = std::ranges::find_if(_textures, [&](auto& entry) { return entry.second == texture; });
    return found == _textures.end() ? "" : found->first;
}

void TextureCache::removeTexture(Texture2D* texture) { _textures.erase(getKeyForTexture(texture)); }

void TextureCache::removeTextureForKey(const std::string& key)
{
    constexpr int platformWithPKM = 3;
    for (const char* extension : {".png", _simulatePlatform == platformWithPKM ? ".pkm" : ".pvr", ""})
        if (_textures.erase(key + extension) || _textures.erase(fullPath(key + extension))) return;
}

void TextureCache::removeUnusedTextures()
{
    for (auto entry = _textures.begin(); entry != _textures.end();)
        entry = entry->second->getReferenceCount() == 1 ? _textures.erase(entry) : std::next(entry);
    returnMemory();
}

std::string TextureCache::getCachedTextureInfo() const
{
    std::string info;
    std::size_t total = 0;
    for (auto& [key, texture] : _textures) {
        const int bitsPerPixel = texture->getBitsPerPixelForFormat();
        const std::size_t bytes = std::size_t(bitsPerPixel) * texture->getPixelsWide() * texture->getPixelsHigh() / 8;
        total += bytes;
        info += StringUtils::format("\"%s\" rc=%u id=%u %d x %d @ %d bpp => %zu KB\n", key.c_str(),
            texture->getReferenceCount(), texture->getName(), texture->getPixelsWide(), texture->getPixelsHigh(),
            bitsPerPixel, bytes / 1024);
    }
    return info + StringUtils::format("TextureCache dumpDebugInfo: %td textures, for %zu KB (%.2f MB)\n",
                      _textures.size(), total / 1024, total / (1024.0 * 1024));
}

std::string TextureCache::getDescription() const
{
    return StringUtils::format("<TextureCache | Number of textures = %td>", _textures.size());
}

void TextureCache::waitForQuit()
{
    _loader.end();
    _disposal.end();
    _requests.clear();
    stopDelivering();
}

}
