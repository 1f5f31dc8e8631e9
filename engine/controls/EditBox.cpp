#include "engine/controls/EditBox.h"

#include "engine/base/StringUtils.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/node/ClippingArea.h"

namespace cc::extension {

namespace {

constexpr float margin = 5;           // between the text and the sides of the box
constexpr float keyboardMargin = 4;   // between the box and a keyboard that would cover it
constexpr int textZOrder = 9999;
constexpr char16_t removedObject = 0xFFFC;   // the character for an image in pasted text

CCEAGLView* window()
{
    auto* view = Director::getInstance()->getOpenGLView();
    return view ? view->getEAGLView() : nullptr;
}

std::u16string decode(std::string_view text)
{
    std::u16string units;
    StringUtils::decodeUTF8(text, units);
    return units;
}

char16_t capitalOf(char16_t letter)
{
    if (letter != u'i') return StringUtils::capitalOf(letter);
    const std::string language = platform::Platform::getInstance()->device().language();
    return language == "tr" || language == "az" ? u'İ' : u'I';
}

}

EditBox* EditBox::create(
    const Size& size, Scale9Sprite* normalBackground, Scale9Sprite* pressedBackground, Scale9Sprite* disabledBackground)
{
    auto* box =
        cc::create<EditBox>([&](EditBox& box) { return box.initWithSizeAndBackgroundSprite(size, normalBackground); });
    if (!box) return nullptr;
    box->setBackgroundSpriteForState(pressedBackground, State::HIGHLIGHTED);
    box->setBackgroundSpriteForState(disabledBackground, State::DISABLED);
    return box;
}

bool EditBox::initWithSizeAndBackgroundSprite(const Size& size, Scale9Sprite* background)
{
    if (!initWithBackgroundSprite(background)) return false;
    _line = TextLine::create();
    _hint = TextLine::create();
    _hint->setTextColor(Color3B::GRAY);
    for (TextLine* line : {_hint.get(), _line.get()}) addChild(line, textZOrder);
    useFont({"Helvetica", std::trunc(size.height * 2 / 3)});
    setZoomOnTouchDown(false);
    setPreferredSize(size);
    addTargetWithActionForControlEvents(
        this, [this](Ref*, int) { openKeyboard(); }, TOUCH_UP_INSIDE);
    return true;
}

// ---- the text

void EditBox::setText(const std::string& text)
{
    _editor.setText(decode(text));
    showText();
}

std::string EditBox::getText() const
{
    std::u16string units = _editor.getText();
    std::erase(units, removedObject);
    std::string text;
    StringUtils::UTF16ToUTF8(units, text);
    return text;
}

void EditBox::setPlaceHolder(const std::string& text)
{
    _placeHolder = text;
    if (_hint) _hint->setText(decode(text));
}

void EditBox::setMaxLength(int length)
{
    _maxLength = length;
    _editor.setMaxLength(length > 0 ? length : std::u16string::npos);
}

void EditBox::showText()
{
    if (!_line) return;
    _line->show(_editor, _isEditing);
    _hint->setVisible(_editor.getView().text.empty());
}

// ---- how it looks

void EditBox::setFont(const std::string& name, int size)
{
    _fontName = name;
    _fontSize = size;
    useFont({name, float(size)});
}

void EditBox::setFontName(const std::string& name)
{
    _fontName = name;
    if (_fontSize != -1) setFont(name, _fontSize);
}

void EditBox::setFontSize(int size)
{
    _fontSize = size;
    if (!_fontName.empty()) setFont(_fontName, size);
}

void EditBox::useFont(const TextFont& font)
{
    for (TextLine* line : {_hint.get(), _line.get()})
        if (line && font.size > 0) line->setFont(font);
}

void EditBox::setFontColor(const Color3B& color)
{
    if (_line) _line->setTextColor(color);
}

void EditBox::setPlaceholderFontColor(const Color3B& color)
{
    if (_hint) _hint->setTextColor(color);
}

void EditBox::setContentSize(const Size& size)
{
    ControlButton::setContentSize(size);
    for (TextLine* line : {_hint.get(), _line.get()}) {
        if (!line) continue;
        line->setPosition(margin, 0);
        line->setContentSize({std::max(size.width - 2 * margin, 0.0f), size.height});
    }
}

// ---- the beginning and the end

void EditBox::openKeyboard()
{
    const RefPtr keep(this);
    auto* keyboard = window();
    if (!keyboard || _isEditing || !attachWithIME() || !_isEditing) return;
    if (keyboard->isKeyboardShown()) keyboard->doAnimationWhenAnotherEditBeClicked();
    else keyboard->becomeFirstResponder();
}

void EditBox::closeKeyboard()
{
    const RefPtr keep(this);
    auto* keyboard = _isEditing ? window() : nullptr;
    if (keyboard) keyboard->resignFirstResponder();   // before the handlers, because one may open another box
    detachWithIME();                                  // also cancels an attachment that has only begun
}

void EditBox::didAttachWithIME()
{
    _isEditing = true;
    schedule(selector(&EditBox::closeIfUnusable));
    showText();
    onEvent("began", this);
}

void EditBox::didDetachWithIME()
{
    const RefPtr keep(this);
    _isEditing = false;
    unschedule(selector(&EditBox::closeIfUnusable));
    insertText(_editor.endComposing());
    showText();
    onEvent("ended", this);
    onEvent("return", this);
}

/// Closes the keyboard when the box is hidden or disabled.
void EditBox::closeIfUnusable(float)
{
    if (!_enabled || !isShown(*this)) closeKeyboard();
}

void EditBox::onExit()
{
    ControlButton::onExit();
    closeKeyboard();
}

void EditBox::keyboardWillShow(const IMEKeyboardNotificationInfo& info)
{
    auto* keyboard = window();
    if (!_isEditing || !keyboard || info.end.size.height <= 0) return;   // a hardware keyboard covers nothing
    Rect box = RectApplyTransform({Vec2::ZERO, _contentSize}, getNodeToWorldTransform());
    box.origin.y -= keyboardMargin;
    const bool isCovered = box.intersectsRect(info.end);
    keyboard->doAnimationWhenKeyboardMove(info.duration, isCovered ? info.end.getMaxY() - box.getMinY() : 0);
}

void EditBox::keyboardWillHide(const IMEKeyboardNotificationInfo& info)
{
    if (auto* keyboard = window(); keyboard && _isEditing) keyboard->doAnimationWhenKeyboardMove(info.duration, 0);
}

// ---- typing

void EditBox::setInputFlag(InputFlag flag)
{
    if (flag == InputFlag::PASSWORD) _editor.setMask(u'●');
    if (flag >= InputFlag::CAPITAL_WORDS && flag <= InputFlag::CAPITAL_LETTERS) _capitals = flag;
    showText();
}

void EditBox::insertText(std::string_view text)
{
    const RefPtr keep(this);
    const std::string_view line = text.substr(0, text.find('\n'));
    std::u16string units = decode(line);
    // If the input method sends text that isn't allowed, take its composed text. That was checked before.
    if (!canBeTyped(units)) units = decode(_editor.endComposing());
    if (!units.empty()) changed(_editor.insert(withCapitals(units)));
    if (line.size() < text.size()) closeKeyboard();   // the return key
}

bool EditBox::canBeTyped(std::u16string_view text) const
{
    switch (_inputMode) {
    case InputMode::NUMERIC:
    case InputMode::DECIMAL: return text.find_first_not_of(u"0123456789.,") == text.npos;
    case InputMode::PHONE_NUMBER: return text.find_first_not_of(u"0123456789+*#,;") == text.npos;
    default: return true;
    }
}

std::u16string EditBox::withCapitals(std::u16string typed) const
{
    if (_capitals == InputFlag::SENSITIVE) return typed;
    std::u16string before = _editor.getText().substr(0, _editor.getSelectionStart());
    const auto isCapitalDue = [&] {
        if (_capitals == InputFlag::CAPITAL_LETTERS || before.empty()) return true;
        if (!StringUtils::isUnicodeSpace(before.back())) return false;
        if (_capitals == InputFlag::CAPITAL_WORDS) return true;
        std::u16string sentence = before;
        StringUtils::trimUTF16Vector(sentence);
        return sentence.empty() || std::u16string_view(u".!?").find(sentence.back()) != std::u16string_view::npos;
    };
    for (char16_t& unit : typed) {
        if (isCapitalDue()) unit = capitalOf(unit);
        before += unit;
    }
    return typed;
}

void EditBox::composeText(std::string_view text)
{
    std::u16string units = decode(text);
    std::erase_if(units, [this](char16_t unit) { return !canBeTyped({&unit, 1}); });
    changed(_editor.compose(withCapitals(units)));
}

void EditBox::editText(platform::TextKey key, bool byWord, bool selecting)
{
    changed(_editor.press(key, byWord, selecting));
}

void EditBox::changed(bool hasChanged)
{
    showText();
    if (hasChanged) onEvent("changed", this);
}

// ---- touches: they press the button, or move the caret while the text is edited

bool EditBox::isTouchedWhileTyping(const Vec2& point)
{
    if (Rect(Vec2::ZERO, _contentSize).containsPoint(convertToNodeSpace(point)) && isShownAt(*this, point)) return true;
    closeKeyboard();
    return false;
}

bool EditBox::onTouchBegan(Touch* touch, Event* event)
{
    if (!_isEditing) return ControlButton::onTouchBegan(touch, event);
    if (!isTouchedBy(touch)) return false;
    moveCaretTo(touch, false);
    return true;
}

void EditBox::onTouchMoved(Touch* touch, Event* event)
{
    if (_isEditing && !isPressedBy(touch)) moveCaretTo(touch, true);
    else ControlButton::onTouchMoved(touch, event);
}

void EditBox::movePress(Touch* touch)
{
    if (!_isEditing) ControlButton::movePress(touch);
}

void EditBox::endPress(Touch* touch)
{
    moveCaretTo(touch, false);   // before the box opens, because that scrolls the text to the caret
    ControlButton::endPress(touch);
}

void EditBox::moveCaretTo(Touch* touch, bool selecting)
{
    insertText(_editor.endComposing());
    _editor.moveToVisible(_line->getIndexAt(_line->convertTouchToNodeSpace(touch)), selecting);
    showText();
}

}
