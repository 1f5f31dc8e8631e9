// The structure of armatures, from their files. All armatures with the same name share these records.
#pragma once

#include "engine/armature/data/BaseData.h"
#include "engine/base/Map.h"
#include "engine/math/Vec.h"

#include <string>

namespace ccs {

enum class DisplayType : int { SPRITE, ARMATURE, PARTICLE, NONE };

/// Describes a display of a bone.
class DisplayData : public cc::Ref {
public:
    explicit DisplayData(DisplayType type = DisplayType::NONE) : displayType(type) {}
    /// Returns the name without its extension.
    static std::string changeDisplayToTexture(const std::string& displayName);
    virtual void copy(const DisplayData* other);

    DisplayType displayType;
    std::string displayName;   // of a sprite frame, an armature or a particle file
};

class SpriteDisplayData : public DisplayData {
public:
    SpriteDisplayData() : DisplayData(DisplayType::SPRITE) {}
    void copy(const DisplayData* other) override;

    Pose skinData;   // relative to the bone
};

class ArmatureDisplayData : public DisplayData {
public:
    ArmatureDisplayData() : DisplayData(DisplayType::ARMATURE) {}
};

class ParticleDisplayData : public DisplayData {
public:
    ParticleDisplayData() : DisplayData(DisplayType::PARTICLE) {}
};

/// The rest pose and the displays of a bone.
class BoneData : public BaseData {
public:
    void addDisplayData(DisplayData* displayData) { displayDataList.pushBack(displayData); }
    DisplayData* getDisplayData(int index) const { return elementAt(displayDataList, index); }

    std::string name, parentName;
    cc::Vector<DisplayData*> displayDataList;
};

class ArmatureData : public cc::Ref {
public:
    static constexpr int maxBones = 1024;   // limits the depth of recursion, because all bones may form a single chain

    void addBoneData(BoneData* boneData);   // replaces a bone of the same name
    BoneData* getBoneData(const std::string& boneName) const { return _boneDataMap.at(boneName); }
    const cc::Vector<BoneData*>& getBoneDataList() const { return _boneDataList; }   // in the order of the file
    bool hasTooManyBones() const { return _boneDataList.size() > maxBones; }

    /// Whether keyframes are relative to the rest pose. In older data, they contain the whole pose.
    bool isRelativeToRest() const { return dataVersion >= 0.3f; }

    std::string name;
    float dataVersion = 0.1f;

private:
    cc::Map<std::string, BoneData*> _boneDataMap;
    cc::Vector<BoneData*> _boneDataList;
};

/// An outline in a texture, relative to its pivot.
class ContourData : public cc::Ref {
public:
    void addVertex(const cc::Vec2& vertex) { vertexList.push_back(vertex); }

    std::vector<cc::Vec2> vertexList;
};

/// The size, pivot and contours of a texture.
class TextureData : public cc::Ref {
public:
    void addContourData(ContourData* contourData) { contourDataList.pushBack(contourData); }
    ContourData* getContourData(int index) const { return elementAt(contourDataList, index); }

    std::string name;   // without an extension
    float width = 0, height = 0;
    float pivotX = 0.5f, pivotY = 0.5f;   // the anchor point
    cc::Vector<ContourData*> contourDataList;
};

}
