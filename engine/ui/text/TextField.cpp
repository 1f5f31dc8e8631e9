#include "engine/ui/text/TextField.h"

namespace cc::ui {

namespace {

using enum TextField::EventType;
constexpr TextField::EventType eventsInOrder[]{ATTACH_WITH_IME, DETACH_WITH_IME, INSERT_TEXT, DELETE_BACKWARD};

}

TextField* TextField::create(const std::string& placeholder, const std::string& fontName, int fontSize)
{
    TextField* field = create();
    field->setFont({fontName, float(fontSize)});
    field->setPlaceHolder(placeholder);
    return field;
}

TextField::TextField()
    : Paragraph(UICCTextField::create("input words here", "Thonburi", 20), {"Thonburi", 20}),
      _field(static_cast<UICCTextField*>(_label.get()))
{}

void TextField::copySpecialProperties(const Widget& model)
{
    Paragraph::copySpecialProperties(model);
    _settings = static_cast<const TextField&>(model)._settings;
}

// ---- text

void TextField::setString(const std::string& text) { Paragraph::setString(std::string(_field->cutToFit(text))); }

void TextField::setPlaceHolder(const std::string& text)
{
    _field->setPlaceHolder(text);
    updateSize();
}

void TextField::setMaxLength(int length)
{
    _field->setMaxLength(length);
    setText(getStringValue());
}

void TextField::setPasswordEnabled(bool enabled)
{
    _field->setPasswordEnabled(enabled);
    updateSize();
}

void TextField::setPasswordStyleText(const std::string& text)
{
    _settings.passwordStyleText = text;
    _field->setPasswordStyleText(text);
    updateSize();
}

void TextField::attachWithIME()
{
    _wasUsable = canBeUsed();
    _field->attachWithIME();
}

// ---- in the scene

void TextField::onEnter()
{
    Paragraph::onEnter();
    schedule(selector(&TextField::sendEvents));
}

void TextField::sendEvents(float)
{
    if (_field->isAttached()) {
        const bool wasUsable = std::exchange(_wasUsable, canBeUsed());
        if (wasUsable && !_wasUsable) _field->detachWithIME();
    }
    // No event reports text that is still being composed, so measure it in every frame.
    const bool wasComposing = std::exchange(_wasComposing, _field->isComposing());
    if (wasComposing || _wasComposing) updateSize();
    for (const auto event : eventsInOrder) {
        if (!_field->hasHappened(event)) continue;
        _field->setHappened(event, false);
        if (event == INSERT_TEXT || event == DELETE_BACKWARD) updateSize();
        _settings.callback(this, event);
    }
}

bool TextField::hitTest(const Vec2& worldPoint) const
{
    if (!_settings.touchAreaEnabled) return Paragraph::hitTest(worldPoint);
    const auto [width, height] = _settings.touchSize;
    const Vec2& anchor = getAnchorPoint();
    const Vec2 corner = getAnchorPointInPoints() - Vec2(width * anchor.x, height * anchor.y);
    return Rect(corner, _settings.touchSize).containsPoint(convertToNodeSpace(worldPoint));
}

bool TextField::onTouchBegan(Touch* touch, Event* event)
{
    const bool isMine = Paragraph::onTouchBegan(touch, event);
    if (!isMine) return false;
    // This touch has closed the keyboard of another field. If the form had moved up for that keyboard, it now moves
    // back, and this field may be gone from under the finger before the touch ends. So open the keyboard at once.
    if (IMEDispatcher::sharedDispatcher()->hasTouchEndedTyping() && !_field->isAttached()) attachWithIME();
    _field->moveCaretTo(touch->getLocation(), false);
    return true;
}

void TextField::onTouchMoved(Touch* touch, Event* event)
{
    Paragraph::onTouchMoved(touch, event);
    if (!getScrollingList(touch)) _field->moveCaretTo(touch->getLocation(), true);
}

void TextField::onTouchEnded(Touch* touch, Event* event)
{
    _touchEndPos = touch->getLocation();
    if (isTap(touch) && !_field->isAttached()) {
        attachWithIME();
        _field->moveCaretTo(_touchEndPos, false);
    }
    Paragraph::onTouchEnded(touch, event);
}

}
