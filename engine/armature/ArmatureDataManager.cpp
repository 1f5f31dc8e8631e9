#include "engine/armature/ArmatureDataManager.h"

#include "engine/armature/DataReaderHelper.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace ccs {

void ArmatureDataManager::destroyInstance()
{
    DataReaderHelper::purge();
    Shared::destroyInstance();
}

bool ArmatureDataManager::init()
{
    _armatureDatas.clear();
    _animationDatas.clear();
    _textureDatas.clear();
    DataReaderHelper::getInstance()->removeConfigFiles();   // otherwise none of the files could be added again
    return true;
}

// ---- files

void ArmatureDataManager::addArmatureFileInfo(const std::string& configFilePath)
{
    _autoLoadSpriteFile = true;
    DataReaderHelper::getInstance()->addDataFromFile(configFilePath, _autoLoadSpriteFile);
}

void ArmatureDataManager::addArmatureFileInfo(
    const std::string& imagePath, const std::string& plistPath, const std::string& configFilePath)
{
    _autoLoadSpriteFile = false;
    DataReaderHelper::getInstance()->addDataFromFile(configFilePath, _autoLoadSpriteFile);
    addSpriteFrameFromFile(plistPath, imagePath);
}

void ArmatureDataManager::addArmatureFileInfoAsync(const std::string& configFilePath, Progress progress)
{
    _autoLoadSpriteFile = true;
    DataReaderHelper::getInstance()->addDataFromFileAsync(
        {.path = configFilePath, .loadsOwnSheets = true, .progress = std::move(progress)});
}

void ArmatureDataManager::addArmatureFileInfoAsync(
    const std::string& imagePath, const std::string& plistPath, const std::string& configFilePath, Progress progress)
{
    _autoLoadSpriteFile = false;
    // First, because `progress` is called immediately if the file is already known.
    addSpriteFrameFromFile(plistPath, imagePath);
    DataReaderHelper::getInstance()->addDataFromFileAsync(
        {.path = configFilePath, .imagePath = imagePath, .plistPath = plistPath, .progress = std::move(progress)});
}

void ArmatureDataManager::removeArmatureFileInfo(const std::string& configFilePath)
{
    const RelativeData brought = std::move(_relativeDatas[configFilePath]);
    _relativeDatas.erase(configFilePath);
    const auto removeOwn = [&](std::set<std::string> RelativeData::*names, auto remove) {
        const auto isInOther = [&](const std::string& name) {
            return std::ranges::any_of(
                _relativeDatas, [&](auto& other) { return (other.second.*names).contains(name); });
        };
        for (const auto& name : brought.*names)
            if (!isInOther(name)) remove(name);
    };
    removeOwn(&RelativeData::armatures, [this](auto& id) { removeArmatureData(id); });
    removeOwn(&RelativeData::animations, [this](auto& id) { removeAnimationData(id); });
    removeOwn(&RelativeData::textures, [this](auto& id) { removeTextureData(id); });
    removeOwn(&RelativeData::plistFiles,
        [](auto& plist) { cc::SpriteFrameCache::getInstance()->removeSpriteFramesFromFile(plist); });
    DataReaderHelper::getInstance()->removeConfigFile(configFilePath);
}

// ---- records

void ArmatureDataManager::addSpriteFrameFromFile(
    const std::string& plistPath, const std::string& imagePath, const std::string& configFilePath)
{
    _relativeDatas[configFilePath].plistFiles.insert(plistPath);
    cc::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(plistPath, imagePath);
}

void ArmatureDataManager::addArmatureData(const std::string& id, ArmatureData* data, const std::string& configFilePath)
{
    _relativeDatas[configFilePath].armatures.insert(id);
    _armatureDatas.insert(id, data);
}

void ArmatureDataManager::addAnimationData(
    const std::string& id, AnimationData* data, const std::string& configFilePath)
{
    _relativeDatas[configFilePath].animations.insert(id);
    _animationDatas.insert(id, data);
}

void ArmatureDataManager::addTextureData(const std::string& id, TextureData* data, const std::string& configFilePath)
{
    _relativeDatas[configFilePath].textures.insert(id);
    _textureDatas.insert(id, data);
}

}
