#include "engine/ui/Scale9Sprite.h"

#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace cc::extension {

namespace {

struct Cell {
    int column, row, localZOrder;
};
constexpr Cell cells[] = {   // by tag, which is also the order of drawing: the middle, the edges, the corners
    {1, 1, 0}, {1, 0, 1}, {0, 1, 1}, {2, 1, 1}, {1, 2, 1}, {2, 0, 2}, {0, 0, 2}, {2, 2, 2}, {0, 2, 2}};

struct Span {
    float begin, end;
    float length() const { return end - begin; }
};

/// A column or a row of cells: its range in the image, from the upper left corner, and its range in the node.
struct Strip {
    Span from, to;
};
using Strips = std::array<Strip, 3>;

/// Leaves out up to half a texel at both ends of a stretched strip, so that linear filtering doesn't mix in texels from
/// beside it. A strip that isn't stretched shows each texel in one pixel, and stays as it is.
void shrinkToOwnTexels(Strip& strip, float texelsPerPoint)
{
    const float texels = strip.from.length() * texelsPerPoint, pixels = std::abs(strip.to.length()) * texelsPerPoint;
    if (!(pixels > std::max(texels, 1.0f))) return;
    const float rim = std::min((pixels - texels) / (pixels - 1), texels) / 2 / texelsPerPoint;
    strip.from.begin += rim;
    strip.from.end -= rim;
}

/// Like std::clamp, but `low` wins if it is above `high`.
float within(float low, float value, float high) { return std::max(low, std::min(value, high)); }

/// Returns the scale at which two ends don't overlap in a length. A single end keeps its size, because it only covers
/// the middle.
float fitEnds(float length, float middleBegin, float middleLength, float shownLength)
{
    const float ends = length - middleLength;
    const bool overlap = middleBegin > 0 && middleBegin < ends && shownLength < ends;
    return overlap ? std::max(shownLength, 0.0f) / ends : 1;
}

/// Divides a length into two ends with the given scale, and a middle that fills the space between them. If the ends
/// don't fit, they shrink or overlap.
Strips divide(float length, float middleBegin, float middleLength, float shownLength, float scale, bool shrinks)
{
    const float begin = within(0, middleBegin, length);
    const float end = within(begin, middleBegin + middleLength, length);
    const float ends = begin + length - end;
    if (shrinks && ends > 0) scale = std::min(scale, std::max(shownLength, 0.0f) / ends);
    const float shownBegin = begin * scale, shownEnd = shownLength - (length - end) * scale;
    Strips strips{{{{0, begin}, {0, shownBegin}}, {{begin, end}, {shownBegin, shownEnd}},
        {{end, length}, {shownEnd, shownLength}}}};
    const float texelsPerPoint = View::scale;
    for (Strip& strip : strips) shrinkToOwnTexels(strip, texelsPerPoint);
    return strips;
}

}

struct Scale9Sprite::Grid {
    Strips columns, rows;
};

// ---- image

Scale9Sprite* Scale9Sprite::create(const std::string& file, const Rect& region, const Rect& capInsets)
{
    return cc::create<Scale9Sprite>([&](Scale9Sprite& sprite) { return sprite.initWithFile(file, region, capInsets); });
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets)
{
    return cc::create<Scale9Sprite>(
        [&](Scale9Sprite& sprite) { return sprite.initWithSpriteFrame(spriteFrame, capInsets); });
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrameName(const std::string& name, const Rect& capInsets)
{
    return cc::create<Scale9Sprite>(
        [&](Scale9Sprite& sprite) { return sprite.initWithSpriteFrameName(name, capInsets); });
}

bool Scale9Sprite::initWithFile(const std::string& file, const Rect& region, const Rect& capInsets)
{
    return initWithTexture(TextureCache::getInstance()->addImage(file), region, false, capInsets);
}

bool Scale9Sprite::initWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets)
{
    return spriteFrame &&
           initWithTexture(spriteFrame->getTexture(), spriteFrame->getRect(), spriteFrame->isRotated(), capInsets);
}

bool Scale9Sprite::initWithSpriteFrameName(const std::string& name, const Rect& capInsets)
{
    return initWithSpriteFrame(SpriteFrameCache::getInstance()->requireSpriteFrame(name), capInsets);
}

