#include "engine/2d/tilemap/TMXTiledMap.h"
#include "engine/2d/grid/NodeGrid.h"
#include "engine/2d/tilemap/TMXLayer.h"
#include "engine/image/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/texture/TextureCache.h"
#include "tests/image/Pictures.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <bit>

using namespace cc;

namespace {

constexpr int tile = 8, height = 64;

class TMXTiledMapTest : public testing::Test {
protected:
    TMXTiledMapTest()
    {
        // Tiles that are red, green, blue and white, and one whose corners have these four colours.
        addSheet("/tiles", {"rr", "rr", "gg", "gg", "bb", "bb", "ww", "ww", "rg", "bw"});
        stage.director()->setProjection(Director::Projection::_2D);
    }
    void addSheet(const char* key, const std::vector<std::string>& halves)
    {
        constexpr int half = tile / 2;
        const int width = int(halves.size()) / 2 * tile;
        std::vector<std::uint8_t> pixels;
        for (int y = 0; y < tile; ++y)
            for (int x = 0; x < width; ++x) {
                const auto color = test::colorOf(halves[x / tile * 2 + y / half][x % tile / half]);
                pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
            }
        Image image;
        image.initWithRawData(pixels, width, tile, 8);
        TextureCache::getInstance()->addImage(&image, key);
    }
    TMXTiledMap* addMap(const std::string& content, const std::string& orientation = "orthogonal", int size = 8)
    {
        const std::string text = std::to_string(size);
        auto* map = TMXTiledMap::createWithXML("<map orientation='" + orientation + "' width='" + text + "' height='" +
                                                   text + "' tilewidth='8' tileheight='8'>" + content + "</map>",
            "");
        stage.scene()->removeAllChildren();
        stage.scene()->addChild(map);
        stage.step();
        return map;
    }
    static std::string tileset(int firstGid, const char* name = "tiles")
    {
        return "<tileset firstgid='" + std::to_string(firstGid) + "' name='" + name +
               "' tilewidth='8' tileheight='8'><image source='/tiles'/></tileset>";
    }
    static std::string layer(int width, int height, const std::string& tiles, const std::string& more = "")
    {
        return "<layer name='layer' width='" + std::to_string(width) + "' height='" + std::to_string(height) + "' " +
               more + "><data encoding='csv'>" + tiles + "</data></layer>";
    }
    /// The colour in the middle of the tile whose lower left corner is at this position.
    char look(float x, float y) const { return test::letterOf(stage.pixel(int(x) + tile / 2, int(y) + tile / 2)); }
    /// The colours in the corners of this tile: upper left, upper right, lower left, lower right.
    std::string lookAtCorners(float x, float y) const
    {
        std::string corners;
        for (const Vec2 corner : {Vec2(1, 6), Vec2(6, 6), Vec2(1, 1), Vec2(6, 1)})
            corners += test::letterOf(stage.pixel(int(x + corner.x), int(y + corner.y)));
        return corners;
    }

    test::Stage stage{64, height};
    test::LogLines log;
};

}

TEST_F(TMXTiledMapTest, PlacesTilesInEveryOrientation)
{
    struct {
        const char* orientation;
        Vec2 second, below;   // the positions of the tiles (1, 0) and (0, 1)
    } const cases[] = {
        {"orthogonal", {8, 56}, {0, 48}},
        {"isometric", {32, 52}, {24, 52}},
        {"hexagonal", {6, 52}, {0, 48}},
    };
    for (const auto& [orientation, second, below] : cases) {
        SCOPED_TRACE(orientation);
        auto* map = addMap(tileset(1) + layer(8, 8, "0,2,0,0,0,0,0,0,3"), orientation);
        auto* layer = map->getLayer("layer");
        EXPECT_EQ(second, layer->getPositionAt({1, 0}));
        EXPECT_EQ(below, layer->getPositionAt({0, 1}));
        EXPECT_EQ('g', look(second.x, second.y));
        EXPECT_EQ('b', look(below.x, below.y));
        EXPECT_EQ(Size(64, 64), map->getContentSize());
    }
}

