#include "engine/2d/tilemap/TMXLayer.h"
#include "engine/2d/tilemap/TMXTiledMap.h"
#include "engine/2d/tilemap/TileMapAtlas.h"
#include "script/api/common.h"

namespace script {

using namespace cc;

const Classes tilemaps = {
    CLASS(TMXObjectGroup, Ref,
        PLAIN(getGroupName, setGroupName, getPositionOffset, setPositionOffset, getProperties, setProperties,
            getProperty, getObjects, setObjects, getObject),
        {"new", calls<made<T>>}),
    CLASS(TMXLayerInfo, Ref, PLAIN(getProperties, setProperties), {"new", calls<made<T>>}),
    CLASS(TMXTilesetInfo, Ref, PLAIN(getRectForGID), {"new", calls<made<T>>}),
    CLASS(TMXMapInfo, void,
        PLAIN(create, createWithXML, initWithTMXFile, initWithXML, parseXMLFile, parseXMLString, getOrientation,
            setOrientation, getMapSize, setMapSize, getTileSize, setTileSize, getLayers, setLayers, getTilesets,
            setTilesets, getObjectGroups, setObjectGroups, getProperties, setProperties, getTileProperties,
            setTileProperties, getTMXFileName, setTMXFileName, getParentElement, setParentElement, getParentGID,
            setParentGID, getLayerAttribs, setLayerAttribs, isStoringCharacters, setStoringCharacters, getCurrentString,
            setCurrentString),
        {"new", calls<made<T>>}),

    CLASS(TMXLayer, SpriteBatchNode,
        PLAIN(create, initWithTilesetInfo, setupTiles, releaseMap, getTileAt, removeTileAt, getPositionAt, getProperty,
            getLayerName, setLayerName, getLayerSize, setLayerSize, getMapTileSize, setMapTileSize, getTileSet,
            setTileSet, getLayerOrientation, setLayerOrientation, getProperties, setProperties),
        FN(setTileGID, with<std::uint32_t, Vec2>, with<std::uint32_t, Vec2, Bitmask>),
        {"getTileGIDAt", method<T>(
                             [](TMXLayer& self, const Vec2& position, auto&... wantsFlags) {
                                 TMXTileFlags flags;
                                 const std::uint32_t gid = self.getTileGIDAt(position, &flags);
                                 if constexpr (sizeof...(wantsFlags)) return std::pair(gid, flags);
                                 else return gid;
                             },
                             with<Vec2, Any>, with<Vec2>)},
        // These functions do nothing. Tiles are set one by one, and have no quads in an atlas.
        {"setTiles", [](TMXLayer&, Ignored) {}}, {"appendChild", [](TMXLayer&, Ignored) {}},
        {"addSpriteWithoutQuad", [](TMXLayer&, Ignored) {}}, {"insertQuadFromSprite", [](TMXLayer&, Ignored) {}},
        {"new", calls<made<T>>}),
    CLASS(TMXTiledMap, Node,
        PLAIN(create, createWithXML, getLayer, getObjectGroup, getProperty, getPropertiesForGID, getMapSize, setMapSize,
            getTileSize, setTileSize, getMapOrientation, setMapOrientation, getObjectGroups, setObjectGroups,
            getProperties, setProperties)),

    CLASS(TileMapAtlas, AtlasNode, PLAIN(create, initWithTileFile, releaseMap, getTileAt, setTile),
        {"setTGAInfo", [](TileMapAtlas&, Ignored) {}}, {"new", calls<made<T>>}),   // the data comes from the file
};

}
