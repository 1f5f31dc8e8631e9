#include "engine/2d/drawing/RenderTexture.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/image/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Configuration.h"
#include "engine/scene/director/Director.h"

#include <GLES2/gl2ext.h>

#include <algorithm>

namespace cc {

namespace {

/// Redirects drawing to a framebuffer, without the clipping of the surrounding nodes. Returns the former target.
GL::Target drawInto(GLuint framebuffer, const GL::Target::Box& viewport)
{
    const GL::Target& outer = GL::getTarget();
    return GL::set({.framebuffer = framebuffer,
        .viewport = viewport,
        .scissor = outer.scissor,
        .depthFunction = outer.depthFunction,
        .culledFace = outer.culledFace,
        .depthTest = outer.depthTest,
        .cullsFaces = outer.cullsFaces});
}

/// As an integer, or 0 if no texture can be that large.
GLint pixels(float number) { return std::abs(number) <= Picture::maxSide ? GLint(number) : 0; }

}

RenderTexture* RenderTexture::create(int width, int height, PixelFormat format, GLuint depthStencilFormat)
{
    return cc::create<RenderTexture>([&](RenderTexture& texture) {
        return texture.initWithWidthAndHeight(width, height, format, depthStencilFormat);
    });
}

RenderTexture* RenderTexture::createWithPixels(const Size& pixels, PixelFormat format, GLuint depthStencilFormat)
{
    return cc::create<RenderTexture>(
        [&](RenderTexture& texture) { return texture.initWithPixels(pixels, format, depthStencilFormat); });
}

bool RenderTexture::initWithWidthAndHeight(int width, int height, PixelFormat format, GLuint depthStencilFormat)
{
    return initWithPixels(Size(width, height) * View::scale, format, depthStencilFormat);
}

bool RenderTexture::initWithPixels(const Size& size, PixelFormat format, GLuint depthStencilFormat)
{
    const int limit = Configuration::getInstance()->getMaxTextureSize();
    const GLint wide = pixels(size.width), high = pixels(size.height);
    auto texture = makeRef<Texture2D>();
    if (std::max(wide, high) > limit || getPixelDataSize(format, wide, high) > Picture::maxSize ||
        !texture->initToDrawInto(format, wide, high) || !attach(*texture)) {
        log("Nothing can be drawn into a texture of %g x %g pixels in the format %d", size.width, size.height,
            int(format));
        return false;
    }
    _texture = texture;
    _keepsDepth = depthStencilFormat;
    _viewport = {0, 0, wide, high};

    if (_sprite) removeChild(_sprite);
    texture->setAliasTexParameters();
    _sprite = Sprite::createWithTexture(texture);
    _sprite->setFlippedY(true);   // OpenGL textures start with the bottom row
    addChild(_sprite);
    return true;
}

/// Creates a framebuffer that draws into the texture, and clears both.
bool RenderTexture::attach(const Texture2D& texture)
{
    GLFramebuffer framebuffer;
    GLRenderbuffer depthStencil;
    glBindRenderbuffer(GL_RENDERBUFFER, depthStencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, texture.getPixelsWide(), texture.getPixelsHigh());
    glBindRenderbuffer(GL_RENDERBUFFER, 0);
    const GL::Target outer = drawInto(framebuffer, {});
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.getName(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthStencil);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depthStencil);
    const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (complete) GL::clear({.flags = GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT});
    GL::set(outer);
    if (!complete) return false;
    _framebuffer = std::move(framebuffer);
    _depthStencilBuffer = std::move(depthStencil);
    return true;
}

// ---- drawing

