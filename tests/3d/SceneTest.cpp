#include "engine/3d/core/Frustum.h"
#include "engine/3d/scene/BreathEffect.h"
#include "engine/3d/scene/EmitterNode.h"
#include "engine/3d/scene/ModelNode.h"
#include "engine/3d/scene/SceneManager.h"
#include "tests/3d/Workshop.h"

#include <array>

namespace test3d {
namespace {

using namespace H3D;
using Scene3D = Workshop;

#define EXPECT_AT(x, y, z, actual) EXPECT_LT(((actual)-Vec3(x, y, z)).length(), 1e-3f)

BoundingBox boxOf(int node)
{
    BoundingBox box;
    h3dGetNodeAABB(node, &box.min.x, &box.min.y, &box.min.z, &box.max.x, &box.max.y, &box.max.z);
    return box;
}

std::array<float, 9> transformOf(int node)
{
    std::array<float, 9> v;
    h3dGetNodeTransform(node, &v[0], &v[1], &v[2], &v[3], &v[4], &v[5], &v[6], &v[7], &v[8]);
    return v;
}

TEST(Frustum3D, CullsShapesThatAreCompletelyOutside)
{
    Frustum spot, box, ortho;
    Matrix4f projection;
    Matrix4f::createOrthographicOffCenter(-5, 5, -5, 5, 1, 10, &projection);
    spot.buildViewFrustum({}, 90, 1, 1, 10);
    box.buildBoxFrustum({}, -5, 5, -5, 5, -1, -10);
    ortho.buildViewFrustum({}, projection);
    for (const Frustum& frustum : {spot, box, ortho}) {
        EXPECT_FALSE(frustum.cullFrustum(frustum));
        EXPECT_FALSE(frustum.cullSphere({0, 0, -10.9f}, 1));
        EXPECT_NEAR(-10, frustum.calcAABB().min.z, 1e-3);
        for (const Vec3 outside : {Vec3(-9, 0, -5), {9, 0, -5}, {0, -9, -5}, {0, 9, -5}, {0, 0, 0.5f}, {0, 0, -12}}) {
            EXPECT_TRUE(frustum.cullSphere(outside, 1));
            EXPECT_TRUE(frustum.cullBox({outside - Vec3(1, 1, 1), outside + Vec3(1, 1, 1)}));
            EXPECT_FALSE(frustum.cullBox({outside - Vec3(5, 5, 5), outside + Vec3(5, 5, 5)}));
        }
    }
}

TEST_F(Scene3D, NodesRotateAboutZThenXThenYAndCanBeMirrored)
{
    const int parent = h3dAddGroupNode(root, ""), child = h3dAddGroupNode(parent, "");
    move(child, 1);
    h3dSetNodeTransform(parent, 0, 0, 5, 90, 90, 90, 2, 2, 2);
    EXPECT_AT(2, 0, 5, placeOf(child));
    h3dSetNodeReflection(parent, true);
    h3dSetNodeReflection(parent, true);
    EXPECT_AT(-2, 0, 5, placeOf(child));

    h3dSetNodeTransform(parent, 1, 2, 3, 10, -120, 30, 4, 5, 6);
    const std::array expected{1, 2, 3, 10, -120, 30, -4, 5, 6};
    for (int i = 0; i < 9; ++i) EXPECT_NEAR(expected[i], transformOf(parent)[i], 1e-3) << i;
}

TEST_F(Scene3D, AllDescendantsFollowAMovedNode)
{
    const int top = h3dAddGroupNode(root, ""), middle = h3dAddGroupNode(top, "");
    const int busy = h3dAddGroupNode(middle, ""), quiet = h3dAddGroupNode(middle, "");
    EXPECT_TRUE(h3dCheckNodeTransFlag(quiet, true));
    move(busy, 1);
    EXPECT_FALSE(h3dCheckNodeTransFlag(quiet, false));
    move(top, 7);   // while some nodes above `quiet` are marked as moved already
    EXPECT_TRUE(h3dCheckNodeTransFlag(quiet, false));
    EXPECT_AT(7, 0, 0, placeOf(quiet));

    const int model = addSquare(middle);
    h3dSetupModelAnimStage(model, 0, load(Animation, "a", walk({"mesh"}, {1})), 0, "", false);
    move(top, 20);
    h3dUpdateModel(model, 1);   // before the transformation of `top` was updated
    EXPECT_AT(31, 10, 0, boxOf(model).max);
}

TEST_F(Scene3D, NodesFormNoCyclesAndHaveAMaximumDepth)
{
    const int group = h3dAddGroupNode(root, "group"), model = addSquare(group), mesh = h3dGetNodeChild(model, 0);
    EXPECT_EQ(2, group);
    EXPECT_EQ(0, h3dAddJointNode(mesh, "joint", 0));
    for (const auto& [node, parent] : {std::pair{mesh, group}, {group, mesh}, {group, group}})
        EXPECT_FALSE(h3dSetNodeParent(node, parent));
    EXPECT_EQ(0, takeMessages().find(
                     "Can't attach node 'joint' to parent 'mesh'\nCan't attach node to parent in h3dSetNodeParent\n"));
    EXPECT_EQ(4, h3dFindNodes(root, "", 0));
    EXPECT_EQ(1, h3dFindNodes(group, "", 3));
    EXPECT_EQ(mesh, h3dGetNodeFindResult(0));

    h3dRemoveNode(root);
    int depth = 0;
    for (int node = root; (node = h3dAddGroupNode(node, "")); ++depth) EXPECT_TRUE(depth > 0 || node == group);
    EXPECT_EQ(SceneNode::maxDepth, depth);
}

TEST_F(Scene3D, AnimatedPartsCanBeMovedOrRemoved)
{
    const int first = addSquare(root), second = addSquare(root);
    const int upper = h3dAddJointNode(first, "upper", 0), lower = h3dAddJointNode(upper, "lower", 7);
    const int animation = load(Animation, "a", walk({"lower", "mesh"}, {3}));
    h3dSetupModelAnimStage(second, 0, animation, 0, "", false);
    h3dUpdateModel(second, 3);
    h3dSetNodeParent(upper, second);
    h3dRemoveNode(first);
    h3dRemoveNode(h3dGetNodeChild(second, 0));
    h3dUpdateModel(second, 3);
    EXPECT_AT(3, 0, 0, placeOf(lower));

    h3dUnloadResource(animation);
    loadInto(animation, walk({"lower"}, {4}));
    h3dUpdateModel(second, 3);
    EXPECT_AT(4, 0, 0, placeOf(lower));
}

TEST_F(Scene3D, SceneFilesDescribeNodesAndReferToEachOther)
{
    const int scene = load(SceneGraph, "room", R"(<Group name="room" tx="1">text
        <Attachment kind="x"><b/></Attachment>
        <Model name="lacks its geometry"><Group/></Model>
        <Reference sceneGraph="lamp" name="left" ty="2"><Group name="moth"/></Reference>
        <Reference sceneGraph="room"/>
        <Reference sceneGraph="missing" name="gap"/>
        <Camera pipeline="p" farPlane="50" orthographic="TRUE" occlusionCulling="1"/></Group>)");
    load(SceneGraph, "lamp", "<Light name='lamp' tx='9' lightingContext='L' shadowContext='' col_G='0.5'/>");
    const int room = h3dAddNodes(root, scene), lamp = h3dGetNodeChild(room, 0), camera = h3dGetNodeChild(room, 2);
    EXPECT_EQ("SceneGraph resource 'room': Unknown node type or missing attribute for 'Model'\n"
              "SceneGraph resource 'room': References form a cycle\n",
        takeMessages());
    EXPECT_EQ(5, h3dFindNodes(room, "", 0));
    EXPECT_STREQ("<Attachment kind=\"x\"><b/></Attachment>", h3dGetNodeParamStr(room, 2));
    EXPECT_STREQ("left", h3dGetNodeParamStr(lamp, 1));
    EXPECT_AT(1, 2, 0, placeOf(h3dGetNodeChild(lamp, 0)));
    EXPECT_EQ(0.5f, h3dGetNodeParamF(lamp, 503, 1));
    EXPECT_EQ(100, h3dGetNodeParamF(lamp, 501, 0));
    EXPECT_EQ(50, h3dGetNodeParamF(camera, 608, 0));
    EXPECT_EQ(2, h3dGetNodeParamI(camera, 613) + h3dGetNodeParamI(camera, 614));

    h3dAddNodes(0, scene);
    h3dAddNodes(root, h3dFindResource(SceneGraph, "missing"));
    h3dSetNodeParamI(lamp, 505, 5);
    h3dSetNodeParamF(lamp, 503, 3, 0);
    EXPECT_EQ("Wrong parent passed to h3dAddNodes\nUnloaded SceneGraph resource passed to h3dAddNodes\n"
              "Invalid value in h3dSetNodeParamI for H3DLight::ShadowMapCountI\nInvalid param in h3dSetNodeParamF\n",
        takeMessages());
}

TEST_F(Scene3D, NestedReferencesStopAtTheMaximumNumberOfNodes)
{
    int scene = load(SceneGraph, "0", "<Group/>");
    for (int i = 0; i < 40; ++i) {
        const std::string twin = "<Reference sceneGraph='" + std::to_string(i) + "'/>";
        scene = load(SceneGraph, std::to_string(i + 1), "<Group>" + twin + twin + "</Group>");
    }
    h3dAddNodes(root, scene);
    EXPECT_EQ(int(SceneManager::maxNodes), h3dFindNodes(root, "", 0));
}

TEST_F(Scene3D, RaysHitTheNearestTrianglesWithinTheirLength)
{
    const int far = addSquare(root), near = addSquare(root);
    move(far, 0, 0, -100);
    h3dSetNodeTransform(near, 0, 0, 0, 0, 0, 45, 1, 1, 1);
    EXPECT_EQ(2, h3dCastRay(root, 1, 2, 50, 0, 0, -200, 0));
    int node = 0;
    float distance = 0, point[3];
    ASSERT_TRUE(h3dGetCastRayResult(1, &node, &distance, point));
    EXPECT_EQ(far, h3dGetNodeParent(node));
    EXPECT_FLOAT_EQ(150, distance);
    EXPECT_AT(1, 2, -100, Vec3(point[0], point[1], point[2]));

    EXPECT_EQ(1, h3dCastRay(root, 1, 2, 50, 0, 0, -200, 1));
    EXPECT_FALSE(h3dGetCastRayResult(1, &node, nullptr, nullptr));
    EXPECT_EQ(1, h3dCastRay(root, 1, 2, 50, 0, 0, -149, 0));
    EXPECT_EQ(0, h3dCastRay(near, 9, 9, 50, 0, 0, -200, 0)) << "within its box, but beside it";
    h3dSetNodeFlags(near, SceneNode::NoRayQuery, false);
    EXPECT_EQ(1, h3dCastRay(root, 1, 2, 50, 0, 0, -200, 0));
}

TEST_F(Scene3D, RaysHitDeformedModels)
{
    const int model = addSquare(root, h3dAddResource(Material, "plain", 0), true);
    const auto isHitAt = [&](float x) { return h3dCastRay(model, x, 0, 50, 0, 0, -100, 0) > 0; };
    h3dSetModelMorpher(model, "wide", 1);
    h3dUpdateModel(model, 2);
    EXPECT_TRUE(isHitAt(25));
    h3dSetNodeParamI(model, 201, 1);
    move(h3dAddJointNode(model, "", 0), -50);
    h3dUpdateModel(model, 2);
    for (const float x : {0, 1}) {
        move(model, x);
        EXPECT_TRUE(isHitAt(-55));
        EXPECT_FALSE(isHitAt(5));
    }
}

TEST_F(Scene3D, CamerasCullModelsAndSelectTheirLevelOfDetail)
{
    const int camera = h3dAddCameraNode(root, "", h3dAddResource(Pipeline, "p", 0)), model = addSquare(root);
    h3dSetupCameraView(camera, 90, 2, 1, 100);
    for (int level = 0; level < 4; ++level) h3dSetNodeParamF(model, 202 + level, 0, 10 * (level + 1));
    for (const auto& [z, seen] : {std::pair{5, 0}, {10, 1}, {45, 4}, {101, -1}, {-5, -1}}) {
        move(camera, 0, 0, z);
        EXPECT_EQ(seen, h3dCheckNodeVisibility(model, camera, true, true)) << z;
    }
    float projection[16];
    h3dGetCameraProjMat(camera, projection);
    EXPECT_AT(0.5f, 1, -1, Vec3(projection[0], projection[5], projection[11]));
}

TEST_F(Scene3D, AnimationStagesBlendByLayerAndWeight)
{
    const int rising = load(Animation, "rising", walk({"upper", "lower"}, {0, 10, 20}));
    const int still = load(Animation, "still", walk({"upper", "lower"}, {100}));
    struct Stage {
        int animation;
        float time = 0, weight = 1;
        int layer = 0;
        bool additive = false;
        const char* start = "";
    };
    const struct {
        const char* what;
        std::vector<Stage> stages;
        float upper, lower;
        bool isFast = false;
    } cases[] = {
        {"between frames", {{rising, 0.25f}}, 2.5f, 2.5f},
        {"the last frame holds", {{rising, 2.5f}}, 20, 20},
        {"time goes round", {{rising, 3.2f}}, 2, 2},
        {"no time at all", {{rising, NAN}}, 0, 0},
        {"whole frames", {{rising, 1.9f, 0}}, 10, 10, true},
        {"without weight", {{rising, 1, 0}}, -1, -1},
        {"one layer", {{rising, 0, 1}, {still, 0, 3}}, 75, 75},
        {"a higher layer", {{still, 0, 0.7f, 1}, {rising, 0, 5}}, 70, 70},
        {"additive", {{rising, 2, 0.5f, 1, true}, {still}}, 110, 110},
        {"additive alone", {{rising, 2, 1, 0, true}}, -1, -1},
        {"from a start node", {{rising, 1}, {still, 0, 1, 1, false, "lower"}}, 10, 100},
    };
    for (const auto& [what, stages, upperX, lowerX, isFast] : cases) {
        h3dSetOption(EngineConfig::FastAnimation, isFast);
        const int model = addSquare(root), upper = h3dAddJointNode(model, "upper", 0),
                  lower = h3dAddJointNode(upper, "lower", 1);
        move(upper, -1), move(lower, -1);
        for (int i = 0; const Stage& stage : stages) {
            h3dSetupModelAnimStage(model, i, stage.animation, stage.layer, stage.start, stage.additive);
            h3dSetModelAnimParams(model, i++, stage.time, stage.weight);
        }
        h3dUpdateModel(model, 1);
        EXPECT_NEAR(upperX, transformOf(upper)[0], 1e-3) << what;
        EXPECT_NEAR(lowerX, transformOf(lower)[0], 1e-3) << what;
    }
    h3dSetModelAnimParams(addSquare(root), 16, 0, 1);
    EXPECT_EQ("Invalid stage in h3dSetModelAnimParams\n", takeMessages());
}

TEST_F(Scene3D, ModelsReleaseTheirOwnGeometry)
{
    const int model = addSquare(root), shared = h3dGetNodeParamI(model, 200);
    h3dSetNodeParamI(model, 201, 1);
    const int own = h3dGetNodeParamI(model, 200);
    h3dReleaseUnusedResources();
    EXPECT_EQ("square|" + std::to_string(own), h3dGetResName(own));
    h3dSetNodeParamI(model, 201, 0);
    EXPECT_EQ(shared, h3dGetNodeParamI(model, 200));
    EXPECT_EQ(0, h3dGetResType(own));

    h3dSetNodeParamI(model, 201, 1);
    EXPECT_EQ(own, h3dGetNodeParamI(model, 200));
    h3dRemoveNode(model);
    EXPECT_EQ(0, h3dGetResType(own));
}

TEST_F(Scene3D, BreathEffectsPulseOnceASecondUnlessPaused)
{
    const auto effect = BreathEffect::create(std::array{1.0f, 0.5f, 0.0f, 1.0f, 0.5f});
    EXPECT_EQ(Vec4f(0.5f, 0.25f, 0, 0.5f), effect->getValueAt(1250));
    EXPECT_EQ(Vec4f(0, 0, 0, 0.5f), effect->getValueAt(750));
    EXPECT_FALSE(BreathEffect::create(std::array{1.0f}));
    EXPECT_EQ("Invalid Breath Custom Data\n", takeMessages());

    const float data[] = {1, 1, 1, 1, 0};
    const int model = addSquare(root);
    h3dAddCustomEffect(model, 5, data, 0);
    const auto glow = [&] {
        return static_cast<ModelNode&>(*Modules::sceneMan().resolve(model)).getCustomInstData().x;
    };
    stage.step(0.25f);
    EXPECT_FLOAT_EQ(1, glow());
    stage.director()->pause();
    stage.step(0.5f);
    EXPECT_FLOAT_EQ(1, glow()) << "while the game is paused";
}

class Emitter3D : public Workshop {
protected:
    /// Adds an emitter whose particles live for ten seconds. If an attribute occurs twice, the first one is used.
    int add(const std::string& attributes, const std::string& channels = "")
    {
        h3dClear();
        load(ParticleEffect, "e", "<ParticleEffect lifeMin='10' lifeMax='10'>" + channels + "</ParticleEffect>");
        _emitter = h3dAddNodes(
            root, load(SceneGraph, "s",
                      "<Emitter " + attributes + " material='m' particleEffect='e' maxCount='50' respawnCount='-1'/>"));
        return _emitter;
    }
    static std::string channel(const std::string& name, const std::string& start, const std::string& more = "")
    {
        return "<ChannelOverLife channel='" + name + "' startMin='" + start + "' startMax='" + start + "' " + more +
               "/>";
    }
    void run(int updates, float seconds)
    {
        while (updates-- > 0) h3dUpdateEmitter(_emitter, seconds);
    }
    const EmitterNode& node() const { return static_cast<EmitterNode&>(*Modules::sceneMan().resolve(_emitter)); }
    int countLiving() const
    {
        int count = 0;
        for (std::size_t i = 0; i < node().getLooks().positions.size(); ++i) count += node().isAnyAlive(i, 1);
        return count;
    }

