#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/armature/BatchNode.h"
#include "engine/armature/display/Skin.h"
#include "engine/image/formats/Formats.h"
#include "tests/armature/Rig.h"

using namespace ccs;
using test::standing;

namespace {

class ArmatureTest : public test::Rig {
protected:
    /// Shows a red arm that points down, and a green hand 8 points along it.
    Armature* showArm()
    {
        define("arm", R"(
            {'name': 'hand', 'parent': 'arm', 'x': 8,
                'display_data': [{'name': 'g', 'skin_data': [{'kX': 0, 'kY': 0}]}, {'name': 'b'}]},
            {'name': 'arm', 'y': 8, 'kX': 1.5707964, 'kY': -1.5707964, 'display_data': [{'name': 'r'}]})",
            standing({"arm", "hand"}),
            ", 'texture_data': [{'name': 'g', 'pX': 0.5, 'pY': 0.5, 'contour_data': [{'vertex': [{'x': 2}]}]}]");
        show("arm")->setPosition(12, 20);
        return armature;
    }
};

void expectNear(const cc::Vec2& expected, const cc::Vec2& actual)
{
    EXPECT_NEAR(expected.x, actual.x, 1e-3);
    EXPECT_NEAR(expected.y, actual.y, 1e-3);
}

}

TEST_F(ArmatureTest, MovesBonesWithTheirParents)
{
    showArm();
    EXPECT_EQ(".r../.g../..../..../", look());
    expectNear({4 / 8.0f, 4 / 16.0f}, armature->getAnchorPoint());
    expectNear({8, 16}, armature->getBoundingBox().origin);

    for (int x : {4, 8, 16}) {
        armature->getBone("arm")->setPosition(x, 0);
        stage.step();
    }
    EXPECT_EQ("...r/...g/..../..../", look());
    armature->setAnchorPoint({0.5f, 0.75f});
    EXPECT_EQ("..../...r/...g/..../", look());
}

TEST_F(ArmatureTest, FindsBonesInWorldSpace)
{
    showArm()->setScale(2);
    stage.step();
    Bone* hand = armature->getBone("hand");
    expectNear({12, 36}, armature->getBone("arm")->convertToWorldSpace({0, 0}));
    expectNear({12, 16}, hand->getColliderDetector()->getColliderBodyList()[0]->getCalculatedVertexList()[0]);
    EXPECT_EQ(hand, armature->getBoneAtPoint(19, 13));
    EXPECT_EQ(nullptr, armature->getBoneAtPoint(21, 13));

    auto* area = cc::Node::create();
    area->setContentSize({1, 1});
    hand->getDisplayRenderNode()->addChild(area, 0, 0);
    EXPECT_EQ(nullptr, armature->getBoneAtPoint(19, 13));
    EXPECT_EQ(hand, armature->getBoneAtPoint(5, 27));
}

TEST_F(ArmatureTest, ShowsAnyNodeAsTheDisplayOfABone)
{
    showArm();
    stage.step();
    armature->pause();
    Bone* hand = armature->getBone("hand");
    hand->changeDisplayWithIndex(1, false);
    EXPECT_EQ(".r../.b../..../..../", look());
    hand->addDisplay(Skin::createWithSpriteFrameName("w"), 1);
    EXPECT_EQ(".r../.w../..../..../", look());
    hand->getDisplayManager()->setVisible(false);   // applies to the next displays, too
    hand->changeDisplayWithIndex(0, false);
    EXPECT_EQ(".r../..../..../..../", look());
    hand->getDisplayManager()->setVisible(true);

    hand->addDisplay(test::rectangle(0, 0, 10, 2, cc::Color4B::WHITE), 9);
    hand->changeDisplayWithIndex(9, false);
    EXPECT_EQ(".r../..../..../..../", look());
    hand->changeDisplayWithIndex(2, false);
    EXPECT_EQ(".r../..../.w../..../", look());
    auto* holder = cc::Node::create();
    auto* hat = cc::Sprite::createWithSpriteFrameName("g");
    hat->setPosition(8, 0);   // below the hand, which is turned by 90 degrees
    holder->addChild(hat);
    hand->addDisplay(holder, 2);
    EXPECT_EQ(".r../..../.g../..../", look());
    hand->removeDisplay(2);
    EXPECT_EQ(nullptr, hand->getDisplayRenderNode());

    EXPECT_EQ(0, logLines);
    for (cc::Node* whole : {static_cast<cc::Node*>(armature), static_cast<cc::Node*>(stage.scene())}) {
        hand->addDisplay(whole, 0);
        hand->changeDisplayWithIndex(0, true);
        EXPECT_EQ(".r../.g../..../..../", look());
    }
    EXPECT_EQ(2, logLines);

    auto* frame = cc::Node::create();
    hand->addDisplay(frame, 0);
    frame->addChild(armature);
    stage.scene()->addChild(frame);
    armature->setOpacity(99);
    look();                         // must not recurse without end
    armature->removeFromParent();   // breaks the cycle, in which the two nodes own each other
}

