#include "engine/scene/sprite/SpriteBatchNode.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

SpriteBatchNode* SpriteBatchNode::create(const std::string& fileImage, std::ptrdiff_t capacity)
{
    return cc::create<SpriteBatchNode>([&](SpriteBatchNode& node) { return node.initWithFile(fileImage, capacity); });
}

SpriteBatchNode* SpriteBatchNode::createWithTexture(Texture2D* texture, std::ptrdiff_t capacity)
{
    return cc::create<SpriteBatchNode>([&](SpriteBatchNode& node) { return node.initWithTexture(texture, capacity); });
}

bool SpriteBatchNode::init() { return initWithTexture(makeRef<Texture2D>()); }

bool SpriteBatchNode::initWithFile(const std::string& fileImage, std::ptrdiff_t capacity)
{
    return initWithTexture(TextureCache::getInstance()->addImage(fileImage), capacity);
}

bool SpriteBatchNode::initWithTexture(Texture2D* texture, std::ptrdiff_t capacity)
{
    if (capacity == 0) capacity = DEFAULT_CAPACITY;
    auto* atlas = TextureAtlas::createWithTexture(texture, capacity);
    if (!atlas) return false;
    _textureAtlas = atlas;
    _blendFuncSet = false;
    updateBlendFunc(texture);
    _children.reserve(capacity);
    _descendants.reserve(capacity);
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, false)));
    return true;
}

std::string SpriteBatchNode::getDescription() const
{
    return StringUtils::format("<SpriteBatchNode | tag = %d>", _tag);
}

void SpriteBatchNode::setTexture(Texture2D* texture)
{
    _textureAtlas->setTexture(texture);
    updateBlendFunc(texture);
    if (!texture) return;
    for (Sprite* sprite : getDescendants()) sprite->showTexture(texture);
}

// ---- the tree

Sprite* SpriteBatchNode::asSprite(Node* node)
{
    auto* sprite = dynamic_cast<Sprite*>(node);
    if (!sprite)
        log("SpriteBatchNode: only sprites can be in a batch, not %s",
            node ? node->getDescription().c_str() : "nothing");
    return sprite;
}

void SpriteBatchNode::addChild(Node* child, int localZOrder, int tag)
{
    auto* sprite = asSprite(child);
    if (sprite && attachChild(_children, sprite, localZOrder, tag)) appendChild(sprite);
}

void SpriteBatchNode::removeChildAtIndex(std::ptrdiff_t index, bool cleanup)
{
    if (index >= 0 && index < _children.size()) removeChild(_children[index], cleanup);
}

void SpriteBatchNode::removeAllChildrenWithCleanup(bool cleanup)
{
    for (Sprite* sprite : getDescendants()) sprite->leaveBatch();
    _descendants.clear();
    _textureAtlas->removeAllQuads();
    Node::removeAllChildrenWithCleanup(cleanup);
}

void SpriteBatchNode::reorderChild(Node* child, int localZOrder)
{
    if (localZOrder != child->getLocalZOrder()) Node::reorderChild(child, localZOrder);
}

// ---- the atlas

void SpriteBatchNode::appendChild(Sprite* sprite)
{
    // All ancestors up to the batch must be sprites of this batch, because they report sprites that are removed.
    for (Node* above = sprite->getParent(); above != this; above = above->getParent()) {
        auto* carrier = dynamic_cast<Sprite*>(above);
        if (!carrier || carrier->getBatchNode() != this)
            return log("SpriteBatchNode: %s isn't below a sprite of this batch", sprite->getDescription().c_str());
    }
    if (sprite->getBatchNode() == this && std::ranges::count(_descendants, sprite)) return;

    _reorderChildDirty = true;
    sprite->setBatchNode(this);
    sprite->setAtlasIndex(_textureAtlas->getTotalQuads());
    _textureAtlas->insertQuad({}, sprite->_atlasIndex);   // the sprite writes its quad when the batch is drawn
    _descendants.push_back(sprite);
    for (Node* child : sprite->getChildren())
        if (auto* below = asSprite(child)) appendChild(below);
}

void SpriteBatchNode::removeSpriteFromAtlas(Sprite* sprite)
{
    if (!sprite || sprite->getBatchNode() != this) return;
    const auto index = std::size_t(sprite->_atlasIndex);
    const bool haveAllSprites = std::ptrdiff_t(_descendants.size()) == _textureAtlas->getTotalQuads();
    if (haveAllSprites && index < _descendants.size() && _descendants[index] == sprite) {
        _descendants[index] = nullptr;   // closeGaps moves the other quads once, however many sprites leave in a frame
        _hasGaps = true;
    } else {
        getTextureAtlas()->removeQuadAtIndex(sprite->getAtlasIndex());
        auto position = std::find(_descendants.begin(), _descendants.end(), sprite);
        if (position != _descendants.end()) position = _descendants.erase(position);
        for (; position != _descendants.end(); ++position) --(*position)->_atlasIndex;
    }
    sprite->leaveBatch();
    for (Node* child : sprite->getChildren())
        if (auto* below = dynamic_cast<Sprite*>(child)) removeSpriteFromAtlas(below);
}

void SpriteBatchNode::closeGaps()
{
    if (!_hasGaps) return;
    _hasGaps = false;
    auto* quads = _textureAtlas->getQuads();
    const std::size_t count = _descendants.size();
    std::size_t next = 0;
    for (std::size_t i = 0; i < count; ++i) {
        Sprite* sprite = _descendants[i];
        if (!sprite) continue;
        quads[next] = quads[i];
        _descendants[next] = sprite;
        sprite->setAtlasIndex(next++);
    }
    _descendants.resize(next);
    _textureAtlas->removeQuadsAtIndex(next, count - next);
}