bool Scale9Sprite::initWithBatchNode(
    SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets)
{
    if (batchNode) updateWithBatchNode(batchNode, region, rotated, capInsets);
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    return true;
}

bool Scale9Sprite::updateWithBatchNode(
    SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets)
{
    if (!batchNode) {
        dropImage();
        _texture = nullptr;
        return false;
    }
    const BlendFunc blend = batchNode->getBlendFunc();
    if (!show(batchNode->getTexture(), region, rotated, capInsets)) return false;
    if (blend != blendFor(_texture)) getScale9Image()->setBlendFunc(blend);
    return true;
}

bool Scale9Sprite::initWithTexture(Texture2D* texture, const Rect& region, bool rotated, const Rect& capInsets)
{
    if (!show(texture, region, rotated, capInsets)) return false;
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    return true;
}

bool Scale9Sprite::show(Texture2D* texture, const Rect& region, bool rotated, const Rect& capInsets)
{
    if (!texture) return false;
    if (texture != _texture) {
        setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, true)));
        _opacityModifyRGB = texture->hasPremultipliedAlpha();
    }
    _texture = texture;
    _region = region == Rect::ZERO ? Rect(Vec2::ZERO, texture->getContentSize()) : region;
    _rotated = rotated;
    _capInsets = capInsets;
    setPreferredSize(_region.size);
    dropImage();
    return true;
}

void Scale9Sprite::setSpriteFrame(SpriteFrame* spriteFrame)
{
    if (spriteFrame && show(spriteFrame->getTexture(), spriteFrame->getRect(), spriteFrame->isRotated(), Rect::ZERO))
        _insetLeft = _insetTop = _insetRight = _insetBottom = 0;
}

Scale9Sprite* Scale9Sprite::resizableSpriteWithCapInsets(const Rect& capInsets) const
{
    return cc::create<Scale9Sprite>([&](Scale9Sprite& sprite) {
        sprite.initWithTexture(_texture, _region, _rotated, capInsets);
        return true;
    });
}

// ---- size

void Scale9Sprite::setPreferredSize(const Size& size)
{
    setContentSize(size);
    _preferredSize = size;
}

void Scale9Sprite::setContentSize(const Size& size)
{
    Node::setContentSize(size);
    _cellsDirty = true;
}

void Scale9Sprite::setCapInsets(const Rect& capInsets)
{
    _capInsets = capInsets;
    if (_texture) _preferredSize = _region.size;
    _cellsDirty = true;
}

void Scale9Sprite::fitCorners(const Size& box)
{
    _cellsDirty |= box != _box;
    _box = box;
}

void Scale9Sprite::setInset(float& inset, float value)
{
    inset = value;
    const bool none = _insetLeft == 0 && _insetTop == 0 && _insetRight == 0 && _insetBottom == 0;
    const auto [width, height] = _region.size;
    setCapInsets(
        none ? Rect::ZERO
             : Rect(_insetLeft, _insetTop, width - _insetLeft - _insetRight, height - _insetTop - _insetBottom));
}

// ---- cells

void Scale9Sprite::updateCells()
{
    if (!_cellsDirty || !_texture) return;
    _cellsDirty = false;
    const auto [width, height] = _region.size;
    const auto [origin, middle] =
        _capInsets == Rect::ZERO ? Rect(width / 3, height / 3, width / 3, height / 3) : _capInsets;
    const float scale = _box ? std::min(fitEnds(width, origin.x, middle.width, _box->width),
                                   fitEnds(height, origin.y, middle.height, _box->height))
                             : 1;
    const bool isCut = _box && _contentSize.width < _box->width;
    const Grid grid{divide(width, origin.x, middle.width, _contentSize.width, scale, isCut),
        divide(height, origin.y, middle.height, _contentSize.height, scale, false)};
    if (_image) updateSprites(grid);
    else updateQuads(grid);
    updateColor();
}

