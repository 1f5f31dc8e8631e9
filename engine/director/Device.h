#pragma once

#include "platform/Platform.h"

#include <optional>
#include <string>

namespace cc {

struct FontDefinition;

/// What the machine in the player's hands is and can do.
class Device {
public:
    static int getDPI();

    // While enabled, each sample is dispatched as an EventAcceleration, turned the way the screen is held.
    static void setAccelerometerEnabled(bool enabled);
    static void setAccelerometerInterval(float seconds);

    /// A premultiplied picture of the text, or nothing where there is nothing to see.
    static std::optional<platform::Bitmap> getTextureDataForText(
        const std::string& text, const FontDefinition& definition);
    /// Where its characters stand there, and where the next would come.
    static std::vector<platform::CharacterBox> locateText(const std::string& text, const FontDefinition& definition);
};

/// Dispatches each sample of the accelerometer as an EventAcceleration, turned the way the screen is held.
class CCAccelerometerDispatcher {
public:
    static CCAccelerometerDispatcher* sharedAccelerometerDispather();

    void setAccelerometerEnabled(bool enabled);
    void setAccelerometerInterval(float seconds);

private:
    bool _enabled = false;
    float _interval = 1 / 100.0f;
};

}
