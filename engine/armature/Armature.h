#pragma once

#include "engine/2d/sprite/BlendProtocol.h"
#include "engine/armature/ArmatureAnimation.h"
#include "engine/armature/Bone.h"

#include <unordered_set>

namespace ccs {

class BatchNode;

/// A figure of bones, built from what the ArmatureDataManager knows under its name. The origin of its data stands at
/// its position; its content size and anchor point describe the box around its first pose.
///
///     ArmatureDataManager::getInstance()->addArmatureFileInfo("robot.ExportJson");
///     auto* robot = Armature::create("robot");
///     robot->getAnimation()->play("walk");
class Armature : public cc::Node, public cc::BlendProtocol {
public:
    // Null for a name that is not known. Without a name it has no bones.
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
    void setVersion(float version) { _version = version; }   // only kept, like its blending
    float getVersion() const { return _version; }
    void setArmatureData(ArmatureData* data) { _armatureData = data; }
    ArmatureData* getArmatureData() const { return _armatureData; }
    void setAnimation(ArmatureAnimation* animation);
    ArmatureAnimation* getAnimation() const { return _animation; }

    // ---- its bones
    void addBone(Bone* bone, const std::string& parentName);
    /// What it carries goes too, or else hangs on the bone that has carried it.
    void removeBone(Bone* bone, bool recursion);
    void changeBoneParent(Bone* bone, const std::string& parentName);
    Bone* getBone(const std::string& name) const { return _boneDic.at(name); }
    const cc::Map<std::string, Bone*>& getBoneDic() const { return _boneDic; }
    const cc::Vector<Bone*>& getBones() const { return _bones; }   // the same, as they were added
    Bone* getBoneAtPoint(float x, float y) const;   // the foremost whose picture lies at this point of the world

    // ---- where it is shown
    void setParentBone(Bone* parentBone);   // of another armature, which shows this one
    Bone* getParentBone() const { return _parentBone.get(); }
    bool isPartOf(const Node* node) const;      // through any bones that show it
    const Armature* getOuterArmature() const;   // null unless it is shown by one
    void setBatchNode(BatchNode* batchNode);
    BatchNode* getBatchNode() const;
    void setParent(Node* parent) override;
    /// Becomes the parent of a display without making it a child: particles ask their parents where they are. They leave
    /// as children do.
    void adopt(Node* display);
    void removeChild(Node* child, bool cleanup = true) override;

    // ---- its place
    void updateOffsetPoint();
    void setAnchorPoint(const cc::Vec2& anchorPoint) override;
    const cc::Vec2& getAnchorPointInPoints() const override { return _realAnchorPointInPoints; }
    cc::Rect getBoundingBox() const override;   // around its present pose
    // The bones of a nested armature are seen from the outermost one.
    cc::Mat4 getBonesToParentTransform() const;   // its own place, seen from there, too
    cc::Mat4 getBonesToWorldTransform() const;
    bool getArmatureTransformDirty() const { return _armatureTransformDirty; }   // it moved since the last update

    // ---- each frame
    void onEnter() override;
    void update(float dt) override;   // with the functions and components that any node can have
    void advance(float dt);           // the figure alone
    using Node::draw;
    void draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;
    void drawContour();   // of its colliders, at once, in the space of its parent

protected:
    void visitContent(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;
    void markTransformDirty() override;

private:
    void reset(ArmatureData* armatureData, AnimationData* animationData);
    void createBones();
    void createBone(BoneData* data, std::unordered_set<const BoneData*>& begun);
    void takeFirstPose();
    void placeBone(Bone* bone, const std::string& parentName);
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
    cc::Vec2 _offsetPoint;   // the origin of its data, seen from the corner of its box
    cc::Vec2 _realAnchorPointInPoints;
    bool _armatureTransformDirty = true;
    bool _isDrawing = false;
    bool mutable _isMeasuring = false;
};

}
