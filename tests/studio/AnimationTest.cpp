#include "tests/studio/StudioStage.h"

using namespace cc;
using ccs::ActionManagerEx;
using ccs::ActionObject;
using std::string;

namespace {

const string slide = "{'frameid': 0, 'positionx': 0}, {'frameid': 4, 'positionx': 100}";   // one second long

struct UIAnimationTest : StudioStage {
    /// Shows a widget with the animation "go". It has these frames, four in a second.
    ui::Widget* load(const string& frames)
    {
        auto* widget = loadLayout("{'widgetTree': {'classname': 'Panel', 'options': {'actiontag': 5}}, 'animation': "
                                  "{'actionlist': [{'name': 'go', 'unittime': 0.25, 'actionnodelist': ["
                                  "{'ActionTag': 5, 'actionframelist': [" +
                                      frames + "]}, {'ActionTag': 6}]}]}}",
            "ui/x.json");
        stage.scene()->addChild(widget);
        return widget;
    }
    static ActionObject* go() { return ActionManagerEx::getInstance()->getActionByName("x.json", "go"); }
    void wait(float seconds) { stage.steps(int(seconds * 8), 0.125f); }
    void play(std::function<void()> atEnd = {})
    {
        go()->play(CallFunc::create([this, atEnd] {
            ++ends;
            if (atEnd) atEnd();
        }));
        stage.step();   // actions only start in their first step
    }

