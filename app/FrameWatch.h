#pragma once

#include "app/Options.h"
#include "platform/Platform.h"

#include <vector>

namespace app {

/// Carries out the command line's options for frames: their number, a fixed time step, statistics, and a screenshot of
/// the last frame.
class FrameWatch {
public:
    /// Inserts itself between the run loop and the Director.
    FrameWatch(const Options& options, platform::RunLoop& runLoop);
    bool report() const;   // call it after the game has ended; false if the screenshot can't be written

private:
    void tick();
    void onDrawn();
    void keepPicture();
    bool savePicture() const;
    void printStatistics() const;

    const Options& _options;
    std::function<void()> _next;   // the original onTick of the run loop
    bool _isDrawn = false;         // a frame was drawn in this tick
    double _gameTime = 0;
    unsigned _frames = 0;
    std::vector<double> _frameTimes;   // in seconds
    std::ptrdiff_t _drawCalls = 0, _vertices = 0;
    int _width = 0, _height = 0;   // of the screenshot
    std::vector<std::uint8_t> _pixels;
};

}
