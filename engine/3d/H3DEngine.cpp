#include "engine/3d/H3DEngine.h"

#include "engine/3d/H3D.h"
#include "engine/3d/H3DUtils.h"
#include "engine/3d/core/Modules.h"
#include "engine/3d/core/StatManager.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/SceneManager.h"
#include "engine/base/Caches.h"
#include "engine/base/Scheduler.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/console/Console.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"

#include <algorithm>
#include <cstdlib>

namespace cc {

namespace {

constexpr const char* forwardPipeline = "system/content/pipelines/forward.pipeline.xml";
constexpr int pipelineType = int(H3D::ResourceType::Pipeline);

Size getFrameSize()
{
    const GLView* view = Director::getInstance()->getOpenGLView();
    return view ? view->getFrameSize() : Size();
}

Data readResource(const std::string& name)
{
    const std::string ofGame = "res/content/", ofSystem = "system/content/";
    const auto* files = FileUtils::getInstance();
    std::string path = name;
    if (!name.starts_with(ofGame) && !name.starts_with(ofSystem))
        path = (files->isFileExist(ofGame + name) ? ofGame : ofSystem) + name;
    return files->isFileExist(path) ? files->getDataFromFile(path) : Data();
}

/// Prints the engine's work per frame since the last call, and the memory that it uses.
void printStatistics(int client, const std::string&)
{
    using H3D::StatManager;
    static unsigned lastFrame = 0;
    const unsigned frame = Director::getInstance()->getTotalFrames();
    const float frames = std::max(frame - lastFrame, 1u);
    lastFrame = frame;
    const auto take = [](StatManager::Stat stat) { return H3D::Modules::stats().getStat(stat, true); };
    std::string text = "The 3D engine has not started\n";
    if (H3D::Modules::isRunning())
        text = StringUtils::format("triangles: %.0f\ndraw calls: %.0f\nlight passes: %.0f\nanimation: %.2f ms\n"
                                   "bending: %.2f ms\nparticles: %.2f ms\ntextures: %.1f MiB\ngeometry: %.1f MiB\n",
            take(StatManager::TriCount) / frames, take(StatManager::BatchCount) / frames,
            take(StatManager::LightPassCount) / frames, take(StatManager::AnimationTime) / frames,
            take(StatManager::GeoUpdateTime) / frames, take(StatManager::ParticleSimTime) / frames,
            take(StatManager::TextureVMem), take(StatManager::GeometryVMem));
    Director::getInstance()->getConsole()->send(client, text);
}

/// Registers the 3D engine with the Director, which advances its time, purges it when memory is low, and ends it. Also
/// adds the console command "h3d".
void joinDirector(void* engine)
{
    const auto advance = [](float seconds) {
        if (H3D::Modules::isRunning()) H3D::Modules::sceneMan().advance(seconds);
    };
    const auto purge = [] {
        if (H3D::Modules::isRunning()) H3D::Modules::resMan().releaseUnusedResources();
    };
    auto* director = Director::getInstance();
    director->getScheduler()->schedulePerFrame(advance, engine, Scheduler::PRIORITY_SYSTEM, false);
    director->getConsole()->addCommand({"h3d", "Print what the 3D engine does in a frame", printStatistics});
    caches::onPurge(purge);
    caches::onEnd(h3dRelease);
}

}

void H3DEngine::init()
{
    if (H3D::Modules::isRunning()) return;
    if (const Size size = getFrameSize(); !h3dInit(size.width, size.height)) {
        h3dutDumpMessages();
        std::exit(-1);
    }
    joinDirector(this);
    h3dSetOption(H3D::EngineConfig::LoadTextures, true);
    // Without a GPU, anisotropic filtering of surfaces at a flat angle could take seconds.
    h3dSetOption(H3D::EngineConfig::MaxAnisotropy, Renderer::getInstance()->hasGPU() ? 4 : 1);
    h3dSetOption(H3D::EngineConfig::FastAnimation, false);
    loadPipeline();
}

int H3DEngine::getPipeLineResource()
{
    init();
    const int pipeline = h3dFindResource(pipelineType, forwardPipeline);
    return pipeline ? pipeline : loadPipeline();
}

void H3DEngine::loadResourcesFromDisk()
{
    init();
    while (const int resource = h3dQueryUnloadedResource(0)) {
        const Data file = readResource(h3dGetResName(resource));
        h3dLoadResource(resource, file.text().data(), file.getSize());
    }
}

int H3DEngine::loadPipeline()
{
    const int pipeline = h3dAddResource(pipelineType, forwardPipeline, 0);
    loadResourcesFromDisk();
    const Size size = getFrameSize();
    h3dResizePipelineBuffers(pipeline, size.width, size.height);
    return pipeline;
}

}
