#include "engine/2d/tilemap/TMXMapInfo.h"
#include "engine/file/FileUtils.h"
#include "tests/image/Pictures.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class TMXMapInfoTest : public testing::Test {
protected:
    /// Reads a map of 3 x 2 tiles.
    TMXMapInfo* read(const std::string& content, const std::string& resources = "")
    {
        return TMXMapInfo::createWithXML(
            R"(<map orientation="isometric" width="3" height="2" tilewidth="32" tileheight="16">)" + content + "</map>",
            resources);
    }
    std::vector<std::uint32_t> readTiles(const std::string& data)
    {
        return read("<layer width='3' height='2'>" + data + "</layer>")->getLayers().front()->tiles;
    }

    test::Stage stage{64, 64};
    test::LogLines log;
};

}

TEST_F(TMXMapInfoTest, ReadsTilesInEveryEncoding)
{
    const std::vector<std::uint32_t> tiles{1, 2, 3, 0, 0x80000001, 2};
    for (const char* data : {
             "<data><tile gid='1'/><tile gid='2'/><tile gid='3'/><tile/><tile gid='2147483649'/><tile gid='2'/></data>",
             "<data encoding='csv'>\n1,2,3,\n0,2147483649,2\n</data>",
             "<data encoding='base64'>\n  AQAAAAIAAAADAAAAAAAAAAEAAIACAAAA\n</data>",
             "<data encoding='base64' compression='gzip'>H4sIAAAAAAACA2NkYGBgAmJmBghgZGBoAPEB/hWnFhgAAAA=</data>",
             "<data encoding='base64' compression='zlib'>eJxjZGBgYAJiZgYIYGRgaADxAQMYAIo=</data>",
         })
        EXPECT_EQ(tiles, readTiles(data)) << data;
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(TMXMapInfoTest, SkipsDamagedTiles)
{
    const std::vector<std::uint32_t> none(6);
    for (const char* data : {"", "<data/>", "<data encoding='csv'>x</data>", "<data encoding='base64'>!!!</data>",
             "<data encoding='base64' compression='zstd'>AQAAAAIAAAADAAAAAAAAAAEAAIACAAAA</data>",
             "<data encoding='base64' compression='zlib'>AQAAAAIAAAADAAAAAAAAAAEAAIACAAAA</data>",
             "<data encoding='other'>1,2,3</data>"}) {
        log.lines.clear();
        EXPECT_EQ(none, readTiles(data)) << data;
        EXPECT_EQ(1u, log.lines.size()) << data;
    }
    EXPECT_EQ((std::vector<std::uint32_t>{7, 8, 0, 0, 0, 0}), readTiles("<data encoding='csv'>7,8</data>"));
    EXPECT_EQ((std::vector<std::uint32_t>{1, 2, 3, 4, 5, 6}), readTiles("<data encoding='csv'>1,2,3,4,5,6,7</data>"));

    log.lines.clear();
    for (const char* size : {"width='60000' height='60000'", "width='2147483647' height='2147483647'",
             "width='-1' height='5'", "width='x'", ""}) {
        const auto* map = read("<layer " + std::string(size) + "/>");
        EXPECT_TRUE(map->getLayers().front()->tiles.empty()) << size;
    }
    EXPECT_EQ(2u, log.lines.size());

    log.lines.clear();
    read("<tileset name='trees'><tile id='0'><image source='oak.png'/></tile></tileset>");
    ASSERT_EQ(1u, log.lines.size());
    EXPECT_NE(std::string::npos, log.lines[0].find("trees"));
}

TEST_F(TMXMapInfoTest, AssignsPropertiesToTheirElements)
{
    const auto* map = read(R"(
        <properties><property name="a" value="map"/><property name="a" value="again"/></properties>
        <tileset firstgid="1" name="ground" tilewidth="8" tileheight="8" spacing="1" margin="2">
            <properties><property name="b" value="tileset"/></properties>
            <image source="ground.png"/>
            <tile id="2"><properties><property name="a" value="tile"/></properties></tile>
        </tileset>
        <layer name="floor" width="1" height="1" visible="0" opacity="0.5" x="1">
            <properties><property name="a" value="layer"/></properties>
            <data encoding="csv">1</data>
        </layer>
        <object/><tile/><data/><property name="b"/>
        <objectgroup name="things" x="1" y="1">
            <properties><property name="a" value="group"/></properties>
            <object name="door" x="8.7" y="4" width="6" height="2" gid="5"/>
            <object type="way"><polyline points="0,0 10,5 7"/>
                <properties><property name="type" value="road"/></properties></object>
        </objectgroup>)",
        "maps");
    EXPECT_EQ(TMXOrientationIso, map->getOrientation());
    EXPECT_EQ(Size(3, 2), map->getMapSize());
    ASSERT_EQ(1u, map->getProperties().size());
    EXPECT_EQ("map", map->getProperties().at("a").asString());
    EXPECT_EQ("tile", map->getTileProperties().at(3).asValueMap().at("a").asString());

    auto* tileset = map->getTilesets().front();
    EXPECT_EQ("maps/ground.png", tileset->sourceImage);
    EXPECT_EQ(Rect::ZERO, tileset->getRectForGID(1));   // the image isn't loaded yet
    tileset->imageSize = Size(30, 30);
    EXPECT_EQ(Rect(2, 2, 8, 8), tileset->getRectForGID(1));
    EXPECT_EQ(Rect(11, 11, 8, 8), tileset->getRectForGID(5 | kTMXTileDiagonalFlag));
    for (const std::uint32_t gid : {0u, 100u, 0xFFFFFFFFu}) EXPECT_EQ(Rect::ZERO, tileset->getRectForGID(gid));

    const auto* layer = map->getLayers().front();
    EXPECT_FALSE(layer->visible);
    EXPECT_EQ(127, layer->opacity);
    EXPECT_EQ("layer", layer->getProperties().at("a").asString());

    const auto* group = map->getObjectGroups().front();
    EXPECT_EQ(Vec2(32, 16), group->getPositionOffset());
    EXPECT_EQ("group", group->getProperty("a").asString());
    EXPECT_TRUE(group->getProperty("b").isNull());
    const ValueMap door = group->getObject("door"), road = group->getObjects()[1].asValueMap();
    EXPECT_EQ(8 + 32, door.at("x").asFloat());
    EXPECT_EQ(2 * 16 - 4 - 16 - 2, door.at("y").asFloat());
    EXPECT_EQ("5", door.at("gid").asString());
    EXPECT_FALSE(road.contains("gid"));
    EXPECT_EQ("road", road.at("type").asString());
    const ValueVector& points = road.at("polylinePoints").asValueVector();
    ASSERT_EQ(3u, points.size());
    EXPECT_EQ(10 + 32, points[1].asValueMap().at("x").asInt());
    EXPECT_EQ(5 + 16, points[1].asValueMap().at("y").asInt());
    EXPECT_FALSE(points[2].asValueMap().contains("y"));
    EXPECT_TRUE(group->getObject("window").empty());
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(TMXMapInfoTest, LogsIgnoredFeatures)
{
    const auto* map = read(R"(
        <tileset name="grass" tilewidth="8"><tileoffset x="3"/><image source="grass.png" trans="ff00ff"/>
            <tile id="0"><animation/></tile><tile id="1"><animation/></tile>
        </tileset>
        <group name="far" tintcolor="#ff8000" parallaxx="0.5"><imagelayer name="sky" tintcolor="#0080ff"/></group>
        <layer name="floor" width="2" height="1"><data encoding="csv">268435457,268435458</data></layer>
        <objectgroup name="things">
            <object template="door.tx"/><object template="door.tx"/><object class="way" rotation="45"/>
        </objectgroup>)");
    std::string lines;
    for (const std::string& line : log.lines) lines += line + "\n";
    for (const char* feature :
        {"offset of the tileset grass", "transparent colour of the tileset grass", "tint of the layer far",
            "image layer sky", "120 degrees in the layer floor", "templates of objects in the layer things",
            "animations of the tileset grass", "parallax of the layer far", "rotation of objects in the layer things"})
        EXPECT_NE(std::string::npos, lines.find(feature)) << feature;
    EXPECT_EQ(9u, log.lines.size()) << lines;
    EXPECT_EQ("way", map->getObjectGroups().front()->getObjects().back().asValueMap().at("type").asString());
}

TEST_F(TMXMapInfoTest, GroupsApplyToTheirLayers)
{
    const auto* map = read(R"(
        <group visible="0"><layer name="hidden"/></group>
        <group opacity="0.5" offsetx="10" offsety="3"><group offsetx="2">
            <layer opacity="0.5" offsety="1"><properties><property name="text">one
two</property></properties></layer>
            <objectgroup offsetx="1"><object x="4" y="2" width="1" height="1"/></objectgroup>
        </group></group>)");
    EXPECT_FALSE(map->getLayers()[0]->visible);
    const auto* layer = map->getLayers()[1];
    EXPECT_TRUE(layer->visible);
    EXPECT_EQ(63, layer->opacity);
    EXPECT_EQ(Vec2(12, 4), layer->pixelOffset);
    EXPECT_EQ("one\ntwo", layer->getProperties().at("text").asString());
    const ValueMap object = map->getObjectGroups().front()->getObjects().front().asValueMap();
    EXPECT_EQ(4 + 13, object.at("x").asFloat());
    EXPECT_EQ(2 * 16 - 2 - 3 - 1, object.at("y").asFloat());
}

/// Each layer covers the area of all chunks of the map, so that the cells of all layers match.
TEST_F(TMXMapInfoTest, AnInfiniteMapCoversItsChunks)
{
    const auto readInfinite = [](const std::string& content) {
        return TMXMapInfo::createWithXML(
            "<map infinite='1' width='9' height='9' tilewidth='8' tileheight='8'>" + content +
                "<objectgroup offsetx='1'><object x='-1' y='0'><polyline points='3,4'/></object></objectgroup></map>",
            "");
    };
    const auto* map = readInfinite(R"(
        <layer width="9" height="9"><data encoding="csv"><chunk x="-1" y="-2" width="2" height="2">1,2,3,4</chunk>
            <chunk x="1" y="-1" width="1" height="1">5</chunk></data></layer>
        <group><layer><data encoding="base64"><chunk x="0" y="0" width="1" height="1">BgAAAA==</chunk></data></layer></group>
        <layer><data/></layer>)");
    EXPECT_EQ(Size(3, 3), map->getMapSize());
    EXPECT_EQ((std::vector<std::uint32_t>{1, 2, 0, 3, 4, 5, 0, 0, 0}), map->getLayers()[0]->tiles);
    EXPECT_EQ((std::vector<std::uint32_t>{0, 0, 0, 0, 0, 0, 0, 6, 0}), map->getLayers()[1]->tiles);
    EXPECT_EQ(std::vector<std::uint32_t>(9), map->getLayers()[2]->tiles);
    const ValueMap object = map->getObjectGroups().front()->getObjects().front().asValueMap();
    const auto placeOf = [](const ValueMap& map) { return Vec2(map.at("x").asFloat(), map.at("y").asFloat()); };
    EXPECT_EQ(Vec2(8, 8), placeOf(object));
    // Relative to the object.
    EXPECT_EQ(Vec2(3, 4), placeOf(object.at("polylinePoints").asValueVector()[0].asValueMap()));
    EXPECT_TRUE(log.lines.empty());

    for (const char* chunk : {"<chunk x='2147483647' y='0' width='2147483647' height='2147483647'/>",
             "<chunk x='-2147483648' y='0' width='1' height='1'/><chunk x='2147483647' y='0' width='1' height='1'/>",
             "<chunk width='2' height='2'>1,2</chunk>"}) {
        log.lines.clear();
        readInfinite("<layer><data encoding='csv'>" + std::string(chunk) + "</data></layer>");
        EXPECT_EQ(1u, log.lines.size()) << chunk;
    }
    EXPECT_EQ(Size::ZERO, readInfinite("<layer><data><chunk width='-5' height='1'/></data></layer>")->getMapSize());
}

TEST_F(TMXMapInfoTest, LogsUnsupportedOrientations)
{
    const std::pair<const char*, std::size_t> cases[]{{"", 0}, {"orientation='orthogonal'", 0},
        {"orientation='hexagonal'", 0}, {"orientation='hexagonal' staggeraxis='x' staggerindex='odd'", 0},
        {"orientation='hexagonal' staggeraxis='y'", 1}, {"orientation='hexagonal' staggerindex='even'", 1},
        {"orientation='hexagonal' tilewidth='64' hexsidelength='32'", 0},
        {"orientation='hexagonal' tilewidth='64' hexsidelength='20'", 1},
        {"orientation='staggered'", 1}};
    for (const auto& [attributes, lines] : cases) {
        log.lines.clear();
        TMXMapInfo::createWithXML("<map " + std::string(attributes) + "/>", "");
        EXPECT_EQ(lines, log.lines.size()) << attributes;
    }
}

TEST_F(TMXMapInfoTest, ReadsExternalTilesets)
{
    TemporaryFolder folder;
    folder.write("maps/map.tmx", R"(<map><tileset firstgid="5" source="../sets/tiles.tsx"/>
        <tileset firstgid="9" source="none.tsx"/><tileset firstgid="20" name="own"><image source="a.png"/></tileset></map>)");
    folder.write("maps/beside_map.png", "");
    folder.write("sets/beside_tileset.png", "");
    for (const char* picture : {"beside_map.png", "beside_tileset.png"}) {
        // The tileset names itself as its source, which must be ignored.
        folder.write("sets/tiles.tsx", "<tileset source='tiles.tsx' firstgid='1' name='other'><image source='" +
                                           std::string(picture) + "'/></tileset>");
        log.lines.clear();
        const auto* map = TMXMapInfo::create(folder / "maps/map.tmx");
        ASSERT_EQ(2, map->getTilesets().size());
        EXPECT_EQ(5u, map->getTilesets()[0]->firstGid);
        EXPECT_TRUE(std::filesystem::exists(map->getTilesets()[0]->sourceImage)) << map->getTilesets()[0]->sourceImage;
        EXPECT_EQ(20u, map->getTilesets()[1]->firstGid);
        EXPECT_EQ(1u, log.lines.size());
    }
    EXPECT_EQ("a.png", read("<tileset><image source='a.png'/></tileset>")->getTilesets().front()->sourceImage);
}

TEST_F(TMXMapInfoTest, RejectsInvalidMaps)
{
    for (const char* xml : {"", "no map", "<map>", "<plist/>", "<!-- -->"}) {
        log.lines.clear();
        EXPECT_FALSE(TMXMapInfo::createWithXML(xml, "")) << xml;
        EXPECT_EQ(1u, log.lines.size()) << xml;
    }
    log.lines.clear();
    EXPECT_FALSE(TMXMapInfo::create("missing.tmx"));
    EXPECT_EQ(1u, log.lines.size());
}
