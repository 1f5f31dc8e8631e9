#include "engine/3d/resource/TextureResource.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/image/TextureFile.h"

#include <stb/stb_image.h>

#include <bit>

namespace H3D {

using namespace H3DTexRes;
using Mipmaps = GPUTexture::Mipmaps;

TextureResource* TextureResource::getPlain(TextureType type)
{
    if (type == TextureType::Tex3D) return nullptr;
    const bool isCube = type == TextureType::TexCube;
    const char* name = isCube ? "$TexCube" : "$Tex2D";
    if (auto* texture = Modules::resMan().find<TextureResource>(name)) return texture;
    auto texture = cc::makeRef<TextureResource>(name, NoTexMipmaps | (isCube ? TexCubemap : 0));
    texture->createFilled(32, 32, isCube ? cc::Color4B::BLACK : cc::Color4B::WHITE);
    return static_cast<TextureResource*>(Modules::resMan().addNonExistingResource(texture, true));
}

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

bool TextureResource::parse(std::string_view data)
{
    const std::span file(reinterpret_cast<const std::uint8_t*>(data.data()), data.size());
    return cc::TextureFile::isOne(file) ? loadContainer(file) : loadPicture(file);
}

void TextureResource::initDefault()
{
    _description = {.type = _description.type};
    _texture = nullptr;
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
    // With levels missing, OpenGL ES would show the texture black; without any it shows the largest.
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
    const auto refuse = [&] {
        const char* reason = stbi_failure_reason();
        return raiseError(std::string("Invalid image format (") + (reason ? reason : "") + ")");
    };
    int width = 0, height = 0;
    if (!stbi_info_from_memory(data.data(), data.size(), &width, &height, nullptr)) return refuse();
    // The device judges the size before any memory is taken for the pixels.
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
