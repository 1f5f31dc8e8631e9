#include "engine/armature/Armature.h"

#include "engine/2d/drawing/DrawingPrimitives.h"
#include "engine/armature/ArmatureDataManager.h"
#include "engine/armature/BatchNode.h"
#include "engine/base/Complaint.h"
#include "engine/base/ScopedFlag.h"
#include "engine/renderer/shader/GLProgramState.h"

#include <optional>
#include <typeinfo>

namespace ccs {

using cc::RefPtr;

namespace {

constexpr int maxNesting = 8;

/// Limits the parts of an armature that is being created, including the armatures that its bones show. With nesting, a
/// small file could otherwise ask for any number.
class Construction {
public:
    explicit Construction(const ArmatureData& data)
    {
        if (s_inProgress.empty()) s_parts = 0;
        if (std::ranges::count(s_inProgress, &data) > 0) refusal = "shows itself";
        else if (s_inProgress.size() > maxNesting) refusal = "is nested too deeply";
        else if (!addParts(data)) refusal = "has too many parts";
        s_inProgress.push_back(&data);
    }
    ~Construction() { s_inProgress.pop_back(); }

    const char* refusal = nullptr;

private:
    /// False if there are too many.
    static bool addParts(const ArmatureData& data)
    {
        if (s_parts > maxParts) return false;
        for (const BoneData* bone : data.getBoneDataList()) s_parts += 1 + bone->displayDataList.size();
        return s_parts <= maxParts;
    }

