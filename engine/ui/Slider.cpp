#include "engine/ui/Slider.h"

namespace cc::ui {

namespace {

constexpr int barZOrder = -3, progressZOrder = -2, ballZOrder = -1;

}

Slider::Slider()
    : PictureWidget({&_bar, &_progress, &_ball, &_ballPressed, &_ballDisabled}, 2),
      _bar(*this, barZOrder),
      _progress(*this, progressZOrder),
      _ball(*this, ballZOrder),
      _ballPressed(*this, ballZOrder),
      _ballDisabled(*this, ballZOrder)
{}

void Slider::copySpecialProperties(const Widget& model)
{
    PictureWidget::copySpecialProperties(model);
    _settings = static_cast<const Slider&>(model)._settings;
}

void Slider::loadSlidBallTextures(
    const std::string& normal, const std::string& pressed, const std::string& disabled, TextureResType type)
{
    loadSlidBallTextureNormal(normal, type);
    loadSlidBallTexturePressed(pressed, type);
    loadSlidBallTextureDisabled(disabled, type);
}

void Slider::setCapInsets(const Rect& capInsets)
{
    setCapInsetsBarRenderer(capInsets);
    setCapInsetProgressBarRebderer(capInsets);
}

void Slider::setPercent(float percent)
{
    // A script gets the volume 0.7 as a float. 100 times that is 69.9999988, but means 70.
    constexpr float error = 0.001f;
    _settings.percent = int(std::min(std::max(0.0f, percent + error), 100.0f));   // 0 for NaN
    showPercent();
}

void Slider::showPercent()
{
    const float fraction = _settings.percent / 100.0f;
    const Rect ball({fraction * getSize().width, getSize().height / 2}, Size::ZERO);
    _progress.setFraction(fraction);
    for (WidgetPicture* picture : {&_ball, &_ballPressed, &_ballDisabled}) picture->fit(ball, false);
}

bool Slider::onTouchBegan(Touch* touch, Event* event)
{
    const bool isMine = PictureWidget::onTouchBegan(touch, event);
    if (isMine) follow(_touchStartPos);
    return isMine;
}

/// Doesn't notify the lists around the slider, because they would scroll with the touch. The ball looks pressed even
/// when the touch has left it.
void Slider::onTouchMoved(Touch* touch, Event*)
{
    _touchMovePos = touch->getLocation();
    follow(_touchMovePos);
}

void Slider::follow(const Vec2& worldPoint)
{
    const float length = getSize().width;
    setPercent(length > 0 ? int(std::clamp(convertToNodeSpace(worldPoint).x / length * 100, 0.0f, 100.0f)) : 0);
    _settings.callback(this, EventType::PERCENT_CHANGED);
}

void Slider::showState()
{
    const WidgetPicture& shown = pictureForState(_ball, _ballPressed, _ballDisabled);
    for (WidgetPicture* picture : {&_ball, &_ballPressed, &_ballDisabled}) picture->setVisible(picture == &shown);
}

void Slider::fitRenderers()
{
    const Rect box(Vec2::ZERO, getSize());
    _bar.fit(box, !isIgnoreContentAdaptWithSize());
    _progress.fit(box, true);
    showPercent();
}

}
