#include "engine/scene/sprite/SpriteFrameCache.h"

#include "engine/file/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace cc;

namespace {

const std::string sheet = "sheet.plist";

class SpriteFrameCacheTest : public testing::Test {
protected:
    SpriteFrameCacheTest() { FileUtils::getInstance()->addSearchPath(std::filesystem::current_path() / "scene/files"); }
    ~SpriteFrameCacheTest() override
    {
        FileUtils::destroyInstance();
        AnimationCache::destroyInstance();
        SpriteFrameCache::destroyInstance();
    }
    static ValueMap sheetOf(int format, const std::string& name, ValueMap frame)
    {
        return {{"metadata", ValueMap{{"format", format}}}, {"frames", ValueMap{{name, std::move(frame)}}}};
    }

    test::Stage stage{64, 64};
    SpriteFrameCache* cache = SpriteFrameCache::getInstance();
    RefPtr<Texture2D> white = test::picture("w", 1);
};

TEST_F(SpriteFrameCacheTest, ReadsEveryFormat)
{
    struct {
        int format;
        ValueMap frame;
        bool rotated;
    } const cases[]{
        {0,
            {{"x", 10}, {"y", 20}, {"width", 30}, {"height", 40}, {"offsetX", 1}, {"offsetY", -2},
                {"originalWidth", -50}, {"originalHeight", 60}},
            false},
        {1, {{"frame", "{{10,20},{30,40}}"}, {"offset", "{1,-2}"}, {"sourceSize", "{50,60}"}, {"rotated", true}},
            false},
        {2, {{"frame", "{{10,20},{30,40}}"}, {"offset", "{1,-2}"}, {"sourceSize", "{50,60}"}, {"rotated", true}}, true},
        {3,
            {{"textureRect", "{{10,20},{99,99}}"}, {"spriteSize", "{30,40}"}, {"spriteOffset", "{1,-2}"},
                {"spriteSourceSize", "{50,60}"}, {"textureRotated", true}},
            true},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.format);
        cache->removeSpriteFrames();
        cache->addSpriteFramesWithDictionary(sheetOf(test.format, "a.png", test.frame), white, "a.plist");
        auto* frame = cache->getSpriteFrameByName("a.png");
        ASSERT_TRUE(frame);
        EXPECT_EQ(Rect(10, 20, 30, 40), frame->getRectInPixels());
        EXPECT_EQ(Vec2(1, -2), frame->getOffsetInPixels());
        EXPECT_EQ(Size(50, 60), frame->getOriginalSizeInPixels());
        EXPECT_EQ(test.rotated, frame->isRotated());
    }
}

TEST_F(SpriteFrameCacheTest, SkipsInvalidSheets)
{
    for (const ValueMap& broken : {ValueMap(), sheetOf(4, "a.png", {}), sheetOf(-1, "a.png", {}),
             ValueMap{{"frames", "a.png"}}, ValueMap{{"frames", ValueVector{"a.png"}}}})
        cache->addSpriteFramesWithDictionary(broken, white, "broken.plist");
    for (const char* file : {"nothing.plist", "nothing", "", "sheet.png"}) cache->addSpriteFramesWithFile(file);
    EXPECT_FALSE(cache->getSpriteFrameByName("a.png"));
    EXPECT_FALSE(cache->getSpriteFrameByName(""));
}

TEST_F(SpriteFrameCacheTest, FindsFramesByShortNamesAndAliases)
{
    cache->addSpriteFramesWithFile(sheet);
    auto* red = cache->getSpriteFrameByName("red.png");
    ASSERT_TRUE(red);
    EXPECT_EQ(Rect(0, 0, 8, 8), red->getRect());
    EXPECT_EQ(red, cache->getSpriteFrameByName("red"));
    EXPECT_EQ(red, cache->getSpriteFrameByName("rose"));

    auto* frame = SpriteFrame::createWithTexture(white, Rect(0, 0, 1, 1));
    cache->addSpriteFrame(frame, "hero.pkm");
    EXPECT_FALSE(cache->getSpriteFrameByName("hero"));
    cache->setSimulatePlatform(3);
    EXPECT_EQ(frame, cache->getSpriteFrameByName("hero"));
    auto* plain = SpriteFrame::createWithTexture(white, Rect(0, 0, 1, 1));
    cache->addSpriteFrame(plain, "hero");   // the names in a sheet may have no extensions
    EXPECT_EQ(plain, cache->getSpriteFrameByName("hero"));

    cache->removeSpriteFrameByName("rose");
    EXPECT_TRUE(cache->getSpriteFrameByName("red"));   // loaded again with its sheet
}

TEST_F(SpriteFrameCacheTest, ReloadsRemovedFrames)
{
    cache->addSpriteFramesWithFile(sheet);
    RefPtr red = cache->getSpriteFrameByName("red.png");
    stage.step();   // new sprite frames are in use until the first step
    cache->removeUnusedSpriteFrames();
    EXPECT_EQ(red, cache->getSpriteFrameByName("red.png"));
    EXPECT_FALSE(cache->getSpriteFrameByName("green.png", true));
    EXPECT_TRUE(cache->getSpriteFrameByName("green"));

    red = nullptr;
    cache->removeUnusedSpriteFrames();
    EXPECT_TRUE(cache->getSpriteFrameByName("rose"));
    cache->removeSpriteFramesFromFile(sheet);
    cache->addSpriteFramesWithFile(sheet);
    EXPECT_TRUE(cache->getSpriteFrameByName("green.png", true));
    cache->removeSpriteFramesFromTexture(cache->getSpriteFrameByName("red")->getTexture());
    EXPECT_FALSE(cache->getSpriteFrameByName("green.png", true));
}

