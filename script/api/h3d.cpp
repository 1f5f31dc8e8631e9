// The functions of the 3D engine. For boolean arguments, scripts pass the numbers 0 and 1.
#include "engine/3d/H3D.h"
#include "engine/3d/H3DEngine.h"
#include "engine/3d/H3DUtils.h"
#include "script/api/common.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace script {
namespace {

/// Calls the 3D engine. The first call starts it.
template<auto call> struct ForScript;
template<class R, class... A, R (*call)(A...)> struct ForScript<call> {
    static R run(std::conditional_t<std::is_same_v<A, bool>, int, A>... a)
    {
        cc::H3DEngine::getInstance()->init();
        return call(a...);
    }
};
template<auto call> constexpr Calls<ForScript<call>::run> on;

template<std::size_t count> using Numbers = std::array<float, count>;

void release() { throw std::logic_error("lua call to H3D::release is not allowed "); }
void notImplemented() { throw std::logic_error("lua binding not yet implemented"); }

void loadResources() { cc::H3DEngine::getInstance()->loadResourcesFromDisk(); }
void loadResourcesFromDisk(const char* contentDir) { h3dutLoadResourcesFromDisk(contentDir); }
bool removeResource(int res) { return h3dRemoveResource(res) != 0; }
bool loadResource(int res, std::string_view data, int size)
{
    return h3dLoadResource(res, data.data(), int(std::min<std::int64_t>(size, data.size())));
}

std::tuple<int, float, const char*> getMessage()
{
    int level = 0;
    float time = 0;
    const char* text = h3dGetMessage(&level, &time);
    return {level, time, text};
}

/// A node, a slot and the values of an effect. Values that are not numbers are ignored.
struct Effect {
    int node, slot;
    std::vector<float> values;
};
bool take(Lua& lua, int at, Effect& out)
{
    if (lua.count < 2) throw std::invalid_argument("custom effect must more than 1 arguments");
    out = {int(lua_tointeger(lua.state, at)), int(lua_tointeger(lua.state, at + 1)), {}};
    for (int i = at + 2; i <= lua.count; ++i)
        if (lua_isnumber(lua.state, i)) out.values.push_back(float(lua_tonumber(lua.state, i)));
    return true;
}
bool addCustomEffect(const Effect& effect)
{
    return h3dAddCustomEffect(effect.node, effect.values.size(), effect.values.data(), effect.slot);
}

Numbers<9> getNodeTransform(int node)
{
    Numbers<9> v{};
    h3dGetNodeTransform(node, &v[0], &v[1], &v[2], &v[3], &v[4], &v[5], &v[6], &v[7], &v[8]);
    return v;
}
void setNodeReflection(int node, LuaBoolean reflect) { h3dSetNodeReflection(node, reflect); }

std::optional<Numbers<32>> getNodeTransformMatrices(int node)
{
    const float *relative = nullptr, *absolute = nullptr;
    h3dGetNodeTransMats(node, &relative, &absolute);
    if (!relative) return {};
    Numbers<32> both;
    std::copy_n(absolute, 16, std::copy_n(relative, 16, both.begin()));
    return both;
}

struct Matrix : Numbers<16> {};
bool take(Lua& lua, int at, Matrix& out)
{
    if (lua.count != at + 15)
        throw std::invalid_argument("setNodeTransformMatrix requires a H3DNode and 16 float values! ");
    for (float& number : out) number = float(lua_tonumber(lua.state, at++));
    return true;
}
void setNodeTransformMatrix(int node, const Matrix& matrix) { h3dSetNodeTransMat(node, matrix.data()); }

Numbers<6> getNodeAABB(int node)
{
    Numbers<6> v{};
    h3dGetNodeAABB(node, &v[0], &v[1], &v[2], &v[3], &v[4], &v[5]);
    return v;
}

std::tuple<bool, int, float, Numbers<3>> getCastRayResult(int index)
{
    int node = 0;
    float distance = 0;
    Numbers<3> point{};
    const bool isFound = h3dGetCastRayResult(index, &node, &distance, point.data());
    return {isFound, node, distance, point};
}

Numbers<16> getCameraProjectionMatrix(int camera)
{
    Numbers<16> matrix{};
    h3dGetCameraProjMat(camera, matrix.data());
    return matrix;
}

}

template<> inline constexpr TypeName nameOf<Effect>{"node, slot, values ..."};
template<> inline constexpr TypeName nameOf<Matrix>{"16 numbers"};
template<> inline constexpr TypeName nameOf<Numbers<6>>{"6 numbers"};
template<> inline constexpr TypeName nameOf<Numbers<9>>{"9 numbers"};
template<> inline constexpr TypeName nameOf<Numbers<16>>{"16 numbers"};
template<> inline constexpr TypeName nameOf<Numbers<32>>{"32 numbers"};
template<> inline constexpr TypeName nameOf<std::tuple<int, float, const char*>>{"number, number, string"};
template<> inline constexpr TypeName nameOf<std::tuple<bool, int, float, Numbers<3>>>{"boolean, 5 numbers"};

