#include "engine/3d/core/Modules.h"

#include "engine/3d/core/StatManager.h"
#include "engine/3d/render/Renderer.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/SceneManager.h"

namespace H3D {

namespace {

/// Each service may use the ones above it, also while it is destroyed.
struct Services {
    EngineConfig config;
    EngineLog log;
    StatManager stats;
    RenderDevice device;
    Renderer renderer{device};
    ResourceManager resources;
    SceneManager scene;
    bool isRunning = false;
};

Services* services;   // never destroyed at exit, when OpenGL is gone already

}

bool Modules::init()
{
    release();
    services = new Services;
    if (!device().init() || !renderer().init()) return false;
    for (const auto type : {TextureType::Tex2D, TextureType::TexCube}) TextureResource::getPlain(type);
    services->isRunning = true;
    return true;
}

void Modules::release()
{
    delete services;
    services = nullptr;
}

bool Modules::isRunning() { return services && services->isRunning; }

EngineLog& Modules::log() { return services->log; }
EngineConfig& Modules::config() { return services->config; }
StatManager& Modules::stats() { return services->stats; }
RenderDevice& Modules::device() { return services->device; }
Renderer& Modules::renderer() { return services->renderer; }
ResourceManager& Modules::resMan() { return services->resources; }
SceneManager& Modules::sceneMan() { return services->scene; }

}
