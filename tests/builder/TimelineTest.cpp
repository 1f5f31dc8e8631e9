#include "engine/2d/particle/ParticleSystem.h"
#include "engine/audio/SimpleAudioEngine.h"
#include "engine/audio/mixer/Mixer.h"
#include "engine/scene/action/tweenfunc.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/builder/BuilderTest.h"

using namespace cc;
using namespace ccb;
using test::Record, test::Track;

namespace {

using Texts = std::vector<std::string>;

class TimelineTest : public BuilderTest {
protected:
    /// Shows a scene of 200 x 100 points with one actor, and plays its first timeline.
    void play(const Record& record, const std::vector<test::Timeline>& timelines = {{"only", 1}}, Ref* owner = nullptr)
    {
        if (root.get()) root.get()->removeFromParent();
        root =
            read({{.properties = {{SIZE, "contentSize", {100, 100, 1}}}, .children = {record}}, timelines, 0}, owner);
        actor = root.get()->getChildren()[0];
        manager = managerOf(root.get());
        stage.scene()->addChild(root.get());
        begin();
    }
    void begin() { stage.step(); }   // the first frame of an action takes no time
    void wait(float seconds) { stage.steps(int(std::lround(seconds * 16)), 1 / 16.0f); }

    static Track turn(int sequence, int from, int to)
    {
        return {sequence, DEGREES, "rotation", {{0, {from}}, {1, {to}}}};
    }

    WeakPtr<Node> root;
    Node* actor = nullptr;
    RefPtr<CCBAnimationManager> manager;
};

struct Listener : Ref, CCBAnimationManagerDelegate, CCBSelectorResolver {
    Texts heard;
    std::function<void()> react = [] {};

    void sequenceDidComplete(const std::string& name) override { heard.push_back(name + " is over"); }
    KeyframeHandler resolveCallFuncSelector(Ref*, const std::string& name) override
    {
        return [=, this](Node*) {
            heard.push_back(name);
            react();
        };
    }
};

}

TEST_F(TimelineTest, InterpolatesAllPropertiesBetweenKeyframes)
{
    CCBReader::setResolutionScale(2);
    const struct {
        PropertyType type;
        std::string name;
        test::Fields base, from, to;
        float (*measure)(Node&);
        std::array<float, 3> way;   // the expected values at the start, in the middle and at the end
    } cases[] = {
        {POSITION, "position", {0, 0, 4}, {10, 0}, {50, 0}, [](Node& n) { return n.getPositionX(); }, {20, 60, 100}},
        {SCALE_LOCK, "scale", {1, 1, 1}, {1, 1}, {1, 3}, [](Node& n) { return n.getScaleY(); }, {2, 4, 6}},
        {FLOAT_XY, "skew", {0, 0}, {0, 4}, {0, 8}, [](Node& n) { return n.getSkewY(); }, {4, 6, 8}},
        {DEGREES, "rotation", {0}, {350}, {10}, [](Node& n) { return n.getRotation(); }, {350, 180, 10}},
        {DEGREES, "rotationX", {0}, {2}, {722}, [](Node& n) { return n.getRotationSkewX(); }, {2, 362, 722}},
        {DEGREES, "rotationY", {0}, {2}, {-2}, [](Node& n) { return n.getRotationSkewY(); }, {2, 0, -2}},
        {BYTE, "opacity", {0}, {200}, {100}, [](Node& n) -> float { return n.getOpacity(); }, {200, 150, 100}},
        {COLOR3, "color", {0, 0, 0}, {0, 0, 20}, {9, 9, 40}, [](Node& n) -> float { return n.getColor().b; },
            {20, 30, 40}},
        {CHECK, "visible", {1}, {0}, {1}, [](Node& n) -> float { return n.isVisible(); }, {0, 0, 1}},
        {SPRITE_FRAME, "displayFrame", {"", "sheet.png"}, {"sheet.plist", "red.png"}, {"sheet.plist", "green.png"},
            [](Node& n) { return n.getContentSize().height; }, {12, 12, 8}},
    };
    for (const auto& [type, name, base, from, to, measure, way] : cases) {
        play({"CCSprite", {{type, name, base}}, {{0, type, name, {{0, from}, {1, to}}}}});
        for (float expected : way) {
            EXPECT_NEAR(expected, measure(*actor), 0.01) << name;
            wait(0.5f);
        }
    }
    EXPECT_EQ("", takeLog());
}

