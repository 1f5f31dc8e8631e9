#include "engine/3d/resource/TextureContainer.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/resource/BinaryReader.h"
#include "engine/image/Picture.h"

namespace H3D {

namespace {

using enum TextureFormat;
using Error = const char*;   // null for none

/// What a file calls a format.
struct Code {
    std::uint32_t code;
    TextureFormat format;
    utTextureInfo::Layout layout{};
};

constexpr std::uint32_t fourCC(std::string_view text) { return text[0] | text[1] << 8 | text[2] << 16 | text[3] << 24; }

constexpr Code codesOfDDS[] = {
    {fourCC("DXT1"), DXT1}, {fourCC("DXT3"), DXT3}, {fourCC("DXT5"), DXT5}, {113, RGBA16F}, {116, RGBA32F}};
constexpr Code codesOfPVR[] = {{0, PVRTCI_2BPP}, {1, PVRTCI_A2BPP}, {2, PVRTCI_4BPP}, {3, PVRTCI_A4BPP}, {6, ETC1},
    {7, DXT1}, {9, DXT3}, {11, DXT5}};
constexpr Code codesOfKTX[] = {{0x8051, RGBA8, {.size = 3, .hasAlpha = false}}, {0x8058, RGBA8},
    {0x80E1, RGBA8, {.isBlueFirst = true}}, {0x83F1, DXT1}, {0x83F2, DXT3}, {0x83F3, DXT5}, {0x881A, RGBA16F},
    {0x8814, RGBA32F}, {0x8C01, PVRTCI_2BPP}, {0x8C03, PVRTCI_A2BPP}, {0x8C00, PVRTCI_4BPP}, {0x8C02, PVRTCI_A4BPP},
    {0x8D64, ETC1}};

class ContainerReader {
public:
    ContainerReader(std::string_view file, utTextureInfo& info) : _file(file), _in(file), _info(info) {}

    Error readDDS()
    {
        constexpr std::uint32_t hasMipCount = 0x20000, cube = 0x200, allFaces = 0xFC00, volume = 0x200000;
        if (field(4) != 124) return "Invalid DDS header";
        const std::uint32_t caps = field(112);
        if (caps && !(caps & (cube | volume))) return "Unsupported DDS texture type";
        if (caps) _info.type = caps & cube ? TextureType::TexCube : TextureType::Tex3D;
        if (caps & cube && (caps & allFaces) != allFaces)
            Modules::log().writeError("DDS cubemap does not contain all cube sides");
        if (!takeDDSFormat()) return "Unsupported DDS pixel format";
        if (!takeSize(field(16), field(12), field(8) & hasMipCount ? field(28) : 1)) return "Corrupt DDS";

        _in.skip(128);
        for (int face = 0; face < getFaceCount(); ++face)
            for (unsigned level = 0; level < _info.mipCount; ++level) takeImage(face, level);
        return _in.isCut() ? "Corrupt DDS" : nullptr;
    }

    Error readPVR()
    {
        if (field(12) != 0 || !takeFormat(codesOfPVR, field(8))) return "Unsupported PVR pixel format";
        if (field(40) == 6) _info.type = TextureType::TexCube;
        if (!takeSize(field(28), field(24), field(44))) return "Corrupt PVR";

        _in.skip(52 + std::uint64_t(field(48)));   // the header and the notes of the tool that wrote it
        for (unsigned level = 0; level < _info.mipCount; ++level)
            for (int face = 0; face < getFaceCount(); ++face) takeImage(face, level);
        return _in.isCut() ? "Corrupt PVR" : nullptr;
    }

