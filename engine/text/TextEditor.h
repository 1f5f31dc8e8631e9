#pragma once

#include "platform/Platform.h"

#include <optional>
#include <string>
#include <string_view>

namespace cc {

/// A line of text that is edited: with a caret, a selection, and what an input method is still composing. Places are
/// counted in UTF-16 units and never lie within a character, however many units it has.
class TextEditor {
public:
    std::u16string getText() const;      // with what is composed, unless that is only spelt yet
    void setText(std::u16string text);   // with another text, the caret goes to its end
    void setMaxLength(std::size_t units) { _maxLength = units; }
    void setMaxCharacters(std::size_t characters)   // of which it takes as many as fit
    {
        _maxLength = characters;
        _countsCharacters = true;
    }

    // ---- the caret, and the other end of the selection
    std::size_t getCaret() const { return _caret; }
    std::size_t getSelectionStart() const { return std::min(_caret, _anchor); }
    std::size_t getSelectionEnd() const { return std::max(_caret, _anchor); }
    std::u16string getSelection() const { return _text.substr(getSelectionStart(), getSelectionLength()); }
    void moveTo(std::size_t place, bool selecting);
    static bool isWithinCharacter(std::u16string_view text, std::size_t place);

    // ---- what is seen of it: with what is composed, and with a mask for each character, unless that is 0
    struct Range {
        std::size_t start = 0, end = 0;
    };
    struct View {
        std::u16string text;
        std::size_t caret;
        Range selected, composed;
    };
    void setMask(char16_t mask) { _mask = mask; }   // what is masked can't be copied
    View getView() const;
    void moveToSeen(std::size_t place, bool selecting);   // a place in the view

    // ---- these answer whether the text has changed
    /// Puts it in the place of the selection. What would make the text too long is refused as a whole, and cut where it was
    /// composed: it may be all that the player has typed.
    bool insert(std::u16string_view text);
    bool press(platform::TextKey key, bool byWord, bool selecting);
    static std::u16string getClipboard();   // as a single line

    /// Replaces the selection, as far as it fits, and stands there until it is decided; the next one takes its place. Empty
    /// for nothing. What is spelt yet is only seen.
    bool compose(std::u16string_view text);
    /// A Chinese name is written with Latin letters first, and with more of them than it has characters in the end: what
    /// corrects or limits a text would take them away before they become the name.
    static bool isSpelling(std::u16string_view composed);

    bool isComposing() const { return !_composed.empty(); }

    /// Takes what is still composed from the input method, which would send it to the next field. To be inserted here.
    std::string endComposing() const;

private:
    std::size_t getSelectionLength() const { return getSelectionEnd() - getSelectionStart(); }
    std::u16string getSeenText() const;
    std::u16string_view cutToFit(std::u16string_view text) const;
    std::size_t step(std::size_t place, int direction, bool byWord) const;
    bool erase(int direction, bool byWord);
    bool copySelection() const;

    std::u16string _text, _composed;
    std::optional<std::u16string> _textBefore;   // while something is spelt
    std::size_t _caret = 0, _anchor = 0;
    std::size_t _maxLength = std::u16string::npos;
    bool _countsCharacters = false;
    char16_t _mask = 0;
};

}
