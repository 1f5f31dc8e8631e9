#include "engine/2d/transition/TransitionEffects.h"
#include "engine/2d/transition/TransitionMoves.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/action/Shake3D.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/LayerColor.h"
#include "tests/base/FakeScriptEngine.h"
#include "tests/image/Pictures.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

std::string calls;

/// A scene of one colour that writes its life cycle events to `calls`.
class TestScene : public Scene {
public:
    static TestScene* create(char name, const Color4B& color = Color4B::WHITE)
    {
        return cc::create<TestScene>([&](TestScene& scene) {
            scene._name = name;
            scene.init();
            scene.addChild(LayerColor::create(color));
            return true;
        });
    }
    void onEnter() override { write("enters"), Scene::onEnter(); }
    void onEnterTransitionDidFinish() override { write("is there"), Scene::onEnterTransitionDidFinish(); }
    void onExitTransitionDidStart() override { write("leaves"), Scene::onExitTransitionDidStart(); }
    void onExit() override { write("exits"), Scene::onExit(); }
    void cleanup() override { write("ends"), Scene::cleanup(); }

private:
    void write(const char* call) const { calls += std::string(1, _name) + " " + call + ", "; }

    char _name;
};

struct TransitionTest : testing::Test {
    test::Stage stage{60, 40};
    Director* director = stage.director();

    TransitionTest() { stage.run(TestScene::create('A', Color4B::RED)); }
    std::string steps(int frames)
    {
        calls.clear();
        stage.steps(frames, 0.25f);
        return calls;
    }
    std::string look()
    {
        std::string letters;
        for (int y = 4; y < 40; y += 16)
            for (int x = 7; x < 60; x += 15) letters += test::letterOf(stage.pixel(x, y));
        return letters;
    }
    Scene* next(char name = 'B') { return TestScene::create(name, Color4B::GREEN); }
};

TEST_F(TransitionTest, SendsLifeCycleEventsToBothScenes)
{
    const RefPtr b = next();
    director->replaceScene(TransitionScene::create(1, b));
    EXPECT_EQ(steps(1), "A leaves, B enters, ");
    EXPECT_EQ(steps(4), "");
    EXPECT_EQ(steps(2), "A exits, B is there, A ends, ");
    EXPECT_EQ(director->getRunningScene(), b);
}

TEST_F(TransitionTest, BlocksTouchesButNotOtherEvents)
{
    std::string heard;
    auto* dispatcher = director->getEventDispatcher();
    const auto listenIn = [&](Node* node, const std::string& name) {
        auto* touches = EventListenerTouchOneByOne::create();
        touches->onTouchBegan = [=, &heard](Touch*, Event*) { return heard += name + " touched ", true; };
        touches->onTouchCancelled = [=, &heard](Touch*, Event*) { heard += name + " cancelled "; };
        auto* landing =
            EventListenerCustom::create("landing", [=, &heard](EventCustom*) { heard += name + " lands "; });
        for (EventListener* listener : std::initializer_list<EventListener*>{touches, landing})
            dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
    };
    const auto act = [&] {
        dispatcher->dispatchCustomEvent("landing");
        stage.tap(1, 1);
        return std::exchange(heard, "");
    };
    const RefPtr a = stage.scene(), b = next();
    listenIn(a->getChildren().front(), "A");
    listenIn(b, "B");
    stage.touchBegan(1, 1);
    director->pushScene(TransitionFade::create(1, b));
    steps(2);
    stage.touchEnded(1, 1);
    EXPECT_EQ("A touched ", std::exchange(heard, ""));
    EXPECT_EQ("B lands ", act()) << "a game that is lost would be lost once more";
    dispatcher->setEnabled(false);
    EXPECT_EQ("", act()) << "a game may want silence";
    steps(8);
    EXPECT_EQ("B lands B touched ", act()) << "a game may expect that the transition enables events again";
    director->popScene();
    steps(1);
    EXPECT_EQ("A cancelled ", std::exchange(heard, ""));
    EXPECT_EQ("A lands A touched ", act());
}

