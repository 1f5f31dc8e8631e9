#include "engine/ui/Button.h"

namespace cc::ui {

namespace {

constexpr int pictureZOrder = -2, titleZOrder = -1;
constexpr float zoomWhilePressed = 0.1f, zoomSeconds = 0.05f;

}

Button* Button::create(
    const std::string& normal, const std::string& pressed, const std::string& disabled, TextureResType type)
{
    Button* button = create();
    button->loadTextures(normal, pressed, disabled, type);
    return button;
}

Button::Button()
    : PictureWidget({&_normal, &_pressed, &_disabled}),
      _normal(*this, pictureZOrder),
      _pressed(*this, pictureZOrder),
      _disabled(*this, pictureZOrder),
      _title(Label::create()),
      _settings{.titleFont = {_title->getSystemFontName(), _title->getSystemFontSize()}}
{
    addPart(_title, titleZOrder);
}

void Button::copySpecialProperties(const Widget& model)
{
    PictureWidget::copySpecialProperties(model);
    auto& button = static_cast<const Button&>(model);
    _settings = button._settings;
    _title->copyText(*button._title);
}

void Button::loadTextures(
    const std::string& normal, const std::string& pressed, const std::string& disabled, TextureResType type)
{
    loadTextureNormal(normal, type);
    loadTexturePressed(pressed, type);
    loadTextureDisabled(disabled, type);
}

void Button::setCapInsets(const Rect& capInsets)
{
    for (WidgetPicture* picture : _pictures) picture->setCapInsets(capInsets);
}

void Button::setTitleFont(const TextFont& font)
{
    _settings.titleFont = font;
    font.applyTo(*_title);
}

void Button::enableOutline(const Color4B& color, int size) { _title->enableOutline(color, size); }

/// A title without a listener is only a text, so it lets touches through to the nodes below.
bool Button::hitTest(const Vec2& worldPoint) const
{
    if (getContentSize() != Size::ZERO || !hasTouchEventListener()) return PictureWidget::hitTest(worldPoint);
    return Rect(Vec2::ZERO, _title->getContentSize()).containsPoint(_title->convertToNodeSpace(worldPoint));
}

// ---- appearance

void Button::cleanup()
{
    PictureWidget::cleanup();
    markForFit();   // if the button has closed its own dialog, this has stopped its zoom half-way
}

void Button::showState()
{
    const bool isPressed = getState() == State::PRESSED;
    const bool hasPressedPicture = _pressed.isLoaded();
    const bool grows = isPressed && (hasPressedPicture ? _settings.pressedActionEnabled : !isScale9Enabled());
    const float seconds = hasPressedPicture && _settings.pressedActionEnabled ? zoomSeconds : 0;
    for (WidgetPicture* picture : _pictures) {
        const bool isShown = picture == &getShown();
        picture->setVisible(isShown);
        picture->setZoom(grows ? zoomWhilePressed : 0, isShown ? seconds : 0);
    }
    // Without a pressed image, a button grows. A nine-slice keeps its size and turns dark instead.
    _normal.setColor(isPressed && !hasPressedPicture && isScale9Enabled() ? Color3B::GRAY : Color3B::WHITE);
}

void Button::fitRenderers()
{
    for (WidgetPicture* picture : _pictures) picture->fit();
    _title->setPosition(getSize().width / 2, getSize().height / 2);
    _title->setScale(isFlippedX() ? -1 : 1, isFlippedY() ? -1 : 1);
}

}
