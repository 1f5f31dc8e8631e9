#pragma once

#include "engine/3d/device/RenderBuffer.h"
#include "engine/3d/resource/Resource.h"

namespace H3D {

namespace H3DTexRes {
enum Param { TextureElem = 700, ImageElem, TexFormatI, TexSliceCountI, ImgWidthI, ImgHeightI, ImgPixelStream };
}

/// An image or a cube map for shaders. It comes from a DDS, PVR or KTX file or a common image file, or is created
/// empty, also as a camera's output.
class TextureResource : public Resource {
public:
    static constexpr auto type = ResourceType::Texture;

    TextureResource(const std::string& name, int flags) : Resource(type, "Texture", name, flags) {}
    /// Creates a texture of zeros. With the flag TexRenderable, it can be a camera's output texture.
    TextureResource(const std::string& name, int width, int height, int depth, TextureFormat format, int flags);
    /// A white texture, or a black cube map, for samplers without a texture. It is created again if a script has
    /// removed it. Null for 3D textures.
    static TextureResource* getPlain(TextureType type);

    TextureType getTextureType() const { return _description.type; }
    const GPUTexture* getTexture() const;   // the device's default texture if there is none
    /// Null unless it has the flag TexRenderable.
    const RenderBuffer* getRenderBuffer() const { return _renderBuffer.get(); }
    int getMipCount() const;   // number of mipmap levels below the largest one

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;
    std::span<std::byte> mapStream(int elem, int elemIdx, int stream, bool read, bool write) override;
    void unmapStream() override;

private:
    using enum H3DTexRes::Param;

    bool parse(std::string_view data) override;
    void initDefault() override;
    bool loadContainer(std::span<const std::uint8_t> data);
    bool loadPicture(std::span<const std::uint8_t> data);
    bool loadRarePicture(std::span<const std::uint8_t> data);
    bool create(const GPUTexture::Description& description);
    GPUTexture::Mipmaps getMipmapsByFlags() const;

    GPUTexture::Description _description;
    std::unique_ptr<GPUTexture> _texture;
    std::unique_ptr<RenderBuffer> _renderBuffer;   // instead of _texture, for TexRenderable

    std::vector<std::byte> _mapped;   // the image that is being changed, if any
    int _mappedImage = 0;
};

}
