#include "engine/2d/SpriteFrame.h"

#include "engine/director/Director.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

namespace {

float pixelsOfPoint() { return Director::getInstance()->getContentScaleFactor(); }

Rect scaled(const Rect& rect, float factor) { return {rect.origin * factor, rect.size * factor}; }

}

SpriteFrame* SpriteFrame::create(const std::string& filename, const Rect& rect)
{
    return cc::create<SpriteFrame>([&](SpriteFrame& frame) { return frame.initWithTextureFilename(filename, rect); });
}

SpriteFrame* SpriteFrame::create(const std::string& filename, const Rect& rectInPixels, bool rotated,
    const Vec2& offsetInPixels, const Size& originalSizeInPixels)
{
    return cc::create<SpriteFrame>([&](SpriteFrame& frame) {
        return frame.initWithTextureFilename(filename, rectInPixels, rotated, offsetInPixels, originalSizeInPixels);
    });
}

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rect)
{
    return cc::create<SpriteFrame>([&](SpriteFrame& frame) { return frame.initWithTexture(texture, rect); });
}

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated,
    const Vec2& offsetInPixels, const Size& originalSizeInPixels)
{
    return cc::create<SpriteFrame>([&](SpriteFrame& frame) {
        return frame.initWithTexture(texture, rectInPixels, rotated, offsetInPixels, originalSizeInPixels);
    });
}

bool SpriteFrame::initWithTexture(Texture2D* texture, const Rect& rect)
{
    const Rect rectInPixels = scaled(rect, pixelsOfPoint());
    return initWithTexture(texture, rectInPixels, false, Vec2::ZERO, rectInPixels.size);
}

bool SpriteFrame::initWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated,
    const Vec2& offsetInPixels, const Size& originalSizeInPixels)
{
    _texture = texture;
    _rectInPixels = rectInPixels;
    _rotated = rotated;
    _offsetInPixels = offsetInPixels;
    _originalSizeInPixels = originalSizeInPixels;
    _originalSize = originalSizeInPixels * (1 / pixelsOfPoint());
    return true;
}

bool SpriteFrame::initWithTextureFilename(const std::string& filename, const Rect& rect)
{
    _textureFilename = filename;
    return initWithTexture(nullptr, rect);
}

bool SpriteFrame::initWithTextureFilename(const std::string& filename, const Rect& rectInPixels, bool rotated,
    const Vec2& offsetInPixels, const Size& originalSizeInPixels)
{
    _textureFilename = filename;
    return initWithTexture(nullptr, rectInPixels, rotated, offsetInPixels, originalSizeInPixels);
}

SpriteFrame* SpriteFrame::clone() const
{
    return cc::create<SpriteFrame>([this](SpriteFrame& frame) {
        frame = *this;
        return true;
    });
}

Rect SpriteFrame::getRect() const { return scaled(_rectInPixels, 1 / pixelsOfPoint()); }

void SpriteFrame::setRect(const Rect& rect) { _rectInPixels = scaled(rect, pixelsOfPoint()); }

Vec2 SpriteFrame::getOffset() const { return _offsetInPixels * (1 / pixelsOfPoint()); }

void SpriteFrame::setOffset(const Vec2& offset) { _offsetInPixels = offset * pixelsOfPoint(); }

Texture2D* SpriteFrame::getTexture() const
{
    if (_texture || _textureFilename.empty()) return _texture;
    return TextureCache::getInstance()->addImage(_textureFilename);
}

}