TEST_F(TimelineTest, AppliesTheEasingOfAKeyframe)
{
    using namespace tweenfunc;
    std::vector<float> afterAQuarter{0, 0.25f, 1 / 64.0f, std::pow(0.25f, 1 / 3.0f), 1 / 16.0f};
    for (Curve curve : {Curve::elastic, Curve::bounce, Curve::back})
        for (Mode mode : {Mode::in, Mode::out, Mode::inOut}) afterAQuarter.push_back(tween(0.25f, curve, mode, 3));
    afterAQuarter.push_back(0.25f);   // for an unknown easing

    for (int easing = 0; float part : afterAQuarter) {
        play({.tracks = {{0, DEGREES, "rotation", {{0, {0}, easing, 3}, {1, {100}}}}}});
        wait(0.25f);
        EXPECT_NEAR(100 * part, actor->getRotation(), 0.01) << easing;
        wait(0.75f);
        EXPECT_NEAR(100, actor->getRotation(), 0.01) << easing;
        ++easing;
    }
    EXPECT_EQ("CCBReader: Unkown easing type 14\n", takeLog());
}

TEST_F(TimelineTest, TweensToItsStartAndResetsOtherProperties)
{
    play({"CCSprite", {{BYTE, "opacity", {200}}, {SPRITE_FRAME, "displayFrame", {"sheet.plist", "green.png"}}},
             {{0, BYTE, "opacity", {{0, {0}}}}, {0, SPRITE_FRAME, "displayFrame", {{0, {"sheet.plist", "red.png"}}}},
                 {1, DEGREES, "rotation", {{0.5, {40}}, {1, {80}}}}}},
        {{"hidden", 1}, {"turn", 1}});
    EXPECT_EQ(0, actor->getOpacity());
    EXPECT_EQ(0, actor->getNumberOfRunningActions());

    manager->runAnimationsForSequenceNamedTweenDuration("turn", 0.5f);
    begin();
    wait(0.25f);
    EXPECT_EQ(100, actor->getOpacity());
    EXPECT_EQ(20, actor->getRotation());
    wait(0.75f);
    EXPECT_EQ(Size(8, 8), actor->getContentSize());
    EXPECT_NEAR(40, actor->getRotation(), 0.01);
    wait(0.25f);
    EXPECT_NEAR(60, actor->getRotation(), 0.01);
    EXPECT_STREQ("turn", manager->getRunningSequenceName());
    wait(0.25f);
    EXPECT_EQ(nullptr, manager->getRunningSequenceName());
}

TEST_F(TimelineTest, ReachesTheFirstKeyframeBeforeItContinues)
{
    const struct {
        float speed, first;
        std::vector<float> positions;   // after each quarter of a second
    } cases[] = {
        {0.5, 0, {20, 40, 40, 40, 45}},         // reaches 40 after the tween of 0.5 s, and waits for the sequence
        {1, 0, {20, 40, 50, 60, 70, 80, 80}},   // leaves 40 at once
        {2, 0, {40, 60, 80, 80}},               // the tween takes only 0.25 s
        {2, 1, {20, 40, 40, 60, 80, 80}},       // the first keyframe is late enough for the whole tween
    };
    for (const auto& [speed, first, positions] : cases) {
        const Track track{1, POSITION, "position", {{first, {40, 0}}, {first + 1, {80, 0}}}};
        play({.properties = {{POSITION, "position", {0, 0, 0}}}, .tracks = {track}}, {{"rest", 1}, {"move", 2}});
        manager->runAnimationsForSequenceNamedTweenDurationWithSpeed("move", 0.5f, speed);
        begin();
        for (float expected : positions) {
            wait(0.25f);
            EXPECT_NEAR(expected, actor->getPositionX(), 0.01) << speed << " " << first;
        }
    }
}

