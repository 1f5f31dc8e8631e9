#include "app/FrameWatch.h"

#include "app/store/CIAPMgr.h"
#include "engine/audio/mixer/Mixer.h"
#include "engine/image/formats/Formats.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace app {

FrameWatch::FrameWatch(const Options& options, platform::RunLoop& runLoop)
    : _options(options), _next(std::move(runLoop.onTick))
{
    runLoop.onTick = [this] { tick(); };
    if (options.fixedStep) cc::Director::getInstance()->setTimeSource([this] { return _gameTime += 1 / 60.0; });
}

void FrameWatch::tick()
{
    // The Director's event after drawing can't be used, because transitions disable all events. The game may replace
    // the view, so set this in each tick.
    cc::Director::getInstance()->getOpenGLView()->beforeSwap = [this] { onDrawn(); };

    if (_options.fixedStep) {
        ccaudio::Mixer::step(1 / 60.0);
        CIAPMgr::getInstance()->finishPurchases();   // or the speed of the disk would change the result
    }
    _isDrawn = false;
    const double begin = platform::monotonicSeconds();
    _next();
    if (!_isDrawn) return;
    if (_options.stats) _frameTimes.push_back(platform::monotonicSeconds() - begin);
    if (++_frames == _options.frames) cc::Director::getInstance()->end();
}

void FrameWatch::onDrawn()
{
    _isDrawn = true;
    auto* renderer = cc::Director::getInstance()->getRenderer();
    _drawCalls = renderer->getDrawnBatches();
    _vertices = renderer->getDrawnVertices();
    const bool mayBeLast = !_options.frames || _frames + 1 == _options.frames;
    if (mayBeLast && !_options.screenshot.empty()) keepPicture();
}

void FrameWatch::keepPicture()
{
    auto& surface = platform::Platform::getInstance()->surface();
    _width = surface.width();
    _height = surface.height();
    _pixels.resize(4 * _width * _height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);   // a script may have changed the alignment
    glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, _pixels.data());
}

bool FrameWatch::savePicture() const
{
    if (_pixels.empty()) {
        std::fprintf(stderr, "The game ended before the frame for the screenshot was drawn.\n");
        return false;
    }
    std::vector<std::uint8_t> rgb;   // without alpha, and with the top row first, unlike in OpenGL
    rgb.reserve(3 * _width * _height);
    for (int y = _height; y-- > 0;)
        for (int x = 0; x < _width; ++x) {
            const std::uint8_t* pixel = &_pixels[4 * (y * _width + x)];
            rgb.insert(rgb.end(), pixel, pixel + 3);
        }
    if (platform::writeFile(_options.screenshot, cc::writePNG(rgb, _width, _height, false))) return true;
    std::fprintf(
        stderr, "The last frame could not be written to '%s': %s\n", _options.screenshot.c_str(), std::strerror(errno));
    return false;
}

void FrameWatch::printStatistics() const
{
    auto times = _frameTimes;
    std::sort(times.begin(), times.end());
    auto millisecondsAt = [&](double share) {
        return times.empty() ? 0 : 1000 * times[std::min(times.size() - 1, std::size_t(share * times.size()))];
    };
    std::printf("frames: %zu\nmedian frame time: %.2f ms\n99th percentile: %.2f ms\ndraw calls: %td\nvertices: %td\n",
        times.size(), millisecondsAt(0.5), millisecondsAt(0.99), _drawCalls, _vertices);
}

bool FrameWatch::report() const
{
    if (_options.stats) printStatistics();
    return _options.screenshot.empty() || savePicture();
}

}
