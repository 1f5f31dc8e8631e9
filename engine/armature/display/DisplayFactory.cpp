#include "engine/armature/display/DisplayFactory.h"

#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/armature/Armature.h"
#include "engine/armature/ArmatureDataManager.h"
#include "engine/armature/display/Skin.h"

namespace ccs::DisplayFactory {

namespace {

/// Gives the skin the anchor point and the contours that the armature file has for its texture.
void initSpriteDisplay(Bone& bone, DecorativeDisplay& slot, Skin& skin)
{
    skin.setBone(&bone);
    const TextureData* texture =
        ArmatureDataManager::getInstance()->getTextureData(DisplayData::changeDisplayToTexture(skin.getDisplayName()));
    if (!texture) return;
    skin.setAnchorPoint({texture->pivotX, texture->pivotY});
    if (texture->contourDataList.empty()) return;
    slot.colliderDetector = cc::makeRef<ColliderDetector>(&bone);
    for (ContourData* contour : texture->contourDataList) slot.colliderDetector->addContourData(contour);
}

Skin* createSpriteDisplay(Bone& bone, DecorativeDisplay& slot)
{
    const std::string& name = slot.displayData->displayName;
    Skin* skin = name.empty() ? Skin::create() : Skin::createWithSpriteFrameName(name);
    if (!skin) return nullptr;
    initSpriteDisplay(bone, slot, *skin);
    if (!bone.getArmature()) return skin;

    // Older data has no rest pose: there, the pose in the bone's data belongs to the skin.
    const auto* sprite = dynamic_cast<const SpriteDisplayData*>(slot.displayData.get());
    if (!bone.isRelativeToRest()) skin->setSkinData(*bone.getBoneData());
    else skin->setSkinData(sprite ? sprite->skinData : Pose());
    return skin;
}

/// From now on, the bone updates the particles, not the scheduler.
void takeParticles(cc::ParticleSystemQuad& particles)
{
    particles.removeFromParent();
    particles.cleanup();
}

cc::ParticleSystemQuad* createParticleDisplay(const std::string& plistFile)
{
    auto* particles = cc::ParticleSystemQuad::create(plistFile);
    if (particles) takeParticles(*particles);
    return particles;
}

cc::RefPtr<DisplayData> makeDescription(DisplayType type)
{
    switch (type) {
    case DisplayType::SPRITE: return cc::makeRef<SpriteDisplayData>();
    case DisplayType::ARMATURE: return cc::makeRef<ArmatureDisplayData>();
    case DisplayType::PARTICLE: return cc::makeRef<ParticleDisplayData>();
    default: return nullptr;
    }
}

}

void createDisplay(Bone& bone, DecorativeDisplay& slot)
{
    const DisplayData& data = *slot.displayData;
    if (data.displayType == DisplayType::SPRITE) slot.display = createSpriteDisplay(bone, slot);
    if (data.displayType == DisplayType::ARMATURE) slot.display = Armature::create(data.displayName, &bone);
    if (data.displayType == DisplayType::PARTICLE) slot.display = createParticleDisplay(data.displayName);
}

void addDisplay(Bone& bone, DecorativeDisplay& slot, const DisplayData& displayData)
{
    const auto description = makeDescription(displayData.displayType);
    if (!description) return;
    description->copy(&displayData);
    release(bone, slot);
    slot.displayData = description;
    createDisplay(bone, slot);
}

void release(Bone& bone, DecorativeDisplay& slot)
{
    slot.colliderDetector = nullptr;
    const cc::RefPtr display = std::exchange(slot.display, nullptr);
    auto* skin = dynamic_cast<Skin*>(display.get());
    if (skin && skin->getBone() == &bone) skin->setBone(nullptr);
    auto* armature = dynamic_cast<Armature*>(display.get());
    if (armature && armature->getParentBone() == &bone) armature->setParentBone(nullptr);
}

void addDisplay(Bone& bone, DecorativeDisplay& slot, cc::Node* display, const Pose& skinData)
{
    const cc::RefPtr keep(display);
    release(bone, slot);
    slot.display = display;
    if (auto* skin = dynamic_cast<Skin*>(display)) {
        const auto sprite = cc::makeRef<SpriteDisplayData>();
        sprite->skinData = skinData;
        slot.displayData = sprite;
        initSpriteDisplay(bone, slot, *skin);
        skin->setSkinData(skinData);
    } else if (auto* particles = dynamic_cast<cc::ParticleSystemQuad*>(display)) {
        slot.displayData = cc::makeRef<ParticleDisplayData>();
        takeParticles(*particles);
    } else if (auto* armature = dynamic_cast<Armature*>(display)) {
        slot.displayData = cc::makeRef<ArmatureDisplayData>();
        slot.displayData->displayName = armature->getName();
        armature->setParentBone(&bone);
    } else {
        slot.displayData = cc::makeRef<DisplayData>();
    }
}

}
