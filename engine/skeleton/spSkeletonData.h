#pragma once

#include "engine/skeleton/spAnimation.h"
#include "engine/skeleton/spSkin.h"

#include <algorithm>

namespace sp {

/// A place on a bone that shows one attachment at a time, as the editor set it up.
struct spSlotData {
    std::string name;
    int boneIndex = 0;
    std::optional<std::string> attachmentName;
    cc::Color4F color = cc::Color4F::WHITE;
    bool additiveBlending = false;
};

/// All that a skeleton file says, in its order. It points into the atlas that it was read with.
struct spSkeletonData {
    // Each finds the first of that name, or else -1 or null.
    int findBoneIndex(std::string_view name) const { return indexOf(bones, name); }
    int findSlotIndex(std::string_view name) const { return indexOf(slots, name); }
    const spSkin* findSkin(std::string_view name) const { return find(skins, name); }
    const spEventData* findEvent(std::string_view name) const { return find(events, name); }
    const spAnimation* findAnimation(std::string_view name) const { return find(animations, name); }

    std::vector<spBoneData> bones;
    std::vector<spSlotData> slots;   // from back to front
    std::vector<spSkin> skins;       // the one named "default" has what the others lack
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
