#pragma once

namespace cc {

/// What the machine in the player's hands is.
class Device {
public:
    static int getDPI();
    /// How far a finger may go and still tap, in points: it never keeps quite still. Where something would scroll, it
    /// can't go as far as elsewhere.
    static float getTapDistance(bool scrolls = true);
};

}
