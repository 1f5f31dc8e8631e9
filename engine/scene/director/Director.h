#pragma once

#include "engine/base/Vector.h"
#include "engine/math/View.h"
#include "engine/renderer/shader/DirectorShaders.h"
#include "engine/scene/director/FrameClock.h"
#include "engine/scene/director/SceneStack.h"
#include "engine/scene/director/StatsDisplay.h"

#include <memory>

namespace cc {

class ActionManager;
class Console;
class EventCustom;
class EventDispatcher;
class GLView;
class Node;
class Renderer;
class Scheduler;
class TextureCache;

/// Runs the game frame by frame: it advances the time, visits the running scene, and draws it. It also owns the
/// services that all parts of a game share, such as the scheduler.
class Director : public Ref {
public:
    enum class Projection { _2D, _3D, CUSTOM, DEFAULT = _3D };

    static constexpr const char *EVENT_PROJECTION_CHANGED = "director_projection_changed",
                                *EVENT_AFTER_DRAW = "director_after_draw", *EVENT_AFTER_VISIT = "director_after_visit",
                                *EVENT_AFTER_UPDATE = "director_after_update";

    static Director* getInstance();
    static void destroyInstance();   // ends the game at once, if it is still running
    ~Director() override;
    bool init();   // a second call has no effect
    void setDefaultValues();

    // ---- services
    Scheduler* getScheduler() const { return _scheduler; }
    void setScheduler(Scheduler* scheduler);
    ActionManager* getActionManager() const { return _actionManager; }
    void setActionManager(ActionManager* actionManager);
    EventDispatcher* getEventDispatcher() const { return _eventDispatcher; }
    void setEventDispatcher(EventDispatcher* dispatcher);
    TextureCache* getTextureCache() const { return _textureCache; }
    Renderer* getRenderer() const { return _renderer.get(); }
    Console* getConsole() const { return _console.get(); }
    GLView* getOpenGLView() const { return _openGLView; }
    void setOpenGLView(GLView* view);
    void purgeCachedData();   // frees caches that can be filled again

    // ---- scenes: changes take effect in the next frame
    Scene* getRunningScene() const { return _scenes.getRunning(); }
    bool isToSwitchScenes() const { return _scenes.isToSwitch(); }
    void runWithScene(Scene* scene);   // starts the game with its first scene
    void pushScene(Scene* scene) { _scenes.push(scene); }
    void replaceScene(Scene* scene) { _scenes.replace(scene); }
    void popScene() { _scenes.pop(); }   // removing the last scene ends the game
    void popToRootScene() { popToSceneStackLevel(1); }
    void popToSceneStackLevel(int level) { _scenes.popToLevel(level); }
    bool isSendCleanupToScene() const { return _scenes.isCleanupSent(); }
    void end() { _endRequested = true; }
    /// A node that is drawn above all scenes. Its actions and timers run until you set another node or null. Its
    /// listeners get touches after those of the scene, and only once you have called `resume` on their nodes.
    Node* getNotificationNode() const { return _notificationNode; }
    void setNotificationNode(Node* node);

    // ---- frames
    void mainLoop();    // called at each refresh of the screen: runs console commands, then a frame, or ends the game
    void runFrame();    // runs one frame; never ends the game, so that scripts can call it
    void drawScene();   // during an update, this only draws, for example to show the progress of loading
    void startAnimation();
    void stopAnimation() { _animationStopped = true; }   // stops all frames
    /// Shows 4 frames per second, without timers and actions: a pause menu can't fade in. Call resume before you show
    /// another scene.
    void pause();
    void resume();
    bool isPaused() const { return _paused; }
    double getAnimationInterval() const { return _animationInterval; }
    void setAnimationInterval(double seconds);
    /// Whether each frame advances the time by exactly the animation interval.
    void setFixAnimationInterval(bool fix) { _fixAnimationInterval = fix; }
    void setTimeSource(FrameClock::TimeSource now) { _clock = FrameClock(std::move(now)); }
    float getDeltaTime() const { return _deltaTime; }
    bool isNextDeltaTimeZero() const { return _clock.isNextStepZero(); }
    void setNextDeltaTimeZero(bool zero) { _clock.setNextStepZero(zero); }
    unsigned getTotalFrames() const { return _totalFrames; }
    float getSecondsPerFrame() const { return _secondsPerFrame; }   // measured only while the statistics are displayed
    float getFrameRate() const { return _stats.getFrameRate(); }
    bool isDisplayStats() const { return _displayStats; }
    void setDisplayStats(bool display) { _displayStats = display; }

