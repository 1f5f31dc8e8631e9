#pragma once

#include "engine/3d/device/RenderBuffer.h"
#include "engine/3d/resource/Resource.h"

namespace H3D {

namespace H3DTexRes {
enum Param { TextureElem = 700, ImageElem, TexFormatI, TexSliceCountI, ImgWidthI, ImgHeightI, ImgPixelStream };
}

/// A picture or a cube map for shaders to read: from a DDS, PVR or KTX file as it is stored, from a common picture, or
/// made here, also for a camera to draw into.
class TextureResource : public Resource {
public:
    static constexpr auto type = ResourceType::Texture;

    TextureResource(const std::string& name, int flags) : Resource(type, "Texture", name, flags) {}
    /// Made of zeros instead of loaded. With the flag TexRenderable, a camera can have it as its output texture.
    TextureResource(const std::string& name, int width, int height, int depth, TextureFormat format, int flags);
    /// White, or a black cube, for the samplers that nobody gives a texture. It is made anew if a script has cleared it
    /// away. Null for volumes.
    static TextureResource* getPlain(TextureType type);

    TextureType getTextureType() const { return _description.type; }
    const GPUTexture* getTexture() const;   // the device's default one while it has none of its own
    const RenderBuffer* getRenderBuffer() const { return _renderBuffer.get(); }   // null unless it can be drawn into
    int getMipCount() const;                                                      // of the levels below the largest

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
    std::unique_ptr<RenderBuffer> _renderBuffer;   // instead of it

    std::vector<std::byte> _mapped;   // the image that is being changed, if any
    int _mappedImage = 0;
};

}
