#include "engine/armature/data/ArmatureData.h"

namespace ccs {

std::string DisplayData::changeDisplayToTexture(const std::string& displayName)
{
    return displayName.substr(0, displayName.rfind('.'));
}

void DisplayData::copy(const DisplayData* other)
{
    displayType = other->displayType;
    displayName = other->displayName;
}

void SpriteDisplayData::copy(const DisplayData* other)
{
    DisplayData::copy(other);
    if (auto* sprite = dynamic_cast<const SpriteDisplayData*>(other)) skinData = sprite->skinData;
}

void ArmatureData::addBoneData(BoneData* boneData)
{
    if (BoneData* namesake = getBoneData(boneData->name)) _boneDataList.eraseObject(namesake);
    _boneDataList.pushBack(boneData);
    _boneDataMap.insert(boneData->name, boneData);
}

}
