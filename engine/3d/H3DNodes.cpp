#include "engine/3d/H3D.h"

#include "engine/3d/Handles.h"
#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/scene/EmitterNode.h"
#include "engine/3d/scene/JointNode.h"
#include "engine/3d/scene/LightNode.h"
#include "engine/3d/scene/MeshNode.h"
#include "engine/3d/scene/ModelNode.h"

using namespace H3D;

namespace {

constexpr const char *noSuchNodeParam = "Invalid param in ", *noPointer = "Invalid pointer in ";

SceneManager& scene() { return Modules::sceneMan(); }

int handleOf(const SceneNode* node) { return node ? node->getHandle() : 0; }

template<class Node, class... Settings> int add(SceneNode& parent, const char* name, const Settings&... settings)
{
    return handleOf(scene().addNode(std::make_unique<Node>(settings...), orEmpty(name), parent));
}

void storeVector(const Vec3f& v, float* x, float* y, float* z) { store(x, v.x), store(y, v.y), store(z, v.z); }

/// Calls for effects succeed for meshes, too, but change nothing.
bool takesEffects(const SceneNode* node)
{
    return node && (node->getType() == NodeType::Model || node->getType() == NodeType::Mesh);
}

}

int h3dGetNodeType(int handle)
{
    const SceneNode* node = nodeOf(handle);
    return node ? int(node->getType()) : 0;
}

int h3dGetNodeParent(int handle)
{
    const SceneNode* node = nodeOf(handle);
    return node ? handleOf(node->getParent()) : 0;
}

bool h3dSetNodeParent(int handle, int parentHandle)
{
    SceneNode* node = nodeOf(handle);
    SceneNode* parent = node ? nodeOf(parentHandle) : nullptr;
    return parent && scene().relocateNode(*node, *parent);
}

int h3dGetNodeChild(int handle, int index)
{
    const SceneNode* node = nodeOf(handle);
    return node && unsigned(index) < node->getChildren().size() ? handleOf(node->getChildren()[index]) : 0;
}

int h3dAddNodes(int parentHandle, int sceneGraphRes)
{
    SceneNode* parent = checked(parentHandle, "Wrong parent passed to ") ? nodeOf(parentHandle) : nullptr;
    const auto* file = parent ? resourceOf<SceneGraphResource>(sceneGraphRes) : nullptr;
    if (!file || !checked(file->isLoaded(), "Unloaded SceneGraph resource passed to ")) return 0;
    return handleOf(scene().addNodes(*parent, *file));
}

void h3dRemoveNode(int handle)
{
    if (SceneNode* node = nodeOf(handle)) scene().removeNode(*node);
}

bool h3dCheckNodeTransFlag(int handle, bool reset)
{
    SceneNode* node = nodeOf(handle);
    return node && node->checkTransformFlag(reset);
}

void h3dGetNodeTransform(
    int handle, float* tx, float* ty, float* tz, float* rx, float* ry, float* rz, float* sx, float* sy, float* sz)
{
    const SceneNode* node = nodeOf(handle);
    if (!node) return;
    const auto [translation, rotation, scale] = Transform::of(node->getRelTrans());
    storeVector(translation, tx, ty, tz);
    storeVector(rotation, rx, ry, rz);
    storeVector(scale, sx, sy, sz);
}

void h3dSetNodeTransform(
    int handle, float tx, float ty, float tz, float rx, float ry, float rz, float sx, float sy, float sz)
{
    if (SceneNode* node = nodeOf(handle))
        node->setTransform(Transform{{tx, ty, tz}, {rx, ry, rz}, {sx, sy, sz}}.toMatrix());
}

void h3dSetNodeReflection(int handle, bool reflect)
{
    if (SceneNode* node = nodeOf(handle)) node->setReflection(reflect);
}

void h3dGetNodeTransMats(int handle, const float** relMat, const float** absMat)
{
    SceneNode* node = nodeOf(handle);
    if (!node) return;
    node->updateTree();
    store(relMat, &node->getRelTrans().m[0]);
    store(absMat, &node->getAbsTrans().m[0]);
}

void h3dSetNodeTransMat(int handle, const float* mat)
{
    SceneNode* node = nodeOf(handle);
    if (!node || !checked(mat, noPointer)) return;
    Matrix4f matrix;
    matrix.set(mat);
    node->setTransform(matrix);
}

