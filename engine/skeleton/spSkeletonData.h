#pragma once

#include "engine/skeleton/spAnimation.h"
#include "engine/skeleton/spSkin.h"

#include <algorithm>

namespace sp {

/// The settings of a slot in the file. A slot belongs to a bone and shows one attachment at a time.
struct spSlotData {
    std::string name;
    int boneIndex = 0;
    std::optional<std::string> attachmentName;
    cc::Color4F color = cc::Color4F::WHITE;
    bool additiveBlending = false;
};

/// The content of a skeleton file, in its order. It points to the regions of the atlas, which must exist longer.
struct spSkeletonData {
    // Each function finds the first one of that name, and returns -1 or null when there is none.
    int findBoneIndex(std::string_view name) const { return indexOf(bones, name); }
    int findSlotIndex(std::string_view name) const { return indexOf(slots, name); }
    const spSkin* findSkin(std::string_view name) const { return find(skins, name); }
    const spEventData* findEvent(std::string_view name) const { return find(events, name); }
    const spAnimation* findAnimation(std::string_view name) const { return find(animations, name); }

    std::vector<spBoneData> bones;
    std::vector<spSlotData> slots;   // from back to front
    std::vector<spSkin> skins;       // the skin "default" has the attachments that the others lack
    std::vector<spEventData> events;
    std::vector<spAnimation> animations;

private:
    template<class T> static const T* find(const std::vector<T>& all, std::string_view name)
    {
        const auto found = std::ranges::find(all, name, &T::name);
        return found == all.end() ? nullptr : &*found;
    }
    template<class T> static int indexOf(const std::vector<T>& all, std::string_view name)
    {
        const T* found = find(all, name);
        return found ? int(found - all.data()) : -1;
    }
};

}
