#pragma once

#include "engine/2d/sprite/SpriteBatchNode.h"

#include <array>

namespace cc {
class SpriteFrame;
}

namespace cc::extension {

/// Shows a picture at any size with its corners unchanged: only what lies between them is stretched. The cap insets are
/// the part in the middle, seen from the upper left corner of the picture; none at all stand for the middle third in both
/// directions. Where there is no room for the corners, they overlap. Of a picture in a sheet, only what the packing tool
/// left of it counts: without its empty rim.
class Scale9Sprite : public Node {
public:
    // Null where there is no such picture. An empty region stands for the whole file.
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
    // Of the batch node it takes the texture and the blending, and leaves the node as it is.
    bool initWithBatchNode(SpriteBatchNode* batchNode, const Rect& region, const Rect& capInsets)
    {
        return initWithBatchNode(batchNode, region, false, capInsets);
    }
    virtual bool initWithBatchNode(SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets);
    virtual bool updateWithBatchNode(
        SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets);

    virtual void setSpriteFrame(SpriteFrame* spriteFrame);   // at its own size, without insets
    /// The same picture with other insets.
    Scale9Sprite* resizableSpriteWithCapInsets(const Rect& capInsets) const;
    /// The nine cells as sprites, which draw the picture until it gets another one. Null while there is none.
    SpriteBatchNode* getScale9Image();

    const Size& getOriginalSize() const { return _region.size; }
    virtual void setPreferredSize(const Size& size);
    const Size& getPreferredSize() const { return _preferredSize; }
    virtual void setCapInsets(const Rect& capInsets);   // the preferred size becomes the original one again
    const Rect& getCapInsets() const { return _capInsets; }
    // Those of one side; together they make the cap insets.
    void setInsetLeft(float inset) { setInset(_insetLeft, inset); }
    float getInsetLeft() const { return _insetLeft; }
    void setInsetTop(float inset) { setInset(_insetTop, inset); }
    float getInsetTop() const { return _insetTop; }
    void setInsetRight(float inset) { setInset(_insetRight, inset); }
    float getInsetRight() const { return _insetRight; }
    void setInsetBottom(float inset) { setInset(_insetBottom, inset); }
    float getInsetBottom() const { return _insetBottom; }
    /// For a bar that runs out: its left and right side get narrower, where they would overlap.
    void setSidesShrink(bool shrink);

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

    RefPtr<Texture2D> _texture;   // null while there is no picture
    RefPtr<SpriteBatchNode> _image;
    Rect _region;   // of the texture, in points
    bool _rotated = false;
    bool _opacityModifyRGB = false;
    bool _sidesShrink = false;
    bool _cellsDirty = true;
    Size _preferredSize;
    Rect _capInsets;
    float _insetLeft = 0, _insetTop = 0, _insetRight = 0, _insetBottom = 0;
    std::array<V3F_C4B_T2F_Quad, 9> _quads;
};

}
