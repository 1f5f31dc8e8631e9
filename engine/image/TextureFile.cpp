#include "engine/image/TextureFile.h"

#include "engine/base/ByteReader.h"
#include "engine/image/Picture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <bit>

namespace cc {

namespace {

using enum PixelFormat;
using Shape = TextureFile::Shape;
using Bytes = std::span<const std::uint8_t>;
using Error = const char*;   // null for none

/// The code of a pixel format in a file.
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

constexpr Code codesOfDDS[] = {
    {channels("DXT1", {}), S3TC_DXT1}, {channels("DXT3", {}), S3TC_DXT3}, {channels("DXT5", {}), S3TC_DXT5}};
constexpr Code codesOfPVR[] = {{0, PVRTC2}, {1, PVRTC2A}, {2, PVRTC4}, {3, PVRTC4A}, {6, ETC}, {7, S3TC_DXT1},
    {9, S3TC_DXT3}, {11, S3TC_DXT5}, {channels("bgra", {8, 8, 8, 8}), BGRA8888},
    {channels("rgba", {8, 8, 8, 8}), RGBA8888}, {channels("rgba", {4, 4, 4, 4}), RGBA4444},
    {channels("rgba", {5, 5, 5, 1}), RGB5A1}, {channels("rgb", {5, 6, 5}), RGB565},
    {channels("rgb", {8, 8, 8}), RGB888}, {channels("a", {8}), A8}, {channels("l", {8}), I8},
    {channels("la", {8, 8}), AI88}};
constexpr Code codesOfKTX[] = {{GL_RGB8_OES, RGB888}, {GL_RGBA8_OES, RGBA8888}, {GL_BGRA_EXT, BGRA8888},
    {GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, S3TC_DXT1}, {GL_COMPRESSED_RGBA_S3TC_DXT3_EXT, S3TC_DXT3},
    {GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, S3TC_DXT5}, {GL_COMPRESSED_RGB_PVRTC_2BPPV1_IMG, PVRTC2},
    {GL_COMPRESSED_RGBA_PVRTC_2BPPV1_IMG, PVRTC2A}, {GL_COMPRESSED_RGB_PVRTC_4BPPV1_IMG, PVRTC4},
    {GL_COMPRESSED_RGBA_PVRTC_4BPPV1_IMG, PVRTC4A}, {GL_ETC1_RGB8_OES, ETC}, {GL_ATC_RGB_AMD, ATC_RGB},
    {GL_ATC_RGBA_EXPLICIT_ALPHA_AMD, ATC_EXPLICIT_ALPHA}, {GL_ATC_RGBA_INTERPOLATED_ALPHA_AMD, ATC_INTERPOLATED_ALPHA}};

TextureFile::Layout layoutOf(PixelFormat format)
{
    if (format == RGB888) return {.size = 3};
    if (format != RGBA8888 && format != BGRA8888) return {};
    return {.size = 4, .isBlueFirst = format == BGRA8888, .hasAlpha = true};
}

class Reader {
public:
    Reader(Bytes file, TextureFile& texture) : _file(file), _in(file), _texture(texture) {}

    Error readDDS()
    {
        constexpr std::uint32_t cube = 0x200, allFaces = 0xFC00, volume = 0x200000;
        if (field(4) != 124) return "Invalid DDS header";
        const std::uint32_t caps = field(112);
        if (caps && !(caps & (cube | volume))) return "Unsupported DDS texture type";
        if (caps) _texture.shape = caps & cube ? Shape::Cube : Shape::Volume;
        if (caps & cube && (caps & allFaces) != allFaces)
            _texture.warning = "DDS cubemap does not contain all cube sides";
        if (!takeDDSFormat()) return "Unsupported DDS pixel format";
        if (!takeSize(field(16), field(12), field(28))) return "Corrupt DDS";

        _in.skip(128);
        for (int face = 0; face < getFaceCount(); ++face)
            for (unsigned level = 0; level < _texture.mipmaps; ++level) takeImage(face, level);
        return _in.isCut() ? "Corrupt DDS" : nullptr;
    }

    Error readPVR()
    {
        if (!takeFormat(codesOfPVR, field(8) | std::uint64_t(field(12)) << 32)) return "Unsupported PVR pixel format";
        _texture.isPremultiplied = field(4) & 2;
        if (field(40) == 6) _texture.shape = Shape::Cube;
        if (!takeSize(field(28), field(24), field(44))) return "Corrupt PVR";

        _in.skip(52 + std::uint64_t(field(48)));   // the header, and the metadata after it
        for (unsigned level = 0; level < _texture.mipmaps; ++level)
            for (int face = 0; face < getFaceCount(); ++face) takeImage(face, level);
        return _in.isCut() ? "Corrupt PVR" : nullptr;
    }

