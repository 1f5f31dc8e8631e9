#include "engine/controls/ControlColourPicker.h"

#include "engine/base/Log.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace cc::extension {

ControlColourPicker::~ControlColourPicker()
{
    stopListeningTo(_huePicker);   // scripts may keep the two parts longer than this control
    stopListeningTo(_colourPicker);
}

bool ControlColourPicker::init()
{
    static const std::string sheet = "extensions/CCControlColourPickerSpriteSheet";
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet + ".plist");
    auto* batch = SpriteBatchNode::create(sheet + ".png");
    auto* background = Sprite::createWithSpriteFrameName("menuColourPanelBackground.png");
    if (!background || !Control::init()) {
        log("ControlColourPicker: the sprite sheet %s is missing", sheet.c_str());
        return false;
    }
    addChild(batch);
    batch->addChild(background);
    _background = background;

    const Size size = background->getContentSize();
    const Vec2 corner(-size.width / 2, -size.height / 2);
    setHuePicker(ControlHuePicker::create(batch, corner + Vec2(8, 8)));
    setcolourPicker(ControlSaturationBrightnessPicker::create(batch, corner + Vec2(28, 28)));
    if (!_huePicker || !_colourPicker) return false;
    addChild(_huePicker);
    addChild(_colourPicker);
    setContentSize(size);
    show();
    return true;
}

// ---- its colour

void ControlColourPicker::setColor(const Color3B& color)
{
    Control::setColor(color);
    _hsv.set(color);
    show();
}

void ControlColourPicker::show()
{
    if (_huePicker) _huePicker->setHue(_hsv.hue);
    if (!_colourPicker) return;
    _colourPicker->updateWithHSV(_hsv);
    _colourPicker->updateDraggerWithHSV(_hsv);
}

void ControlColourPicker::setEnabled(bool enabled)
{
    Control::setEnabled(enabled);
    if (_huePicker) _huePicker->setEnabled(enabled);
    if (_colourPicker) _colourPicker->setEnabled(enabled);
}

// ---- its parts

void ControlColourPicker::setHuePicker(ControlHuePicker* picker)
{
    listenTo(_huePicker, picker, &ControlColourPicker::hueSliderValueChanged);
}

void ControlColourPicker::setcolourPicker(ControlSaturationBrightnessPicker* picker)
{
    listenTo(_colourPicker, picker, &ControlColourPicker::colourSliderValueChanged);
}

template<class T> void ControlColourPicker::listenTo(RefPtr<T>& part, T* newPart, Handler handler)
{
    if (!newPart) return;
    stopListeningTo(part);
    part = newPart;
    const auto callHandler = [this, handler](Ref* sender, int event) {
        const RefPtr keep(this);   // a handler may remove this control
        (this->*handler)(sender, event);
    };
    part->addTargetWithActionForControlEvents(this, callHandler, VALUE_CHANGED);
}

void ControlColourPicker::stopListeningTo(Control* part)
{
    if (part) part->removeTargetWithActionForControlEvents(this, VALUE_CHANGED);
}

void ControlColourPicker::hueSliderValueChanged(Ref* sender, int)
{
    const auto* picker = dynamic_cast<ControlHuePicker*>(sender);
    if (!picker) return;
    _hsv.hue = picker->getHue();
    if (_colourPicker) _colourPicker->updateWithHSV(_hsv);
    Control::setColor(_hsv.toColor());
    sendActionsForControlEvents(VALUE_CHANGED);
}

void ControlColourPicker::colourSliderValueChanged(Ref* sender, int)
{
    const auto* picker = dynamic_cast<ControlSaturationBrightnessPicker*>(sender);
    if (!picker) return;
    _hsv.saturation = picker->getSaturation();
    _hsv.brightness = picker->getBrightness();
    Control::setColor(_hsv.toColor());
    sendActionsForControlEvents(VALUE_CHANGED);
}

}
