#include "engine/skeleton/spSkeleton.h"

namespace sp {

spSkeleton::spSkeleton(const spSkeletonData& data) : data(data), _defaultSkin(data.findSkin("default"))
{
    bones.reserve(data.bones.size());   // first, because bones keep pointers to their parents
    for (const spBoneData& bone : data.bones) bones.emplace_back(bone, bone.parent < 0 ? nullptr : &bones[bone.parent]);
    for (const spSlotData& slot : data.slots) slots.push_back({&slot, &bones[slot.boneIndex]});
    drawOrder.resize(slots.size());
    setSlotsToSetupPose();
}

void spSkeleton::updateWorldTransform()
{
    for (spBone& bone : bones) bone.updateWorldTransform(flipX, flipY);
}

void spSkeleton::setToSetupPose()
{
    setBonesToSetupPose();
    setSlotsToSetupPose();
}

void spSkeleton::setBonesToSetupPose()
{
    for (spBone& bone : bones) bone.setToSetupPose();
}

void spSkeleton::setSlotsToSetupPose()
{
    setDrawOrder({});
    for (int i = 0; i < std::ssize(slots); ++i) {
        slots[i].color = data.slots[i].color;
        setAttachment(i, data.slots[i].attachmentName);
    }
}

bool spSkeleton::setSkinByName(const char* name)
{
    const spSkin* skin = name ? data.findSkin(name) : nullptr;
    if (name && !skin) return false;
    for (int i = 0; _skin && skin && i < std::ssize(slots); ++i) {
        const std::string* key = _skin->findKey(i, slots[i].attachment);
        if (const spAttachment* same = key ? skin->getAttachment(i, *key) : nullptr) show(slots[i], same);
    }
    _skin = skin;
    return true;
}

const spAttachment* spSkeleton::getAttachmentForSlotIndex(int slotIndex, std::string_view key) const
{
    for (const spSkin* skin : {_skin, _defaultSkin})
        if (const spAttachment* attachment = skin ? skin->getAttachment(slotIndex, key) : nullptr) return attachment;
    return nullptr;
}

void spSkeleton::setAttachment(int slotIndex, const std::optional<std::string>& key)
{
    show(slots[slotIndex], key ? getAttachmentForSlotIndex(slotIndex, *key) : nullptr);
}

void spSkeleton::setDrawOrder(std::span<const int> slotIndices)
{
    for (int i = 0; i < std::ssize(slots); ++i) drawOrder[i] = &slots[slotIndices.empty() ? i : slotIndices[i]];
}

void spSkeleton::show(spSlot& slot, const spAttachment* attachment) const
{
    slot.attachment = attachment;
    slot.attachmentTime = time;
}

}
