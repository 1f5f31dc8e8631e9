#include "engine/ui/text/UICCTextField.h"

#include "engine/base/Text.h"
#include "engine/ui/Widget.h"

namespace cc::ui {

UICCTextField* UICCTextField::create(const std::string& placeholder, const std::string& fontName, float fontSize)
{
    return cc::create<UICCTextField>([&](UICCTextField& field) {
        field.setColorSpaceHolder(Color3B::WHITE);
        field.setString({});
        return field.initWithPlaceHolder(placeholder, fontName, fontSize);
    });
}

// ---- what it shows

void UICCTextField::setPasswordStyleText(const std::string& text)
{
    if (text.size() != 1 || text[0] <= ' ' || text[0] > '~') return;
    _passwordStyle = text;
    setPasswordEnabled(isPasswordEnabled());
}

void UICCTextField::setString(const std::string& text)
{
    const int limit = std::max(_maxLength, 0);
    TextFieldTTF::setString(_maxLengthEnabled ? std::string(StringUtils::firstCharacters(text, limit)) : text);
    fadePlaceHolder(getString());
}

void UICCTextField::composeText(std::string_view text)
{
    TextFieldTTF::composeText(text);
    fadePlaceHolder(getString().empty() ? text : getString());
}

/// It is paler than a text, whatever colour that has.
void UICCTextField::fadePlaceHolder(std::string_view shown) { setOpacity(shown.empty() ? 127 : 255); }

// ---- what is typed

void UICCTextField::didAttachWithIME() { setHappened(EventType::ATTACH_WITH_IME, true); }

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
    const auto length = getCharCount();
    TextFieldTTF::insertText(text);
    if (getCharCount() > length) setHappened(EventType::INSERT_TEXT, true);
}

void UICCTextField::deleteBackward()
{
    const auto length = getCharCount();
    TextFieldTTF::deleteBackward();
    if (getCharCount() < length) setHappened(EventType::DELETE_BACKWARD, true);
}

}