    Error readKTX()
    {
        if (!takeFormat(codesOfKTX, field(28))) return "Unsupported KTX pixel format";
        const std::uint32_t elements = field(48), faces = field(52);
        if (elements > 1) _texture.warning = "Texture Arrays not supported. using first array element only";
        if (faces > 1 && faces != 6) return "Wrong number of cube texture faces (should be 6)";
        _texture.shape = faces == 6 ? Shape::Cube : field(44) >= 2 ? Shape::Volume : Shape::Flat;
        if (!takeSize(field(36), field(40), field(56))) return "Corrupt KTX";
        if (_texture.shape == Shape::Volume) return nullptr;

        _in.skip(64 + std::uint64_t(field(60)));
        for (unsigned level = 0; level < _texture.mipmaps; ++level) {
            const auto size = _in.little<std::uint32_t>();   // of an image; 0 if the file doesn't say it
            if (size && size != getImageSize(level)) return "Corrupt KTX";
            for (int face = 0; face < getFaceCount(); ++face) takeImage(face, level);
            for (std::uint32_t i = 1; i < elements && !_in.isCut(); ++i) _in.skip(getFaceCount() * getImageSize(level));
        }
        return _in.isCut() ? "Corrupt KTX" : nullptr;
    }

private:
    std::uint32_t field(int offset) const { return ByteReader(_file.subspan(offset)).little<std::uint32_t>(); }
    int getFaceCount() const { return _texture.shape == Shape::Cube ? 6 : 1; }

    std::uint64_t getImageSize(int level) const
    {
        const std::int64_t width = getMipmapSide(_texture.width, level), height = getMipmapSide(_texture.height, level);
        const int pixelSize = _texture.layout.size;
        return pixelSize ? width * height * pixelSize : getPixelDataSize(_texture.format, width, height);
    }

    bool takeFormat(std::span<const Code> codes, std::uint64_t code)
    {
        const auto found = std::ranges::find(codes, code, &Code::code);
        if (found == codes.end()) return false;
        _texture.format = found->format;
        _texture.layout = layoutOf(found->format);
        return true;
    }

    bool takeDDSFormat()
    {
        constexpr std::uint32_t hasAlpha = 1, isRGB = 0x40;
        const std::uint32_t flags = field(80), red = field(92), green = field(96), blue = field(100);
        if (!(flags & isRGB)) return takeFormat(codesOfDDS, field(84));

        const bool isRedFirst = red == 0xFF && blue == 0xFF0000, isBlueFirst = red == 0xFF0000 && blue == 0xFF;
        const bool isWide = field(88) == 32, isOpaque = !isWide || !(flags & hasAlpha) || !field(104);
        _texture.layout = {isWide ? 4 : 3, isBlueFirst, !isOpaque};
        if (!isOpaque) _texture.format = isBlueFirst ? BGRA8888 : RGBA8888;
        else if (!isWide && isRedFirst) _texture.format = RGB888;
        return green == 0xFF00 && (isRedFirst || isBlueFirst);
    }

    bool takeSize(std::uint32_t width, std::uint32_t height, std::uint32_t mipmaps)
    {
        const std::uint32_t longer = std::max(width, height);
        if (width == 0 || height == 0 || longer > Picture::maxSide) return false;
        _texture.width = width;
        _texture.height = height;
        _texture.mipmaps = std::clamp<std::uint32_t>(mipmaps, 1, std::bit_width(longer));
        return true;
    }

    void takeImage(int face, int level) { _texture.images.push_back({face, level, _in.take(getImageSize(level))}); }

    Bytes _file;
    ByteReader _in;
    TextureFile& _texture;
};

struct Container {
    std::string_view magic;
    std::size_t headerSize;
    Error (Reader::*read)();
};
constexpr Container containers[] = {{"DDS ", 128, &Reader::readDDS}, {"PVR\3", 52, &Reader::readPVR},
    {"\xABKTX 11\xBB\r\n\x1A\n", 64, &Reader::readKTX}};

const Container* recognise(Bytes file)
{
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    for (const Container& container : containers)
        if (text.size() > container.headerSize && text.starts_with(container.magic)) return &container;
    return nullptr;
}

}

bool TextureFile::isTextureFile(Bytes file) { return recognise(file); }

std::string TextureFile::read(Bytes file)
{
    const Container* container = recognise(file);
    const Error error = container ? (Reader(file, *this).*container->read)() : "damaged header";
    return error ? error : "";
}

Bytes TextureFile::getPixels(const Image& image, std::vector<std::uint8_t>& buffer) const
{
    if (format == RGBA8888 || !layout.size) return image.bytes;
    const auto [size, isBlueFirst, hasAlpha] = layout;
    const std::size_t count = image.bytes.size() / size;
    if (buffer.size() < count * 4) buffer.resize(count * 4);   // the first image is the largest
    const int red = isBlueFirst ? 2 : 0;
    const std::uint8_t* pixel = image.bytes.data();
    for (std::uint8_t *out = buffer.data(), *end = out + count * 4; out != end; out += 4, pixel += size) {
        out[0] = pixel[red];
        out[1] = pixel[1];
        out[2] = pixel[2 - red];
        out[3] = hasAlpha ? pixel[3] : 255;
    }
    return std::span(buffer).first(count * 4);
}

}
