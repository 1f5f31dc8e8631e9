#pragma once

#include "engine/math/Geometry.h"
#include "engine/renderer/Vertex.h"
#include "engine/skeleton/spBone.h"

#include <array>
#include <variant>
#include <vector>

namespace sp {

struct spAtlasRegion;

/// An image that moves with a bone. Its corners are in the order bottom left, top left, top right, bottom right.
struct spRegionAttachment {
    using Corners = std::array<cc::Vec2, 4>;

    /// `placement` is the pose of the image's centre. `size` includes the transparent border that was removed from the
    /// atlas.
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
