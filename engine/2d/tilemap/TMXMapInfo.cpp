#include "engine/2d/tilemap/TMXMapInfo.h"

#include "engine/2d/tilemap/TMXReader.h"
#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"

namespace cc {

Rect TMXTilesetInfo::getRectForGID(std::uint32_t gid) const
{
    const float stepX = tileSize.width + spacing, stepY = tileSize.height + spacing;
    const auto tilesPerRow = stepX > 0 ? std::int64_t((imageSize.width - 2.0f * margin + spacing) / stepX) : 0;
    if (tilesPerRow < 1) return Rect::ZERO;
    // Wraps around for a GID below the first one, which gives a position outside of the image.
    const std::uint32_t index = (gid & kTMXFlippedMask) - firstGid;
    const Vec2 corner(margin + index % tilesPerRow * stepX, margin + index / tilesPerRow * stepY);
    return corner.y < imageSize.height ? Rect(corner, tileSize) : Rect::ZERO;
}

Value TMXObjectGroup::getProperty(const std::string& propertyName) const { return valueAt(_properties, propertyName); }

ValueMap TMXObjectGroup::getObject(const std::string& objectName) const
{
    for (const Value& object : _objects) {
        const ValueMap& values = object.asValueMap();
        const auto name = values.find("name");
        if (name != values.end() && name->second.asString() == objectName) return values;
    }
    return {};
}

TMXMapInfo* TMXMapInfo::create(const std::string& tmxFile)
{
    return cc::create<TMXMapInfo>([&](TMXMapInfo& map) { return map.initWithTMXFile(tmxFile); });
}

TMXMapInfo* TMXMapInfo::createWithXML(const std::string& tmxString, const std::string& resourcePath)
{
    return cc::create<TMXMapInfo>([&](TMXMapInfo& map) { return map.initWithXML(tmxString, resourcePath); });
}

bool TMXMapInfo::initWithTMXFile(const std::string& tmxFile)
{
    const std::string path = FileUtils::getInstance()->fullPathForFilename(tmxFile);
    *this = TMXMapInfo();
    _tmxFileName = path;
    return parseXMLFile(path);
}

bool TMXMapInfo::initWithXML(const std::string& tmxString, const std::string& resourcePath)
{
    *this = TMXMapInfo();
    _resources = resourcePath;
    return parseXMLString(tmxString);
}

bool TMXMapInfo::parseXMLFile(const std::string& xmlFilename) { return TMXReader(*this).readFile(xmlFilename); }

bool TMXMapInfo::parseXMLString(const std::string& xmlString) { return TMXReader(*this).read(xmlString, "a map"); }

}
