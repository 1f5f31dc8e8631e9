#include "platform/linux/LinuxDevice.h"
#include "platform/linux/LinuxRunLoop.h"
#include "platform/linux/LinuxStorage.h"
#include "platform/linux/LinuxTextRenderer.h"
#include "platform/linux/OffscreenSurface.h"
#include "platform/linux/WindowSurface.h"

#include <chrono>
#include <cstdio>
#include <utility>

namespace platform {

namespace {

Platform* instance = nullptr;

/// A window where there is a display and nobody asks for less. Null where there is no OpenGL.
std::unique_ptr<Surface> makeSurface(const Options& options, LinuxRunLoop& runLoop)
{
    const bool isUnseen = !options.offscreen && !WindowSurface::openDisplay();
    if (isUnseen) std::fputs("No display can be opened: the game runs off-screen.\n", stderr);
    if (options.offscreen || isUnseen) return OffscreenSurface::create(options.width, options.height);

    auto window = WindowSurface::create(options, runLoop);
    if (window) runLoop.atEveryRefresh([&window = *window] { window.poll(); });
    return window;
}

class LinuxPlatform : public Platform {
public:
    LinuxPlatform(const Options& options, std::unique_ptr<LinuxStorage> storage, std::unique_ptr<LinuxRunLoop> runLoop,
        std::unique_ptr<Surface> surface)
        : _runLoop(std::move(runLoop)),
          _surface(std::move(surface)),
          _storage(std::move(storage)),
          _device(*_surface, options.tablet)
    {
        _runLoop->atEveryRefresh([this] { _device.pollAccelerometer(); });
    }

    RunLoop& runLoop() override { return *_runLoop; }
    Surface& surface() override { return *_surface; }
    Storage& storage() override { return *_storage; }
    Device& device() override { return _device; }
    TextRenderer& textRenderer() override { return _textRenderer; }

private:
    std::unique_ptr<LinuxRunLoop> _runLoop;
    std::unique_ptr<Surface> _surface;
    std::unique_ptr<LinuxStorage> _storage;
    LinuxDevice _device;
    LinuxTextRenderer _textRenderer;
};

}

std::unique_ptr<Platform> Platform::create(const Options& options)
{
    auto storage = std::make_unique<LinuxStorage>(options);
    if (storage->isTaken()) {
        std::fprintf(
            stderr, "The game is already running, with its files in '%s'.\n", storage->documentsPath().c_str());
        return nullptr;
    }
    auto runLoop = std::make_unique<LinuxRunLoop>(options.fixedStep);
    auto surface = makeSurface(options, *runLoop);
    if (!surface) {
        std::fprintf(stderr, "OpenGL ES 2.O is required.\n");
        return nullptr;
    }
    return std::make_unique<LinuxPlatform>(options, std::move(storage), std::move(runLoop), std::move(surface));
}

Platform* Platform::getInstance() { return instance; }

Platform::Platform() : _before(std::exchange(instance, this)) {}

Platform::~Platform() { instance = _before; }

double monotonicSeconds()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}
