#include "engine/armature/display/Skin.h"

#include "engine/armature/Armature.h"

namespace ccs {

Skin* Skin::create() { return cc::createWithInit<Skin>(); }

Skin* Skin::create(const std::string& fileName)
{
    return cc::create<Skin>([&](Skin& skin) { return skin.initWithFile(fileName); });
}

Skin* Skin::createWithSpriteFrameName(const std::string& frameName)
{
    return cc::create<Skin>([&](Skin& skin) { return skin.initWithSpriteFrameName(frameName); });
}

bool Skin::initWithFile(const std::string& fileName)
{
    _displayName = fileName;
    return Sprite::initWithFile(fileName);
}

bool Skin::initWithSpriteFrameName(const std::string& frameName)
{
    _displayName = frameName;
    return Sprite::initWithSpriteFrameName(frameName);
}

void Skin::setBone(Bone* bone)
{
    _bone = bone;
    updateArmatureTransform();
}

Bone* Skin::getBone() const { return _bone.get(); }

void Skin::setSkinData(const Pose& skinData)
{
    _skinData = skinData;
    setScale(skinData.scaleX, skinData.scaleY);
    setRotationSkewX(skinData.skewX / cc::degreesToRadians);
    setRotationSkewY(-skinData.skewY / cc::degreesToRadians);
    setPosition(skinData.x, skinData.y);
    _skinTransform = Sprite::getNodeToParentTransform();
    updateArmatureTransform();
}

void Skin::updateArmatureTransform()
{
    if (const Bone* bone = getBone()) _armatureTransform = bone->getNodeToArmatureTransform() * _skinTransform;
}

const cc::Mat4& Skin::getNodeToParentTransform() const
{
    return getBone() ? _armatureTransform : Sprite::getNodeToParentTransform();
}

cc::Mat4 Skin::getNodeToWorldTransform() const { return toWorld(getNodeToParentTransform()); }

cc::Mat4 Skin::getNodeToWorldTransformAR() const { return toWorld(getAnchorToParentTransform()); }

cc::Mat4 Skin::getAnchorToParentTransform() const
{
    cc::Mat4 fromAnchor;
    cc::Mat4::createTranslation(_anchorPointInPoints.x, _anchorPointInPoints.y, 0, &fromAnchor);
    return getNodeToParentTransform() * fromAnchor;
}

cc::Mat4 Skin::toWorld(const cc::Mat4& transform) const
{
    const Bone* bone = getBone();
    if (bone && bone->getArmature()) return bone->getArmature()->getBonesToWorldTransform() * transform;
    return _parent ? _parent->Node::getNodeToWorldTransform() * transform : transform;
}

bool isSpriteContainPoint(const cc::Node* sprite, const cc::Vec2& point, cc::Vec2& outPoint)
{
    outPoint = sprite->convertToNodeSpace(point);
    return cc::Rect(cc::Vec2::ZERO, sprite->getContentSize()).containsPoint(outPoint);
}

}
