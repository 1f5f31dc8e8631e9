#pragma once

#include "engine/2d/sprite/Sprite.h"
#include "engine/action/ActionTween.h"
#include "engine/controls/Control.h"
#include "engine/text/Label.h"

namespace cc::extension {

/// Is on or off. A strip with both sides and a thumb between them slides behind a mask; a tap moves it to the other side,
/// a finger takes it along. Each side has to be as wide as the mask less half of the thumb.
class ControlSwitch : public Control, public ActionTweenDelegate {
public:
    // Null where a picture is missing. The labels may be left out.
    static ControlSwitch* create(Sprite* maskSprite, Sprite* onSprite, Sprite* offSprite, Sprite* thumbSprite,
        Label* onLabel = nullptr, Label* offLabel = nullptr);
    bool initWithMaskSprite(Sprite* maskSprite, Sprite* onSprite, Sprite* offSprite, Sprite* thumbSprite,
        Label* onLabel = nullptr, Label* offLabel = nullptr);

    void setOn(bool on, bool animated = false);   // tells it, whether it has changed or not
    bool isOn() const { return _on; }
    bool hasMoved() const { return _moved; }   // the finger has, during the last press
    Vec2 locationFromTouch(Touch* touch) const { return convertTouchToNodeSpace(touch); }

    void setEnabled(bool enabled) override;
    void updateTweenAction(float value, const std::string& key) override;
    void onExit() override;

protected:
    bool beginPress(Touch* touch) override;
    void movePress(Touch* touch) override;
    void endPress(Touch* touch) override;
    void cancelPress() override;

private:
    void placeStrip(float x);
    void slide(float x);
    float getRestPlace() const { return _on ? 0 : _offPlace; }

    bool _on = true, _moved = false;
    float _place = 0;   // of the strip: 0 shows the side for on
    float _offPlace = 0;
    float _grip = 0;   // where on the strip the finger holds it
    RefPtr<Sprite> _frame, _onSprite, _offSprite, _thumb;
    RefPtr<Label> _onLabel, _offLabel;
};

}
