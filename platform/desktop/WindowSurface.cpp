#include "platform/desktop/WindowSurface.h"

#include "platform/desktop/Native.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <algorithm>
#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <utility>

namespace platform {

namespace {

struct Shortcut {
    SDL_Keycode key;
    TextKey does;
};
constexpr Shortcut textKeys[]{{SDLK_LEFT, TextKey::left}, {SDLK_RIGHT, TextKey::right}, {SDLK_HOME, TextKey::start},
    {SDLK_UP, TextKey::start}, {SDLK_END, TextKey::end}, {SDLK_DOWN, TextKey::end}, {SDLK_DELETE, TextKey::eraseRight}};
constexpr Shortcut textKeysWithControl[]{
    {SDLK_a, TextKey::selectAll}, {SDLK_c, TextKey::copy}, {SDLK_x, TextKey::cut}, {SDLK_v, TextKey::paste}};

/// Lets shortcuts such as Ctrl+C work with keyboard layouts that have no Latin letters: there, the position of the key
/// decides.
SDL_Keycode toLatin(const SDL_Keysym& key)
{
    const bool isLatin = key.sym < 0x80 || key.sym & SDLK_SCANCODE_MASK;
    const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isLatin || !isLetter ? key.sym : SDLK_a + int(key.scancode) - SDL_SCANCODE_A;
}

bool isModifier(SDL_Keycode key) { return (key >= SDLK_LCTRL && key <= SDLK_RGUI) || key == SDLK_CAPSLOCK; }

/// Whether the event is a key with a text of its own, such as " ". SDL reports this text directly after the key.
bool hasText(const SDL_Event& event)
{
    const SDL_Keycode key = event.key.keysym.sym;
    const bool isOnKeypad = key >= SDLK_KP_DIVIDE && key <= SDLK_KP_PERIOD && key != SDLK_KP_ENTER;
    const bool isCharacter = key >= SDLK_SPACE && key < SDLK_SCANCODE_MASK && key != SDLK_DELETE;
    return event.type == SDL_KEYDOWN && !(event.key.keysym.mod & KMOD_CTRL) && (isOnKeypad || isCharacter);
}

/// Reduces a size until it fits on the screen, and keeps its aspect ratio.
std::pair<int, int> fitToScreen(int width, int height)
{
    constexpr int titleBar = 40;
    SDL_Rect screen;
    if (SDL_GetDisplayUsableBounds(0, &screen) != 0) return {width, height};
    const float scale = std::min({1.0f, float(screen.w) / width, float(screen.h - titleBar) / height});
    return {int(width * scale), int(height * scale)};
}

/// For errors in a running game. Xlib's default handler would end the process.
int logError(Display* display, XErrorEvent* error)
{
    char text[100];
    XGetErrorText(display, error->error_code, text, sizeof text);
    return std::fprintf(stderr, "X error in request %d.%d: %s\n", error->request_code, error->minor_code, text);
}

/// The display and the number of a window of the X server. Both are 0 if the window belongs to Wayland.
std::pair<Display*, Window> findInX11(SDL_Window* window)
{
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return {};
    return {info.info.x11.display, info.info.x11.window};
}

/// Whether the message says that the window is gone, because another program has destroyed it.
bool isDestroyed(SDL_Window* window, const SDL_SysWMmsg& message)
{
    if (message.subsystem != SDL_SYSWM_X11 || message.msg.x11.event.type != DestroyNotify) return false;
    return message.msg.x11.event.xdestroywindow.window == findInX11(window).second;
}

/// If the connection to the X server breaks, Xlib ends the process. Put the game into the background before, so that it
/// can save.
void tellWhenDisplayGoes(SDL_Window* window, DesktopRunLoop& runLoop)
{
    Display* const display = findInX11(window).first;
    if (!display) return;
    // This replaces the default handler, which would end the process at once.
    XSetIOErrorHandler([](Display*) { return std::fputs("The X server is gone.\n", stderr); });
    const auto leave = [](Display*, void* loop) {
        static_cast<DesktopRunLoop*>(loop)->setInBackground(true);
        std::exit(1);
    };
    XSetIOErrorExitHandler(display, leave, &runLoop);
}

}

bool WindowSurface::openDisplay()
{
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");   // the other drivers show no window on a desktop
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");      // or Ctrl-C couldn't end a game that hangs at its start
    // If the X server refuses GLX, `create` tries EGL next, but Xlib's default handler would end the process before. SDL
    // passes errors on to the handler that was set before it started.
    XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    return (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) && SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

std::unique_ptr<WindowSurface> WindowSurface::create(const Options& options, DesktopRunLoop& runLoop)
{
    std::unique_ptr<WindowSurface> surface(new WindowSurface(options, runLoop));
    if (surface->init(options)) return surface;
    surface = nullptr;
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");   // some X servers for remote screens have no GLX, or refuse it
    if (!openDisplay()) return nullptr;
    surface.reset(new WindowSurface(options, runLoop));
    return surface->init(options) ? std::move(surface) : nullptr;
}

bool WindowSurface::init(const Options& options)
{
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");   // report the mouse only as a mouse, and fingers only as fingers
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // a click that activates the window is also a tap
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    const std::pair<SDL_GLattr, int> attributes[]{{SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
        {SDL_GL_CONTEXT_MAJOR_VERSION, 2}, {SDL_GL_CONTEXT_MINOR_VERSION, 0}, {SDL_GL_RED_SIZE, 8},
        {SDL_GL_GREEN_SIZE, 8}, {SDL_GL_BLUE_SIZE, 8}, {SDL_GL_ALPHA_SIZE, 8}, {SDL_GL_DEPTH_SIZE, 24},
        {SDL_GL_STENCIL_SIZE, 8}};
    for (const auto& [attribute, value] : attributes) SDL_GL_SetAttribute(attribute, value);

    const auto [width, height] = options.fitsScreen ? fitToScreen(_width, _height) : std::pair(_width, _height);
    _window = SDL_CreateWindow(options.name.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    if (!_window) return false;
    // On top of SDL 3, SDL 2 gets composed text from Xlib, which looks for the end of an "ê" for ever in the locale "C".
    // Set the locale only after the window exists. Otherwise, some programs can't read the title of the window.
    std::setlocale(LC_CTYPE, "C.UTF-8");
    tellWhenDisplayGoes(_window, _runLoop);
    _runLoop.onLeave = [this] { loseButtons(); };   // ends the touches before the game may save its state
    _runLoop.onCall = [this] {
        if (SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(_window);
        SDL_RaiseWindow(_window);
    };
    _context = SDL_GL_CreateContext(_window);
    if (_context) XSetErrorHandler(logError);
    SDL_GL_SetSwapInterval(options.fixedStep ? 0 : 1);
    SDL_StopTextInput();   // SDL starts it by default

    if (width != _width || height != _height) {   // the game starts with the requested size, and is then scaled down
        SDL_Event resize{SDL_WINDOWEVENT};
        resize.window.event = SDL_WINDOWEVENT_SIZE_CHANGED;
        resize.window.data1 = width;
        resize.window.data2 = height;
        SDL_PushEvent(&resize);
    }
    return _context;
}

WindowSurface::~WindowSurface()
{
    if (_isDestroyed) return;   // on top of SDL 3, SDL 2 would wait for ever until the window disappears
    if (_context) SDL_GL_DeleteContext(_context);
    if (_window) SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void WindowSurface::makeCurrent() { SDL_GL_MakeCurrent(_window, _context); }

void WindowSurface::present() { SDL_GL_SwapWindow(_window); }

void WindowSurface::showKeyboard(bool show)
{
    if (show) SDL_StartTextInput();
    else stopTyping();
    DesktopSurface::showKeyboard(show);
}

void WindowSurface::placeCaret(float x, float y, float height)
{
    const SDL_Rect caret{int(x), int(y), 1, int(height)};
    SDL_SetTextInputRect(&caret);
}

void WindowSurface::endComposing()
{
    stopTyping();
    if (isKeyboardShown()) SDL_StartTextInput();
}

std::string WindowSurface::clipboard() const
{
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void WindowSurface::setClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void WindowSurface::poll()
{
    // For dropped links, and if another program destroys the window. On top of SDL 3, SDL 2 switches these messages off
    // when the sound starts.
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    bool isShortcut = false;   // with some keyboard layouts, Ctrl+C also sends the text "c", which has to be ignored
    const auto pass = [&](const SDL_Event& event) {
        if (event.type == SDL_TEXTINPUT && isShortcut) return;
        if (event.type != SDL_TEXTINPUT) passText();
        const SDL_Keysym& key = event.key.keysym;
        isShortcut = event.type == SDL_KEYDOWN && key.mod & KMOD_CTRL && !isModifier(key.sym);
        handle(event);
    };
    // A key can complete the text that an input method is composing. SDL 2 reports this text only after the key and the
    // key's own text, so both wait for it here.
    std::vector<SDL_Event> waiting;
    const auto passWaiting = [&] {
        for (const SDL_Event& late : std::exchange(waiting, {})) pass(late);
    };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        const bool completesText = event.type == SDL_KEYDOWN && !_composed.empty() && _typed.empty();
        const bool isOwnText = event.type == SDL_TEXTINPUT && !waiting.empty() && hasText(waiting.back());
        if (completesText || isOwnText) waiting.push_back(event);
        else pass(event);
        if (!SDL_HasEvent(SDL_TEXTINPUT)) passWaiting();
    }
    passWaiting();   // don't wait for a text that came during a handler: SDL reports it only in the next refresh
    passText();
    passMoves();
    findPresses();
}

void WindowSurface::handle(const SDL_Event& event)
{
    const TouchPoint finger{event.tfinger.fingerId, event.tfinger.x * _width, event.tfinger.y * _height};
    switch (event.type) {
    case SDL_QUIT: _runLoop.close(); break;
    case SDL_WINDOWEVENT: handleWindow(event); break;
    case SDL_APP_LOWMEMORY:
        if (_runLoop.onLowMemory) _runLoop.onLowMemory();
        break;
    case SDL_DROPFILE:
    case SDL_DROPTEXT:
        open(event.drop.file);
        SDL_free(event.drop.file);
        break;
    case SDL_SYSWMEVENT:
        if (isDestroyed(_window, *event.syswm.msg)) {
            _isDestroyed = true;
            _runLoop.close();
        }
        for (const auto& link : takeDroppedLinks(*event.syswm.msg)) open(link);
        break;

    case SDL_FINGERDOWN: touch(TouchPhase::began, finger); break;
    case SDL_FINGERMOTION: touch(TouchPhase::moved, finger); break;
    case SDL_FINGERUP: touch(TouchPhase::ended, finger); break;
    case SDL_MOUSEMOTION:
        if (Button& left = _buttons[0]; left.state == Button::down)
            touch(TouchPhase::moved, left.moveTo(event.motion.x, event.motion.y));
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: handleButton(event); break;

    case SDL_KEYDOWN: handleKey(event); break;
    case SDL_TEXTINPUT: _typed += event.text.text; break;
    case SDL_TEXTEDITING: compose(event.edit.text); break;
    case SDL_TEXTEDITING_EXT:   // the same for a long text
        compose(event.editExt.text);
        SDL_free(event.editExt.text);
        break;
    }
}

void WindowSurface::handleWindow(const SDL_Event& event)
{
    switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        _width = event.window.data1;
        _height = event.window.data2;
        if (listener) listener->resized(_width, _height);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        loseButtons();
        keepComposed();
        break;
    case SDL_WINDOWEVENT_MINIMIZED: _runLoop.setInBackground(true); break;
    case SDL_WINDOWEVENT_MAXIMIZED:   // comes instead of RESTORED if the window was maximised before
    case SDL_WINDOWEVENT_RESTORED: _runLoop.setInBackground(false); break;
    }
}

/// The player can drop a link on the window, which then acts like a link that another application opens.
void WindowSurface::open(const std::string& dropped)
{
    if (_runLoop.onOpenURL && dropped.find("://") != dropped.npos) _runLoop.onOpenURL(dropped);
}

void WindowSurface::handleKey(const SDL_Event& event)
{
    if (!listener || !isKeyboardShown()) return;
    _taken.clear();
    const auto [code, key, modifiers, unused] = event.key.keysym;
    const bool control = modifiers & KMOD_CTRL;
    if (control && key == SDLK_BACKSPACE) return listener->editText(TextKey::eraseLeft, true, false);
    if (control)
        for (const auto& [shortcut, does] : textKeysWithControl)
            if (toLatin(event.key.keysym) == shortcut) return listener->editText(does, false, false);
    for (const auto& [shortcut, does] : textKeys)
        if (key == shortcut) return listener->editText(does, control, modifiers & KMOD_SHIFT);
    if (key == SDLK_RETURN || key == SDLK_KP_ENTER) listener->insertText("\n");
    if (key == SDLK_BACKSPACE) listener->deleteBackward();
}

void WindowSurface::handleButton(const SDL_Event& event)
{
    for (Button& button : _buttons) {
        if (event.button.button != button.number) continue;
        const auto before = std::exchange(button.state, event.button.state ? Button::down : Button::up);
        if (button.state == Button::down || before == Button::released)
            touch(TouchPhase::began, button.moveTo(event.button.x, event.button.y));
        if (button.state == Button::up && before != Button::lost) touch(TouchPhase::ended, button.finger);
    }
}

void WindowSurface::loseButtons()
{
    for (Button& button : _buttons) {
        if (button.state != Button::down) continue;
        button.state = Button::lost;
        touch(TouchPhase::cancelled, button.finger);
    }
}

/// If a button is released over another window, SDL believes that it is still pressed, and doesn't report the next
/// press. So this looks for the press itself.
void WindowSurface::findPresses()
{
    for (Button& button : _buttons) {
        if (button.state != Button::lost && button.state != Button::released) continue;
        int x, y, left, top;
        const bool isHeld = SDL_GetGlobalMouseState(&x, &y) & SDL_BUTTON(button.number);
        if (!isHeld) button.state = Button::released;
        if (!isHeld || button.state == Button::lost || SDL_GetMouseFocus() != _window) continue;
        SDL_GetWindowPosition(_window, &left, &top);
        button.state = Button::down;
        touch(TouchPhase::began, button.moveTo(x - left, y - top));
    }
}

/// Resets the input method, which then sends the text that it was composing. SDL delivers that text when the next input
/// starts, so remember that it has been handled already.
void WindowSurface::stopTyping()
{
    if (!_composed.empty()) _taken = std::exchange(_composed, {});
    SDL_StopTextInput();
}

void WindowSurface::compose(const char* text)
{
    _composed = text;
    _isTakenBack = _composed.empty();
    if (_isTakenBack) return;
    _taken.clear();
    if (listener && isKeyboardShown()) listener->composeText(_composed);
}

/// Keeps the composed text when another window gets the focus, because some input methods never send it.
void WindowSurface::keepComposed()
{
    if (_composed.empty()) return;
    _taken = std::exchange(_composed, {});
    if (listener && isKeyboardShown()) listener->insertText(_taken);
}

void WindowSurface::passText()
{
    std::string text = std::exchange(_typed, {});
    const bool isTakenBack = _isTakenBack;
    _isTakenBack = false;
    if (text == _taken) text = _taken = "";
    if (!text.empty()) _composed.clear();
    if (!listener || !isKeyboardShown()) return;
    if (!text.empty()) listener->insertText(text);
    else if (isTakenBack) listener->composeText({});
}

void WindowSurface::touch(TouchPhase phase, const TouchPoint& point)
{
    std::erase_if(_moved, [&](const TouchPoint& moved) { return moved.id == point.id; });
    if (phase == TouchPhase::moved) _moved.push_back(point);
    else if (listener) listener->touches(phase, {&point, 1});
}

/// Reports one move per refresh, as phones do, even if the mouse reports more. Games compute speeds from the length of
/// a move.
void WindowSurface::passMoves()
{
    if (!_moved.empty() && listener) listener->touches(TouchPhase::moved, _moved);
    _moved.clear();
}

}