static const Classes tables = {
    TABLE(H3D, {"getVersionString", on<h3dGetVersionString>}, {"checkExtension", on<h3dCheckExtension>},
        {"init", on<h3dInit>}, {"release", on<release>}, {"resizePipelineBuffers", on<h3dResizePipelineBuffers>},
        {"render", on<h3dRender>}, {"clear", on<h3dClear>}, {"removeSceneResource", on<h3dReleaseSceneRes>},
        {"getMessage", on<getMessage>}, {"getOption", on<h3dGetOption>}, {"setOption", on<h3dSetOption>},
        {"showOverlays", [] {}}, {"clearOverlays", [] {}},

        {"getResType", on<h3dGetResType>}, {"getResName", on<h3dGetResName>}, {"findResource", on<h3dFindResource>},
        {"addResource", on<h3dAddResource>}, {"cloneResource", on<h3dCloneResource>},
        {"removeResource", on<removeResource>}, {"loadResource", on<loadResource>},
        {"unloadResource", on<h3dUnloadResource>}, {"getResParamI", on<h3dGetResParamI>},
        {"setResParamI", on<h3dSetResParamI>}, {"getResParamF", on<h3dGetResParamF>},
        {"setResParamF", on<h3dSetResParamF>}, {"getResParamStr", on<h3dGetResParamStr>},
        {"setResParamStr", on<h3dSetResParamStr>}, {"findResElem", on<h3dFindResElem>},
        {"getResourceData", on<notImplemented>}, {"updateResourceData", on<notImplemented>},
        {"queryUnloadedResource", on<h3dQueryUnloadedResource>},
        {"releaseUnusedResources", on<h3dReleaseUnusedResources>}, {"createTexture2D", on<notImplemented>},
        {"setShaderPreambles", on<h3dSetShaderPreambles>}, {"setMaterialUniform", on<h3dSetMaterialUniform>},
        {"getPipelineRenderTargetData", on<notImplemented>},

        {"getNodeType", on<h3dGetNodeType>}, {"getNodeParamstr", on<h3dGetNodeParamStr>},
        {"setNodeParamstr", on<h3dSetNodeParamStr>}, {"getNodeParent", on<h3dGetNodeParent>},
        {"setNodeParent", on<h3dSetNodeParent>}, {"getNodeChild", on<h3dGetNodeChild>}, {"addNodes", on<h3dAddNodes>},
        {"removeNode", on<h3dRemoveNode>}, {"addCustomEffect", on<addCustomEffect>},
        {"removeCustomEffect", on<h3dRemoveCustomEffect>}, {"getNodeFlags", on<h3dGetNodeFlags>},
        {"setNodeFlags", on<h3dSetNodeFlags>}, {"checkNodeTransformFlag", on<h3dCheckNodeTransFlag>},
        {"getNodeTransform", on<getNodeTransform>}, {"setNodeTransform", on<h3dSetNodeTransform>},
        {"setNodeReflection", on<setNodeReflection>}, {"getNodeTransformMatrices", on<getNodeTransformMatrices>},
        {"setNodeTransformMatrix", on<setNodeTransformMatrix>}, {"getNodeParamf", on<h3dGetNodeParamF>},
        {"setNodeParamf", on<h3dSetNodeParamF>}, {"getNodeParami", on<h3dGetNodeParamI>},
        {"setNodeParami", on<h3dSetNodeParamI>}, {"getNodeAABB", on<getNodeAABB>}, {"findNodes", on<h3dFindNodes>},
        {"getNodeFindResult", on<h3dGetNodeFindResult>}, {"castRay", on<h3dCastRay>},
        {"getCastRayResult", on<getCastRayResult>}, {"checkNodeVisibility", on<h3dCheckNodeVisibility>},

        {"addGroupNode", on<h3dAddGroupNode>}, {"addModelNode", on<h3dAddModelNode>},
        {"setupModelAnimStage", on<h3dSetupModelAnimStage>}, {"setModelAnimParams", on<h3dSetModelAnimParams>},
        {"setModelMorpher", on<h3dSetModelMorpher>}, {"addMeshNode", on<h3dAddMeshNode>},
        {"addJointNode", on<h3dAddJointNode>}, {"addLightNode", on<h3dAddLightNode>},
        {"addCameraNode", on<h3dAddCameraNode>}, {"setupCameraView", on<h3dSetupCameraView>},
        {"addEmitterNode", on<h3dAddEmitterNode>}, {"updateEmitter", on<h3dUpdateEmitter>},
        {"updateModel", on<h3dUpdateModel>})
        .likeLua(),
    TABLE(H3D, {"getCameraProjectionMatrix", on<getCameraProjectionMatrix>}),   // does nothing without a camera

    TABLE(H3DUtils, {"getResourcePath", on<h3dutGetResourcePath>}, {"setResourcePath", on<h3dutSetResourcePath>},
        {"loadResourcesFromDisk", on<loadResourcesFromDisk>})
        .likeLua(),
    TABLE(_h3d, {"load_resource", on<loadResources>}).likeLua(),
};

}

void H3D::registerLuaBindings(lua_State*) { script::open("_G", script::tables, "engine3D"); }
