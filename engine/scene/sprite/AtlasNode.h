#pragma once

#include "engine/renderer/TextureAtlas.h"
#include "engine/scene/node/Node.h"
#include "engine/scene/sprite/TextureProtocol.h"

namespace cc {

/// Base class of nodes that show tiles of a texture, such as the digits of a score. All tiles have the same size.
class AtlasNode : public Node, public TextureProtocol {
public:
    static AtlasNode* create(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender);
    bool initWithTileFile(const std::string& tile, int tileWidth, int tileHeight, int itemsToRender);
    bool initWithTexture(Texture2D* texture, int tileWidth, int tileHeight, int itemsToRender);

    virtual void updateAtlasValues() {}   // derived classes write their tiles

    void setTexture(Texture2D* texture) override;
    Texture2D* getTexture() const override { return _textureAtlas ? _textureAtlas->getTexture() : nullptr; }
    TextureAtlas* getTextureAtlas() const { return _textureAtlas; }
    void setTextureAtlas(TextureAtlas* textureAtlas) { _textureAtlas = textureAtlas; }
    std::ptrdiff_t getQuadsToDraw() const { return _quadsToDraw; }
    void setQuadsToDraw(std::ptrdiff_t quadsToDraw) { _quadsToDraw = quadsToDraw; }

    void setColor(const Color3B& color) override;
    const Color3B& getColor() const override { return _opacityModifyRGB ? _colorUnmodified : Node::getColor(); }
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    /// Whether the tile size is in pixels instead of points; set this before the texture.
    void setIgnoreContentScaleFactor(bool ignore) { _ignoreContentScaleFactor = ignore; }
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    void calculateMaxItems();

    int _itemsPerRow = 0, _itemsPerColumn = 0;
    int _itemWidth = 0, _itemHeight = 0;
    /// The colour as it was set; the node's own colour may be multiplied by the opacity.
    Color3B _colorUnmodified = Color3B::WHITE;
    RefPtr<TextureAtlas> _textureAtlas;
    bool _opacityModifyRGB = false;
    bool _ignoreContentScaleFactor = false;   // the tile size is in pixels
    Inset _inset = Inset::HALF;               // the texture's inset when the node was drawn last
    std::ptrdiff_t _quadsToDraw = 0;
};

}
