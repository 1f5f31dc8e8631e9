#pragma once

#include "engine/2d/sprite/SpriteBatchNode.h"
#include "engine/2d/tilemap/TMXMapInfo.h"

#include <map>
#include <optional>

namespace cc {

class Sight;

/// Shows one layer of a map. It draws the cells that can be seen, so that maps may be of any size, and makes a sprite of
/// a tile only for who asks for it. Places are counted in tiles from the upper left corner; outside of the layer there
/// are no tiles.
class TMXLayer : public SpriteBatchNode {
public:
    static TMXLayer* create(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo);
    bool initWithTilesetInfo(TMXTilesetInfo* tilesetInfo, TMXLayerInfo* layerInfo, TMXMapInfo* mapInfo);
    void setupTiles();                        // before this nothing is shown
    void releaseMap() { _released = true; }   // the tiles can't be asked for any more, but are still shown
    std::string getDescription() const override;

    std::uint32_t getTileGIDAt(const Vec2& tileCoordinate, TMXTileFlags* flags = nullptr) const;   // 0: no tile
    void setTileGID(std::uint32_t gid, const Vec2& tileCoordinate, TMXTileFlags flags = 0);
    void removeTileAt(const Vec2& tileCoordinate) { setTileGID(0, tileCoordinate); }
    Sprite* getTileAt(const Vec2& tileCoordinate);   // a child from now on; removing it removes the tile
    Vec2 getPositionAt(const Vec2& tileCoordinate) const;
    Value getProperty(const std::string& propertyName) const;   // null when there is none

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
    void addChild(Node* child, int localZOrder, int tag) override;   // refuses: tiles are set by their GIDs
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void sortAllChildren() override { Node::sortAllChildren(); }

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    /// Where the cells lie, in points.
    struct Grid {
        Vec2 origin, right, down;    // the place of the first cell, and the ways to the next ones
        float oddColumnsLower = 0;   // by so much
        float largestTile = 0;       // the longer side
        Vec2 at(float x, float y) const;
    };
    struct Cells {
        int left, top, right, bottom;
    };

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
    void appendQuad(const Grid& grid, std::size_t cell, const Color4B& color);
    void drawQuads(Renderer* renderer, const Mat4& transform);
    void visitSprite(Node* child, Renderer* renderer, const Mat4& transform, bool transformUpdated);

    std::string _layerName;
    Size _layerSize, _mapTileSize;
    int _layerOrientation = TMXOrientationOrtho;
    std::vector<std::uint32_t> _tiles;   // GIDs with flags, the upper row first
    bool _released = false;
    RefPtr<TMXTilesetInfo> _tileSet;
    std::uint8_t _tileOpacity = 255;
    ValueMap _properties;
    std::map<std::size_t, Sprite*> _sprites;   // those that somebody has asked for, by their cells
    int _vertexZ = 0;
    bool _useAutomaticVertexZ = false;   // lower rows are nearer
    float _alphaThreshold = 0;           // then the paler pixels of a tile don't hide what is behind it

    // Of the current frame; they keep their memory for the next one.
    std::vector<std::size_t> _visibleCells;
    std::vector<V3F_C4B_T2F_Quad> _quads;
};

}
