#pragma once

#include "engine/image/PixelFormat.h"
#include "engine/math/Color.h"

#include <array>

namespace cc {

/// What decodeBlocks makes of a compressed format: RGB888 of ETC1, RGBA8888 of all others.
PixelFormat decodedFormat(PixelFormat compressed);

/// Decodes a picture (one level of it) in one of the formats that GPUs read. Both spans have their full size.
void decodeBlocks(
    PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height, std::span<std::uint8_t> pixels);

using Block = std::array<Color4B, 16>;   // four rows of four pixels

Block decodeS3TCBlock(PixelFormat format, const std::uint8_t* bytes);
Block decodeATCBlock(PixelFormat format, const std::uint8_t* bytes);
Block decodeETC1Block(const std::uint8_t* bytes);
void decodePVRTC(
    PixelFormat format, std::span<const std::uint8_t> blocks, int width, int height, std::span<std::uint8_t> pixels);

}
