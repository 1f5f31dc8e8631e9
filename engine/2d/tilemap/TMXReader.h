#pragma once

#include "engine/2d/tilemap/TMXMapInfo.h"

#include <set>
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
    /// What the groups around a layer do to it.
    struct Surroundings {
        bool visible = true;
        float opacity = 1;
        Vec2 offset;   // in pixels, downwards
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
    void leaveOut(const std::string& what);   // says so, once

    TMXMapInfo& _map;
    std::string _name;
    std::size_t _tileCount = 0;       // of all layers so far
    bool _isInfinite = false;         // its layers store chunks, which may begin anywhere
    Area _area;                       // that they cover
    std::set<std::string> _leftOut;   // of what the editor shows
};

}
