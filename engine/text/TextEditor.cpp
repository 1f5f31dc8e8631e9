#include "engine/text/TextEditor.h"

#include "engine/base/StringUtils.h"
#include "engine/base/Unicode.h"

#include <algorithm>
#include <utility>

namespace cc {

namespace {

/// Latin letters, also with accents and in full width, and Bopomofo, which spells Chinese in Taiwan.
constexpr std::pair<char16_t, char16_t> spellingLetters[]{{u'A', u'Z'}, {u'a', u'z'}, {0xA8, 0x2FF}, {0x1E00, 0x1EFF},
    {0x3105, 0x312F}, {0x31A0, 0x31BF}, {0xFF21, 0xFF3A}, {0xFF41, 0xFF5A}};

bool isIn(std::span<const std::pair<char16_t, char16_t>> ranges, char16_t unit)
{
    return std::ranges::any_of(ranges, [&](auto& range) { return range.first <= unit && unit <= range.second; });
}

/// Whether marks are typed one by one in the script of this letter or mark, and erased in the same way. This applies to
/// all scripts from Hebrew to Tai Tham, such as Arabic, Hindi and Thai.
bool hasKeysForMarks(char16_t unit) { return unit >= 0x591 && unit < 0x1AB0; }

bool startsCharacter(char16_t unit) { return !StringUtils::isSecondOfPair(unit); }

platform::Surface& surface() { return platform::Platform::getInstance()->surface(); }

bool isInWord(char16_t unit)
{
    const bool isPunctuation = unit < 128 && !std::isalnum(unit);
    return !isPunctuation && !StringUtils::isUnicodeSpace(unit);
}

}

std::u16string TextEditor::getText() const { return _textBefore ? *_textBefore : getVisibleText(); }

std::u16string TextEditor::getVisibleText() const
{
    std::u16string text = _text;
    text.insert(_caret, _composed);
    return text;
}

void TextEditor::setText(std::u16string text)
{
    if (text == getText()) return;   // for example from a handler that had nothing to correct
    endComposing();
    _composed.clear();
    _textBefore.reset();
    _text = std::move(text);
    _caret = _anchor = _text.size();
}

TextEditor::View TextEditor::getView() const
{
    const std::size_t end = _caret + _composed.size();
    View view{getVisibleText(), end, {getSelectionStart(), getSelectionEnd()}, {_caret, end}};
    auto& [text, caret, selected, composed] = view;
    if (_mask) {
        for (std::size_t* index : {&caret, &selected.start, &selected.end, &composed.start, &composed.end})
            *index = std::count_if(text.begin(), text.begin() + *index, startsCharacter);
        text.assign(std::ranges::count_if(text, startsCharacter), _mask);
    }
    return view;
}

void TextEditor::moveToVisible(std::size_t index, bool selecting)
{
    if (_mask) {   // a mask may stand for a character of several units
        std::size_t masks = index;
        index = 0;
        while (index < _text.size() && (masks > 0 || !startsCharacter(_text[index]))) {
            masks -= startsCharacter(_text[index]);
            ++index;
        }
    }
    moveTo(index, selecting);
}

bool TextEditor::insert(std::u16string_view text)
{
    const std::u16string before = getText();
    const bool wasComposed = !_composed.empty();
    _composed.clear();
    _textBefore.reset();
    const std::u16string_view fitting = cutToFit(text);
    if (wasComposed || fitting == text || (_countsCharacters && !fitting.empty())) {
        const std::size_t start = getSelectionStart();
        _text.replace(start, getSelectionLength(), fitting);
        _caret = _anchor = start + fitting.size();
    }
    return getText() != before;
}

std::u16string_view TextEditor::cutToFit(std::u16string_view text) const
{
    const auto counts = [this](char16_t unit) { return !_countsCharacters || startsCharacter(unit); };
    const std::size_t others = std::ranges::count_if(_text, counts) - std::ranges::count_if(getSelection(), counts);
    std::size_t remaining = _maxLength - std::min(others, _maxLength);
    const auto end = std::ranges::find_if(text, [&](char16_t unit) { return counts(unit) && remaining-- == 0; });
    std::size_t length = end - text.begin();
    while (isWithinCharacter(text, length)) --length;
    return text.substr(0, length);
}

bool TextEditor::press(platform::TextKey key, bool byWord, bool selecting)
{
    using enum platform::TextKey;
    const bool leavesSelection = !selecting && _caret != _anchor;
    switch (key) {
    case left: moveTo(leavesSelection ? getSelectionStart() : step(_caret, -1, byWord), selecting); break;
    case right: moveTo(leavesSelection ? getSelectionEnd() : step(_caret, 1, byWord), selecting); break;
    case start: moveTo(0, selecting); break;
    case end: moveTo(_text.size(), selecting); break;
    case selectAll:
        _anchor = 0;
        _caret = _text.size();
        break;
    case eraseLeft: return erase(-1, byWord);
    case eraseRight: return erase(1, byWord);
    case copy: copySelection(); break;
    case cut: return copySelection() && insert({});
    case paste: {
        const std::u16string pasted = getClipboard();
        return !pasted.empty() && insert(pasted);
    }
    default: break;
    }
    return false;
}

bool TextEditor::compose(std::u16string_view text)
{
    const std::u16string before = getText();
    const std::u16string_view fitting = cutToFit(text);
    const bool isSpelt = !fitting.empty() && isSpelling(text);
    if (!fitting.empty()) insert({});
    _composed = isSpelt ? text : fitting;
    _textBefore = isSpelt ? std::optional(before) : std::nullopt;
    return getText() != before;
}

bool TextEditor::isSpelling(std::u16string_view text)
{
    return std::ranges::any_of(text, [](char16_t unit) { return isIn(spellingLetters, unit); });
}

std::string TextEditor::endComposing() const
{
    std::string text;
    StringUtils::UTF16ToUTF8(_composed, text);
    if (!text.empty()) surface().endComposing();
    return text;
}

std::u16string TextEditor::getClipboard()
{
    std::u16string text;
    StringUtils::decodeUTF8(surface().clipboard(), text);
    std::ranges::replace_if(
        text, [](char16_t unit) { return unit == '\n' || unit == '\r'; }, u' ');
    return text;
}

bool TextEditor::copySelection() const
{
    std::string text;
    StringUtils::UTF16ToUTF8(getSelection(), text);
    if (_mask || text.empty()) return false;
    surface().setClipboard(text);
    return true;
}

bool TextEditor::erase(int direction, bool byWord)
{
    if (_caret == _anchor) {
        const bool erasesUnit = direction < 0 && !byWord && _caret > 0 && hasKeysForMarks(_text[_caret - 1]);
        _anchor = erasesUnit ? _caret - 1 : step(_caret, direction, byWord);
    }
    return insert({});
}

void TextEditor::moveTo(std::size_t index, bool selecting)
{
    _caret = std::min(index, _text.size());
    while (isWithinCharacter(_text, _caret)) --_caret;
    if (!selecting) _anchor = _caret;
}

/// The next index in this direction, or the end of the next word.
std::size_t TextEditor::step(std::size_t index, int direction, bool byWord) const
{
    const auto canGo = [&] { return direction > 0 ? index < _text.size() : index > 0; };
    const auto go = [&] {
        do index += direction;
        while (isWithinCharacter(_text, index));
    };
    const auto isBeforeWord = [&] { return isInWord(_text[direction > 0 ? index : index - 1]); };
    if (!byWord) {
        if (canGo()) go();
        return index;
    }
    while (canGo() && !isBeforeWord()) go();
    while (canGo() && isBeforeWord()) go();
    return index;
}

}
