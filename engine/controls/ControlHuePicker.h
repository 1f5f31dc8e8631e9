#pragma once

#include "engine/controls/ColourPickerPart.h"

namespace cc::extension {

/// A ring to pick a hue. 0 degrees are on its left side.
class ControlHuePicker : public ColourPickerPart {
public:
    static ControlHuePicker* create(Node* target, const Vec2& position);   // null if its sprite frames are missing
    bool initWithTargetAndPos(Node* target, const Vec2& position) override;

    // These send no event.
    virtual void setHue(float degrees) { setHuePercentage(degrees / 360); }
    virtual float getHue() const { return _percentage * 360; }
    virtual void setHuePercentage(float percentage);   // from 0 to 1, despite its name
    virtual float getHuePercentage() const { return _percentage; }

    bool isTouchInside(Touch* touch) override;

protected:
    void movePress(Touch* touch) override;

private:
    float _percentage = 0;
};

}
