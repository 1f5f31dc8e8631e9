#pragma once

#include "engine/image/PixelFormat.h"
#include "engine/math/Color.h"

#include <array>

namespace cc {

/// Makes plain pixels of a picture (one level of it) in one of the compressed formats. Both spans have their full size.
struct BlockDecoder {
    void (*decode)(PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height,
        std::span<std::uint8_t> pixels);
    PixelFormat decoded;            // what the pixels are
    bool needsNeighbours = false;   // no picture has fewer than 2 x 2 blocks, nor sides that aren't powers of two
};
extern const BlockDecoder pvrtcBlocks, etc1Blocks, s3tcBlocks, atcBlocks;

using Block = std::array<Color4B, 16>;   // four rows of four pixels

Block decodeS3TCBlock(PixelFormat format, const std::uint8_t* bytes);
Block decodeATCBlock(PixelFormat format, const std::uint8_t* bytes);
Block decodeETC1Block(PixelFormat format, const std::uint8_t* bytes);
void decodePVRTC(
    PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height, std::span<std::uint8_t> pixels);

}
