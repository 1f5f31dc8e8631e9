#pragma once

#include "engine/base/Current.h"
#include "engine/base/JobQueue.h"
#include "engine/base/Map.h"
#include "engine/image/Picture.h"
#include "engine/renderer/texture/Texture2D.h"

#include <functional>
#include <memory>

namespace cc {

/// Keeps one texture for each image file, which all nodes share.
class TextureCache : public Ref, public Current<TextureCache> {
public:
    ~TextureCache() override;

    Texture2D* addImage(const std::string& path);   // null if the image can't be loaded
    Texture2D* addImage(Image* image, const std::string& key);
    Texture2D* getWhiteTexture();   // for nodes without a picture
    /// Decodes the image on another thread, and creates one texture per frame, or more if over 60 are waiting. Always
    /// calls `callback`: with null if the image can't be loaded, and at once if the texture is in the cache.
    virtual void addImageAsync(const std::string& path, const std::function<void(Texture2D*)>& callback);
    bool reloadTexture(const std::string& fileName);

    Texture2D* getTextureForKey(const std::string& key) const;
    std::string getKeyForTexture(const Texture2D* texture) const;   // empty if the texture isn't in the cache
    void removeTexture(Texture2D* texture);
    void removeTextureForKey(const std::string& key);   // the extension may be missing for .png, .pvr and .pkm
    void removeAllTextures() { _textures.clear(); }
    void removeUnusedTextures();
    std::string getCachedTextureInfo() const;
    virtual std::string getDescription() const;
    void setSimulatePlatform(int platform) { _simulatePlatform = platform; }

    void waitForQuit();   // ends its threads; pending callbacks are not called

private:
    struct Request {
        std::string path;
        std::vector<std::function<void(Texture2D*)>> callbacks;
        std::optional<Picture> picture{};   // empty if the file can't be decoded
        bool isRead = false;
    };
    bool deliverNext();
    void stopDelivering();

    Map<std::string, Texture2D*> _textures;
    std::deque<std::shared_ptr<Request>> _requests;   // pending, the oldest first
    JobQueue _loader{"TextureCache"};
    JobQueue _disposal{"PixelDisposal"};   // frees the pixels of loaded images; 16 MB take 2 ms
    RefPtr<Scheduler> _scheduler;          // calls `deliverNext` while there are requests
    int _simulatePlatform = 0;
};

}
