#include "engine/2d/sprite/TextureCorners.h"

#include "engine/math/View.h"

namespace cc {

namespace {

struct Span {
    float begin, end;
};

/// What a picture shows of the texture along one side, from 0 to 1. What lies beside the picture must not shine through, so
/// it stays a little inwards there. Pictures are blurred by that, and stripes of hard pixels differ in width, so it is no
/// more than is needed, and nothing where the texture ends.
Span alongSide(float begin, float length, int pixels, bool antialiased)
{
    constexpr float nothing = 0.01f;   // points don't tell pixels any better
    const float end = begin + length;
    const bool repeats = begin < -nothing || end > pixels + nothing;
    const float inwards = repeats ? 0 : antialiased ? 0.5f : 0.01f;
    if (begin > nothing) begin += inwards;
    return {begin / pixels, (end < pixels - nothing ? end - inwards : end) / pixels};
}

}

TextureCorners::TextureCorners(int pixelsWide, int pixelsHigh, bool antialiased, const Rect& rect, bool rotated)
{
    const Vec2 origin = rect.origin * View::scale;
    Size size = rect.size * View::scale;
    if (rotated) std::swap(size.width, size.height);
    const auto [left, right] = alongSide(origin.x, size.width, pixelsWide, antialiased);
    const auto [top, bottom] = alongSide(origin.y, size.height, pixelsHigh, antialiased);
    if (rotated) tl = {right, top}, bl = {left, top}, tr = {right, bottom}, br = {left, bottom};
    else tl = {left, top}, bl = {left, bottom}, tr = {right, top}, br = {right, bottom};
}

}
