#pragma once

#include "engine/2d/sprite/SpriteFrame.h"
#include "engine/base/Map.h"
#include "engine/base/Shared.h"
#include "engine/base/Value.h"

#include <unordered_set>

namespace cc {

/// The pictures of all sheets by name. It remembers the sheet of each, and reads that again when a picture that was
/// dropped is asked for.
class SpriteFrameCache : public Ref, public Shared<SpriteFrameCache> {
public:
    bool init() { return true; }

    void addSpriteFramesWithFile(const std::string& plist);   // once; the sheet names its texture
    void addSpriteFramesWithFile(const std::string& plist, const std::string& textureFileName);
    void addSpriteFramesWithFile(const std::string& plist, Texture2D* texture);
    void addSpriteFramesWithDictionary(
        ValueMap dictionary, Texture2D* texture, const std::string& plist, const std::string& picture = {});
    void addSpriteFrame(SpriteFrame* frame, const std::string& name);

    /// Null when there is none. The name may be an alias, and may lack its extension.
    SpriteFrame* getSpriteFrameByName(const std::string& name, bool retried = false);
    SpriteFrame* requireSpriteFrame(const std::string& name);   // the log says so when there is none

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
        std::string plist, picture;   // empty where the sheet names it
    };

    template<class Condition> bool removeIf(Condition condition);

    Map<std::string, SpriteFrame*> _spriteFrames;
    std::unordered_map<std::string, std::string> _aliases;   // to the name of the frame
    /// The sheet that has brought the frame of a name, also when that is gone, and then those that found it there.
    std::unordered_map<std::string, std::vector<Source>> _sources;
    std::unordered_set<std::string> _loadedFileNames;
    int _simulatePlatform = 0;
};

}
