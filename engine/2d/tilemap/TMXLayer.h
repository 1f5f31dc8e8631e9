#pragma once

#include "engine/2d/tilemap/TMXMapInfo.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/TextureCorners.h"

#include <array>
#include <map>
#include <optional>

namespace cc {

class Sight;

/// One layer of a tile map. It draws only visible cells, so maps can have any size, and creates a sprite for a tile
/// only in `getTileAt`. Coordinates are in tiles, from the upper left corner. Outside of the layer there are no tiles.
class TMXLayer : public SpriteBatchNode {
public:
    static TMXLayer* create(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo);
    bool initWithTilesetInfo(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo);
    void setupTiles();                        // call this before the layer is shown
    void releaseMap() { _released = true; }   // the tiles can't be read or changed any more, but are still shown
    std::string getDescription() const override;

    /// 0 if there is no tile.
    std::uint32_t getTileGIDAt(const Vec2& tileCoordinate, TMXTileFlags* flags = nullptr) const;
    void setTileGID(std::uint32_t gid, const Vec2& tileCoordinate, TMXTileFlags flags = 0);
    void removeTileAt(const Vec2& tileCoordinate) { setTileGID(0, tileCoordinate); }
    /// Creates a sprite for the tile, as a child; removing the sprite removes the tile.
    Sprite* getTileAt(const Vec2& tileCoordinate);
    Vec2 getPositionAt(const Vec2& tileCoordinate) const;       // of the lower left corner of the tile
    Value getProperty(const std::string& propertyName) const;   // null if there is no such property

    const std::string& getLayerName() const { return _layerName; }
    void setLayerName(const std::string& layerName) { _layerName = layerName; }
    const Size& getLayerSize() const { return _layerSize; }   // in tiles
    void setLayerSize(const Size& layerSize) { _layerSize = layerSize; }
    const Size& getMapTileSize() const { return _mapTileSize; }   // in pixels
    void setMapTileSize(const Size& mapTileSize) { _mapTileSize = mapTileSize; }
    TMXTilesetInfo* getTileSet() const { return _tileSet; }
    void setTileSet(TMXTilesetInfo* tileSet) { _tileSet = tileSet; }
    int getLayerOrientation() const { return _layerOrientation; }
    void setLayerOrientation(int layerOrientation) { _layerOrientation = layerOrientation; }
    const ValueMap& getProperties() const { return _properties; }
    void setProperties(const ValueMap& properties) { _properties = properties; }

    using SpriteBatchNode::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;   // only logs an error; use setTileGID to add tiles
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void sortAllChildren() override { Node::sortAllChildren(); }

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    /// The positions of the cells, in points.
    struct Grid {
        Vec2 origin, right, down;    // position of the first cell, and offsets to the next column and row
        float oddColumnsLower = 0;   // offset of odd columns in hexagonal maps
        float largestTile = 0;       // longer side of the tileset's tiles
        Vec2 at(float x, float y) const;
    };
    struct Cells {
        int left, top, right, bottom;
    };

    /// The part of the texture that shows a tile.
    struct TileImage {
        TileImage(std::uint32_t gid, const Texture2D& texture, const Rect& rect)
            : gid(gid), size(rect.size), corners(texture, rect)
        {}
        std::uint32_t gid;
        Size size;
        TextureCorners corners;
    };
    using TileImages = std::array<std::optional<TileImage>, 64>;   // the index is the remainder of the GID

    int getColumns() const;
    int getRows() const;
    std::optional<std::size_t> findCell(const Vec2& tileCoordinate) const;
    Grid getGrid() const;
    int getVertexZ(int x, int y) const;
    Rect getTextureRect(std::uint32_t tile) const;   // in points
    void place(Sprite& sprite, std::size_t cell) const;

    void useAlphaThreshold(Renderer* renderer) const;
    void collectVisible(const Sight& sight, const Grid& grid, const Cells& cells);
    bool isInSight(const Sight& sight, const Grid& grid, const Cells& cells) const;
    Color4B getTileColor() const;
    void appendQuad(const Grid& grid, std::size_t cell, const Color4B& color, TileImages& images);
    void drawQuads(Renderer* renderer, const Mat4& transform);
    void visitSprite(Node* child, Renderer* renderer, const Mat4& transform, bool transformUpdated);

    std::string _layerName;
    Size _layerSize, _mapTileSize;
    int _layerOrientation = TMXOrientationOrtho;
    std::vector<std::uint32_t> _tiles;   // GIDs with flags, row by row from the top
    bool _released = false;
    RefPtr<TMXTilesetInfo> _tileSet;
    std::uint8_t _tileOpacity = 255;
    ValueMap _properties;
    std::map<std::size_t, Sprite*> _sprites;   // created by getTileAt; by their cells
    int _vertexZ = 0;
    bool _useAutomaticVertexZ = false;   // lower rows are nearer to the viewer
    float _alphaThreshold = 0;           // with automatic Z, pixels with a lower alpha don't hide the tiles behind them

    // Computed in each frame. They are members only to keep their memory.
    std::vector<std::size_t> _visibleCells;
    std::vector<V3F_C4B_T2F_Quad> _quads;
};

}