void RenderTexture::beginDrawing(const GL::Clear& clear)
{
    if (!_texture) return log("%s: there is no texture to draw into", getDescription().c_str());
    const RefPtr<RenderTexture> self = this;   // listeners for the new projection may remove this node
    auto* director = Director::getInstance();
    director->pushMatrix(MATRIX_STACK_PROJECTION);
    director->pushMatrix(MATRIX_STACK_MODELVIEW);
    if (!_keepMatrix) {
        director->setProjection(director->getProjection());
        const Size window = director->getWinSizeInPixels(), size = _texture->getContentSizeInPixels();
        Mat4 enlarge;   // so that a point has the same size in the texture as in the window
        enlarge.m[0] = window.width / size.width;
        enlarge.m[5] = window.height / size.height;
        director->multiplyMatrix(MATRIX_STACK_PROJECTION, enlarge);
    }

    const auto begin = [this, view = _viewport, clear, projection = director->getMatrix(MATRIX_STACK_PROJECTION)] {
        drawInto(_framebuffer, view);
        if (!_keepsDepth) GL::clear({.flags = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT});
        if (clear.flags) GL::clear(clear);
        Director::getInstance()->pushMatrix(MATRIX_STACK_PROJECTION);
        Director::getInstance()->loadMatrix(MATRIX_STACK_PROJECTION, projection);
    };
    const auto end = [] { Director::getInstance()->popMatrix(MATRIX_STACK_PROJECTION); };
    director->getRenderer()->pushGroup(
        {.globalOrder = _globalZOrder, .owner = this, .begin = begin, .end = end, .offscreen = true});
    ++_openDrawings;
}

void RenderTexture::end()
{
    if (_openDrawings == 0) return log("%s: there is no drawing to end", getDescription().c_str());
    --_openDrawings;
    auto* director = Director::getInstance();
    director->getRenderer()->popGroup();
    director->popMatrix(MATRIX_STACK_MODELVIEW);
    director->popMatrix(MATRIX_STACK_PROJECTION);
}

void RenderTexture::beginWithClear(float r, float g, float b, float a)
{
    beginDrawing(_clear = {GL_COLOR_BUFFER_BIT, {r, g, b, a}});
}

void RenderTexture::beginWithClear(float r, float g, float b, float a, float depth)
{
    beginDrawing(_clear = {GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, {r, g, b, a}, depth});
}

void RenderTexture::beginWithClear(float r, float g, float b, float a, float depth, int stencil)
{
    constexpr GLbitfield all = GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    beginDrawing(_clear = {all, {r, g, b, a}, depth, stencil});
}

void RenderTexture::clear(float r, float g, float b, float a)
{
    beginWithClear(r, g, b, a);
    end();
}

void RenderTexture::clearDepth(float depth)
{
    _clear.depth = depth;
    beginDrawing({.flags = GL_DEPTH_BUFFER_BIT, .depth = depth});
    end();
}

void RenderTexture::clearStencil(int stencil)
{
    beginDrawing({.flags = GL_STENCIL_BUFFER_BIT, .stencil = stencil});
    end();
}

void RenderTexture::setVirtualViewport(const Vec2& begin, const Rect& fullRect, const Rect& fullViewport)
{
    const Size& size = fullViewport.size;
    _viewport = {
        pixels((fullRect.origin.x - begin.x) * size.width / fullRect.size.width),
        pixels((fullRect.origin.y - begin.y) * size.height / fullRect.size.height),
        pixels(size.width),
        pixels(size.height),
    };
}

void RenderTexture::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (_sprite) _sprite->visit(renderer, transform, transformUpdated);
    draw(renderer, transform, transformUpdated);
}

void RenderTexture::draw(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (!_autoDraw || !_texture) return;
    beginDrawing(_clear);
    sortAllChildren();
    for (std::ptrdiff_t i = 0; i < _children.size(); ++i)   // a visit may change the list
        if (_children[i] != _sprite) _children[i]->visit(renderer, transform, transformUpdated);
    end();
}

// ---- the image

RefPtr<Image> RenderTexture::newImage(bool flipImage)
{
    Picture picture;
    if (!_texture || !picture.allocate(_texture->getPixelsWide(), _texture->getPixelsHigh(), PixelFormat::RGBA8888))
        return nullptr;
    const GL::Target outer = drawInto(_framebuffer, {});
    glPixelStorei(GL_PACK_ALIGNMENT, 1);   // a script may have set another row alignment
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.getBytes());
    GL::set(outer);
    picture.premultiplied = true;   // blending has multiplied the colours by their alpha
    if (flipImage) picture.flipRows();
    auto image = makeRef<Image>();
    image->initWithPicture(std::move(picture));
    return image;
}

bool RenderTexture::saveToFile(const std::string& fileName)
{
    if (!_texture) return false;
    const auto save = [this, path = FileUtils::getInstance()->getWritablePath() + fileName] {
        if (const auto image = newImage()) image->saveToFile(path);
    };
    Director::getInstance()->getRenderer()->addCommand({.globalOrder = _globalZOrder, .owner = this, .func = save});
    return true;
}

}
