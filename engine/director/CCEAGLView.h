#pragma once

#include "engine/event/IMEDispatcher.h"
#include "platform/Platform.h"

namespace cc {

class GLViewProtocol;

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

private:
    void touches(platform::TouchPhase phase, std::span<const platform::TouchPoint> points) override;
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

}
