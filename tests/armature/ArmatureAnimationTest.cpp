#include "tests/armature/Rig.h"

#include <cmath>

using namespace ccs;

namespace {

class ArmatureAnimationTest : public test::Rig {
protected:
    static std::string movement(const std::string& name, const std::string& settings, const std::string& keyframes,
        const std::string& trackSettings = "")
    {
        return "{'name': '" + name + "', " + settings + ", 'mov_bone_data': [{'name': 'a', " + trackSettings +
               "'frame_data': [" + keyframes + "]}]}";
    }

    /// Shows an armature with one bone, which can be red or green.
    void showWith(const std::string& movements)
    {
        ArmatureDataManager::destroyInstance();
        define("x", "{'name': 'a', 'display_data': [{'name': 'r'}, {'name': 'g'}]}", movements);
        show("x");
    }
};

}

TEST_F(ArmatureAnimationTest, InterpolatesBonesBetweenKeyframes)
{
    const struct {
        const char *what, *keyframes;
        int frame;
        float x;
    } cases[] = {
        {"linear", "{}, {'fi': 10, 'x': 100}", 5, 50},
        {"eased", "{'twE': 4}, {'fi': 10, 'x': 100}", 5, 25},
        {"custom", "{'twE': -1, 'twEP': [0, 0, 0, 1]}, {'fi': 10, 'x': 100}", 5, 12.5f},
        {"not tweened", "{'x': 7, 'tweenFrame': false}, {'fi': 10, 'x': 100}", 9, 7},
        {"not eased at all", "{'x': 7}, {'fi': 2, 'x': 50, 'twE': 10000}, {'fi': 10, 'x': 100}", 5, 7},
        {"before the first", "{'fi': 8, 'x': 3}, {'fi': 10, 'x': 100}", 5, 3},
        {"long after the last", "{}, {'fi': 10, 'x': 100}", 40, 100},
        {"exactly on one", "{'tweenFrame': false}, {'fi': 31, 'x': 1, 'tweenFrame': false}, {'fi': 59}", 31, 1},
        {"hidden, then shown", "{'dI': -1}, {'fi': 10, 'x': 100}", 5, 100},
        {"shown, then hidden", "{'x': 7}, {'fi': 10, 'x': 100, 'dI': -1}", 5, 7},
    };
    for (const auto& [what, keyframes, frame, x] : cases) {
        showWith(movement("m", "'dr': 60", keyframes));
        animation->play("m");
        animation->gotoAndPause(frame);
        pass(3);
        EXPECT_NEAR(x, pose("a").x, 1e-3) << what;
        EXPECT_EQ(frame, animation->getCurrentFrameIndex()) << what;
    }
}

TEST_F(ArmatureAnimationTest, CanBePausedAndStopped)
{
    showWith(movement("m", "'dr': 101, 'drTW': 100", "{}, {'fi': 100, 'x': 100}"));
    animation->playWithIndex(0);
    const struct {
        void (ArmatureAnimation::*call)();
        float x;   // after 10 more frames
    } cases[]{{&ArmatureAnimation::pause, 0}, {&ArmatureAnimation::resume, 10}, {&ArmatureAnimation::stop, 10}};
    for (const auto& [call, x] : cases) {
        (animation->*call)();
        pass(10);
        EXPECT_NEAR(x, pose("a").x, 1e-3);
    }
}

TEST_F(ArmatureAnimationTest, BlendsIntoAMovementAndReportsItsStartAndEnd)
{
    showWith(
        movement("rest", "'dr': 0", "{}") + "," +
        movement("m", "'dr': 11, 'to': 10, 'drTW': 30, 'lp': false", "{'x': 100}, {'fi': 10, 'x': 400, 'evt': 'end'}"));
    animation->play("m");
    pass(5);
    EXPECT_NEAR(100 * std::sqrt(0.5), pose("a").x, 1e-3);
    pass(4);
    EXPECT_EQ("", takeEvents());
    pass(1);
    EXPECT_EQ("m:start ", takeEvents());
    pass(15);
    EXPECT_NEAR(250, pose("a").x, 1e-3);
    armature->update(1.5f);   // a stalled frame is ignored
    pass(14);
    EXPECT_EQ("m", animation->getCurrentMovementID());
    pass(9);
    EXPECT_EQ("end m:complete ", takeEvents());
    EXPECT_EQ(400, pose("a").x);
    EXPECT_EQ("", animation->getCurrentMovementID());

    animation->play("rest");
    EXPECT_EQ(0, pose("a").x);
    EXPECT_EQ("", takeEvents());
    pass(1);
    EXPECT_EQ("rest:complete ", takeEvents());
}