    int ends = 0;
};

TEST_F(UIAnimationTest, AnimatesAllPropertiesAndReportsItsEndOnce)
{
    auto* widget =
        load("{'frameid': 0, 'positionx': 10, 'scalex': 1, 'scaley': 1, 'rotation': 0, 'opacity': 0, 'colorr': 0},"
             "{'frameid': 2, 'positionx': 20, 'positiony': 8, 'opacity': 128},"
             "{'frameid': 4, 'positionx': 0, 'scalex': 3, 'rotation': 90, 'colorr': 200, 'colorb': 100}");
    EXPECT_EQ(1, go()->getTotalTime());
    EXPECT_FALSE(ActionManagerEx::getInstance()->getActionByName("ui/x.json", "go"));
    play();
    EXPECT_EQ(Vec2(10, 0), widget->getPosition());
    wait(0.5f);
    EXPECT_TRUE(go()->isPlaying());
    EXPECT_EQ(Vec2(20, 8), widget->getPosition());
    EXPECT_EQ(Vec3(2, 0.5f, 45), Vec3(widget->getScaleX(), widget->getScaleY(), widget->getRotation()));
    EXPECT_EQ(128, widget->getOpacity());
    EXPECT_EQ(Color3B(100, 0, 50), widget->getColor());
    EXPECT_EQ(0, ends);
    wait(2);
    EXPECT_EQ(Vec2::ZERO, widget->getPosition());
    EXPECT_EQ(1, ends);
    EXPECT_FALSE(go()->isPlaying());

    go()->setUnitTime(0.125f);
    go()->play();   // still calls the same callback
    wait(0.75f);
    EXPECT_EQ(2, ends);
}

TEST_F(UIAnimationTest, CanJumpToAnyTime)
{
    auto* widget =
        load("{'frameid': 2, 'positionx': 10, 'rotation': 0}, {'frameid': 6, 'positionx': 50, 'rotation': 720}");
    const std::tuple<float, float, float> cases[]{{0, 10, 0}, {1.5f, 50, 720}, {0.75f, 20, 180}, {9, 20, 180}};
    for (const auto& [time, x, rotation] : cases) {
        go()->updateToFrameByTime(time);
        EXPECT_EQ(Vec2(x, rotation), Vec2(widget->getPositionX(), widget->getRotation())) << time;
    }
}

TEST_F(UIAnimationTest, AppliesTheEasingOfAFrame)
{
    const std::pair<string, float> cases[]{{"0", 50}, {"4", 25}, {"11", 93.75f}, {"31", 50}, {"-2", 50},
        {"-1, 'tweenParameter': [0, null, 0, 1]", 12.5f}, {"-1, 'tweenParameter': [1]", 50}};
    for (const auto& [type, x] : cases) {
        ActionManagerEx::getInstance()->releaseActions();
        auto* widget =
            load("{'positionx': 0, 'tweenType': 7}, {'frameid': 4, 'positionx': 100, 'tweenType': " + type + "}");
        go()->updateToFrameByTime(0.5f);
        EXPECT_FLOAT_EQ(x, widget->getPositionX()) << type;
    }
}

TEST_F(UIAnimationTest, LoopsUntilItsCallbackStopsItOrRemovesItsWidgets)
{
    load(slide);
    go()->setLoop(true);
    play([&] {
        if (ends == 3) go()->stop();
    });
    wait(6);
    EXPECT_EQ(3, ends);

    play([&] { stage.scene()->removeAllChildren(); });
    wait(3);
    EXPECT_EQ(4, ends);
}

TEST_F(UIAnimationTest, DoesNotCallItsCallbackIfItIsInterrupted)
{
    const std::tuple<const char*, void (*)(Node*), float> cases[]{
        {"stop", [](Node*) { go()->stop(); }, 50},
        {"release", [](Node*) { ActionManagerEx::getInstance()->releaseActionsByJsonName("x.json"); }, 50},
        {"remove", [](Node* widget) { widget->removeFromParent(); }, 50},
        {"new unit time", [](Node*) { go()->setUnitTime(1), go()->stop(); }, 50},
        {"release all", [](Node*) { ActionManagerEx::getInstance()->releaseActions(); }, 100},
        {"destroy", [](Node*) { ActionManagerEx::destroyInstance(); }, 100},
    };
    for (const auto& [name, interrupt, x] : cases) {
        ActionManagerEx::destroyInstance();
        const RefPtr widget = load(slide);
        play();
        wait(0.5f);
        interrupt(widget);
        wait(1);
        EXPECT_EQ(x, widget->getPositionX()) << name;
        EXPECT_EQ(0, ends) << name;
        EXPECT_FALSE(go() && go()->isPlaying()) << name;
    }
}

TEST_F(UIAnimationTest, ContinuesWithoutAWidgetThatWasRemovedOrStopped)
{
    const std::pair<const char*, void (*)(Node&)> cases[]{
        {"removed", [](Node& widget) { widget.removeFromParent(); }},
        {"taken out for later", [](Node& widget) { widget.removeFromParentAndCleanup(false); }},
        {"stopped", [](Node& widget) { widget.stopAllActions(); }},
        {"told to pause", [](Node&) { go()->pause(); }},
    };
    const auto item = [](int tag) {
        return "{'classname': 'Panel', 'options': {'actiontag': " + std::to_string(tag) + "}}";
    };
    const auto track = [](int tag) {
        return "{'ActionTag': " + std::to_string(tag) + ", 'actionframelist': [" + slide + "]}";
    };
    for (const auto& [name, leave] : cases) {
        ActionManagerEx::destroyInstance();
        auto* root = loadLayout("{'widgetTree': {'classname': 'Panel', 'children': [" + item(1) + "," + item(2) +
                                    "]}, 'animation': {'actionlist': [{'name': 'go', 'loop': true, 'unittime': 0.25, "
                                    "'actionnodelist': [" +
                                    track(1) + "," + track(2) + "]}]}}",
            "x.json");
        stage.scene()->addChild(root);
        const RefPtr first(root->getChildren()[0]), second(root->getChildren()[1]);
        ends = 0;
        play();
        wait(0.5f);
        leave(*first);
        wait(2);
        EXPECT_EQ(2, ends) << name;
        EXPECT_GT(second->getPositionX(), 0) << name;
        wait(1);
        EXPECT_EQ(3, ends) << name;
    }
}

TEST_F(UIAnimationTest, SurvivesACallbackThatDestroysEverything)
{
    load(slide);
    go()->setLoop(true);
    play([&] {
        go()->play(nullptr);
        ActionManagerEx::destroyInstance();
        stage.scene()->removeAllChildren();
    });
    wait(3);
    EXPECT_EQ(1, ends);
}

TEST_F(UIAnimationTest, RetainsItsWidgetsWhileItPlays)
{
    auto* widget = load("{'positionx': 0, 'scalex': 1}, {'frameid': 4, 'positionx': 100, 'scalex': 2}");
    play();
    widget->removeFromParentAndCleanup(false);
    stage.step();
    EXPECT_TRUE(go()->hasWidgets());
    go()->stop();
    EXPECT_FALSE(go()->hasWidgets());
}

TEST_F(UIAnimationTest, AnimatesTheNextCopyOfALayoutIfTheFirstIsRemoved)
{
    auto *first = load(slide), *second = load(slide);
    play();
    wait(2);
    EXPECT_EQ(100, first->getPositionX());
    EXPECT_EQ(0, second->getPositionX());

    first->removeFromParent();
    play();
    wait(2);
    EXPECT_EQ(100, second->getPositionX());

    second->removeFromParent();
    play();
    go()->updateToFrameByTime(0.5f);
    wait(0.125f);
    EXPECT_EQ(3, ends);   // without widgets, the animation ends immediately
}

TEST_F(UIAnimationTest, TheNewestAnimationControlsAProperty)
{
    const auto animation = [](const string& name, const string& frames, const string& more = "") {
        return "{'name': '" + name + "', 'unittime': 0.25, " + more +
               "'actionnodelist': [{'ActionTag': 5, 'actionframelist': [" + frames + "]}]}";
    };
    auto* menu = loadLayout(
        "{'widgetTree': {'classname': 'Panel', 'options': {'actiontag': 5}}, 'animation': {"
        "'actionlist': [" +
            animation("open", slide) + "," + animation("close", "{'positionx': 100}, {'frameid': 2, 'positionx': 0}") +
            "," + animation("hide", "{'positionx': -50}") + "," +
            animation("breathe", "{'scalex': 2, 'positionx': 7}, {'frameid': 1, 'scalex': 3}", "'loop': true, ") +
            "]}}",
        "x.json");
    stage.scene()->addChild(menu);
    const auto animationNamed = [](const char* name) {
        return ActionManagerEx::getInstance()->getActionByName("x.json", name);
    };
    const std::tuple<const char*, const char*, float> cases[]{
        {"open", "close", 25}, {"open", "hide", -50},   // the single frame of "hide" applies immediately
        {"breathe", "close", 25},                       // the next rounds of "breathe" don't take control back
    };
    bool hasEnded;
    for (const auto& [first, last, x] : cases) {
        hasEnded = false;
        animationNamed(first)->play(CallFunc::create([&] { hasEnded = true; }));
        wait(0.5f);
        animationNamed(last)->play();
        wait(0.5f);
        EXPECT_EQ(x, menu->getPositionX()) << first << ", " << last;
        EXPECT_EQ(first == string("breathe"), hasEnded);
        wait(0.5f);
        EXPECT_TRUE(hasEnded);
    }
    EXPECT_GE(menu->getScaleX(), 2);
}

}
