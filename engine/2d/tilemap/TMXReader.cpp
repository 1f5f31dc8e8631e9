#include "engine/2d/tilemap/TMXReader.h"

#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/file/Xml.h"
#include "engine/image/ZipUtils.h"
#include "engine/math/View.h"

#include <algorithm>
#include <charconv>
#include <cstring>

namespace cc {

namespace {

using tinyxml2::XMLElement;

/// Calls the function with each direct child of this name. Null means any name.
template<class Function> void forEach(const XMLElement& parent, const char* name, Function&& function)
{
    for (auto* element = parent.FirstChildElement(name); element; element = element->NextSiblingElement(name))
        function(*element);
}

std::string text(const XMLElement& element, const char* attribute)
{
    const char* value = element.Attribute(attribute);
    return value ? value : "";
}

Size readSize(const XMLElement& element, const char* width, const char* height)
{
    return Size(element.IntAttribute(width), element.IntAttribute(height));
}

Vec2 readPoint(const XMLElement& element) { return {element.FloatAttribute("x"), element.FloatAttribute("y")}; }

std::uint32_t readGid(const XMLElement& element, const char* attribute)
{
    return std::uint32_t(std::max<std::int64_t>(0, element.Int64Attribute(attribute)));
}

enum class OfEqualNames { FIRST, LAST };

ValueMap readProperties(const XMLElement& element, OfEqualNames whichApplies = OfEqualNames::FIRST)
{
    ValueMap properties;
    if (const auto* list = element.FirstChildElement("properties"))
        forEach(*list, "property", [&](const XMLElement& property) {
            const auto [entry, isNew] = properties.try_emplace(text(property, "name"));
            if (!isNew && whichApplies == OfEqualNames::FIRST) return;
            const char* lines = property.GetText();   // values with several lines are stored as text
            entry->second = lines ? lines : text(property, "value");
        });
    return properties;
}

// These functions return the number of tiles that they have read.

std::size_t readTileElements(const XMLElement& data, std::span<std::uint32_t> tiles)
{
    std::size_t read = 0;
    forEach(data, "tile", [&](const XMLElement& tile) {
        if (read < tiles.size()) tiles[read++] = readGid(tile, "gid");
    });
    return read;
}

std::size_t readNumbers(std::string_view list, std::span<std::uint32_t> tiles)
{
    const char *next = list.data(), *const end = next + list.size();
    for (std::size_t read = 0; read < tiles.size(); ++read) {
        next = std::find_if(next, end, [](char character) { return character >= '0' && character <= '9'; });
        const auto result = std::from_chars(next, end, tiles[read]);
        if (result.ec != std::errc()) return read;
        next = result.ptr;
    }
    return tiles.size();
}

std::size_t readPacked(std::string_view base64, std::string_view compression, std::span<std::uint32_t> tiles)
{
    Data bytes = base64Decode(base64);
    const auto size = std::ptrdiff_t(tiles.size_bytes());
    const auto limit = 2 * size + 65536;   // accepts some additional tiles
    if (compression == "gzip" || compression == "zlib")
        bytes = ZipUtils::inflateMemoryWithHint(bytes.bytes(), size, limit);
    else if (!compression.empty()) return 0;
    const std::size_t read = std::min<std::size_t>(bytes.getSize() / sizeof tiles[0], tiles.size());
    if (read > 0) std::memcpy(tiles.data(), bytes.getBytes(), read * sizeof tiles[0]);
    return read;
}

/// Reads all data of a layer, or one chunk.
std::size_t readEncoded(const XMLElement& data, const XMLElement& part, std::span<std::uint32_t> tiles)
{
    const std::string encoding = text(data, "encoding");
    const char* content = part.GetText() ? part.GetText() : "";
    if (encoding == "csv") return readNumbers(content, tiles);
    if (encoding == "base64") return readPacked(content, text(data, "compression"), tiles);
    return encoding.empty() ? readTileElements(part, tiles) : 0;
}

/// Reads "x,y x,y ...", and adds the offset without its fraction.
ValueVector readPoints(const std::string& list, const Vec2& offset)
{
    const auto coordinate = [](const std::string& number, double offset) {
        // An integer, limited to the range of int.
        return Value(Value(Value(number).asInt() + std::trunc(offset)).asInt());
    };
    ValueVector points;
    for (std::size_t start = 0, end; start < list.size(); start = end + 1) {
        end = std::min(list.find(' ', start), list.size());
        const std::string pair = list.substr(start, end - start);
        const auto comma = pair.find(',');
        if (pair.empty()) continue;
        ValueMap point{{"x", coordinate(pair.substr(0, comma), offset.x)}};
        if (comma != std::string::npos) point.emplace("y", coordinate(pair.substr(comma + 1), offset.y));
        points.emplace_back(std::move(point));
    }
    return points;
}

}

bool TMXReader::readFile(const std::string& file)
{
    const std::string xml = FileUtils::getInstance()->getStringFromFile(file);
    if (!xml.empty()) return read(xml, file);
    complain(file + ": no such map");
    return false;
}

bool TMXReader::read(std::string_view xml, const std::string& name)
{
    _name = name;
    tinyxml2::XMLDocument document;
    if (!parseXml(document, xml, name)) return false;
    const Element* root = document.RootElement();
    const std::string_view kind = root ? root->Name() : "";
    if (kind == "map") readMap(*root);
    else if (kind == "tileset") readTileset(*root);
    else log("%s: neither a map nor a tileset", name.c_str());
    return kind == "map" || kind == "tileset";
}

void TMXReader::readMap(const Element& element)
{
    const std::string orientation = text(element, "orientation");
    if (orientation == "orthogonal") _map._orientation = TMXOrientationOrtho;
    if (orientation == "hexagonal") _map._orientation = TMXOrientationHex;
    if (orientation == "isometric") _map._orientation = TMXOrientationIso;
    checkOrientation(element, orientation);
    _map._mapSize = readSize(element, "width", "height");
    _map._tileSize = readSize(element, "tilewidth", "tileheight");
    _map._properties.merge(readProperties(element));
    forEach(element, "tileset", [this](const Element& tileset) { readTileset(tileset); });
    _isInfinite = element.BoolAttribute("infinite");
    if (_isInfinite) {
        _area = {};
        uniteChunks(element, _area);
        _map._mapSize = Size(_area.right - _area.left, _area.bottom - _area.top);
    }
    readLayers(element, {});
}

void TMXReader::checkOrientation(const Element& element, const std::string& orientation) const
{
    const bool isHexagonal = orientation == "hexagonal";
    const int width = element.IntAttribute("tilewidth"), side = element.IntAttribute("hexsidelength", width / 2);
    const bool isShifted = text(element, "staggeraxis") == "y" || text(element, "staggerindex") == "even";
    if (isHexagonal && (isShifted || side != width / 2))
        log("%s: a hexagonal map needs the stagger axis X, the stagger index Odd, and a tile side length of half the "
            "tile width to be shown correctly",
            _name.c_str());
    if (!isHexagonal && !orientation.empty() && orientation != "orthogonal" && orientation != "isometric")
        log("%s: the orientation \"%s\" is not known", _name.c_str(), orientation.c_str());
}

// ---- tilesets

void TMXReader::readTileset(const Element& element)
{
    const std::uint32_t firstGid = readGid(element, "firstgid");
    const std::string source = text(element, "source");
    if (source.empty()) return readTileset(element, firstGid, getFolder());

    const std::string file = getFolder() + source, xml = FileUtils::getInstance()->getStringFromFile(file);
    if (xml.empty()) return log("%s: there is no tileset %s", _name.c_str(), file.c_str());
    tinyxml2::XMLDocument document;
    if (!parseXml(document, xml, file)) return;
    if (const auto* tileset = document.FirstChildElement("tileset"))
        readTileset(*tileset, firstGid, StringUtils::folderOf(file));
    else log("%s isn't a tileset", file.c_str());
}

void TMXReader::readTileset(const Element& element, std::uint32_t firstGid, const std::string& folder)
{
    auto tileset = makeRef<TMXTilesetInfo>();
    tileset->name = text(element, "name");
    tileset->firstGid = firstGid;
    tileset->tileSize = readSize(element, "tilewidth", "tileheight");
    tileset->spacing = element.IntAttribute("spacing");
    tileset->margin = element.IntAttribute("margin");
    if (element.FirstChildElement("tileoffset")) leaveOut("the offset of the tileset " + tileset->name);
    if (const auto* image = element.FirstChildElement("image")) {
        if (image->Attribute("trans")) leaveOut("the transparent colour of the tileset " + tileset->name);
        const std::string source = text(*image, "source"), besideMap = getFolder() + source;
        tileset->sourceImage = FileUtils::getInstance()->isFileExist(besideMap) ? besideMap : folder + source;
    }
    const auto* tile = element.FirstChildElement("tile");
    if (tileset->sourceImage.empty() && tile && tile->FirstChildElement("image"))
        log("%s: the tileset %s has an image for each tile, but only a single image for all tiles is supported",
            _name.c_str(), tileset->name.c_str());
    forEach(element, "tile", [&](const Element& tile) {
        if (tile.FirstChildElement("animation")) leaveOut("the animations of the tileset " + tileset->name);
        _map._tileProperties[int(firstGid + readGid(tile, "id"))] = readProperties(tile, OfEqualNames::LAST);
    });
    _map._tilesets.pushBack(tileset);
}

/// The folder in which images and tilesets are searched for.
std::string TMXReader::getFolder() const
{
    const std::string folder = StringUtils::folderOf(_map._tmxFileName);
    return folder.empty() && !_map._resources.empty() ? _map._resources + "/" : folder;
}

void TMXReader::leaveOut(const std::string& what)
{
    if (_leftOut.insert(what).second) log("%s: ignoring %s", _name.c_str(), what.c_str());
}

// ---- layers

TMXReader::Area TMXReader::readArea(const Element& chunk)
{
    const std::int64_t x = chunk.IntAttribute("x"), y = chunk.IntAttribute("y");
    return {x, y, x + chunk.IntAttribute("width"), y + chunk.IntAttribute("height")};
}

/// Enlarges the area until it contains all chunks in the element.
void TMXReader::uniteChunks(const Element& parent, Area& area)
{
    forEach(parent, nullptr, [&](const Element& element) {
        const std::string_view kind = element.Name();
        if (kind == "group" || kind == "layer" || kind == "data") uniteChunks(element, area);
        const Area chunk = kind == "chunk" ? readArea(element) : Area();
        if (chunk.isEmpty()) return;
        if (area.isEmpty()) area = chunk;
        area = {std::min(area.left, chunk.left), std::min(area.top, chunk.top), std::max(area.right, chunk.right),
            std::max(area.bottom, chunk.bottom)};
    });
}

TMXReader::Surroundings TMXReader::readSurroundings(const Element& element, const Surroundings& around)
{
    const Vec2 offset(element.FloatAttribute("offsetx"), element.FloatAttribute("offsety"));
    return {
        around.visible && element.BoolAttribute("visible", true),
        around.opacity * std::fmax(0.0f, std::fmin(element.FloatAttribute("opacity", 1), 1.0f)),
        around.offset + offset,
    };
}

/// Also reads the layers within groups.
void TMXReader::readLayers(const Element& parent, const Surroundings& around)
{
    forEach(parent, nullptr, [&](const Element& element) {
        const std::string_view kind = element.Name();
        const Surroundings own = readSurroundings(element, around);
        if (kind == "layer") readLayer(element, own);
        if (kind == "objectgroup") readObjectGroup(element, own);
        if (kind == "group") readLayers(element, own);
        if (kind == "imagelayer") return leaveOut("the image layer " + text(element, "name"));
        if (element.Attribute("tintcolor")) leaveOut("the tint of the layer " + text(element, "name"));
        if (element.FloatAttribute("parallaxx", 1) != 1 || element.FloatAttribute("parallaxy", 1) != 1)
            leaveOut("the parallax of the layer " + text(element, "name"));
    });
}

void TMXReader::readLayer(const Element& element, const Surroundings& own)
{
    constexpr std::size_t maxTiles = 16'000'000;   // for all layers of a map
    auto layer = makeRef<TMXLayerInfo>();
    layer->name = text(element, "name");
    layer->layerSize = _isInfinite ? _map._mapSize : readSize(element, "width", "height");
    layer->visible = own.visible;
    layer->opacity = std::uint8_t(255 * own.opacity);
    layer->offset = readPoint(element);
    layer->pixelOffset = own.offset;
    layer->setProperties(readProperties(element));

    const Size& size = layer->layerSize;
    const double count = std::fmax(0, size.width) * std::fmax(0, size.height);
    if (count > maxTiles - _tileCount) {
        log("%s: the layer %s with %.0f x %.0f tiles is too large", _name.c_str(), layer->name.c_str(), size.width,
            size.height);
    } else {
        _tileCount += std::size_t(count);
        layer->tiles = readTiles(element, size);
        constexpr std::uint32_t turned = 1u << 28;   // a flag for rotations by 120 degrees, only used in hexagonal maps
        if (std::ranges::any_of(layer->tiles, [](std::uint32_t tile) { return tile & turned; }))
            leaveOut("the tiles that are turned by 120 degrees in the layer " + layer->name);
    }
    _map._layers.pushBack(layer);
}

/// Returns a GID for each cell. Tiles that can't be read are 0.
std::vector<std::uint32_t> TMXReader::readTiles(const Element& layer, const Size& size) const
{
    const Area whole{0, 0, std::int64_t(std::fmax(0, size.width)), std::int64_t(std::fmax(0, size.height))};
    std::vector<std::uint32_t> tiles(whole.right * whole.bottom), chunkTiles;
    const auto* data = layer.FirstChildElement("data");
    std::size_t count = tiles.size(), read = 0;
    if (data && _isInfinite) {
        count = 0;
        forEach(*data, "chunk", [&](const Element& chunk) {
            const Area area = readArea(chunk);
            if (area.isEmpty()) return;
            const std::int64_t width = area.right - area.left, height = area.bottom - area.top;
            chunkTiles.assign(width * height, 0);
            count += chunkTiles.size();
            read += readEncoded(*data, chunk, chunkTiles);
            auto* target = &tiles[(area.top - _area.top) * whole.right + area.left - _area.left];
            for (std::int64_t row = 0; row < height; ++row)
                std::copy_n(&chunkTiles[row * width], width, target + row * whole.right);
        });
    } else if (data) {
        read = readEncoded(*data, *data, tiles);
    }
    if (read < count)
        log("%s: only %zu of %zu tiles of the layer %s can be read (encoding \"%s\", compression \"%s\")",
            _name.c_str(), read, count, text(layer, "name").c_str(), data ? text(*data, "encoding").c_str() : "",
            data ? text(*data, "compression").c_str() : "");
    return tiles;
}

// ---- objects

void TMXReader::readObjectGroup(const Element& element, const Surroundings& own)
{
    const auto toPixels = [&](const Vec2& tiles) {
        return Vec2(tiles.x * _map._tileSize.width, tiles.y * _map._tileSize.height);
    };
    const Vec2 position = toPixels(readPoint(element));
    auto group = makeRef<TMXObjectGroup>();
    group->setGroupName(text(element, "name"));
    group->setPositionOffset(own.offset + position - toPixels(Vec2(_area.left, _area.top)));
    group->setProperties(readProperties(element));
    ValueVector objects;
    forEach(element, "object", [&](const Element& object) {
        if (object.Attribute("template")) leaveOut("the templates of objects in the layer " + group->getGroupName());
        if (object.FloatAttribute("rotation") != 0)
            leaveOut("the rotation of objects in the layer " + group->getGroupName());
        objects.emplace_back(readObject(object, group->getPositionOffset(), position));
    });
    group->setObjects(std::move(objects));
    _map._objectGroups.pushBack(group);
}

/// Custom properties are in the same table as the standard ones, and override them. The points of shapes are relative
/// to the object. Old editors could move a layer by whole tiles: this offset is added to the points.
ValueMap TMXReader::readObject(const Element& element, const Vec2& groupOffset, const Vec2& pointOffset) const
{
    ValueMap object = readProperties(element, OfEqualNames::LAST);
    for (const char* name : {"name", "type", "gid"})
        if (const char* value = element.Attribute(name)) object.emplace(name, value);
    // Some versions of the editor use this name.
    if (const char* value = element.Attribute("class")) object.emplace("type", value);

    const float scale = View::scale;
    const Size size = readSize(element, "width", "height");
    const float mapHeight = _map._mapSize.height * _map._tileSize.height;
    object.emplace("x", (element.IntAttribute("x") + groupOffset.x) / scale);
    object.emplace("y", (mapHeight - element.IntAttribute("y") - groupOffset.y - size.height) / scale);
    object.emplace("width", size.width / scale);
    object.emplace("height", size.height / scale);

    const auto readShape = [&](const char* shape, const char* key) {
        const auto* child = element.FirstChildElement(shape);
        const std::string points = child ? text(*child, "points") : "";
        if (!points.empty()) object.emplace(key, readPoints(points, pointOffset));
    };
    readShape("polygon", "points");
    readShape("polyline", "polylinePoints");
    return object;
}

}
