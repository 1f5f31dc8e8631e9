#pragma once

#include "engine/base/Value.h"
#include "engine/base/Vector.h"
#include "engine/math/Geometry.h"

#include <cstdint>

namespace cc {

/// Flags that flip or rotate a tile. They are the upper bits of its GID. A GID is the number of a tile across all
/// tilesets.
using TMXTileFlags = std::uint32_t;
inline constexpr TMXTileFlags kTMXTileHorizontalFlag = 1u << 31, kTMXTileVerticalFlag = 1u << 30,
                              kTMXTileDiagonalFlag = 1u << 29;   // mirrored at the diagonal from the upper left corner
inline constexpr std::uint32_t kTMXFlippedMask = ~(7u << 29);    // removes the flags from a GID

enum { TMXOrientationOrtho, TMXOrientationHex, TMXOrientationIso };

/// A tile layer, as read from the map file.
class TMXLayerInfo : public Ref {
public:
    const ValueMap& getProperties() const { return _properties; }
    void setProperties(ValueMap properties) { _properties = std::move(properties); }

    std::string name;
    Size layerSize;                     // in tiles
    std::vector<std::uint32_t> tiles;   // GIDs with flags, row by row from the top; empty if the layer is too large
    bool visible = true;
    std::uint8_t opacity = 255;
    Vec2 offset;        // in tiles
    Vec2 pixelOffset;   // added to `offset`; y points down

private:
    ValueMap _properties;
};

/// A set of tiles in one image. Sizes are in pixels.
class TMXTilesetInfo : public Ref {
public:
    /// The rectangle of a tile in the image. Empty if the image has no such tile, or if its size isn't known yet.
    Rect getRectForGID(std::uint32_t gid) const;

    std::string name;
    std::uint32_t firstGid = 0;
    Size tileSize;
    int spacing = 0, margin = 0;
    std::string sourceImage;
    Size imageSize;   // set when a layer loads the image
};

/// An object layer of a map: positions and shapes that its author has marked, such as the start of the player.
class TMXObjectGroup : public Ref {
public:
    const std::string& getGroupName() const { return _groupName; }
    void setGroupName(const std::string& groupName) { _groupName = groupName; }
    const Vec2& getPositionOffset() const { return _positionOffset; }   // in pixels
    void setPositionOffset(const Vec2& offset) { _positionOffset = offset; }
    const ValueMap& getProperties() const { return _properties; }
    void setProperties(const ValueMap& properties) { _properties = properties; }
    Value getProperty(const std::string& propertyName) const;   // null if there is no such property
    const ValueVector& getObjects() const { return _objects; }
    void setObjects(const ValueVector& objects) { _objects = objects; }
    /// The first object with this name; empty if there is none.
    ValueMap getObject(const std::string& objectName) const;

private:
    std::string _groupName;
    Vec2 _positionOffset;
    ValueMap _properties;
    ValueVector _objects;
};

/// The content of a map file.
class TMXMapInfo : public Ref {
public:
    // Null if the map can't be read.
    static TMXMapInfo* create(const std::string& tmxFile);
    static TMXMapInfo* createWithXML(const std::string& tmxString, const std::string& resourcePath);
    bool initWithTMXFile(const std::string& tmxFile);
    /// `resourcePath` is the folder of the map's images.
    bool initWithXML(const std::string& tmxString, const std::string& resourcePath);
    bool parseXMLFile(const std::string& xmlFilename);   // adds layers and tilesets to the existing ones
    bool parseXMLString(const std::string& xmlString);

    int getOrientation() const { return _orientation; }
    void setOrientation(int orientation) { _orientation = orientation; }
    const Size& getMapSize() const { return _mapSize; }   // in tiles
    void setMapSize(const Size& mapSize) { _mapSize = mapSize; }
    const Size& getTileSize() const { return _tileSize; }   // in pixels
    void setTileSize(const Size& tileSize) { _tileSize = tileSize; }
    const Vector<TMXLayerInfo*>& getLayers() const { return _layers; }
    void setLayers(const Vector<TMXLayerInfo*>& layers) { _layers = layers; }
    const Vector<TMXTilesetInfo*>& getTilesets() const { return _tilesets; }
    void setTilesets(const Vector<TMXTilesetInfo*>& tilesets) { _tilesets = tilesets; }
    const Vector<TMXObjectGroup*>& getObjectGroups() const { return _objectGroups; }
    void setObjectGroups(const Vector<TMXObjectGroup*>& groups) { _objectGroups = groups; }
    const ValueMap& getProperties() const { return _properties; }
    void setProperties(const ValueMap& properties) { _properties = properties; }
    const ValueMapIntKey& getTileProperties() const { return _tileProperties; }   // properties of tiles, by their gid
    void setTileProperties(const ValueMapIntKey& tileProperties) { _tileProperties = tileProperties; }
    const std::string& getTMXFileName() const { return _tmxFileName; }   // the full path; empty for a map from a string
    void setTMXFileName(const std::string& fileName) { _tmxFileName = fileName; }

    // The engine only stores these values, for scripts.
    int getParentElement() const { return _parentElement; }
    void setParentElement(int element) { _parentElement = element; }
    int getParentGID() const { return _parentGID; }
    void setParentGID(int gid) { _parentGID = gid; }
    int getLayerAttribs() const { return _layerAttribs; }
    void setLayerAttribs(int layerAttribs) { _layerAttribs = layerAttribs; }
    bool isStoringCharacters() const { return _storingCharacters; }
    void setStoringCharacters(bool storingCharacters) { _storingCharacters = storingCharacters; }
    const std::string& getCurrentString() const { return _currentString; }
    void setCurrentString(const std::string& currentString) { _currentString = currentString; }

private:
    friend class TMXReader;

    int _orientation = TMXOrientationOrtho;
    Size _mapSize, _tileSize;
    Vector<TMXLayerInfo*> _layers;
    Vector<TMXTilesetInfo*> _tilesets;
    Vector<TMXObjectGroup*> _objectGroups;
    ValueMap _properties;
    ValueMapIntKey _tileProperties;
    std::string _tmxFileName, _resources;

    int _parentElement = 0, _parentGID = 0, _layerAttribs = 1;
    bool _storingCharacters = false;
    std::string _currentString;
};

}
