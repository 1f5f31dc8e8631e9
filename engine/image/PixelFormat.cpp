#include "engine/image/PixelFormat.h"

#include "engine/image/Picture.h"
#include "engine/image/blocks/Blocks.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstring>

namespace cc {

namespace {

using enum PixelFormat;

constexpr auto bgra = &GPUFormats::bgra8888, pvrtc = &GPUFormats::pvrtc, etc = &GPUFormats::etc,
               s3tc = &GPUFormats::s3tc, atc = &GPUFormats::atc;

// In the order of PixelFormat, from BGRA8888 on.
constexpr PixelFormatInfo formats[] = {
    {BGRA8888, nullptr, GL_BGRA_EXT, GL_UNSIGNED_BYTE, 32, true, bgra},
    {RGBA8888, "RGBA8888", GL_RGBA, GL_UNSIGNED_BYTE, 32, true},
    {RGB888, "RGB888", GL_RGB, GL_UNSIGNED_BYTE, 24, false},
    {RGB565, "RGB565", GL_RGB, GL_UNSIGNED_SHORT_5_6_5, 16, false},
    {A8, "A8", GL_ALPHA, GL_UNSIGNED_BYTE, 8, false},
    {I8, "I8", GL_LUMINANCE, GL_UNSIGNED_BYTE, 8, false},
    {AI88, "AI88", GL_LUMINANCE_ALPHA, GL_UNSIGNED_BYTE, 16, true},
    {RGBA4444, "RGBA4444", GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4, 16, true},
    {RGB5A1, "RGB5A1", GL_RGBA, GL_UNSIGNED_SHORT_5_5_5_1, 16, true},
    {PVRTC4, "PVRTC4", GL_COMPRESSED_RGB_PVRTC_4BPPV1_IMG, 0, 4, false, pvrtc, &pvrtcBlocks},
    {PVRTC4A, nullptr, GL_COMPRESSED_RGBA_PVRTC_4BPPV1_IMG, 0, 4, true, pvrtc, &pvrtcBlocks},
    {PVRTC2, "PVRTC2", GL_COMPRESSED_RGB_PVRTC_2BPPV1_IMG, 0, 2, false, pvrtc, &pvrtcBlocks},
    {PVRTC2A, nullptr, GL_COMPRESSED_RGBA_PVRTC_2BPPV1_IMG, 0, 2, true, pvrtc, &pvrtcBlocks},
    {ETC1_ATLAS_ALPHA, nullptr, GL_ETC1_RGB8_OES, 0, 4, true, etc, &etc1Blocks},
    {KTXA, nullptr, GL_ETC1_RGB8_OES, 0, 4, true, etc, &etc1Blocks},
    {ETC, nullptr, GL_ETC1_RGB8_OES, 0, 4, false, etc, &etc1Blocks},
    {S3TC_DXT1, nullptr, GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, 0, 4, true, s3tc, &s3tcBlocks},
    {S3TC_DXT3, nullptr, GL_COMPRESSED_RGBA_S3TC_DXT3_EXT, 0, 8, true, s3tc, &s3tcBlocks},
    {S3TC_DXT5, nullptr, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, 0, 8, true, s3tc, &s3tcBlocks},
    {ATC_RGB, nullptr, GL_ATC_RGB_AMD, 0, 4, false, atc, &atcBlocks},
    {ATC_EXPLICIT_ALPHA, nullptr, GL_ATC_RGBA_EXPLICIT_ALPHA_AMD, 0, 8, true, atc, &atcBlocks},
    {ATC_INTERPOLATED_ALPHA, nullptr, GL_ATC_RGBA_INTERPOLATED_ALPHA_AMD, 0, 8, true, atc, &atcBlocks},
};
static_assert(
    std::ranges::all_of(formats, [](auto& row) { return row.pixelFormat == PixelFormat(&row - formats + 1); }));
static_assert(std::size(formats) == std::size_t(ATC_INTERPOLATED_ALPHA));

template<PixelFormat F> constexpr std::size_t bytesOf = formats[int(F) - 1].bitsPerPixel / 8;

template<PixelFormat F> Color4B unpack(const std::uint8_t* p)
{
    if constexpr (F == I8) return {p[0], p[0], p[0], 255};
    if constexpr (F == AI88) return {p[0], p[0], p[0], p[1]};
    if constexpr (F == RGB888) return {p[0], p[1], p[2], 255};
    if constexpr (F == RGBA8888) return {p[0], p[1], p[2], p[3]};
}

template<PixelFormat F> void pack(Color4B c, std::uint8_t* out)
{
    const auto luminance = [&] { return std::uint8_t((299 * c.r + 587 * c.g + 114 * c.b + 500) / 1000); };
    const auto store = [&](int word) {
        const auto native = std::uint16_t(word);
        std::memcpy(out, &native, sizeof native);
    };
    if constexpr (F == I8 || F == AI88) out[0] = luminance();
    if constexpr (F == AI88) out[1] = c.a;
    if constexpr (F == A8) out[0] = c.a;
    if constexpr (F == RGB888 || F == RGBA8888) out[0] = c.r, out[1] = c.g, out[2] = c.b;
    if constexpr (F == RGBA8888) out[3] = c.a;
    if constexpr (F == RGB565) store(c.r >> 3 << 11 | c.g >> 2 << 5 | c.b >> 3);
    if constexpr (F == RGBA4444) store(c.r >> 4 << 12 | c.g >> 4 << 8 | c.b >> 4 << 4 | c.a >> 4);
    if constexpr (F == RGB5A1) store(c.r >> 3 << 11 | c.g >> 3 << 6 | c.b >> 3 << 1 | c.a >> 7);
}

using Conversion = std::vector<std::uint8_t> (*)(std::span<const std::uint8_t>);

template<PixelFormat From, PixelFormat To> std::vector<std::uint8_t> convert(std::span<const std::uint8_t> pixels)
{
    const std::size_t count = pixels.size() / bytesOf<From>;
    std::vector<std::uint8_t> out(count * bytesOf<To>);
    for (std::size_t i = 0; i < count; ++i)
        pack<To>(unpack<From>(pixels.data() + i * bytesOf<From>), out.data() + i * bytesOf<To>);
    return out;
}

template<PixelFormat From> Conversion conversionTo(PixelFormat to)
{
    switch (to) {
    case RGBA8888: return convert<From, RGBA8888>;
    case RGB888: return convert<From, RGB888>;
    case RGB565: return convert<From, RGB565>;
    case A8: return formats[int(From) - 1].alpha ? convert<From, A8> : nullptr;
    case I8: return convert<From, I8>;
    case AI88: return convert<From, AI88>;
    case RGBA4444: return convert<From, RGBA4444>;
    case RGB5A1: return convert<From, RGB5A1>;
    default: return nullptr;
    }
}

Conversion findConversion(PixelFormat from, PixelFormat to)
{
    if (from == to) return nullptr;
    switch (from) {
    case I8: return conversionTo<I8>(to);
    case AI88: return conversionTo<AI88>(to);
    case RGB888: return conversionTo<RGB888>(to);
    case RGBA8888: return conversionTo<RGBA8888>(to);
    default: return nullptr;
    }
}

}

const PixelFormatInfo* getPixelFormatInfo(PixelFormat format)
{
    const auto row = std::size_t(format) - 1;
    return row < std::size(formats) ? &formats[row] : nullptr;
}

std::uint64_t getPixelDataSize(PixelFormat format, std::int64_t width, std::int64_t height)
{
    const auto* info = getPixelFormatInfo(format);
    if (!info) return 0;
    if (!info->decoder) return std::uint64_t(width) * height * info->bitsPerPixel / 8;

    const int blockWidth = info->bitsPerPixel == 2 ? 8 : 4, blockHeight = 4;
    const int fewest = info->decoder->needsNeighbours ? 2 : 1;
    const std::uint64_t across = std::max<std::int64_t>((width + blockWidth - 1) / blockWidth, fewest);
    const std::uint64_t down = std::max<std::int64_t>((height + blockHeight - 1) / blockHeight, fewest);
    return across * down * (blockWidth * blockHeight * info->bitsPerPixel / 8);
}

PixelFormat convertPixels(
    std::span<const std::uint8_t> pixels, PixelFormat from, PixelFormat to, std::vector<std::uint8_t>& out)
{
    out.clear();
    const Conversion conversion = findConversion(from, to);
    if (!conversion) return from;
    out = conversion(pixels);
    return to;
}

void premultiply(std::span<std::uint8_t> pixels)
{
    std::uint8_t* pixel = pixels.data();
    for (const std::uint8_t* const end = pixel + pixels.size(); pixel < end; pixel += 4)
        for (int i = 0; i < 3; ++i) pixel[i] = std::uint8_t(pixel[i] * (pixel[3] + 1) >> 8);
}

void unpremultiply(std::span<std::uint8_t> pixels)
{
    for (std::size_t i = 0; i + 4 <= pixels.size(); i += 4) {
        const int alpha = pixels[i + 3];
        if (alpha == 0 || alpha == 255) continue;
        for (std::uint8_t& channel : pixels.subspan(i, 3))
            channel = std::uint8_t(std::min((channel * 255 + alpha - 1) / alpha, 255));
    }
}

}
