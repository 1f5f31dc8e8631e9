#pragma once

#include "engine/scene/event/Event.h"
#include "engine/scene/event/IMEDispatcher.h"
#include "engine/scene/event/Touch.h"
#include "platform/Platform.h"

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>

namespace cc {

enum class ResolutionPolicy { EXACT_FIT, NO_BORDER, SHOW_ALL, FIXED_HEIGHT, FIXED_WIDTH, UNKNOWN };

/// Scales the design area of the game to the screen, and turns the fingers on the screen into touch events.
class GLViewProtocol : public Ref {
public:
    virtual void end() = 0;   // stops the frames, and releases the surface
    virtual bool isOpenGLReady() const = 0;
    virtual void swapBuffers() = 0;
    virtual void setIMEKeyboardState(bool open) = 0;
    virtual void pollInputEvents() {}   // has no effect, because the run loop delivers input between frames

    // Sizes that aren't positive are ignored.
    const Size& getFrameSize() const { return _screenSize; }   // in pixels
    /// Also sets the design size, until setDesignResolutionSize is called.
    virtual void setFrameSize(float width, float height);
    /// Called when the window has another size. The area that the game has shown so far stays visible, because its
    /// scenes were made for that area.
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
    Size getWindowSizeInPixels() const;                             // size of the design area, in whole pixels
    float getScaleX() const { return _scaleX; }                     // pixels per design unit
    float getScaleY() const { return _scaleY; }
    Vec2 toDesignUnits(const platform::TouchPoint& point) const   // the origin stays in the upper left corner
    {
        return {(point.x - _viewPortRect.origin.x) / _scaleX, (point.y - _viewPortRect.origin.y) / _scaleY};
    }
    Vec2 fromDesignUnits(const Vec2& point) const   // the inverse of toDesignUnits
    {
        return {point.x * _scaleX + _viewPortRect.origin.x, point.y * _scaleY + _viewPortRect.origin.y};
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
    void cancelAllTouches();   // for example when a system dialog opens

    std::function<void()> onDesignResolutionChanged;   // set by the Director

protected:
    void updateDesignResolutionSize();
    void updateViewPort();

    Size _screenSize, _designResolutionSize;
    Size _sizeInSight;   // size of the visible part of the design area, before the frame was resized
    Rect _viewPortRect;
    std::string _viewName;
    float _scaleX = 1, _scaleY = 1;
    ResolutionPolicy _resolutionPolicy = ResolutionPolicy::UNKNOWN;

private:
    /// A finger on the screen. The index of its slot is the ID of its touch.
    struct TouchSlot {
        std::intptr_t finger;
        RefPtr<Touch> touch;   // null while the slot is free
    };
    TouchSlot* slotOf(std::intptr_t finger);
    void update(TouchSlot& slot, const platform::TouchPoint& point);
    void handleTouchesOfEndOrCancel(EventTouch::EventCode code, TouchPoints points);

    std::array<TouchSlot, EventTouch::MAX_TOUCHES> _touchSlots;
};

/// Forwards the input of the platform's surface: touches to the GL view, text to the IMEDispatcher.
class CCEAGLView : platform::SurfaceListener {
public:
    explicit CCEAGLView(platform::Surface& surface);
    ~CCEAGLView() override;
    CCEAGLView(const CCEAGLView&) = delete;

    void setGLView(GLViewProtocol* view) { _view = view; }
    void takeInput() { _surface.listener = this; }      // takes over the input from another view on the same surface
    int getWidth() const { return _surface.width(); }   // in pixels
    int getHeight() const { return _surface.height(); }
    float getContentScaleFactor() const { return _surface.scale(); }
    void swapBuffers() { _surface.present(); }

    void becomeFirstResponder() { _surface.showKeyboard(true); }
    void resignFirstResponder() { _surface.showKeyboard(false); }
    bool isKeyboardShown() const { return _surface.isKeyboardShown(); }

    // For text fields that the keyboard on the screen may cover.
    /// Moves the view up by a distance in design units; 0 or less moves it back.
    void doAnimationWhenKeyboardMove(float seconds, float distance);
    void doAnimationWhenAnotherEditBeClicked();   // notifies text fields again of the keyboard's position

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
    bool _touchesText = false;   // whether the last touch began in the text that is being edited
    std::optional<IMEKeyboardNotificationInfo> _shownKeyboard;
};

/// The view on the platform's surface.
class GLView : public GLViewProtocol {
public:
    static GLView* createWithEAGLView(std::unique_ptr<CCEAGLView> view);
    static GLView* create(const std::string& viewName);   // null if there is no platform yet
    /// Uses the normal window, because there is no full screen.
    static GLView* createWithFullScreen(const std::string& viewName) { return create(viewName); }
    /// The window keeps its size.
    static GLView* createWithRect(const std::string& viewName, const Rect& /*rect*/, float /*frameZoomFactor*/ = 1)
    {
        return create(viewName);
    }

    void end() override;
    bool isOpenGLReady() const override { return _eaglview != nullptr; }
    void swapBuffers() override;
    void setIMEKeyboardState(bool open) override;
    float getContentScaleFactor() const { return _eaglview ? _eaglview->getContentScaleFactor() : 1; }
    CCEAGLView* getEAGLView() const { return _eaglview.get(); }

    std::function<void()> beforeSwap;   // called before a frame is presented, while its pixels can still be read

private:
    std::unique_ptr<CCEAGLView> _eaglview;
};

}
