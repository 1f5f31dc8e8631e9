#pragma once

#include "engine/renderer/Vertex.h"
#include "engine/scene/node/Node.h"
#include "engine/scene/sprite/TextureProtocol.h"

namespace cc {

class SpriteBatchNode;
class SpriteFrame;
class TextureAtlas;

/// Shows one rectangle of a texture. Below a SpriteBatchNode it doesn't draw itself: it keeps its quad in the atlas of
/// that node up to date.
class Sprite : public Node, public TextureProtocol {
public:
    // Null if the file, the texture or the frame doesn't exist.
    static Sprite* create();   // white, without a size
    static Sprite* create(const std::string& filename);
    static Sprite* create(const std::string& filename, const Rect& rect);
    static Sprite* createWithTexture(Texture2D* texture);
    static Sprite* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    static Sprite* createWithSpriteFrame(SpriteFrame* spriteFrame);
    static Sprite* createWithSpriteFrameName(const std::string& spriteFrameName);
    bool init() override;
    virtual bool initWithFile(const std::string& filename);
    bool initWithFile(const std::string& filename, const Rect& rect);
    bool initWithTexture(Texture2D* texture);
    /// Without a texture, the sprite is white.
    bool initWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    bool initWithSpriteFrame(SpriteFrame* spriteFrame);
    virtual bool initWithSpriteFrameName(const std::string& spriteFrameName);
    std::string getDescription() const override;

    // ---- texture; if a file or frame doesn't exist, the sprite stays as it is
    void setTexture(const std::string& filename);
    void setTexture(Texture2D* texture) override;
    Texture2D* getTexture() const override { return _texture; }
    void setTextureRect(const Rect& rect) { setTextureRect(rect, false, rect.size); }
    void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize);
    void setVertexRect(const Rect& rect) { _rect = rect; }
    const Rect& getTextureRect() const { return _rect; }
    bool isTextureRectRotated() const { return _rectRotated; }
    void setSpriteFrame(const std::string& spriteFrameName);
    void setSpriteFrame(SpriteFrame* spriteFrame);
    void setDisplayFrame(SpriteFrame* spriteFrame) { setSpriteFrame(spriteFrame); }
    void setDisplayFrameWithAnimationName(const std::string& animationName, std::ptrdiff_t frameIndex);
    SpriteFrame* getSpriteFrame() const;   // a new object that describes what the sprite shows
    SpriteFrame* getDisplayFrame() const { return getSpriteFrame(); }
    SpriteFrame* displayFrame() const { return getSpriteFrame(); }
    bool isFrameDisplayed(SpriteFrame* frame) const;
    void setFlippedX(bool flippedX);
    bool isFlippedX() const { return _flippedX; }
    void setFlippedY(bool flippedY);
    bool isFlippedY() const { return _flippedY; }
    /// Lower left corner of the visible rectangle within the content size.
    const Vec2& getOffsetPosition() const { return _offsetPosition; }
    const V3F_C4B_T2F_Quad& getQuad() const   // in the node's coordinates
    {
        if (_texture && _texture->getInset() != _inset) updateTextureCoords(_texture->getInset());
        return _quad;
    }
    void setBlendFunc(const BlendFunc& blendFunc) override;
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    void setDisableDraw(bool disable) { _disableDraw = disable; }   // hides the sprite, but not its children

    // ---- below a SpriteBatchNode
    SpriteBatchNode* getBatchNode() const { return _batchNode ? *_batchNode : nullptr; }
    void setBatchNode(SpriteBatchNode* batchNode);
    TextureAtlas* getTextureAtlas() const;   // the atlas of the batch node
    std::ptrdiff_t getAtlasIndex() const;
    void setAtlasIndex(std::ptrdiff_t atlasIndex) { _atlasIndex = atlasIndex; }
    bool isDirty() const { return _dirty; }   // the quad in the atlas is out of date
    void setDirty(bool dirty) { _dirty = dirty; }
    void updateTransform() override;   // writes the quad to the atlas, if it is out of date

    using Node::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void reorderChild(Node* child, int localZOrder) override;
    void setParent(Node* parent) override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    void markTransformDirty() override;
    void updateColor() override;

    // Sorted by use, like the members of Node.
    bool _dirty = true;
    bool _rectRotated = false;
    bool _flippedX = false, _flippedY = false;
    bool _opacityModifyRGB = false;
    bool _disableDraw = false;
    mutable Inset _inset = Inset::HALF;   // the texture's inset for which _quad was computed
    RefPtr<Texture2D> _texture;
    mutable V3F_C4B_T2F_Quad _quad;
    Rect _rect;   // in the texture; the size is that of the upright image, even if the texture holds it rotated
    Vec2 _offsetPosition, _unflippedOffsetPositionFromCenter;
    std::ptrdiff_t _atlasIndex = CC_INVALID_INDEX;

private:
    friend class SpriteBatchNode;
    void showTexture(Texture2D* texture);
    void updateTextureCoords(Inset inset) const;
    void leaveBatch();

    /// Size of the texture when the rectangle was set; a texture of another size is stretched.
    int _pixelsWide = 0, _pixelsHigh = 0;
    std::shared_ptr<SpriteBatchNode*> _batchNode;   // null inside when the batch node has been destroyed
};

}
