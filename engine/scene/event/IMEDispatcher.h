#pragma once

#include "engine/base/Permanent.h"
#include "engine/math/Geometry.h"
#include "platform/Platform.h"

#include <string>
#include <string_view>
#include <vector>

namespace cc {

/// Where the on-screen keyboard is before and after it moves, in design units.
struct IMEKeyboardNotificationInfo {
    Rect begin, end;
    float duration = 0;   // in seconds
};

/// Receives typed text while it is attached. It is registered at the dispatcher as long as it exists.
class IMEDelegate {
public:
    IMEDelegate();
    IMEDelegate(const IMEDelegate&) : IMEDelegate() {}
    IMEDelegate& operator=(const IMEDelegate&) { return *this; }
    virtual ~IMEDelegate();

    virtual bool attachWithIME();
    virtual bool detachWithIME();
    virtual const std::string& getContentText() const;

protected:
    friend class IMEDispatcher;

    virtual bool canAttachWithIME() { return false; }
    virtual void didAttachWithIME() {}
    virtual bool canDetachWithIME() { return false; }
    virtual void didDetachWithIME() {}
    virtual void insertText(std::string_view) {}
    virtual void deleteBackward() {}
    virtual void composeText(std::string_view) {}   // still being composed by an input method; may be empty
    virtual void editText(platform::TextKey, bool /*byWord*/, bool /*selecting*/) {}
    /// Called for a touch at this point of the scene while it is attached. Returns whether the point is in the text.
    virtual bool isTouchedWhileTyping(const Vec2&) { return false; }

    // These reach every delegate, attached or not.
    virtual void keyboardWillShow(const IMEKeyboardNotificationInfo&) {}
    virtual void keyboardDidShow(const IMEKeyboardNotificationInfo&) {}
    virtual void keyboardWillHide(const IMEKeyboardNotificationInfo&) {}
    virtual void keyboardDidHide(const IMEKeyboardNotificationInfo&) {}
};

/// Sends typed text to the attached delegate. There is at most one.
class IMEDispatcher : public Permanent<IMEDispatcher> {
public:
    static IMEDispatcher* sharedDispatcher() { return getInstance(); }

    void addDelegate(IMEDelegate* delegate);
    void removeDelegate(IMEDelegate* delegate);   // detaches it without calling it
    bool attachDelegateWithIME(IMEDelegate* delegate);
    bool detachDelegateWithIME(IMEDelegate* delegate);

    void dispatchInsertText(std::string_view text);
    void dispatchDeleteBackward();
    void dispatchComposeText(std::string_view text);
    void dispatchEditText(platform::TextKey key, bool byWord, bool selecting);
    bool dispatchTouchWhileTyping(const Vec2& point);
    /// Whether the touch that is being sent to the listeners has closed the keyboard.
    bool hasTouchEndedTyping() const { return _hasTouchEndedTyping; }
    void forgetTouch() { _hasTouchEndedTyping = false; }
    void dispatchKeyboardWillShow(const IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardDidShow(const IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardWillHide(const IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardDidHide(const IMEKeyboardNotificationInfo& info);

private:
    using Notification = void (IMEDelegate::*)(const IMEKeyboardNotificationInfo&);
    void notifyAll(Notification notification, const IMEKeyboardNotificationInfo& info);
    bool isRegistered(const IMEDelegate* delegate) const;

    std::vector<IMEDelegate*> _delegates;   // the latest one last
    IMEDelegate* _attached = nullptr;
    IMEDelegate* _next = nullptr;   // will be attached when the previous one has been detached
    bool _hasTouchEndedTyping = false;
};

}