TEST_F(TransitionTest, ASceneThatIsRequestedTwiceKeepsItsActions)
{
    const struct {
        const char* what;
        std::function<void(Scene* b, Scene* another)> ask;
    } cases[] = {
        {"another transition", [&](Scene*, Scene* another) { director->replaceScene(another); }},
        {"no transition", [&](Scene* b, Scene*) { director->replaceScene(b); }},
        {"one is pushed", [&](Scene*, Scene* another) { director->pushScene(another); }},
    };
    for (const int framesBetween : {0, 2}) {
        for (auto& [what, ask] : cases) {
            stage.run(TestScene::create('A'));
            const RefPtr b = next();
            b->runAction(MoveBy::create(100, {1, 1}));
            director->replaceScene(TransitionSlideInL::create(1, b));
            const RefPtr<Scene> another = TransitionFade::create(0.5f, b);
            steps(framesBetween);
            ask(b, another);
            steps(12);
            EXPECT_EQ(stage.scene(), b) << what;
            EXPECT_EQ(b->getNumberOfRunningActions(), 1) << what << " after " << framesBetween;
        }
    }
}

TEST_F(TransitionTest, AScenePushedOverReturns)
{
    director->pushScene(TransitionMoveInL::create(0.25f, next()));
    EXPECT_EQ(steps(4), "A leaves, B enters, A exits, B is there, ");
    director->popScene();
    EXPECT_EQ(steps(1), "B leaves, B exits, B ends, A enters, A is there, ");
    EXPECT_EQ(stage.pixel(30, 20), Color4B::RED);
}

TEST_F(TransitionTest, CanBeInterrupted)
{
    RefPtr<Scene> old, b;
    const struct {
        const char* what;
        std::function<void()> act;
        const char* calls;
    } cases[] = {
        {"another scene", [&] { director->replaceScene(next('C')); },
            "A leaves, B enters, A exits, B leaves, B exits, A ends, B ends, C enters, C is there, "},
        {"another transition", [&] { director->replaceScene(TransitionFade::create(0.25f, next('C'))); },
            "A leaves, B enters, C enters, A exits, B leaves, B exits, A ends, C is there, B ends, "},
        {"the removal of all actions", [&] { director->getActionManager()->removeAllActions(); },
            "A leaves, B enters, A exits, B is there, A ends, "},
        {"an early end", [&] { static_cast<TransitionScene*>(director->getRunningScene())->finish(); },
            "A leaves, B enters, A exits, B is there, A ends, "},
        {"a transition back", [&] { director->replaceScene(TransitionFade::create(0.25f, old)); },
            "A leaves, B enters, A exits, A ends, A enters, B leaves, B exits, A is there, B ends, "},
        {"one to the same scene", [&] { EXPECT_FALSE(TransitionFade::create(1, b)); },
            "A leaves, B enters, A exits, B is there, A ends, "},
        {"popScene", [&] { director->popScene(); }, "A leaves, B enters, A exits, B leaves, B exits, A ends, B ends, "},
    };
    for (auto& [what, act, expected] : cases) {
        old = TestScene::create('A'), b = next();
        stage.run(old);
        director->replaceScene(TransitionSlideInL::create(1, b));
        std::string heard = steps(2);
        act();
        heard += steps(8);
        EXPECT_EQ(heard, expected) << what;
        EXPECT_EQ(old->getPosition(), Vec2::ZERO) << what;
    }
}

