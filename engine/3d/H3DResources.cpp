#include "engine/3d/H3D.h"

#include "engine/3d/Handles.h"
#include "engine/3d/render/Renderer.h"
#include "engine/3d/resource/GeometryResource.h"
#include "engine/3d/scene/CameraNode.h"

using namespace H3D;

static constexpr const char *noSuchParam = "Invalid elem or param in ",
                            *noSuchComponent = "Invalid elem, param or component in ";

const char* h3dGetVersionString() { return Modules::versionString; }

/// The size is ignored: the engine draws within the viewport of the 2D renderer.
bool h3dInit(int, int) { return Modules::isRunning() || Modules::init(); }

void h3dRelease() { Modules::release(); }

bool h3dCheckExtension(const char*) { return false; }   // no extensions are built in

void h3dRender(int cameraNode)
{
    if (auto* camera = nodeOf<CameraNode>(cameraNode)) Modules::renderer().render(*camera);
}

void h3dFinalizeFrame() { Modules::renderer().finalizeFrame(); }

void h3dClear()
{
    h3dRemoveNode(SceneManager::rootHandle);
    Modules::resMan().clear();
}

void h3dReleaseSceneRes()
{
    h3dRemoveNode(SceneManager::rootHandle);
    Modules::resMan().removeSceneResource();
}

const char* h3dGetMessage(int* level, float* time)
{
    static std::optional<LogMessage> message;   // its text must outlive the call
    message = Modules::log().getMessage();
    if (!message) return "";
    store(level, message->level);
    store(time, message->time);
    return message->text.c_str();
}

float h3dGetOption(int option) { return Modules::config().getOption(option); }

bool h3dSetOption(int option, float value) { return Modules::config().setOption(option, value); }

int h3dGetResType(int res)
{
    const Resource* resource = resourceOf(res);
    return resource ? int(resource->getType()) : 0;
}

const char* h3dGetResName(int res)
{
    const Resource* resource = resourceOf(res);
    return resource ? resource->getName().c_str() : "";
}

int h3dFindResource(int type, const char* name)
{
    return handleOf(Modules::resMan().findResource(ResourceType(type), orEmpty(name)));
}

int h3dAddResource(int type, const char* name, int flags)
{
    return handleOf(Modules::resMan().addResource(ResourceType(type), orEmpty(name), flags, true));
}

int h3dCloneResource(int sourceRes, const char* name)
{
    const Resource* source = resourceOf(sourceRes);
    return source ? handleOf(Modules::resMan().cloneResource(*source, orEmpty(name))) : 0;
}

int h3dRemoveResource(int res)
{
    Resource* resource = resourceOf(res);
    return resource ? Modules::resMan().removeResource(*resource) : -1;
}

bool h3dLoadResource(int res, const char* data, int size)
{
    Resource* resource = resourceOf(res);
    if (!resource) return false;
    Modules::log().write(LogMessage::Info, "Loading resource '%s' size:%d", resource->getName().c_str(), size);
    const bool isLoaded = resource->load(data && size > 0 ? std::string_view(data, size) : "");
    if (auto* geometry = dynamic_cast<GeometryResource*>(resource); isLoaded && geometry)
        Modules::sceneMan().onGeometryLoaded(*geometry);
    return isLoaded;
}

void h3dUnloadResource(int res)
{
    if (Resource* resource = resourceOf(res)) resource->unload();
}

int h3dQueryUnloadedResource(int index) { return handleOf(Modules::resMan().queryUnloadedResource(index)); }

void h3dReleaseUnusedResources() { Modules::resMan().releaseUnusedResources(); }

int h3dFindResElem(int res, int elem, int param, const char* value)
{
    const Resource* resource = resourceOf(res);
    return resource ? resource->findElem(elem, param, orEmpty(value)) : -1;
}

int h3dGetResParamI(int res, int elem, int elemIdx, int param)
{
    const Resource* resource = resourceOf(res);
    if (!resource) return INT_MIN;
    return checked(resource->getElemParamI({elem, elemIdx, param}), noSuchParam).value_or(INT_MIN);
}

float h3dGetResParamF(int res, int elem, int elemIdx, int param, int compIdx)
{
    const Resource* resource = resourceOf(res);
    if (!resource) return NAN;
    return checked(resource->getElemParamF({elem, elemIdx, param, compIdx}), noSuchComponent).value_or(NAN);
}

const char* h3dGetResParamStr(int res, int elem, int elemIdx, int param)
{
    const Resource* resource = resourceOf(res);
    return resource ? orEmpty(checked(resource->getElemParamStr({elem, elemIdx, param}), noSuchParam)) : "";
}

void h3dSetResParamI(int res, int elem, int elemIdx, int param, int value)
{
    if (Resource* resource = resourceOf(res))
        checked(resource->setElemParamI({elem, elemIdx, param}, value), noSuchParam);
}

void h3dSetResParamF(int res, int elem, int elemIdx, int param, int compIdx, float value)
{
    if (Resource* resource = resourceOf(res))
        checked(resource->setElemParamF({elem, elemIdx, param, compIdx}, value), noSuchComponent);
}

void h3dSetResParamStr(int res, int elem, int elemIdx, int param, const char* value)
{
    if (Resource* resource = resourceOf(res))
        checked(resource->setElemParamStr({elem, elemIdx, param}, orEmpty(value)), noSuchParam);
}

void h3dSetShaderPreambles(const char* vertPreamble, const char* fragPreamble)
{
    ShaderResource::setPreambles(orEmpty(vertPreamble), orEmpty(fragPreamble));
}

bool h3dSetMaterialUniform(int materialRes, const char* name, float a, float b, float c, float d)
{
    auto* material = resourceOf<MaterialResource>(materialRes);
    return material && material->setUniform(orEmpty(name), {a, b, c, d});
}

void h3dResizePipelineBuffers(int pipeRes, int width, int height)
{
    if (auto* pipeline = resourceOf<PipelineResource>(pipeRes)) pipeline->resize(width, height);
}
