#include "engine/text/TextLine.h"

#include "engine/base/StringUtils.h"
#include "engine/base/Unicode.h"
#include "engine/renderer/BoxClip.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace cc {

namespace {

constexpr float blinkSeconds = 0.5f;
constexpr float lineHeight = 1.25f;   // relative to the size of the font
const Color4B selectionColor(70, 140, 255, 110);

/// Scrolls a text of this length only as far as needed to show the part from start to end in a view of this size.
float follow(float scroll, float start, float end, float viewSize, float length)
{
    scroll = std::max(std::min(scroll, start), end - viewSize);
    return std::max(std::min(scroll, length - viewSize), 0.0f);
}

}

bool TextLine::init()
{
    _label = Label::create();
    _label->setAnchorPoint({0, 0.5f});
    _caret = LayerColor::create(Color4B::WHITE);
    _selection = Node::create();
    _underline = Node::create();
    for (Node* bars : {_selection.get(), _underline.get()}) {
        bars->setCascadeColorEnabled(true);
        bars->setCascadeOpacityEnabled(true);
    }
    _selection->setColor(Color3B(selectionColor));
    _selection->setOpacity(selectionColor.a);
    for (Node* part : std::initializer_list<Node*>{_selection, _label, _caret, _underline}) addChild(part);
    setCascadeOpacityEnabled(true);
    removeCaret();
    return true;
}

void TextLine::setText(const std::u16string& text)
{
    if (text == _text) return;
    _text = text;
    locate();
}

void TextLine::setBoxes(std::vector<Rect> boxes)
{
    if (boxes == _boxes) return;
    _boxes = std::move(boxes);
    show();
}

void TextLine::setFont(const TextFont& font)
{
    if (font == _font) return;
    _font = font;
    _font.applyTo(*_label);
    locate();
}

void TextLine::setRows(float width, TextHAlignment alignment)
{
    if (width == _rowWidth && alignment == _label->getHorizontalAlignment()) return;
    _rowWidth = width;
    _label->setDimensions(width, 0);
    _label->setHorizontalAlignment(alignment);
    locate();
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
}

void TextLine::setCaret(std::size_t index, const Range& selected, const Range& composed)
{
    _hasCaret = true;
    _caretIndex = index;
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

std::size_t TextLine::getIndexAt(const Vec2& point) const
{
    const auto distance = [&](std::size_t index) {   // compares rows first, then the distance within a row
        const Rect box = getBox(index);
        const float beside = std::max({box.getMinY() - point.y, point.y - box.getMaxY(), 0.0f});
        return std::pair(beside, std::fabs(box.origin.x - point.x));
    };
    std::size_t nearest = 0;
    for (std::size_t index = 1; index <= _text.size(); ++index)
        if (!isWithinCharacter(_text, index) && distance(index) < distance(nearest)) nearest = index;
    return nearest;
}

// ---- drawing

void TextLine::setContentSize(const Size& size)
{
    if (size == _contentSize) return;
    Node::setContentSize(size);
    if (_label) show();
}

Rect TextLine::getBox(std::size_t index) const
{
    if (!_boxes.empty()) return _boxes[std::min(index, _boxes.size() - 1)];
    const Rect box = _own.empty() ? Rect() : _own[std::min(index, _own.size() - 1)];
    if (_rowWidth > 0) {
        const float x = std::min(box.origin.x, _rowWidth - caretWidth);   // the caret must fit at the end of a full row
        return {{x, box.origin.y + _contentSize.height - _textSize.height + _scroll}, box.size};
    }
    const float height = _font.size * lineHeight;
    return {box.origin.x - _scroll, (_contentSize.height - height) / 2, box.size.width, height};
}

void TextLine::locate()
{
    if (_rowWidth > 0) {   // rows depend on the label's text
        std::string utf8;
        StringUtils::UTF16ToUTF8(_text, utf8);
        _label->setString(utf8);
    }
    _own = _label->locate(_text);
    _textSize = {};
    for (const Rect& box : _own) {
        _textSize.width = std::max({_textSize.width, box.origin.x, box.getMaxX()});
        _textSize.height = std::max(_textSize.height, box.getMaxY());
    }
    show();
}

void TextLine::show()
{
    _label->setVisible(_boxes.empty());
    if (_boxes.empty()) {
        if (_rowWidth > 0) showRows();
        else showLine();
    }
    mark(*_selection, _selected, 0);
    mark(*_underline, _composed, 1);
    const Rect box = getBox(_caretIndex);
    _caret->setPosition(box.origin);
    _caret->setContentSize({caretWidth, box.size.height});
    if (_hasCaret) placeInputMethod();
}

void TextLine::showLine()
{
    const auto [width, height] = _contentSize;
    const float caret = getBox(_caretIndex).origin.x + _scroll, length = _textSize.width;
    _scroll = _hasCaret ? follow(_scroll, caret, caret + caretWidth, width, length + caretWidth) : 0;

    // Give the label only the visible part, because the whole text could be wider than a texture can be.
    std::size_t first = _text.size(), end = 0;
    float left = length;
    for (std::size_t index = 0; index < _text.size(); ++index) {
        const Rect box = getBox(index);
        const auto [start, stop] = std::minmax({box.origin.x, box.getMaxX()});
        // Combining marks and second units of a pair belong to the character before them.
        const bool isPartOfLast = index > 0 && index == end && box.size.width == 0;
        if (!isPartOfLast && (stop <= 0 || start >= width)) continue;
        first = std::min(first, index);
        end = index + 1;
        left = std::min(left, start);
    }
    std::string utf8;
    if (first < end) StringUtils::UTF16ToUTF8(std::u16string_view(_text).substr(first, end - first), utf8);
    _label->setString(utf8);
    _label->setPosition(left, height / 2);
}

void TextLine::showRows()
{
    const float height = _contentSize.height;
    const Rect caret = getBox(_caretIndex);
    const float top = height - caret.getMaxY() + _scroll;
    _scroll = _hasCaret ? follow(_scroll, top, top + caret.size.height, height, _textSize.height) : 0;
    _label->setPosition(0, height - _textSize.height / 2 + _scroll);
}

/// Draws a bar at the bottom of each row of the range, or over the whole row if the height is 0. Parts of a row that
/// run in the opposite direction get a bar of their own.
void TextLine::mark(Node& bars, const Range& range, float height) const
{
    bars.removeAllChildren();
    for (std::size_t index = range.start; index < range.end;) {
        const Rect first = getBox(index);
        float left = first.origin.x, right = left;
        for (; index < range.end; ++index) {
            const Rect box = getBox(index);
            if (box.origin.y != first.origin.y || box.size.width * first.size.width < 0) break;
            const float end = box.origin.x + box.size.width;
            left = std::min({left, box.origin.x, end});
            right = std::max({right, box.origin.x, end});
        }
        auto* bar = LayerColor::create(Color4B::WHITE, right - left, height > 0 ? height : first.size.height);
        bar->setPosition(left, first.origin.y);
        bars.addChild(bar);
    }
}

void TextLine::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    std::optional<BoxClip> clip;
    Size seen = _contentSize;
    if (_rowWidth > 0 && _scroll == 0) seen.height += _font.size;   // marks above the letters of the first row
    if (_boxes.empty()) clip.emplace(renderer, _globalZOrder, transform, seen);
    Node::visitContent(renderer, transform, transformUpdated);
}

}
