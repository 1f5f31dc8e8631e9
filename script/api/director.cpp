#include "engine/scene/director/Director.h"
#include "engine/base/Scheduler.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/console/Console.h"
#include "engine/scene/director/Application.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/Scene.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

unsigned scheduleScriptFunc(Scheduler& self, const Callback& function, OrEmpty<float> interval, LuaBoolean paused)
{
    return self.scheduleScriptFunc(function, interval, paused);
}

}

const Classes director = {
    CLASS(GLViewProtocol, void,
        PLAIN(end, isOpenGLReady, swapBuffers, pollInputEvents, setIMEKeyboardState, getFrameSize, setFrameSize,
            getDesignResolutionSize, setDesignResolutionSize, getResolutionPolicy, getVisibleSize, getVisibleOrigin,
            getVisibleRect, setViewPortInPoints, getViewPortRect, setScissorInPoints, isScissorEnabled, getScissorRect,
            getScaleX, getScaleY, getViewName, setViewName)),
    CLASS(GLView, GLViewProtocol, PLAIN(create, createWithFullScreen),
        STATIC(createWithRect, with<string, Rect, float>, with<string, Rect>)),

    CLASS(Application, void,
        PLAIN(getInstance, getTargetPlatform, getCurrentLanguage, getCurrentLanguageCode, setAnimationInterval)),

    CLASS(Timer, Ref, PLAIN(setupTimerWithInterval, getInterval, setInterval, update, trigger, cancel)),
    CLASS(Scheduler, Ref, PLAIN(getTimeScale, setTimeScale, getAccumulatedTime, resetAccumulatedTime),
        {"scheduleScriptFunc", calls<scheduleScriptFunc>}, {"unscheduleScriptEntry", calls<&T::unscheduleScriptEntry>},
        {"new", calls<made<T>>}),

    CLASS(Director, void,
        PLAIN(getInstance, init, setDefaultValues, purgeCachedData, getScheduler, setScheduler, getActionManager,
            setActionManager, getTextureCache, getConsole, getOpenGLView, setOpenGLView),
        {"endToLua", calls<&T::end>},

        PLAIN(getRunningScene, runWithScene, pushScene, replaceScene, popScene, popToRootScene, popToSceneStackLevel,
            isSendCleanupToScene, getNotificationNode, setNotificationNode),

        {"mainLoop", calls<&T::runFrame>},
        PLAIN(drawScene, startAnimation, stopAnimation, pause, resume, isPaused, getAnimationInterval,
            setAnimationInterval, setFixAnimationInterval, getDeltaTime, isNextDeltaTimeZero, setNextDeltaTimeZero,
            getTotalFrames, getSecondsPerFrame, getFrameRate, isDisplayStats, setDisplayStats, getCurrentTime),

        PLAIN(getWinSize, getWinSizeInPixels, getVisibleSize, getVisibleOrigin, getContentScaleFactor,
            setContentScaleFactor, convertToGL, convertToUI),

        PLAIN(pushMatrix, popMatrix, loadIdentityMatrix, loadMatrix, multiplyMatrix, getMatrix, resetMatrixStack,
            setProjection, getZEye, setViewport, setGLDefaultValues, setAlphaBlending, setDepthTest),

        PLAIN(getSimulatePlatform, setSimulatePlatform, createPkmaShader, destroyPkmaShader, getPkmaShader,
            createOutlineShader, getOutlineShader, destroyOutlineShaders, getStrokeProgramState, getDebugTavix,
            setDebugTavix)),
};

}
