#pragma once

#include "platform/Platform.h"

#include <optional>
#include <string>
#include <string_view>

namespace cc {

/// Edits a line of text. It knows the caret, the selection, and the text that an input method is still composing.
/// Indices count UTF-16 units, and are always at the start of a character, which may have several units.
class TextEditor {
public:
    std::u16string getText() const;      // with the composed text, unless that is only spelling (see isSpelling)
    void setText(std::u16string text);   // moves the caret to the end if the text differs
    void setMaxLength(std::size_t units) { _maxLength = units; }
    /// Limits the number of characters instead. Of a text that is too long, insert() then takes as many as fit.
    void setMaxCharacters(std::size_t characters)
    {
        _maxLength = characters;
        _countsCharacters = true;
    }

    // ---- the caret and the selection
    std::size_t getCaret() const { return _caret; }
    std::size_t getSelectionStart() const { return std::min(_caret, _anchor); }
    std::size_t getSelectionEnd() const { return std::max(_caret, _anchor); }
    std::u16string getSelection() const { return _text.substr(getSelectionStart(), getSelectionLength()); }
    void moveTo(std::size_t index, bool selecting);

    // ---- the visible text: with the composed text, and with the mask in place of each character, unless the mask is 0
    struct Range {
        std::size_t start = 0, end = 0;
    };
    struct View {
        std::u16string text;
        std::size_t caret;
        Range selected, composed;
    };
    void setMask(char16_t mask) { _mask = mask; }   // masked text can't be copied
    View getView() const;
    void moveToVisible(std::size_t index, bool selecting);   // an index in the visible text

    // ---- editing; these return whether the text has changed
    /// Replaces the selection. A text that doesn't fit is refused as a whole. Composed text is cut instead, because it
    /// may be all that the player has typed.
    bool insert(std::u16string_view text);
    bool press(platform::TextKey key, bool byWord, bool selecting);
    static std::u16string getClipboard();   // as a single line

    /// Shows the text that an input method is composing, as far as it fits, in place of the selection. The next call
    /// replaces it, and an empty text removes it. Spelling is visible, but not part of getText().
    bool compose(std::u16string_view text);
    /// Whether the text is only spelling. Chinese is typed in Latin letters first, with more letters than it has
    /// characters in the end. A script that corrects or limits the text would remove these letters too early.
    static bool isSpelling(std::u16string_view composed);

    bool isComposing() const { return !_composed.empty(); }

    /// Takes the composed text from the input method, which would otherwise send it to the next field. The caller has
    /// to insert the result.
    std::string endComposing() const;

private:
    std::size_t getSelectionLength() const { return getSelectionEnd() - getSelectionStart(); }
    std::u16string getVisibleText() const;
    std::u16string_view cutToFit(std::u16string_view text) const;
    std::size_t step(std::size_t index, int direction, bool byWord) const;
    bool erase(int direction, bool byWord);
    bool copySelection() const;

    std::u16string _text, _composed;
    std::optional<std::u16string> _textBefore;   // result of getText() while the composed text is only spelling
    std::size_t _caret = 0, _anchor = 0;
    std::size_t _maxLength = std::u16string::npos;
    bool _countsCharacters = false;
    char16_t _mask = 0;
};

}
