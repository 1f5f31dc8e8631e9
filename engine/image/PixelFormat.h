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
    const char* name;        // for scripts; null if it has none
    unsigned format, type;   // for OpenGL ES 2, where a texture and its pixels must have the same format
    int bitsPerPixel;
    bool alpha;
    bool GPUFormats::*neededOfGPU = nullptr;   // null if every GPU supports the format
    const BlockDecoder* decoder = nullptr;     // null for uncompressed formats
};

/// Null for NONE and AUTO.
const PixelFormatInfo* getPixelFormatInfo(PixelFormat format);

/// The size of an image in bytes, without smaller mipmap levels. 0 for NONE and AUTO.
std::uint64_t getPixelDataSize(PixelFormat format, std::int64_t width, std::int64_t height);

/// The width or height of a mipmap level. Each level is half as large as the one before.
template<std::integral T> constexpr T getMipmapSide(T side, int level) { return std::max<T>(side >> level, 1); }

/// Converts RGBA8888, RGB888, I8 or AI88 to another uncompressed format, and returns that format. If there is no such
/// conversion, leaves `out` empty and returns `from`.
PixelFormat convertPixels(
    std::span<const std::uint8_t> pixels, PixelFormat from, PixelFormat to, std::vector<std::uint8_t>& out);

// For RGBA8888. Fully transparent pixels lose their colour, which unpremultiply can't restore.
void premultiply(std::span<std::uint8_t> pixels);
void unpremultiply(std::span<std::uint8_t> pixels);

}
