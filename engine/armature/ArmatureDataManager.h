#pragma once

#include "engine/armature/data/AnimationData.h"
#include "engine/base/Shared.h"

#include <functional>
#include <set>

namespace ccs {

/// What one file brought, to be removed with it.
struct RelativeData {
    std::set<std::string> plistFiles, armatures, animations, textures;
};

/// The data of all armature files that were added, by name. An armature keeps its own data when the file is removed.
class ArmatureDataManager : public cc::Ref, public cc::Shared<ArmatureDataManager> {
public:
    /// Is told which part of the files that were asked for is done, from 0 to 1.
    using Progress = std::function<void(float)>;

    static void destroyInstance();
    bool init();   // forgets all records

    // ---- files, ".xml", ".json" or ".ExportJson"; each is read once, until it is removed
    void addArmatureFileInfo(const std::string& configFilePath);   // with the sprite sheets that it names
    void addArmatureFileInfo(
        const std::string& imagePath, const std::string& plistPath, const std::string& configFilePath);
    void addArmatureFileInfoAsync(const std::string& configFilePath, Progress progress);
    void addArmatureFileInfoAsync(const std::string& imagePath, const std::string& plistPath,
        const std::string& configFilePath, Progress progress);
    void removeArmatureFileInfo(const std::string& configFilePath);     // with all that no other file has brought, too
    bool isAutoLoadSpriteFile() const { return _autoLoadSpriteFile; }   // the last file was added without a sheet

    // ---- records; the last argument is the file with which they will be removed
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