    Error readKTX()
    {
        if (!takeFormat(codesOfKTX, field(28))) return "Unsupported KTX pixel format";
        const std::uint32_t elements = field(48), faces = field(52);
        if (elements > 1) Modules::log().writeWarning("Texture Arrays not supported. using first array element only");
        if (faces > 1 && faces != 6) return "Wrong number of cube texture faces (should be 6)";
        _info.type = faces == 6 ? TextureType::TexCube : field(44) >= 2 ? TextureType::Tex3D : TextureType::Tex2D;
        if (!takeSize(field(36), field(40), field(56))) return "Corrupt KTX";
        if (_info.type == TextureType::Tex3D) return nullptr;

        _in.skip(64 + std::uint64_t(field(60)));
        for (unsigned level = 0; level < _info.mipCount; ++level) {
            if (_in.word() != getImageSize(level)) return "Corrupt KTX";
            for (int face = 0; face < getFaceCount(); ++face) takeImage(face, level);
            for (std::uint32_t i = 1; i < elements && !_in.isCut(); ++i) _in.skip(getFaceCount() * getImageSize(level));
        }
        return _in.isCut() ? "Corrupt KTX" : nullptr;
    }

private:
    std::uint32_t field(int offset) const { return BinaryReader(_file.substr(offset)).word(); }
    int getFaceCount() const { return _info.type == TextureType::TexCube ? 6 : 1; }

    std::uint64_t getImageSize(int level) const
    {
        const std::uint64_t width = cc::getMipmapSide(_info.width, level),
                            height = cc::getMipmapSide(_info.height, level);
        return _info.format == RGBA8 ? width * height * _info.layout.size
                                     : calcTextureSize(_info.format, width, height);
    }

    bool takeFormat(std::span<const Code> codes, std::uint32_t code)
    {
        const auto found = std::ranges::find(codes, code, &Code::code);
        if (found == codes.end()) return false;
        _info.format = found->format;
        _info.layout = found->layout;
        return true;
    }

    bool takeDDSFormat()
    {
        constexpr std::uint32_t hasAlpha = 1, hasFourCC = 4, isRGB = 0x40;
        const std::uint32_t flags = field(80), red = field(92), green = field(96), blue = field(100);
        if (flags & hasFourCC) return takeFormat(codesOfDDS, field(84));
        const bool isRedFirst = red == 0xFF && blue == 0xFF0000, isBlueFirst = red == 0xFF0000 && blue == 0xFF;
        const bool isWide = field(88) == 32;
        _info.layout = {isWide ? 4 : 3, isBlueFirst, isWide && flags & hasAlpha && field(104)};
        return flags & isRGB && green == 0xFF00 && (isRedFirst || isBlueFirst);
    }

    bool takeSize(std::uint32_t width, std::uint32_t height, std::uint32_t mipCount)
    {
        const std::uint32_t longer = std::max(width, height);
        if (width == 0 || height == 0 || longer > cc::Picture::maxSide) return false;
        _info.width = width;
        _info.height = height;
        _info.mipCount = std::clamp<std::uint32_t>(mipCount, 1, std::bit_width(longer));
        return true;
    }

    void takeImage(int face, int level) { _info.images.push_back({face, level, _in.take(getImageSize(level))}); }

    std::string_view _file;
    BinaryReader _in;
    utTextureInfo& _info;
};

struct Container {
    std::string_view magic;
    std::size_t headerSize;
    Error (ContainerReader::*read)();
};
constexpr Container containers[] = {{"DDS ", 128, &ContainerReader::readDDS}, {"PVR\3", 52, &ContainerReader::readPVR},
    {"\xABKTX 11\xBB\r\n\x1A\n", 64, &ContainerReader::readKTX}};

const Container* recognise(std::string_view file)
{
    for (const Container& container : containers)
        if (file.size() > container.headerSize && file.starts_with(container.magic)) return &container;
    return nullptr;
}

}

std::span<const std::uint8_t> utTextureInfo::getPixels(const Image& image, std::vector<std::uint8_t>& buffer) const
{
    if (format != RGBA8 || (layout.hasAlpha && !layout.isBlueFirst)) return image.bytes;
    const int red = layout.isBlueFirst ? 2 : 0;
    buffer.clear();
    for (auto pixel = image.bytes.begin(); pixel != image.bytes.end(); pixel += layout.size)
        buffer.insert(
            buffer.end(), {pixel[red], pixel[1], pixel[2 - red], layout.hasAlpha ? pixel[3] : std::uint8_t(255)});
    return buffer;
}

bool utTextureCheck(std::string_view file) { return recognise(file); }

std::optional<utTextureInfo> utTextureLoad(std::string_view file)
{
    const Container* container = recognise(file);
    if (!container) return {};
    utTextureInfo info;
    const Error error = (ContainerReader(file, info).*container->read)();
    if (!error) return info;
    Modules::log().writeError("%s", error);
    return {};
}

}
