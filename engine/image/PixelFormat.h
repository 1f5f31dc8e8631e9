#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <span>
#include <vector>

namespace cc {

/// How the pixels of a texture are stored.
enum class PixelFormat {
    NONE = -1,
    AUTO,
    BGRA8888,
    RGBA8888,
    RGB888,
    RGB565,
    A8,
    I8,
    AI88,
    RGBA4444,
    RGB5A1,
    PVRTC4,
    PVRTC4A,
    PVRTC2,
    PVRTC2A,
    ETC1_ATLAS_ALPHA,
    KTXA,
    ETC,
    S3TC_DXT1,
    S3TC_DXT3,
    S3TC_DXT5,
    ATC_RGB,
    ATC_EXPLICIT_ALPHA,
    ATC_INTERPOLATED_ALPHA
};

struct BlockDecoder;
struct GPUFormats;

struct PixelFormatInfo {
    PixelFormat pixelFormat;
    const char* name;                        // for scripts; some have none
    unsigned internalFormat, format, type;   // for OpenGL
    int bitsPerPixel;
    bool alpha;
    bool GPUFormats::*neededOfGPU = nullptr;   // null where each takes it
    const BlockDecoder* decoder = nullptr;     // of a compressed format
};

/// Null for NONE and AUTO.
const PixelFormatInfo* getPixelFormatInfo(PixelFormat format);

/// How many bytes a picture of this size takes, without its smaller levels. 0 for NONE and AUTO.
std::uint64_t getPixelDataSize(PixelFormat format, std::int64_t width, std::int64_t height);

/// The width or height of a smaller level: each has half of the one before.
template<std::integral T> constexpr T getMipmapSide(T side, int level) { return std::max<T>(side >> level, 1); }

/// Turns RGBA8888, RGB888, I8 or AI88 into another uncompressed format. Answers the format that `out` is in: the one of
/// the source, with `out` left empty, where there is no such conversion.
PixelFormat convertPixels(
    std::span<const std::uint8_t> pixels, PixelFormat from, PixelFormat to, std::vector<std::uint8_t>& out);

// Of RGBA8888. What is quite transparent loses its colour for good.
void premultiply(std::span<std::uint8_t> pixels);
void unpremultiply(std::span<std::uint8_t> pixels);

}
