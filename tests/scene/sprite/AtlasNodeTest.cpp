#include "engine/scene/sprite/AtlasNode.h"

#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

/// Shows the tiles of its texture side by side.
struct Strip : AtlasNode {
    void updateAtlasValues() override
    {
        for (int i = 0; i < 4; ++i) {
            const auto corner = [&](float u, float v) {
                return V3F_C4B_T2F{{(i + u) * 8, v * 8, 0}, Color4B(getDisplayedColor()),
                    {(i % _itemsPerRow + u) / _itemsPerRow, (i / _itemsPerRow + 1 - v) / _itemsPerColumn}};
            };
            _textureAtlas->updateQuad({corner(0, 1), corner(0, 0), corner(1, 1), corner(1, 0)}, i);
        }
    }
};

TEST(AtlasNodeTest, ShowsTilesOfItsTexture)
{
    test::Stage stage(40, 8);
    stage.director()->setProjection(Director::Projection::_2D);
    auto* strip = cc::create<Strip>([](Strip& s) { return s.initWithTexture(test::picture("rgbw", 2), 8, 8, 4); });
    strip->updateAtlasValues();
    stage.scene()->addChild(strip);
    const auto look = [&] {
        stage.step();
        std::string letters;
        for (int x = 4; x < 40; x += 8) letters += test::letterOf(stage.pixel(x, 4));
        return letters;
    };
    EXPECT_EQ("rgbw.", look());
    strip->setQuadsToDraw(3);
    EXPECT_EQ("rgb..", look());
    strip->setQuadsToDraw(-1);
    EXPECT_EQ(".....", look());

    strip->setOpacityModifyRGB(true);
    strip->setOpacity(128);
    strip->setColor({255, 128, 10});
    EXPECT_EQ(Color3B(255, 128, 10), strip->getColor());
    EXPECT_EQ(Color3B(128, 64, 5), strip->getDisplayedColor());
    stage.scene()->setCascadeOpacityEnabled(true);
    stage.scene()->setOpacity(0);
    EXPECT_EQ(Color3B::BLACK, strip->getDisplayedColor());
    EXPECT_FALSE(AtlasNode::create("nothing.png", 8, 8, 4));
}

}
