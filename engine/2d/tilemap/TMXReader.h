#pragma once

#include "engine/2d/tilemap/TMXMapInfo.h"

#include <string_view>

namespace tinyxml2 {
class XMLElement;
}

namespace cc {

/// Reads the XML of a map, or of a tileset by itself, into a map info. What is wrong inside a sound file is left out,
/// with a line in the log.
class TMXReader {
public:
    explicit TMXReader(TMXMapInfo& map) : _map(map) {}
    bool readFile(const std::string& file);
    bool read(std::string_view xml, const std::string& name);   // the name is for the log

private:
    using Element = tinyxml2::XMLElement;

    void readMap(const Element& element);
    void readTileset(const Element& element);
    void readTileset(const Element& element, std::uint32_t firstGid, const std::string& folder);
    void readLayers(const Element& parent);
    void readLayer(const Element& element);
    std::vector<std::uint32_t> readTiles(const Element& layer, std::size_t count) const;
    void readObjectGroup(const Element& element);
    ValueMap readObject(const Element& element, const Vec2& groupOffset) const;
    std::string getFolder() const;

    TMXMapInfo& _map;
    std::string _name;
    std::size_t _tileCount = 0;   // of all layers so far
};

}
