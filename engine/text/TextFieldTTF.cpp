#include "engine/text/TextFieldTTF.h"

#include "engine/base/StringUtils.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"

namespace cc {

namespace {

std::u16string decode(std::string_view text)
{
    std::u16string units;
    StringUtils::decodeUTF8(text, units);
    return units;
}

std::string encode(std::u16string_view units)
{
    std::string text;
    StringUtils::UTF16ToUTF8(units, text);
    return text;
}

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
    _delegate = nullptr;   // the delegate may be a derived part of this object, which is destroyed already
    TextFieldTTF::detachWithIME();
}

bool TextFieldTTF::initWithPlaceHolder(const std::string& placeholder, const std::string& fontName, float fontSize)
{
    _input.placeHolder = placeholder;
    setSystemFontName(fontName);
    setSystemFontSize(fontSize);
    showText();
    return true;
}

void TextFieldTTF::copyText(const Label& model)
{
    _input = static_cast<const TextFieldTTF&>(model)._input;
    Label::copyText(model);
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
    _input.text = text;
    _editor.setText(decode(text));
    showText();
}

std::ptrdiff_t TextFieldTTF::getCharCount() const { return StringUtils::countCharacters(_input.text); }

void TextFieldTTF::setPlaceHolder(const std::string& text)
{
    _input.placeHolder = text;
    if (_input.text.empty()) showText();
}

void TextFieldTTF::setTextColor(const Color4B& color)
{
    _input.colorText = color;
    Label::setTextColor(color);
}

void TextFieldTTF::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!_delegate || !_delegate->onVisit(this, renderer, parentTransform, parentTransformUpdated))
        Label::visit(renderer, parentTransform, parentTransformUpdated);
}

// ---- typing

void TextFieldTTF::onExit()
{
    const RefPtr keep(this);
    Label::onExit();
    detachWithIME();   // a field that isn't in the scene can't be typed in
}

bool TextFieldTTF::canAttachWithIME() { return !_delegate || !_delegate->onTextFieldAttachWithIME(this); }

bool TextFieldTTF::canDetachWithIME() { return !_delegate || !_delegate->onTextFieldDetachWithIME(this); }

bool TextFieldTTF::mayInsert(std::string_view text)
{
    return !_delegate || !_delegate->onTextFieldInsertText(this, text);
}

void TextFieldTTF::insertText(std::string_view text)
{
    const std::string_view line = text.substr(0, text.find('\n'));
    if (!line.empty()) {
        if (!mayInsert(line)) return composeText({});
        _editor.insert(decode(line));
        setString(encode(_editor.getText()));
    }
    if (line.size() < text.size() && mayInsert("\n")) detachWithIME();
}

void TextFieldTTF::editText(platform::TextKey key, bool byWord, bool selecting)
{
    if (key == platform::TextKey::paste) return insertText(encode(TextEditor::getClipboard()));
    TextEditor edited = _editor;
    if (edited.press(key, byWord, selecting)) {
        const std::size_t length = _editor.getText().size() - edited.getText().size();
        const std::string erased = encode(_editor.getText().substr(edited.getCaret(), length));
        if (_delegate && _delegate->onTextFieldDeleteBackward(this, erased)) return;
    }
    _editor = std::move(edited);
    setString(encode(_editor.getText()));
}

void TextFieldTTF::composeText(std::string_view text)
{
    const std::u16string units = decode(text);
    const bool isAsked = !units.empty() && !TextEditor::isSpelling(units);
    _editor.compose(isAsked && !mayInsert(text) ? u"" : units);
    setString(encode(_editor.getText()));
}

void TextFieldTTF::didAttachWithIME()
{
    _isAttached = true;
    _line = TextLine::create();
    _line->setCascadeColorEnabled(true);
    attachLetter(_line, INVALID_TAG);
    showText();
}

void TextFieldTTF::didDetachWithIME()
{
    _isAttached = false;
    if (_line) removeChild(_line);
    _line = nullptr;
    insertText(_editor.endComposing());
    showText();
}

void TextFieldTTF::moveCaretTo(const Vec2& worldPoint, bool selecting)
{
    insertText(_editor.endComposing());
    if (!_line) return;
    // The tap has just attached the field, which still shows the start of its text.
    if (_line->getContentSize() == Size::ZERO) {
        _editor.press(platform::TextKey::start, false, false);
        showText();
    }
    placeLine();
    _editor.moveToVisible(_line->getIndexAt(_line->convertToNodeSpace(worldPoint)), selecting);
    showText();
}

// ---- what is seen

void TextFieldTTF::setMask(const std::string& mask)
{
    _input.mask = mask;
    showText();
}

void TextFieldTTF::showText()
{
    const std::u16string mask = decode(_input.mask);
    _editor.setMask(mask.empty() ? 0 : mask[0]);
    const std::string text = encode(_editor.getView().text);
    Label::setTextColor(text.empty() ? _input.colorSpaceHolder : _input.colorText);
    Label::setString(text.empty() ? _input.placeHolder : text);
    _isLineDirty = true;   // even if the label's text is the same: it may have been the placeholder
    if (_line) _line->show(_editor, true);
}

void TextFieldTTF::updateContent()
{
    Label::updateContent();
    _isLineDirty = true;
}

/// The label shows the text, and _line only the caret. If the text is too long for its box, _line shows it instead,
/// because it can scroll.
void TextFieldTTF::placeLine()
{
    const auto [width, height] = getContentSize();
    if (_isLineDirty) {
        _isLineDirty = false;
        if (getFontAtlas()) _line->setFont({getTTFConfig().fontFilePath, float(getTTFConfig().fontSize)});
        else _line->setFont({getSystemFontName(), getSystemFontSize()});
        auto boxes = locate(_editor.getView().text);
        const bool isOneRow = std::ranges::all_of(boxes, [&](auto& b) { return b.origin.y == boxes[0].origin.y; });
        _line->setRows(isOneRow ? 0 : getWidth(), getHorizontalAlignment());
        const Size& text = _line->getTextSize();
        _scrolls = getWidth() > 0 && (isOneRow ? text.width > width : text.height > height);
        const bool isStrip = _scrolls && isOneRow;
        const float lineHeight = isStrip ? std::min(boxes[0].size.height, height) : height;
        const float margin = isStrip ? lineHeight : 0;   // for marks above and below the letters
        if (_scrolls) boxes.clear();
        _line->setBoxes(std::move(boxes));
        _line->setContentSize({width, lineHeight + 2 * margin});
        _line->setPosition(0, (height - lineHeight) * (2 - int(getVerticalAlignment())) / 2 - margin);
    }
    _line->setTextColor(Color3B(_input.colorText));
}

void TextFieldTTF::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    const bool hasLine = _line && _line->getParent() == this;
    if (hasLine) {
        placeLine();
        _line->visit(renderer, transform, transformUpdated);
    }
    if (!hasLine || !_scrolls) Label::visitContent(renderer, transform, transformUpdated);
}

}
