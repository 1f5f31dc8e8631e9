#include "engine/scene/sprite/Sprite.h"

#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/scene/sprite/TextureCorners.h"

namespace cc {

namespace {

/// Logs an error if a sprite in a batch has another texture than the batch. White sprites are fine: they get the
/// batch's texture.
void complainOfOtherTexture(const Texture2D* texture, const SpriteBatchNode& batch)
{
    if (texture && batch.getTexture() && texture != batch.getTexture() &&
        texture != TextureCache::getInstance()->getWhiteTexture())
        complain("A sprite in a SpriteBatchNode shows the texture of that node, and not its own");
}

}

// ---- creation

Sprite* Sprite::create() { return createWithInit<Sprite>(); }

Sprite* Sprite::create(const std::string& filename)
{
    return cc::create<Sprite>([&](Sprite& sprite) { return sprite.initWithFile(filename); });
}

Sprite* Sprite::create(const std::string& filename, const Rect& rect)
{
    return cc::create<Sprite>([&](Sprite& sprite) { return sprite.initWithFile(filename, rect); });
}

Sprite* Sprite::createWithTexture(Texture2D* texture)
{
    return cc::create<Sprite>([&](Sprite& sprite) { return sprite.initWithTexture(texture); });
}

Sprite* Sprite::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated)
{
    return cc::create<Sprite>([&](Sprite& sprite) { return sprite.initWithTexture(texture, rect, rotated); });
}

Sprite* Sprite::createWithSpriteFrame(SpriteFrame* spriteFrame)
{
    return cc::create<Sprite>([&](Sprite& sprite) { return sprite.initWithSpriteFrame(spriteFrame); });
}

Sprite* Sprite::createWithSpriteFrameName(const std::string& spriteFrameName)
{
    return cc::create<Sprite>([&](Sprite& sprite) { return sprite.initWithSpriteFrameName(spriteFrameName); });
}

bool Sprite::init() { return initWithTexture(nullptr, Rect::ZERO); }

bool Sprite::initWithFile(const std::string& filename)
{
    return initWithTexture(TextureCache::getInstance()->addImage(filename));
}

bool Sprite::initWithFile(const std::string& filename, const Rect& rect)
{
    auto* texture = TextureCache::getInstance()->addImage(filename);
    return texture && initWithTexture(texture, rect);
}

bool Sprite::initWithTexture(Texture2D* texture)
{
    return texture && initWithTexture(texture, {Vec2::ZERO, texture->getContentSize()});
}

bool Sprite::initWithTexture(Texture2D* texture, const Rect& rect, bool rotated)
{
    setBatchNode(nullptr);
    const RefPtr previous = std::exchange(_texture, nullptr);   // kept alive, because it may also be the new texture
    _blendFuncSet = false;
    _flippedX = _flippedY = false;
    _unflippedOffsetPositionFromCenter = Vec2::ZERO;
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    setTexture(texture);
    setTextureRect(rect, rotated, rect.size);
    updateColor();
    return true;
}

bool Sprite::initWithSpriteFrame(SpriteFrame* spriteFrame)
{
    auto* texture = spriteFrame ? spriteFrame->getTexture() : nullptr;
    if (!texture || !initWithTexture(texture, spriteFrame->getRect())) return false;
    setSpriteFrame(spriteFrame);
    return true;
}

bool Sprite::initWithSpriteFrameName(const std::string& spriteFrameName)
{
    return initWithSpriteFrame(SpriteFrameCache::getInstance()->requireSpriteFrame(spriteFrameName));
}

std::string Sprite::getDescription() const
{
    auto* batchNode = getBatchNode();
    auto* texture = batchNode ? batchNode->getTexture() : getTexture();
    return StringUtils::format("<Sprite | Tag = %d, TextureID = %d>", _tag, texture ? int(texture->getName()) : 0);
}

// ---- texture

void Sprite::setTexture(const std::string& filename)
{
    auto* texture = TextureCache::getInstance()->addImage(filename);
    if (!texture) return;
    setTexture(texture);
    _unflippedOffsetPositionFromCenter = Vec2::ZERO;   // offset of the former sprite frame
    setTextureRect({Vec2::ZERO, texture->getContentSize()});
}

