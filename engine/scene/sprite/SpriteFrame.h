#pragma once

#include "engine/renderer/texture/Texture2D.h"

namespace cc {

/// An image within a texture: its rectangle, and its position in the original image, whose transparent margins were cut
/// off. Sizes are in points, unless a name says pixels.
class SpriteFrame : public Ref {
public:
    // A single rectangle is in points. The functions with more parameters take pixels, like sprite sheets.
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
    /// From the centre of the original image to that of the trimmed one.
    const Vec2& getOffset() const { return _offset; }
    void setOffset(const Vec2& offset);
    const Vec2& getOffsetInPixels() const { return _offsetInPixels; }
    void setOffsetInPixels(const Vec2& offset);
    const Size& getOriginalSize() const { return _originalSize; }
    void setOriginalSize(const Size& size) { _originalSize = size; }   // doesn't change the size in pixels
    const Size& getOriginalSizeInPixels() const { return _originalSizeInPixels; }
    void setOriginalSizeInPixels(const Size& size) { _originalSizeInPixels = size; }
    bool isRotated() const { return _rotated; }   // whether the texture holds the image rotated clockwise by 90 degrees
    void setRotated(bool rotated) { _rotated = rotated; }
    Texture2D* getTexture() const;   // if the frame was created with a file name, getTexture loads the texture
    void setTexture(Texture2D* texture) { _texture = texture; }

private:
    // Both units are stored, so that a frame keeps its size when the content scale factor changes.
    Rect _rect, _rectInPixels;
    Vec2 _offset, _offsetInPixels;
    Size _originalSize, _originalSizeInPixels;
    bool _rotated = false;
    RefPtr<Texture2D> _texture;
    std::string _textureFilename;
};

}
