#pragma once

#include "engine/armature/data/AnimationData.h"
#include "engine/base/Shared.h"

#include <functional>
#include <set>

namespace ccs {

/// The names of all records that one file has added, so that they can be removed with it.
struct RelativeData {
    std::set<std::string> plistFiles, armatures, animations, textures;
};

/// Holds the data of all added armature files, by name. Existing armatures keep their data when a file is removed.
class ArmatureDataManager : public cc::Ref, public cc::Shared<ArmatureDataManager> {
public:
    /// Called with the loaded part of the requested files, from 0 to 1.
    using Progress = std::function<void(float)>;

    static void destroyInstance();
    bool init();   // removes all records

    // ---- files with the extension .xml, .json or .ExportJson; each is read only once, until it is removed
    void addArmatureFileInfo(const std::string& configFilePath);   // also loads the sprite sheets that the file names
    void addArmatureFileInfo(
        const std::string& imagePath, const std::string& plistPath, const std::string& configFilePath);
    void addArmatureFileInfoAsync(const std::string& configFilePath, Progress progress);
    void addArmatureFileInfoAsync(const std::string& imagePath, const std::string& plistPath,
        const std::string& configFilePath, Progress progress);
    /// Removes the records that this file has added, except those that another file has added, too.
    void removeArmatureFileInfo(const std::string& configFilePath);
    /// Whether the last file was added without a separate sprite sheet.
    bool isAutoLoadSpriteFile() const { return _autoLoadSpriteFile; }

    // ---- records; they are removed together with the file `configFilePath`
    void addSpriteFrameFromFile(
        const std::string& plistPath, const std::string& imagePath, const std::string& configFilePath = "");
    void addArmatureData(const std::string& id, ArmatureData* data, const std::string& configFilePath = "");
    void addAnimationData(const std::string& id, AnimationData* data, const std::string& configFilePath = "");
    void addTextureData(const std::string& id, TextureData* data, const std::string& configFilePath = "");
    ArmatureData* getArmatureData(const std::string& id) const { return _armatureDatas.at(id); }
    AnimationData* getAnimationData(const std::string& id) const { return _animationDatas.at(id); }
    TextureData* getTextureData(const std::string& id) const { return _textureDatas.at(id); }
    void removeArmatureData(const std::string& id) { _armatureDatas.erase(id); }
    void removeAnimationData(const std::string& id) { _animationDatas.erase(id); }
    void removeTextureData(const std::string& id) { _textureDatas.erase(id); }
    const cc::Map<std::string, ArmatureData*>& getArmatureDatas() const { return _armatureDatas; }
    const cc::Map<std::string, AnimationData*>& getAnimationDatas() const { return _animationDatas; }
    const cc::Map<std::string, TextureData*>& getTextureDatas() const { return _textureDatas; }

private:
    cc::Map<std::string, ArmatureData*> _armatureDatas;
    cc::Map<std::string, AnimationData*> _animationDatas;
    cc::Map<std::string, TextureData*> _textureDatas;
    std::unordered_map<std::string, RelativeData> _relativeDatas;   // by the path of the file
    bool _autoLoadSpriteFile = false;
};

}
