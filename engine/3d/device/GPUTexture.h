#pragma once

#include "engine/image/PixelFormat.h"
#include "engine/math/Color.h"
#include "engine/renderer/gl/GLState.h"

#include <memory>
#include <optional>

namespace H3D {

enum class TextureType { Tex2D = GL_TEXTURE_2D, TexCube = GL_TEXTURE_CUBE_MAP, Tex3D = GL_TEXTURE_3D_OES };

/// Scripts use these numbers.
enum class TextureFormat {
    RGBA8 = 1,
    DXT1,
    DXT3,
    DXT5,
    RGBA16F,
    RGBA32F,
    DEPTH,
    PVRTCI_2BPP,
    PVRTCI_A2BPP,
    PVRTCI_4BPP,
    PVRTCI_A4BPP,
    ETC1
};

std::optional<TextureFormat> textureFormatOf(cc::PixelFormat format);   // empty if there is no TextureFormat for it

/// The size of one image in bytes.
std::uint64_t calcTextureSize(TextureFormat format, std::int64_t width, std::int64_t height);

/// How a shader reads a texture.
struct SamplerState {
    enum class Filter { Bilinear, Trilinear, Point };

    Filter filter = Filter::Trilinear;
    int anisotropy = 8;
    bool wraps = true;

    static int anisotropyFor(int wanted);   // 1, 2, 4, 8 or 16
    bool operator==(const SamplerState&) const = default;
};

/// A texture or cube map in the memory of the GPU. Compressed formats that the GPU doesn't support are decompressed
/// when they are uploaded.
class GPUTexture {
public:
    enum class Mipmaps { None, Given, Generated };

    struct Description {
        TextureType type = TextureType::Tex2D;
        TextureFormat format = TextureFormat::RGBA8;
        int width = 0, height = 0;
        Mipmaps mipmaps = Mipmaps::None;

        int getSliceCount() const { return type == TextureType::TexCube ? 6 : 1; }
    };

    /// Null, with a warning in the log, if the device doesn't support such a texture.
    static std::unique_ptr<GPUTexture> create(const Description& description);
    static std::unique_ptr<GPUTexture> createFilled(const Description& description, const cc::Color4B& color);
    GPUTexture(const GPUTexture&) = delete;
    ~GPUTexture();

    void clear();   // fills the largest mipmap level with zeros
    /// Uploads a whole image. `pixels` must have the size that calcTextureSize returns.
    void upload(int slice, int level, std::span<const std::uint8_t> pixels);
    void bind(const SamplerState& state) const;   // to the active unit

    GLuint getName() const { return _name; }
    static std::size_t bytesOfAll() { return s_bytesOfAll; }

private:
    explicit GPUTexture(const Description& description);
    std::size_t getSize() const;

    Description _description;
    GLuint _name = 0;
    /// Starts with an invalid anisotropy, so that the first `bind` applies its state.
    SamplerState mutable _appliedState{.anisotropy = 0};

    static inline std::size_t s_bytesOfAll = 0;
};

}
