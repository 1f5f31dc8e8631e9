#include "engine/scene/sprite/AtlasNode.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

AtlasNode* AtlasNode::create(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender)
{
    return cc::create<AtlasNode>(
        [&](AtlasNode& node) { return node.initWithTileFile(tile, tileWidth, tileHeight, itemsToRender); });
}

bool AtlasNode::initWithTileFile(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender)
{
    return initWithTexture(TextureCache::getInstance()->addImage(tile), tileWidth, tileHeight, itemsToRender);
}

bool AtlasNode::initWithTexture(Texture2D* texture, int tileWidth, int tileHeight, int itemsToRender)
{
    if (!texture || tileWidth <= 0 || tileHeight <= 0) return false;
    _textureAtlas = TextureAtlas::createWithTexture(texture, itemsToRender);
    if (!_textureAtlas) return false;
    _itemWidth = tileWidth;
    _itemHeight = tileHeight;
    _colorUnmodified = Color3B::WHITE;
    _blendFuncSet = false;
    updateBlendFunc(texture);
    _opacityModifyRGB = texture->hasPremultipliedAlpha();
    calculateMaxItems();
    _quadsToDraw = itemsToRender;
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, true)));
    return true;
}

void AtlasNode::calculateMaxItems()
{
    auto* texture = getTexture();
    const Size size = _ignoreContentScaleFactor ? texture->getContentSizeInPixels() : texture->getContentSize();
    _itemsPerColumn = int(size.height / _itemHeight);
    _itemsPerRow = int(size.width / _itemWidth);
}

void AtlasNode::setTexture(Texture2D* texture)
{
    if (!texture || !_textureAtlas) return;
    _textureAtlas->setTexture(texture);
    updateBlendFunc(texture);
    _opacityModifyRGB = texture->hasPremultipliedAlpha();
}

void AtlasNode::setColor(const Color3B& color)
{
    _colorUnmodified = color;
    Node::setColor(_opacityModifyRGB ? Color3B(premultiplied(Color4B(color, _displayedOpacity))) : color);
}

void AtlasNode::updateDisplayedOpacity(std::uint8_t parentOpacity)
{
    Node::updateDisplayedOpacity(parentOpacity);
    if (_opacityModifyRGB) setColor(_colorUnmodified);
}

void AtlasNode::setOpacityModifyRGB(bool modify)
{
    const Color3B color = getColor();
    _opacityModifyRGB = modify;
    setColor(color);
}

void AtlasNode::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (!getTexture()) return;
    const Inset inset = getTexture()->getInset();
    if (inset != _inset) {
        _inset = inset;
        updateAtlasValues();
    }
    const auto quads = std::size_t(std::clamp<std::ptrdiff_t>(_quadsToDraw, 0, _textureAtlas->getCapacity()));
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = getTexture(),
        .glProgramState = _glProgramState,
        .blendFunc = _blendFunc,
        .quads = {_textureAtlas->getQuads(), quads},
        .modelView = transform,
    });
}

}