void Sprite::setTexture(Texture2D* texture)
{
    if (auto* batchNode = getBatchNode()) complainOfOtherTexture(texture, *batchNode);
    else showTexture(texture ? texture : TextureCache::getInstance()->getWhiteTexture());
}

void Sprite::showTexture(Texture2D* texture)
{
    if (texture == _texture) return;
    _texture = texture;
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, true)));
    updateBlendFunc(texture);
    setOpacityModifyRGB(texture->hasPremultipliedAlpha());
}

void Sprite::setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize)
{
    _rectRotated = rotated;
    setContentSize(untrimmedSize);
    setVertexRect(rect);
    const auto* batchNode = getBatchNode();
    if (const auto* texture = batchNode ? batchNode->getTexture() : getTexture()) {
        _pixelsWide = texture->getPixelsWide(), _pixelsHigh = texture->getPixelsHigh();
        updateTextureCoords(texture->getInset());
    }

    Vec2 fromCenter = _unflippedOffsetPositionFromCenter;
    if (_flippedX) fromCenter.x = -fromCenter.x;
    if (_flippedY) fromCenter.y = -fromCenter.y;
    _offsetPosition = {fromCenter.x + (_contentSize.width - rect.size.width) / 2,
        fromCenter.y + (_contentSize.height - rect.size.height) / 2};
    const float left = _offsetPosition.x, right = left + rect.size.width;
    const float bottom = _offsetPosition.y, top = bottom + rect.size.height;
    _quad.bl.vertices = {left, bottom, 0};
    _quad.br.vertices = {right, bottom, 0};
    _quad.tl.vertices = {left, top, 0};
    _quad.tr.vertices = {right, top, 0};
    setDirty(true);
}

void Sprite::updateTextureCoords(Inset inset) const
{
    _inset = inset;
    auto [tl, bl, tr, br] = TextureCorners(_pixelsWide, _pixelsHigh, inset, _rect, _rectRotated);
    if (_flippedX) std::swap(tl, tr), std::swap(bl, br);
    if (_flippedY) std::swap(tl, bl), std::swap(tr, br);
    _quad.tl.texCoords = tl;
    _quad.bl.texCoords = bl;
    _quad.tr.texCoords = tr;
    _quad.br.texCoords = br;
}

void Sprite::setSpriteFrame(const std::string& spriteFrameName)
{
    setSpriteFrame(SpriteFrameCache::getInstance()->requireSpriteFrame(spriteFrameName));
}

void Sprite::setSpriteFrame(SpriteFrame* spriteFrame)
{
    auto* texture = spriteFrame ? spriteFrame->getTexture() : nullptr;
    if (!texture) return;
    _unflippedOffsetPositionFromCenter = spriteFrame->getOffset();
    setTexture(texture);
    setTextureRect(spriteFrame->getRect(), spriteFrame->isRotated(), spriteFrame->getOriginalSize());
}

void Sprite::setDisplayFrameWithAnimationName(const std::string& animationName, std::ptrdiff_t frameIndex)
{
    auto* animation = AnimationCache::getInstance()->getAnimation(animationName);
    if (!animation || frameIndex < 0 || frameIndex >= animation->getFrames().size())
        return log("Sprite: there is no animation %s with a frame %td", animationName.c_str(), frameIndex);
    setSpriteFrame(animation->getFrames()[frameIndex]->getSpriteFrame());
}

SpriteFrame* Sprite::getSpriteFrame() const
{
    const float scale = View::scale;
    return SpriteFrame::createWithTexture(_texture, {_rect.origin * scale, _rect.size * scale}, _rectRotated,
        _unflippedOffsetPositionFromCenter * scale, _contentSize * scale);
}

bool Sprite::isFrameDisplayed(SpriteFrame* frame) const
{
    return frame && frame->getRect().equals(_rect) && frame->getTexture() == _texture &&
           frame->getOffset().equals(_unflippedOffsetPositionFromCenter);
}

void Sprite::setFlippedX(bool flippedX)
{
    if (flippedX == _flippedX) return;
    _flippedX = flippedX;
    setTextureRect(_rect, _rectRotated, _contentSize);
}

void Sprite::setFlippedY(bool flippedY)
{
    if (flippedY == _flippedY) return;
    _flippedY = flippedY;
    setTextureRect(_rect, _rectRotated, _contentSize);
}