    int _emitter = 0;
};

TEST_F(Emitter3D, CreatesParticlesByRateDelayAndRespawnCount)
{
    const struct {
        const char* attributes;
        int updates, living;
    } cases[] = {{"emissionRate='8'", 3, 6}, {"emissionRate='7'", 4, 7}, {"emissionRate='1'", 8, 2},
        {"emissionRate='4' delay='1'", 4, 0}, {"emissionRate='4' delay='1'", 5, 1}, {"emissionRate='1e30'", 45, 50},
        {"emissionRate='1000' respawnCount='1'", 45, 0}, {"emissionRate='1000' respawnCount='0'", 1, 0},
        {"emissionRate='1000' maxCount='-3'", 1, 0}};
    for (const auto& [attributes, updates, living] : cases) {
        add(attributes);
        run(updates, 0.25f);
        EXPECT_EQ(living, countLiving()) << attributes;
    }
}

TEST_F(Emitter3D, AppliesANewDelayWhileAllParticlesAreAlive)
{
    const int emitter = add("emissionRate='1000'");
    run(1, 0.25f);
    h3dSetNodeParamF(emitter, EmitterNode::DelayF, 0, 100);
    run(41, 0.25f);
    EXPECT_EQ(0, countLiving());
}

TEST_F(Emitter3D, SpreadsNewParticlesAlongItsPath)
{
    const int emitter = add("emissionRate='4'");
    run(1, 1);
    move(emitter, 100);
    run(1, 1);
    for (int i = 0; const float x : {0, 0, 0, 0, 100, 75, 50, 25})
        EXPECT_FLOAT_EQ(x, node().getLooks().positions[i++].x);
}

TEST_F(Emitter3D, MovesParticlesAndChangesThemWithTheirAge)
{
    const std::string speed = channel("moveVel", "2");
    const struct {
        std::string attributes, channels;
        Vec3 afterTwoSteps;
    } cases[] = {
        {"", speed, {0, 0, -4}},
        // The first position of an emitter must not count as a movement from the origin, which would drag the particles.
        {"rx='90' tx='100'", speed + channel("drag", "1"), {100, 4, 0}},
        {"forceX='3' AccY='1' AccSpeed='2'", "", {6, 8, 0}},
        {"", speed + channel("tangSpeed", "1"), {0, 0, -5}},
        {"", speed + channel("resistFactor", "1"), {0, 0, -2 - 2 * 0.9865f}},
    };
    for (const auto& [attributes, channels, place] : cases) {
        add("emissionRate='1' " + attributes, channels);
        run(2, 1);
        EXPECT_AT(place.x, place.y, place.z, node().getLooks().positions[0]) << attributes << channels;
    }

    add("emissionRate='1'",
        channel("size", "3", "endRate='3'") + channel("colR", "1", "endRate='0'") +
            channel("colA", "0", "checked='1' AnchorCount='2' AnchorPoint2_percent='1' AnchorPoint2_value='0.5'"));
    run(5, 1);
    EXPECT_FLOAT_EQ(12, node().getLooks().sizesAndRotations[0].x);
    EXPECT_EQ(cc::Color4F(0.5f, 0, 0, 0.25f), node().getLooks().colors[0]);
    run(4, 1);
    EXPECT_EQ(0, node().getLooks().sizesAndRotations[0].x) << "it has died";
}

TEST_F(Emitter3D, CreatesParticlesWithinItsShape)
{
    const std::pair<std::string, Vec3> cases[] = {
        {"Type='Emitter_Cube' CubeLength='2' CubeWidth='20' CubeHeight='200'", {1, 10, 100}},
        {"LongAxis='1' HeightAxis='10' ShortAxis='100'", {1, 10, 100}}, {"Type='Emitter_Sphere' Radius='2'", {2, 2, 2}},
        {"Type='Emitter_Circle' Radius='2'", {2, 0, 2}}, {"Type='other' Radius='2'", {}}};
    for (const auto& [attributes, limit] : cases) {
        const int emitter = add("emissionRate='1000' maxCount='1000' " + attributes);
        run(1, 1);
        const Vec3 reach = boxOf(emitter).max;
        for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z})
            EXPECT_NEAR(0.85f * limit.*axis, reach.*axis, 0.15f * limit.*axis + 1e-5f) << attributes;
    }
}

}
}
