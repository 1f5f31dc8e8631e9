#include "engine/ui/text/UICCTextField.h"

#include "engine/base/StringUtils.h"
#include "engine/ui/Widget.h"

namespace cc::ui {

UICCTextField* UICCTextField::create(const std::string& placeholder, const std::string& fontName, float fontSize)
{
    return cc::create<UICCTextField>(
        [&](UICCTextField& field) { return field.initWithPlaceHolder(placeholder, fontName, fontSize); });
}

void UICCTextField::copyText(const Label& model)
{
    _settings = static_cast<const UICCTextField&>(model)._settings;
    limitTyping();
    TextFieldTTF::copyText(model);
}

// ---- settings

void UICCTextField::setMaxLengthEnabled(bool enabled)
{
    _settings.maxLengthEnabled = enabled;
    limitTyping();
}

void UICCTextField::setMaxLength(int length)
{
    _settings.maxLength = length;
    limitTyping();
}

void UICCTextField::setPasswordStyleText(const std::string& text)
{
    if (text.size() != 1 || text[0] <= ' ' || text[0] > '~') return;
    _settings.passwordStyle = text;
    setPasswordEnabled(isPasswordEnabled());
}

std::string_view UICCTextField::cutToFit(std::string_view text) const
{
    return _settings.maxLengthEnabled ? StringUtils::firstCharacters(text, _settings.maxLength) : text;
}

void UICCTextField::limitTyping()
{
    setMaxCharacters(_settings.maxLengthEnabled ? std::max(_settings.maxLength, 0) : std::string::npos);
}

// ---- typing

void UICCTextField::didAttachWithIME()
{
    TextFieldTTF::didAttachWithIME();
    setHappened(EventType::ATTACH_WITH_IME, true);
}

void UICCTextField::didDetachWithIME()
{
    TextFieldTTF::didDetachWithIME();
    setHappened(EventType::DETACH_WITH_IME, true);
}

bool UICCTextField::isTouchedWhileTyping(const Vec2& point)
{
    auto* widget = dynamic_cast<const Widget*>(getParent());
    if (widget && widget->hitTest(point) && isShownAt(*widget, point)) return true;
    detachWithIME();
    return false;
}

void UICCTextField::insertText(std::string_view text)
{
    const std::string before = getString();
    TextFieldTTF::insertText(text);
    if (getString() != before) setHappened(EventType::INSERT_TEXT, true);
}

void UICCTextField::composeText(std::string_view text)
{
    const std::string before = getString();
    const auto length = getCharCount();
    TextFieldTTF::composeText(text);
    if (getString() == before) return;
    setHappened(getCharCount() < length ? EventType::DELETE_BACKWARD : EventType::INSERT_TEXT, true);
}

void UICCTextField::editText(platform::TextKey key, bool byWord, bool selecting)
{
    const auto length = getCharCount();
    TextFieldTTF::editText(key, byWord, selecting);
    if (getCharCount() < length && key != platform::TextKey::paste) setHappened(EventType::DELETE_BACKWARD, true);
}

}