TEST_F(ArmatureAnimationTest, CanPlayAPoseAgainAtItsEnd)
{
    showWith(movement("pose", "'dr': 0", "{}"));
    int completions = 0;
    animation->setMovementEventCallFunc([&](Armature*, MovementEventType type, const std::string& name) {
        completions += type == COMPLETE;
        animation->play(name);
    });
    animation->play("pose");
    pass(5);
    EXPECT_EQ(5, completions);
}

TEST_F(ArmatureAnimationTest, SendsTheEventsOfKeyframesInEveryLoop)
{
    const std::pair<const char*, const char*> cases[] = {
        {"{'evt': 'a'}, {'fi': 4, 'evt': 'b'}, {'fi': 9, 'evt': 'c'}", "a m:start b c m:loop a b c m:loop a "},
        {"{'evt': 'a'}, {'fi': 10}", "a m:start m:loop a m:loop a "},
        {"{'evt': 'a'}", "a m:start m:loop a m:loop a "},
    };
    for (const auto& [keyframes, expected] : cases) {
        showWith(movement("m", "'dr': 10", keyframes));
        animation->play("m");
        pass(22);
        EXPECT_EQ(expected, takeEvents());
    }
}

TEST_F(ArmatureAnimationTest, SendsAllEventsOfALongStepButNoneOfAJump)
{
    showWith(movement("m", "'dr': 21", "{}, {'fi': 5, 'evt': 'a'}, {'fi': 10, 'evt': 'b'}, {'fi': 20}"));
    animation->play("m");
    armature->update(13 / 60.0f);
    EXPECT_EQ("m:start a b ", takeEvents());
    animation->gotoAndPlay(15);
    animation->gotoAndPlay(21);
    EXPECT_EQ("", takeEvents());
    EXPECT_EQ(15, animation->getCurrentFrameIndex());
}

TEST_F(ArmatureAnimationTest, AppliesDelaysAndSpeeds)
{
    showWith(movement("m", "'dr': 101, 'drTW': 100, 'sc': 0.5", "{}, {'fi': 100, 'x': 100}", "'dl': 0.25, "));
    animation->play("m");
    EXPECT_NEAR(75, pose("a").x, 1e-3);
    pass(10);
    EXPECT_NEAR(80, pose("a").x, 1e-3);
    animation->setSpeedScale(2);
    pass(30);
    EXPECT_NEAR(10, pose("a").x, 1e-3);
}

TEST_F(ArmatureAnimationTest, PlaysAListUntilAnotherMovementIsPlayed)
{
    showWith(movement("a", "'dr': 2", "{}, {'fi': 1, 'evt': 'end'}") + "," + movement("b", "'dr': 2", "{}") + "," +
             movement("pose", "'dr': 0", "{}"));
    animation->playWithNames({"a", "pose", "none", "b"}, -1, false);
    pass(20);
    EXPECT_EQ("a:start end a:complete pose:complete b:start b:complete ", takeEvents());
    animation->playWithIndexes({1, 7});
    pass(4);
    EXPECT_EQ("b:start b:complete b:start b:complete b:start ", takeEvents());
    animation->playWithNames({"pose"});
    pass(3);   // a movement without duration must not cause an endless loop

    animation->playWithNames({"a", "b"});
    animation->setMovementEventCallFunc([&](Armature*, MovementEventType, const std::string&) {
        animation->setMovementEventCallFunc({});
        animation->play("a", -1, 0);
    });
    pass(10);
    EXPECT_EQ("", animation->getCurrentMovementID());
}

TEST_F(ArmatureAnimationTest, ChangesTheDisplayUnlessItIsForced)
{
    showWith(movement("m", "'dr': 9", "{}, {'fi': 3, 'dI': 1}, {'fi': 6, 'dI': -1}") + ", {'name': 'other', 'dr': 9}");
    armature->setPosition(4, 28);
    const auto shownAt = [&](int frame) {
        animation->gotoAndPause(frame);
        return look()[0];
    };
    animation->play("m");
    EXPECT_EQ("rg.", (std::string{shownAt(2), shownAt(3), shownAt(6)}));
    Bone* bone = armature->getBone("a");
    bone->changeDisplayWithName("g", true);
    EXPECT_EQ('g', shownAt(0));

    bone->setIgnoreMovementBoneData(true);
    animation->play("other");
    EXPECT_EQ('g', look()[0]);
    bone->setIgnoreMovementBoneData(false);
    animation->play("other");
    EXPECT_EQ('.', look()[0]);
}

