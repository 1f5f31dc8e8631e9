#pragma once

#include "engine/base/Current.h"
#include "engine/base/JobQueue.h"
#include "engine/base/Map.h"
#include "engine/image/Picture.h"
#include "engine/renderer/texture/Texture2D.h"

#include <functional>
#include <memory>

namespace cc {

/// One texture for each picture file, however many nodes show it.
class TextureCache : public Ref, public Current<TextureCache> {
public:
    ~TextureCache() override;

    Texture2D* addImage(const std::string& path);   // null for a picture that can't be shown
    Texture2D* addImage(Image* image, const std::string& key);
    /// Decodes on another thread, and makes one texture a frame; where more than 60 wait, as many as go unnoticed. Always
    /// calls back, with null when there is no such picture.
    virtual void addImageAsync(const std::string& path, const std::function<void(Texture2D*)>& callback);
    bool reloadTexture(const std::string& fileName);

    Texture2D* getTextureForKey(const std::string& key) const;
    std::string getKeyForTexture(const Texture2D* texture) const;   // empty for a stranger
    void removeTexture(Texture2D* texture);
    void removeTextureForKey(const std::string& key);   // that of a .png, .pvr or .pkm also without the extension
    void removeAllTextures() { _textures.clear(); }
    void removeUnusedTextures();
    std::string getCachedTextureInfo() const;
    virtual std::string getDescription() const;
    void setSimulatePlatform(int platform) { _simulatePlatform = platform; }

    void waitForQuit();   // ends the loader thread; what it has not delivered is forgotten

private:
    struct Request {
        std::string path;
        std::vector<std::function<void(Texture2D*)>> callbacks;
        std::optional<Picture> picture{};   // nothing when the file can't be shown
        bool isRead = false;
    };
    bool deliverNext();
    void stopDelivering();

    Map<std::string, Texture2D*> _textures;
    std::deque<std::shared_ptr<Request>> _requests;   // under way, the oldest first
    JobQueue _loader{"TextureCache"};
    RefPtr<Scheduler> _scheduler;   // calls `deliverNext` while there are requests
    int _simulatePlatform = 0;
};

}
