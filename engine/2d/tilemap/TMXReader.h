#pragma once

#include "engine/2d/tilemap/TMXMapInfo.h"

#include <set>
#include <string_view>

namespace tinyxml2 {
class XMLElement;
}

namespace cc {

/// Reads the XML of a map, or of a single tileset, into a TMXMapInfo. If a part of a well-formed file is wrong, it is
/// skipped and logged.
class TMXReader {
public:
    explicit TMXReader(TMXMapInfo& map) : _map(map) {}
    bool readFile(const std::string& file);
    bool read(std::string_view xml, const std::string& name);   // the name is used in log lines

private:
    using Element = tinyxml2::XMLElement;
    /// Properties that a layer inherits from the groups around it.
    struct Surroundings {
        bool visible = true;
        float opacity = 1;
        Vec2 offset;   // in pixels; y points down
    };
    /// A range of cells.
    struct Area {
        std::int64_t left = 0, top = 0, right = 0, bottom = 0;
        bool isEmpty() const { return left >= right || top >= bottom; }
    };

    void readMap(const Element& element);
    void checkOrientation(const Element& element, const std::string& orientation) const;
    void readTileset(const Element& element);
    void readTileset(const Element& element, std::uint32_t firstGid, const std::string& folder);
    static Area readArea(const Element& chunk);
    static void uniteChunks(const Element& parent, Area& area);
    static Surroundings readSurroundings(const Element& element, const Surroundings& around);
    void readLayers(const Element& parent, const Surroundings& around);
    void readLayer(const Element& element, const Surroundings& around);
    std::vector<std::uint32_t> readTiles(const Element& layer, const Size& size) const;
    void readObjectGroup(const Element& element, const Surroundings& around);
    ValueMap readObject(const Element& element, const Vec2& groupOffset, const Vec2& pointOffset) const;
    std::string getFolder() const;
    void leaveOut(const std::string& what);   // logs each ignored feature once

    TMXMapInfo& _map;
    std::string _name;
    std::size_t _tileCount = 0;       // of all layers so far
    bool _isInfinite = false;         // layers consist of chunks at any position
    Area _area;                       // the area that all chunks cover
    std::set<std::string> _leftOut;   // the features that leaveOut has logged
};

}
