#pragma once

#include "engine/2d/tilemap/TMXMapInfo.h"
#include "engine/scene/node/Node.h"

namespace cc {

class TMXLayer;

/// Shows a tile map from a TMX file, with a child for each visible layer. Each layer shows only the tiles of a single
/// tileset: the last one that it uses.
class TMXTiledMap : public Node {
public:
    // Null if the map can't be read.
    static TMXTiledMap* create(const std::string& tmxFile);
    static TMXTiledMap* createWithXML(const std::string& tmxString, const std::string& resourcePath);
    bool initWithTMXFile(const std::string& tmxFile);
    bool initWithXML(const std::string& tmxString, const std::string& resourcePath);
    std::string getDescription() const override;

    TMXLayer* getLayer(const std::string& layerName) const;   // null if the map has no such layer, or hides it
    TMXObjectGroup* getObjectGroup(const std::string& groupName) const;
    Value getProperty(const std::string& propertyName) const;   // null if there is no such property
    Value getPropertiesForGID(int gid) const;                   // null if the tile has no properties

    const Size& getMapSize() const { return _mapSize; }   // in tiles
    void setMapSize(const Size& mapSize) { _mapSize = mapSize; }
    const Size& getTileSize() const { return _tileSize; }   // in pixels
    void setTileSize(const Size& tileSize) { _tileSize = tileSize; }
    int getMapOrientation() const { return _mapOrientation; }
    void setMapOrientation(int mapOrientation) { _mapOrientation = mapOrientation; }
    const Vector<TMXObjectGroup*>& getObjectGroups() const { return _objectGroups; }
    void setObjectGroups(const Vector<TMXObjectGroup*>& groups) { _objectGroups = groups; }
    const ValueMap& getProperties() const { return _properties; }
    void setProperties(const ValueMap& properties) { _properties = properties; }

private:
    bool buildWithMapInfo(TMXMapInfo* mapInfo);

    Size _mapSize, _tileSize;
    int _mapOrientation = TMXOrientationOrtho;
    Vector<TMXObjectGroup*> _objectGroups;
    ValueMap _properties;
    ValueMapIntKey _tileProperties;
};

}
