#include "engine/2d/tilemap/TileMapAtlas.h"
#include "engine/image/Image.h"
#include "engine/renderer/Renderer.h"
#include "tests/image/Pictures.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class TileMapAtlasTest : public testing::Test {
protected:
    TileMapAtlasTest()
    {
        // Tiles of 8 x 8 pixels: black and red in the upper row, green and blue in the lower one.
        std::vector<std::uint8_t> sheet;
        for (int y = 0; y < 16; ++y)
            for (int x = 0; x < 16; ++x) {
                const auto color = test::colorOf(".rgb"[y / 8 * 2 + x / 8]);
                sheet.insert(sheet.end(), {color.r, color.g, color.b, color.a});
            }
        Image image;
        image.initWithRawData(sheet, 16, 16, 8);
        image.saveToFile(folder / "tiles.png");
    }
    /// Creates a map of 4 x 4 cells. The numbers are the red values, with the bottom row first.
    TileMapAtlas* makeMap(std::initializer_list<std::uint8_t> tiles, int bits = 24)
    {
        test::FileMaker file;
        file.bytes({0, 0, 2}).zeros(9).bytes({4, 0, 4, 0, std::uint8_t(bits), 0});
        for (const std::uint8_t tile : tiles) {
            if (bits >= 24) file.bytes({30, 20});   // blue and green values
            file.bytes({tile});
            if (bits == 32) file.bytes({255});
        }
        folder.write("map.tga", {file.file.begin(), file.file.end()});
        return TileMapAtlas::create(folder / "tiles.png", folder / "map.tga", 8, 8);
    }

    TemporaryFolder folder;
    test::Stage stage{64, 64};
    test::LogLines log;
};

}

TEST_F(TileMapAtlasTest, ShowsItsTiles)
{
    for (int bits : {24, 32}) {
        auto* map = makeMap({0, 0, 1, 0, 0, 0, 0, 0, 0, 3, 0, 0, 0, 0, 0, 200}, bits);
        stage.scene()->removeAllChildren();
        stage.scene()->addChild(map);
        stage.step();
        const auto look = [&](int x, int y) { return test::letterOf(stage.pixel(x * 8 + 4, y * 8 + 4)); };
        EXPECT_EQ(Size(32, 32), map->getContentSize());
        EXPECT_EQ('r', look(2, 0));
        EXPECT_EQ('b', look(1, 2));
        EXPECT_EQ(2, map->getQuadsToDraw());   // the texture has no tile 200
        EXPECT_EQ(Color3B(3, 20, 30), map->getTileAt({1.5f, 2}));

        map->setTile({2, 0, 0}, {2, 0});
        map->setTile({2, 0, 0}, {0, 0});   // has no effect, because there is no tile
        map->setTile({0, 0, 0}, {1, 2});
        for (const Vec2& outside : {Vec2(4, 0), Vec2(0, -1), Vec2(NAN, 0)}) {
            map->setTile({2, 0, 0}, outside);
            EXPECT_EQ(Color3B::BLACK, map->getTileAt(outside));
        }
        map->setColor({255, 127, 255});
        stage.step();
        EXPECT_EQ(127, stage.pixel(20, 4).g);
        EXPECT_EQ('.', look(0, 0));
        EXPECT_EQ('.', look(1, 2));

        map->releaseMap();
        EXPECT_EQ(Color3B::BLACK, map->getTileAt({2, 0}));
        stage.step();
        EXPECT_EQ(127, stage.pixel(20, 4).g);
    }
}

TEST_F(TileMapAtlasTest, RejectsInvalidMaps)
{
    EXPECT_FALSE(makeMap({0, 1}));
    EXPECT_FALSE(makeMap({1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}, 8));
    EXPECT_FALSE(TileMapAtlas::create(folder / "tiles.png", "missing.tga", 8, 8));
    EXPECT_EQ(3u, log.lines.size());
    makeMap({1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1});
    EXPECT_FALSE(TileMapAtlas::create("missing.png", folder / "map.tga", 8, 8));
    EXPECT_FALSE(TileMapAtlas::create(folder / "tiles.png", folder / "map.tga", 0, 8));
    if (auto* large = TileMapAtlas::create(folder / "tiles.png", folder / "map.tga", 800, 800)) large->visit();

    // If a map can't be loaded again, it stays as it was.
    auto* small = makeMap({1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    makeMap({1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1});
    EXPECT_FALSE(small->initWithTileFile("missing.png", folder / "map.tga", 8, 8));
    small->updateAtlasValues();
    EXPECT_EQ(1, small->getQuadsToDraw());
}
