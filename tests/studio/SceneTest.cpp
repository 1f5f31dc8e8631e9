#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/2d/tilemap/TMXTiledMap.h"
#include "engine/armature/Armature.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/studio/layout/ObjectFactory.h"
#include "engine/studio/scene/ComAttribute.h"
#include "engine/studio/scene/ComAudio.h"
#include "engine/studio/scene/ComController.h"
#include "engine/studio/scene/ComRender.h"
#include "engine/studio/scene/TriggerMng.h"
#include "engine/ui/Button.h"
#include "tests/studio/StudioStage.h"

using namespace cc;
using namespace ccs;
using std::string;

namespace {

struct SceneFileTest : StudioStage {
    static SceneReader& reader() { return *SceneReader::getInstance(); }
    Node* load(const string& members)
    {
        return reader().createNodeWithSceneFile(write("scene.json", "{'classname': 'CCNode', " + members + "}"));
    }
    Node* loadObjectWith(const string& components)
    {
        return load("'gameobjects': [{'classname': 'CCNode', 'components': [" + components + "]}]")
            ->getChildren()
            .front();
    }
    static string component(const string& className, const string& path, int type = 0, const string& sheet = "")
    {
        return "{'classname': '" + className + "', 'loop': 1, 'fileData': {'path': '" + path + "', 'plistFile': '" +
               sheet + "', 'resourceType': " + std::to_string(type) + "}}";
    }
};

TEST_F(SceneFileTest, CreatesANodeTreeAndFindsNodesByTag)
{
    Node* root = load("'objecttag': 7, 'gameobjects': ["
                      "{'classname': 'CCNode', 'gameobjects': [{'classname': 'CCNode', 'objecttag': 3, 'x': 1, 'y': 2,"
                      "    'scalex': 4, 'rotation': 5, 'zorder': 6, 'visible': 0}]},"
                      "{'classname': 'Other', 'gameobjects': [{'classname': 'CCNode', 'objecttag': 9}]},"
                      "{'classname': 'CCNode', 'objecttag': 3}, {'classname': 'CCNode', 'objecttag': 7},"
                      "null, {'classname': 'CCNode', 'objecttag': 9}]");
    EXPECT_EQ(3, root->getChildrenCount());
    EXPECT_EQ(-1, root->getChildren().front()->getTag());
    EXPECT_EQ(root, reader().getNodeByTag(7));
    EXPECT_FALSE(reader().getNodeByTag(9));
    const Node* deep = reader().getNodeByTag(3);
    EXPECT_EQ(Vec2(1, 2), deep->getPosition());
    EXPECT_EQ(Vec3(4, 1, 5), Vec3(deep->getScaleX(), deep->getScaleY(), deep->getRotation()));
    EXPECT_EQ(6, deep->getLocalZOrder());
    EXPECT_FALSE(deep->isVisible());

    stage.step();   // the scene has no owner, so it is destroyed
    EXPECT_FALSE(reader().getNodeByTag(7));
}

TEST_F(SceneFileTest, CreatesRenderedNodesAsChildrenOrAsTheObjectItself)
{
    for (const int type : {0, 1, 2}) {
        reader().createNodeWithSceneFile("scene/meadow.json", SceneReader::AttachComponentType(type));
        const auto shown = [&](int tag) {
            Node* object = reader().getNodeByTag(tag);
            return type ? object : object->getChildren().front();
        };
        EXPECT_TRUE(dynamic_cast<TMXTiledMap*>(shown(2)));
        EXPECT_TRUE(dynamic_cast<Sprite*>(shown(3)));
        EXPECT_EQ(Vec2(460, 200), shown(5)->convertToWorldSpaceAR(Vec2::ZERO));
        EXPECT_EQ("swing", dynamic_cast<Armature&>(*shown(6)).getAnimation()->getCurrentMovementID());
        EXPECT_TRUE(dynamic_cast<ui::Button*>(shown(7)));
        EXPECT_EQ(type == 0, bool(reader().getNodeByTag(3)->getComponent("look")));
        EXPECT_TRUE(reader().getNodeByTag(3)->getComponent("CCComController"));
    }
}

TEST_F(SceneFileTest, SkipsInvalidComponents)
{
    std::filesystem::copy(folder / "star.png", folder / "star.jpg");
    const string useless[]{"{}", "{'classname': 'CCScene'}", "{'classname': 'CCSprite'}",
        component("CCSprite", "star.jpg"), component("CCSprite", "none.png"), component("CCSprite", "star.png", 2),
        component("CCSprite", "kit/star.png", 1), component("CCSprite", "none.png", 1, "kit.plist"),
        component("CCArmature", "kit/star.png", 1, "kit.plist"), component("CCArmature", "none.json"),
        component("CCArmature", "scene/hero.json"), component("CCTMXTiledMap", "none.tmx"),
        component("CCParticleSystemQuad", "none.plist"), component("GUIComponent", "scene.json"),
        component("CCComAttribute", "scene/hero.json", 1), component("CCComAudio", "sound/tap.ogg", -1)};
    for (const string& entry : useless) {
        std::vector<Ref*> told;
        reader().setTarget([&](Ref* component, const Json&) { told.push_back(component); });
        Node* object =
            loadObjectWith(entry + ", {'classname': 'CCComController'}, null, {'classname': 'CCComController'}");
        ASSERT_EQ(2u, told.size()) << entry;
        EXPECT_FALSE(told[0] && static_cast<Component*>(told[0])->getOwner()) << entry;
        EXPECT_EQ(told[1], object->getComponent("CCComController")) << entry;
    }
    const auto namesPhoto = [](const string& line) { return line.find("star.jpg") != line.npos; };
    EXPECT_EQ(1, std::ranges::count_if(logged, namesPhoto));
}

TEST_F(SceneFileTest, PrefersSpriteFramesToFilesWithTheSameName)
{
    folder.write("kit/ball.png", "");
    Node* object =
        loadObjectWith(component("CCSprite", "star.png") + "," + component("CCSprite", "kit/ball.png", 1, "kit.plist"));
    ASSERT_EQ(1, object->getChildrenCount());   // only the last ComRender is used
    EXPECT_EQ(36, object->getChildren().front()->getContentSize().width);
    object->removeComponent("CCSprite");
    EXPECT_EQ(0, object->getChildrenCount());
}

TEST_F(SceneFileTest, PlaysMusicUntilItsObjectIsDestroyed)
{
    auto* audio = dynamic_cast<ComAudio*>(
        loadObjectWith(component("CCBackgroundAudio", "sound/music.ogg"))->getComponent("CCBackgroundAudio"));
    EXPECT_TRUE(audio->isLoop());
    EXPECT_TRUE(audio->isBackgroundMusicPlaying());
    stage.step();
    EXPECT_FALSE(ccaudio::SimpleAudioEngine::getInstance()->isBackgroundMusicPlaying());
}

TEST_F(SceneFileTest, DoesNotStopMusicThatWasStartedElsewhere)
{
    auto* audio = ccaudio::SimpleAudioEngine::getInstance();
    const string music = component("CCBackgroundAudio", "sound/music.ogg");
    loadObjectWith(music);
    const RefPtr next = loadObjectWith(music);
    stage.step();   // destroys the first object
    EXPECT_TRUE(audio->isBackgroundMusicPlaying());

    for (const char* file : {"sound/tap.ogg", "sound/music.ogg"}) {   // also if the game plays the same file
        loadObjectWith(music);
        audio->playBackgroundMusic(file, true);
        stage.step();
        EXPECT_TRUE(audio->isBackgroundMusicPlaying());
    }
}

TEST_F(SceneFileTest, ControllersGetUpdatesAndEvents)
{
    struct Player : ComController {
        explicit Player(string& heard) : heard(heard) {}
        void update(float) override { heard += 'u'; }
        void onTouchesBegan(Touches, Event*) override { heard += 'a'; }
        void onTouchEnded(Touch*, Event*) override { heard += 'e'; }
        void onKeyPressed(EventKeyboard::KeyCode, Event*) override { heard += 'k'; }
        void onAcceleration(Acceleration*, Event*) override { heard += 's'; }
        string& heard;
    };
    string heard;
    const auto act = [&] {
        heard.clear();
        stage.tap(1, 1);
        EventKeyboard key(EventKeyboard::KeyCode(7), true);
        EventAcceleration sample({0, 0, 1, 0});
        for (Event* event : std::initializer_list<Event*>{&key, &sample})
            stage.director()->getEventDispatcher()->dispatchEvent(event);
        stage.step();
        return heard;
    };
    auto* player = autoreleased<Player>(heard);
    stage.scene()->addComponent(player);
    EXPECT_EQ("u", act());
    player->setTouchEnabled(true);
    player->setTouchEnabled(true);
    player->setKeypadEnabled(true);
    player->setAccelerometerEnabled(true);
    EXPECT_EQ("aksu", act());
    player->setTouchMode(Player::DispatchMode::ONE_BY_ONE);
    player->setTouchPriority(3);
    EXPECT_EQ("eksu", act());
    stage.scene()->removeAllComponents();
    EXPECT_EQ("", act());
}

string said;

struct Holds : BaseTriggerCondition {
    void serialize(const Json& json) override { holds = json.flag("holds"); }
    bool detect() override { return holds; }
    bool holds = false;
};

struct Say : BaseTriggerAction {
    void serialize(const Json& json) override { word = json.text("word"); }
    void done() override
    {
        if (word == "end") TriggerMng::destroyInstance();
        said += word;
    }
    string word;
};

TEST_F(SceneFileTest, RunsTriggersWithoutScripts)
{
    ObjectFactory::getInstance()->registerType({"Holds", []() -> Ref* { return autoreleased<Holds>(); }});
    ObjectFactory::getInstance()->registerType({"Say", []() -> Ref* { return autoreleased<Say>(); }});
    const auto say = [](const string& word) { return "{'classname': 'Say', 'word': '" + word + "'}"; };
    load("'Triggers': ["
         "{'events': [{}, {'id': -1}], 'conditions': [{'classname': 'Say'}], 'actions': [" +
         say("a") + "," + say("b") +
         "]},"
         "{'events': [{'id': 1}], 'conditions': [{'classname': 'Holds'}], 'actions': [" +
         say("c") +
         "]},"
         "{'events': [{'id': 1}], 'conditions': [{'classname': 'Holds'}, {'classname': 'Holds', 'holds': true}],"
         "    'actions': [{'classname': 'Unknown'}," +
         say("d") +
         "]},"
         "{'events': [{'id': 2}], 'actions': [" +
         say("end") + "," + say("e") + "]}]");
    stage.step();
    const std::pair<const char*, const char*> steps[]{
        {"0", "ab"}, {"-1", ""}, {"1", "d"}, {"2", "end"}, {"0", ""}, {"1", ""}};
    for (const auto& [event, words] : steps) {
        said.clear();
        stage.director()->getEventDispatcher()->dispatchCustomEvent(event);
        EXPECT_EQ(words, said) << event;
    }
}

}
