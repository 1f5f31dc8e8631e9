#pragma once

namespace cc::ui {

/// A movement along one axis. It takes its time, and ends exactly where it is to end.
struct Glide {
    float from = 0, to = 0;
    float seconds = 0;        // 0 while nothing moves
    bool slowsDown = false;   // evenly, until it rests
    float elapsed = 0;

    bool isRunning() const { return seconds > 0; }
    float getPosition() const
    {
        if (elapsed >= seconds) return to;
        const float way = elapsed / seconds;
        return from + (to - from) * (slowsDown ? way * (2 - way) : way);
    }
    /// Answers where it has come to.
    float advance(float delta)
    {
        elapsed += delta;
        if (elapsed >= seconds) seconds = 0;
        return getPosition();
    }
};

}
