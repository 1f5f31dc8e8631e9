#pragma once

#include "engine/armature/Tween.h"
#include "engine/armature/display/DisplayManager.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/scene/node/Node.h"

namespace ccs {

class Armature;
class ColliderDetector;

/// A bone of an armature. It shows one display at a time. Every bone is a child node of the armature, sorted by drawing
/// order; parent and child bones form a tree of their own. The bone's position, scale and skew are combined with those
/// of the keyframes. Its skew and `setRotation3D` are in radians, unlike in other nodes. `setRotation` and `setVisible`
/// have no effect.
class Bone final : public cc::Node {
public:
    static Bone* create(const std::string& name = "") { return cc::autoreleased<Bone>(name); }
    explicit Bone(const std::string& name = "");
    ~Bone() override;
    bool init() override { return init(""); }
    bool init(const std::string& name);

    void setName(const std::string& name) { _name = name; }
    const std::string& getName() const { return _name; }
    void setBoneData(BoneData* boneData);   // also takes the name and the displays from the data
    BoneData* getBoneData() const { return _boneData; }
    void setArmature(Armature* armature);
    Armature* getArmature() const;

    // ---- the tree of bones
    void addChildBone(Bone* child);   // ignores a bone that is this one or above it
    /// Removes a child bone and hides its display. With `recursion`, does the same to all bones below it.
    void removeChildBone(Bone* child, bool recursion);
    void removeFromParent(bool recursion);
    void detachFromParentBone();              // the bone keeps its display and its child bones
    bool contains(const Bone* other) const;   // whether the other bone is this one or below it
    void setParentBone(Bone* parent) { _parentBone = parent; }
    Bone* getParentBone() const { return _parentBone.get(); }
    const cc::Vector<Node*>& getChildren() const override { return _childBones; }
    std::ptrdiff_t getChildrenCount() const override { return _childBones.size(); }

    // ---- displays: see DisplayManager
    DisplayManager* getDisplayManager() const { return _displayManager; }
    void addDisplay(DisplayData* displayData, int index) { _displayManager->addDisplay(displayData, index); }
    /// Put a sprite or label into a `cc.Node`, and add that node. Otherwise the sprite leaves the bone when the bone
    /// turns. Move and scale the sprite, not the node.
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
    ArmatureAnimation* getNestedAnimation() const;   // the animation of the armature that this bone shows, or null

    /// Whether this bone keeps its display during a movement that has no track for it. Otherwise the display is hidden.
    void setIgnoreMovementBoneData(bool ignore) { _ignoreMovementBoneData = ignore; }
    bool isIgnoreMovementBoneData() const { return _ignoreMovementBoneData; }

    void setBlendFunc(const cc::BlendFunc& blendFunc);
    const cc::BlendFunc& getBlendFunc() const { return _blendFunc; }
    void setBlendDirty(bool dirty);
    /// Whether the skin uses the blend function of this bone, instead of the one of its texture.
    bool isBlendDirty() const { return _blendDirty; }

    // A bone has no colour of its own: its display gets the armature's colour, multiplied by that of the keyframes.
    void updateDisplayedColor(const cc::Color3B& parentColor) override;
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
    void updateColor() override;
    void updateZOrder();

    // ---- pose
    Tween* getTween() const { return _tween; }
    FrameData* getTweenData() const { return _tweenData; }   // the pose from the keyframes, without the rest pose
    BaseData* getWorldInfo() const { return _worldInfo; }    // the complete pose, relative to the outermost armature
    const cc::Mat4& getNodeToArmatureTransform() const { return _worldTransform; }
    cc::Mat4 getNodeToWorldTransform() const override;
    bool isRelativeToRest() const { return _isRelativeToRest; }
    void setTransformDirty(bool dirty) { _boneTransformDirty = dirty; }
    bool isTransformDirty() const { return _boneTransformDirty; }
    void update(float dt) override;   // also updates the display and the child bones

private:
    void markTransformDirty() override;
    void compose(const Bone* parent);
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
    // Each new pose of any bone gets a unique number, so that child bones notice when their parent's pose has changed.
    std::uint64_t _poseNumber = 0, _parentPoseNumber = 0;
    bool _boneTransformDirty = true;
    bool _blendDirty = false;
    bool _ignoreMovementBoneData = false;
    bool _isRelativeToRest = false;
    bool _isTinting = false;
};

}
