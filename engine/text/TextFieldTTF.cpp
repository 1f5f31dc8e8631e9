#include "engine/text/TextFieldTTF.h"

#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/director/GLView.h"

namespace cc {

namespace {

void showKeyboard(bool show)
{
    if (auto* view = Director::getInstance()->getOpenGLView()) view->setIMEKeyboardState(show);
}

}

TextFieldTTF* TextFieldTTF::create(const std::string& placeholder, const std::string& fontName, float fontSize)
{
    return cc::create<TextFieldTTF>(
        [&](TextFieldTTF& field) { return field.initWithPlaceHolder(placeholder, fontName, fontSize); });
}

TextFieldTTF::~TextFieldTTF()
{
    _delegate = nullptr;   // it may be a part of this object that is gone already
    TextFieldTTF::detachWithIME();
}

bool TextFieldTTF::initWithPlaceHolder(const std::string& placeholder, const std::string& fontName, float fontSize)
{
    _placeHolder = placeholder;
    setSystemFontName(fontName);
    setSystemFontSize(fontSize);
    showText();
    return true;
}

bool TextFieldTTF::attachWithIME()
{
    const bool isAttached = IMEDelegate::attachWithIME();
    if (isAttached) showKeyboard(true);
    return isAttached;
}

bool TextFieldTTF::detachWithIME()
{
    const bool isDetached = IMEDelegate::detachWithIME();
    if (isDetached) showKeyboard(false);
    return isDetached;
}

void TextFieldTTF::setString(const std::string& text)
{
    _inputText = text;
    _composedText.clear();
    showText();
}

std::ptrdiff_t TextFieldTTF::getCharCount() const { return StringUtils::countCharacters(_inputText); }

void TextFieldTTF::setPlaceHolder(const std::string& text)
{
    _placeHolder = text;
    if (_inputText.empty()) showText();
}

void TextFieldTTF::setTextColor(const Color4B& color)
{
    _colorText = color;
    Label::setTextColor(color);
}

void TextFieldTTF::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!_delegate || !_delegate->onVisit(this, renderer, parentTransform, parentTransformUpdated))
        Label::visit(renderer, parentTransform, parentTransformUpdated);
}

bool TextFieldTTF::canAttachWithIME() { return !_delegate || !_delegate->onTextFieldAttachWithIME(this); }

bool TextFieldTTF::canDetachWithIME() { return !_delegate || !_delegate->onTextFieldDetachWithIME(this); }

void TextFieldTTF::insertText(std::string_view text)
{
    const auto mayInsert = [this](std::string_view part) {
        return !_delegate || !_delegate->onTextFieldInsertText(this, part);
    };
    const std::string_view line = text.substr(0, text.find('\n'));
    if (!line.empty()) {
        if (!mayInsert(line)) return;
        setString(_inputText + std::string(line));
    }
    if (line.size() < text.size() && mayInsert("\n")) detachWithIME();
}

void TextFieldTTF::deleteBackward()
{
    if (_inputText.empty()) return;
    const std::string rest(StringUtils::firstCharacters(_inputText, getCharCount() - 1));
    const std::string last = _inputText.substr(rest.size());
    if (!_delegate || !_delegate->onTextFieldDeleteBackward(this, last)) setString(rest);
}

void TextFieldTTF::composeText(std::string_view text)
{
    _composedText = text;
    showText();
}

void TextFieldTTF::setMask(const std::string& mask)
{
    _mask = mask;
    showText();
}

void TextFieldTTF::showText()
{
    const std::string text = _inputText + _composedText;
    Label::setTextColor(text.empty() ? _colorSpaceHolder : _colorText);
    if (text.empty()) return Label::setString(_placeHolder);
    if (_mask.empty()) return Label::setString(text);
    std::string masked;
    for (auto i = StringUtils::countCharacters(text); i > 0; --i) masked += _mask;
    Label::setString(masked);
}

}
