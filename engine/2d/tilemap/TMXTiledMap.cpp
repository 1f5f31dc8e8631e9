#include "engine/2d/tilemap/TMXTiledMap.h"

#include "engine/2d/tilemap/TMXLayer.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"

namespace cc {

namespace {

/// A layer shows the tiles of a single tileset: the last one that it uses. An empty layer gets the first tileset, so
/// that scripts can fill it.
TMXTilesetInfo* tilesetForLayer(const TMXLayerInfo& layer, const TMXMapInfo& map)
{
    std::uint32_t lowest = kTMXFlippedMask, highest = 0;
    for (const std::uint32_t tile : layer.tiles) {
        const std::uint32_t gid = tile & kTMXFlippedMask;
        if (gid == 0) continue;
        lowest = std::min(lowest, gid);
        highest = std::max(highest, gid);
    }
    const auto& tilesets = map.getTilesets();
    const auto found = std::find_if(
        tilesets.rbegin(), tilesets.rend(), [&](const auto* tileset) { return tileset->firstGid <= highest; });
    if (found == tilesets.rend()) return tilesets.empty() ? nullptr : tilesets.front();
    if (lowest < (*found)->firstGid)
        log("the layer %s shows only the tiles of the tileset %s", layer.name.c_str(), (*found)->name.c_str());
    return *found;
}

}

TMXTiledMap* TMXTiledMap::create(const std::string& tmxFile)
{
    return cc::create<TMXTiledMap>([&](TMXTiledMap& map) { return map.initWithTMXFile(tmxFile); });
}

TMXTiledMap* TMXTiledMap::createWithXML(const std::string& tmxString, const std::string& resourcePath)
{
    return cc::create<TMXTiledMap>([&](TMXTiledMap& map) { return map.initWithXML(tmxString, resourcePath); });
}

bool TMXTiledMap::initWithTMXFile(const std::string& tmxFile) { return buildWithMapInfo(TMXMapInfo::create(tmxFile)); }

bool TMXTiledMap::initWithXML(const std::string& tmxString, const std::string& resourcePath)
{
    return buildWithMapInfo(TMXMapInfo::createWithXML(tmxString, resourcePath));
}

bool TMXTiledMap::buildWithMapInfo(TMXMapInfo* mapInfo)
{
    if (!mapInfo) return false;
    _mapSize = mapInfo->getMapSize();
    _tileSize = mapInfo->getTileSize();
    _mapOrientation = mapInfo->getOrientation();
    _objectGroups = mapInfo->getObjectGroups();
    _properties = mapInfo->getProperties();
    _tileProperties = mapInfo->getTileProperties();

    Size size;
    int number = 0;
    for (TMXLayerInfo* layerInfo : mapInfo->getLayers()) {
        if (!layerInfo->visible) continue;
        auto* layer = TMXLayer::create(tilesetForLayer(*layerInfo, *mapInfo), layerInfo, mapInfo);
        layer->setupTiles();
        addChild(layer, number, number);
        ++number;
        size = {
            std::max(size.width, layer->getContentSize().width), std::max(size.height, layer->getContentSize().height)};
    }
    setContentSize(size);
    return true;
}

std::string TMXTiledMap::getDescription() const
{
    return StringUtils::format("<TMXTiledMap | Tag = %d, Layers = %td", _tag, _children.size());
}

TMXLayer* TMXTiledMap::getLayer(const std::string& layerName) const
{
    for (Node* child : _children) {
        auto* layer = dynamic_cast<TMXLayer*>(child);
        if (layer && layer->getLayerName() == layerName) return layer;
    }
    return nullptr;
}

TMXObjectGroup* TMXTiledMap::getObjectGroup(const std::string& groupName) const
{
    for (TMXObjectGroup* group : _objectGroups)
        if (group->getGroupName() == groupName) return group;
    return nullptr;
}

Value TMXTiledMap::getProperty(const std::string& propertyName) const { return valueAt(_properties, propertyName); }

Value TMXTiledMap::getPropertiesForGID(int gid) const { return valueAt(_tileProperties, gid); }

}
