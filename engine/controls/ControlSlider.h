#pragma once

#include "engine/2d/sprite/Sprite.h"
#include "engine/controls/Control.h"
#include "engine/controls/Range.h"

namespace cc::extension {

/// A thumb on a horizontal track, which is filled up to the thumb. A finger may be kept to a part of the values.
class ControlSlider : public Control {
public:
    // Null where a picture is missing. Without a selected thumb, a grey copy of the other one is shown during a press.
    static ControlSlider* create(Sprite* background, Sprite* progress, Sprite* thumb);
    static ControlSlider* create(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb);
    static ControlSlider* create(
        const std::string& backgroundFile, const std::string& progressFile, const std::string& thumbFile);
    static ControlSlider* create(const std::string& backgroundFile, const std::string& progressFile,
        const std::string& thumbFile, const std::string& selectedThumbFile);
    virtual bool initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb);
    virtual bool initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb);

    // These tell the value, whether it has changed or not.
    virtual void setValue(float value);
    virtual void setMinimumValue(float minimum);
    virtual void setMaximumValue(float maximum);
    virtual float getValue() const { return _value; }
    virtual float getMinimumValue() const { return _range.min; }
    virtual float getMaximumValue() const { return _range.max; }
    // For fingers. They follow every change of the limits above.
    virtual void setMinimumAllowedValue(float minimum) { _allowed.min = minimum; }
    virtual void setMaximumAllowedValue(float maximum) { _allowed.max = maximum; }
    virtual float getMinimumAllowedValue() const { return _allowed.min; }
    virtual float getMaximumAllowedValue() const { return _allowed.max; }

    // Null changes nothing, and a new sprite is still to be added to the slider.
    virtual void setBackgroundSprite(Sprite* sprite) { replace(_background, sprite); }
    virtual void setProgressSprite(Sprite* sprite) { replace(_progress, sprite); }
    virtual void setThumbSprite(Sprite* sprite) { replace(_thumb, sprite); }
    virtual void setSelectedThumbSprite(Sprite* sprite) { replace(_selectedThumb, sprite); }
    virtual Sprite* getBackgroundSprite() const { return _background; }
    virtual Sprite* getProgressSprite() const { return _progress; }
    virtual Sprite* getThumbSprite() const { return _thumb; }
    virtual Sprite* getSelectedThumbSprite() const { return _selectedThumb; }

    Vec2 locationFromTouch(Touch* touch) const;   // beside the track it is at its end
    bool isTouchInside(Touch* touch) override;
    void setEnabled(bool enabled) override;
    void needsLayout() override;

protected:
    bool beginPress(Touch* touch) override;
    void movePress(Touch* touch) override;
    void endPress(Touch* touch) override;
    void cancelPress() override;

private:
    float getLength() const { return _background ? _background->getContentSize().width : 0; }
    void follow(float x);

    Range _range, _allowed;
    float _value = 0;
    RefPtr<Sprite> _background, _progress, _thumb, _selectedThumb;
};

}
