#pragma once

#include "engine/scene/sprite/SpriteBatchNode.h"

#include <array>
#include <optional>

namespace cc {
class SpriteFrame;
}

namespace cc::extension {

/// A nine-slice: an image whose corners stay unchanged at any size, while the parts between them are stretched. If the
/// corners don't fit, they overlap.
///
/// The cap insets are the rectangle between the corners, in points from the upper left corner of the image. An empty
/// rectangle stands for the middle third in both directions. For a sprite frame that was trimmed, they refer to the
/// trimmed image, and the transparent border isn't shown.
class Scale9Sprite : public Node {
public:
    // These return null if the image is missing. An empty region means the whole file.
    static Scale9Sprite* create() { return createWithInit<Scale9Sprite>(); }
    static Scale9Sprite* create(
        const std::string& file, const Rect& region = Rect::ZERO, const Rect& capInsets = Rect::ZERO);
    static Scale9Sprite* create(const Rect& capInsets, const std::string& file) { return create(file, {}, capInsets); }
    static Scale9Sprite* createWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets = Rect::ZERO);
    static Scale9Sprite* createWithSpriteFrameName(const std::string& name, const Rect& capInsets = Rect::ZERO);
    Scale9Sprite() { setAnchorPoint(Vec2::ANCHOR_MIDDLE); }
    virtual bool initWithFile(
        const std::string& file, const Rect& region = Rect::ZERO, const Rect& capInsets = Rect::ZERO);
    bool initWithFile(const Rect& capInsets, const std::string& file) { return initWithFile(file, {}, capInsets); }
    virtual bool initWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets = Rect::ZERO);
    virtual bool initWithSpriteFrameName(const std::string& name, const Rect& capInsets = Rect::ZERO);
    /// Uses the texture and the blend function of the batch node, which stays unchanged.
    bool initWithBatchNode(SpriteBatchNode* batchNode, const Rect& region, const Rect& capInsets)
    {
        return initWithBatchNode(batchNode, region, false, capInsets);
    }
    virtual bool initWithBatchNode(SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets);
    virtual bool updateWithBatchNode(
        SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets);

    virtual void setSpriteFrame(SpriteFrame* spriteFrame);   // resets the size and the cap insets
    /// Creates a sprite with the same image and other cap insets.
    Scale9Sprite* resizableSpriteWithCapInsets(const Rect& capInsets) const;
    /// Returns a batch node with the nine parts as sprites. From now on it draws the image, until another image is set.
    /// Null without an image.
    SpriteBatchNode* getScale9Image();

    const Size& getOriginalSize() const { return _region.size; }
    virtual void setPreferredSize(const Size& size);
    const Size& getPreferredSize() const { return _preferredSize; }
    /// Resets the preferred size to the original size. The content size doesn't change.
    virtual void setCapInsets(const Rect& capInsets);
    const Rect& getCapInsets() const { return _capInsets; }
    // Distances between the sides of the image and the cap insets. They replace the rectangle of setCapInsets.
    void setInsetLeft(float inset) { setInset(_insetLeft, inset); }
    float getInsetLeft() const { return _insetLeft; }
    void setInsetTop(float inset) { setInset(_insetTop, inset); }
    float getInsetTop() const { return _insetTop; }
    void setInsetRight(float inset) { setInset(_insetRight, inset); }
    float getInsetRight() const { return _insetRight; }
    void setInsetBottom(float inset) { setInset(_insetBottom, inset); }
    float getInsetBottom() const { return _insetBottom; }
    /// Makes the corners smaller if they would overlap in this box. If the sprite is narrower than the box, as in a
    /// progress bar that is nearly empty, its sides get narrower too.
    void fitCorners(const Size& box);

    void setContentSize(const Size& size) override;
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    void updateColor() override;
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    struct Grid;

    bool initWithTexture(Texture2D* texture, const Rect& region, bool rotated, const Rect& capInsets);
    bool show(Texture2D* texture, const Rect& region, bool rotated, const Rect& capInsets);
    void setInset(float& inset, float value);
    void dropImage();
    void updateCells();
    void updateQuads(const Grid& grid);
    void updateSprites(const Grid& grid);

    RefPtr<Texture2D> _texture;   // null without an image
    RefPtr<SpriteBatchNode> _image;
    Rect _region;   // the part of the texture that is shown, in points
    bool _rotated = false;
    bool _opacityModifyRGB = false;
    bool _cellsDirty = true;
    Size _preferredSize;
    std::optional<Size> _box;   // none if the corners may overlap
    Rect _capInsets;
    float _insetLeft = 0, _insetTop = 0, _insetRight = 0, _insetBottom = 0;
    std::array<V3F_C4B_T2F_Quad, 9> _quads;
};

}
