#pragma once

#include "engine/skeleton/spSkeletonData.h"

#include <span>

namespace sp {

/// A slot of one skeleton.
struct spSlot {
    /// Null unless it shows one.
    const spRegionAttachment* region() const { return std::get_if<spRegionAttachment>(attachment); }

    const spSlotData* data;
    const spBone* bone;
    cc::Color4F color{};
    const spAttachment* attachment = nullptr;
    float attachmentTime = 0;   // the skeleton's time when it was set
};

/// One figure in its present pose. The data that it is made from must outlive it.
class spSkeleton {
public:
    explicit spSkeleton(const spSkeletonData& data);
    spSkeleton(const spSkeleton&) = delete;

    void update(float delta) { time += delta; }
    void updateWorldTransform();   // until the first call, every bone is a point at the origin

    void setToSetupPose();
    void setBonesToSetupPose();
    void setSlotsToSetupPose();

    /// Slots that show something of the skin before get the same of the new one; the others change when they are next
    /// set up or animated. Null takes the skin off. False when there is none of that name.
    bool setSkinByName(const char* name);
    const spAttachment* getAttachmentForSlotIndex(int slotIndex, std::string_view key) const;
    void setAttachment(int slotIndex, const std::optional<std::string>& key);
    void setDrawOrder(std::span<const int> slotIndices);   // none for the setup order

    const spSkeletonData& data;
    std::vector<spBone> bones;   // these two in the order of the data
    std::vector<spSlot> slots;
    std::vector<const spSlot*> drawOrder;   // from back to front
    cc::Color4F color = cc::Color4F::WHITE;
    cc::Vec2 offset;   // of all its pictures
    bool flipX = false, flipY = false;
    float time = 0;

private:
    void show(spSlot& slot, const spAttachment* attachment) const;

    const spSkin* _defaultSkin;
    const spSkin* _skin = nullptr;
};

}
