#pragma once

#include "platform/desktop/DesktopRunLoop.h"
#include "platform/desktop/DesktopSurface.h"

typedef struct SDL_Window SDL_Window;
union SDL_Event;

namespace platform {

/// A window. The left mouse button acts as a finger that follows the cursor. The right one acts as a second finger that
/// stays where it went down, so that players can hold one button of the game and tap another one. The game gets typed
/// text only while it shows the keyboard.
class WindowSurface : public DesktopSurface {
public:
    static bool openDisplay();                                                       // false if there is no display
    static std::unique_ptr<WindowSurface> create(const Options&, DesktopRunLoop&);   // null if OpenGL isn't available
    ~WindowSurface() override;

    void makeCurrent() override;
    void present() override;
    void showKeyboard(bool show) override;
    void placeCaret(float x, float y, float height) override;
    void endComposing() override;
    std::string clipboard() const override;
    void setClipboard(const std::string& text) override;

    void poll();   // handles all input since the last refresh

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
    void loseButtons();
    void findPresses();
    void stopTyping();
    void compose(const char* text);
    void keepComposed();
    void passText();
    void touch(TouchPhase phase, const TouchPoint& point);
    void passMoves();

    DesktopRunLoop& _runLoop;
    SDL_Window* _window = nullptr;
    bool _isDestroyed = false;   // by another program
    void* _context = nullptr;
    /// The text of consecutive events, since each event has only a few letters of a longer text.
    std::string _typed;
    /// The text that an input method is composing.
    std::string _composed;
    /// Composed text that the text field has already kept or dropped. The input method sends it once more; ignore that.
    std::string _taken;
    /// The composed text has become empty. Often the final text follows at once, so the game isn't notified before
    /// that.
    bool _isTakenBack = false;
    std::vector<TouchPoint> _moved;   // new positions of the fingers that have moved since the last refresh

    struct Button {
        int number;
        TouchPoint finger{-number};   // the fingers of a touch screen have no negative numbers
        /// A button is `lost` if the player left the window while holding it, because SDL may not report when it is
        /// released. It is then `released` once the system says so.
        enum State { up, down, lost, released } state = up;

        const TouchPoint& moveTo(int x, int y) { return finger = {finger.id, float(x), float(y)}; }
    };
    Button _buttons[2]{{1}, {3}};   // SDL's numbers of the left and the right button
};

}
