#pragma once

#include "engine/controls/ColourPickerPart.h"
#include "engine/controls/HSV.h"

namespace cc::extension {

/// A disc to pick the saturation and brightness of a hue. Colours are most saturated on the left and brightest at the
/// top.
class ControlSaturationBrightnessPicker : public ColourPickerPart {
public:
    // Null if its sprite frames are missing.
    static ControlSaturationBrightnessPicker* create(Node* target, const Vec2& position);
    bool initWithTargetAndPos(Node* target, const Vec2& position) override;

    virtual float getSaturation() const { return _saturation; }
    virtual float getBrightness() const { return _brightness; }
    virtual Sprite* getOverlay() const { return _overlay; }
    virtual Sprite* getShadow() const { return _shadow; }

    // These send no event.
    virtual void updateWithHSV(const HSV& hsv);          // sets the hue of the disc
    virtual void updateDraggerWithHSV(const HSV& hsv);   // sets the position of the marker

    bool isTouchInside(Touch* touch) override;

protected:
    void movePress(Touch* touch) override;

private:
    float getBoxSize() const { return std::trunc(getSize().width / 2); }
    void moveMarker(Vec2 position);

    float _saturation = 0, _brightness = 0;
    RefPtr<Sprite> _overlay, _shadow;
};

}
