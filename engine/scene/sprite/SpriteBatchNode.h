#pragma once

#include "engine/renderer/TextureAtlas.h"
#include "engine/scene/sprite/Sprite.h"

namespace cc {

/// Draws all sprites below it in one draw call. The sprites share its texture, and write their quads to its atlas in
/// drawing order.
class SpriteBatchNode : public Node, public TextureProtocol {
public:
    static constexpr std::ptrdiff_t DEFAULT_CAPACITY = 29;

    // Without an image, the node draws nothing until it gets a texture.
    static SpriteBatchNode* create(const std::string& fileImage, std::ptrdiff_t capacity = DEFAULT_CAPACITY);
    static SpriteBatchNode* createWithTexture(Texture2D* texture, std::ptrdiff_t capacity = DEFAULT_CAPACITY);
    SpriteBatchNode() : _link(std::make_shared<SpriteBatchNode*>(this)) {}
    ~SpriteBatchNode() override { *_link = nullptr; }
    bool init() override;   // with an empty texture
    bool initWithFile(const std::string& fileImage, std::ptrdiff_t capacity = DEFAULT_CAPACITY);
    bool initWithTexture(Texture2D* texture, std::ptrdiff_t capacity = DEFAULT_CAPACITY);   // the texture may be null
    std::string getDescription() const override;

    TextureAtlas* getTextureAtlas() { return closeGaps(), _textureAtlas; }
    void setTextureAtlas(TextureAtlas* textureAtlas)
    {
        closeGaps();
        if (textureAtlas) _textureAtlas = textureAtlas;
    }
    void setTexture(Texture2D* texture) override;
    Texture2D* getTexture() const override { return _textureAtlas->getTexture(); }
    const std::vector<Sprite*>& getDescendants() { return closeGaps(), _descendants; }   // in the order of their quads

    using Node::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;   // accepts only sprites
    void removeChildAtIndex(std::ptrdiff_t index, bool cleanup);
    void removeAllChildrenWithCleanup(bool cleanup) override;   // `cleanup` as in removeFromParent
    void reorderChild(Node* child, int localZOrder) override;
    void sortAllChildren() override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

    // ---- for the sprites below
    static Sprite* asSprite(Node* node);   // null for other nodes, which are logged as errors
    void appendChild(Sprite* sprite);      // also appends the sprites below it
    void removeSpriteFromAtlas(Sprite* sprite);
    void reorderBatch(bool reorder) { _reorderChildDirty = reorder; }

    // ---- for scripts that write quads themselves, most of them without a sprite
    void insertQuadFromSprite(Sprite* sprite, std::ptrdiff_t index);
    /// Adds a child that uses the existing quad at `atlasIndex`.
    SpriteBatchNode* addSpriteWithoutQuad(Sprite* child, std::ptrdiff_t atlasIndex, int tag);
    void increaseAtlasCapacity();
    std::ptrdiff_t rebuildIndexInOrder(Sprite* parent, std::ptrdiff_t index);
    std::ptrdiff_t highestAtlasIndexInChild(Sprite* sprite);
    std::ptrdiff_t lowestAtlasIndexInChild(Sprite* sprite);
    std::ptrdiff_t atlasIndexForChild(Sprite* sprite, int localZOrder);

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

    RefPtr<TextureAtlas> _textureAtlas = makeRef<TextureAtlas>();   // never null
    std::vector<Sprite*> _descendants;   // null for sprites that have left, until closeGaps is called

private:
    friend class Sprite;
    void arrange(Sprite* sprite);
    void closeGaps();

    bool _hasGaps = false;
    Inset _inset = Inset::HALF;                // the texture's inset when the node was drawn last
    std::shared_ptr<SpriteBatchNode*> _link;   // held by the sprites; null inside when the node has been destroyed
};

}
