#pragma once

#include "engine/event/Event.h"
#include "engine/event/IMEDispatcher.h"
#include "engine/event/Touch.h"
#include "platform/Platform.h"

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>

namespace cc {

enum class ResolutionPolicy { EXACT_FIT, NO_BORDER, SHOW_ALL, FIXED_HEIGHT, FIXED_WIDTH, UNKNOWN };

/// Fits the area that a game is designed for onto the surface, and turns fingers on the surface into touches.
class GLViewProtocol : public Ref {
public:
    virtual void end() = 0;   // no more frames, and nothing to draw on
    virtual bool isOpenGLReady() const = 0;
    virtual void swapBuffers() = 0;
    virtual void setIMEKeyboardState(bool open) = 0;
    virtual void pollInputEvents() {}   // the run loop brings input between the frames

    // Sizes that are not above 0 change nothing.
    const Size& getFrameSize() const { return _screenSize; }   // in pixels
    virtual void setFrameSize(float width, float height);      // also the design size, until that is set again
    /// The window has another shape. What the game showed until now stays in sight, since its scenes are made for that.
    void resizeFrame(float width, float height);
    virtual void setDesignResolutionSize(float width, float height, ResolutionPolicy policy);
    const Size& getDesignResolutionSize() const { return _designResolutionSize; }
    ResolutionPolicy getResolutionPolicy() const { return _resolutionPolicy; }
    Size getVisibleSize() const;
    Vec2 getVisibleOrigin() const;
    Rect getVisibleRect() const { return {getVisibleOrigin(), getVisibleSize()}; }

    void setViewPortInPoints(float x, float y, float w, float h);
    void setScissorInPoints(float x, float y, float w, float h);
    bool isScissorEnabled() const;
    Rect getScissorRect() const;
    const Rect& getViewPortRect() const { return _viewPortRect; }   // in pixels
    Size getWindowSizeInPixels() const;                             // whole ones, as the window is drawn
    float getScaleX() const { return _scaleX; }                     // pixels to a design point
    float getScaleY() const { return _scaleY; }
    Vec2 toDesignUnits(const platform::TouchPoint& point) const   // still from the upper left corner
    {
        return {(point.x - _viewPortRect.origin.x) / _scaleX, (point.y - _viewPortRect.origin.y) / _scaleY};
    }
    void setViewName(const std::string& name) { _viewName = name; }
    const std::string& getViewName() const { return _viewName; }

    // Positions are in pixels from the upper left corner.
    using TouchPoints = std::span<const platform::TouchPoint>;
    void handleTouchesBegin(TouchPoints points);
    void handleTouchesMove(TouchPoints points);
    void handleTouchesEnd(TouchPoints points) { handleTouchesOfEndOrCancel(EventTouch::EventCode::ENDED, points); }
    void handleTouchesCancel(TouchPoints points)
    {
        handleTouchesOfEndOrCancel(EventTouch::EventCode::CANCELLED, points);
    }
    void cancelAllTouches();   // something else now wants the player's answer

    std::function<void()> onDesignResolutionChanged;   // set by the Director

protected:
    void updateDesignResolutionSize();
    void updateViewPort();

    Size _screenSize, _designResolutionSize;
    Size _sizeInSight;   // of the design area, until the frame is resized
    Rect _viewPortRect;
    std::string _viewName;
    float _scaleX = 1, _scaleY = 1;
    ResolutionPolicy _resolutionPolicy = ResolutionPolicy::UNKNOWN;

private:
    /// Where a finger is kept from its first contact to its last. The number of the slot is the id of its touch.
    struct TouchSlot {
        std::intptr_t finger;
        RefPtr<Touch> touch;   // null while the slot is free
    };
    TouchSlot* slotOf(std::intptr_t finger);
    void update(TouchSlot& slot, const platform::TouchPoint& point);
    void handleTouchesOfEndOrCancel(EventTouch::EventCode code, TouchPoints points);

    std::array<TouchSlot, EventTouch::MAX_TOUCHES> _touchSlots;
};

/// Stands between the platform's surface and the engine: fingers go to the GL view, typed text to the IMEDispatcher.
class CCEAGLView : platform::SurfaceListener {
public:
    explicit CCEAGLView(platform::Surface& surface);
    ~CCEAGLView() override;
    CCEAGLView(const CCEAGLView&) = delete;

    void setGLView(GLViewProtocol* view) { _view = view; }
    void takeInput() { _surface.listener = this; }      // from another view on the same surface
    int getWidth() const { return _surface.width(); }   // in pixels
    int getHeight() const { return _surface.height(); }
    float getContentScaleFactor() const { return _surface.scale(); }
    void swapBuffers() { _surface.present(); }

    void becomeFirstResponder() { _surface.showKeyboard(true); }
    void resignFirstResponder() { _surface.showKeyboard(false); }
    bool isKeyboardShown() const { return _surface.isKeyboardShown(); }

    // For text fields that the keyboard may cover.
    void doAnimationWhenKeyboardMove(float seconds, float distance);   // upwards in design units; back for 0 and less
    void doAnimationWhenAnotherEditBeClicked();                        // tells once more where the keyboard is

    void touches(platform::TouchPhase phase, std::span<const platform::TouchPoint> points) override;

private:
    void insertText(std::string_view text) override;
    void deleteBackward() override;
    void composeText(std::string_view text) override;
    void editText(platform::TextKey key, bool byWord, bool selecting) override;
    void keyboard(platform::KeyboardPhase phase, const platform::KeyboardFrame& begin,
        const platform::KeyboardFrame& end, float seconds) override;
    void resized(int width, int height) override;
    bool isInText(const platform::TouchPoint& point) const;

    platform::Surface& _surface;
    GLViewProtocol* _view = nullptr;
    bool _touchesText = false;   // the last finger that came while the keyboard was shown
    std::optional<IMEKeyboardNotificationInfo> _shownKeyboard;
};

/// The view on the platform's surface.
class GLView : public GLViewProtocol {
public:
    static GLView* createWithEAGLView(std::unique_ptr<CCEAGLView> view);
    static GLView* create(const std::string& viewName);   // null before there is a platform
    static GLView* createWithFullScreen(const std::string& viewName) { return create(viewName); }
    static GLView* createWithRect(const std::string& viewName, const Rect&, float /*frameZoomFactor*/ = 1)
    {
        return create(viewName);   // the surface has its size already
    }

    void end() override;
    bool isOpenGLReady() const override { return _eaglview != nullptr; }
    void swapBuffers() override;
    void setIMEKeyboardState(bool open) override;
    float getContentScaleFactor() const { return _eaglview ? _eaglview->getContentScaleFactor() : 1; }
    CCEAGLView* getEAGLView() const { return _eaglview.get(); }

    std::function<void()> beforeSwap;   // the last moment at which the picture of a frame can be read

private:
    std::unique_ptr<CCEAGLView> _eaglview;
};

}
