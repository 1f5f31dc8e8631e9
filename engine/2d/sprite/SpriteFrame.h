#pragma once

#include "engine/renderer/texture/Texture2D.h"

namespace cc {

/// One picture of a sheet: its rectangle in the texture, and where that lay in the picture before its empty rim was cut
/// off. Sizes are in points; those of a sheet are in pixels of the texture.
class SpriteFrame : public Ref {
public:
    // With a rectangle alone it is in points, with everything all of it is in pixels.
    static SpriteFrame* create(const std::string& filename, const Rect& rect);
    static SpriteFrame* create(const std::string& filename, const Rect& rectInPixels, bool rotated,
        const Vec2& offsetInPixels, const Size& originalSizeInPixels);
    static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rect);
    static SpriteFrame* createWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated,
        const Vec2& offsetInPixels, const Size& originalSizeInPixels);
    bool initWithTexture(Texture2D* texture, const Rect& rect);
    bool initWithTexture(Texture2D* texture, const Rect& rectInPixels, bool rotated, const Vec2& offsetInPixels,
        const Size& originalSizeInPixels);
    bool initWithTextureFilename(const std::string& filename, const Rect& rect);
    bool initWithTextureFilename(const std::string& filename, const Rect& rectInPixels, bool rotated,
        const Vec2& offsetInPixels, const Size& originalSizeInPixels);
    SpriteFrame* clone() const;

    const Rect& getRect() const { return _rect; }
    void setRect(const Rect& rect);
    const Rect& getRectInPixels() const { return _rectInPixels; }
    void setRectInPixels(const Rect& rect);
    const Vec2& getOffset() const { return _offset; }   // of the picture's middle from that of the original
    void setOffset(const Vec2& offset);
    const Vec2& getOffsetInPixels() const { return _offsetInPixels; }
    void setOffsetInPixels(const Vec2& offset);
    const Size& getOriginalSize() const { return _originalSize; }
    void setOriginalSize(const Size& size) { _originalSize = size; }   // the size in pixels stays
    const Size& getOriginalSizeInPixels() const { return _originalSizeInPixels; }
    void setOriginalSizeInPixels(const Size& size) { _originalSizeInPixels = size; }
    bool isRotated() const { return _rotated; }   // the texture holds it turned clockwise by 90 degrees
    void setRotated(bool rotated) { _rotated = rotated; }
    Texture2D* getTexture() const;   // loads it where only a file name is known
    void setTexture(Texture2D* texture) { _texture = texture; }

private:
    // Both measures are kept: a frame stays as large as it was made when the content scale factor changes.
    Rect _rect, _rectInPixels;
    Vec2 _offset, _offsetInPixels;
    Size _originalSize, _originalSizeInPixels;
    bool _rotated = false;
    RefPtr<Texture2D> _texture;
    std::string _textureFilename;
};

}