TEST_F(TMXTiledMapTest, FlipsAndRotatesTiles)
{
    // A wide tile, with a red and a green half, stands upright.
    addMap("<tileset firstgid='1' tilewidth='16' tileheight='8'><image source='/tiles'/></tileset>" +
               layer(1, 1, std::to_string(1 | kTMXTileDiagonalFlag)),
        "orthogonal", 1);
    EXPECT_EQ('r', look(0, 8));
    EXPECT_EQ('g', look(0, 0));

    auto* map = addMap(tileset(1) + layer(8, 8, ""));
    auto* layer = map->getLayer("layer");
    struct {
        TMXTileFlags flags;
        const char* corners;
    } const cases[] = {
        {0, "rgbw"},
        {kTMXTileHorizontalFlag, "grwb"},
        {kTMXTileVerticalFlag, "bwrg"},
        {kTMXTileHorizontalFlag | kTMXTileVerticalFlag, "wbgr"},
        {kTMXTileDiagonalFlag, "rbgw"},
        {kTMXTileDiagonalFlag | kTMXTileHorizontalFlag, "brwg"},
        {kTMXTileDiagonalFlag | kTMXTileVerticalFlag, "gwrb"},
        {kTMXTileDiagonalFlag | kTMXTileHorizontalFlag | kTMXTileVerticalFlag, "wgbr"},
    };
    for (const auto& [flags, corners] : cases) {
        SCOPED_TRACE(flags >> 29);
        layer->setTileGID(5, {1, 1}, flags);
        TMXTileFlags found;
        EXPECT_EQ(5u, layer->getTileGIDAt({1, 1}, &found));
        EXPECT_EQ(flags, found);
        stage.step();
        EXPECT_EQ(corners, lookAtCorners(8, 48));
        ASSERT_TRUE(layer->getTileAt({1, 1}));   // from now on, the tile is a sprite
        stage.step();
        EXPECT_EQ(corners, lookAtCorners(8, 48));
        layer->removeTileAt({1, 1});
    }
    layer->setTileGID(5, {1, 1}, kTMXTileHorizontalFlag);
    auto* sprite = layer->getTileAt({1, 1});
    layer->setTileGID(5, {1, 1});
    stage.step();
    EXPECT_EQ("rgbw", lookAtCorners(8, 48));
    sprite->setPosition(0, 0);
    layer->setTileGID(1, {1, 1});   // changes the image of a sprite that was moved
    stage.step();
    EXPECT_EQ('r', look(0, 0));
    EXPECT_EQ('.', look(8, 48));
}

TEST_F(TMXTiledMapTest, ChangesTiles)
{
    auto* map = addMap(tileset(1) + layer(2, 2, "1,2,3,4"));
    auto* layer = map->getLayer("layer");
    for (const Vec2& outside : {Vec2(2, 0), Vec2(-0.5f, 0), Vec2(0, 2), Vec2(1e30f, 1e30f), Vec2(NAN, NAN)}) {
        layer->setTileGID(1, outside);
        layer->removeTileAt(outside);
        EXPECT_EQ(0u, layer->getTileGIDAt(outside));
        EXPECT_FALSE(layer->getTileAt(outside));
    }
    EXPECT_EQ(4u, layer->getTileGIDAt({1.5f, 1.9f}));
    layer->setTileGID(99, {1, 1});   // the texture has no such tile
    layer->removeTileAt({0, 1});
    stage.step();
    EXPECT_EQ('r', look(0, 8));
    EXPECT_EQ('.', look(0, 0));
    EXPECT_EQ('.', look(8, 0));

    // Removing a tile removes its sprite, and the other way round.
    auto* green = layer->getTileAt({1, 0});
    EXPECT_EQ(green, layer->getTileAt({1, 0}));
    layer->getTileAt({0, 0});
    EXPECT_EQ(2, layer->getChildrenCount());
    layer->removeTileAt({0, 0});
    EXPECT_EQ(1, layer->getChildrenCount());
    green->removeFromParent();
    EXPECT_EQ(0u, layer->getTileGIDAt({1, 0}));
    layer->setTileGID(3, {1, 0});
    layer->getTileAt({1, 0});
    layer->removeAllChildren();
    EXPECT_EQ(0u, layer->getTileGIDAt({1, 0}));

    layer->setTileGID(1, {0, 0});
    layer->releaseMap();
    EXPECT_EQ(0u, layer->getTileGIDAt({0, 0}));
    stage.step();
    EXPECT_EQ('r', look(0, 8));
}

TEST_F(TMXTiledMapTest, ShowsTheSameTilesOfAnotherTexture)
{
    auto* layer = addMap(tileset(1) + this->layer(1, 1, "2"), "orthogonal", 1)->getLayer("layer");
    EXPECT_EQ('g', look(0, 0));
    addSheet("/narrower", {"rr", "rr", "bb", "bb", "rr", "rr"});
    layer->setTexture(TextureCache::getInstance()->getTextureForKey("/narrower"));
    stage.step();
    EXPECT_EQ('b', look(0, 0));
}

