#include "engine/director/CCDirectorCaller.h"

#include "engine/director/Director.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace cc {

namespace {

std::unique_ptr<CCDirectorCaller> sharedCaller;

platform::RunLoop& runLoop() { return platform::Platform::getInstance()->runLoop(); }

}

CCDirectorCaller* CCDirectorCaller::sharedDirectorCaller()
{
    if (!sharedCaller) sharedCaller.reset(new CCDirectorCaller);
    return sharedCaller.get();
}

void CCDirectorCaller::destroy()
{
    if (!sharedCaller) return;
    runLoop().stopDisplayLink();
    sharedCaller = nullptr;
}

CCDirectorCaller::CCDirectorCaller()
{
    runLoop().onTick = [] {
        platform::Platform::getInstance()->surface().makeCurrent();
        Director::getInstance()->mainLoop();
    };
}

void CCDirectorCaller::startMainLoop() { runLoop().startDisplayLink(_interval); }

void CCDirectorCaller::setAnimationInterval(double seconds)
{
    if (!std::isfinite(seconds)) return;
    _interval = std::clamp(seconds * 60, 1.0, 1e9);
    startMainLoop();
}

}
