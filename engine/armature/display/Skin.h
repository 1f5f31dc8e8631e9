#pragma once

#include "engine/2d/sprite/Sprite.h"
#include "engine/armature/data/BaseData.h"
#include "engine/base/WeakPtr.h"

namespace ccs {

class Bone;

/// The sprite that a bone shows. On a bone its transform leads to the armature, and follows from the bone and the skin
/// data alone.
class Skin : public cc::Sprite {
public:
    static Skin* create();
    static Skin* create(const std::string& fileName);
    static Skin* createWithSpriteFrameName(const std::string& frameName);
    using Sprite::initWithFile;
    bool initWithFile(const std::string& fileName) override;
    bool initWithSpriteFrameName(const std::string& frameName) override;
    const std::string& getDisplayName() const { return _displayName; }   // of that file or frame

    void setBone(Bone* bone);
    Bone* getBone() const;
    void setSkinData(const Pose& skinData);   // seen from the bone, with the anchor point that it has now
    const Pose& getSkinData() const { return _skinData; }
    void updateArmatureTransform();   // after the bone moved

    const cc::Mat4& getNodeToParentTransform() const override;
    cc::Mat4 getNodeToWorldTransform() const override;
    cc::Mat4 getNodeToWorldTransformAR() const;   // from its anchor point
    cc::Mat4 getAnchorToParentTransform() const;

private:
    cc::Mat4 toWorld(const cc::Mat4& transform) const;

    std::string _displayName;
    cc::WeakPtr<Bone> _bone;
    Pose _skinData;
    cc::Mat4 _skinTransform, _armatureTransform;   // to the bone, and on to the armature
};

/// Whether a point of the world lies in the box of the sprite; `outPoint` is that point in the sprite's space.
bool isSpriteContainPoint(const cc::Node* sprite, const cc::Vec2& point, cc::Vec2& outPoint);

}
