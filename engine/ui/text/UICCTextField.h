#pragma once

#include "engine/text/TextFieldTTF.h"

#include <array>

namespace cc::ui {

/// The label of a TextField. It can limit the number of characters, and show another character in place of each to hide
/// a password.
class UICCTextField : public TextFieldTTF {
public:
    enum class EventType { ATTACH_WITH_IME, DETACH_WITH_IME, INSERT_TEXT, DELETE_BACKWARD };

    static UICCTextField* create(const std::string& placeholder, const std::string& fontName, float fontSize);
    void copyText(const Label& model) override;

    void setMaxLengthEnabled(bool enabled);
    bool isMaxLengthEnabled() const { return _settings.maxLengthEnabled; }
    void setMaxLength(int length);
    int getMaxLength() const { return _settings.maxLength; }
    void setPasswordEnabled(bool enabled) { setMask(enabled ? _settings.passwordStyle : ""); }
    bool isPasswordEnabled() const { return isSecureTextEntry(); }
    void setPasswordStyleText(const std::string& text);       // a printable ASCII character; ignores others
    std::string_view cutToFit(std::string_view text) const;   // cuts the text at the maximum length

    // Events that the TextField hasn't sent yet.
    void setHappened(EventType event, bool happened) { _settings.happened[int(event)] = happened; }
    bool hasHappened(EventType event) const { return _settings.happened[int(event)]; }

protected:
    void didAttachWithIME() override;
    void didDetachWithIME() override;
    bool isTouchedWhileTyping(const Vec2& point) override;   // any other touch closes the keyboard
    void insertText(std::string_view text) override;
    void composeText(std::string_view text) override;
    void editText(platform::TextKey key, bool byWord, bool selecting) override;

private:
    void limitTyping();

    /// Copied by copyText.
    struct Settings {
        bool maxLengthEnabled = false;
        int maxLength = 0;
        std::string passwordStyle = "*";
        std::array<bool, 4> happened{};
    };
    Settings _settings;
};

}
