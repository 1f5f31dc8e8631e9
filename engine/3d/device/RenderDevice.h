#pragma once

#include "engine/3d/device/GPUBuffer.h"
#include "engine/3d/device/GPUProgram.h"
#include "engine/3d/device/RenderBuffer.h"
#include "engine/3d/device/RenderState.h"
#include "engine/renderer/gl/Target.h"

#include <array>
#include <optional>

namespace H3D {

GLint getGLInteger(GLenum name);

/// The position of one attribute in a vertex buffer. Its components are floats; stride and offset are in bytes.
struct VertexLayoutAttrib {
    Attribute attribute;
    const GPUBuffer* buffer;
    int components, stride, offset;
};

/// Draws with OpenGL ES 2 within a frame of the 2D renderer: either into its framebuffer, limited by its viewport,
/// scissor box and stencil, or into a whole RenderBuffer. `finishRendering` restores the state from before
/// `beginRendering`.
class RenderDevice {
public:
    struct Caps {
        int maxTextureSize = 0, maxCubeSize = 0, textureUnits = 0;
        bool anisotropy = false, occQuery = false, npotMipmaps = false;
    };

    bool init();
    const Caps& getCaps() const { return _caps; }
    /// The texture that is used instead of one that could not be loaded. Null for 3D textures.
    const GPUTexture* getDefaultTexture(TextureType type) const;

    void beginRendering();
    void finishRendering();

    /// Null means the 2D renderer's own framebuffer.
    void setRenderBuffer(const RenderBuffer* buffer);
    const RenderBuffer* getRenderBuffer() const { return _renderBuffer; }
    bool hasStencil() const { return !_renderBuffer && _outer.stencilTest; }

    void setProgram(const GPUProgram* program);
    void setTexture(int unit, const GPUTexture* texture, const SamplerState& sampler);
    void setVertices(std::initializer_list<VertexLayoutAttrib> layout);
    void setIndices(const GPUBuffer& indices, GLenum format);

    void clear(bool depth, bool color, const cc::Color4F& value);
    /// Draws triangles or lines. Draws nothing if the program needs an attribute that the vertices lack.
    void drawIndexed(unsigned firstIndex, unsigned indexCount, GLenum primitive = GL_TRIANGLES);

    RenderState state;   // takes effect with the next draw call

    static constexpr int shadowMapUnit = 12;   // the units below it are for materials

private:
    struct TextureSlot {
        const GPUTexture* texture = nullptr;
        SamplerState sampler;
        bool operator==(const TextureSlot&) const = default;
    };

    void unbindTextures();
    bool commit();
    void commitState();

    Caps _caps;
    std::unique_ptr<GPUTexture> _default2D, _defaultCube;
    cc::GL::Target _outer;   // of the 2D renderer

    const RenderBuffer* _renderBuffer = nullptr;
    const GPUProgram* _program = nullptr;
    std::optional<RenderState> _committedState;
    std::array<std::optional<TextureSlot>, shadowMapUnit + 1> _textures;   // bound to each unit; unknown where empty
    unsigned _attributes = 0;
    GLenum _indexFormat = GL_UNSIGNED_SHORT;
};

}
