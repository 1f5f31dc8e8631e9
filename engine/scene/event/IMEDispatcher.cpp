#include "engine/scene/event/IMEDispatcher.h"

#include "engine/base/StringUtils.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace cc {

IMEDelegate::IMEDelegate() { IMEDispatcher::sharedDispatcher()->addDelegate(this); }

IMEDelegate::~IMEDelegate() { IMEDispatcher::sharedDispatcher()->removeDelegate(this); }

bool IMEDelegate::attachWithIME() { return IMEDispatcher::sharedDispatcher()->attachDelegateWithIME(this); }

bool IMEDelegate::detachWithIME() { return IMEDispatcher::sharedDispatcher()->detachDelegateWithIME(this); }

const std::string& IMEDelegate::getContentText() const { return STD_STRING_EMPTY; }

void IMEDispatcher::addDelegate(IMEDelegate* delegate)
{
    if (delegate && !isRegistered(delegate)) _delegates.push_back(delegate);
}

void IMEDispatcher::removeDelegate(IMEDelegate* delegate)
{
    if (delegate == _attached) _attached = nullptr;
    if (delegate == _next) _next = nullptr;
    std::erase(_delegates, delegate);
}

bool IMEDispatcher::attachDelegateWithIME(IMEDelegate* delegate)
{
    if (!isRegistered(delegate)) return false;
    if (_attached && !_attached->canDetachWithIME()) return false;
    // Each of these calls may destroy the delegate and still return true.
    if (!isRegistered(delegate) || !delegate->canAttachWithIME() || !isRegistered(delegate)) return false;

    _next = delegate;
    auto* previous = std::exchange(_attached, nullptr);
    if (previous) previous->didDetachWithIME();
    const bool isStillNext = delegate == _next;
    _next = nullptr;
    if (!isStillNext || _attached) return false;   // a handler has detached it, or attached another one
    _attached = delegate;
    delegate->didAttachWithIME();
    return true;
}

bool IMEDispatcher::detachDelegateWithIME(IMEDelegate* delegate)
{
    if (delegate == _next) _next = nullptr;
    if (!delegate || delegate != _attached || !delegate->canDetachWithIME()) return false;
    _attached = nullptr;
    delegate->didDetachWithIME();
    return true;
}

void IMEDispatcher::dispatchInsertText(std::string_view text)
{
    if (_attached && !text.empty()) _attached->insertText(text);
}

void IMEDispatcher::dispatchDeleteBackward()
{
    if (_attached) _attached->deleteBackward();
}

void IMEDispatcher::dispatchComposeText(std::string_view text)
{
    if (_attached) _attached->composeText(text);
}

void IMEDispatcher::dispatchEditText(platform::TextKey key, bool byWord, bool selecting)
{
    if (_attached) _attached->editText(key, byWord, selecting);
}

bool IMEDispatcher::dispatchTouchWhileTyping(const Vec2& point)
{
    const bool wasTyped = _attached;
    const bool isInText = wasTyped && _attached->isTouchedWhileTyping(point);
    _hasTouchEndedTyping = wasTyped && !_attached;
    return isInText;
}

void IMEDispatcher::dispatchKeyboardWillShow(const IMEKeyboardNotificationInfo& info)
{
    notifyAll(&IMEDelegate::keyboardWillShow, info);
}

void IMEDispatcher::dispatchKeyboardDidShow(const IMEKeyboardNotificationInfo& info)
{
    notifyAll(&IMEDelegate::keyboardDidShow, info);
}

void IMEDispatcher::dispatchKeyboardWillHide(const IMEKeyboardNotificationInfo& info)
{
    notifyAll(&IMEDelegate::keyboardWillHide, info);
}

void IMEDispatcher::dispatchKeyboardDidHide(const IMEKeyboardNotificationInfo& info)
{
    notifyAll(&IMEDelegate::keyboardDidHide, info);
}

void IMEDispatcher::notifyAll(Notification notification, const IMEKeyboardNotificationInfo& info)
{
    const auto delegates = _delegates;   // a copy, since they may change it
    for (auto* delegate : delegates | std::views::reverse)
        if (isRegistered(delegate)) (delegate->*notification)(info);
}

bool IMEDispatcher::isRegistered(const IMEDelegate* delegate) const { return std::ranges::count(_delegates, delegate); }

}
