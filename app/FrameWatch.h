#pragma once

#include "app/Options.h"
#include "platform/Platform.h"

#include <vector>

namespace app {

/// Sees to what the command line asks of the frames: how many, how fast, their times and the last picture.
class FrameWatch {
public:
    /// Takes its place between the run loop and the Director.
    FrameWatch(const Options& options, platform::RunLoop& runLoop);
    bool report() const;   // when the game has ended; false when the picture can't be written

private:
    void tick();
    void onDrawn();
    void keepPicture();
    bool savePicture() const;
    void printStatistics() const;

    const Options& _options;
    std::function<void()> _next;   // what the ticks are for
    bool _isDrawn = false;         // in this tick
    double _gameTime = 0;
    unsigned _frames = 0;
    std::vector<double> _frameTimes;   // in seconds
    std::ptrdiff_t _drawCalls = 0, _vertices = 0;
    int _width = 0, _height = 0;   // of the last picture
    std::vector<std::uint8_t> _pixels;
};

}