void h3dGetNodeAABB(int handle, float* minX, float* minY, float* minZ, float* maxX, float* maxY, float* maxZ)
{
    const SceneNode* node = nodeOf(handle);
    if (!node) return;
    scene().updateNodes();
    storeVector(node->getBBox().min, minX, minY, minZ);
    storeVector(node->getBBox().max, maxX, maxY, maxZ);
}

int h3dGetNodeParamI(int handle, int param)
{
    const SceneNode* node = nodeOf(handle);
    return node ? checked(node->getParamI(param), noSuchNodeParam).value_or(INT_MIN) : INT_MIN;
}

float h3dGetNodeParamF(int handle, int param, int compIdx)
{
    SceneNode* node = nodeOf(handle);
    const float* value = node ? checked(node->findParamF(param, compIdx), noSuchNodeParam) : nullptr;
    return value ? *value : NAN;
}

const char* h3dGetNodeParamStr(int handle, int param)
{
    SceneNode* node = nodeOf(handle);
    return node ? orEmpty(checked(node->findParamStr(param), noSuchNodeParam)) : "";
}

void h3dSetNodeParamI(int handle, int param, int value)
{
    if (SceneNode* node = nodeOf(handle)) checked(node->setParamI(param, value), noSuchNodeParam);
}

void h3dSetNodeParamF(int handle, int param, int compIdx, float value)
{
    if (SceneNode* node = nodeOf(handle)) checked(node->setParamF(param, compIdx, value), noSuchNodeParam);
}

void h3dSetNodeParamStr(int handle, int param, const char* value)
{
    if (SceneNode* node = nodeOf(handle))
        store(checked(node->findParamStr(param), noSuchNodeParam), std::string(orEmpty(value)));
}

int h3dGetNodeFlags(int handle)
{
    const SceneNode* node = nodeOf(handle);
    return node ? node->getFlags() : 0;
}

void h3dSetNodeFlags(int handle, int flags, bool recursive)
{
    if (SceneNode* node = nodeOf(handle)) node->setFlags(flags, recursive);
}

int h3dFindNodes(int startNode, const char* name, int type)
{
    const SceneNode* start = nodeOf(startNode);
    return start ? scene().findNodes(*start, orEmpty(name), type) : 0;
}

int h3dGetNodeFindResult(int index)
{
    const auto& results = scene().getFindResults();
    return unsigned(index) < results.size() ? results[index] : 0;
}

int h3dCastRay(int handle, float ox, float oy, float oz, float dx, float dy, float dz, int numNearest)
{
    const SceneNode* start = nodeOf(handle);
    return start ? scene().castRay(*start, {ox, oy, oz}, {dx, dy, dz}, numNearest) : 0;
}

bool h3dGetCastRayResult(int index, int* node, float* distance, float* intersection)
{
    const auto& results = scene().getCastRayResults();
    if (unsigned(index) >= results.size()) return false;
    store(node, results[index].node);
    store(distance, results[index].distance);
    if (intersection) storeVector(results[index].intersection, intersection, intersection + 1, intersection + 2);
    return true;
}

int h3dCheckNodeVisibility(int handle, int cameraNode, bool checkOcclusion, bool calcLod)
{
    SceneNode* node = nodeOf(handle);
    const auto* camera = node ? nodeOf<CameraNode>(cameraNode) : nullptr;
    return camera ? scene().checkNodeVisibility(*node, *camera, checkOcclusion, calcLod) : -1;
}

int h3dAddGroupNode(int parentHandle, const char* name)
{
    SceneNode* parent = nodeOf(parentHandle);
    return parent ? add<GroupNode>(*parent, name) : 0;
}

int h3dAddModelNode(int parentHandle, const char* name, int geometryRes)
{
    SceneNode* parent = nodeOf(parentHandle);
    auto* geometry = parent ? resourceOf<GeometryResource>(geometryRes) : nullptr;
    return geometry ? add<ModelNode>(*parent, name, ModelNodeTpl{geometry}) : 0;
}

int h3dAddMeshNode(
    int parentHandle, const char* name, int materialRes, int batchStart, int batchCount, int vertRStart, int vertREnd)
{
    SceneNode* parent = nodeOf(parentHandle);
    auto* material = parent ? resourceOf<MaterialResource>(materialRes) : nullptr;
    if (!material) return 0;
    return add<MeshNode>(*parent, name,
        MeshNodeTpl{material, unsigned(batchStart), unsigned(batchCount), unsigned(vertRStart), unsigned(vertREnd)});
}

