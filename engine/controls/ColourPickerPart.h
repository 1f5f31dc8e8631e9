#pragma once

#include "engine/controls/Control.h"
#include "engine/scene/sprite/Sprite.h"

namespace cc::extension {

/// An image with a marker that follows the touch. Both are children of another node, such as the batch node of their
/// sprite sheet.
class ColourPickerPart : public Control {
public:
    virtual bool initWithTargetAndPos(Node* target, const Vec2& position) = 0;

    virtual Sprite* getBackground() const { return _background; }
    virtual void setBackground(Sprite* sprite) { replace(_background, sprite); }
    virtual Sprite* getSlider() const { return _slider; }
    virtual void setSlider(Sprite* sprite) { replace(_slider, sprite); }
    virtual const Vec2& getStartPos() const { return _startPos; }   // position of the lower left corner of this control
    void setEnabled(bool enabled) override;

protected:
    /// Returns null and logs an error if there is no such frame.
    static Sprite* addSprite(Node* target, const std::string& frameName, const Vec2& position, const Vec2& anchorPoint);
    using Control::init;
    bool init(Node* target, const Vec2& position, const std::string& backgroundFrame);
    Size getSize() const { return _background ? _background->getBoundingBox().size : Size::ZERO; }
    Vec2 locationFromCentre(Touch* touch) const;
    bool beginPress(Touch* touch) override;

    RefPtr<Sprite> _background, _slider;
    Vec2 _startPos;
};

}
