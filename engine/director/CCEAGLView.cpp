#include "engine/director/CCEAGLView.h"

#include "engine/director/Application.h"
#include "engine/director/Director.h"
#include "engine/director/GLView.h"

#include <algorithm>

namespace cc {

CCEAGLView::CCEAGLView(platform::Surface& surface) : _surface(surface)
{
    if (!_surface.listener) takeInput();
}

CCEAGLView::~CCEAGLView()
{
    if (_surface.listener == this) _surface.listener = nullptr;
}

void CCEAGLView::doAnimationWhenKeyboardMove(float seconds, float distance)
{
    _surface.moveBy(std::max(distance, 0.0f) * _view->getScaleY(), seconds);
}

void CCEAGLView::doAnimationWhenAnotherEditBeClicked()
{
    if (_shownKeyboard) IMEDispatcher::sharedDispatcher()->dispatchKeyboardWillShow(*_shownKeyboard);
}

void CCEAGLView::touches(platform::TouchPhase phase, std::span<const platform::TouchPoint> points)
{
    using enum platform::TouchPhase;
    switch (phase) {
    case began: {
        const bool isTyping = isKeyboardShown();   // the touch may end that
        _touchesText = isTyping && !points.empty() && isInText(points[0]);
        if (!isTyping || _touchesText) _view->handleTouchesBegin(points);
        break;
    }
    case moved:
        if (!isKeyboardShown() || _touchesText) _view->handleTouchesMove(points);
        break;
    // These always arrive: the game would wait for ever for a finger that left while the keyboard was shown.
    case ended: _view->handleTouchesEnd(points); break;
    case cancelled: _view->handleTouchesCancel(points); break;
    }
}

bool CCEAGLView::isInText(const platform::TouchPoint& point) const
{
    const Vec2 place = Director::getInstance()->convertToGL(_view->toDesignUnits(point));
    return IMEDispatcher::sharedDispatcher()->dispatchTouchWhileTyping(place);
}

void CCEAGLView::insertText(std::string_view text) { IMEDispatcher::sharedDispatcher()->dispatchInsertText(text); }

void CCEAGLView::deleteBackward() { IMEDispatcher::sharedDispatcher()->dispatchDeleteBackward(); }

void CCEAGLView::composeText(std::string_view text) { IMEDispatcher::sharedDispatcher()->dispatchComposeText(text); }

void CCEAGLView::editText(platform::TextKey key, bool byWord, bool selecting)
{
    IMEDispatcher::sharedDispatcher()->dispatchEditText(key, byWord, selecting);
}

void CCEAGLView::keyboard(platform::KeyboardPhase phase, const platform::KeyboardFrame& begin,
    const platform::KeyboardFrame& end, float seconds)
{
    using enum platform::KeyboardPhase;

    // The keyboard of the scene: measured from the lower edge, and down to that of the design area where it is cut off.
    const float hidden = std::max(-_view->getViewPortRect().origin.y, 0.0f);
    auto inDesignUnits = [&](const platform::KeyboardFrame& frame) {
        const float y = getHeight() - frame.y - frame.height;
        return Rect(frame.x / _view->getScaleX(), y / _view->getScaleY(), frame.width / _view->getScaleX(),
            (frame.height + hidden) / _view->getScaleY());
    };
    const IMEKeyboardNotificationInfo info{inDesignUnits(begin), inDesignUnits(end), seconds};
    auto* dispatcher = IMEDispatcher::sharedDispatcher();
    switch (phase) {
    case willShow:
        _shownKeyboard = info;
        dispatcher->dispatchKeyboardWillShow(info);
        break;
    case didShow: dispatcher->dispatchKeyboardDidShow(info); break;
    case willHide: dispatcher->dispatchKeyboardWillHide(info); break;
    case didHide: dispatcher->dispatchKeyboardDidHide(info); break;
    }
}

void CCEAGLView::resized(int width, int height)
{
    _view->resizeFrame(width, height);
    if (auto* application = Application::getInstance()) application->applicationScreenSizeChanged(width, height);
}

}
