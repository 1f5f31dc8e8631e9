#include "engine/armature/Bone.h"

#include "engine/armature/Armature.h"
#include "engine/armature/data/TransformHelp.h"
#include "engine/base/ScopedFlag.h"

#include <limits>

namespace ccs {

using cc::RefPtr;

Bone::Bone(const std::string& name) { init(name); }

Bone::~Bone() = default;

bool Bone::init(const std::string& name)
{
    const RefPtr keep(this);   // a script can let the old display hold the last reference to this bone
    _name = name;
    _boneData = cc::makeRef<BoneData>();
    _tweenData = cc::makeRef<FrameData>();
    _worldInfo = cc::makeRef<BaseData>();
    _tween = cc::makeRef<Tween>();
    _displayManager = cc::makeRef<DisplayManager>();
    _boneTransformDirty = true;
    return _tween->init(this) && _displayManager->init(this);
}

void Bone::setBoneData(BoneData* boneData)
{
    if (!boneData) return;
    _boneData = boneData;
    _name = boneData->name;
    _localZOrder = boneData->zOrder;
    _boneTransformDirty = true;
    _displayManager->initDisplayList(boneData);
}

void Bone::setArmature(Armature* armature)
{
    Node* display = getDisplayRenderNode();
    if (display && display->getParent() && display->getParent() == getArmature()) display->removeFromParent();
    _armature = armature;
    if (!armature) return;
    _tween->setAnimation(armature->getAnimation());
    _isRelativeToRest = armature->getArmatureData() && armature->getArmatureData()->isRelativeToRest();
}

Armature* Bone::getArmature() const { return _armature.get(); }

// ---- the tree of bones

void Bone::addChildBone(Bone* child)
{
    if (_childBones.contains(child) || child->contains(this)) return;
    _childBones.pushBack(child);
    child->setParentBone(this);
}

void Bone::removeChildBone(Bone* child, bool recursion)
{
    if (!_childBones.contains(child)) return;
    const RefPtr keep(child);
    _childBones.eraseObject(child);
    child->setParentBone(nullptr);
    if (recursion)
        for (Node* below : cc::Vector(child->_childBones)) child->removeChildBone(static_cast<Bone*>(below), true);
    child->getDisplayManager()->setCurrentDecorativeDisplay(nullptr);
}

void Bone::removeFromParent(bool recursion)
{
    if (Bone* parent = getParentBone()) parent->removeChildBone(this, recursion);
}

void Bone::detachFromParentBone()
{
    Bone* parent = getParentBone();
    _parentBone = nullptr;
    if (parent) parent->_childBones.eraseObject(this);
}

bool Bone::contains(const Bone* other) const
{
    const auto containsOther = [other](const Node* child) { return static_cast<const Bone*>(child)->contains(other); };
    return this == other || std::ranges::any_of(_childBones, containsOther);
}

// ---- displays

ColliderDetector* Bone::getColliderDetector() const
{
    auto* display = _displayManager->getCurrentDecorativeDisplay();
    return display ? display->colliderDetector : nullptr;
}

void Bone::setChildArmature(Armature* armature)
{
    if (_childArmature && !armature) _childArmature->setParentBone(nullptr);
    _childArmature = armature;
}

Armature* Bone::getChildArmature() const { return _childArmature; }

ArmatureAnimation* Bone::getNestedAnimation() const
{
    return _childArmature ? _childArmature->getAnimation() : nullptr;
}

void Bone::setBlendFunc(const cc::BlendFunc& blendFunc)
{
    if (blendFunc == _blendFunc) return;
    _blendFunc = blendFunc;
    setBlendDirty(true);
}

void Bone::setBlendDirty(bool dirty)
{
    _blendDirty = dirty;
    _displayManager->updateBlending();
}

void Bone::updateDisplayedColor(const cc::Color3B& parentColor)
{
    _realColor = cc::Color3B::WHITE;
    Node::updateDisplayedColor(parentColor);
}

void Bone::updateDisplayedOpacity(std::uint8_t parentOpacity)
{
    _realOpacity = 255;
    Node::updateDisplayedOpacity(parentOpacity);
}

void Bone::updateColor()
{
    Node* display = getDisplayRenderNode();
    const cc::ScopedFlag cycleGuard(_isTinting);
    if (!display || cycleGuard.wasSet()) return;
    const Pose& tint = *_tweenData;
    display->setColor(cc::Color3B(
        _displayedColor.r * tint.r / 255, _displayedColor.g * tint.g / 255, _displayedColor.b * tint.b / 255));
    display->setOpacity(_displayedOpacity * tint.a / 255);
}

void Bone::updateZOrder()
{
    using Limits = std::numeric_limits<int>;
    const std::int64_t atRest = _isRelativeToRest ? _boneData->zOrder : 0;
    setLocalZOrder(std::clamp<std::int64_t>(atRest + _tweenData->zOrder, Limits::min(), Limits::max()));
}

// ---- pose

cc::Mat4 Bone::getNodeToWorldTransform() const
{
    const Armature* armature = getArmature();
    return armature ? armature->getBonesToWorldTransform() * _worldTransform : _worldTransform;
}

void Bone::update(float dt)
{
    const RefPtr keep(this);   // listeners of a nested armature may release this bone
    const Armature* armature = getArmature();
    const Bone* parent = getParentBone();
    if (!parent && armature) parent = armature->getParentBone();

    const bool armatureMoved = armature && armature->getArmatureTransformDirty();
    const bool parentMoved = (parent ? parent->_poseNumber : 0) != _parentPoseNumber;
    const bool moved = _boneTransformDirty || parentMoved;
    _boneTransformDirty = false;
    if (moved) compose(parent);

    _displayManager->update(dt, moved || armatureMoved);
    for (std::ptrdiff_t i = 0; i < _childBones.size(); ++i) _childBones[i]->update(dt);
}

void Bone::markTransformDirty()
{
    Node::markTransformDirty();
    _boneTransformDirty = true;
}

void Bone::compose(const Bone* parent)
{
    Pose& pose = *_worldInfo;
    pose = *_tweenData;
    if (_isRelativeToRest) {
        TransformHelp::nodeConcat(pose, *_boneData);
        pose.scaleX -= 1;
        pose.scaleY -= 1;
    }
    pose.x += _position.x;
    pose.y += _position.y;
    pose.scaleX *= _scaleX;
    pose.scaleY *= _scaleY;
    pose.skewX += _skewX + _rotation3DX;
    pose.skewY += _skewY - _rotation3DY;
    if (parent) applyParentTransform(*parent);

    TransformHelp::nodeToMatrix(pose, _worldTransform);

    static std::uint64_t lastPoseNumber = 0;
    _poseNumber = ++lastPoseNumber;
    _parentPoseNumber = parent ? parent->_poseNumber : 0;
}

/// Doesn't multiply the matrices, because the editor doesn't shear a rotated bone below a stretched one.
void Bone::applyParentTransform(const Bone& parent)
{
    const float* m = parent._worldTransform.m;
    const Pose& above = *parent._worldInfo;
    Pose& pose = *_worldInfo;
    const float x = pose.x, y = pose.y;
    pose.x = x * m[0] + y * m[4] + above.x;
    pose.y = x * m[1] + y * m[5] + above.y;
    pose.scaleX *= above.scaleX;
    pose.scaleY *= above.scaleY;
    pose.skewX += above.skewX;
    pose.skewY += above.skewY;
}

}
