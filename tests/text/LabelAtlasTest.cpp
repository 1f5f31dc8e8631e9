#include "engine/text/LabelAtlas.h"

#include "engine/renderer/texture/TextureCache.h"
#include "tests/text/TextTest.h"

using namespace cc;

using LabelAtlasTest = TextTest;

TEST_F(LabelAtlasTest, ShowsALetterForEachByte)
{
    auto* label = LabelAtlas::create("128", digits);
    label->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    EXPECT_EQ(Size(72, 36), label->getContentSize());
    const Picture text = look(label);
    EXPECT_GT(countInk(text), 500);

    label->setString("12.80");
    EXPECT_EQ(Size(120, 36), label->getContentSize());
    EXPECT_GT(countInk(look(label)), countInk(text));
    label->setString("128");
    EXPECT_TRUE(text == look(label));
    label->setOpacity(0);
    EXPECT_EQ(0, countInk(look(label)));

    RefPtr same = LabelAtlas::create("128", "digits.png", 24, 36, '.');
    same->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    EXPECT_TRUE(text == look(same));
}

TEST_F(LabelAtlasTest, RejectsTexturesSmallerThanACell)
{
    for (auto [width, height] : {std::pair(0, 36), {24, 0}, {-1, -1}, {289, 36}, {24, 37}})
        EXPECT_EQ(nullptr, LabelAtlas::create("1", "digits.png", width, height, '.')) << width << " " << height;
    EXPECT_EQ(nullptr, LabelAtlas::create("1", "nowhere.plist"));
    EXPECT_EQ(nullptr, LabelAtlas::create("1", "nowhere.png", 1, 1, '.'));
    EXPECT_EQ(7, std::ranges::count(logged, '\n')) << logged;

    auto* empty = LabelAtlas::create();
    empty->setString("12");
    EXPECT_EQ("12", empty->getString());
    EXPECT_EQ(0, countInk(look(empty)));
    EXPECT_TRUE(empty->initWithString("12", TextureCache::getInstance()->addImage("digits.png"), 24, 36, '.'));
    EXPECT_GT(countInk(look(empty)), 300);
}

TEST_F(LabelAtlasTest, AcceptsANewTextureAtlas)
{
    auto* label = LabelAtlas::create("128", digits);
    label->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    const Picture text = look(label);
    label->setTextureAtlas(TextureAtlas::createWithTexture(label->getTexture(), 0));
    label->updateAtlasValues();
    EXPECT_TRUE(text == look(label));

    // A script can set the atlas of a batch node whose image file is missing.
    label->setTextureAtlas(TextureAtlas::createWithTexture(nullptr, 3));
    label->setString("12");
    EXPECT_EQ(0, countInk(look(label)));
}
