#include "engine/armature/display/DisplayManager.h"

#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/armature/Armature.h"
#include "engine/armature/data/TransformHelp.h"
#include "engine/armature/display/DisplayFactory.h"
#include "engine/armature/display/Skin.h"
#include "engine/base/Complaint.h"
#include "engine/base/Scheduler.h"
#include "engine/base/ScopedFlag.h"
#include "engine/ui/ProtectedNode.h"

namespace ccs {

using cc::RefPtr;

namespace {

/// Returns the type of the node itself, because scripts can overwrite its description.
DisplayType typeOf(const cc::Node* node)
{
    if (dynamic_cast<const Skin*>(node)) return DisplayType::SPRITE;
    if (dynamic_cast<const Armature*>(node)) return DisplayType::ARMATURE;
    if (dynamic_cast<const cc::ParticleSystemQuad*>(node)) return DisplayType::PARTICLE;
    return DisplayType::NONE;
}

/// On the simulated platform that stores alpha in separate textures, only these two characters have such textures.
void useProgramOfPlatform(Skin& skin)
{
    const Armature* armature = skin.getBone() ? skin.getBone()->getArmature() : nullptr;
    if (armature && (armature->getName() == "drenn" || armature->getName() == "pib"))
        cc::ProtectedNode::useProgramOfPlatform(&skin);
}

void updateParticleDisplay(const Bone& bone, cc::Node& particles, float dt)
{
    if (Armature* armature = bone.getArmature()) armature->adopt(&particles);
    Pose pose;
    TransformHelp::matrixToNode(bone.getNodeToArmatureTransform(), pose);
    particles.setPosition(pose.x, pose.y);
    particles.setScale(pose.scaleX, pose.scaleY);
    particles.update(dt);
}

}

DisplayManager* DisplayManager::create(Bone* bone) { return cc::createWithInit<DisplayManager>(bone); }

DisplayManager::~DisplayManager()
{
    // A script may have added the node to a parent. Remove it from there later: its handlers must not run now, while
    // the bone is being destroyed.
    if (_node && _node->getParent())
        _node->getScheduler()->performFunctionInMainThread([node = _node] { node->removeFromParent(); });
}

bool DisplayManager::init(Bone* bone)
{
    _bone = bone;
    initDisplayList(bone->getBoneData());
    return true;
}

void DisplayManager::initDisplayList(const BoneData* boneData)
{
    const RefPtr bone = _bone.get();
    if (!bone) return;
    const RefPtr keep(this);   // releasing the old displays may release the bone and this object
    for (DecorativeDisplay* slot : std::exchange(_displays, {})) DisplayFactory::release(*bone, *slot);
    for (DisplayData* displayData : boneData->displayDataList) {
        DecorativeDisplay* slot = slotAt(-1);
        slot->displayData = displayData;
        DisplayFactory::createDisplay(*bone, *slot);
    }
    setCurrentDecorativeDisplay(getDecorativeDisplayByIndex(_displayIndex));
}

// ---- the list

void DisplayManager::addDisplay(DisplayData* displayData, int index)
{
    const RefPtr bone = _bone.get();
    if (!bone) return;
    const RefPtr keep(this);   // releasing the old display may release the bone and this object
    DisplayFactory::addDisplay(*bone, *slotAt(index), *displayData);
    showAgain(index);
}

void DisplayManager::addDisplay(cc::Node* display, int index)
{
    const RefPtr bone = _bone.get();
    if (!bone) return;
    if (bone->getArmature() && bone->getArmature()->isPartOf(display))
        return cc::complain("bone " + bone->getName() + " can't show a node that contains it");
    const RefPtr keep(this);   // the node's handlers may run
    const RefPtr slot = slotAt(index);
    DisplayFactory::addDisplay(*bone, *slot, display, skinDataFor(*slot));
    showAgain(index);
}

void DisplayManager::removeDisplay(int index)
{
    const RefPtr slot = getDecorativeDisplayByIndex(index);
    if (!slot) return;
    const RefPtr keep(this);
    const RefPtr bone = _bone.get();
    _displays.erase(index);
    if (index == _displayIndex) {
        _displayIndex = -1;
        setCurrentDecorativeDisplay(nullptr);
    }
    if (bone) DisplayFactory::release(*bone, *slot);
}

DecorativeDisplay* DisplayManager::slotAt(int index)
{
    if (auto* slot = getDecorativeDisplayByIndex(index)) return slot;
    _displays.pushBack(cc::makeRef<DecorativeDisplay>());
    return _displays.back();
}

/// The pose of the skin in this slot. If there is none, that of the last skin before the newest slot.
Pose DisplayManager::skinDataFor(const DecorativeDisplay& slot) const
{
    const auto* sprite = dynamic_cast<const SpriteDisplayData*>(slot.displayData.get());
    for (auto i = _displays.size() - 2; i >= 0 && !sprite; --i)
        sprite = dynamic_cast<const SpriteDisplayData*>(_displays[i]->displayData.get());
    return sprite ? sprite->skinData : Pose();
}

void DisplayManager::showAgain(int index)
{
    if (index != _displayIndex) return;
    _displayIndex = -1;
    changeDisplayWithIndex(index, false);
}

// ---- selection

void DisplayManager::changeDisplayWithIndex(int index, bool force)
{
    _forceChangeDisplay = force;
    if (index == _displayIndex) return;
    _displayIndex = index;
    setCurrentDecorativeDisplay(getDecorativeDisplayByIndex(index));
}

void DisplayManager::changeDisplayWithName(const std::string& name, bool force)
{
    for (int i = 0; i < _displays.size(); ++i)
        if (const DisplayData* data = _displays[i]->displayData; data && data->displayName == name)
            return changeDisplayWithIndex(i, force);
}

void DisplayManager::setCurrentDecorativeDisplay(DecorativeDisplay* display)
{
    const RefPtr keep(this);   // the handlers that run below may release this object
    const RefPtr bone = _bone.get();
    if (bone && _type == DisplayType::ARMATURE) bone->setChildArmature(nullptr);
    const auto activate = [this](bool active) {
        if (_current && _current->colliderDetector) _current->colliderDetector->setActive(active);
    };
    activate(false);
    _current = display;
    activate(true);
    const RefPtr old = std::exchange(_node, display ? display->display : nullptr);
    _type = typeOf(_node);
    if (bone && _node) prepare(*bone);
    if (old) old->removeFromParent();
    if (_type != DisplayType::PARTICLE) update(0, true);   // it may be drawn before the bone's next update
}

void DisplayManager::prepare(Bone& bone)
{
    if (_type == DisplayType::SPRITE) useProgramOfPlatform(static_cast<Skin&>(*_node));
    updateBlending();
    if (_type == DisplayType::PARTICLE) static_cast<cc::ParticleSystemQuad&>(*_node).resetSystem();
    if (_type == DisplayType::ARMATURE) {
        auto& armature = static_cast<Armature&>(*_node);
        bone.setChildArmature(&armature);
        armature.setParentBone(&bone);
    }
    _node->setColor(bone.getDisplayedColor());
    _node->setOpacity(bone.getDisplayedOpacity());
    _node->setVisible(_visible);
    bone.setTransformDirty(true);   // the node was not updated while it was hidden
}

// ---- the current display

void DisplayManager::setVisible(bool visible)
{
    if (!_node) return;
    _visible = visible;
    _node->setVisible(visible);
}

bool DisplayManager::containPoint(const cc::Vec2& point) const
{
    if (!_visible || _type != DisplayType::SPRITE) return false;
    cc::Vec2 inSkin;
    const bool isOnSkin = isSpriteContainPoint(_node, point, inSkin);
    const cc::Node* area = _node->getChildByTag(0);
    if (!area) return isOnSkin;
    const cc::Vec2 inArea = cc::PointApplyTransform(inSkin, area->getParentToNodeTransform());
    return cc::Rect(cc::Vec2::ZERO, area->getContentSize()).containsPoint(inArea);
}

// ---- each frame

void DisplayManager::update(float dt, bool moved)
{
    const Bone* bone = _bone.get();
    const RefPtr node = _node;
    if (!bone || !node) return;
    // Listeners of a nested armature or the script of a particle system may release this object.
    const RefPtr keep(this);
    const cc::ScopedFlag cycleGuard(_isUpdating);
    if (cycleGuard.wasSet()) return;
    switch (_type) {
    case DisplayType::SPRITE:
        if (!moved) return;
        static_cast<Skin&>(*node).updateArmatureTransform();
        return updateCollider(*bone);
    case DisplayType::ARMATURE: return static_cast<Armature&>(*node).advance(dt);
    case DisplayType::PARTICLE: return updateParticleDisplay(*bone, *node, dt);
    case DisplayType::NONE: return node->setAdditionalTransform(&bone->getNodeToArmatureTransform());
    }
}

void DisplayManager::updateBlending()
{
    const Bone* bone = _bone.get();
    if (!bone || !bone->isBlendDirty() || _type != DisplayType::SPRITE) return;
    auto& skin = static_cast<Skin&>(*_node);
    // By default, keyframes have the blend function for textures without premultiplied alpha. With a premultiplied
    // texture, it would draw dark edges. All other functions look as on a sprite.
    const bool isDefault = bone->getBlendFunc() == cc::BlendFunc::ALPHA_NON_PREMULTIPLIED;
    skin.setBlendFunc(isDefault ? cc::blendFor(skin.getTexture()) : bone->getBlendFunc());
}

void DisplayManager::updateCollider(const Bone& bone)
{
    const Armature* armature = bone.getArmature();
    if (!_current->colliderDetector || !armature) return;
    _current->colliderDetector->updateTransform(
        armature->getBonesToParentTransform() * static_cast<Skin&>(*_node).getAnchorToParentTransform());
}

/// Always passes transformUpdated = true, because the transform may have changed while the node was hidden.
void DisplayManager::draw(cc::Renderer* renderer, const cc::Mat4& armatureTransform)
{
    if (!_node || !_node->isVisible()) return;
    if (_type == DisplayType::SPRITE) {
        auto& skin = static_cast<Skin&>(*_node);
        skin.draw(renderer, armatureTransform * skin.getNodeToParentTransform(), true);
    } else if (_type == DisplayType::ARMATURE) {
        auto& armature = static_cast<Armature&>(*_node);
        armature.draw(renderer, armatureTransform * armature.getBonesToParentTransform(), true);
    } else {
        _node->visit(renderer, armatureTransform, true);
    }
}

}
