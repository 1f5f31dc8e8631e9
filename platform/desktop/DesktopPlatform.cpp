#include "platform/desktop/DesktopRunLoop.h"
#include "platform/desktop/DesktopTextRenderer.h"
#include "platform/desktop/Native.h"
#include "platform/desktop/OffscreenSurface.h"
#include "platform/desktop/WindowSurface.h"

#include <chrono>
#include <cstdio>
#include <utility>

namespace platform {

namespace {

Platform* instance = nullptr;

/// Creates a window, or an off-screen surface if the options say so or there is no display. Null if OpenGL isn't
/// available.
std::unique_ptr<Surface> makeSurface(const Options& options, DesktopRunLoop& runLoop)
{
    const bool isUnseen = !options.offscreen && !WindowSurface::openDisplay();
    if (isUnseen) std::fputs("No display can be opened: the game runs off-screen.\n", stderr);
    if (options.offscreen || isUnseen) return OffscreenSurface::create(options.width, options.height);

    auto window = WindowSurface::create(options, runLoop);
    if (window) runLoop.atEveryRefresh([&window = *window] { window.poll(); });
    return window;
}

class DesktopPlatform : public Platform {
public:
    DesktopPlatform(const Options& options, std::unique_ptr<Storage> storage, std::unique_ptr<DesktopRunLoop> runLoop,
        std::unique_ptr<Surface> surface)
        : _runLoop(std::move(runLoop)),
          _storage(std::move(storage)),
          _surface(std::move(surface)),
          _device(makeDevice(*_surface, options.tablet, *_runLoop))
    {}

    RunLoop& runLoop() override { return *_runLoop; }
    Surface& surface() override { return *_surface; }
    Storage& storage() override { return *_storage; }
    Device& device() override { return *_device; }
    TextRenderer& textRenderer() override { return _textRenderer; }

private:
    std::unique_ptr<DesktopRunLoop> _runLoop;
    std::unique_ptr<Storage> _storage;
    std::unique_ptr<Surface> _surface;   // after _storage: if the X server is gone, ~Surface saves and exits
    std::unique_ptr<Device> _device;
    DesktopTextRenderer _textRenderer;
};

}

std::unique_ptr<Platform> Platform::create(const Options& options)
{
    auto runLoop = std::make_unique<DesktopRunLoop>(options.fixedStep);
    auto storage = openStorage(options, *runLoop);
    if (!storage) return nullptr;
    auto surface = makeSurface(options, *runLoop);
    if (!surface) {
        std::fprintf(stderr, "OpenGL ES 2.O is required.\n");
        return nullptr;
    }
    return std::make_unique<DesktopPlatform>(options, std::move(storage), std::move(runLoop), std::move(surface));
}

Platform* Platform::getInstance() { return instance; }

Platform::Platform() : _before(std::exchange(instance, this)) {}

Platform::~Platform() { instance = _before; }

double monotonicSeconds()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}
