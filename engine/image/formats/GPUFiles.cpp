// Readers for files with GPU textures: PVR, PKM, DDS, KTX and "tex".
#include "engine/base/ByteReader.h"
#include "engine/image/TextureFile.h"
#include "engine/image/blocks/Blocks.h"
#include "engine/image/formats/Formats.h"

#include <algorithm>
#include <bit>

namespace cc {

namespace {

using enum PixelFormat;

/// The pixel formats by their numbers in PVR 2 files.
constexpr std::pair<std::uint32_t, PixelFormat> formatsOfPVR2[] = {{16, RGBA4444}, {17, RGB5A1}, {18, RGBA8888},
    {19, RGB565}, {21, RGB888}, {22, I8}, {23, AI88}, {24, PVRTC2A}, {25, PVRTC4A}, {26, BGRA8888}, {27, A8}};

bool isPowerOfTwo(const TextureFile& file)
{
    return std::has_single_bit(file.width) && std::has_single_bit(file.height);
}

/// Copies the mipmap levels if the GPU supports their format, and otherwise decompresses them.
Problem takeLevels(const TextureFile& file, const GPUFormats& gpu, Picture& picture)
{
    const auto* info = getPixelFormatInfo(file.format);
    const bool isKept = gpu.take(file.format);
    const auto* decoder = info ? info->decoder : nullptr;
    if (file.images.empty() || (!isKept && !decoder)) return "unknown kind of pixels, or one that the GPU lacks";
    if (decoder && decoder->needsNeighbours && !isPowerOfTwo(file)) return "the sides must be powers of two";
    const PixelFormat format = isKept ? file.format : decoder->decoded;
    if (!picture.allocate(file.width, file.height, format, file.mipmaps)) return badSize;

    std::uint8_t* out = picture.pixels.getBytes();
    for (const auto& [face, i, stored] : file.images) {
        if (face > 0) continue;
        const int width = getMipmapSide(picture.width, i), height = getMipmapSide(picture.height, i);
        const std::span level(out, getPixelDataSize(format, width, height));
        if (isKept) std::ranges::copy(stored, out);
        else decoder->decode(file.format, stored, width, height, level);
        out += level.size();
    }
    return {};
}

}

Problem readPVR2(std::span<const std::uint8_t> bytes, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(bytes);
    const auto number = [&] { return reader.little<std::uint32_t>(); };
    TextureFile file;
    reader.skip(4);
    file.height = number(), file.width = number();
    reader.skip(4);
    const auto found = std::ranges::find(formatsOfPVR2, number() & 255, &std::pair<std::uint32_t, PixelFormat>::first);
    if (found != std::end(formatsOfPVR2)) file.format = found->second;
    const std::uint32_t size = number();
    reader.skip(28);
    if (!gpu.npot && !isPowerOfTwo(file)) return "on this GPU the sides must be powers of two";

    // Some tools don't write the number of levels, so the size of the data determines it.
    const int levels = std::bit_width(std::max(file.width, file.height));
    std::uint64_t taken = 0;
    for (int i = 0; i == 0 || (i < levels && taken < size); ++i) {
        const auto level =
            reader.take(getPixelDataSize(file.format, getMipmapSide(file.width, i), getMipmapSide(file.height, i)));
        file.images.push_back({0, i, level});
        taken += level.size();
    }
    file.mipmaps = file.images.size();
    if (reader.isCut()) return cutShort;
    picture.premultipliedKnown = false;
    return takeLevels(file, gpu, picture);
}

Problem readPKM(std::span<const std::uint8_t> bytes, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(bytes);
    const auto number = [&] { return std::uint32_t(reader.big<std::uint16_t>()); };
    reader.skip(6);
    const auto kind = number(), storedWidth = number(), storedHeight = number(), width = number(), height = number();
    const bool isRounded = storedWidth - width < 4 && storedHeight - height < 4;
    if (kind != 0 || !isRounded) return "damaged header";
    const auto blocks = reader.take(getPixelDataSize(ETC, width, height));
    if (reader.isCut()) return cutShort;
    return takeLevels({.format = ETC, .width = width, .height = height, .images = {{0, 0, blocks}}}, gpu, picture);
}

/// Reads DDS, PVR 3 and KTX files. Only the first face of a cube map is used.
Problem readTextureFile(std::span<const std::uint8_t> bytes, const GPUFormats& gpu, Picture& picture)
{
    TextureFile file;
    if (const Problem problem = file.read(bytes); !problem.empty()) return problem;
    picture.premultiplied = file.isPremultiplied;
    return takeLevels(file, gpu, picture);
}

/// Reads a "tex" file, with the colours in ETC1 and optionally the alpha in a second ETC1 image of the same size. If
/// the GPU doesn't support this, both are decoded to a single RGBA image.
Problem readTex0(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(file);
    const auto number = [&] { return reader.little<std::uint16_t>(); };
    reader.skip(4);
    const auto width = number(), height = number(), storedWidth = number(), storedHeight = number();
    const bool hasAlpha = number() == 1;
    reader.skip(2);
    const std::uint64_t size = getPixelDataSize(ETC, storedWidth, storedHeight);
    const auto colorBlocks = reader.take(size), alphaBlocks = reader.take(hasAlpha ? size : 0);
    if (reader.isCut()) return cutShort;
    if (width > storedWidth || height > storedHeight) return "the picture is larger than its pixels";
    if (!picture.allocate(width, height, RGBA8888)) return badSize;
    picture.premultiplied = true;
    if (gpu.tex) {
        picture.format = ETC1_ATLAS_ALPHA;
        picture.pixels = Data(file);   // with the header, which Texture2D needs
        return {};
    }

    std::vector<std::uint8_t> colors(std::size_t(storedWidth) * storedHeight * 3), alphas(colors.size(), 255);
    etc1Blocks.decode(ETC, colorBlocks, storedWidth, storedHeight, colors);
    if (hasAlpha) etc1Blocks.decode(ETC, alphaBlocks, storedWidth, storedHeight, alphas);
    std::uint8_t* out = picture.pixels.getBytes();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const std::size_t at = (std::size_t(y) * storedWidth + x) * 3;
            for (int channel = 0; channel < 3; ++channel) *out++ = colors[at + channel] * alphas[at] / 255;
            *out++ = alphas[at];
        }
    return {};
}

}
