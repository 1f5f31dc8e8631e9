#include "engine/skeleton/spAttachment.h"

#include "engine/skeleton/spAtlas.h"

#include <algorithm>

namespace sp {

namespace {

/// The range of the packed pixels along one side of an image, relative to its centre. `length` is the length of the
/// side.
std::pair<float, float> packedRange(float length, int untrimmedPixels, int firstPixel, int pixels)
{
    const float pixel = untrimmedPixels ? length / untrimmedPixels : 0;
    const float begin = -length / 2 + firstPixel * pixel;
    return {begin, begin + pixels * pixel};
}

spRegionAttachment::Corners cornersOf(const spAtlasRegion& region, const Pose& placement, const cc::Size& size)
{
    const auto [left, right] =
        packedRange(size.width * placement.scaleX, region.untrimmedWidth, region.offsetX, region.width);
    const auto [bottom, top] =
        packedRange(size.height * placement.scaleY, region.untrimmedHeight, region.offsetY, region.height);
    spRegionAttachment::Corners corners{{{left, bottom}, {left, top}, {right, top}, {right, bottom}}};
    for (cc::Vec2& corner : corners)
        corner =
            corner.rotateByAngle({}, placement.rotation * cc::degreesToRadians) + cc::Vec2(placement.x, placement.y);
    return corners;
}

std::array<cc::Tex2F, 4> textureCornersOf(const spAtlasRegion& r)
{
    std::array<cc::Tex2F, 4> uvs{{{r.uLeft, r.vBottom}, {r.uLeft, r.vTop}, {r.uRight, r.vTop}, {r.uRight, r.vBottom}}};
    if (r.rotate) std::ranges::rotate(uvs, uvs.end() - 1);
    return uvs;
}

}

spRegionAttachment::spRegionAttachment(const spAtlasRegion& region, const Pose& placement, const cc::Size& size)
    : region(&region), offset(cornersOf(region, placement, size)), uvs(textureCornersOf(region))
{}

spRegionAttachment::Corners spRegionAttachment::computeWorldVertices(
    const cc::Vec2& skeletonOffset, const spBone& bone) const
{
    Corners corners = offset;
    for (cc::Vec2& corner : corners) corner = bone.toWorld(corner) + skeletonOffset;
    return corners;
}

}
