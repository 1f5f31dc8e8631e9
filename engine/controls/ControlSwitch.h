#pragma once

#include "engine/controls/Control.h"
#include "engine/scene/action/ActionTween.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/text/Label.h"

namespace cc::extension {

/// A switch that is on or off. A strip with an "on" side, a thumb and an "off" side slides behind a mask. A tap moves
/// the strip to the other side, and a touch can drag it. Each side has to be as wide as the mask minus half of the
/// thumb.
class ControlSwitch : public Control, public ActionTweenDelegate {
public:
    // Null if an image is missing. The labels are optional.
    static ControlSwitch* create(Sprite* maskSprite, Sprite* onSprite, Sprite* offSprite, Sprite* thumbSprite,
        Label* onLabel = nullptr, Label* offLabel = nullptr);
    bool initWithMaskSprite(Sprite* maskSprite, Sprite* onSprite, Sprite* offSprite, Sprite* thumbSprite,
        Label* onLabel = nullptr, Label* offLabel = nullptr);

    void setOn(bool on, bool animated = false);   // sends the event 256, even if nothing changes
    bool isOn() const { return _on; }
    bool hasMoved() const { return _moved; }   // whether the last press was a drag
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
    void moveStrip(float x);
    void slide(float x);
    float getRestX() const { return _on ? 0 : _offX; }

    bool _on = true, _moved = false;
    float _stripX = 0;   // position of the strip; 0 shows "on"
    float _offX = 0;     // position of the strip when it shows "off"
    float _grabX = 0;    // position of the touch on the strip
    RefPtr<Sprite> _frame, _onSprite, _offSprite, _thumb;
    RefPtr<Label> _onLabel, _offLabel;
};

}
