// Files with textures as GPUs read them: PVR, PKM, DDS, KTX and "tex".
#include "engine/image/ByteReader.h"
#include "engine/image/blocks/Blocks.h"
#include "engine/image/formats/Formats.h"

#include <GLES2/gl2ext.h>

#include <algorithm>
#include <bit>

namespace cc {

namespace {

using enum PixelFormat;

/// What a file calls a pixel format.
struct Code {
    std::uint64_t code;
    PixelFormat format;
};

constexpr std::uint64_t channels(std::string_view names, std::initializer_list<int> bits)
{
    std::uint64_t code = 0;
    int shift = 0;
    for (const char name : names) code |= std::uint64_t(name) << shift, shift += 8;
    shift = 32;
    for (const int count : bits) code |= std::uint64_t(count) << shift, shift += 8;
    return code;
}

constexpr Code codesOfPVR2[] = {{16, RGBA4444}, {17, RGB5A1}, {18, RGBA8888}, {19, RGB565}, {21, RGB888}, {22, I8},
    {23, AI88}, {24, PVRTC2A}, {25, PVRTC4A}, {26, BGRA8888}, {27, A8}};
constexpr Code codesOfPVR3[] = {{0, PVRTC2}, {1, PVRTC2A}, {2, PVRTC4}, {3, PVRTC4A},
    {channels("bgra", {8, 8, 8, 8}), BGRA8888}, {channels("rgba", {8, 8, 8, 8}), RGBA8888},
    {channels("rgba", {4, 4, 4, 4}), RGBA4444}, {channels("rgba", {5, 5, 5, 1}), RGB5A1},
    {channels("rgb", {5, 6, 5}), RGB565}, {channels("rgb", {8, 8, 8}), RGB888}, {channels("a", {8}), A8},
    {channels("l", {8}), I8}, {channels("la", {8, 8}), AI88}};
constexpr Code codesOfDDS[] = {
    {channels("DXT1", {}), S3TC_DXT1}, {channels("DXT3", {}), S3TC_DXT3}, {channels("DXT5", {}), S3TC_DXT5}};
constexpr Code codesOfKTX[] = {{GL_ATC_RGB_AMD, ATC_RGB}, {GL_ATC_RGBA_EXPLICIT_ALPHA_AMD, ATC_EXPLICIT_ALPHA},
    {GL_ATC_RGBA_INTERPOLATED_ALPHA_AMD, ATC_INTERPOLATED_ALPHA}};

PixelFormat find(std::span<const Code> codes, std::uint64_t code)
{
    const auto found = std::ranges::find(codes, code, &Code::code);
    return found == codes.end() ? NONE : found->format;
}

/// What the header of a file says.
struct Header {
    PixelFormat format = NONE;
    std::uint32_t width = 0, height = 0;
    std::uint32_t mipmaps = 1;
    int bytesBeforeLevel = 0;
};

bool isPowerOfTwo(const Header& header)
{
    return std::has_single_bit(header.width) && std::has_single_bit(header.height);
}

/// Takes the levels as they are when the GPU knows their format, and decodes them when it doesn't.
Problem readLevels(ByteReader& reader, const Header& header, const GPUFormats& gpu, Picture& picture)
{
    const auto* info = getPixelFormatInfo(header.format);
    const bool isKept = gpu.take(header.format);
    if (!info || (!isKept && !info->compressed)) return "unknown kind of pixels, or one that the GPU lacks";
    const bool isPVRTC = header.format >= PVRTC4 && header.format <= PVRTC2A;
    if (isPVRTC && !isPowerOfTwo(header)) return badSize;
    if (std::max(header.width, header.height) > Picture::maxSide) return badSize;
    // Before any memory is taken: a few bytes must not cost megabytes.
    if (reader.rest().size() < getPixelDataSize(header.format, header.width, header.height)) return cutShort;
    const PixelFormat format = isKept ? header.format : decodedFormat(header.format);
    if (!picture.allocate(header.width, header.height, format, std::max(header.mipmaps, 1u))) return badSize;

    std::uint8_t* out = picture.pixels.getBytes();
    for (int i = 0; i < picture.mipmaps; ++i) {
        const int width = getMipmapSide(picture.width, i), height = getMipmapSide(picture.height, i);
        reader.skip(header.bytesBeforeLevel);
        const auto stored = reader.take(getPixelDataSize(header.format, width, height));
        if (reader.isCut()) return cutShort;
        const std::span level(out, getPixelDataSize(format, width, height));
        if (isKept) std::ranges::copy(stored, out);
        else decodeBlocks(header.format, stored, width, height, level);
        out += level.size();
    }
    return {};
}

}

Problem readPVR2(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(file);
    const auto number = [&] { return reader.little<std::uint32_t>(); };
    Header header;
    reader.skip(4);
    header.height = number(), header.width = number();
    reader.skip(4);
    header.format = find(codesOfPVR2, number() & 255);
    const std::uint32_t size = number();
    reader.skip(28);
    if (!gpu.npot && !isPowerOfTwo(header)) return "on this GPU the sides must be powers of two";

    header.mipmaps = 0;   // not all tools fill in the header's own count
    for (std::uint64_t counted = 0; counted < size && header.mipmaps < 16; ++header.mipmaps)
        counted += getPixelDataSize(
            header.format, getMipmapSide(header.width, header.mipmaps), getMipmapSide(header.height, header.mipmaps));
    picture.premultipliedKnown = false;
    return readLevels(reader, header, gpu, picture);
}

Problem readPVR3(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(file);
    const auto number = [&] { return reader.little<std::uint32_t>(); };
    Header header;
    reader.skip(4);
    picture.premultiplied = number() & 2;
    header.format = find(codesOfPVR3, reader.little<std::uint64_t>());
    reader.skip(8);
    header.height = number(), header.width = number();
    reader.skip(12);
    header.mipmaps = number();
    reader.skip(number());
    return readLevels(reader, header, gpu, picture);
}

Problem readPKM(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(file);
    const auto number = [&] { return std::uint32_t(reader.big<std::uint16_t>()); };
    reader.skip(6);
    const auto kind = number(), storedWidth = number(), storedHeight = number();
    const Header header{ETC, number(), number()};
    const bool isRounded = storedWidth - header.width < 4 && storedHeight - header.height < 4;
    if (kind != 0 || !isRounded) return "damaged header";
    return readLevels(reader, header, gpu, picture);
}

Problem readDDS(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(file);
    const auto number = [&] { return reader.little<std::uint32_t>(); };
    Header header;
    reader.skip(12);
    header.height = number(), header.width = number();
    reader.skip(8);
    header.mipmaps = number();
    reader.skip(52);
    header.format = find(codesOfDDS, number());
    reader.skip(40);
    return readLevels(reader, header, gpu, picture);
}

Problem readKTX(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture)
{
    ByteReader reader(file);
    const auto number = [&] { return reader.little<std::uint32_t>(); };
    Header header;
    reader.skip(28);
    header.format = find(codesOfKTX, number());
    reader.skip(4);
    header.width = number(), header.height = number();
    reader.skip(12);
    header.mipmaps = number();
    reader.skip(number());
    header.bytesBeforeLevel = 4;   // its size, which follows from the format
    return readLevels(reader, header, gpu, picture);
}

Problem readTex0(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture)
{
    if (!gpu.etc) return "only a GPU with ETC1 can show it";
    ByteReader reader(file);
    reader.skip(4);
    picture.width = reader.little<std::uint16_t>(), picture.height = reader.little<std::uint16_t>();
    if (reader.isCut()) return cutShort;
    picture.format = ETC1_ATLAS_ALPHA;
    picture.pixels = Data(file);   // with the header: the texture takes it apart
    return {};
}

}
