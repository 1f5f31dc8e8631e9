// The public interface of the 3D engine. Resources and nodes are identified by handles. 0 means none, and node 1 is the
// root of the scene. The handles of removed objects are reused. A call with an invalid handle writes to the message log
// and returns 0, or the value that its comment names. A null string is treated as empty. docs/3d.md lists the
// constants.
#pragma once

extern "C" {

// ---- the engine (H3DResources.cpp): all functions but the first two need a running engine
const char* h3dGetVersionString();
bool h3dInit(int width, int height);
void h3dRelease();
bool h3dCheckExtension(const char* name);
void h3dRender(int cameraNode);
void h3dFinalizeFrame();
void h3dClear();             // removes all nodes and resources
void h3dReleaseSceneRes();   // removes all nodes, and all resources except pipelines
/// Removes the oldest message from the log and returns it; empty if there is none.
const char* h3dGetMessage(int* level, float* time);
float h3dGetOption(int option);
bool h3dSetOption(int option, float value);

// ---- resources: add them first. Then call h3dQueryUnloadedResource and load the resource that it returns, until it
// returns 0.
int h3dGetResType(int res);
const char* h3dGetResName(int res);
int h3dFindResource(int type, const char* name);
int h3dAddResource(int type, const char* name, int flags);
int h3dCloneResource(int sourceRes, const char* name);
int h3dRemoveResource(int res);   // returns how many references of scripts remain, or -1
bool h3dLoadResource(int res, const char* data, int size);
void h3dUnloadResource(int res);
int h3dQueryUnloadedResource(int index);
void h3dReleaseUnusedResources();

int h3dFindResElem(int res, int elem, int param, const char* value);   // returns the element's index, or -1
int h3dGetResParamI(int res, int elem, int elemIdx, int param);        // -2147483648 if there is no such parameter
/// Returns NaN if there is no such parameter.
float h3dGetResParamF(int res, int elem, int elemIdx, int param, int compIdx);
const char* h3dGetResParamStr(int res, int elem, int elemIdx, int param);
void h3dSetResParamI(int res, int elem, int elemIdx, int param, int value);
void h3dSetResParamF(int res, int elem, int elemIdx, int param, int compIdx, float value);
void h3dSetResParamStr(int res, int elem, int elemIdx, int param, const char* value);

void h3dSetShaderPreambles(const char* vertPreamble, const char* fragPreamble);
bool h3dSetMaterialUniform(int materialRes, const char* name, float a, float b, float c, float d);
void h3dResizePipelineBuffers(int pipeRes, int width, int height);

// ---- nodes (H3DNodes.cpp): pointers for results may be null
int h3dGetNodeType(int node);
int h3dGetNodeParent(int node);
bool h3dSetNodeParent(int node, int parent);
int h3dGetNodeChild(int node, int index);
int h3dAddNodes(int parent, int sceneGraphRes);
void h3dRemoveNode(int node);

bool h3dCheckNodeTransFlag(int node, bool reset);
void h3dGetNodeTransform(
    int node, float* tx, float* ty, float* tz, float* rx, float* ry, float* rz, float* sx, float* sy, float* sz);
void h3dSetNodeTransform(
    int node, float tx, float ty, float tz, float rx, float ry, float rz, float sx, float sy, float sz);
void h3dSetNodeReflection(int node, bool reflect);
void h3dGetNodeTransMats(int node, const float** relMat, const float** absMat);   // 16 floats each, column by column
void h3dSetNodeTransMat(int node, const float* mat);
void h3dGetNodeAABB(int node, float* minX, float* minY, float* minZ, float* maxX, float* maxY, float* maxZ);

int h3dGetNodeParamI(int node, int param);                  // -2147483648 if there is no such parameter
float h3dGetNodeParamF(int node, int param, int compIdx);   // returns NaN if there is no such parameter
const char* h3dGetNodeParamStr(int node, int param);
void h3dSetNodeParamI(int node, int param, int value);
void h3dSetNodeParamF(int node, int param, int compIdx, float value);
void h3dSetNodeParamStr(int node, int param, const char* value);
int h3dGetNodeFlags(int node);
void h3dSetNodeFlags(int node, int flags, bool recursive);

int h3dFindNodes(int startNode, const char* name, int type);   // returns the number of nodes found
int h3dGetNodeFindResult(int index);
/// Returns the number of hits.
int h3dCastRay(int node, float ox, float oy, float oz, float dx, float dy, float dz, int numNearest);
bool h3dGetCastRayResult(int index, int* node, float* distance, float* intersection);
/// Returns -1 if the node isn't visible.
int h3dCheckNodeVisibility(int node, int cameraNode, bool checkOcclusion, bool calcLod);

int h3dAddGroupNode(int parent, const char* name);
int h3dAddModelNode(int parent, const char* name, int geometryRes);
int h3dAddMeshNode(
    int parent, const char* name, int materialRes, int batchStart, int batchCount, int vertRStart, int vertREnd);
int h3dAddJointNode(int parent, const char* name, int jointIndex);
int h3dAddLightNode(
    int parent, const char* name, int materialRes, const char* lightingContext, const char* shadowContext);
int h3dAddCameraNode(int parent, const char* name, int pipelineRes);
int h3dAddEmitterNode(
    int parent, const char* name, int materialRes, int particleEffectRes, int maxCount, int respawnCount);

void h3dSetupModelAnimStage(
    int modelNode, int stage, int animationRes, int layer, const char* startNode, bool additive);
void h3dSetModelAnimParams(int modelNode, int stage, float time, float weight);
bool h3dSetModelMorpher(int modelNode, const char* target, float weight);
void h3dUpdateModel(int modelNode, int flags);
bool h3dAddCustomEffect(int node, unsigned count, const float* data, int slot);
bool h3dRemoveCustomEffect(int node, int slot);
void h3dSetupCameraView(int cameraNode, float fov, float aspect, float nearDist, float farDist);
void h3dGetCameraProjMat(int cameraNode, float* projMat);
void h3dUpdateEmitter(int emitterNode, float timeDelta);
}
