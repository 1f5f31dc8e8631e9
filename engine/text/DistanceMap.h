#pragma once

namespace cc {

struct GlyphPicture;

/// Turns the picture of a letter, which shows how much of each pixel it covers, into one of distances: 128 is on the edge
/// of the letter, and each pixel further in counts 16 more. Nothing may touch the rim of the picture.
void makeDistanceMap(GlyphPicture& letter);

}
