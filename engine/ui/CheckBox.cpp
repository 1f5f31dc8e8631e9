#include "engine/ui/CheckBox.h"

namespace cc::ui {

namespace {

constexpr int boxZOrder = -2, crossZOrder = -1;

}

CheckBox* CheckBox::create(const std::string& backGround, const std::string& backGroundSelected,
    const std::string& cross, const std::string& backGroundDisabled, const std::string& frontCrossDisabled,
    TextureResType type)
{
    CheckBox* box = create();
    box->loadTextures(backGround, backGroundSelected, cross, backGroundDisabled, frontCrossDisabled, type);
    return box;
}

CheckBox::CheckBox()
    : PictureWidget({&_backGround, &_backGroundPressed, &_cross, &_backGroundDisabled, &_crossDisabled}, 0),
      _backGround(*this, boxZOrder),
      _backGroundPressed(*this, boxZOrder),
      _cross(*this, crossZOrder),
      _backGroundDisabled(*this, boxZOrder),
      _crossDisabled(*this, crossZOrder)
{}

void CheckBox::copySpecialProperties(const Widget& model)
{
    PictureWidget::copySpecialProperties(model);
    _settings = static_cast<const CheckBox&>(model)._settings;
}

void CheckBox::loadTextures(const std::string& backGround, const std::string& backGroundSelected,
    const std::string& cross, const std::string& backGroundDisabled, const std::string& frontCrossDisabled,
    TextureResType type)
{
    loadTextureBackGround(backGround, type);
    loadTextureBackGroundSelected(backGroundSelected, type);
    loadTextureFrontCross(cross, type);
    loadTextureBackGroundDisabled(backGroundDisabled, type);
    loadTextureFrontCrossDisabled(frontCrossDisabled, type);
}

void CheckBox::setSelectedState(bool selected)
{
    _settings.selected = selected;
    showState();
}

void CheckBox::onTouchEnded(Touch* touch, Event*)
{
    _touchEndPos = touch->getLocation();
    if (isTap(touch)) {
        sendTouchEvent(touch, TouchEventType::ENDED);
        setSelectedState(!_settings.selected);
        _settings.callback(this, _settings.selected ? EventType::SELECTED : EventType::UNSELECTED);
    } else {
        sendTouchEvent(touch, TouchEventType::CANCELED);
    }
    setInside(touch, false);
    notifyLists(touch, TouchEventType::ENDED);
}

void CheckBox::showState()
{
    const WidgetPicture& box = pictureForState(_backGround, _backGroundPressed, _backGroundDisabled);
    const WidgetPicture& cross = pictureForState(_cross, _cross, _crossDisabled);
    for (WidgetPicture* picture : _pictures)
        picture->setVisible(picture == &box || (picture == &cross && _settings.selected));
}

void CheckBox::fitRenderers()
{
    for (WidgetPicture* picture : _pictures) picture->fit();
}

}