TEST_F(TransitionTest, EndsAlthoughASceneRequestsTheNextOneInEveryFrame)
{
    for (const bool isOldScene : {true, false}) {
        for (const bool goesBack : {false, true}) {
            const RefPtr<Scene> a = TestScene::create('A'), b = next();
            stage.run(a);
            char name = isOldScene ? 'B' : 'C';
            auto* request = CallFunc::create([&] { director->replaceScene(TransitionFade::create(1, next(name++))); });
            (isOldScene ? a : b)->runAction(RepeatForever::create(Sequence::create(DelayTime::create(0), request)));
            if (!isOldScene) director->replaceScene(TransitionFade::create(1, b));
            EXPECT_EQ(steps(5), "A leaves, B enters, C enters, D enters, A exits, B leaves, B exits, ");
            if (goesBack) director->replaceScene(TransitionFade::create(1, a));   // to a scene that is still drawn
            EXPECT_EQ(steps(8), goesBack ? "A ends, C leaves, C exits, B ends, C ends, "
                                           "A enters, D leaves, D exits, A is there, D ends, "
                                         : "A ends, C leaves, C exits, B ends, D is there, C ends, ");
        }
    }
}

TEST_F(TransitionTest, DrawsTheOldSceneAfterSeveralInterruptions)
{
    const test::LogLines log;
    for (int i = 0; i < 6; ++i) {
        EXPECT_TRUE(log.lines.empty());
        director->replaceScene(TransitionFade::create(1000, next()));
        steps(1);
    }
    EXPECT_EQ(look(), std::string(12, 'r'));
    EXPECT_EQ(1u, log.lines.size());
}

TEST_F(TransitionTest, ASceneThatIsRequestedInTheLastFrameIsShown)
{
    director->replaceScene(TransitionScene::create(1, next()));
    steps(6);
    const RefPtr c = next('C');
    director->replaceScene(c);
    EXPECT_EQ(steps(2), "A exits, B leaves, B exits, A ends, B ends, C enters, C is there, ");
    EXPECT_EQ(director->getRunningScene(), c);
}

TEST_F(TransitionTest, EndsAfterAnotherSceneWasPushedOverIt)
{
    const RefPtr b = next();
    director->replaceScene(TransitionFade::create(1, b));
    steps(2);
    director->pushScene(TransitionFade::create(2, next('C')));   // takes longer than the rest of the first transition
    steps(12);
    director->popScene();
    EXPECT_EQ(steps(2), "C leaves, C exits, C ends, B enters, B is there, ");
    EXPECT_EQ(director->getRunningScene(), b);
}

TEST_F(TransitionTest, AScenePushedTwiceReturnsUnchanged)
{
    const RefPtr b = next();
    b->runAction(MoveBy::create(100, {1, 1}));
    for (int i = 0; i < 2; ++i) director->pushScene(TransitionFade::create(0.25f, b));
    for (int i = 0; i < 2; ++i) {
        steps(8);
        EXPECT_EQ(stage.scene(), b);
        EXPECT_EQ(b->getNumberOfRunningActions(), 1);
        director->popScene();
    }
    steps(1);
    EXPECT_NE(stage.scene(), b);
}

TEST_F(TransitionTest, AShakingSceneReturnsToItsPosition)
{
    const RefPtr a = director->getRunningScene();
    a->runAction(Shake3D::create(2, 8, 4, 50, 1));
    steps(2);
    EXPECT_GT(a->getPositionX(), 4);
    director->pushScene(TransitionSlideInL::create(1, next()));
    steps(7);
    director->popScene();
    steps(10);
    EXPECT_NEAR(0, a->getPosition().length(), 1e-5f);
    EXPECT_NEAR(1, a->getScaleX(), 1e-5f);
}

TEST_F(TransitionTest, ASceneMayMoveItselfWhileItFadesIn)
{
    const RefPtr b = next();
    b->setPosition(0, 20);
    b->runAction(MoveTo::create(0.5f, {5, 0}));
    director->replaceScene(TransitionFade::create(1, b));
    steps(8);
    EXPECT_EQ(Vec2(5, 0), b->getPosition());
}

