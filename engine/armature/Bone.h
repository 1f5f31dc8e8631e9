#pragma once

#include "engine/2d/node/Node.h"
#include "engine/armature/Tween.h"
#include "engine/armature/display/DisplayManager.h"

namespace ccs {

class Armature;
class ColliderDetector;

/// A joint of an armature, which shows one display at a time. As a node every bone is a child of the armature, in the
/// order of drawing; which bone carries which is a tree of its own. The node's position, scale and skew are added to
/// what the keyframes say. They turn it in radians, unlike other nodes, as `setRotation3D` does; `setRotation` and
/// `setVisible` do nothing.
class Bone final : public cc::Node {
public:
    static Bone* create(const std::string& name = "") { return cc::autoreleased<Bone>(name); }
    explicit Bone(const std::string& name = "");
    ~Bone() override;
    bool init() override { return init(""); }
    bool init(const std::string& name);

    void setName(const std::string& name) { _name = name; }
    const std::string& getName() const { return _name; }
    void setBoneData(BoneData* boneData);   // with its name and its displays
    BoneData* getBoneData() const { return _boneData; }
    void setArmature(Armature* armature);
    Armature* getArmature() const;

    // ---- the tree of bones
    void addChildBone(Bone* child);                      // not one that carries this bone
    void removeChildBone(Bone* child, bool recursion);   // and hides it
    void removeFromParent(bool recursion);
    void detachFromParentBone();             // with all that it shows and carries
    bool carries(const Bone* other) const;   // or is the same
    void setParentBone(Bone* parent) { _parentBone = parent; }
    Bone* getParentBone() const { return _parentBone.get(); }
    const cc::Vector<Node*>& getChildren() const override { return _childBones; }
    std::ptrdiff_t getChildrenCount() const override { return _childBones.size(); }

    // ---- what it shows: see DisplayManager
    DisplayManager* getDisplayManager() const { return _displayManager; }
    void addDisplay(DisplayData* displayData, int index) { _displayManager->addDisplay(displayData, index); }
    void addDisplay(Node* display, int index) { _displayManager->addDisplay(display, index); }
    void removeDisplay(int index) { _displayManager->removeDisplay(index); }
    void changeDisplayWithIndex(int index, bool force) { _displayManager->changeDisplayWithIndex(index, force); }
    void changeDisplayWithName(const std::string& name, bool force)
    {
        _displayManager->changeDisplayWithName(name, force);
    }
    Node* getDisplayRenderNode() const { return _displayManager->getDisplayRenderNode(); }
    DisplayType getDisplayRenderNodeType() const { return _displayManager->getDisplayRenderNodeType(); }
    ColliderDetector* getColliderDetector() const;
    void setChildArmature(Armature* armature);
    Armature* getChildArmature() const;
    ArmatureAnimation* getNestedAnimation() const;   // of that armature

    /// Whether it keeps its display in a movement that has no track for it.
    void setIgnoreMovementBoneData(bool ignore) { _ignoreMovementBoneData = ignore; }
    bool isIgnoreMovementBoneData() const { return _ignoreMovementBoneData; }

    void setBlendFunc(const cc::BlendFunc& blendFunc);
    const cc::BlendFunc& getBlendFunc() const { return _blendFunc; }
    void setBlendDirty(bool dirty);
    bool isBlendDirty() const { return _blendDirty; }   // until then its pictures blend as their textures ask

    // Its colour is the armature's times that of the keyframes; it has none of its own.
    void updateDisplayedColor(const cc::Color3B& parentColor) override;
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
    void updateColor() override;
    void updateZOrder();

    // ---- its pose
    Tween* getTween() const { return _tween; }
    FrameData* getTweenData() const { return _tweenData; }   // as the keyframes have it, without the rest pose
    BaseData* getWorldInfo() const { return _worldInfo; }    // all together, seen from the outermost armature
    const cc::Mat4& getNodeToArmatureTransform() const { return _worldTransform; }
    cc::Mat4 getNodeToWorldTransform() const override;
    bool isRelativeToRest() const { return _isRelativeToRest; }
    void setTransformDirty(bool dirty) { _boneTransformDirty = dirty; }
    bool isTransformDirty() const { return _boneTransformDirty; }
    void update(float dt) override;   // with its display and the bones that it carries

private:
    void markTransformDirty() override;
    void compose(const Bone* carrier);
    void applyParentTransform(const Bone& parent);

    std::string _name;
    cc::RefPtr<BoneData> _boneData;
    cc::WeakPtr<Armature> _armature;
    cc::WeakPtr<Bone> _parentBone;
    cc::Vector<Node*> _childBones;
    cc::RefPtr<DisplayManager> _displayManager;
    cc::RefPtr<Armature> _childArmature;
    cc::RefPtr<Tween> _tween;
    cc::RefPtr<FrameData> _tweenData;
    cc::RefPtr<BaseData> _worldInfo;
    cc::Mat4 _worldTransform;
    cc::BlendFunc _blendFunc = cc::BlendFunc::ALPHA_NON_PREMULTIPLIED;
    // Every pose that a bone takes has a number of its own: so those that it carries know when to follow.
    std::uint64_t _poseNumber = 0, _carrierPoseNumber = 0;
    bool _boneTransformDirty = true;
    bool _blendDirty = false;
    bool _ignoreMovementBoneData = false;
    bool _isRelativeToRest = false;
    bool _isTinting = false;
};

}
