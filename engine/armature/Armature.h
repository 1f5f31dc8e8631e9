#pragma once

#include "engine/armature/ArmatureAnimation.h"
#include "engine/armature/Bone.h"
#include "engine/scene/sprite/BlendProtocol.h"

#include <unordered_set>

namespace ccs {

class BatchNode;

/// A character with skeletal animation. It is built from the data that the ArmatureDataManager has under its name. The
/// origin of that data is at the node's position. The content size and the anchor point describe the bounding box of
/// the first pose. The armature's own blend function has no effect; those of its bones do.
///
///     ArmatureDataManager::getInstance()->addArmatureFileInfo("robot.ExportJson");
///     auto* robot = Armature::create("robot");
///     robot->getAnimation()->play("walk");
class Armature : public cc::Node, public cc::BlendProtocol {
public:
    // Null when the name is unknown. An armature without a name has no bones.
    static Armature* create() { return create(""); }
    static Armature* create(const std::string& name);
    static Armature* create(const std::string& name, Bone* parentBone);
    Armature();
    ~Armature() override;
    bool init() override { return init(""); }
    bool init(const std::string& name);
    bool init(const std::string& name, Bone* parentBone);

    void setName(const std::string& name) { _name = name; }
    const std::string& getName() const { return _name; }
    void setVersion(float version) { _version = version; }   // only stored; has no effect
    float getVersion() const { return _version; }
    void setArmatureData(ArmatureData* data) { _armatureData = data; }
    ArmatureData* getArmatureData() const { return _armatureData; }
    void setAnimation(ArmatureAnimation* animation);
    ArmatureAnimation* getAnimation() const { return _animation; }

    // ---- bones
    void addBone(Bone* bone, const std::string& parentName);
    /// With `recursion`, also removes the bones below this one. Otherwise they become children of its parent bone.
    void removeBone(Bone* bone, bool recursion);
    void changeBoneParent(Bone* bone, const std::string& parentName);
    Bone* getBone(const std::string& name) const { return _boneDic.at(name); }
    const cc::Map<std::string, Bone*>& getBoneDic() const { return _boneDic; }
    const cc::Vector<Bone*>& getBones() const { return _bones; }   // in the order in which they were added
    /// The frontmost bone whose skin contains this point, in world coordinates. Null when there is none.
    Bone* getBoneAtPoint(float x, float y) const;

    // ---- the armature that shows this one, and the batch node
    void setParentBone(Bone* parentBone);   // the bone of another armature that shows this armature, or null
    Bone* getParentBone() const { return _parentBone.get(); }
    /// Whether the node is this armature or above it, also through the bones that show this armature.
    bool isPartOf(const Node* node) const;
    const Armature* getOuterArmature() const;   // the armature that shows this one, or null
    void setBatchNode(BatchNode* batchNode);
    BatchNode* getBatchNode() const;
    void setParent(Node* parent) override;
    /// Becomes the parent of a display without making it a child node, because particle systems read their parent's
    /// transform. `removeChild` removes such a display, too.
    void adopt(Node* display);
    void removeChild(Node* child, bool cleanup = true) override;

    // ---- transform
    void updateOffsetPoint();
    void setAnchorPoint(const cc::Vec2& anchorPoint) override;
    const cc::Vec2& getAnchorPointInPoints() const override { return _realAnchorPointInPoints; }
    cc::Rect getBoundingBox() const override;   // around the current pose
    // The transforms of a nested armature's bones are relative to the outermost armature.
    cc::Mat4 getBonesToParentTransform() const;   // the transform of this armature in that space
    cc::Mat4 getBonesToWorldTransform() const;
    /// True if the armature has moved since its last update.
    bool getArmatureTransformDirty() const { return _armatureTransformDirty; }

    // ---- each frame
    void onEnter() override;
    void update(float dt) override;   // also runs the update function and the components of the node
    void advance(float dt);           // only the animation and the bones
    using Node::draw;
    void draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;
    void drawContour();   // draws the outlines of the colliders immediately, in the parent's coordinates

protected:
    void visitContent(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;
    void markTransformDirty() override;

private:
    void reset(ArmatureData* armatureData, AnimationData* animationData);
    void createBones();
    void createBone(BoneData* data, std::unordered_set<const BoneData*>& begun);
    void showFirstPose();
    void insertBone(Bone* bone, const std::string& parentName);
    void applyAnchorPoint();

    std::string _name;
    float _version = 0;
    cc::RefPtr<ArmatureData> _armatureData;
    cc::RefPtr<ArmatureAnimation> _animation;
    cc::Map<std::string, Bone*> _boneDic;
    cc::Vector<Bone*> _bones, _topBones;
    std::vector<cc::WeakPtr<Node>> _adopted;
    cc::WeakPtr<Bone> _parentBone;
    cc::WeakPtr<BatchNode> _batchNode;
    cc::Vec2 _offsetPoint;   // the origin of the armature's data, relative to the lower left corner of the bounding box
    cc::Vec2 _realAnchorPointInPoints;
    bool _armatureTransformDirty = true;
    bool _isDrawing = false;
    bool mutable _isMeasuring = false;
};

}
