#pragma once

#include "engine/controls/ControlHuePicker.h"
#include "engine/controls/ControlSaturationBrightnessPicker.h"

namespace cc::extension {

/// A panel with a ring of hues around a disc of their shades. Its own colour is the chosen one.
class ControlColourPicker : public Control {
public:
    static ControlColourPicker* create() { return createWithInit<ControlColourPicker>(); }   // null without its sheet
    ~ControlColourPicker() override;
    bool init() override;

    void setColor(const Color3B& color) override;   // tells nobody
    void setEnabled(bool enabled) override;

    virtual ControlHuePicker* getHuePicker() const { return _huePicker; }
    virtual void setHuePicker(ControlHuePicker* picker);
    virtual ControlSaturationBrightnessPicker* getcolourPicker() const { return _colourPicker; }
    virtual void setcolourPicker(ControlSaturationBrightnessPicker* picker);
    virtual Sprite* getBackground() const { return _background; }
    virtual void setBackground(Sprite* sprite) { replace(_background, sprite); }

    // What they tell when a finger moves them.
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
