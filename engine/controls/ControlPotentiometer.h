#pragma once

#include "engine/controls/Control.h"
#include "engine/controls/Range.h"
#include "engine/scene/sprite/ProgressTimer.h"

namespace cc::extension {

/// A knob. One full turn of the touch covers all of its values.
class ControlPotentiometer : public Control {
public:
    // Null if an image is missing.
    static ControlPotentiometer* create(
        const std::string& trackFile, const std::string& progressFile, const std::string& thumbFile);
    bool initWithTrackSprite_ProgressTimer_ThumbSprite(Sprite* track, ProgressTimer* progressTimer, Sprite* thumb);

    // These send VALUE_CHANGED, even if the value stays the same.
    void setValue(float value);
    void setMinimumValue(float minimum);   // a new minimum also sets the value to the maximum
    void setMaximumValue(float maximum);   // a new maximum also sets the value to the minimum
    float getValue() const { return _value; }
    float getMinimumValue() const { return _range.min; }
    float getMaximumValue() const { return _range.max; }

    virtual void setThumbSprite(Sprite* sprite) { replace(_thumb, sprite); }
    virtual Sprite* getThumbSprite() const { return _thumb; }
    virtual void setProgressTimer(ProgressTimer* timer) { replace(_progressTimer, timer); }
    virtual ProgressTimer* getProgressTimer() const { return _progressTimer; }

    // ---- touches; locations are in the coordinates of the knob
    virtual void setPreviousLocation(const Vec2& location) { _previousLocation = location; }
    virtual const Vec2& getPreviousLocation() const { return _previousLocation; }
    void potentiometerBegan(const Vec2& location);
    void potentiometerMoved(const Vec2& location);
    void potentiometerEnded(const Vec2& location);
    static float distanceBetweenPointAndPoint(const Vec2& a, const Vec2& b) { return a.distance(b); }
    /// The clockwise angle from line B to line A, in degrees.
    static float angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(
        const Vec2& beginA, const Vec2& endA, const Vec2& beginB, const Vec2& endB);

    bool isTouchInside(Touch* touch) override;
    void setEnabled(bool enabled) override;

protected:
    bool beginPress(Touch* touch) override;
    void movePress(Touch* touch) override;
    void endPress(Touch* touch) override;
    void cancelPress() override;

private:
    Range _range;
    float _value = 0;
    RefPtr<Sprite> _thumb;
    RefPtr<ProgressTimer> _progressTimer;
    Vec2 _previousLocation;
};

}