    static constexpr std::ptrdiff_t maxParts = 20000;   // bones and displays
    static inline std::vector<const ArmatureData*> s_inProgress;
    static inline std::ptrdiff_t s_parts = 0;
};

/// Compares the type, because dynamic_cast would be too slow for every child in every frame.
Bone* asBone(cc::Node* node) { return typeid(*node) == typeid(Bone) ? static_cast<Bone*>(node) : nullptr; }

cc::Rect around(const cc::Rect& a, const cc::Rect& b)
{
    const float left = std::min(a.getMinX(), b.getMinX()), bottom = std::min(a.getMinY(), b.getMinY());
    return {left, bottom, std::max(a.getMaxX(), b.getMaxX()) - left, std::max(a.getMaxY(), b.getMaxY()) - bottom};
}

}

// ---- creation

Armature* Armature::create(const std::string& name) { return cc::createWithInit<Armature>(name); }

Armature* Armature::create(const std::string& name, Bone* parentBone)
{
    return cc::createWithInit<Armature>(name, parentBone);
}

Armature::Armature() = default;

Armature::~Armature()
{
    for (const auto& display : _adopted)
        if (display.get() && display.get()->getParent() == this) display.get()->setParent(nullptr);
}

bool Armature::init(const std::string& name)
{
    const RefPtr keep(this);   // handlers of the removed children may release this armature
    const RefPtr manager = ArmatureDataManager::getInstance();
    _name = name.empty() ? "new_armature" : name;
    if (name.empty()) {
        const auto armatureData = cc::makeRef<ArmatureData>();
        const auto animationData = cc::makeRef<AnimationData>();
        armatureData->name = animationData->name = _name;
        manager->addArmatureData(_name, armatureData);
        manager->addAnimationData(_name, animationData);
    }

    removeAllChildren();
    ArmatureData* data = manager->getArmatureData(_name);
    reset(data, manager->getAnimationData(_name));
    if (!data) {
        cc::complain("armature " + _name + " isn't in any file that was added");
        return false;
    }
    const Construction construction(*data);
    if (construction.refusal) {
        cc::log("armature %s %s", _name.c_str(), construction.refusal);
        return false;
    }
    createBones();
    showFirstPose();
    advance(0);
    updateOffsetPoint();
    return true;
}

bool Armature::init(const std::string& name, Bone* parentBone)
{
    _parentBone = parentBone;
    return init(name);
}

void Armature::reset(ArmatureData* armatureData, AnimationData* animationData)
{
    _armatureData = armatureData;
    _animation = cc::makeRef<ArmatureAnimation>();
    _animation->init(this);
    _animation->setAnimationData(animationData);
    _boneDic.clear();
    _bones.clear();
    _topBones.clear();

    _blendFunc = cc::BlendFunc::ALPHA_NON_PREMULTIPLIED;
    setGLProgramState(
        cc::GLProgramState::getOrCreateWithGLProgramName(cc::GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR));
    setCascadeOpacityEnabled(true);
    setCascadeColorEnabled(true);
}

void Armature::createBones()
{
    std::unordered_set<const BoneData*> begun;
    for (BoneData* data : _armatureData->getBoneDataList()) createBone(data, begun);
}

/// Creates the parent bone first. If that is missing, or if parents form a cycle, the bone stays without a parent.
void Armature::createBone(BoneData* data, std::unordered_set<const BoneData*>& begun)
{
    if (!begun.insert(data).second) return;
    if (BoneData* parent = _armatureData->getBoneData(data->parentName)) createBone(parent, begun);
    const auto bone = cc::makeRef<Bone>(data->name);
    addBone(bone, data->parentName);
    bone->setBoneData(data);
}

void Armature::showFirstPose()
{
    const AnimationData* movements = _animation->getAnimationData();
    if (!movements || movements->movementNames.empty()) return;
    const MovementData* movement = movements->getMovement(movements->movementNames.front());
    for (Bone* bone : _bones) {
        const MovementBoneData* track = movement->getMovementBoneData(bone->getName());
        const FrameData* keyframe = track ? track->getFrameData(0) : nullptr;
        if (!keyframe) continue;
        bone->getTweenData()->copy(keyframe);
        bone->changeDisplayWithIndex(keyframe->displayIndex, false);
    }
}

void Armature::setAnimation(ArmatureAnimation* animation)
{
    _animation = animation;
    for (Bone* bone : _bones) bone->getTween()->setAnimation(animation);
}

// ---- bones

void Armature::addBone(Bone* bone, const std::string& parentName)
{
    if (_bones.contains(bone) || isWithin(bone)) return;
    const RefPtr keep(bone);
    if (Armature* former = bone->getArmature()) former->removeBone(bone, false);
    insertBone(bone, parentName);
    bone->setArmature(this);
    if (Bone* namesake = getBone(bone->getName())) _bones.eraseObject(namesake);
    _bones.pushBack(bone);
    _boneDic.insert(bone->getName(), bone);
    addChild(bone);
}

void Armature::insertBone(Bone* bone, const std::string& parentName)
{
    if (Bone* parent = parentName.empty() ? nullptr : getBone(parentName)) {
        parent->addChildBone(bone);
        _topBones.eraseObject(bone);
    } else if (!_topBones.contains(bone)) {
        _topBones.pushBack(bone);
    }
}

void Armature::removeBone(Bone* bone, bool recursion)
{
    if (bone->getArmature() != this && !_bones.contains(bone)) return;
    const RefPtr<Node> keep(this), keepBone(bone);
    Bone* parent = bone->getParentBone();
    for (Node* child : cc::Vector(bone->getChildren())) {   // the child bones
        auto* childBone = static_cast<Bone*>(child);
        if (recursion) removeBone(childBone, true);
        childBone->detachFromParentBone();
        if (!recursion && parent) parent->addChildBone(childBone);
        else if (!recursion) _topBones.pushBack(childBone);
    }
    bone->detachFromParentBone();
    bone->setArmature(nullptr);
    _topBones.eraseObject(bone);
    _bones.eraseObject(bone);
    // Search by the bone, not by its name, because that may have changed.
    const auto entry = std::ranges::find_if(_boneDic, [bone](const auto& named) { return named.second == bone; });
    if (entry != _boneDic.end()) _boneDic.erase(entry);
    removeChild(bone, true);
}

void Armature::changeBoneParent(Bone* bone, const std::string& parentName)
{
    if (!parentName.empty() && bone->contains(getBone(parentName))) return;
    const RefPtr keep(bone);
    bone->detachFromParentBone();
    insertBone(bone, parentName);
}

Bone* Armature::getBoneAtPoint(float x, float y) const
{
    for (auto child = _children.rbegin(); child != _children.rend(); ++child)
        if (Bone* bone = asBone(*child); bone && bone->getDisplayManager()->containPoint(x, y)) return bone;
    return nullptr;
}

// ---- the armature that shows this one, and the batch node

void Armature::setParentBone(Bone* parentBone)
{
    _parentBone = parentBone;
    for (Bone* bone : _bones) bone->setArmature(this);
}

bool Armature::isPartOf(const Node* node) const
{
    const Armature* armature = this;
    for (int depth = 0; armature && depth <= maxNesting; ++depth) {
        if (armature->isWithin(node)) return true;
        armature = armature->getOuterArmature();
    }
    return false;
}

const Armature* Armature::getOuterArmature() const
{
    const Bone* outerBone = getParentBone();
    return outerBone ? outerBone->getArmature() : nullptr;
}

void Armature::setBatchNode(BatchNode* batchNode) { _batchNode = batchNode; }

BatchNode* Armature::getBatchNode() const { return _batchNode.get(); }

void Armature::setParent(Node* parent)
{
    _batchNode = dynamic_cast<BatchNode*>(parent);
    Node::setParent(parent);
}

void Armature::adopt(Node* display)
{
    if (display->getParent() || isWithin(display)) return;
    std::erase_if(_adopted, [this](const auto& other) { return !other.get() || other.get()->getParent() != this; });
    _adopted.emplace_back(display);
    display->setParent(this);
}

void Armature::removeChild(Node* child, bool cleanup)
{
    const bool isAdopted = child && child->getParent() == this && !_children.contains(child);
    if (isAdopted) child->setParent(nullptr);
    else Node::removeChild(child, cleanup);
}

// ---- transform

void Armature::updateOffsetPoint()
{
    const cc::Rect box = getBoundingBox();
    setContentSize(box.size);
    _offsetPoint = -box.origin;
    if (box.size.width == 0 || box.size.height == 0) return;
    Node::setAnchorPoint({_offsetPoint.x / box.size.width, _offsetPoint.y / box.size.height});
    applyAnchorPoint();
}

void Armature::setAnchorPoint(const cc::Vec2& anchorPoint)
{
    if (anchorPoint.equals(_anchorPoint)) return;
    Node::setAnchorPoint(anchorPoint);
    applyAnchorPoint();
}

void Armature::applyAnchorPoint()
{
    _realAnchorPointInPoints = {_contentSize.width * _anchorPoint.x, _contentSize.height * _anchorPoint.y};
    _anchorPointInPoints = _realAnchorPointInPoints - _offsetPoint;
    markTransformDirty();
}

cc::Rect Armature::getBoundingBox() const
{
    const cc::ScopedFlag cycleGuard(_isMeasuring);
    if (cycleGuard.wasSet()) return {};
    std::optional<cc::Rect> box;
    for (Node* child : _children) {
        const Bone* bone = asBone(child);
        if (!bone) continue;
        const cc::Rect part = bone->getDisplayManager()->getBoundingBox();
        box = box ? around(*box, part) : part;
    }
    return cc::RectApplyTransform(box.value_or(cc::Rect::ZERO), getBonesToParentTransform());
}

cc::Mat4 Armature::getBonesToParentTransform() const
{
    const cc::Mat4& transform = getNodeToParentTransform();
    if (!getOuterArmature() || transform == cc::Mat4::IDENTITY) return transform;
    // The bones' transforms already contain the transform of the outer bone. So apply this node's own transform around
    // a pivot: the top bone if there is only one, as in a gun, otherwise the outer bone.
    const Bone* pivot = _topBones.size() == 1 ? _topBones.front() : getParentBone();
    const cc::Mat4& toPivot = pivot->getNodeToArmatureTransform();
    return toPivot * transform * toPivot.getInversed();
}

cc::Mat4 Armature::getBonesToWorldTransform() const
{
    cc::Mat4 toOutermost;
    const Armature* outermost = this;
    for (int depth = 0; depth < maxNesting && !outermost->getParent() && outermost->getOuterArmature(); ++depth) {
        toOutermost = outermost->getBonesToParentTransform() * toOutermost;
        outermost = outermost->getOuterArmature();
    }
    return outermost->getNodeToWorldTransform() * toOutermost;
}

void Armature::markTransformDirty()
{
    Node::markTransformDirty();
    _armatureTransformDirty = true;
}

// ---- each frame

void Armature::onEnter()
{
    const RefPtr keep(this);
    Node::onEnter();
    scheduleUpdate();
}

void Armature::update(float dt)
{
    Node::update(dt);
    advance(dt);
}

void Armature::advance(float dt)
{
    if (_animation) _animation->update(dt);
    for (std::ptrdiff_t i = 0; i < _topBones.size(); ++i) _topBones[i]->update(dt);
    _armatureTransformDirty = false;
}

void Armature::visitContent(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated)
{
    draw(renderer, transform, transformUpdated);
}

void Armature::draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated)
{
    const cc::ScopedFlag cycleGuard(_isDrawing);
    if (cycleGuard.wasSet()) return;
    sortAllChildren();
    for (std::ptrdiff_t i = 0; i < _children.size(); ++i) {
        if (Bone* bone = asBone(_children[i])) bone->getDisplayManager()->draw(renderer, transform);
        else _children[i]->visit(renderer, transform, transformUpdated);
    }
}

void Armature::drawContour()
{
    for (const Bone* bone : _bones)
        if (auto* detector = bone->getColliderDetector())
            for (const ColliderBody* body : detector->getColliderBodyList())
                cc::DrawPrimitives::drawPoly(body->getCalculatedVertexList(), true);
}

}
