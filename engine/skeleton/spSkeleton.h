#pragma once

#include "engine/skeleton/spSkeletonData.h"

#include <span>

namespace sp {

/// A slot of one skeleton.
struct spSlot {
    /// The image that the slot shows, or null.
    const spRegionAttachment* region() const { return std::get_if<spRegionAttachment>(attachment); }

    const spSlotData* data;
    const spBone* bone;
    cc::Color4F color{};
    const spAttachment* attachment = nullptr;
    float attachmentTime = 0;   // the skeleton's time when it was set
};

/// A skeleton in its current pose. Its data must exist longer than the skeleton.
class spSkeleton {
public:
    explicit spSkeleton(const spSkeletonData& data);
    spSkeleton(const spSkeleton&) = delete;

    void update(float delta) { time += delta; }
    void updateWorldTransform();   // until the first call, every bone is a point at the origin

    void setToSetupPose();
    void setBonesToSetupPose();
    void setSlotsToSetupPose();

    /// Slots that show an attachment of the previous skin show that of the new skin instead. The other slots change
    /// with the next setup pose or animation. Null removes the skin. Returns false when there is no skin of that name.
    bool setSkinByName(const char* name);
    const spAttachment* getAttachmentForSlotIndex(int slotIndex, std::string_view key) const;
    void setAttachment(int slotIndex, const std::optional<std::string>& key);
    void setDrawOrder(std::span<const int> slotIndices);   // empty for the setup order

    const spSkeletonData& data;
    std::vector<spBone> bones;   // in the order of the data, like the slots
    std::vector<spSlot> slots;
    std::vector<const spSlot*> drawOrder;   // from back to front
    cc::Color4F color = cc::Color4F::WHITE;
    cc::Vec2 offset;   // moves all images
    bool flipX = false, flipY = false;
    float time = 0;

private:
    void show(spSlot& slot, const spAttachment* attachment) const;

    const spSkin* _defaultSkin;
    const spSkin* _skin = nullptr;
};

}
