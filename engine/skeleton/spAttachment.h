#pragma once

#include "engine/math/Color.h"
#include "engine/skeleton/spBone.h"

#include <array>
#include <variant>
#include <vector>

namespace sp {

struct spAtlasRegion;

/// A picture that moves with a bone. Its corners are counted bottom left, top left, top right, bottom right.
struct spRegionAttachment {
    using Corners = std::array<cc::Vec2, 4>;

    /// Stretches the picture, with the rim that the packer cut off, to this size around the middle of `placement`.
    spRegionAttachment(const spAtlasRegion& region, const Pose& placement, const cc::Size& size);
    Corners computeWorldVertices(const cc::Vec2& skeletonOffset, const spBone& bone) const;

    const spAtlasRegion* region;
    Corners offset;   // in the bone's space
    std::array<cc::Tex2F, 4> uvs;
};

/// An outline that moves with a bone and is never drawn.
struct spBoundingBoxAttachment {
    std::vector<float> vertices;   // x, y, x, y... in the bone's space
};

using spAttachment = std::variant<spRegionAttachment, spBoundingBoxAttachment>;

}