TEST_F(TimelineTest, ChainsSequencesAtTheSameSpeedAndReportsTheirEnd)
{
    play({.tracks = {turn(0, 0, 10), turn(1, 100, 200)}}, {{"in", 1, 1}, {"loop", 1, 1}, {"lost", 1, 9}});
    auto* listener = autoreleased<Listener>();
    manager->setDelegate(listener);
    wait(0.5f);
    manager->runAnimationsForSequenceNamedWithSpeed("in", 2);   // the previous sequence never completes
    manager->runAnimationsForSequenceNamed("none of them");
    begin();
    wait(0.5f);
    EXPECT_EQ(Texts{"in is over"}, listener->heard);
    EXPECT_STREQ("loop", manager->getRunningSequenceName());
    wait(0.25f);
    EXPECT_NEAR(150, actor->getRotation(), 13);
    wait(1);
    EXPECT_EQ((Texts{"in is over", "loop is over", "loop is over"}), listener->heard);

    manager->runAnimationsForSequenceNamed("lost");
    wait(2);
    EXPECT_EQ("lost", manager->getLastCompletedSequenceName());
    EXPECT_EQ(nullptr, manager->getRunningSequenceName());
}

TEST_F(TimelineTest, AppliesTheLastKeyframesAtAnyFrameRate)
{
    const RefPtr owner(autoreleased<Listener>());
    const test::Timeline loop{"loop", 0.5, 0, {{0.1, "a", 2}, {0.42, "b", 2}, {0.5, "c", 2}}};
    const test::Timeline way{"way", 0.5, 1}, rest{"rest", 1};
    for (const int framesPerSecond : {60, 30, 5}) {
        play({}, {loop}, owner);
        owner->heard.clear();
        while (std::ranges::count(owner->heard, "a") < 3) stage.step(1.0f / framesPerSecond);
        EXPECT_EQ((Texts{"a", "b", "c", "a", "b", "c", "a"}), owner->heard) << framesPerSecond;

        root.get()->removeFromParent();
        // The rotation has no base value, so the next sequence doesn't reset it.
        const Track turn{0, DEGREES, "rotation", {{0, {0}}, {0.5, {90}}}};
        root = read({{.tracks = {turn}, .children = {{.tracks = {turn}}}}, {way, rest}, 0});
        stage.scene()->addChild(root.get());
        while (managerOf(root.get())->getLastCompletedSequenceName() != "way") stage.step(1.0f / framesPerSecond);
        EXPECT_FLOAT_EQ(90, root.get()->getRotation()) << framesPerSecond;
        EXPECT_FLOAT_EQ(90, root.get()->getChildren()[0]->getRotation()) << framesPerSecond;
    }
}

TEST_F(TimelineTest, UpdatesAllNodesBeforeACallbackStartsAnotherSequence)
{
    const RefPtr owner(autoreleased<Listener>());
    const Track turn{0, DEGREES, "rotation", {{0, {0}}, {0.5, {90}}}};
    root = read(
        {{.tracks = {turn}, .children = {{.tracks = {turn}}}}, {{"way", 0.5, -1, {{0.5, "on", 2}}}, {"rest", 1}}, 0},
        owner);
    stage.scene()->addChild(root.get());
    owner->react = [&] { managerOf(root.get())->runAnimationsForSequenceNamed("rest"); };
    stage.steps(10, 0.11f);
    EXPECT_EQ(Texts{"on"}, owner->heard);
    for (const Node* node : {root.get(), root.get()->getChildren()[0]}) EXPECT_FLOAT_EQ(90, node->getRotation());
}

