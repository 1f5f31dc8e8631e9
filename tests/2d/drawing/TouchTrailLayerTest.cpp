#include "engine/2d/drawing/TouchTrailLayer.h"

#include "engine/image/Image.h"
#include "engine/renderer/texture/TextureCache.h"
#include "tests/image/Pictures.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class TouchTrailLayerTest : public testing::Test {
protected:
    TouchTrailLayerTest()
    {
        const std::vector<std::uint8_t> white(4, 255);
        Image image;
        image.initWithRawData(white, 1, 1, 8);
        TextureCache::getInstance()->addImage(&image, "/white");
    }
    TouchTrailLayer* addLayer(float stepTime = 1 / 120.0f, bool autoDim = true)
    {
        auto* layer = TouchTrailLayer::create("/white", 50, 5, stepTime, autoDim);
        stage.scene()->removeAllChildren();
        stage.scene()->addChild(layer);
        return layer;
    }
    /// Moves a finger, with one event per frame.
    void swipe(int finger, float y, float from = 10, float to = 90)
    {
        for (float x = from; x <= to; x += 4) {
            stage.touchMoved(x, y, finger);
            stage.step();
        }
    }
    bool isLit(int x, int y) const { return stage.pixel(x, y).r > 0; }

    test::Stage stage{100, 100};
};

}

TEST_F(TouchTrailLayerTest, FollowsAFingerAndFades)
{
    auto* layer = addLayer();
    stage.touchBegan(10, 50);
    swipe(0, 50);
    EXPECT_TRUE(isLit(80, 50));
    EXPECT_TRUE(isLit(80, 53));   // the ribbon is wide behind the finger
    EXPECT_FALSE(isLit(80, 57));
    EXPECT_TRUE(isLit(15, 50));
    EXPECT_FALSE(isLit(15, 53));   // and narrow at its end

    stage.steps(5);   // while the finger rests, the ribbon loses two points per frame
    EXPECT_FALSE(isLit(15, 50));
    EXPECT_TRUE(isLit(80, 50));
    stage.touchEnded(90, 50);
    EXPECT_EQ(1, layer->getChildrenCount());
    stage.steps(20);
    EXPECT_EQ(0, layer->getChildrenCount());
}

TEST_F(TouchTrailLayerTest, BlendsAndFadesAsSpritesDo)
{
    Image soft;
    soft.initWithRawData(std::array<std::uint8_t, 4>{100, 100, 100, 100}, 1, 1, 8, true);
    TextureCache::getInstance()->addImage(&soft, "/soft");
    auto* layer = TouchTrailLayer::create("/soft");
    stage.scene()->addChild(layer);
    stage.touchBegan(10, 50);
    swipe(0, 50);
    EXPECT_NEAR(100, stage.pixel(60, 50).r, 1);
    layer->setOpacity(128);
    swipe(0, 50, 90, 98);
    EXPECT_NEAR(50, stage.pixel(70, 50).r, 1);
}

TEST_F(TouchTrailLayerTest, ContinuesToFadeWhenItsSceneReturns)
{
    auto* layer = addLayer();
    stage.touchBegan(10, 50);
    swipe(0, 50);
    const RefPtr scene = stage.scene();
    stage.run(Scene::create());
    stage.touchEnded(90, 50);
    stage.run(scene);
    EXPECT_EQ(1, layer->getChildrenCount());
    stage.steps(30);
    EXPECT_EQ(0, layer->getChildrenCount());
}

TEST_F(TouchTrailLayerTest, IgnoresTouchesWhileItIsHidden)
{
    auto* layer = addLayer();
    stage.touchBegan(10, 20);
    swipe(0, 20);
    stage.scene()->setVisible(false);
    swipe(0, 20);
    stage.touchEnded(90, 20);
    stage.touchBegan(10, 50);
    swipe(0, 50);
    stage.scene()->setVisible(true);
    stage.step();
    EXPECT_FALSE(isLit(80, 50));
    stage.touchEnded(90, 50);
    stage.steps(30);
    EXPECT_EQ(0, layer->getChildrenCount());
}

TEST_F(TouchTrailLayerTest, FollowsOneFingerOrAll)
{
    for (bool multiple : {false, true}) {
        SCOPED_TRACE(multiple);
        auto* layer = addLayer(1);
        layer->setMultipleEnabled(multiple);
        stage.touchBegan(10, 20, 0);
        stage.touchBegan(10, 80, 1);
        swipe(1, 80);
        swipe(0, 20);
        EXPECT_TRUE(isLit(80, 20));
        EXPECT_EQ(multiple, isLit(80, 80));

        stage.touchEnded(90, 80, 1);   // the other finger stays on the screen
        swipe(0, 20, 90, 98);
        EXPECT_TRUE(isLit(96, 20));
        stage.touchCancelled(98, 20, 0);
        stage.touchBegan(10, 50, 0);
        swipe(0, 50);
        EXPECT_TRUE(isLit(80, 50));
        stage.touchEnded(90, 50, 0);
    }
}

TEST_F(TouchTrailLayerTest, SurvivesChangesDuringASwipe)
{
    auto* layer = addLayer(0, false);
    stage.touchBegan(10, 50);
    swipe(0, 50, 10, 40);
    TextureCache::getInstance()->removeUnusedTextures();
    swipe(0, 50, 40, 60);
    EXPECT_TRUE(isLit(50, 50));
    layer->removeAllChildren();
    swipe(0, 50, 60, 80);
    stage.touchEnded(80, 50);
    TextureCache::getInstance()->removeAllTextures();
    stage.touchBegan(10, 50);   // the texture can't be loaded any more
    swipe(0, 50);
    EXPECT_EQ(0, layer->getChildrenCount());
    layer->removeFromParent();
    stage.step();
}