TEST_F(ArmatureTest, AppliesTheDrawingOrderAndBlendingOfKeyframes)
{
    define("x",
        "{'name': 'a', 'z': 1, 'display_data': [{'name': 'r'}]}, {'name': 'b', 'display_data': [{'name': 'g'}]}",
        R"({'name': 'm', 'dr': 3, 'mov_bone_data': [{'name': 'a', 'frame_data': [{}]},
            {'name': 'b', 'frame_data': [{}, {'fi': 1, 'z': 2}, {'fi': 2, 'z': 2, 'bd_src': 1, 'bd_dst': 1}]}]})");
    show("x")->setPosition(4, 4);
    animation->play("m");
    for (int frame = 0; const cc::Color4B color : {cc::Color4B::RED, cc::Color4B::GREEN, {255, 255, 0, 255}}) {
        animation->gotoAndPause(frame++);
        stage.step();
        EXPECT_EQ(color, stage.pixel(4, 4));
        EXPECT_EQ(color == cc::Color4B::RED ? "a" : "b", armature->getBoneAtPoint(4, 4)->getName());
    }
}

TEST_F(ArmatureTest, MovesANestedArmatureWithItsBone)
{
    showArm()->removeFromParent();
    define("body", "{'name': 'a', 'x': 8, 'display_data': [{'displayType': 1, 'name': 'arm'}]}", standing({"a"}));
    show("body")->setPosition(12, 12);
    Bone* bone = armature->getBone("a");
    EXPECT_EQ("..../..r./..g./..../", look());
    expectNear({20, 20}, bone->getChildArmature()->getBone("arm")->convertToWorldSpace({0, 0}));
    bone->setPositionX(8);
    EXPECT_EQ("..../...r/...g/..../", look());
    bone->getDisplayManager()->setVisible(false);
    EXPECT_EQ("..../..../..../..../", look());
    bone->changeDisplayWithIndex(-1, false);
    EXPECT_EQ(nullptr, bone->getChildArmature());
}

TEST_F(ArmatureTest, AppliesTheTransformOfANestedArmature)
{
    const std::string arm = "'display_data': [{'displayType': 1, 'name': 'arm'}]}";
    showArm()->removeFromParent();
    define("body", "{'name': 'a', 'x': 8, " + arm, standing({"a"}));
    define("fallen", "{'name': 'a', 'x': 8, 'kX': 1.5707964, 'kY': -1.5707964, " + arm, standing({"a"}));
    define("guns",
        "{'name': 'hand', 'x': 8, 'display_data': [{'name': 'g'}]}, {'name': 'b', 'display_data': [{'name': 'b'}]}",
        standing({"hand", "b"}));
    define("tank", "{'name': 'a', 'display_data': [{'displayType': 1, 'name': 'guns'}]}", standing({"a"}));
    const struct {
        const char* what;
        const char* outer;
        std::function<void(cc::Node&)> change;
        const char* look;
    } cases[]{
        {"moved", "body", [](cc::Node& n) { n.setPosition(-8, 8); }, "...r/...g/..../..../"},
        {"turned", "body", [](cc::Node& n) { n.setRotation(90); }, "..../.gr./..../..../"},
        {"mirrored", "body", [](cc::Node& n) { n.setScaleX(-1); }, "..g./..r./..../..../"},
        {"on a bone that is turned itself", "fallen", [](cc::Node& n) { n.setPosition(8, 0); }, "..../..../.gr./..../"},
        {"of several that hang on none, and turned", "tank", [](cc::Node& n) { n.setRotation(180); },
            "..../..../gb../..../"},
    };
    for (const auto& [what, outer, change, expected] : cases) {
        show(outer)->setPosition(12, 12);
        Armature* nested = armature->getBone("a")->getChildArmature();
        look();
        change(*nested);
        EXPECT_EQ(expected, look()) << what;
        const cc::Vec2 place = nested->getBone("hand")->convertToWorldSpace({0, 0});
        EXPECT_EQ(cc::Color4B::GREEN, stage.pixel(int(place.x), int(place.y))) << what;
        armature->removeFromParent();
    }
}