TEST_F(ArmatureAnimationTest, MultipliesTintsWithTheArmatureAndClampsThem)
{
    showWith(movement("m", "'dr': 11", "{'color': {'a': 128}, 'twE': 26}, {'fi': 10}") + "," +
             movement("plain", "'dr': 2", "{}"));
    const cc::Node* skin = armature->getBone("a")->getDisplayRenderNode();
    animation->play("m");
    EXPECT_EQ(128, skin->getOpacity());
    armature->setOpacity(128);
    EXPECT_EQ(64, skin->getOpacity());
    armature->setColor(cc::Color3B::RED);
    EXPECT_EQ(cc::Color3B::RED, skin->getColor());
    animation->gotoAndPause(6);   // the easing overshoots here
    EXPECT_EQ(128, skin->getOpacity());
    animation->gotoAndPause(0);
    animation->play("plain");
    EXPECT_EQ(128, skin->getOpacity());
}

TEST_F(ArmatureAnimationTest, StartsTheMovementsOfNestedArmatures)
{
    define("inner", "{'name': 'a'}", movement("m", "'dr': 2, 'lp': false", "{}"));
    manager()->addArmatureFileInfo(write("x.xml", R"(<s>
        <armatures><armature name='x'><b name='a'><d name='inner' isArmature='1'/></b></armature></armatures>
        <animations><animation name='x'>
            <mov name='m' dr='10'><b name='a'><f dr='4'/><f dr='6' mov='m'/></b></mov>
        </animation></animations></s>)"));
    show("x");
    int completions = 0;
    armature->getBone("a")->getNestedAnimation()->setMovementEventCallFunc(
        [&](Armature*, MovementEventType type, const std::string&) { completions += type == COMPLETE; });
    animation->play("m");
    pass(30);
    EXPECT_EQ(3, completions);
}

TEST_F(ArmatureAnimationTest, AllowsAListenerOfANestedArmatureToStartAnotherMovement)
{
    define("inner", "{'name': 'a'}", movement("m", "'dr': 2", "{}"));
    manager()->addArmatureFileInfo(write("x.xml", R"(<s>
        <armatures><armature name='x'>
            <b name='a'><d name='inner' isArmature='1'/></b><b name='b'><d name='r'/></b>
        </armature></armatures>
        <animations><animation name='x'>
            <mov name='m' dr='100'><b name='a'><f dr='100' mov='m'/></b><b name='b'><f dr='100'/></b></mov>
            <mov name='other' dr='101' drTW='100'><b name='b'><f dr='100'/><f dr='1' x='100'/></b></mov>
        </animation></animations></s>)"));
    show("x");
    armature->getBone("a")->getNestedAnimation()->setMovementEventCallFunc(
        [&](Armature*, MovementEventType, const std::string&) { animation->play("other"); });
    animation->play("m");
    pass(10);
    EXPECT_EQ("other", animation->getCurrentMovementID());
    EXPECT_NEAR(10, pose("b").x, 1e-3);
}

TEST_F(ArmatureAnimationTest, AppliesItsSpeedToRunningMovementsOfNestedArmatures)
{
    define("inner", "{'name': 'a'}", movement("m", "'dr': 21, 'lp': false", "{}, {'fi': 20, 'x': 100}"));
    define("x", "{'name': 'a', 'display_data': [{'displayType': 1, 'name': 'inner'}]}", test::standing({"a"}));
    const cc::RefPtr inner = show("x")->getBone("a")->getChildArmature();
    int completions = 0;
    inner->getAnimation()->setMovementEventCallFunc(
        [&](Armature*, MovementEventType type, const std::string&) { completions += type == COMPLETE; });
    inner->getAnimation()->play("m");
    animation->setSpeedScale(0.5f);
    pass(21);
    EXPECT_NEAR(50, inner->getBone("a")->getWorldInfo()->x, 1e-3);
    pass(20);
    EXPECT_EQ(0, completions);
    pass(1);
    EXPECT_EQ(1, completions);

    inner->getAnimation()->play("m");   // a movement that starts later has its own speed
    pass(21);
    EXPECT_NEAR(100, inner->getBone("a")->getWorldInfo()->x, 1e-3);
    EXPECT_EQ(2, completions);
}
