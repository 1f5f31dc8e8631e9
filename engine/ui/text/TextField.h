#pragma once

#include "engine/ui/text/Paragraph.h"
#include "engine/ui/text/UICCTextField.h"

namespace cc::ui {

/// A text field. A tap opens the keyboard. The text is a single line, or wraps and scrolls if the field has a size of
/// its own.
class TextField : public Paragraph {
public:
    using EventType = UICCTextField::EventType;
    using EventCallback = Callback<void(Ref* textField, EventType)>;

    static TextField* create() { return createWithInit<TextField>(); }
    static TextField* create(const std::string& placeholder, const std::string& fontName, int fontSize);
    TextField();
    std::string getDescription() const override { return "TextField"; }

    void setString(const std::string& text) override;   // cuts the text at the maximum length; sends no event
    void setText(const std::string& text) { setString(text); }
    const std::string& getStringValue() const { return _field->getString(); }
    void setPlaceHolder(const std::string& text);
    const std::string& getPlaceHolder() const { return _field->getPlaceHolder(); }
    void setMaxLengthEnabled(bool enabled) { _field->setMaxLengthEnabled(enabled); }
    bool isMaxLengthEnabled() const { return _field->isMaxLengthEnabled(); }
    void setMaxLength(int length);   // in characters; needs setMaxLengthEnabled(true)
    int getMaxLength() const { return _field->getMaxLength(); }
    void setPasswordEnabled(bool enabled);
    bool isPasswordEnabled() const { return _field->isPasswordEnabled(); }
    void setPasswordStyleText(const std::string& text);
    const std::string& getPasswordStyleText() const { return _settings.passwordStyleText; }

    void attachWithIME();                                          // opens the keyboard
    virtual void didNotSelectSelf() { _field->detachWithIME(); }   // closes the keyboard
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }
    // Events of this frame, which the listener gets in the next one.
    void setAttachWithIME(bool happened) { _field->setHappened(EventType::ATTACH_WITH_IME, happened); }
    bool getAttachWithIME() const { return _field->hasHappened(EventType::ATTACH_WITH_IME); }
    void setDetachWithIME(bool happened) { _field->setHappened(EventType::DETACH_WITH_IME, happened); }
    bool getDetachWithIME() const { return _field->hasHappened(EventType::DETACH_WITH_IME); }
    void setInsertText(bool happened) { _field->setHappened(EventType::INSERT_TEXT, happened); }
    bool getInsertText() const { return _field->hasHappened(EventType::INSERT_TEXT); }
    void setDeleteBackward(bool happened) { _field->setHappened(EventType::DELETE_BACKWARD, happened); }
    bool getDeleteBackward() const { return _field->hasHappened(EventType::DELETE_BACKWARD); }

    // ---- touch area, which can be larger than the field
    /// The size of the touch area. It has the same anchor point as the field.
    void setTouchSize(const Size& size) { _settings.touchSize = size; }
    const Size& getTouchSize() const { return _settings.touchSize; }
    /// Whether the field takes touches in its touch area instead of its own box.
    void setTouchAreaEnabled(bool enabled) { _settings.touchAreaEnabled = enabled; }
    bool hitTest(const Vec2& worldPoint) const override;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onEnter() override;

protected:
    /// Always uses a system font, because font files may lack characters that the player types.
    void showFont(const TextFont& font) override { _label->setSystemFont(font.name, font.size); }
    Vec2 getLabelScale() const override { return {1, 1}; }
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    void sendEvents(float);
    /// False if a parent is hidden. The field itself may be hidden, because some games let it blink or draw its text
    /// themselves.
    bool canBeUsed() const { return isEnabled() && hasVisibleParents(*this); }

    UICCTextField* const _field;   // the same object as _label
    bool _wasUsable = false;       // in the last frame, or when the keyboard was opened
    bool _wasComposing = false;    // in the last frame
    /// Copied by clone().
    struct Settings {
        std::string passwordStyleText;   // as the game gave it; the label ignores invalid ones
        Size touchSize;
        bool touchAreaEnabled = false;
        EventCallback callback;
    };
    Settings _settings;
};

}
