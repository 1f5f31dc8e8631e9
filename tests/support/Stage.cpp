#include "tests/support/Stage.h"

#include "engine/base/Caches.h"
#include "engine/image/Image.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/support/Window.h"

namespace test {

namespace {

double now = 0;

/// Creates a view for the Director if it has none.
void openView(int width, int height)
{
    openWindow(width, height);
    auto* director = cc::Director::getInstance();
    if (director->getOpenGLView()) return;
    director->setTimeSource([] { return now; });
    director->setOpenGLView(cc::GLView::create("test"));
    director->mainLoop();   // the first frame only starts the clock
}

/// Resets the Director's services and settings, which a test may have changed.
void reset(cc::Director& director)
{
    auto replace = [&](auto setter, auto* service) {
        (director.*setter)(decltype(cc::RefPtr(service))::adopt(service));
    };
    director.getActionManager()->removeAllActions();
    replace(&cc::Director::setScheduler, new cc::Scheduler);
    replace(&cc::Director::setActionManager, new cc::ActionManager);
    replace(&cc::Director::setEventDispatcher,
        new cc::EventDispatcher([] { return cc::Director::getInstance()->getRunningScene(); }));
    director.resume();
    director.startAnimation();
    director.setNotificationNode(nullptr);
    director.setFixAnimationInterval(false);
    director.setDisplayStats(false);
    director.setContentScaleFactor(1);
    director.setProjection(cc::Director::Projection::DEFAULT);
}

}

Stage::Stage(int width, int height) : _width(width), _height(height)
{
    openView(width, height);
    auto* view = director()->getOpenGLView();
    view->setFrameSize(width, height);
    view->setDesignResolutionSize(width, height, cc::ResolutionPolicy::EXACT_FIT);
    run(cc::Scene::create());
}

Stage::~Stage()
{
    if (!director()->getOpenGLView()) return;   // the test has ended the game
    reset(*director());
    // The new dispatcher has no listeners, so no test gets these events.
    for (int finger = 0; finger < 10; ++finger) touchCancelled(0, 0, finger);
    director()->popToRootScene();
    run(cc::Scene::create());
    cc::caches::purge();
    director()->getTextureCache()->removeAllTextures();
}

void Stage::run(cc::Scene* scene)
{
    if (this->scene()) director()->replaceScene(scene);
    else director()->runWithScene(scene);
    director()->setNextDeltaTimeZero(false);
    step();
    director()->setNextDeltaTimeZero(false);   // so that the next frame isn't shorter than the test says
}

void Stage::steps(int frames, float seconds)
{
    for (int i = 0; i < frames; ++i) {
        now += seconds;
        director()->mainLoop();
    }
}

void Stage::touchBegan(float x, float y, int finger) { touch(platform::TouchPhase::began, x, y, finger); }
void Stage::touchMoved(float x, float y, int finger) { touch(platform::TouchPhase::moved, x, y, finger); }
void Stage::touchEnded(float x, float y, int finger) { touch(platform::TouchPhase::ended, x, y, finger); }
void Stage::touchCancelled(float x, float y, int finger) { touch(platform::TouchPhase::cancelled, x, y, finger); }

void Stage::tap(float x, float y)
{
    touchBegan(x, y);
    touchEnded(x, y);
}

cc::Color4B Stage::pixel(int x, int y) const
{
    cc::Color4B pixel;
    glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    return pixel;
}

bool Stage::save(const std::string& pngFile) const
{
    std::vector<std::uint8_t> rows(_width * _height * 4);
    for (int y = 0; y < _height; ++y)
        glReadPixels(0, y, _width, 1, GL_RGBA, GL_UNSIGNED_BYTE, &rows[(_height - 1 - y) * _width * 4]);
    cc::Image picture;
    return picture.initWithRawData(rows, _width, _height, 8) && picture.saveToFile(pngFile);
}

/// Touches the surface, because that decides which touches reach the scene while the keyboard is shown.
void Stage::touch(platform::TouchPhase phase, float x, float y, int finger)
{
    const platform::TouchPoint point{finger, x, _height - y};
    platform::Platform::getInstance()->surface().listener->touches(phase, {&point, 1});
}

}
