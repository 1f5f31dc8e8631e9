#include "engine/3d/sprite/Sprite3D.h"
#include "engine/file/FileUtils.h"
#include "engine/image/Image.h"
#include "engine/scene/node/LayerColor.h"
#include "tests/image/Pictures.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace {

using namespace cc;

const std::string square = "v -9 -9 0\nv 9 -9 0\nv 9 9 0\nv -9 9 0\nvt 0 0\nvt 1 0\nvt 1 1\nvt 0 1\nvn 0 0 1\n";

class Sprite3DTest : public testing::Test {
protected:
    Sprite3DTest()
    {
        FileUtils::getInstance()->setSearchPaths({folder.path()});
        folder.write("models/flag.mtl", "newmtl flag\nmap_Kd flag.png");
        const Color4B column[]{Color4B::RED, Color4B::RED, Color4B::BLUE, Color4B::BLUE};
        Image flag;
        flag.initWithRawData({&column[0].r, sizeof column}, 1, 4, 8, false);
        flag.saveToFile(folder / "models/flag.png", false);
    }

    Sprite3D* show(const std::string& name, const std::string& faces, float x)
    {
        folder.write("models/" + name, "mtllib flag.mtl\n" + square + faces);
        auto* sprite = Sprite3D::create("models/" + name);
        sprite->setPosition(x, 50);
        stage.scene()->addChild(sprite);
        return sprite;
    }

    test::Stage stage{100, 100};
    TemporaryFolder folder;
};

TEST_F(Sprite3DTest, DrawsModelsWithAnyVertexAttributes)
{
    show("plain.obj", "f 1 2 3 4", 10)->setColor(Color3B::GREEN);
    show("textured.obj", "usemtl flag\nf 1/1 2/2 3/3 4/4", 30);
    show("full.obj", "usemtl flag\nf 1/1/1 2/2/1 3/3/1 4/4/1", 50)->getMesh()->restore();
    show("bare.obj", "f 1/1 2/2 3/3 4/4", 70);
    show("faint.obj", "f 1//1 2//1 3//1 4//1", 90)->setOpacity(51);
    stage.step();
    EXPECT_EQ(Color4B::GREEN, stage.pixel(10, 50));
    for (int x : {30, 50}) {
        EXPECT_EQ(Color4B::RED, stage.pixel(x, 56));
        EXPECT_EQ(Color4B::BLUE, stage.pixel(x, 44));
    }
    EXPECT_EQ(Color4B::WHITE, stage.pixel(70, 56));
    EXPECT_NEAR(51, stage.pixel(90, 50).g, 1);
}

TEST_F(Sprite3DTest, HidesBackFacesAndModelsBehindOthers)
{
    show("front.obj", "f 1 2 3 4", 50)->setColor(Color3B::GREEN);
    auto* behind = show("behind.obj", "f 1 2 3 4", 55);
    behind->setPositionZ(-5);
    behind->setGlobalZOrder(1);
    show("away.obj", "f 4 3 2 1", 20);
    stage.step();
    EXPECT_EQ(Color4B::GREEN, stage.pixel(52, 50));
    EXPECT_EQ(Color4B::WHITE, stage.pixel(61, 50));
    EXPECT_EQ(Color3B::BLACK, Color3B(stage.pixel(20, 50)));
}

TEST_F(Sprite3DTest, DrawsLaterAndFlippedModelsOnTop)
{
    show("first.obj", "f 1 2 3 4", 50)->setColor(Color3B::GREEN);
    auto* flipped = show("second.obj", "f 1 2 3 4", 50);
    flipped->setScaleX(-1);
    flipped->setOpacity(51);
    stage.step();
    EXPECT_NEAR(51, stage.pixel(50, 50).r, 1);
    EXPECT_EQ(255, stage.pixel(50, 50).g);
}

TEST_F(Sprite3DTest, BlendsTransparentTexturesWithoutDarkening)
{
    const Color4B haze(255, 255, 255, 128);
    Image image;
    image.initWithRawData({&haze.r, sizeof haze}, 1, 1, 8, false);
    image.saveToFile(folder / "haze.png", false);
    stage.scene()->addChild(LayerColor::create(Color4B::WHITE));
    auto* sprite = show("hazy.obj", "f 1/1 2/2 3/3 4/4", 50);
    sprite->setTexture("haze.png");
    for (int opacity : {255, 128, 0}) {
        sprite->setOpacity(opacity);
        stage.step();
        EXPECT_NEAR(255, stage.pixel(50, 50).r, 1) << opacity;
    }
}

TEST_F(Sprite3DTest, LoadsEachModelOnce)
{
    auto* first = show("a.obj", "usemtl flag\nf 1/1 2/2 3/3", 0);
    folder.write("models/a.obj", "");
    auto* second = Sprite3D::create(folder / "models/a.obj", "missing.png");
    EXPECT_EQ(first->getMesh(), second->getMesh());
    EXPECT_EQ(first->getTexture(), second->getTexture());
}

TEST_F(Sprite3DTest, LogsOneLineForAnInvalidModel)
{
    folder.write("loud.OBJ", square + "f 1 2 3");
    folder.write("faceless.obj", square);
    folder.write("damaged.obj", square + "f 1 2 9");
    for (const char* name : {"", "missing.obj", "loud.OBJ", "faceless.obj", "damaged.obj"}) {
        const test::LogLines log;
        EXPECT_FALSE(Sprite3D::create(name)) << name;
        EXPECT_EQ(1u, log.lines.size()) << name;
    }
}

}
