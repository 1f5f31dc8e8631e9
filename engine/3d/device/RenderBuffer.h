#pragma once

#include "engine/3d/device/GPUTexture.h"
#include "engine/renderer/gl/GLName.h"

namespace H3D {

/// A render target instead of the window: a texture, a depth buffer, or both.
class RenderBuffer {
public:
    struct Description {
        int width = 0, height = 0;
        TextureFormat format = TextureFormat::RGBA8;
        bool hasDepth = false;
        int numColBufs = 1;
        int samples = 0;
    };

    /// Null if the device doesn't support such a target.
    static std::unique_ptr<RenderBuffer> create(const Description& description);

    GLuint getName() const { return _framebuffer; }
    const Description& getDescription() const { return _description; }
    /// Null for all but the first colour buffer: there is no second one, and depth can't be read.
    const GPUTexture* getTexture(int bufIndex) const { return bufIndex == 0 ? _color.get() : nullptr; }

private:
    explicit RenderBuffer(const Description& description) : _description(description) {}
    bool attachColor();
    void attachDepth();

    Description _description;
    std::unique_ptr<GPUTexture> _color;
    cc::GLRenderbuffer _depth;
    cc::GLFramebuffer _framebuffer;
};

}
