#include "engine/2d/sprite/TextureCorners.h"

#include "engine/math/View.h"
#include "engine/renderer/texture/Texture2D.h"

namespace cc {

namespace {

struct Span {
    float begin, end;
};

/// What a picture shows of the texture along one side, from 0 to 1. Beside neighbours it ends a little inwards, so that
/// they don't shine through, and as much at both ends: a figure whose frames stand in a row would tremble otherwise.
inline Span alongSide(float begin, float length, float pixels, float inwards)
{
    constexpr float nothing = 0.01f;   // points don't tell pixels any better
    float end = begin + length;
    const bool repeats = begin < -nothing || end > pixels + nothing;
    const bool isWhole = begin < nothing && end > pixels - nothing;
    if (!repeats && !isWhole) begin += inwards, end -= inwards;
    return {begin / pixels, end / pixels};
}

}

TextureCorners::TextureCorners(const Texture2D& texture, const Rect& rect, bool rotated)
    : TextureCorners(texture.getPixelsWide(), texture.getPixelsHigh(), texture.isAntialiased(), rect, rotated)
{}

TextureCorners::TextureCorners(int pixelsWide, int pixelsHigh, bool antialiased, const Rect& rect, bool rotated)
{
    const Vec2 origin = rect.origin * View::scale;
    Size size = rect.size * View::scale;
    if (rotated) std::swap(size.width, size.height);
    const float inwards = antialiased ? 0.5f : 0.01f;   // more would give stripes of hard pixels different widths
    const auto [left, right] = alongSide(origin.x, size.width, pixelsWide, inwards);
    const auto [top, bottom] = alongSide(origin.y, size.height, pixelsHigh, inwards);
    if (rotated) tl = {right, top}, bl = {left, top}, tr = {right, bottom}, br = {left, bottom};
    else tl = {left, top}, bl = {left, bottom}, tr = {right, top}, br = {right, bottom};
}

}
