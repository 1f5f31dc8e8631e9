#pragma once

#include "engine/controls/ColourPickerPart.h"
#include "engine/controls/HSV.h"

namespace cc::extension {

/// A disc with the shades of one hue: full on the left, bright at the top.
class ControlSaturationBrightnessPicker : public ColourPickerPart {
public:
    // Null without the frames of its sheet.
    static ControlSaturationBrightnessPicker* create(Node* target, const Vec2& position);
    bool initWithTargetAndPos(Node* target, const Vec2& position) override;

    virtual float getSaturation() const { return _saturation; }
    virtual float getBrightness() const { return _brightness; }
    virtual Sprite* getOverlay() const { return _overlay; }
    virtual Sprite* getShadow() const { return _shadow; }

    // These tell nobody.
    virtual void updateWithHSV(const HSV& hsv);          // the hue of the disc
    virtual void updateDraggerWithHSV(const HSV& hsv);   // where the marker is

    bool isTouchInside(Touch* touch) override;

protected:
    void movePress(Touch* touch) override;

private:
    float getBoxSize() const { return std::trunc(getSize().width / 2); }
    void moveMarker(Vec2 place);

    float _saturation = 0, _brightness = 0;
    RefPtr<Sprite> _overlay, _shadow;
};

}
