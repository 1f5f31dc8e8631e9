#pragma once

#include "engine/scene/event/IMEDispatcher.h"
#include "engine/text/TextLine.h"

#include <string_view>

namespace cc {

class TextFieldTTF;

/// Is called before a text field does something, and prevents it by returning true.
class TextFieldDelegate {
public:
    virtual bool onTextFieldAttachWithIME(TextFieldTTF*) { return false; }
    virtual bool onTextFieldDetachWithIME(TextFieldTTF*) { return false; }
    virtual bool onTextFieldInsertText(TextFieldTTF*, std::string_view) { return false; }   // "\n" closes the keyboard
    virtual bool onTextFieldDeleteBackward(TextFieldTTF*, std::string_view) { return false; }
    /// Returns true if it has drawn the field itself.
    virtual bool onVisit(TextFieldTTF*, Renderer*, const Mat4&, bool) { return false; }

protected:
    ~TextFieldDelegate() = default;
};

/// A label that the player can type into. It has a caret while it is attached to the keyboard.
class TextFieldTTF : public Label, public IMEDelegate {
public:
    static TextFieldTTF* create(const std::string& placeholder, const std::string& fontName, float fontSize);
    ~TextFieldTTF() override;
    bool initWithPlaceHolder(const std::string& placeholder, const std::string& fontName, float fontSize);

    void copyText(const Label& model) override;

    bool attachWithIME() override;   // opens the keyboard
    bool detachWithIME() override;
    bool isAttached() const { return _isAttached; }
    bool isComposing() const { return _editor.isComposing(); }
    void moveCaretTo(const Vec2& worldPoint, bool selecting);
    void setDelegate(TextFieldDelegate* delegate) { _delegate = delegate; }
    TextFieldDelegate* getDelegate() const { return _delegate; }

    // ---- the typed text, also while a placeholder or masks are visible
    void setString(const std::string& text) override;
    const std::string& getString() const override { return _input.text; }
    const std::string& getContentText() const override { return _input.text; }
    std::ptrdiff_t getCharCount() const;
    virtual void setSecureTextEntry(bool secure) { setMask(secure ? "\u2022" : ""); }
    virtual bool isSecureTextEntry() const { return !_input.mask.empty(); }

    // ---- the placeholder, which is visible while the text is empty
    virtual void setPlaceHolder(const std::string& text);
    virtual const std::string& getPlaceHolder() const { return _input.placeHolder; }
    // A new colour doesn't change a placeholder that is already visible.
    virtual void setColorSpaceHolder(const Color3B& color) { setColorSpaceHolder(Color4B(color)); }
    virtual void setColorSpaceHolder(const Color4B& color) { _input.colorSpaceHolder = color; }
    virtual const Color4B& getColorSpaceHolder() const { return _input.colorSpaceHolder; }

    void updateContent() override;
    void setTextColor(const Color4B& color) override;
    void onExit() override;
    using Label::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated) override;

protected:
    bool canAttachWithIME() override;
    bool canDetachWithIME() override;
    void didAttachWithIME() override;
    void didDetachWithIME() override;
    void insertText(std::string_view text) override;
    void deleteBackward() override { editText(platform::TextKey::eraseLeft, false, false); }
    void editText(platform::TextKey key, bool byWord, bool selecting) override;
    void composeText(std::string_view text) override;
    void setMask(const std::string& mask);   // shown in place of each character; empty for no mask
    void setMaxCharacters(std::size_t characters) { _editor.setMaxCharacters(characters); }   // of the typed text

    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    bool mayInsert(std::string_view text);
    void showText();
    void placeLine();

    TextFieldDelegate* _delegate = nullptr;
    TextEditor _editor;
    RefPtr<TextLine> _line;   // shows the caret; null while no keyboard is attached
    bool _isLineDirty = true, _scrolls = false;
    bool _isAttached = false;
    /// The properties that copyText copies.
    struct Input {
        std::string text, placeHolder, mask;
        Color4B colorSpaceHolder{127, 127, 127, 255};
        Color4B colorText = Color4B::WHITE;
    };
    Input _input;
};

}
