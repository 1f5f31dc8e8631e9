#pragma once

#include "engine/base/Map.h"
#include "engine/base/Shared.h"
#include "engine/base/Value.h"
#include "engine/scene/sprite/SpriteFrame.h"

#include <unordered_set>

namespace cc {

/// The frames of all loaded sprite sheets, by name. A frame that was removed is loaded again when it is requested.
class SpriteFrameCache : public Ref, public Shared<SpriteFrameCache> {
public:
    bool init() { return true; }

    /// Loads each sheet once. If `hero.plist` doesn't name its picture, it is `hero.png`.
    void addSpriteFramesWithFile(const std::string& plist);
    void addSpriteFramesWithFile(const std::string& plist, const std::string& textureFileName);
    void addSpriteFramesWithFile(const std::string& plist, Texture2D* texture);
    void addSpriteFramesWithDictionary(
        ValueMap dictionary, Texture2D* texture, const std::string& plist, const std::string& picture = {});
    void addSpriteFrame(SpriteFrame* frame, const std::string& name);

    /// Null if there is no such frame. The name may be an alias, and may omit the extension.
    SpriteFrame* getSpriteFrameByName(const std::string& name, bool retried = false);
    SpriteFrame* requireSpriteFrame(const std::string& name);   // logs an error if there is no such frame

    void removeSpriteFrames();
    void removeUnusedSpriteFrames();
    void purge() { removeUnusedSpriteFrames(); }
    void removeSpriteFrameByName(const std::string& name);
    void removeSpriteFramesFromFile(const std::string& plist);
    void removeSpriteFramesFromDictionary(ValueMap dictionary);
    void removeSpriteFramesFromTexture(Texture2D* texture);

    void setSimulatePlatform(int platform) { _simulatePlatform = platform; }

private:
    struct Source {
        std::string plist, picture;   // the picture is empty if it is the sheet's own
    };

    template<class Condition> bool removeIf(Condition condition);

    Map<std::string, SpriteFrame*> _spriteFrames;
    std::unordered_map<std::string, std::string> _aliases;   // from alias to frame name
    /// The sheets that contain a frame, by its name. The first sheet has provided the frame. Entries stay when frames
    /// are removed, so that these can be loaded again.
    std::unordered_map<std::string, std::vector<Source>> _sources;
    std::unordered_set<std::string> _loadedFileNames;
    int _simulatePlatform = 0;
};

}
