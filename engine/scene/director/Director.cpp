#include "engine/scene/director/Director.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/base/Caches.h"
#include "engine/base/Log.h"
#include "engine/base/ScriptEngine.h"
#include "engine/file/FileUtils.h"
#include "engine/file/UserDefault.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Configuration.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/gl/Target.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/console/Console.h"
#include "engine/scene/director/Application.h"
#include "engine/scene/director/ConsoleCommands.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/Scene.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "platform/Platform.h"

#include <chrono>
#include <cmath>

namespace cc {

namespace {

/// In seconds. Then the time of shaders starts again, before a float is too coarse for it. Neither waves nor scrolling
/// textures jump, because this is a whole number and, except for 6 ms, 11,300 times 2 pi.
constexpr double shaderTimePeriod = 71000;

bool isPositive(double value) { return std::isfinite(value) && value > 0; }

void callScript(const char* globalFunction)
{
    if (auto* engine = ScriptEngineManager::getInstance()->getScriptEngine())
        engine->executeGlobalFunction(globalFunction);
}

}

Director* Director::s_instance = nullptr;

Director* Director::getInstance()
{
    if (!s_instance) {
        s_instance = new Director;
        s_instance->init();   // not in the constructor, because this creates objects that need the instance
    }
    return s_instance;
}

void Director::destroyInstance()
{
    if (s_instance) s_instance->purgeDirector();
}

Director::Director() : _clock(platform::monotonicSeconds) { View::reset(); }

Director::~Director() { s_instance = nullptr; }

bool Director::init()
{
    if (_scheduler) return true;
    setDefaultValues();
    setScheduler(makeRef<Scheduler>());
    setActionManager(makeRef<ActionManager>());
    _eventDispatcher = makeRef<EventDispatcher>([this] { return getRunningScene(); });
    _eventDispatcher->makeCurrent();
    for (auto [event, name] : {std::pair(&_eventAfterDraw, EVENT_AFTER_DRAW), {&_eventAfterVisit, EVENT_AFTER_VISIT},
             {&_eventAfterUpdate, EVENT_AFTER_UPDATE}, {&_eventProjectionChanged, EVENT_PROJECTION_CHANGED}}) {
        *event = makeRef<EventCustom>(name);
        (*event)->setUserData(this);
    }
    _textureCache = makeRef<TextureCache>();
    _textureCache->makeCurrent();
    _renderer = std::make_unique<Renderer>();
    _renderer->makeCurrent();
    _console = std::make_unique<Console>();
    addConsoleCommands(*_console);
    return true;
}

void Director::setDefaultValues()
{
    _animationInterval = _intervalBeforePause = 1 / 60.0;
    _displayStats = false;
    _projection = Projection::DEFAULT;
    Texture2D::setDefaultAlphaPixelFormat(PixelFormat::RGBA8888);
    Texture2D::PVRImagesHavePremultipliedAlpha(false);
}

void Director::setScheduler(Scheduler* scheduler)
{
    if (!scheduler || scheduler == _scheduler) return;
    if (_scheduler) _scheduler->unscheduleUpdate(_actionManager);
    _scheduler = scheduler;
    _scheduler->makeCurrent();
    scheduleActions();
}

void Director::setActionManager(ActionManager* actionManager)
{
    if (!actionManager || actionManager == _actionManager) return;
    if (_actionManager) _scheduler->unscheduleUpdate(_actionManager);
    _actionManager = actionManager;
    _actionManager->makeCurrent();
    scheduleActions();
}

void Director::setEventDispatcher(EventDispatcher* dispatcher)
{
    if (!dispatcher) return;
    dispatcher->setEnabled(_eventDispatcher->isEnabled());
    _eventDispatcher = dispatcher;
    _eventDispatcher->makeCurrent();
}

void Director::setOpenGLView(GLView* view)
{
    if (!view || view == _openGLView) return;
    Configuration::getInstance()->gatherGPUInfo();
    if (_openGLView) _openGLView->onDesignResolutionChanged = nullptr;
    _openGLView = view;
    if (auto* surfaceView = view->getEAGLView()) surfaceView->takeInput();
    view->onDesignResolutionChanged = [this] { adoptDesignSize(); };
    adoptDesignSize();
    _renderer->initGLView();
    _eventDispatcher->setEnabled(true);
}

void Director::purgeCachedData()
{
    caches::purge();
    if (_openGLView) {
        _textureCache->removeUnusedTextures();
        log("%s", _textureCache->getCachedTextureInfo().c_str());
    }
    FileUtils::getInstance()->purgeCachedEntries();
}

void Director::runWithScene(Scene* scene)
{
    if (scene && _scenes.size() > 0)
        log("Director: runWithScene is only for the first scene, which now waits below the new one; use replaceScene");
    pushScene(scene);
    startAnimation();
}

void Director::setNotificationNode(Node* node)
{
    if (node == _notificationNode) return;
    const RefPtr next(node), before = std::exchange(_notificationNode, next);
    EventDispatcher::setNotificationNode(node);
    if (before && before->isRunning() && !before->getParent()) {
        before->onExitTransitionDidStart();
        before->onExit();
        // If the game still holds the node, it may show it again, with its actions and timers.
        if (before->getReferenceCount() == 1) before->cleanup();
    }
    if (!next || next != _notificationNode || next->isRunning()) return;   // a handler may have set another node
    next->onEnter();
    next->onEnterTransitionDidFinish();
}

void Director::mainLoop()
{
    if (!isInFrameOrEvent()) {
        _console->update();
        if (_endRequested || _scenes.isOver()) return purgeDirector();
    }
    runFrame();
}

void Director::runFrame()
{
    if (isInFrameOrEvent()) return drawScene();   // callers further up the stack still use objects in the pool
    if (_animationStopped) return;
    drawScene();
    PoolManager::getInstance()->getCurrentPool()->clear();
}

void Director::drawScene()
{
    if (_phase == Phase::drawing) return;
    const double begin = platform::monotonicSeconds();   // real time, also if the game has a clock of its own
    if (_phase == Phase::idle && !advance()) return;
    draw();
    if (_displayStats) _secondsPerFrame = float(platform::monotonicSeconds() - begin);
}

void Director::startAnimation()
{
    _animationStopped = false;
    if (auto* application = Application::getInstance()) application->setAnimationInterval(_animationInterval);
    _clock.start();
}

void Director::pause()
{
    if (_paused) return;
    _intervalBeforePause = _animationInterval;
    setAnimationInterval(0.25);
    _paused = true;
    callScript("onApplicationPause");
}

void Director::resume()
{
    if (!_paused) return;
    setAnimationInterval(_intervalBeforePause);
    _paused = false;
    _deltaTime = 0;
    setNextDeltaTimeZero(true);
    callScript("onApplicationResume");
}

void Director::setAnimationInterval(double seconds)
{
    if (!isPositive(seconds)) return;
    _animationInterval = seconds;
    if (!_animationStopped) startAnimation();   // applies the new interval
}

Size Director::getVisibleSize() const { return _openGLView ? _openGLView->getVisibleSize() : Size::ZERO; }
Vec2 Director::getVisibleOrigin() const { return _openGLView ? _openGLView->getVisibleOrigin() : Vec2::ZERO; }

void Director::setContentScaleFactor(float factor)
{
    if (!isPositive(factor)) return;
    View::scale = factor;
    _stats.setPosition(getVisibleOrigin(), factor);
}

void Director::setProjection(Projection projection)
{
    setViewport();
    if (projection == Projection::_2D) View::matrices.setOrthographic(View::size);
    if (projection == Projection::_3D) View::matrices.setPerspective(View::size);
    _projection = projection;
    GL::setProjectionMatrixDirty();
    _eventDispatcher->dispatchEvent(_eventProjectionChanged);
}

void Director::setViewport()
{
    if (_openGLView) _openGLView->setViewPortInPoints(0, 0, View::size.width, View::size.height);
}

void Director::setGLDefaultValues()
{
    setAlphaBlending(true);
    setDepthTest(false);
    setProjection(_projection);
    glClearColor(0, 0, 0, 1);
    GL::forgetTarget();   // a resized window also has a new buffer for depth and stencil, which has to be cleared
}

void Director::setAlphaBlending(bool on) { GL::blendFunc(GL_ONE, on ? GL_ONE_MINUS_SRC_ALPHA : GL_ZERO); }

void Director::setDepthTest(bool on)
{
    GL::Target target = GL::getTarget();
    target.depthTest = on;
    if (on) target.depthFunction = GL_LEQUAL;
    GL::set(target);
}

void Director::setSimulatePlatform(int platform)
{
    _simulatePlatform = platform;
    SpriteFrameCache::getInstance()->setSimulatePlatform(platform);
    _textureCache->setSimulatePlatform(platform);
}

double Director::getCurrentTime() const
{
    using namespace std::chrono;
    return double(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

bool Director::isInFrameOrEvent() const { return _phase != Phase::idle || _eventDispatcher->isDispatching(); }

void Director::scheduleActions()
{
    if (_scheduler && _actionManager)
        _scheduler->scheduleUpdate(_actionManager.get(), Scheduler::PRIORITY_SYSTEM, false);
}

void Director::adoptDesignSize()
{
    View::size = _openGLView->getDesignResolutionSize();
    _stats.setPosition(getVisibleOrigin(), View::scale);
    setGLDefaultValues();
}

/// Advances the game by one step. False if no time has passed.
bool Director::advance()
{
    _deltaTime = _clock.step();
    if (_deltaTime < floatEpsilon) return false;
    _phase = Phase::updating;
    if (_openGLView) _openGLView->pollInputEvents();
    if (!_paused) {
        const RefPtr scheduler(_scheduler);   // kept alive, because an update may set another scheduler
        if (_fixAnimationInterval) scheduler->update(float(_animationInterval));
        else scheduler->update(_deltaTime, _clock.getLoading());
        _eventDispatcher->dispatchEvent(_eventAfterUpdate);
    }
    const Scene* before = getRunningScene();
    _scenes.switchToNext();
    // Leaves out the time in which the scene was loaded.
    if (getRunningScene() != before) _clock.limitNextStep(float(_animationInterval));
    // Notify widgets that have missed the end of a touch, before they are drawn.
    _eventDispatcher->getTouchArbiter().cancelMissed();
    _phase = Phase::idle;
    return true;
}

void Director::draw()
{
    const Phase outer = std::exchange(_phase, Phase::drawing);
    if (outer == Phase::idle) {   // a script may have failed between the start and the end of a drawing
        View::matrices.popAll();
        _renderer->popAllGroups();
    }
    if (_totalFrames > 0) _shaderTime = std::fmod(_shaderTime + _animationInterval, shaderTimePeriod);
    View::time = float(_shaderTime);
    // Clear depth and stencil together. They share a buffer, so that clearing only one of them is slower. A GPU does it
    // at no cost. Software OpenGL would write megabytes, so clear only the colour if both are clean.
    const bool isColorEnough = !_renderer->hasGPU() && GL::areDepthAndStencilClean();
    GL::clear(GL_COLOR_BUFFER_BIT | (isColorEnough ? 0 : GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT));
    pushMatrix(MATRIX_STACK_MODELVIEW);
    if (Scene* scene = getRunningScene()) {
        scene->visit(_renderer.get(), Mat4::IDENTITY, false);
        _eventDispatcher->dispatchEvent(_eventAfterVisit);
    }
    if (_notificationNode) _notificationNode->visit(_renderer.get(), Mat4::IDENTITY, false);
    if (_displayStats) _stats.draw(*_renderer, _deltaTime, _secondsPerFrame);
    _renderer->render();
    _eventDispatcher->dispatchEvent(_eventAfterDraw);
    popMatrix(MATRIX_STACK_MODELVIEW);
    ++_totalFrames;
    if (_openGLView) _openGLView->swapBuffers();
    _phase = outer;
}

/// Ends the game: first its threads, then the scenes, then the services that they use, and finally the Director.
void Director::purgeDirector()
{
    if (!_renderer) return;    // the game has ended, but a script keeps the Director
    _phase = Phase::drawing;   // so that exit handlers of the scenes can't start another frame
    _console->stop();
    _textureCache->waitForQuit();

    _scheduler->unscheduleAll();
    _eventDispatcher->setEnabled(false);
    _scenes.clear();
    setNotificationNode(nullptr);
    _actionManager->removeAllActions();
    PoolManager::getInstance()->getCurrentPool()->clear();

    caches::end();
    _textureCache = nullptr;
    _renderer = nullptr;
    GL::invalidateStateCache();
    if (_openGLView) {
        _openGLView->onDesignResolutionChanged = nullptr;
        _openGLView->end();
    }
    UserDefault::destroyInstance();
    Configuration::destroyInstance();
    FileUtils::destroyInstance();

    release();
    if (auto* platform = platform::Platform::getInstance()) platform->runLoop().quit(0);
}

}
