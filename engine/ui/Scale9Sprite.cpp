#include "engine/ui/Scale9Sprite.h"

#include "engine/2d/SpriteFrameCache.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"

#include <cmath>

namespace cc::extension {

namespace {

/// What scripts know the sprites of the cells by.
struct Cell {
    int column, row, localZOrder;
};
constexpr Cell cells[] = {   // by tag
    {1, 1, 0}, {1, 0, 1}, {0, 1, 1}, {2, 1, 1}, {1, 2, 1}, {2, 0, 2}, {0, 0, 2}, {2, 2, 2}, {0, 2, 2}};

/// The lower limit counts where the two cross.
float within(float low, float value, float high) { return std::max(low, std::min(value, high)); }

}

// ---- what it shows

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
    return show(TextureCache::getInstance()->addImage(file), region, false, capInsets);
}

bool Scale9Sprite::initWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets)
{
    return spriteFrame && show(spriteFrame->getTexture(), spriteFrame->getRect(), spriteFrame->isRotated(), capInsets);
}

bool Scale9Sprite::initWithSpriteFrameName(const std::string& name, const Rect& capInsets)
{
    auto* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
    if (!frame) log("Could not allocate Scale9Sprite(): there is no sprite frame %s", name.c_str());
    return initWithSpriteFrame(frame, capInsets);
}

bool Scale9Sprite::initWithBatchNode(
    SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets)
{
    updateWithBatchNode(batchNode, region, rotated, capInsets);
    return true;
}

bool Scale9Sprite::updateWithBatchNode(
    SpriteBatchNode* batchNode, const Rect& region, bool rotated, const Rect& capInsets)
{
    if (batchNode != _image) {
        if (_image) removeChild(_image);
        _image = batchNode;
        if (batchNode) addChild(batchNode);
    }
    _texture = nullptr;
    if (!batchNode) return false;
    batchNode->removeAllChildren();
    return show(batchNode->getTexture(), region, rotated, capInsets);
}

bool Scale9Sprite::show(Texture2D* texture, const Rect& region, bool rotated, const Rect& capInsets)
{
    if (!texture) return false;
    if (texture != _texture) {
        setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, true)));
        _opacityModifyRGB = texture->hasPremultipliedAlpha();
        if (_image) _image->setTexture(texture);
    }
    _texture = texture;
    _region = region == Rect::ZERO ? Rect(Vec2::ZERO, texture->getContentSize()) : region;
    _rotated = rotated;
    _capInsets = capInsets;
    setPreferredSize(_region.size);
    _cellsDirty = true;
    return true;
}

void Scale9Sprite::setSpriteFrame(SpriteFrame* spriteFrame)
{
    if (initWithSpriteFrame(spriteFrame)) _insetLeft = _insetTop = _insetRight = _insetBottom = 0;
}

Scale9Sprite* Scale9Sprite::resizableSpriteWithCapInsets(const Rect& capInsets) const
{
    return cc::create<Scale9Sprite>([&](Scale9Sprite& sprite) {
        sprite.show(_texture, _region, _rotated, capInsets);
        return true;
    });
}

// ---- its size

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
    _cellsDirty = true;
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

// ---- its cells

Scale9Sprite::Grid Scale9Sprite::getGrid() const
{
    const auto [width, height] = _region.size;
    const Rect insets = _capInsets == Rect::ZERO ? Rect(width / 3, height / 3, width / 3, height / 3) : _capInsets;
    const auto divide = [](float begin, float middle, float length) {
        const float first = within(0, begin, length);
        return Lines{0, first, within(first, begin + middle, length), length};
    };
    const auto stretch = [](const Lines& from, float length) {
        const float ends = from[1] + from[3] - from[2];
        const float shrunk = ends > length ? std::max(length, 0.0f) / ends : 1;
        return Lines{0, from[1] * shrunk, length - (from[3] - from[2]) * shrunk, length};
    };
    Grid grid;
    grid.x = divide(insets.origin.x, insets.size.width, width);
    grid.y = divide(insets.origin.y, insets.size.height, height);
    grid.toX = stretch(grid.x, _contentSize.width);
    grid.toY = stretch(grid.y, _contentSize.height);
    for (float& y : grid.toY) y = _contentSize.height - y;
    return grid;
}

