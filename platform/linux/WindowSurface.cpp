#include "platform/linux/WindowSurface.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

namespace platform {

bool WindowSurface::openDisplay()
{
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");   // or nothing ends a game that hangs while it is launched
    return (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) && SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

std::unique_ptr<WindowSurface> WindowSurface::create(const Options& options, RunLoop& runLoop)
{
    std::unique_ptr<WindowSurface> surface(new WindowSurface(options, runLoop));
    return surface->init(options) ? std::move(surface) : nullptr;
}

bool WindowSurface::init(const Options& options)
{
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");   // a finger is to come once, not also as a mouse
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");   // the same GL as off-screen
    const std::pair<SDL_GLattr, int> attributes[]{{SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
        {SDL_GL_CONTEXT_MAJOR_VERSION, 2}, {SDL_GL_CONTEXT_MINOR_VERSION, 0}, {SDL_GL_RED_SIZE, 8},
        {SDL_GL_GREEN_SIZE, 8}, {SDL_GL_BLUE_SIZE, 8}, {SDL_GL_ALPHA_SIZE, 8}, {SDL_GL_DEPTH_SIZE, 24},
        {SDL_GL_STENCIL_SIZE, 8}};
    for (const auto& [attribute, value] : attributes) SDL_GL_SetAttribute(attribute, value);

    _window = SDL_CreateWindow(options.name.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, _width, _height,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    if (!_window) return false;
    _context = SDL_GL_CreateContext(_window);
    SDL_GL_SetSwapInterval(options.fixedStep ? 0 : 1);
    SDL_StopTextInput();   // it is on from the start
    return _context;
}

WindowSurface::~WindowSurface()
{
    if (_context) SDL_GL_DeleteContext(_context);
    if (_window) SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void WindowSurface::makeCurrent() { SDL_GL_MakeCurrent(_window, _context); }

void WindowSurface::present() { SDL_GL_SwapWindow(_window); }

void WindowSurface::showKeyboard(bool show)
{
    show ? SDL_StartTextInput() : SDL_StopTextInput();
    LinuxSurface::showKeyboard(show);
}

void WindowSurface::moveBy(float distance, float seconds)
{
    _motion = {float(_raised), distance, seconds, monotonicSeconds()};
}

void WindowSurface::poll()
{
    SDL_Event event;
    while (SDL_PollEvent(&event)) handle(event);
    move();
}

void WindowSurface::handle(const SDL_Event& event)
{
    constexpr std::intptr_t mouse = -1;   // no finger has this id
    const auto& finger = event.tfinger;
    switch (event.type) {
    case SDL_QUIT: _runLoop.quit(0); break;
    case SDL_WINDOWEVENT: handleWindow(event); break;

    case SDL_FINGERDOWN: touch(TouchPhase::began, finger.fingerId, finger.x * _width, finger.y * _height); break;
    case SDL_FINGERMOTION: touch(TouchPhase::moved, finger.fingerId, finger.x * _width, finger.y * _height); break;
    case SDL_FINGERUP: touch(TouchPhase::ended, finger.fingerId, finger.x * _width, finger.y * _height); break;
    case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK) touch(TouchPhase::moved, mouse, event.motion.x, event.motion.y);
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            touch(event.button.state ? TouchPhase::began : TouchPhase::ended, mouse, event.button.x, event.button.y);
        break;

    case SDL_KEYDOWN: handleKey(event); break;
    case SDL_TEXTINPUT:   // what is still being composed does not come here
        if (listener && isKeyboardShown()) listener->insertText(event.text.text);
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
    case SDL_WINDOWEVENT_MINIMIZED:
        if (!std::exchange(_inBackground, true) && _runLoop.onEnterBackground) _runLoop.onEnterBackground();
        break;
    case SDL_WINDOWEVENT_RESTORED:
        if (std::exchange(_inBackground, false) && _runLoop.onEnterForeground) _runLoop.onEnterForeground();
        break;
    }
}

void WindowSurface::handleKey(const SDL_Event& event)
{
    if (!listener || !isKeyboardShown()) return;
    switch (event.key.keysym.sym) {
    case SDLK_RETURN:
    case SDLK_KP_ENTER: listener->insertText("\n"); break;
    case SDLK_BACKSPACE: listener->deleteBackward(); break;
    }
}

void WindowSurface::touch(TouchPhase phase, std::intptr_t id, float x, float y)
{
    const TouchPoint point{id, x, y};
    if (listener) listener->touches(phase, {&point, 1});
}

void WindowSurface::move()
{
    const double elapsed = monotonicSeconds() - _motion.start;
    const float part = elapsed < _motion.seconds ? elapsed / _motion.seconds : 1;
    const int raised = std::lround(std::lerp(_motion.from, _motion.to, part));
    if (raised == _raised) return;

    int x, y;
    SDL_GetWindowPosition(_window, &x, &y);
    SDL_SetWindowPosition(_window, x, y - (raised - _raised));
    _raised = raised;
}

}
