#pragma once

namespace cc {

struct GlyphPicture;

/// Turns the image of a letter into a distance field: 128 is the edge of the letter, and each pixel towards its inside
/// adds 16. The letter must not touch the border of the image.
void makeDistanceMap(GlyphPicture& letter);

}