TEST_F(TransitionTest, TheOldSceneReturnsUnchanged)
{
    const RefPtr a = stage.scene(), b = next();
    a->runAction(ScaleTo::create(0.5f, 3));
    director->pushScene(TransitionFade::create(1, b));
    steps(8);
    EXPECT_EQ(b.get(), director->getRunningScene());
    EXPECT_EQ(1, a->getScaleX());
}

TEST_F(TransitionTest, CanBeUsedTwice)
{
    const RefPtr b = next();
    const RefPtr<Scene> transition = TransitionFade::create(0.25f, b);
    director->replaceScene(transition);
    steps(4);
    director->replaceScene(next('C'));
    steps(1);
    director->replaceScene(transition);
    EXPECT_EQ(steps(1), "C leaves, C exits, C ends, B enters, ");
    director->replaceScene(next('D'));
    EXPECT_EQ(steps(1), "B leaves, B exits, B ends, D enters, D is there, ");
}

TEST_F(TransitionTest, CleansUpItsSceneIfItNeverStarts)
{
    director->replaceScene(TransitionScene::create(1, next()));
    director->replaceScene(next('C'));
    EXPECT_EQ(steps(1), "A leaves, A exits, A ends, C enters, C is there, ");
    EXPECT_FALSE(TransitionScene::create(1, nullptr));
    EXPECT_FALSE(TransitionScene::create(1, director->getRunningScene()));
}

TEST_F(TransitionTest, KeepsTheSceneOfAnotherTransitionIfItNeverStarts)
{
    const RefPtr a = stage.scene();
    director->replaceScene(TransitionScene::create(1, next()));
    steps(1);
    calls.clear();
    director->replaceScene(TransitionScene::create(1, a));
    director->replaceScene(next('C'));
    EXPECT_EQ(calls, "");
    EXPECT_EQ(steps(1), "A exits, B leaves, B exits, A ends, B ends, C enters, C is there, ");
}

TEST_F(TransitionTest, DrawsNothingAsAChild)
{
    for (int i = 0; i < 20; ++i) stage.scene()->addChild(TransitionScene::create(1, next()));
    steps(1);   // otherwise, each transition would draw the scene that contains it
    EXPECT_EQ(look(), std::string(12, 'r'));
}

TEST_F(TransitionTest, DoesNotStartIfAHandlerRemovesIt)
{
    struct Leaving : TransitionScene {
        bool started = false;
        void start() override { started = true; }
    };
    FakeScriptEngine scripts;
    const auto transition = makeRef<Leaving>();
    transition->initWithDuration(1, next());
    transition->_scriptID = 1;
    scripts.onEvent = [&](const ScriptEvent& event) {
        if (std::get<NodeScriptData>(event).action == ScriptNodeAction::enter) transition->removeFromParent();
        return 0;
    };
    stage.scene()->addChild(transition);
    EXPECT_FALSE(transition->started);
}

TEST_F(TransitionTest, RejectsItselfAsTheNewScene)
{
    const auto transition = makeRef<TransitionPageTurn>();
    EXPECT_FALSE(transition->initWithDuration(1, transition, false));
    EXPECT_TRUE(transition->initWithDuration(1, next(), false));
    EXPECT_FALSE(transition->initWithDuration(1, TransitionFade::create(1, transition), false));
    director->replaceScene(transition);
    steps(8);
    EXPECT_EQ(look(), std::string(12, 'g'));
}

template<class T, auto... more> TransitionScene* make(Scene* scene) { return T::create(1, scene, more...); }

TEST_F(TransitionTest, TheImageOfTheOldSceneIsOpaque)
{
    for (auto create : {make<TransitionCrossFade>, make<TransitionProgressHorizontal>, make<TransitionSplitRows>}) {
        auto* old = Scene::create();   // the right half is empty, and the left half is behind a half-transparent layer
        old->addChild(LayerColor::create(Color4B::RED, 30, 40));
        old->addChild(LayerColor::create({0, 0, 0, 128}, 30, 40));
        stage.run(old);
        const Color4B dimmed = stage.pixel(15, 20);
        director->replaceScene(create(next()));
        steps(1);
        EXPECT_EQ(stage.pixel(15, 20).r, dimmed.r);
        EXPECT_EQ(stage.pixel(15, 20).g, 0);
        EXPECT_EQ(stage.pixel(45, 20).g, 0);
        steps(8);
    }
}

