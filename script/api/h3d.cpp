// The 3D engine: the layer that shows it, and the tables H3D, H3DUtils and _h3d. Their functions are called with a dot
// and raise Lua's own errors for wrong arguments; a boolean argument is a number there, with 0 for false.
#include "engine/3d/H3D.h"
#include "engine/3d/H3DEngine.h"
#include "engine/3d/H3DUtils.h"
#include "engine/3d/Layer3D.h"
#include "script/api/common.h"

#include <algorithm>
#include <span>
#include <tuple>

namespace H3D {
namespace {

using cc::Layer3D;

const script::Classes classes = {
    CLASS(Layer3D, cc::Node, PLAIN(create, get_camera), {"new", script::calls<script::made<T>>}),
};

template<class T> T argument(lua_State* L, int at)
{
    if constexpr (std::is_same_v<T, const char*>) return luaL_checkstring(L, at);
    else if constexpr (std::is_same_v<T, float>) return luaL_checknumber(L, at);
    else return T(luaL_checkinteger(L, at));
}

template<class... T> int push(lua_State* L, const T&... values)
{
    script::Lua lua{L};
    int count = 0;
    ((count += script::give(lua, values)), ...);   // in this order
    return count;
}

int pushNumbers(lua_State* L, std::span<const float> numbers)
{
    luaL_checkstack(L, int(numbers.size()), "for the results");
    for (const float number : numbers) push(L, number);
    return int(numbers.size());
}

/// Calls a function with the arguments that its declaration asks for.
template<class R, class... A> int call(lua_State* L, R (*function)(A...))
{
    const auto arguments = [&]<int... i>(std::integer_sequence<int, i...>)
    {
        return std::tuple<A...>{argument<A>(L, i + 1)...};
    }
    (std::make_integer_sequence<int, sizeof...(A)>());
    if constexpr (std::is_void_v<R>) return std::apply(function, arguments), 0;
    else return push(L, std::apply(function, arguments));
}
template<auto function> int plain(lua_State* L) { return call(L, function); }

int release(lua_State* L) { return luaL_error(L, "lua call to H3D::release is not allowed "); }
int notImplemented(lua_State* L) { return luaL_error(L, "lua binding not yet implemented"); }
int withoutOverlays(lua_State*) { return 0; }   // there are none to show or to clear

void loadResources() { cc::H3DEngine::getInstance()->loadResourcesFromDisk(); }
void loadResourcesFromDisk(const char* contentDir) { h3dutLoadResourcesFromDisk(contentDir); }
bool removeResource(int res) { return h3dRemoveResource(res) != 0; }

int getMessage(lua_State* L)
{
    int level = 0;
    float time = 0;
    const char* text = h3dGetMessage(&level, &time);
    return push(L, level, time, text);
}

int loadResource(lua_State* L)
{
    const int res = argument<int>(L, 1);
    std::size_t length;
    const char* data = luaL_checklstring(L, 2, &length);
    return push(L, h3dLoadResource(res, data, std::min<std::int64_t>(argument<int>(L, 3), length)));
}

int addCustomEffect(lua_State* L)
{
    if (lua_gettop(L) < 2) return luaL_error(L, "custom effect must more than 1 arguments");
    std::vector<float> values;
    for (int at = 3; at <= lua_gettop(L); ++at)
        if (lua_isnumber(L, at)) values.push_back(lua_tonumber(L, at));
    return push(L, h3dAddCustomEffect(lua_tointeger(L, 1), values.size(), values.data(), lua_tointeger(L, 2)));
}

int getNodeTransform(lua_State* L)
{
    float v[9] = {};
    h3dGetNodeTransform(argument<int>(L, 1), v, v + 1, v + 2, v + 3, v + 4, v + 5, v + 6, v + 7, v + 8);
    return pushNumbers(L, v);
}

int setNodeReflection(lua_State* L)
{
    h3dSetNodeReflection(argument<int>(L, 1), lua_toboolean(L, 2));
    return 0;
}

int getNodeTransformMatrices(lua_State* L)
{
    const float *relative = nullptr, *absolute = nullptr;
    h3dGetNodeTransMats(argument<int>(L, 1), &relative, &absolute);
    if (!relative) return 0;
    const int count = pushNumbers(L, {relative, 16});
    return count + pushNumbers(L, {absolute, 16});
}

int setNodeTransformMatrix(lua_State* L)
{
    if (lua_gettop(L) != 17) return luaL_error(L, "setNodeTransformMatrix requires a H3DNode and 16 float values! ");
    float matrix[16];
    for (int i = 0; i < 16; ++i) matrix[i] = lua_tonumber(L, 2 + i);
    h3dSetNodeTransMat(lua_tointeger(L, 1), matrix);
    return 0;
}

int getNodeAABB(lua_State* L)
{
    float v[6] = {};
    h3dGetNodeAABB(argument<int>(L, 1), v, v + 1, v + 2, v + 3, v + 4, v + 5);
    return pushNumbers(L, v);
}

int getCastRayResult(lua_State* L)
{
    int node = 0;
    float distance = 0, point[3] = {};
    const bool isFound = h3dGetCastRayResult(argument<int>(L, 1), &node, &distance, point);
    return push(L, isFound, node, distance, point[0], point[1], point[2]);
}

int getCameraProjectionMatrix(lua_State* L)
{
    if (lua_gettop(L) != 1) return 0;
    float matrix[16] = {};
    h3dGetCameraProjMat(argument<int>(L, 1), matrix);
    return pushNumbers(L, matrix);
}

constexpr luaL_Reg engine[] = {
    {"getVersionString", plain<h3dGetVersionString>},
    {"checkExtension", plain<h3dCheckExtension>},
    {"init", plain<h3dInit>},
    {"release", release},
    {"resizePipelineBuffers", plain<h3dResizePipelineBuffers>},
    {"render", plain<h3dRender>},
    {"clear", plain<h3dClear>},
    {"removeSceneResource", plain<h3dReleaseSceneRes>},
    {"getMessage", getMessage},
    {"getOption", plain<h3dGetOption>},
    {"setOption", plain<h3dSetOption>},
    {"showOverlays", withoutOverlays},
    {"clearOverlays", withoutOverlays},

    {"getResType", plain<h3dGetResType>},
    {"getResName", plain<h3dGetResName>},
    {"findResource", plain<h3dFindResource>},
    {"addResource", plain<h3dAddResource>},
    {"cloneResource", plain<h3dCloneResource>},
    {"removeResource", plain<removeResource>},
    {"loadResource", loadResource},
    {"unloadResource", plain<h3dUnloadResource>},
    {"getResParamI", plain<h3dGetResParamI>},
    {"setResParamI", plain<h3dSetResParamI>},
    {"getResParamF", plain<h3dGetResParamF>},
    {"setResParamF", plain<h3dSetResParamF>},
    {"getResParamStr", plain<h3dGetResParamStr>},
    {"setResParamStr", plain<h3dSetResParamStr>},
    {"findResElem", plain<h3dFindResElem>},
    {"getResourceData", notImplemented},
    {"updateResourceData", notImplemented},
    {"queryUnloadedResource", plain<h3dQueryUnloadedResource>},
    {"releaseUnusedResources", plain<h3dReleaseUnusedResources>},
    {"createTexture2D", notImplemented},
    {"setShaderPreambles", plain<h3dSetShaderPreambles>},
    {"setMaterialUniform", plain<h3dSetMaterialUniform>},
    {"getPipelineRenderTargetData", notImplemented},

    {"getNodeType", plain<h3dGetNodeType>},
    {"getNodeParamstr", plain<h3dGetNodeParamStr>},
    {"setNodeParamstr", plain<h3dSetNodeParamStr>},
    {"getNodeParent", plain<h3dGetNodeParent>},
    {"setNodeParent", plain<h3dSetNodeParent>},
    {"getNodeChild", plain<h3dGetNodeChild>},
    {"addNodes", plain<h3dAddNodes>},
    {"removeNode", plain<h3dRemoveNode>},
    {"addCustomEffect", addCustomEffect},
    {"removeCustomEffect", plain<h3dRemoveCustomEffect>},
    {"getNodeFlags", plain<h3dGetNodeFlags>},
    {"setNodeFlags", plain<h3dSetNodeFlags>},
    {"checkNodeTransformFlag", plain<h3dCheckNodeTransFlag>},
    {"getNodeTransform", getNodeTransform},
    {"setNodeTransform", plain<h3dSetNodeTransform>},
    {"setNodeReflection", setNodeReflection},
    {"getNodeTransformMatrices", getNodeTransformMatrices},
    {"setNodeTransformMatrix", setNodeTransformMatrix},
    {"getNodeParamf", plain<h3dGetNodeParamF>},
    {"setNodeParamf", plain<h3dSetNodeParamF>},
    {"getNodeParami", plain<h3dGetNodeParamI>},
    {"setNodeParami", plain<h3dSetNodeParamI>},
    {"getNodeAABB", getNodeAABB},
    {"findNodes", plain<h3dFindNodes>},
    {"getNodeFindResult", plain<h3dGetNodeFindResult>},
    {"castRay", plain<h3dCastRay>},
    {"getCastRayResult", getCastRayResult},
    {"checkNodeVisibility", plain<h3dCheckNodeVisibility>},

    {"addGroupNode", plain<h3dAddGroupNode>},
    {"addModelNode", plain<h3dAddModelNode>},
    {"setupModelAnimStage", plain<h3dSetupModelAnimStage>},
    {"setModelAnimParams", plain<h3dSetModelAnimParams>},
    {"setModelMorpher", plain<h3dSetModelMorpher>},
    {"addMeshNode", plain<h3dAddMeshNode>},
    {"addJointNode", plain<h3dAddJointNode>},
    {"addLightNode", plain<h3dAddLightNode>},
    {"addCameraNode", plain<h3dAddCameraNode>},
    {"setupCameraView", plain<h3dSetupCameraView>},
    {"getCameraProjectionMatrix", getCameraProjectionMatrix},
    {"addEmitterNode", plain<h3dAddEmitterNode>},
    {"updateEmitter", plain<h3dUpdateEmitter>},
    {"updateModel", plain<h3dUpdateModel>},
};

constexpr luaL_Reg utilities[] = {
    {"getResourcePath", plain<h3dutGetResourcePath>},
    {"setResourcePath", plain<h3dutSetResourcePath>},
    {"loadResourcesFromDisk", plain<loadResourcesFromDisk>},
};

constexpr luaL_Reg host[] = {{"load_resource", plain<loadResources>}};

/// Stands in front of each function: the first call starts the engine.
int startAndCall(lua_State* L)
{
    cc::H3DEngine::getInstance()->init();
    return lua_tocfunction(L, lua_upvalueindex(1))(L);
}

void publish(lua_State* L, const char* table, std::span<const luaL_Reg> functions)
{
    lua_createtable(L, 0, int(functions.size()));
    for (const auto& [name, function] : functions) {
        lua_pushcfunction(L, function);
        lua_pushcclosure(L, startAndCall, 1);
        lua_setfield(L, -2, name);
    }
    lua_setglobal(L, table);
}

}

void registerLuaBindings(lua_State* L)
{
    script::open("cc", classes);
    publish(L, "H3D", engine);
    publish(L, "H3DUtils", utilities);
    publish(L, "_h3d", host);
}

}
