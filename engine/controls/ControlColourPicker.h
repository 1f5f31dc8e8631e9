#pragma once

#include "engine/controls/ControlHuePicker.h"
#include "engine/controls/ControlSaturationBrightnessPicker.h"

namespace cc::extension {

/// A panel with a ring to pick a hue, around a disc to pick its saturation and brightness. getColor() returns the
/// picked colour.
class ControlColourPicker : public Control {
public:
    static ControlColourPicker* create() { return createWithInit<ControlColourPicker>(); }   // null without its images
    ~ControlColourPicker() override;
    bool init() override;

    void setColor(const Color3B& color) override;   // sends no event
    void setEnabled(bool enabled) override;

    virtual ControlHuePicker* getHuePicker() const { return _huePicker; }
    virtual void setHuePicker(ControlHuePicker* picker);
    virtual ControlSaturationBrightnessPicker* getcolourPicker() const { return _colourPicker; }
    virtual void setcolourPicker(ControlSaturationBrightnessPicker* picker);
    virtual Sprite* getBackground() const { return _background; }
    virtual void setBackground(Sprite* sprite) { replace(_background, sprite); }

    // Called when a touch moves the marker of the ring or of the disc
    void hueSliderValueChanged(Ref* sender, int event);
    void colourSliderValueChanged(Ref* sender, int event);

private:
    using Handler = void (ControlColourPicker::*)(Ref* sender, int event);
    template<class T> void listenTo(RefPtr<T>& part, T* newPart, Handler handler);
    void stopListeningTo(Control* part);
    void show();

    HSV _hsv;
    RefPtr<Sprite> _background;
    RefPtr<ControlHuePicker> _huePicker;
    RefPtr<ControlSaturationBrightnessPicker> _colourPicker;
};

}