TEST_F(TMXTiledMapTest, DrawsSpritesWhereTheirTilesWere)
{
    // Isometric tiles overlap: each tile hides parts of earlier ones.
    auto* map = addMap(tileset(1) + layer(2, 2, "1,2,3,4"), "isometric", 2);
    auto* layer = map->getLayer("layer");
    const auto lookAround = [&] {
        std::string letters;
        for (int y = 0; y < 16; ++y)
            for (int x = 0; x < 16; ++x) letters += test::letterOf(stage.pixel(x, y));
        return letters;
    };
    const std::string expected = lookAround();
    layer->getTileAt({1, 0});
    layer->getTileAt({0, 0});
    stage.step();
    EXPECT_EQ(expected, lookAround());
    EXPECT_EQ(1, stage.director()->getRenderer()->getDrawnBatches());
    layer->getTileAt({0, 0})->setLocalZOrder(100);
    stage.step();
    EXPECT_NE(expected, lookAround());
}

TEST_F(TMXTiledMapTest, HasNoGapsBetweenIsometricTilesWhenItIsEnlarged)
{
    const std::string rim = "ggrrrrgg";   // green stands for the ground between the tiles
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < tile * tile; ++i) {
        const Color4B color = test::colorOf(rim[i % tile]);
        pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
    }
    Image image;
    image.initWithRawData(pixels, tile, tile, 8);
    for (const auto& [orientation, expected] : {std::pair("orthogonal", "ggggrrrrrrrrgggg"),
             {"isometric", "gggrrrrrrrrrrggg"}, {"hexagonal", "gggrrrrrrrrrrggg"}}) {
        TextureCache::getInstance()->removeTextureForKey("/rim");
        TextureCache::getInstance()->addImage(&image, "/rim");
        auto* map = addMap(
            "<tileset firstgid='1' tilewidth='8' tileheight='8'><image source='/rim'/></tileset>" + layer(1, 1, "1"),
            orientation, 1);
        map->setScale(2);
        for (const bool isSprite : {false, true}) {
            SCOPED_TRACE(testing::Message() << orientation << " " << isSprite);
            if (isSprite) map->getLayer("layer")->getTileAt({0, 0});
            stage.step();
            std::string row;
            for (int x = 0; x < 16; ++x) row += test::letterOf(stage.pixel(x, 8));
            EXPECT_EQ(expected, row);
        }
    }
}

TEST_F(TMXTiledMapTest, FadesAndIsTintedAsAWhole)
{
    auto* map = addMap(tileset(1) + layer(2, 1, "4,4", "opacity='0.5' offsetx='8' offsety='-8'"), "orthogonal", 1);
    map->setCascadeOpacityEnabled(true);
    map->setCascadeColorEnabled(true);
    map->getLayer("layer")->getTileAt({0, 0});
    map->setOpacity(128);
    map->setColor({255, 0, 128});
    stage.step();
    const Color4B sprite = stage.pixel(12, 12), tile = stage.pixel(20, 12);
    EXPECT_EQ(sprite, tile);
    EXPECT_NEAR(64, tile.r, 1);
    EXPECT_EQ(0, tile.g);
    EXPECT_NEAR(32, tile.b, 1);
}

TEST_F(TMXTiledMapTest, DrawsOnlyVisibleTiles)
{
    constexpr int size = 1000;
    std::string tiles;
    for (int i = 0; i < size * size; ++i) tiles += "1,";
    for (const char* orientation : {"orthogonal", "isometric", "hexagonal"}) {
        SCOPED_TRACE(orientation);
        auto* map = addMap(tileset(1) + layer(size, size, tiles), orientation, size);
        map->setPosition(-4000, -4000);
        map->setRotation(0);
        stage.step();
        const auto drawn = stage.director()->getRenderer()->getDrawnVertices() / 6;
        EXPECT_LE(8 * 8, drawn);
        EXPECT_GE(700, drawn);
        for (int x = 0; x < 64; x += 4)
            for (int y = 0; y < 64; y += 4) ASSERT_EQ(Color4B::RED, stage.pixel(x, y)) << x << ", " << y;
    }
}

/// Transitions show maps in 3D and through grids.
TEST_F(TMXTiledMapTest, FindsVisibleTilesIn3DAndInGrids)
{
    stage.director()->setProjection(Director::Projection::_3D);
    constexpr int size = 100;
    std::string tiles;
    for (int i = 0; i < size * size; ++i) tiles += "1,";
    const std::string farAway = "><properties><property name='cc_vertexz' value='-20'/></properties";
    const auto putIntoGrid = [&](Node* map) {
        auto* grid = NodeGrid::create();
        grid->setGrid(Grid3D::create({1, 1}));
        grid->getGrid()->setActive(true);
        grid->setTarget(map);
        stage.scene()->removeAllChildren();
        stage.scene()->addChild(grid);
    };
    const struct {
        const char* what;
        std::string more;
        std::function<void(Node*)> change;
    } cases[] = {
        {"far away", farAway, [](Node*) {}},
        {"turned", "",
            [&](Node*) {
                stage.scene()->setRotation3D({0, 10, 0});
            }},
        {"in a grid", "", putIntoGrid},
    };
    for (auto& [what, more, change] : cases) {
        SCOPED_TRACE(what);
        auto* map = addMap(tileset(1) + layer(size, size, tiles, more), "orthogonal", size);
        map->setPosition(-400, -400);
        change(map);
        stage.step();
        EXPECT_GE(700, stage.director()->getRenderer()->getDrawnVertices() / 6);
        for (const int x : {0, 63})
            for (const int y : {0, 63}) EXPECT_EQ(Color4B::RED, stage.pixel(x, y)) << x << ", " << y;
    }
}