void Sprite::setBlendFunc(const BlendFunc& blendFunc)
{
    TextureProtocol::setBlendFunc(blendFunc);
    // Some games draw a render texture with a blend function for colours that aren't premultiplied. It multiplies them
    // by the opacity, so this sprite must not.
    if (_texture && _texture->isDrawnInto()) setOpacityModifyRGB(blendFunc.src == GL_ONE);
}

void Sprite::setOpacityModifyRGB(bool modify)
{
    if (modify == _opacityModifyRGB) return;
    _opacityModifyRGB = modify;
    updateColor();
}

void Sprite::updateColor()
{
    Color4B color(_displayedColor, _displayedOpacity);
    if (_opacityModifyRGB) color = premultiplied(color);
    for (auto* corner : {&_quad.tl, &_quad.bl, &_quad.tr, &_quad.br}) corner->colors = color;
    setDirty(true);
}

void Sprite::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (_disableDraw || !renderer->checkVisibility(transform, _contentSize)) return;
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = _texture,
        .glProgramState = _glProgramState,
        .blendFunc = _blendFunc,
        .quads = {&getQuad(), 1},
        .modelView = transform,
    });
}

// ---- below a SpriteBatchNode

void Sprite::setBatchNode(SpriteBatchNode* batchNode)
{
    auto* previous = getBatchNode();
    if (previous && previous != batchNode) previous->removeSpriteFromAtlas(this);
    if (batchNode) {
        _batchNode = batchNode->_link;
        complainOfOtherTexture(_texture, *batchNode);
        if (auto* texture = batchNode->getTexture()) showTexture(texture);
    }
    markTransformDirty();
}

void Sprite::leaveBatch()
{
    _batchNode = nullptr;
    _atlasIndex = CC_INVALID_INDEX;
    markTransformDirty();
}

TextureAtlas* Sprite::getTextureAtlas() const
{
    auto* batchNode = getBatchNode();
    return batchNode ? batchNode->getTextureAtlas() : nullptr;
}

void Sprite::markTransformDirty()
{
    Node::markTransformDirty();
    setDirty(true);
}

/// In a batch, _modelViewTransform is the transform from the sprite to the batch node.
void Sprite::updateTransform()
{
    auto* batchNode = getBatchNode();
    if (batchNode && isDirty()) {
        setDirty(false);
        // A hidden sprite keeps its quad in the batch. The quad is scaled to zero, as are those of its descendants.
        static constexpr Mat4 nothing(0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0);
        _modelViewTransform = _visible ? getNodeToParentTransform() : nothing;
        if (auto* above = _parent == batchNode ? nullptr : dynamic_cast<Sprite*>(_parent))
            _modelViewTransform = above->_modelViewTransform * _modelViewTransform;

        auto quad = getQuad();
        for (auto* corner : {&quad.tl, &quad.bl, &quad.tr, &quad.br}) {
            _modelViewTransform.transformPoint(&corner->vertices);
            corner->vertices.z = _positionZ;   // 3D rotations have no depth in a batch
        }
        if (_atlasIndex != CC_INVALID_INDEX) batchNode->getTextureAtlas()->updateQuad(quad, _atlasIndex);
        for (Node* child : _children)
            if (auto* sprite = dynamic_cast<Sprite*>(child)) sprite->setDirty(true);
    }
    Node::updateTransform();
}

std::ptrdiff_t Sprite::getAtlasIndex() const
{
    if (auto* batchNode = getBatchNode()) batchNode->closeGaps();
    return _atlasIndex;
}

void Sprite::addChild(Node* child, int localZOrder, int tag)
{
    if (getBatchNode() && !SpriteBatchNode::asSprite(child)) return;
    // Event handlers run in attachChild, and may move this sprite into a batch or out of it.
    if (!attachChild(_children, child, localZOrder, tag) || !getBatchNode()) return;
    if (auto* sprite = dynamic_cast<Sprite*>(child)) getBatchNode()->appendChild(sprite);
}

void Sprite::reorderChild(Node* child, int localZOrder)
{
    if (auto* batchNode = getBatchNode()) batchNode->reorderBatch(true);
    Node::reorderChild(child, localZOrder);
}

void Sprite::setParent(Node* parent)
{
    auto* batchNode = getBatchNode();
    if (batchNode && !parent) batchNode->removeSpriteFromAtlas(this);
    Node::setParent(parent);
}

}