int h3dAddJointNode(int parentHandle, const char* name, int jointIndex)
{
    SceneNode* parent = nodeOf(parentHandle);
    return parent ? add<JointNode>(*parent, name, JointNodeTpl{unsigned(jointIndex)}) : 0;
}

int h3dAddLightNode(
    int parentHandle, const char* name, int materialRes, const char* lightingContext, const char* shadowContext)
{
    SceneNode* parent = nodeOf(parentHandle);
    if (!parent) return 0;
    LightNodeTpl light{nullptr, orEmpty(lightingContext), orEmpty(shadowContext)};
    if (Modules::resMan().resolve(materialRes)) {   // a light needs no material
        light.material = resourceOf<MaterialResource>(materialRes);
        if (!light.material) return 0;
    }
    return add<LightNode>(*parent, name, light);
}

int h3dAddCameraNode(int parentHandle, const char* name, int pipelineRes)
{
    SceneNode* parent = nodeOf(parentHandle);
    auto* pipeline = parent ? resourceOf<PipelineResource>(pipelineRes) : nullptr;
    const int camera = pipeline ? add<CameraNode>(*parent, name, CameraNodeTpl{pipeline}) : 0;
    if (camera) nodeOf<CameraNode>(camera)->setOwner();
    return camera;
}

int h3dAddEmitterNode(
    int parentHandle, const char* name, int materialRes, int particleEffectRes, int maxCount, int respawnCount)
{
    SceneNode* parent = nodeOf(parentHandle);
    auto* material = parent ? resourceOf<MaterialResource>(materialRes) : nullptr;
    auto* effect = material ? resourceOf<ParticleEffectResource>(particleEffectRes) : nullptr;
    return effect ? add<EmitterNode>(*parent, name, EmitterNodeTpl{material, effect, maxCount, respawnCount}) : 0;
}

void h3dSetupModelAnimStage(int modelNode, int stage, int animationRes, int layer, const char* startNode, bool additive)
{
    auto* model = nodeOf<ModelNode>(modelNode);
    if (!model) return;
    auto* animation = animationRes ? resourceOf<AnimationResource>(animationRes) : nullptr;
    if (animation || !animationRes) model->setupAnimStage(stage, animation, layer, orEmpty(startNode), additive);
}

void h3dSetModelAnimParams(int modelNode, int stage, float time, float weight)
{
    if (auto* model = nodeOf<ModelNode>(modelNode)) model->setAnimParams(stage, time, weight);
}

bool h3dSetModelMorpher(int modelNode, const char* target, float weight)
{
    auto* model = nodeOf<ModelNode>(modelNode);
    return model && model->setMorphParam(orEmpty(target), weight);
}

void h3dUpdateModel(int modelNode, int flags)
{
    if (auto* model = nodeOf<ModelNode>(modelNode)) model->update(flags);
}

bool h3dAddCustomEffect(int handle, unsigned count, const float* data, int slot)
{
    SceneNode* node = nodeOf(handle);
    if (auto* model = dynamic_cast<ModelNode*>(node)) model->setCustomInstData({data, data ? count : 0}, slot);
    return takesEffects(node);
}

bool h3dRemoveCustomEffect(int handle, int slot)
{
    SceneNode* node = nodeOf(handle);
    if (auto* model = dynamic_cast<ModelNode*>(node)) model->removeCustomInstData(slot);
    return takesEffects(node);
}

void h3dSetupCameraView(int cameraNode, float fov, float aspect, float nearDist, float farDist)
{
    if (auto* camera = nodeOf<CameraNode>(cameraNode)) camera->setupViewParams(fov, aspect, nearDist, farDist);
}

void h3dGetCameraProjMat(int cameraNode, float* projMat)
{
    auto* camera = nodeOf<CameraNode>(cameraNode);
    if (!camera || !checked(projMat, noPointer)) return;
    camera->updateTree();
    std::ranges::copy(camera->getProjMat().m, projMat);
}

void h3dUpdateEmitter(int emitterNode, float timeDelta)
{
    if (auto* emitter = nodeOf<EmitterNode>(emitterNode)) emitter->update(timeDelta);
}
