#include "engine/armature/DataReaderHelper.h"
#include "engine/file/FileUtils.h"
#include "tests/armature/Rig.h"

#include <thread>

using namespace ccs;

namespace {

class ArmatureDataManagerTest : public test::Rig {
protected:
    void request(const std::string& path)
    {
        manager()->addArmatureFileInfoAsync(path, [this](float part) { progress.push_back(part); });
    }
    void waitFor(std::size_t reports)
    {
        while (progress.size() < reports) {
            const std::size_t before = progress.size();
            std::this_thread::yield();
            stage.step();
            EXPECT_LE(progress.size(), before + 1);   // at most one file in each frame, or a loading screen would stall
        }
    }
    static bool hasPictures() { return cc::SpriteFrameCache::getInstance()->getSpriteFrameByName("flag", true); }

    const std::string bolt = std::filesystem::absolute("games/armature/res/bolt.ExportJson");
    std::vector<float> progress;
};

}

TEST_F(ArmatureDataManagerTest, ReadsAFileOnceAndRemovesItsData)
{
    manager()->addArmatureFileInfo(bolt);
    const cc::RefPtr data = manager()->getArmatureData("bolt");
    manager()->addArmatureFileInfo(bolt);
    EXPECT_EQ(data.get(), manager()->getArmatureData("bolt"));
    EXPECT_TRUE(hasPictures());

    show("bolt");
    manager()->removeArmatureFileInfo(bolt);
    EXPECT_TRUE(manager()->getArmatureDatas().empty() && manager()->getTextureDatas().empty());
    EXPECT_FALSE(hasPictures());
    animation->play("jump");   // an existing armature keeps its data
    pass(60);
    EXPECT_EQ("jump:start land jump:complete ", takeEvents());

    manager()->addArmatureFileInfo(bolt);
    EXPECT_NE(nullptr, Armature::create("bolt"));
}

TEST_F(ArmatureDataManagerTest, KeepsDataThatAnotherFileAlsoContains)
{
    const auto add = [this](const std::string& name) {
        const std::string path = write(name + ".json", "{'armature_data': [{'name': 'axe'}, {'name': '" + name +
                                                           "'}], 'animation_data': [{'name': 'axe'}], 'texture_data': "
                                                           "[{'name': 'axe', 'pX': 1}]}");
        manager()->addArmatureFileInfo(path);
        return path;
    };
    const std::string hero = add("hero"), orc = add("orc");
    manager()->removeArmatureFileInfo(hero);
    EXPECT_EQ(nullptr, manager()->getArmatureData("hero"));
    EXPECT_TRUE(manager()->getArmatureData("axe") && manager()->getAnimationData("axe"));
    EXPECT_TRUE(manager()->getTextureData("axe"));
    manager()->removeArmatureFileInfo(orc);
    EXPECT_TRUE(manager()->getArmatureDatas().empty() && manager()->getTextureDatas().empty());
}

TEST_F(ArmatureDataManagerTest, LoadsFilesInTheBackgroundInOrder)
{
    request(bolt);
    request(bolt);
    request(write("bones.unknown", "<s><armatures><armature name='x'/></armatures></s>"));
    request(write("moves.xml", "<s><animations><animation name='x'/></animations></s>"));
    request(folder / "missing.json");
    EXPECT_EQ(nullptr, manager()->getArmatureData("bolt"));
    waitFor(5);
    request(bolt);
    EXPECT_EQ((std::vector<float>{0, 0.25f, 0.5f, 0.75f, 1, 1}), progress);
    EXPECT_TRUE(hasPictures());
    EXPECT_NE(nullptr, manager()->getAnimationData("x"));
}

TEST_F(ArmatureDataManagerTest, AllowsLoadingAndRemovingAFileDuringItsBackgroundLoad)
{
    const std::string text = "{'armature_data': [{'name': 'late'}]}", path = folder / "late.json";
    manager()->addArmatureFileInfo(path);
    request(path);
    waitFor(1);
    EXPECT_EQ(2, logLines);
    write("late.json", text);
    cc::FileUtils::getInstance()->purgeCachedEntries();
    request(path);
    EXPECT_EQ(nullptr, manager()->getArmatureData("late"));
    manager()->addArmatureFileInfo(path);
    EXPECT_NE(nullptr, manager()->getArmatureData("late"));
    waitFor(2);

    manager()->init();
    request(path);
    manager()->removeArmatureFileInfo(path);
    waitFor(3);
    EXPECT_EQ(nullptr, manager()->getArmatureData("late"));
    DataReaderHelper::getInstance()->addData(test::json(text), "downloaded.json");
    EXPECT_NE(nullptr, manager()->getArmatureData("late"));
    EXPECT_EQ(2, logLines);
}

TEST_F(ArmatureDataManagerTest, AllowsACallbackToLoadFilesOrDestroyTheManager)
{
    manager()->addArmatureFileInfoAsync(write("a.json", "{}"), [&](float) { request(write("b.json", "{}")); });
    waitFor(1);
    manager()->addArmatureFileInfoAsync(write("c.json", "{}"), [&](float part) {
        progress.push_back(part);
        ArmatureDataManager::destroyInstance();
    });
    request(bolt);
    waitFor(2);
    stage.steps(3);
    EXPECT_EQ((std::vector<float>{1, 0.5f}), progress);
    EXPECT_EQ(nullptr, manager()->getArmatureData("bolt"));
}
