#pragma once

#include "engine/image/PixelFormat.h"
#include "engine/math/Color.h"

#include <array>

namespace cc {

/// Decompresses an image, or one mipmap level, in a compressed format. Both spans must have the size that
/// getPixelDataSize returns.
struct BlockDecoder {
    void (*decode)(PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height,
        std::span<std::uint8_t> pixels);
    PixelFormat decoded;   // format of the decompressed pixels
    /// Whether a pixel also depends on the neighbouring blocks. Images in these formats have at least 2 x 2 blocks, and
    /// their width and height are powers of two.
    bool needsNeighbours = false;
};
extern const BlockDecoder pvrtcBlocks, etc1Blocks, s3tcBlocks, atcBlocks;

using Block = std::array<Color4B, 16>;   // four rows of four pixels

Block decodeS3TCBlock(PixelFormat format, const std::uint8_t* bytes);
Block decodeATCBlock(PixelFormat format, const std::uint8_t* bytes);
Block decodeETC1Block(PixelFormat format, const std::uint8_t* bytes);
void decodePVRTC(
    PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height, std::span<std::uint8_t> pixels);

}