void Scale9Sprite::updateCells()
{
    if (!std::exchange(_cellsDirty, false) || !_texture) return;
    if (_image) updateSprites(getGrid());
    else updateQuads(getGrid());
    updateColor();
}

void Scale9Sprite::updateQuads(const Grid& grid)
{
    const float scale = Director::getInstance()->getContentScaleFactor();
    // A stretched cell at the rim would show what lies beside the picture in the texture. The others stay sharp.
    const auto textureLines = [&](const Lines& from, const Lines& to) {
        const float halfPixel = 0.5f / scale;
        Lines lines = from;
        for (int cell = 0; cell < 3; ++cell) {
            const float growth = std::fabs(to[cell + 1] - to[cell]) - (from[cell + 1] - from[cell]);
            for (const int line : {cell, cell + 1})
                if (std::fabs(growth) > 0.01f) lines[line] = within(halfPixel, from[line], from[3] - halfPixel);
        }
        return lines;
    };
    const Lines x = textureLines(grid.x, grid.toX), y = textureLines(grid.y, grid.toY);
    const auto texturePoint = [&](float x, float y) {
        const Vec2 inTexture = _region.origin + (_rotated ? Vec2(_region.size.height - y, x) : Vec2(x, y));
        return Tex2F{inTexture.x * scale / _texture->getPixelsWide(), inTexture.y * scale / _texture->getPixelsHigh()};
    };
    const auto corner = [&](int column, int row) {
        return V3F_C4B_T2F{{grid.toX[column], grid.toY[row], 0}, {}, texturePoint(x[column], y[row])};
    };
    for (int i = 0; i < 9; ++i) {
        const int column = i % 3, row = i / 3;
        _quads[i] = {
            corner(column, row), corner(column, row + 1), corner(column + 1, row), corner(column + 1, row + 1)};
    }
}

void Scale9Sprite::updateSprites(const Grid& grid)
{
    const auto textureRect = [&](float left, float right, float top, float bottom) {
        const Vec2 corner = _rotated ? Vec2(_region.size.height - bottom, left) : Vec2(left, top);
        return Rect(_region.origin + corner, {right - left, bottom - top});
    };
    for (int tag = 0; tag < 9; ++tag) {
        const auto [column, row, localZOrder] = cells[tag];
        const Rect rect = textureRect(grid.x[column], grid.x[column + 1], grid.y[row], grid.y[row + 1]);
        auto* sprite = static_cast<Sprite*>(_image->getChildByTag(tag));
        if (!sprite) {
            sprite = Sprite::createWithTexture(_texture, rect, _rotated);
            sprite->setAnchorPoint(Vec2::ZERO);
            _image->addChild(sprite, localZOrder, tag);
        }
        sprite->setTextureRect(rect, _rotated, rect.size);
        sprite->setPosition(grid.toX[column], grid.toY[row + 1]);
        const auto factor = [](float to, float from) { return from > 0 ? to / from : 0; };
        sprite->setScale(factor(grid.toX[column + 1] - grid.toX[column], rect.size.width),
            factor(grid.toY[row] - grid.toY[row + 1], rect.size.height));
    }
}

SpriteBatchNode* Scale9Sprite::getScale9Image()
{
    if (!_image && _texture) {
        _image = SpriteBatchNode::createWithTexture(_texture, 9);
        addChild(_image);
        _cellsDirty = true;
    }
    if (_image) updateCells();
    return _image;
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
    Color4B color(_displayedColor);
    color.a = _displayedOpacity;
    if (_opacityModifyRGB)
        for (auto* channel : {&color.r, &color.g, &color.b}) *channel = *channel * color.a / 255;
    for (auto& quad : _quads)
        for (auto* corner : {&quad.tl, &quad.bl, &quad.tr, &quad.br}) corner->colors = color;
}

void Scale9Sprite::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    updateCells();
    Node::visitContent(renderer, transform, transformUpdated);
}

void Scale9Sprite::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (_image || !_texture || !renderer->checkVisibility(transform, _contentSize)) return;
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
