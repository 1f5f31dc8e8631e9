#pragma once

#include "platform/desktop/DesktopRunLoop.h"
#include "platform/desktop/DesktopSurface.h"

typedef struct SDL_Window SDL_Window;
union SDL_Event;

namespace platform {

/// A window. The left mouse button is a finger, and what is typed counts while the game shows the keyboard.
class WindowSurface : public DesktopSurface {
public:
    static bool openDisplay();                                                       // false where there is none
    static std::unique_ptr<WindowSurface> create(const Options&, DesktopRunLoop&);   // null where GL refuses
    ~WindowSurface() override;

    void makeCurrent() override;
    void present() override;
    void showKeyboard(bool show) override;
    void placeCaret(float x, float y, float height) override;
    void endComposing() override;
    std::string clipboard() const override;
    void setClipboard(const std::string& text) override;

    void poll();   // at every refresh

private:
    WindowSurface(const Options& options, DesktopRunLoop& runLoop)
        : DesktopSurface(options.width, options.height), _runLoop(runLoop)
    {}
    bool init(const Options& options);
    void handle(const SDL_Event& event);
    void handleWindow(const SDL_Event& event);
    void open(const std::string& dropped);
    void handleKey(const SDL_Event& event);
    void handleButton(const SDL_Event& event);
    void loseButton();
    void findPress();
    void stopTyping();
    void compose(const char* text);
    void keepComposed();
    void passText();
    void touch(TouchPhase phase, const TouchPoint& point);
    void passMoves();

    DesktopRunLoop& _runLoop;
    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    std::string _typed;               // an event holds only a few letters: what comes together counts as one text
    std::string _composed;            // by an input method
    std::string _taken;               // from it: a field has kept or dropped it, but it will be sent all the same
    bool _isTakenBack = false;        // it has gone, often only to be typed at once: nobody is to see that
    std::vector<TouchPoint> _moved;   // where fingers have come to since the last refresh

    /// Of the mouse. It is lost when the player leaves with it held, and may be released elsewhere.
    enum class Button { up, down, lost, released } _button = Button::up;
};

}
