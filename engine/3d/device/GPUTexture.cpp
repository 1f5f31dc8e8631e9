#include "engine/3d/device/GPUTexture.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/image/Picture.h"
#include "engine/image/blocks/Blocks.h"

#include <bit>

namespace H3D {

namespace {

using cc::PixelFormat;

using enum PixelFormat;

// In the order of TextureFormat.
constexpr PixelFormat pixelFormats[] = {
    RGBA8888, S3TC_DXT1, S3TC_DXT3, S3TC_DXT5, NONE, NONE, NONE, PVRTC2, PVRTC2A, PVRTC4, PVRTC4A, ETC};

PixelFormat pixelFormatOf(TextureFormat format) { return pixelFormats[int(format) - 1]; }

bool hasSidesOfPowersOfTwo(const GPUTexture::Description& texture)
{
    return std::has_single_bit(unsigned(texture.width)) && std::has_single_bit(unsigned(texture.height));
}

/// The reason why the device can't hold the texture, or null.
const char* findObjection(const GPUTexture::Description& texture)
{
    using enum TextureFormat;
    if (texture.type == TextureType::Tex3D) return "3D textures are not supported on the GPU";
    if (texture.format == RGBA16F || texture.format == RGBA32F)
        return "Unsupported texture formats: RGBA16F and RGBA32F";
    if (texture.format == DEPTH) return "Depth texture format is unsupported";

    const auto& caps = Modules::device().getCaps();
    const bool isCube = texture.type == TextureType::TexCube;
    const auto* decoder = cc::getPixelFormatInfo(pixelFormatOf(texture.format))->decoder;
    const bool needsPowersOfTwo = decoder && decoder->needsNeighbours;
    const auto [shorter, longer] = std::minmax(texture.width, texture.height);
    const bool fits = shorter > 0 && longer <= (isCube ? caps.maxCubeSize : caps.maxTextureSize) &&
                      calcTextureSize(RGBA8, shorter, longer) * texture.getSliceCount() <= cc::Picture::maxSize;
    if (!fits || (isCube && shorter != longer) || (needsPowersOfTwo && !hasSidesOfPowersOfTwo(texture)))
        return "Unsupported texture size";
    return nullptr;
}

void uploadImage(
    GLenum target, int level, PixelFormat format, int width, int height, std::span<const std::uint8_t> pixels)
{
    const auto* info = cc::getPixelFormatInfo(format);
    if (!info->decoder) {
        glTexImage2D(target, level, info->format, width, height, 0, info->format, info->type, pixels.data());
    } else if (cc::GPUFormats::current.take(format)) {
        glCompressedTexImage2D(target, level, info->format, width, height, 0, pixels.size(), pixels.data());
    } else {
        const auto& [decode, decoded, needsNeighbours] = *info->decoder;
        std::vector<std::uint8_t> unpacked(cc::getPixelDataSize(decoded, width, height));
        decode(format, pixels, width, height, unpacked);
        uploadImage(target, level, decoded, width, height, unpacked);
    }
}

}

std::uint64_t calcTextureSize(TextureFormat format, std::int64_t width, std::int64_t height)
{
    if (format == TextureFormat::RGBA16F) return width * height * 8;
    if (format == TextureFormat::RGBA32F) return width * height * 16;
    return cc::getPixelDataSize(pixelFormatOf(format), width, height);
}

std::optional<TextureFormat> textureFormatOf(PixelFormat format)
{
    const auto* found = std::ranges::find(pixelFormats, format);
    if (format == NONE || found == std::end(pixelFormats)) return {};
    return TextureFormat(found - pixelFormats + 1);
}

int SamplerState::anisotropyFor(int wanted) { return std::bit_ceil(unsigned(std::clamp(wanted, 1, 16))); }

std::unique_ptr<GPUTexture> GPUTexture::create(const Description& description)
{
    if (const char* objection = findObjection(description)) {
        Modules::log().write(LogMessage::Warning, "%s", objection);
        return nullptr;
    }
    const bool canHaveMipmaps = Modules::device().getCaps().npotMipmaps || hasSidesOfPowersOfTwo(description);
    if (description.mipmaps != Mipmaps::None && !canHaveMipmaps)
        Modules::log().write(
            LogMessage::Warning, "Texture has non-power-of-two dimensions although NPOT is not supported by GPU");
    return std::unique_ptr<GPUTexture>(new GPUTexture(description));
}

std::unique_ptr<GPUTexture> GPUTexture::createFilled(const Description& description, const cc::Color4B& color)
{
    auto texture = create(description);
    if (!texture) return nullptr;
    const std::vector pixels(description.width * description.height, color);
    for (int slice = 0; slice < description.getSliceCount(); ++slice)
        texture->upload(slice, 0, {reinterpret_cast<const std::uint8_t*>(pixels.data()), pixels.size() * sizeof color});
    return texture;
}

GPUTexture::~GPUTexture()
{
    cc::GL::deleteTexture(_name);
    s_bytesOfAll -= getSize();
}

void GPUTexture::clear()
{
    const std::vector<std::uint8_t> zeros(
        calcTextureSize(_description.format, _description.width, _description.height));
    for (int slice = 0; slice < _description.getSliceCount(); ++slice) upload(slice, 0, zeros);
}

void GPUTexture::upload(int slice, int level, std::span<const std::uint8_t> pixels)
{
    const auto& [type, format, width, height, mipmaps] = _description;
    const bool isCube = type == TextureType::TexCube;
    const GLint outer = getGLInteger(isCube ? GL_TEXTURE_BINDING_CUBE_MAP : GL_TEXTURE_BINDING_2D);
    glBindTexture(GLenum(type), _name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    uploadImage(isCube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + slice : GL_TEXTURE_2D, level, pixelFormatOf(format),
        cc::getMipmapSide(width, level), cc::getMipmapSide(height, level), pixels);
    if (mipmaps == Mipmaps::Generated && level == 0 && slice + 1 == _description.getSliceCount())
        glGenerateMipmap(GLenum(type));
    glBindTexture(GLenum(type), outer);   // the 2D renderer relies on its own binding
}

void GPUTexture::bind(const SamplerState& state) const
{
    const GLenum target = GLenum(_description.type);
    glBindTexture(target, _name);
    if (state == _appliedState) return;
    _appliedState = state;

    constexpr GLint mipmapFilters[] = {GL_LINEAR_MIPMAP_NEAREST, GL_LINEAR_MIPMAP_LINEAR, GL_NEAREST_MIPMAP_NEAREST};
    const GLint filter = state.filter == SamplerState::Filter::Point ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = state.wraps ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const bool hasMipmaps = _description.mipmaps != Mipmaps::None;
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, hasMipmaps ? mipmapFilters[int(state.filter)] : filter);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(target, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, wrap);
    if (Modules::device().getCaps().anisotropy)
        glTexParameteri(target, GL_TEXTURE_MAX_ANISOTROPY_EXT, state.anisotropy);
}

GPUTexture::GPUTexture(const Description& description) : _description(description)
{
    glGenTextures(1, &_name);
    s_bytesOfAll += getSize();
}

std::size_t GPUTexture::getSize() const
{
    const std::size_t image = calcTextureSize(_description.format, _description.width, _description.height);
    return (image + (_description.mipmaps == Mipmaps::None ? 0 : image / 3)) * _description.getSliceCount();
}

}
