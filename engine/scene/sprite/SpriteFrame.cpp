#include "engine/scene/sprite/SpriteFrame.h"

#include "engine/math/View.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

namespace {

float pixelsOfPoint() { return View::scale; }

Rect inPixels(const Rect& rect) { return {rect.origin * pixelsOfPoint(), rect.size * pixelsOfPoint()}; }

Vec2 inPoints(const Vec2& pixels) { return {pixels.x / pixelsOfPoint(), pixels.y / pixelsOfPoint()}; }

Size inPoints(const Size& pixels) { return {pixels.width / pixelsOfPoint(), pixels.height / pixelsOfPoint()}; }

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
    const Rect rectInPixels = inPixels(rect);
    return initWithTexture(texture, rectInPixels, false, Vec2::ZERO, rectInPixels.size);
}

bool SpriteFrame::initWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated,
    const Vec2& offsetInPixels, const Size& originalSizeInPixels)
{
    _texture = texture;
    setRectInPixels(rectInPixels);
    _rotated = rotated;
    setOffsetInPixels(offsetInPixels);
    _originalSizeInPixels = originalSizeInPixels;
    _originalSize = inPoints(originalSizeInPixels);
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
    auto* frame = create(_textureFilename, _rectInPixels, _rotated, _offsetInPixels, _originalSizeInPixels);
    frame->setTexture(_texture);
    return frame;
}

void SpriteFrame::setRect(const Rect& rect)
{
    _rect = rect;
    _rectInPixels = inPixels(rect);
}

void SpriteFrame::setRectInPixels(const Rect& rect)
{
    _rectInPixels = rect;
    _rect = {inPoints(rect.origin), inPoints(rect.size)};
}

void SpriteFrame::setOffset(const Vec2& offset)
{
    _offset = offset;
    _offsetInPixels = offset * pixelsOfPoint();
}

void SpriteFrame::setOffsetInPixels(const Vec2& offset)
{
    _offsetInPixels = offset;
    _offset = inPoints(offset);
}

Texture2D* SpriteFrame::getTexture() const
{
    if (_texture || _textureFilename.empty()) return _texture;
    return TextureCache::getInstance()->addImage(_textureFilename);
}

}
