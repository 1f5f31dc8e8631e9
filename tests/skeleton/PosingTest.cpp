#include "tests/skeleton/SkeletonTest.h"

namespace {

using namespace sp;
using Posing = SkeletonTest;

void poseAt(SkeletonAnimation* node, float time)
{
    spSkeleton& skeleton = node->getSkeleton();
    skeleton.setToSetupPose();
    skeleton.data.animations.front().apply(skeleton, {time, time}, false);
}

TEST_F(Posing, BonesFollowTheirParents)
{
    spSkeleton& skeleton = show(R"({'bones': [{'name': 'root', 'x': 5, 'rotation': 90, 'scaleX': 2},
        {'name': 'heir', 'parent': 'root', 'x': 10, 'rotation': 10, 'scaleX': 3},
        {'name': 'rebel', 'parent': 'root', 'x': 10, 'inheritScale': false, 'inheritRotation': 0}]})",
        0.5f)
                               ->getSkeleton();
    const spBone &heir = skeleton.bones[1], &rebel = skeleton.bones[2];
    skeleton.updateWorldTransform();
    EXPECT_EQ(std::pair(100.0f, 6.0f), std::pair(heir.worldRotation, heir.worldScaleX));
    EXPECT_LT(rebel.toWorld({1, 0}).distance({3.5f, 10}), 1e-4);

    skeleton.flipX = true;
    skeleton.updateWorldTransform();
    EXPECT_LT(rebel.toWorld({1, 0}).distance({-3.5f, 10}), 1e-4);
}

TEST_F(Posing, KeyframesAreInterpolatedByTheirCurves)
{
    auto* node = show(R"({'bones': [{'name': 'b', 'x': 100}], 'animations': {'a': {'bones': {'b': {'translate': [
        {'time': 1, 'x': 10}, {'time': 2, 'x': 20, 'curve': 'stepped'},
        {'time': 3, 'x': 0, 'curve': [0.25, 0, 0.75, 1]},
        {'time': 4, 'x': 100}]}}}}})");
    const std::pair<float, float> places[]{
        {0.5f, 100}, {1, 110}, {1.5f, 115}, {2.9f, 120}, {3.082f, 102.8f}, {3.5f, 150}, {3.959f, 198.6f}, {9, 200}};
    for (auto [time, x] : places) {
        poseAt(node, time);
        EXPECT_NEAR(x, node->getSkeleton().bones[0].x, 0.01) << time;
    }
}

TEST_F(Posing, KeyframesAreRelativeToTheSetupPose)
{
    auto* node = show(R"({'bones': [{'name': 'b', 'rotation': 30, 'scaleX': 2}], 'slots': [{'name': 's', 'bone': 'b'}],
        'animations': {'a': {
            'bones': {'b': {'rotate': [{'angle': 350}, {'time': 1, 'angle': 20}], 'scale': [{'x': 1.5, 'y': 1}]}},
            'slots': {'s': {'color': [{'color': 'ff0000ff'}, {'time': 1, 'color': '00FF0000'}]}}}}})");
    poseAt(node, 0.5f);
    const spSkeleton& skeleton = node->getSkeleton();
    EXPECT_FLOAT_EQ(35, skeleton.bones[0].rotation);   // the shorter rotation
    EXPECT_FLOAT_EQ(2.5f, skeleton.bones[0].scaleX);
    EXPECT_EQ(cc::Color4F(0.5f, 0.5f, 0, 0.5f), skeleton.slots[0].color);
}

TEST_F(Posing, KeyframesChangeTheDrawingOrder)
{
    auto* node = show(R"({'bones': [{'name': 'r'}],
        'slots': [{'name': 'a', 'bone': 'r'}, {'name': 'b', 'bone': 'r'}, {'name': 'c', 'bone': 'r'}],
        'animations': {'a': {'draworder': [{'time': 1, 'offsets': [{'slot': 'b', 'offset': -1}]}, {'time': 2},
            {'time': 3, 'offsets': [{'slot': 'c', 'offset': -1}, {'slot': 'a', 'offset': 2}]}]}}})");
    for (auto [time, expected] : {std::pair(1, "bac"), {0, "abc"}, {2, "abc"}, {3, "bca"}}) {
        poseAt(node, time);
        std::string order;
        for (const spSlot* slot : node->getSkeleton().drawOrder) order += slot->data->name;
        EXPECT_EQ(expected, order) << time;
    }
}

TEST_F(Posing, SkinsReplaceTheAttachmentsOfThePreviousSkin)
{
    auto* node = show(R"({'bones': [{'name': 'r'}], 'slots': [{'name': 's', 'bone': 'r', 'attachment': 'key'}],
        'skins': {'default': {'s': {'key': {'name': 'white'}}}, 'warm': {'s': {'key': {'name': 'red'}}},
            'cold': {'s': {'key': {'name': 'blue'}}}, 'bare': {}}})");
    const auto shown = [this] { return stage.step(), stage.pixel(50, 50); };
    EXPECT_TRUE(node->setSkin("warm"));
    EXPECT_EQ(cc::Color4B::WHITE, shown());
    node->setSlotsToSetupPose();
    EXPECT_EQ(cc::Color4B::RED, shown());
    EXPECT_FALSE(node->setSkin("missing"));
    node->setSkin("cold");
    EXPECT_EQ(cc::Color4B::BLUE, shown());
    node->setSkin("bare");
    EXPECT_EQ(cc::Color4B::BLUE, shown());
    node->setToSetupPose();
    EXPECT_EQ(cc::Color4B::WHITE, shown());
}

}
