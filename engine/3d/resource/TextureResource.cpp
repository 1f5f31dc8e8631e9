#include "engine/3d/resource/TextureResource.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/3d/resource/TextureContainer.h"

#include <stb/stb_image.h>

#include <bit>

namespace H3D {

using namespace H3DTexRes;
using Mipmaps = GPUTexture::Mipmaps;

void TextureResource::createFilled(int width, int height, const cc::Color4B& color)
{
    const auto kind = getFlags() & TexCubemap ? TextureType::TexCube : TextureType::Tex2D;
    _description = {kind, TextureFormat::RGBA8, width, height, getMipmapsByFlags()};
    _texture = GPUTexture::createFilled(_description, color);
    markLoaded();
}

const GPUTexture* TextureResource::getTexture() const
{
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

bool TextureResource::parse(std::string_view data) { return utTextureCheck(data) ? loadUTEX(data) : loadSTBI(data); }

void TextureResource::initDefault()
{
    _description = {.type = _description.type};
    _texture = nullptr;
}

bool TextureResource::loadUTEX(std::string_view data)
{
    const auto file = utTextureLoad(data);
    if (!file) return raiseError("DDS/PVR/KTX file");
    // With levels missing, OpenGL ES would show the texture black; without any it shows the largest.
    const bool hasAllLevels = file->mipCount > 1 && std::max(file->width, file->height) >> file->mipCount == 0;
    if (!create({file->type, file->format, int(file->width), int(file->height),
            hasAllLevels ? Mipmaps::Given : Mipmaps::None}))
        return false;
    std::vector<std::uint8_t> buffer;
    for (const auto& image : file->images) _texture->upload(image.face, image.level, file->getPixels(image, buffer));
    return true;
}

bool TextureResource::loadSTBI(std::string_view data)
{
    const auto refuse = [&] {
        const char* reason = stbi_failure_reason();
        return raiseError(std::string("Invalid image format (") + (reason ? reason : "") + ")");
    };
    const auto* bytes = reinterpret_cast<const stbi_uc*>(data.data());
    int width = 0, height = 0;
    if (!stbi_info_from_memory(bytes, data.size(), &width, &height, nullptr)) return refuse();
    // The device judges the size before any memory is taken for the pixels.
    const auto format = stbi_is_hdr_from_memory(bytes, data.size()) ? TextureFormat::RGBA16F : TextureFormat::RGBA8;
    if (!create({TextureType::Tex2D, format, width, height, getMipmapsByFlags()})) return false;

    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(bytes, data.size(), &width, &height, nullptr, 4), stbi_image_free);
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