TEST_F(TimelineTest, SurvivesACallbackThatRemovesTheScene)
{
    const RefPtr owner(autoreleased<Listener>());
    play({},
        {{"only", 2, 0,
            {{0.25, "", 2}, {0.5, "first", 2}, {0.5, "of the root", 1}, {1, "second", 2}, {1, "third", 2}}}},
        owner);
    wait(0.4375f);
    EXPECT_EQ(Texts{}, owner->heard);
    wait(0.125f);
    EXPECT_EQ(Texts{"first"}, owner->heard);

    owner->react = [&] {
        root.get()->removeFromParent();
        manager = nullptr;
        reader = nullptr;
    };
    wait(3);
    EXPECT_EQ((Texts{"first", "second", "third"}), owner->heard);   // the last two callbacks have the same time
    EXPECT_FALSE(root.get());
}

TEST_F(TimelineTest, ContinuesWithoutDestroyedNodes)
{
    play({.tracks = {turn(0, 0, 10)}}, {{"loop", 0.25, 0}});
    const WeakPtr<Node> gone(actor);
    actor->removeFromParent();
    wait(1);
    EXPECT_FALSE(gone.get());
    EXPECT_STREQ("loop", manager->getRunningSequenceName());

    root.get()->removeFromParent();
    EXPECT_FALSE(manager->getRootNode());
    manager->runAnimationsForSequenceNamed("loop");
}

TEST_F(TimelineTest, ReleasesARemovedOutletWithItsManager)
{
    play({.tracks = {turn(0, 0, 10)}}, {{"loop", 0.25, 0}});
    const WeakPtr<Node> outlet(actor);
    manager->addDocumentOutletNode(actor);
    actor->removeFromParent();
    wait(1);
    EXPECT_TRUE(outlet.get());   // the list retains it, because a script may add it again

    root.get()->removeFromParent();
    manager = nullptr;
    reader = nullptr;
    EXPECT_FALSE(outlet.get());
}

TEST_F(TimelineTest, SkipsPropertiesThatANodeDoesNotHave)
{
    play({.tracks = {
              {0, SPRITE_FRAME, "displayFrame", {{0, {"sheet.plist", "red.png"}}, {1, {"sheet.plist", "red.png"}}}},
              {0, DEGREES, "position", {{0, {1}}, {1, {2}}}}, {0, BYTE, "opacity", {}},
              {0, FLOAT, "wobble", {{0, {}}, {1, {}}}}}});
    wait(1);
    EXPECT_EQ(255, actor->getOpacity());
    EXPECT_EQ(
        "unsupported property name is wobble\nCCBReader: Failed to create animation for property: wobble\n", takeLog());
}

TEST_F(TimelineTest, RestartsParticles)
{
    play({.children = {{"CCParticleSystemQuad"}}});
    auto* particles = static_cast<ParticleSystem*>(actor->getChildren()[0]);
    particles->stopSystem();
    manager->runAnimationsForSequenceNamed("only");
    EXPECT_TRUE(particles->isActive());
}

TEST_F(TimelineTest, PlaysSoundsAndIgnoresTheirPitchPanAndGain)
{
    const std::string file = std::filesystem::current_path() / "games/builder/res/blub.wav";
    const auto loudnessOnTheRight = [] {
        std::vector<float> heard;
        ccaudio::Mixer::step(0.1, &heard);
        float loudest = 0;
        for (std::size_t i = 1; i < heard.size(); i += 2) loudest = std::max(loudest, heard[i]);
        return loudest;
    };
    play({}, {{.name = "only", .duration = 1, .sounds = {{0.5, file, 2, -1, 0}}}});
    wait(0.25f);
    EXPECT_LT(loudnessOnTheRight(), 0.01);
    wait(0.5f);
    EXPECT_GT(loudnessOnTheRight(), 0.1);
    ccaudio::SimpleAudioEngine::end();
}
