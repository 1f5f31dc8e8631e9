#pragma once

#include "engine/math/Vec.h"

#include <string>

namespace sp {

/// Position, rotation and scale of a bone or an image, relative to its parent bone.
struct Pose {
    float x = 0, y = 0;
    float rotation = 0;   // in degrees, counter-clockwise
    float scaleX = 1, scaleY = 1;
};

/// The settings of a bone in the file, with its setup pose.
struct spBoneData : Pose {
    std::string name;
    int parent = -1;   // an earlier bone; -1 for a root
    float length = 0;
    bool inheritScale = true, inheritRotation = true;
};

/// A bone of one skeleton. Animations change its pose. "World" stands for the coordinates of the skeleton's node.
struct spBone : Pose {
    spBone(const spBoneData& data, const spBone* parent) : Pose(data), data(&data), parent(parent) {}

    void setToSetupPose() { static_cast<Pose&>(*this) = *data; }
    void updateWorldTransform(bool flipX, bool flipY);   // call it for the parent first
    cc::Vec2 toWorld(const cc::Vec2& p) const
    {
        return {p.x * m00 + p.y * m01 + worldX, p.x * m10 + p.y * m11 + worldY};
    }

    const spBoneData* data;
    const spBone* parent;
    float m00 = 0, m01 = 0, worldX = 0;
    float m10 = 0, m11 = 0, worldY = 0;
    float worldRotation = 0, worldScaleX = 0, worldScaleY = 0;
};

}