TEST_F(TMXTiledMapTest, HasANodeForEachVisibleLayer)
{
    auto* map = addMap(tileset(1, "low") + tileset(101, "high") +
                       "<properties><property name='a' value='b'/></properties><objectgroup name='group'/>" +
                       layer(1, 1, "100") + layer(1, 1, "1", "visible='0'") + layer(2, 1, "100,101") +
                       layer(1, 1, "0", "opacity='0.5' x='1' y='-1'"));
    ASSERT_EQ(3, map->getChildrenCount());
    EXPECT_EQ(map->getChildByTag(0), map->getLayer("layer"));
    const auto layerAt = [&](int i) { return static_cast<TMXLayer*>(map->getChildren()[i]); };
    EXPECT_EQ("low", layerAt(0)->getTileSet()->name);
    EXPECT_EQ("high", layerAt(1)->getTileSet()->name);
    EXPECT_EQ("low", layerAt(2)->getTileSet()->name);
    EXPECT_EQ(2, layerAt(2)->getTag());
    EXPECT_EQ(1u, log.lines.size());   // about the tile 100, which the layer can't show

    layerAt(2)->setTileGID(4, {0, 0});   // scripts can fill an empty layer
    stage.step();
    EXPECT_NEAR(127, stage.pixel(12, 12).r, 1);

    EXPECT_EQ("b", map->getProperty("a").asString());
    EXPECT_TRUE(map->getProperty("c").isNull());
    EXPECT_TRUE(map->getPropertiesForGID(1).isNull());
    EXPECT_TRUE(map->getObjectGroup("group"));
    EXPECT_FALSE(map->getObjectGroup("layer"));
    EXPECT_FALSE(map->getLayer("group"));
}

TEST_F(TMXTiledMapTest, WorksWithoutImages)
{
    for (const char* tileset : {"", "<tileset firstgid='1'/>",
             "<tileset firstgid='1' tilewidth='8' tileheight='8'><image source='missing.png'/></tileset>",
             "<tileset firstgid='1' tilewidth='800' tileheight='800'><image source='/tiles'/></tileset>",
             "<tileset firstgid='1' tilewidth='8' spacing='-8'><image source='/tiles'/></tileset>"}) {
        SCOPED_TRACE(tileset);
        auto* layer = addMap(tileset + this->layer(2, 2, "1,2,3,4"))->getLayer("layer");
        EXPECT_EQ(4u, layer->getTileGIDAt({1, 1}));
        layer->getTileAt({0, 1});
        stage.step();
        EXPECT_EQ(0, stage.director()->getRenderer()->getDrawnVertices() / 6 / 2);
    }
}

TEST_F(TMXTiledMapTest, SortsByDepth)
{
    const auto layer = [](const char* tiles, const std::string& vertexZ) {
        return "<layer width='2' height='2'><properties><property name='cc_vertexz' value='" + vertexZ +
               "'/><property name='cc_alpha_func' value='0.5'/></properties><data encoding='csv'>" + tiles +
               "</data></layer>";
    };
    auto* map = addMap(tileset(1) + layer("1,1,1,1", "automatic") + layer("2,2,2,2", "-2"));
    const auto depthAt = [&](int layer, const Vec2& coordinate) {
        return static_cast<TMXLayer*>(map->getChildren()[layer])->getTileAt(coordinate)->getPositionZ();
    };
    EXPECT_EQ(-2, depthAt(0, {0, 0}));
    EXPECT_EQ(-1, depthAt(0, {1, 1}));
    EXPECT_EQ(-2, depthAt(1, {1, 1}));

    stage.director()->setDepthTest(true);
    stage.step();
    // For sprites and plain tiles; the green layer is drawn later, but is behind the lower row of the red one.
    for (int x : {0, 8}) {
        EXPECT_EQ('g', look(x, 8));
        EXPECT_EQ('r', look(x, 0));
    }
}
