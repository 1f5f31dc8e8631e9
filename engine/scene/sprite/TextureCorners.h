#pragma once

#include "engine/math/Geometry.h"
#include "engine/renderer/Vertex.h"

namespace cc {

class Texture2D;
enum class Inset : std::uint8_t;

/// Texture coordinates for the corners of a quad.
struct TextureCorners {
    Tex2F tl{0, 0}, bl{0, 1}, tr{1, 0}, br{1, 1};

    TextureCorners() = default;
    /// The rectangle is in points from the upper left corner of the texture. If `rotated`, the texture holds the image
    /// rotated clockwise by 90 degrees.
    TextureCorners(const Texture2D& texture, const Rect& rect, bool rotated = false);
    TextureCorners(int pixelsWide, int pixelsHigh, Inset inset, const Rect& rect, bool rotated);
};

}