    // ---- sizes and coordinates, in design units
    const Size& getWinSize() const { return View::size; }
    Size getWinSizeInPixels() const { return View::size * View::scale; }
    Size getVisibleSize() const;
    Vec2 getVisibleOrigin() const;
    float getContentScaleFactor() const { return View::scale; }   // pixels per point, in images and texts
    void setContentScaleFactor(float factor);
    Vec2 convertToGL(const Vec2& uiPoint) const { return View::toScene(uiPoint); }
    Vec2 convertToUI(const Vec2& glPoint) const { return View::toScreen(glPoint); }

    // ---- matrices
    void pushMatrix(MATRIX_STACK_TYPE type) { View::matrices.push(type); }
    void popMatrix(MATRIX_STACK_TYPE type) { View::matrices.pop(type); }
    void loadIdentityMatrix(MATRIX_STACK_TYPE type) { loadMatrix(type, Mat4::IDENTITY); }
    void loadMatrix(MATRIX_STACK_TYPE type, const Mat4& mat) { View::matrices.load(type, mat); }
    void multiplyMatrix(MATRIX_STACK_TYPE type, const Mat4& mat) { View::matrices.multiply(type, mat); }
    const Mat4& getMatrix(MATRIX_STACK_TYPE type) const { return View::matrices.top(type); }
    void resetMatrixStack() { View::matrices.reset(); }
    Projection getProjection() const { return _projection; }
    void setProjection(Projection projection);
    float getZEye() const { return MatrixStacks::eyeDistance(View::size); }
    void setViewport();
    void setGLDefaultValues();
    void setAlphaBlending(bool on);
    void setDepthTest(bool on);

    // ---- shaders and switches of the game
    void setSimulatePlatform(int platform);   // 3 means that images have the extension ".pkm"
    int getSimulatePlatform() const { return _simulatePlatform; }
    void createPkmaShader() { _shaders.createPkmaShader(); }
    void destroyPkmaShader() {}   // the shader stays usable
    GLProgram* getPkmaShader() const { return _shaders.getPkmaShader(); }
    void createOutlineShader(const Vec3& color, float radius, float threshold)
    {
        _shaders.createOutlineShader(color, radius, threshold);
    }
    GLProgramState* getOutlineShader(std::ptrdiff_t index) const { return _shaders.getOutlineShader(index); }
    void destroyOutlineShaders() {}   // the shaders stay usable
    GLProgramState* getStrokeProgramState(
        float outlineSize, const Color3B& outlineColor, const Size& textureSize, const Color3B& foregroundColor)
    {
        return _shaders.getStrokeProgramState(outlineSize, outlineColor, textureSize, foregroundColor);
    }
    bool getDebugTavix() const { return _debugTavix; }
    /// Only stored; has no effect.
    void setDebugTavix(bool debug) { _debugTavix = debug; }
    double getCurrentTime() const;   // in milliseconds since 1970

private:
    enum class Phase { idle, updating, drawing };

    Director();
    bool isInFrameOrEvent() const;
    void scheduleActions();
    void adoptDesignSize();
    bool advance();
    void draw();
    void purgeDirector();

    RefPtr<Scheduler> _scheduler;
    RefPtr<ActionManager> _actionManager;
    RefPtr<EventDispatcher> _eventDispatcher;
    RefPtr<TextureCache> _textureCache;
    std::unique_ptr<Renderer> _renderer;
    std::unique_ptr<Console> _console;
    RefPtr<GLView> _openGLView;
    RefPtr<Node> _notificationNode;
    RefPtr<EventCustom> _eventProjectionChanged, _eventAfterDraw, _eventAfterVisit, _eventAfterUpdate;

    FrameClock _clock;
    SceneStack _scenes;
    StatsDisplay _stats;
    DirectorShaders _shaders;

    Phase _phase = Phase::idle;
    double _animationInterval = 1 / 60.0, _intervalBeforePause = 1 / 60.0;
    double _shaderTime = 0;   // in seconds
    float _deltaTime = 0;
    float _secondsPerFrame = 0;
    unsigned _totalFrames = 0;
    int _simulatePlatform = 0;
    Projection _projection = Projection::DEFAULT;
    bool _fixAnimationInterval = false;
    bool _animationStopped = false;
    bool _paused = false;
    bool _endRequested = false;
    bool _displayStats = false;
    bool _debugTavix = false;

    static Director* s_instance;
};

/// Another name for the Director, which older games use.
using DisplayLinkDirector = Director;

}