TEST_F(ArmatureTest, ShowsParticlesThatMayOutliveIt)
{
    const cc::RefPtr particles = cc::ParticleSystemQuad::createWithTotalParticles(5);
    particles->getSettings().emissionRate = 100;
    showArm()->getBone("arm")->addDisplay(particles, 0);
    stage.steps(2);
    EXPECT_EQ(armature, particles->getParent());
    expectNear({12, 28}, particles->convertToWorldSpace({0, 0}));
    armature->removeFromParent();
    EXPECT_EQ(nullptr, particles->getParent());
}

TEST_F(ArmatureTest, RestartsParticlesWhenTheyAreShown)
{
    const cc::RefPtr particles = cc::ParticleSystemQuad::createWithTotalParticles(5);
    particles->getSettings().emissionRate = 100;
    particles->getSettings().duration = 0.1f;
    Bone* arm = showArm()->getBone("arm");
    arm->addDisplay(particles, 0);
    for (int time = 0; time < 2; ++time) {
        arm->changeDisplayWithIndex(0, true);
        EXPECT_TRUE(particles->isActive());
        stage.steps(10);
        EXPECT_FALSE(particles->isActive());
        arm->changeDisplayWithIndex(-1, true);
    }
}

TEST_F(ArmatureTest, AllowsParticlesToRemoveThemselvesDuringAnUpdate)
{
    Bone* arm = showArm()->getBone("arm");
    auto* particles = cc::ParticleSystemQuad::createWithTotalParticles(5);
    arm->addDisplay(particles, 0);
    stage.step();
    const auto leave = [=](float) {
        arm->removeDisplay(0);
        EXPECT_EQ(1, particles->getReferenceCount());   // is held until this function returns
    };
    particles->scheduleUpdateWithPriorityLua(leave, 0);
    stage.step();
    EXPECT_EQ(nullptr, arm->getDisplayRenderNode());
}

TEST_F(ArmatureTest, AllowsChangesOfTheBoneHierarchy)
{
    showArm();
    Bone *arm = armature->getBone("arm"), *hand = armature->getBone("hand");
    armature->changeBoneParent(arm, "hand");   // ignored, because it would be a cycle
    EXPECT_EQ(nullptr, arm->getParentBone());
    for (const char* nobody : {"", "nobody"}) {
        armature->changeBoneParent(hand, nobody);
        EXPECT_EQ(".r../..g./..../..../", look());
        armature->changeBoneParent(hand, "arm");
        EXPECT_EQ(".r../.g../..../..../", look());
    }
    EXPECT_EQ(1, arm->getChildrenCount());
    armature->removeBone(hand, true);
    EXPECT_EQ(".r../..../..../..../", look());
    EXPECT_EQ(1, armature->getBoneDic().size());
}

