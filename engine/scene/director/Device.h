#pragma once

namespace cc {

/// The device on which the game runs.
class Device {
public:
    static int getDPI();
    /// How far a finger may move during a tap, in points. The distance is shorter if the movement could scroll a view.
    static float getTapDistance(bool scrolls = true);
};

}