void SpriteBatchNode::sortAllChildren()
{
    if (!_reorderChildDirty) return;
    Node::sortAllChildren();
    // If some quads have no sprite, the order is up to the script that has written them.
    if (std::ptrdiff_t(getDescendants().size()) != _textureAtlas->getTotalQuads()) return;
    _descendants.clear();
    for (Node* child : _children) arrange(static_cast<Sprite*>(child));
}

/// Assigns the next quads to the sprite and its descendants, in drawing order.
void SpriteBatchNode::arrange(Sprite* sprite)
{
    if (sprite->getBatchNode() != this) return;   // a handler has moved the sprite to another batch
    sprite->sortAllChildren();
    const auto& children = sprite->getChildren();
    const auto isBelow = [](Node* child) { return child->getLocalZOrder() < 0; };
    const auto above = std::find_if_not(children.begin(), children.end(), isBelow);
    const auto arrangeAll = [&](auto from, auto to) {
        for (; from != to; ++from)
            if (auto* child = dynamic_cast<Sprite*>(*from)) arrange(child);
    };
    arrangeAll(children.begin(), above);
    const std::ptrdiff_t index = _descendants.size();
    if (sprite->_atlasIndex != index) sprite->setDirty(true);   // the sprite writes its quad before the atlas is drawn
    sprite->setAtlasIndex(index);
    _descendants.push_back(sprite);
    arrangeAll(above, children.end());
}

void SpriteBatchNode::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    sortAllChildren();
    draw(renderer, transform, transformUpdated);
}

void SpriteBatchNode::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (getTextureAtlas()->getTotalQuads() == 0 || !getTexture()) return;
    const Inset inset = getTexture()->getInset();
    if (inset != _inset) {
        _inset = inset;
        for (Sprite* sprite : _descendants) sprite->setDirty(true);
    }
    updateTransform();
    renderer->addCommand(BatchCommand{
        .globalOrder = _globalZOrder,
        .texture = getTexture(),
        .glProgramState = _glProgramState,
        .blendFunc = _blendFunc,
        .quads = _textureAtlas->getQuadBuffer(),
        .quadCount = _textureAtlas->getTotalQuads(),
        .modelView = transform,
    });
}

// ---- quads without a sprite

void SpriteBatchNode::increaseAtlasCapacity()
{
    _textureAtlas->resizeCapacity((_textureAtlas->getCapacity() * 4 + 4) / 3);
}

void SpriteBatchNode::insertQuadFromSprite(Sprite* sprite, std::ptrdiff_t index)
{
    closeGaps();
    sprite->setBatchNode(this);
    sprite->setAtlasIndex(index);
    _textureAtlas->insertQuad(sprite->getQuad(), index);
    sprite->updateTransform();
}

SpriteBatchNode* SpriteBatchNode::addSpriteWithoutQuad(Sprite* child, std::ptrdiff_t atlasIndex, int tag)
{
    if (!attachChild(_children, child, int(atlasIndex), tag)) return this;
    closeGaps();
    child->setBatchNode(this);
    child->setAtlasIndex(atlasIndex);
    std::erase(_descendants, child);   // a handler may have appended it
    const auto comesBefore = [](Sprite* sprite, std::ptrdiff_t index) { return sprite->getAtlasIndex() < index; };
    _descendants.insert(std::lower_bound(_descendants.begin(), _descendants.end(), atlasIndex, comesBefore), child);
    _reorderChildDirty = false;
    return this;
}

std::ptrdiff_t SpriteBatchNode::rebuildIndexInOrder(Sprite* parent, std::ptrdiff_t index)
{
    const auto rebuild = [&](bool below) {
        for (Node* child : parent->getChildren())
            if (auto* sprite = dynamic_cast<Sprite*>(child); sprite && (sprite->getLocalZOrder() < 0) == below)
                index = rebuildIndexInOrder(sprite, index);
    };
    rebuild(true);
    parent->setAtlasIndex(index++);
    rebuild(false);
    return index;
}

std::ptrdiff_t SpriteBatchNode::highestAtlasIndexInChild(Sprite* sprite)
{
    const auto& children = sprite->getChildren();
    auto* last = children.empty() ? nullptr : dynamic_cast<Sprite*>(children.back());
    return last ? highestAtlasIndexInChild(last) : sprite->getAtlasIndex();
}

std::ptrdiff_t SpriteBatchNode::lowestAtlasIndexInChild(Sprite* sprite)
{
    const auto& children = sprite->getChildren();
    auto* first = children.empty() ? nullptr : dynamic_cast<Sprite*>(children.front());
    return first ? lowestAtlasIndexInChild(first) : sprite->getAtlasIndex();
}

std::ptrdiff_t SpriteBatchNode::atlasIndexForChild(Sprite* sprite, int localZOrder)
{
    const Node* parent = sprite->getParent();
    if (!parent) return 0;
    const auto& siblings = parent->getChildren();
    const auto position = siblings.getIndex(sprite);
    auto* previous = position > 0 ? dynamic_cast<Sprite*>(siblings[position - 1]) : nullptr;
    auto* above = dynamic_cast<const Sprite*>(parent);
    const bool sameSide = previous && (!above || (previous->getLocalZOrder() < 0) == (localZOrder < 0));
    if (sameSide) return highestAtlasIndexInChild(previous) + 1;
    if (!above) return 0;
    return above->getAtlasIndex() + (previous || localZOrder >= 0 ? 1 : 0);
}

}
