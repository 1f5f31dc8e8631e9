#include "engine/text/TextLine.h"

#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/director/GLView.h"
#include "engine/renderer/BoxClip.h"

#include <algorithm>

namespace cc {

namespace {

constexpr float blinkSeconds = 0.5f;
constexpr float lineHeight = 1.25f;   // of the size of the font
const Color4B selectionColor(70, 140, 255, 110);

}

bool TextLine::init()
{
    _label = Label::create();
    _label->setAnchorPoint({0, 0.5f});
    _selection = LayerColor::create(selectionColor);
    _caret = LayerColor::create(Color4B::WHITE);
    _underline = LayerColor::create(Color4B::WHITE);
    for (Node* part : std::initializer_list<Node*>{_selection, _label, _caret, _underline}) addChild(part);
    setCascadeOpacityEnabled(true);
    removeCaret();
    return true;
}

void TextLine::setText(const std::u16string& text)
{
    if (text == _text) return;
    _text = text;
    _ends = _font.measure(_text);
    show();
}

void TextLine::setFont(const TextFont& font)
{
    _font = font;
    _font.applyTo(*_label);
    _ends = _font.measure(_text);
    show();
}

void TextLine::setTextColor(const Color3B& color)
{
    for (Node* part : std::initializer_list<Node*>{_label, _caret, _underline}) part->setColor(color);
}

// ---- the caret

void TextLine::show(const TextEditor& editor, bool hasCaret)
{
    const auto [text, caret, selected, composed] = editor.getView();
    setText(text);
    if (!hasCaret) return removeCaret();
    setCaret(caret, selected, composed);
    placeInputMethod();
}

void TextLine::setCaret(std::size_t place, const Range& selected, const Range& composed)
{
    _hasCaret = true;
    _caretPlace = place;
    _selected = selected;
    _composed = composed;
    show();
    _caret->setVisible(true);
    unschedule(selector(&TextLine::blink));   // it does not blink while it moves
    schedule(selector(&TextLine::blink), blinkSeconds);
}

void TextLine::removeCaret()
{
    _hasCaret = false;
    _selected = _composed = {};
    unschedule(selector(&TextLine::blink));
    _caret->setVisible(false);
    show();
}

/// Input methods open their lists beside the caret.
void TextLine::placeInputMethod() const
{
    auto* director = Director::getInstance();
    const auto* view = director->getOpenGLView();
    if (!view) return;
    const Rect caret = RectApplyTransform(_caret->getBoundingBox(), getNodeToWorldTransform());
    const Vec2 top = director->convertToUI({caret.getMinX(), caret.getMaxY()});
    const Vec2& origin = view->getViewPortRect().origin;
    platform::Platform::getInstance()->surface().placeCaret(origin.x + top.x * view->getScaleX(),
        origin.y + top.y * view->getScaleY(), caret.size.height * view->getScaleY());
}

void TextLine::blink(float) { _caret->setVisible(!_caret->isVisible()); }

std::size_t TextLine::getPlaceAt(float x) const
{
    x += _scroll;
    const std::size_t right = std::ranges::lower_bound(_ends, x) - _ends.begin() + 1;   // of the letter that is there
    if (right > _ends.size()) return _ends.size();
    return x - getX(right - 1) < getX(right) - x ? right - 1 : right;
}

// ---- drawing

void TextLine::setContentSize(const Size& size)
{
    Node::setContentSize(size);
    if (_label) show();
}

float TextLine::getX(std::size_t place) const
{
    return place == 0 || _ends.empty() ? 0 : _ends[std::min(place, _ends.size()) - 1];
}

void TextLine::show()
{
    const auto [width, height] = _contentSize;
    const float caret = getX(_caretPlace), length = _ends.empty() ? 0 : _ends.back();
    if (!_hasCaret) _scroll = 0;
    else _scroll = std::max(std::min(_scroll, caret), caret + caretWidth - width);
    _scroll = std::max(std::min(_scroll, length + caretWidth - width), 0.0f);

    // A picture of the whole text could be wider than any texture.
    const auto first = std::ranges::upper_bound(_ends, _scroll);
    auto last = std::lower_bound(first, _ends.end(), _scroll + width);
    if (last != _ends.end()) last = std::upper_bound(last, _ends.end(), *last);
    std::string utf8;
    StringUtils::UTF16ToUTF8(std::u16string_view(_text).substr(first - _ends.begin(), last - first), utf8);
    _label->setString(utf8);
    _label->setPosition(getX(first - _ends.begin()) - _scroll, height / 2);

    const float lines = _font.size * lineHeight, bottom = (height - lines) / 2;
    const auto place = [&](LayerColor& part, const Range& range, float y, float partHeight) {
        part.setVisible(range.start != range.end);
        part.setPosition(getX(range.start) - _scroll, y);
        part.setContentSize({getX(range.end) - getX(range.start), partHeight});
    };
    place(*_selection, _selected, bottom, lines);
    place(*_underline, _composed, bottom, 1);
    _caret->setPosition(caret - _scroll, bottom);
    _caret->setContentSize({caretWidth, lines});
}

void TextLine::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    const BoxClip clip(renderer, _globalZOrder, transform, _contentSize);
    Node::visitContent(renderer, transform, transformUpdated);
}

}
