#pragma once

#include "engine/renderer/gl/GLName.h"
#include "engine/renderer/gl/Target.h"
#include "engine/scene/sprite/Sprite.h"

namespace cc {

class Image;

/// A texture to draw into, and a sprite that shows it. Nodes that are visited between `begin` and `end`, which Lua
/// calls `endToLua`, are drawn into the texture when the frame is drawn. The texture shows the lower left part of the
/// window.
class RenderTexture : public Node {
public:
    /// The size is in points. Null if the GPU can't draw into a texture of this size and format. With a
    /// `depthStencilFormat` other than 0, the texture keeps depth and stencil from one drawing to the next.
    static RenderTexture* create(
        int width, int height, PixelFormat format = PixelFormat::RGBA8888, GLuint depthStencilFormat = 0);
    static RenderTexture* createWithPixels(const Size& pixels, PixelFormat format, GLuint depthStencilFormat);
    bool initWithWidthAndHeight(int width, int height, PixelFormat format, GLuint depthStencilFormat = 0);

    // ---- drawing
    void begin() { beginDrawing({}); }
    void beginWithClear(float r, float g, float b, float a);
    void beginWithClear(float r, float g, float b, float a, float depth);
    void beginWithClear(float r, float g, float b, float a, float depth, int stencil);
    void end();
    void clear(float r, float g, float b, float a);
    void clearDepth(float depth);
    void clearStencil(int stencil);
    /// If true, the texture shows the whole window, scaled down.
    void setKeepMatrix(bool keepMatrix) { _keepMatrix = keepMatrix; }
    /// For drawings that are larger than the texture. `fullRect` is the whole drawing in points, `fullViewport` the
    /// same in pixels, and the texture shows the part that starts at `begin`.
    void setVirtualViewport(const Vec2& begin, const Rect& fullRect, const Rect& fullViewport);

    /// If true, the children, except the sprite, are drawn into the texture in each frame, at their positions in the
    /// window. The sprite shows them one frame later.
    void setAutoDraw(bool autoDraw) { _autoDraw = autoDraw; }
    bool isAutoDraw() const { return _autoDraw; }
    /// Which buffers are cleared before the children are drawn: the sum of 16384 for the colour, 256 for the depth and
    /// 1024 for the stencil. `beginWithClear` changes this setting, and the new colour, depth and stencil.
    void setClearFlags(GLbitfield flags) { _clear.flags = flags; }
    GLbitfield getClearFlags() const { return _clear.flags; }
    void setClearColor(const Color4F& color) { _clear.color = color; }
    const Color4F& getClearColor() const { return _clear.color; }
    void setClearDepth(float depth) { _clear.depth = depth; }
    float getClearDepth() const { return _clear.depth; }
    void setClearStencil(int stencil) { _clear.stencil = stencil; }
    int getClearStencil() const { return _clear.stencil; }

    // ---- the image
    void setSprite(Sprite* sprite) { _sprite = sprite; }
    Sprite* getSprite() const { return _sprite; }
    /// A copy of the texture's current content. Null without a texture. If flipped, the top row comes first.
    RefPtr<Image> newImage(bool flipImage = true);
    /// Saves the texture to the writable folder when the frame is drawn, without transparency: as PNG if the name
    /// contains ".png", otherwise as JPEG.
    bool saveToFile(const std::string& fileName);

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    bool initWithPixels(const Size& size, PixelFormat format, GLuint depthStencilFormat);
    bool attach(const Texture2D& texture);
    void beginDrawing(const GL::Clear& clear);

    bool _keepMatrix = false;
    bool _autoDraw = false;
    bool _keepsDepth = false;
    GL::Clear _clear{.depth = 0};
    int _openDrawings = 0;       // calls of `begin` that still need an `end`
    GL::Target::Box _viewport;   // in pixels
    RefPtr<Texture2D> _texture;
    RefPtr<Sprite> _sprite;
    GLFramebuffer _framebuffer;
    GLRenderbuffer _depthStencilBuffer;
};

}
