#pragma once

#include "engine/controls/Control.h"
#include "engine/controls/Range.h"
#include "engine/scene/sprite/Sprite.h"

namespace cc::extension {

/// A slider with a thumb on a horizontal track. The track is filled up to the thumb.
class ControlSlider : public Control {
public:
    // Null if an image is missing. Without a selected thumb, a grey copy of the thumb is shown during a press.
    static ControlSlider* create(Sprite* background, Sprite* progress, Sprite* thumb);
    static ControlSlider* create(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb);
    static ControlSlider* create(
        const std::string& backgroundFile, const std::string& progressFile, const std::string& thumbFile);
    static ControlSlider* create(const std::string& backgroundFile, const std::string& progressFile,
        const std::string& thumbFile, const std::string& selectedThumbFile);
    virtual bool initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb);
    virtual bool initWithSprites(Sprite* background, Sprite* progress, Sprite* thumb, Sprite* selectedThumb);

    // These send VALUE_CHANGED, even if the value stays the same.
    virtual void setValue(float value);
    virtual void setMinimumValue(float minimum);
    virtual void setMaximumValue(float maximum);
    virtual float getValue() const { return _value; }
    virtual float getMinimumValue() const { return _range.min; }
    virtual float getMaximumValue() const { return _range.max; }
    // The limits for touches. Scripts may set other values. Each change of the limits above resets them.
    virtual void setMinimumAllowedValue(float minimum) { _allowed.min = minimum; }
    virtual void setMaximumAllowedValue(float maximum) { _allowed.max = maximum; }
    virtual float getMinimumAllowedValue() const { return _allowed.min; }
    virtual float getMaximumAllowedValue() const { return _allowed.max; }

    // Null is ignored. These don't add the sprite to the slider; use addChild.
    virtual void setBackgroundSprite(Sprite* sprite) { replace(_background, sprite); }
    virtual void setProgressSprite(Sprite* sprite) { replace(_progress, sprite); }
    virtual void setThumbSprite(Sprite* sprite) { replace(_thumb, sprite); }
    virtual void setSelectedThumbSprite(Sprite* sprite) { replace(_selectedThumb, sprite); }
    virtual Sprite* getBackgroundSprite() const { return _background; }
    virtual Sprite* getProgressSprite() const { return _progress; }
    virtual Sprite* getThumbSprite() const { return _thumb; }
    virtual Sprite* getSelectedThumbSprite() const { return _selectedThumb; }

    Vec2 locationFromTouch(Touch* touch) const;   // x is kept within the track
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
