#include "engine/3d/resource/TextureResource.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/image/Picture.h"
#include "engine/image/TextureFile.h"

#include <stb/stb_image.h>

#include <bit>

namespace H3D {

using Mipmaps = GPUTexture::Mipmaps;

TextureResource::TextureResource(
    const std::string& name, int width, int height, int depth, TextureFormat format, int flags)
    : Resource(type, "Texture", name, flags)
{
    markLoaded();
    if (flags & TexRenderable) {
        _description = {.format = format, .width = width, .height = height};
        _renderBuffer = RenderBuffer::create({.width = width, .height = height, .format = format, .hasDepth = true});
    } else {
        const auto shape = depth >= 2           ? TextureType::Tex3D
                           : flags & TexCubemap ? TextureType::TexCube
                                                : TextureType::Tex2D;
        _description = {shape, format, width, height, getMipmapsByFlags()};
        _texture = GPUTexture::create(_description);
    }
    if (_texture) _texture->clear();
    else if (!_renderBuffer) TextureResource::initDefault();
}

TextureResource* TextureResource::getPlain(TextureType type)
{
    if (type == TextureType::Tex3D) return nullptr;
    const bool isCube = type == TextureType::TexCube;
    const char* name = isCube ? "$TexCube" : "$Tex2D";
    if (auto* texture = Modules::resMan().find<TextureResource>(name)) return texture;
    const int flags = NoTexMipmaps | (isCube ? TexCubemap : 0);
    auto texture = cc::makeRef<TextureResource>(name, 32, 32, 1, TextureFormat::RGBA8, flags);
    for (int face = 0; face < texture->getElemCount(ImageElem); ++face) {
        const auto pixels = texture->mapStream(ImageElem, face, ImgPixelStream, false, true);
        for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = std::byte(isCube && i % 4 < 3 ? 0 : 255);
        texture->unmapStream();
    }
    return static_cast<TextureResource*>(Modules::resMan().addNonExistingResource(texture, true));
}

const GPUTexture* TextureResource::getTexture() const
{
    if (_renderBuffer) return _renderBuffer->getTexture(0);
    return _texture ? _texture.get() : Modules::device().getDefaultTexture(_description.type);
}

int TextureResource::getMipCount() const
{
    if (_description.mipmaps == Mipmaps::None) return 0;
    return std::bit_width(unsigned(std::max(_description.width, _description.height))) - 1;
}

std::optional<int> TextureResource::getElemCount(int elem) const
{
    if (elem == TextureElem) return 1;
    if (elem == ImageElem) return (getMipCount() + 1) * _description.getSliceCount();
    return {};
}

std::optional<int> TextureResource::getElemParamI(const ElemParam& which) const
{
    if (which.is(TextureElem, TexFormatI)) return int(_description.format);
    if (which.is(TextureElem, TexSliceCountI)) return _description.getSliceCount();
    if (which.index < 0 || which.index >= getElemCount(ImageElem)) return {};
    const int level = which.index % (getMipCount() + 1);
    if (which.is(ImageElem, ImgWidthI)) return cc::getMipmapSide(_description.width, level);
    if (which.is(ImageElem, ImgHeightI)) return cc::getMipmapSide(_description.height, level);
    return {};
}

std::span<std::byte> TextureResource::mapStream(int elem, int elemIdx, int stream, bool read, bool write)
{
    const bool isKnown =
        elem == ImageElem && elemIdx >= 0 && elemIdx < getElemCount(ImageElem) && stream == ImgPixelStream;
    if (!isKnown || !_texture || !_mapped.empty() || (!read && !write))
        return Resource::mapStream(elem, elemIdx, stream, read, write);
    if (read) Modules::log().write(LogMessage::Warning, "getTextureData is not supported with OpenGL ES 2.0 renderer");
    const int level = elemIdx % (getMipCount() + 1);
    const int width = cc::getMipmapSide(_description.width, level),
              height = cc::getMipmapSide(_description.height, level);
    _mapped.resize(calcTextureSize(_description.format, width, height));
    _mappedImage = write ? elemIdx : -1;
    return _mapped;
}

void TextureResource::unmapStream()
{
    if (_mapped.empty()) return Resource::unmapStream();
    const auto pixels = std::exchange(_mapped, {});
    const int levels = getMipCount() + 1;
    if (_mappedImage >= 0 && _texture)
        _texture->upload(_mappedImage / levels, _mappedImage % levels,
            {reinterpret_cast<const std::uint8_t*>(pixels.data()), pixels.size()});
}

bool TextureResource::parse(std::string_view data)
{
    const std::span file(reinterpret_cast<const std::uint8_t*>(data.data()), data.size());
    if (cc::TextureFile::isTextureFile(file)) return loadContainer(file);
    return cc::hasPictureMark(file) ? loadPicture(file) : loadRarePicture(file);
}

void TextureResource::initDefault()
{
    _description = {.type = _description.type};
    _texture = nullptr;
    _renderBuffer = nullptr;
}

bool TextureResource::loadContainer(std::span<const std::uint8_t> data)
{
    constexpr TextureType types[] = {TextureType::Tex2D, TextureType::TexCube, TextureType::Tex3D};
    cc::TextureFile file;
    const std::string error = file.read(data);
    if (*file.warning) Modules::log().write(LogMessage::Warning, "%s", file.warning);
    if (!error.empty()) {
        Modules::log().write(LogMessage::Error, "%s", error.c_str());
        return raiseError("DDS/PVR/KTX file");
    }
    const auto format = file.layout.size ? TextureFormat::RGBA8 : textureFormatOf(file.format);
    if (!format) return raiseError("Unsupported file pixel format");
    // If mipmap levels are missing, OpenGL ES draws the texture black. So use either all levels or only the largest
    // one.
    const bool hasAllLevels = file.mipmaps > 1 && std::max(file.width, file.height) >> file.mipmaps == 0;
    if (!create({types[int(file.shape)], *format, int(file.width), int(file.height),
            hasAllLevels ? Mipmaps::Given : Mipmaps::None}))
        return false;
    std::vector<std::uint8_t> buffer;
    for (const auto& image : file.images) _texture->upload(image.face, image.level, file.getPixels(image, buffer));
    return true;
}

bool TextureResource::loadPicture(std::span<const std::uint8_t> data)
{
    auto picture = cc::decodePicture(data, getName(), {}, cc::Alpha::straight);
    if (!picture) return raiseError("Invalid image format (damaged)");
    picture->convertTo(cc::PixelFormat::RGBA8888);
    if (picture->format != cc::PixelFormat::RGBA8888) return raiseError("Unsupported file pixel format");
    if (!create({TextureType::Tex2D, TextureFormat::RGBA8, picture->width, picture->height, getMipmapsByFlags()}))
        return false;
    _texture->upload(0, 0, picture->pixels.bytes());
    return true;
}

/// Loads BMP, GIF, PSD and PNM files, and types of TGA files that the 2D engine doesn't support. HDR files fail,
/// because the device has no format for them.
bool TextureResource::loadRarePicture(std::span<const std::uint8_t> data)
{
    const auto refuse = [&] {
        const char* reason = stbi_failure_reason();
        return raiseError(std::string("Invalid image format (") + (reason ? reason : "") + ")");
    };
    int width = 0, height = 0;
    if (!stbi_info_from_memory(data.data(), data.size(), &width, &height, nullptr)) return refuse();
    // The device checks the size here, before memory is allocated for the pixels.
    const auto format =
        stbi_is_hdr_from_memory(data.data(), data.size()) ? TextureFormat::RGBA16F : TextureFormat::RGBA8;
    if (!create({TextureType::Tex2D, format, width, height, getMipmapsByFlags()})) return false;

    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(data.data(), data.size(), &width, &height, nullptr, 4), stbi_image_free);
    if (!pixels || width != _description.width || height != _description.height) return refuse();
    _texture->upload(0, 0, {pixels.get(), calcTextureSize(format, width, height)});
    return true;
}

bool TextureResource::create(const GPUTexture::Description& description)
{
    _description = description;
    _texture = GPUTexture::create(description);
    return _texture || raiseError("Unsupported pixel format");
}

Mipmaps TextureResource::getMipmapsByFlags() const
{
    return getFlags() & NoTexMipmaps ? Mipmaps::None : Mipmaps::Generated;
}

}
