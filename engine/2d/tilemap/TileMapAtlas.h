#pragma once

#include "engine/image/Picture.h"
#include "engine/scene/sprite/AtlasNode.h"

namespace cc {

/// A tile map from a TGA image. The red value of a pixel is the number of the tile at its position; 0 means no tile.
/// Positions are in tiles, from the lower left corner.
class TileMapAtlas : public AtlasNode {
public:
    static TileMapAtlas* create(const std::string& tile, const std::string& mapFile, int tileWidth, int tileHeight);
    bool initWithTileFile(const std::string& tile, const std::string& mapFile, int tileWidth, int tileHeight);

    Color3B getTileAt(const Vec2& position) const;             // black outside of the map
    void setTile(const Color3B& tile, const Vec2& position);   // has an effect only where there is a tile
    void releaseMap() { _released = true; }   // the map can't be read or changed any more, but is still shown
    void updateAtlasValues() override;
    using AtlasNode::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    void updateColor() override { _quadsDirty = true; }

private:
    std::uint8_t* findCell(const Vec2& position) const;
    std::uint8_t* getCell(int x, int y) const;
    bool makeRoomForTiles();
    template<class Function> void forEachTile(Function&& function);

    Picture _map;
    bool _released = false;
    bool _quadsDirty = false;
};

}
