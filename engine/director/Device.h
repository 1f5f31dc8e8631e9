#pragma once

namespace cc {

/// What the machine in the player's hands is.
class Device {
public:
    static int getDPI();
};

}