TEST_F(ArmatureTest, RemovesABoneWithOrWithoutItsChildren)
{
    showArm();
    armature->removeBone(armature->getBone("arm"), false);
    Bone* hand = armature->getBone("hand");
    hand->setPosition(-8, 0);
    EXPECT_EQ("..../.g../..../..../", look());
    armature->removeFromParent();

    showArm();
    armature->removeBone(armature->getBone("arm"), true);
    EXPECT_EQ("..../..../..../..../", look());
    EXPECT_TRUE(armature->getBoneDic().empty() && armature->getChildren().empty());
}

TEST_F(ArmatureTest, AllowsABoneToMoveToAnotherArmature)
{
    Armature* former = showArm();
    Bone* hand = former->getBone("hand");
    auto* other = Armature::create();
    stage.scene()->addChild(other);
    other->addBone(hand, "");
    other->setPosition(12, 12);
    EXPECT_EQ(".r../..../.g../..../", look());
    EXPECT_EQ(nullptr, former->getBone("hand"));
    EXPECT_EQ(0, former->getBone("arm")->getChildrenCount());
}

TEST_F(ArmatureTest, AllowsOtherParentsForRemovedDisplays)
{
    Bone* hand = showArm()->getBone("hand");
    const cc::RefPtr<cc::Node> skin = hand->getDisplayRenderNode();
    const cc::RefPtr effect = cc::ParticleSystemQuad::createWithTotalParticles(1);
    hand->addDisplay(effect, 0);
    stage.step();
    EXPECT_EQ(nullptr, hand->getColliderDetector());   // the colliders belonged to the skin
    EXPECT_EQ(armature, effect->getParent());
    hand->removeDisplay(0);

    const cc::RefPtr toy = Armature::create("arm");
    hand->addDisplay(toy, 1);   // appended after the remaining skin
    hand->removeDisplay(1);
    armature->removeFromParent();

    skin->setPosition(4, 4);
    toy->setPosition(20, 20);
    for (cc::Node* node : {skin.get(), static_cast<cc::Node*>(effect), static_cast<cc::Node*>(toy)}) {
        stage.scene()->addChild(node);
        EXPECT_EQ(stage.scene(), node->getParent());
    }
    EXPECT_EQ("..r./..g./..../g.../", look());
}

TEST_F(ArmatureTest, RestoresTheBlendFunctionAfterAFlash)
{
    const auto png = cc::writePNG(std::array<std::uint8_t, 4>{255, 128, 0, 128}, 1, 1, true);
    folder.write("soft.png", {png.begin(), png.end()});
    cc::SpriteFrameCache::getInstance()->addSpriteFrame(
        cc::SpriteFrame::create(folder / "soft.png", {0, 0, 1, 1}), "soft.png");
    define("x", "{'name': 'a', 'display_data': [{'name': 'soft'}]}",
        "{'name': 'm', 'dr': 3, 'mov_bone_data': [{'name': 'a', 'frame_data': [{}, {'fi': 1, 'bd_src': 770, 'bd_dst': "
        "1}, {'fi': 2}]}]}");
    show("x")->setPosition(4, 4);
    armature->setScale(4);
    animation->play("m");
    const cc::Color4B picture(128, 64, 0, 255), flash(64, 32, 0, 255);   // a sprite's flash has the same brightness
    for (int frame = 0; const auto& color : {picture, flash, picture}) {
        animation->gotoAndPause(frame);
        stage.step();
        EXPECT_EQ(color, stage.pixel(4, 4)) << frame;
        ++frame;
    }
}

TEST_F(ArmatureTest, BatchNodesGroupOnlyArmatures)
{
    auto* batch = BatchNode::create();
    stage.scene()->addChild(batch);
    batch->addChild(showArm());
    batch->addChild(test::rectangle(0, 0, 32, 32, cc::Color4B::WHITE));
    armature->getBone("hand")->getDisplayRenderNode()->setGlobalZOrder(5);   // only affects the order within the group
    EXPECT_EQ("wwww/wwww/wwww/wwww/", look());
    armature->setLocalZOrder(1);
    EXPECT_EQ("wrww/wgww/wwww/wwww/", look());
    EXPECT_EQ(batch, armature->getBatchNode());
    stage.scene()->addChild(armature);
    EXPECT_EQ(nullptr, armature->getBatchNode());
}
