#pragma once

#include "engine/base/Callback.h"
#include "engine/controls/ControlButton.h"
#include "engine/scene/event/IMEDispatcher.h"
#include "engine/text/TextEditor.h"
#include "engine/text/TextLine.h"

namespace cc::extension {

/// A line of text that the player can edit after a tap on it. It is also a button, with a background for each state.
class EditBox : public ControlButton, public IMEDelegate {
public:
    enum class InputMode { ANY, EMAIL_ADDRESS, NUMERIC, PHONE_NUMBER, URL, DECIMAL, SINGLE_LINE };
    enum class InputFlag { PASSWORD, SENSITIVE, CAPITAL_WORDS, CAPITAL_SENTENCES, CAPITAL_LETTERS };

    // Only the normal background is required.
    static EditBox* create(const Size& size, Scale9Sprite* normalBackground, Scale9Sprite* pressedBackground = nullptr,
        Scale9Sprite* disabledBackground = nullptr);
    virtual bool initWithSizeAndBackgroundSprite(const Size& size, Scale9Sprite* background);

    // ---- the text
    void setText(const std::string& text);   // sends no event
    std::string getText() const;
    void setPlaceHolder(const std::string& text);   // shown while there is no text
    const std::string& getPlaceHolder() const { return _placeHolder; }
    void setMaxLength(int length);   // of typed text, in characters; 0 for no limit
    int getMaxLength() const { return _maxLength; }

    // ---- how it looks. The placeholder has the same font.
    void setFont(const std::string& name, int size);
    void setFontName(const std::string& name);   // has no effect before the size is set; use setFont
    void setFontSize(int size);                  // has no effect before the name is set; use setFont
    void setFontColor(const Color3B& color);
    void setPlaceholderFontColor(const Color3B& color);

    // ---- typing
    /// In the modes for numbers, the player can't type letters. `setText` can still set any text.
    void setInputMode(InputMode mode) { _inputMode = mode; }
    void setInputFlag(InputFlag flag);   // 0 can't be undone
    void openKeyboard();
    void closeKeyboard();
    bool isEditing() const { return _isEditing; }
    /// Gets "began", then "changed" after each change, and at last "ended" and "return".
    Callback<void(std::string_view event, EditBox*)> onEvent;

    void setContentSize(const Size& size) override;
    void onExit() override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;

protected:
    bool isTappableBy(const Touch* touch) const override { return isPressedBy(touch); }
    void movePress(Touch* touch) override;
    void endPress(Touch* touch) override;

    bool canAttachWithIME() override { return _running && _line; }
    void didAttachWithIME() override;
    bool canDetachWithIME() override { return true; }
    void didDetachWithIME() override;
    void insertText(std::string_view text) override;
    void deleteBackward() override { editText(platform::TextKey::eraseLeft, false, false); }
    void composeText(std::string_view text) override;
    void editText(platform::TextKey key, bool byWord, bool selecting) override;
    bool isTouchedWhileTyping(const Vec2& point) override;
    void keyboardWillShow(const IMEKeyboardNotificationInfo& info) override;
    void keyboardWillHide(const IMEKeyboardNotificationInfo& info) override;

private:
    void useFont(const TextFont& font);
    void showText();
    void changed(bool hasChanged);
    bool canBeTyped(std::u16string_view text) const;
    std::u16string withCapitals(std::u16string typed) const;
    void moveCaretTo(Touch* touch, bool selecting);
    void closeIfUnusable(float delta);

    TextEditor _editor;
    RefPtr<TextLine> _line, _hint;
    std::string _placeHolder, _fontName;
    int _fontSize = -1;   // none
    int _maxLength = 0;
    InputMode _inputMode = InputMode::ANY;
    InputFlag _capitals = InputFlag::SENSITIVE;   // none
    bool _isEditing = false;
};

}
