#pragma once

#include "engine/2d/sprite/Sprite.h"
#include "engine/renderer/gl/GLName.h"
#include "engine/renderer/gl/Target.h"

namespace cc {

class Image;

/// A texture to draw into, and a sprite that shows it. What is visited between `begin` and `end`, which Lua calls
/// `endToLua`, lands in the texture when the frame is drawn, as if it were the lower left part of the window.
class RenderTexture : public Node {
public:
    /// In points. Null where the GPU can't draw into a texture of this size and format. With any
    /// `depthStencilFormat` but 0, depth and stencil last from one drawing to the next.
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
    void setKeepMatrix(bool keepMatrix) { _keepMatrix = keepMatrix; }   // shrink the whole window into the texture
    /// Draws one part of a larger area, which is `fullViewport` in pixels: the texture lies at `begin` in `fullRect`.
    void setVirtualViewport(const Vec2& begin, const Rect& fullRect, const Rect& fullViewport);

    /// Draws its children, other than the sprite, into the texture at every visit, from where they are in the window.
    void setAutoDraw(bool autoDraw) { _autoDraw = autoDraw; }
    bool isAutoDraw() const { return _autoDraw; }
    // What is cleared before that: GL_COLOR_BUFFER_BIT and so on. beginWithClear sets all of them.
    void setClearFlags(GLbitfield flags) { _clear.flags = flags; }
    GLbitfield getClearFlags() const { return _clear.flags; }
    void setClearColor(const Color4F& color) { _clear.color = color; }
    const Color4F& getClearColor() const { return _clear.color; }
    void setClearDepth(float depth) { _clear.depth = depth; }
    float getClearDepth() const { return _clear.depth; }
    void setClearStencil(int stencil) { _clear.stencil = stencil; }
    int getClearStencil() const { return _clear.stencil; }

    // ---- the picture
    void setSprite(Sprite* sprite) { _sprite = sprite; }
    Sprite* getSprite() const { return _sprite; }
    /// What the texture holds now, with the upper row first if flipped. Null without a texture.
    RefPtr<Image> newImage(bool flipImage = true);
    /// Writes it into the writable folder when the frame is drawn, without its alpha: as PNG if the name has ".png" in
    /// it, else as JPEG.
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
    int _openDrawings = 0;       // begun, but not ended
    GL::Target::Box _viewport;   // in pixels
    RefPtr<Texture2D> _texture;
    RefPtr<Sprite> _sprite;
    GLFramebuffer _framebuffer;
    GLRenderbuffer _depthStencilBuffer;
};

}
