#include "engine/scene/sprite/TextureCorners.h"

#include "engine/math/View.h"
#include "engine/renderer/texture/Texture2D.h"

namespace cc {

namespace {

struct Span {
    float begin, end;
};

/// The texture coordinates of an image along one axis, from 0 to 1. Beside other images, both ends are moved inwards a
/// little, so that filtering doesn't show the neighbours. The distance is the same at both ends, or animations whose
/// frames are in a row would tremble. It doesn't depend on the position of the sprite either. Otherwise, the edges
/// of a sprite that moves slowly would tremble.
inline Span alongSide(float begin, float length, float pixels, Inset inset)
{
    constexpr float nothing = 0.01f;   // in pixels; allows for rounding errors of sizes in points
    const float end = begin + length;
    // In a repeating texture, only the length matters, or a scrolling background would tremble at the end of the
    // texture.
    const bool hasNoNeighbours =
        inset == Inset::ALWAYS_HALF ? length > pixels + nothing : begin < nothing && end > pixels - nothing;
    const float inwards = hasNoNeighbours ? 0 : inset == Inset::HUNDREDTH ? 0.01f : 0.5f;
    return {(begin + inwards) / pixels, (end - inwards) / pixels};
}

}

TextureCorners::TextureCorners(const Texture2D& texture, const Rect& rect, bool rotated)
    : TextureCorners(texture.getPixelsWide(), texture.getPixelsHigh(), texture.getInset(), rect, rotated)
{}

TextureCorners::TextureCorners(int pixelsWide, int pixelsHigh, Inset inset, const Rect& rect, bool rotated)
{
    const Vec2 origin = rect.origin * View::scale;
    Size size = rect.size * View::scale;
    if (rotated) std::swap(size.width, size.height);
    const auto [left, right] = alongSide(origin.x, size.width, pixelsWide, inset);
    const auto [top, bottom] = alongSide(origin.y, size.height, pixelsHigh, inset);
    if (rotated) tl = {right, top}, bl = {left, top}, tr = {right, bottom}, br = {left, bottom};
    else tl = {left, top}, bl = {left, bottom}, tr = {right, top}, br = {right, bottom};
}

}
