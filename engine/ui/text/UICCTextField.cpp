#include "engine/ui/text/UICCTextField.h"

#include "engine/base/Text.h"
#include "engine/director/Director.h"
#include "engine/director/GLView.h"

namespace cc::ui {

namespace {

UICCTextField* attached = nullptr;   // the last one that was

}

UICCTextField* UICCTextField::create(const std::string& placeholder, const std::string& fontName, float fontSize)
{
    return cc::create<UICCTextField>(
        [&](UICCTextField& field) { return field.initWithPlaceHolder(placeholder, fontName, fontSize); });
}

UICCTextField::~UICCTextField()
{
    if (attached == this) attached = nullptr;
}

// ---- what it shows

void UICCTextField::setPasswordEnabled(bool enabled)
{
    _passwordEnabled = enabled;
    setString(getString());
}

void UICCTextField::setPasswordStyleText(const std::string& text)
{
    if (text.size() != 1 || text[0] <= ' ' || text[0] > '~') return;
    _passwordStyle = text[0];
    setString(getString());
}

void UICCTextField::setString(const std::string& text)
{
    const int limit = std::max(_maxLength, 0);
    TextFieldTTF::setString(_maxLengthEnabled ? std::string(StringUtils::firstCharacters(text, limit)) : text);
    if (_passwordEnabled && !getString().empty()) Label::setString(std::string(getCharCount(), _passwordStyle));
}

// ---- what is typed

void UICCTextField::didAttachWithIME()
{
    setHappened(EventType::ATTACH_WITH_IME, true);
    attached = this;
    // While the keyboard is open the game gets no touches, so one beside the field has to close it.
    auto* view = Director::getInstance()->getOpenGLView();
    if (!view || !view->getEAGLView()) return;
    view->getEAGLView()->onTouchWhileTyping = [] {
        if (attached) attached->detachWithIME();
    };
}

void UICCTextField::didDetachWithIME() { setHappened(EventType::DETACH_WITH_IME, true); }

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
