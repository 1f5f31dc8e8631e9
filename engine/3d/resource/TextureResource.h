#pragma once

#include "engine/3d/device/GPUTexture.h"
#include "engine/3d/resource/Resource.h"

namespace H3D {

namespace H3DTexRes {
enum { TextureElem = 700, ImageElem, TexFormatI, TexSliceCountI, ImgWidthI, ImgHeightI };
}

/// A picture or a cube map for shaders to read: from a DDS, PVR or KTX file as it is stored, or from a common picture.
class TextureResource : public Resource {
public:
    static constexpr auto type = ResourceType::Texture;

    TextureResource(const std::string& name, int flags) : Resource(type, "Texture", name, flags) {}
    /// White, or a black cube, for the samplers that nobody gives a texture. It is made anew if a script has cleared it
    /// away. Null for volumes.
    static TextureResource* getPlain(TextureType type);

    void createFilled(int width, int height, const cc::Color4B& color);   // instead of loading it

    TextureType getTextureType() const { return _description.type; }
    const GPUTexture* getTexture() const;   // the device's default one while it has none of its own
    int getMipCount() const;                // of the levels below the largest

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;

private:
    bool parse(std::string_view data) override;
    void initDefault() override;
    bool loadContainer(std::span<const std::uint8_t> data);
    bool loadPicture(std::span<const std::uint8_t> data);
    bool create(const GPUTexture::Description& description);
    GPUTexture::Mipmaps getMipmapsByFlags() const;

    GPUTexture::Description _description;
    std::unique_ptr<GPUTexture> _texture;
};

}
