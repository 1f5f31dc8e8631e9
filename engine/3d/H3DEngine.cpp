#include "engine/3d/H3DEngine.h"

#include "engine/3d/H3D.h"
#include "engine/3d/H3DUtils.h"
#include "engine/3d/core/Modules.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/SceneManager.h"
#include "engine/base/Caches.h"
#include "engine/base/Scheduler.h"
#include "engine/director/Director.h"
#include "engine/director/GLView.h"
#include "engine/file/FileUtils.h"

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

}

H3DEngine* H3DEngine::getInstance()
{
    static H3DEngine engine;
    return &engine;
}

void H3DEngine::init()
{
    if (H3D::Modules::isRunning()) return;
    if (const Size size = getFrameSize(); !h3dInit(size.width, size.height)) {
        h3dutDumpMessages();
        std::exit(-1);
    }
    caches::onEnd(h3dRelease);
    caches::onPurge([] {
        if (H3D::Modules::isRunning()) H3D::Modules::resMan().releaseUnusedResources();
    });
    const auto advance = [](float seconds) {
        if (H3D::Modules::isRunning()) H3D::Modules::sceneMan().advance(seconds);
    };
    Director::getInstance()->getScheduler()->schedulePerFrame(advance, this, Scheduler::PRIORITY_SYSTEM, false);
    h3dSetOption(H3D::EngineConfig::LoadTextures, true);
    h3dSetOption(H3D::EngineConfig::MaxAnisotropy, 4);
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
