#pragma once

#include "engine/armature/data/BaseData.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/sprite/Sprite.h"

namespace ccs {

class Bone;

/// The sprite that a bone shows. On a bone, its transform is relative to the armature, and depends only on the bone and
/// the skin data.
class Skin : public cc::Sprite {
public:
    static Skin* create();
    static Skin* create(const std::string& fileName);
    static Skin* createWithSpriteFrameName(const std::string& frameName);
    using Sprite::initWithFile;
    bool initWithFile(const std::string& fileName) override;
    bool initWithSpriteFrameName(const std::string& frameName) override;
    const std::string& getDisplayName() const { return _displayName; }   // the name of its file or sprite frame

    void setBone(Bone* bone);
    Bone* getBone() const;
    /// Sets the pose relative to the bone. Set the anchor point first, because later changes of it don't move the skin.
    void setSkinData(const Pose& skinData);
    const Pose& getSkinData() const { return _skinData; }
    void updateArmatureTransform();   // called after the bone has moved

    const cc::Mat4& getNodeToParentTransform() const override;
    cc::Mat4 getNodeToWorldTransform() const override;
    cc::Mat4 getNodeToWorldTransformAR() const;   // with the anchor point as the origin
    cc::Mat4 getAnchorToParentTransform() const;

private:
    cc::Mat4 toWorld(const cc::Mat4& transform) const;

    std::string _displayName;
    cc::WeakPtr<Bone> _bone;
    Pose _skinData;
    cc::Mat4 _skinTransform, _armatureTransform;   // relative to the bone, and to the armature
};

/// Whether the sprite's box contains a point in world coordinates. `outPoint` returns the point in the sprite's
/// coordinates.
bool isSpriteContainPoint(const cc::Node* sprite, const cc::Vec2& point, cc::Vec2& outPoint);

}
