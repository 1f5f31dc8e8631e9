#pragma once

namespace cc::ui {

/// A movement along one axis. It takes a given time and ends exactly at its destination.
struct ScrollAnimation {
    float from = 0, to = 0;
    float seconds = 0;        // 0 when the movement has ended
    bool slowsDown = false;   // with constant deceleration, until it stops
    float elapsed = 0;

    bool isRunning() const { return seconds > 0; }
    float getPosition() const
    {
        if (elapsed >= seconds) return to;
        const float progress = elapsed / seconds;
        return from + (to - from) * (slowsDown ? progress * (2 - progress) : progress);
    }
    /// Returns the new position.
    float advance(float delta)
    {
        elapsed += delta;
        if (elapsed >= seconds) seconds = 0;
        return getPosition();
    }
};

}
