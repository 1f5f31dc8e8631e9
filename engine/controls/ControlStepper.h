#pragma once

#include "engine/controls/Control.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/text/Label.h"

namespace cc::extension {

/// A minus and a plus button that change a value by one step. The step is repeated while a button is held down.
class ControlStepper : public Control {
public:
    // Null if an image is missing.
    static ControlStepper* create(Sprite* minusSprite, Sprite* plusSprite);
    bool initWithMinusSpriteAndPlusSprite(Sprite* minusSprite, Sprite* plusSprite);

    // These send VALUE_CHANGED, even if the value stays the same.
    virtual void setValue(double value) { setValueWithSendingEvent(value, true); }
    virtual void setMinimumValue(double minimum);
    virtual void setMaximumValue(double maximum);
    virtual void setWraps(bool wraps);   // beyond one limit, the value continues at the other
    virtual void setValueWithSendingEvent(double value, bool send);
    virtual void setStepValue(double step) { _step = step; }
    virtual double getValue() const { return _value; }
    virtual bool isContinuous() const { return true; }   // whether each repeated step sends the event 256

    virtual void setMinusSprite(Sprite* sprite) { replace(_minus.sprite, sprite); }
    virtual Sprite* getMinusSprite() const { return _minus.sprite; }
    virtual void setPlusSprite(Sprite* sprite) { replace(_plus.sprite, sprite); }
    virtual Sprite* getPlusSprite() const { return _plus.sprite; }
    virtual void setMinusLabel(Label* label) { replace(_minus.label, label); }
    virtual Label* getMinusLabel() const { return _minus.label; }
    virtual void setPlusLabel(Label* label) { replace(_plus.label, label); }
    virtual Label* getPlusLabel() const { return _plus.label; }

    // ---- while it is held down
    void updateLayoutUsingTouchLocation(const Vec2& location);
    void startAutorepeat();   // repeats the step while a button is held, at first with longer intervals
    void stopAutorepeat();
    void repeat(float delta = 0);

protected:
    bool beginPress(Touch* touch) override;
    void movePress(Touch* touch) override;
    void endPress(Touch* touch) override;
    void cancelPress() override;

private:
    struct Half {
        RefPtr<Sprite> sprite;
        RefPtr<Label> label;
    };

    void addHalf(Half& half, Sprite* sprite, const char* sign, const Vec2& centre);
    void hold(const Half* half);
    float getMiddle() const { return _minus.sprite ? _minus.sprite->getContentSize().width : 0; }

    double _minimum = 0, _maximum = 100;   // may be equal
    double _value = 0, _step = 1;
    bool _wraps = false;
    Half _minus, _plus;
    const Half* _held = nullptr;   // the half that is held down
    bool _repeating = false;
    int _ticks = 0;
};

}