void Scale9Sprite::updateQuads(const Grid& grid)
{
    const float scale = View::scale;
    const auto texturePoint = [&](float x, float y) {
        const Vec2 inTexture = _region.origin + (_rotated ? Vec2(_region.size.height - y, x) : Vec2(x, y));
        return Tex2F{inTexture.x * scale / _texture->getPixelsWide(), inTexture.y * scale / _texture->getPixelsHigh()};
    };
    auto* quad = _quads.data();
    for (const Cell& cell : cells) {
        const Strip &column = grid.columns[cell.column], &row = grid.rows[cell.row];
        const auto corner = [&](float Span::*x, float Span::*y) {
            return V3F_C4B_T2F{
                {column.to.*x, _contentSize.height - row.to.*y, 0}, {}, texturePoint(column.from.*x, row.from.*y)};
        };
        constexpr auto begin = &Span::begin, end = &Span::end;
        *quad++ = {corner(begin, begin), corner(begin, end), corner(end, begin), corner(end, end)};
    }
}

void Scale9Sprite::updateSprites(const Grid& grid)
{
    for (int tag = 0; tag < int(std::size(cells)); ++tag) {
        const Strip &column = grid.columns[cells[tag].column], &row = grid.rows[cells[tag].row];
        const Size size(column.from.length(), row.from.length());
        const Rect rect(_region.origin + (_rotated ? Vec2(_region.size.height - row.from.end, column.from.begin)
                                                   : Vec2(column.from.begin, row.from.begin)),
            size);
        auto* sprite = static_cast<Sprite*>(_image->getChildByTag(tag));
        if (!sprite) {
            sprite = Sprite::createWithTexture(_texture, rect, _rotated);
            sprite->setAnchorPoint(Vec2::ZERO);
            _image->addChild(sprite, cells[tag].localZOrder, tag);
        }
        sprite->setTextureRect(rect, _rotated, size);
        sprite->setPosition(column.to.begin, _contentSize.height - row.to.end);
        sprite->setScale(
            size.width > 0 ? column.to.length() / size.width : 0, size.height > 0 ? row.to.length() / size.height : 0);
    }
}

SpriteBatchNode* Scale9Sprite::getScale9Image()
{
    if (_image && _image->getParent() != this) dropImage();
    if (!_image && _texture) {
        _image = SpriteBatchNode::createWithTexture(_texture, 9);
        addChild(_image);
        _image->setOrderOfArrival(0);   // draws the image behind the other children
        _cellsDirty = true;
    }
    if (_image) updateCells();
    return _image;
}

void Scale9Sprite::dropImage()
{
    const RefPtr image = std::exchange(_image, nullptr);
    if (image && image->getParent() == this) removeChild(image);
    _cellsDirty = true;
}

// ---- drawing

void Scale9Sprite::setOpacityModifyRGB(bool modify)
{
    if (!_texture) return;
    _opacityModifyRGB = modify;
    updateColor();
}

void Scale9Sprite::updateColor()
{
    if (_image) {
        _image->setCascadeColorEnabled(true);
        _image->setCascadeOpacityEnabled(true);
        _image->updateDisplayedColor(_displayedColor);
        _image->updateDisplayedOpacity(_displayedOpacity);
        for (Node* cell : _image->getChildren()) cell->setOpacityModifyRGB(_opacityModifyRGB);
        return;
    }
    Color4B color(_displayedColor, _displayedOpacity);
    if (_opacityModifyRGB) color = premultiplied(color);
    for (auto& quad : _quads)
        for (auto* corner : {&quad.tl, &quad.bl, &quad.tr, &quad.br}) corner->colors = color;
}

void Scale9Sprite::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (_image && _image->getParent() != this) dropImage();   // a script has removed all children
    updateCells();
    Node::visitContent(renderer, transform, transformUpdated);
}

void Scale9Sprite::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (_image || !_texture) return;
    // If the corners don't fit, they are drawn outside of the content size.
    const bool isWithinItself = _contentSize.width >= _region.size.width && _contentSize.height >= _region.size.height;
    if (isWithinItself && !renderer->checkVisibility(transform, _contentSize)) return;
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = _texture,
        .glProgramState = _glProgramState,
        .blendFunc = blendFor(_texture),
        .quads = _quads,
        .modelView = transform,
    });
}

}