TEST_F(SpriteFrameCacheTest, ReloadsFramesWithTheTextureOfTheGame)
{
    const std::string other = std::filesystem::current_path() / "games/actions/res/bird.png";
    auto* textures = TextureCache::getInstance();
    const std::function<void()> loads[]{[&] { cache->addSpriteFramesWithFile(sheet, other); },
        [&] { cache->addSpriteFramesWithFile(sheet, textures->addImage(other)); },
        [&] { cache->addSpriteFramesWithFile(sheet, other), cache->addSpriteFramesWithFile(sheet); }};
    for (const auto& load : loads) {
        load();
        cache->removeUnusedSpriteFrames();
        textures->removeUnusedTextures();
        ASSERT_TRUE(cache->getSpriteFrameByName("red.png"));
        EXPECT_EQ(textures->getTextureForKey(other), cache->getSpriteFrameByName("red.png")->getTexture());
        cache->removeSpriteFrames();
    }
}

TEST_F(SpriteFrameCacheTest, KeepsTheFirstFrameWithAName)
{
    cache->addSpriteFramesWithDictionary(sheetOf(0, "red.png", {{"width", 1}}), white, "first.plist");
    cache->addSpriteFramesWithFile(sheet);
    EXPECT_EQ(Size(1, 0), cache->getSpriteFrameByName("red.png")->getRect().size);
}

TEST_F(SpriteFrameCacheTest, ReloadsAFrameFromAnyLoadedSheet)
{
    const TemporaryFolder folder;
    const std::string sheets[]{folder / "hero.plist", folder / "orc.plist"};
    const std::string pictures[]{std::filesystem::current_path() / "games/actions/res/bird.png", "sheet.png"};
    const auto isFrom = [&](int i) {
        auto* frame = cache->getSpriteFrameByName("red");
        return frame && frame->getTexture() == TextureCache::getInstance()->getTextureForKey(pictures[i]);
    };
    for (const char* name : {"hero.plist", "orc.plist"})
        folder.write(name, FileUtils::getInstance()->getStringFromFile(sheet));
    for (const int removed : {0, 1}) {
        for (const int i : {0, 1}) cache->addSpriteFramesWithFile(sheets[i], pictures[i]);
        EXPECT_TRUE(isFrom(0));
        cache->removeSpriteFramesFromFile(sheets[removed]);
        EXPECT_FALSE(cache->getSpriteFrameByName("red", true));
        EXPECT_TRUE(isFrom(1 - removed));
        cache->removeSpriteFramesFromFile(sheets[1 - removed]);
        EXPECT_FALSE(cache->getSpriteFrameByName("red", true));
    }

    const std::function<void()> removals[]{[&] { cache->removeSpriteFramesFromFile(sheets[0]); },
        [&] { cache->removeSpriteFramesFromFile(sheets[1]); },   // a game may do this to free the names
        [&] { cache->removeSpriteFramesFromTexture(cache->getSpriteFrameByName("red")->getTexture()); },
        [&] { cache->removeSpriteFrames(); }};
    for (const auto& remove : removals) {
        cache->addSpriteFramesWithFile(sheets[0], pictures[0]);
        remove();
        cache->addSpriteFramesWithFile(sheets[1], pictures[1]);
        EXPECT_TRUE(isFrom(1));
        cache->removeSpriteFramesFromFile(sheets[1]);
        EXPECT_TRUE(isFrom(1));   // the frames come from the second sheet again
        cache->removeSpriteFrames();
    }
}

TEST_F(SpriteFrameCacheTest, AnimationCacheReadsBothFormats)
{
    auto* animations = AnimationCache::getInstance();
    animations->addAnimationsWithFile("animations.plist");
    auto* blink = animations->getAnimation("blink");
    ASSERT_TRUE(blink);
    ASSERT_EQ(2, blink->getFrames().size());
    EXPECT_EQ(4, blink->getTotalDelayUnits());
    EXPECT_EQ(2, blink->getDuration());
    EXPECT_EQ(1u, blink->getLoops());
    EXPECT_TRUE(blink->getRestoreOriginalFrame());
    EXPECT_EQ("beep", blink->getFrames()[0]->getUserInfo().at("sound").asString());
    EXPECT_TRUE(blink->getFrames()[1]->getUserInfo().empty());

    auto* clone = blink->clone();
    EXPECT_EQ(blink->getFrames()[0], clone->getFrames()[0]);
    EXPECT_TRUE(clone->getRestoreOriginalFrame());

    const ValueMap format1{
        {"animations", ValueMap{{"walk", ValueMap{{"delay", 0.25f}, {"frames", ValueVector{"red", "nobody", "green"}}}},
                           {"none", ValueMap{{"delay", 1}, {"frames", ValueVector{"nobody"}}}}, {"broken", "frames"}}}};
    animations->addAnimationsWithDictionary(format1, "");
    EXPECT_EQ(0.5f, animations->getAnimation("walk")->getDuration());
    EXPECT_FALSE(animations->getAnimation("none"));
    EXPECT_FALSE(animations->getAnimation("broken"));
}

}