TEST_F(TransitionTest, CoversNodesOfEveryGlobalZOrder)
{
    const auto raise = [](Scene* scene, float globalZOrder) {
        scene->getChildren().front()->setGlobalZOrder(globalZOrder);
        return scene;
    };
    const RefPtr<Node> notification = LayerColor::create(Color4B::BLUE, 10, 10);
    raise(stage.scene(), 5);
    director->setNotificationNode(notification);
    director->replaceScene(TransitionFade::create(1, raise(next(), -5), Color3B::BLACK));
    steps(4);
    EXPECT_EQ(stage.pixel(30, 20), Color4B::BLACK);
    EXPECT_EQ(stage.pixel(5, 5), Color4B::BLUE);
    steps(8);
    raise(stage.scene(), 5);
    director->replaceScene(TransitionMoveInL::create(1, raise(TestScene::create('C', Color4B::RED), -5)));
    steps(5);
    EXPECT_EQ(stage.pixel(30, 20), Color4B::RED);
    EXPECT_EQ(stage.pixel(5, 5), Color4B::BLUE);
    director->setNotificationNode(nullptr);
}

/// Each transition starts with the old scene, ends with the new one, and leaves both scenes unchanged.
TEST_F(TransitionTest, ShowsBothScenes)
{
    for (auto create : {make<TransitionMoveInL>, make<TransitionMoveInR>, make<TransitionMoveInT>,
             make<TransitionMoveInB>, make<TransitionSlideInL>, make<TransitionSlideInR>, make<TransitionSlideInT>,
             make<TransitionSlideInB>, make<TransitionShrinkGrow>, make<TransitionRotoZoom>, make<TransitionJumpZoom>,
             make<TransitionFlipX>, make<TransitionFlipY>, make<TransitionFlipAngular>, make<TransitionZoomFlipX>,
             make<TransitionZoomFlipY>, make<TransitionZoomFlipAngular>, make<TransitionFade>,
             make<TransitionCrossFade>, make<TransitionTurnOffTiles>, make<TransitionSplitCols>,
             make<TransitionSplitRows>, make<TransitionFadeTR>, make<TransitionFadeBL>, make<TransitionFadeUp>,
             make<TransitionFadeDown>, make<TransitionProgressRadialCCW>, make<TransitionProgressRadialCW>,
             make<TransitionProgressHorizontal>, make<TransitionProgressVertical>, make<TransitionProgressInOut>,
             make<TransitionProgressOutIn>, make<TransitionPageTurn, false>, make<TransitionPageTurn, true>,
             make<TransitionFlipX, TransitionSceneOriented::Orientation::rightOrBottom>}) {
        const RefPtr<Scene> old = TestScene::create('A', Color4B::RED), scene = next();
        stage.run(old);
        TransitionScene* transition = create(scene);
        SCOPED_TRACE(typeid(*transition).name());
        director->replaceScene(transition);
        steps(1);
        EXPECT_EQ(look(), std::string(12, 'r'));
        steps(1);
        EXPECT_EQ(look(), std::string(12, 'r'));
        steps(2);
        EXPECT_NE(look(), std::string(12, 'r'));
        steps(2);   // the last frame of the transition
        EXPECT_EQ(look(), std::string(12, 'g'));
        steps(1);
        EXPECT_EQ(director->getRunningScene(), scene);
        for (Scene* one : {old.get(), scene.get()}) EXPECT_EQ(one->getNodeToParentTransform(), Mat4::IDENTITY);
    }
}

}
