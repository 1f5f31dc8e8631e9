#include "engine/scene/director/GLView.h"

#include "engine/math/View.h"
#include "engine/renderer/gl/Target.h"
#include "engine/scene/director/Application.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/event/EventDispatcher.h"

#include <algorithm>
#include <cmath>

namespace cc {

namespace {

bool isSize(float width, float height)
{
    return std::isfinite(width) && std::isfinite(height) && width > 0 && height > 0;
}

/// Drops the fraction. A number just below an integer is rounded up, because rounding errors of the scale would cost
/// the window its last column.
int wholePixels(float pixels)
{
    const float nearest = std::round(pixels);
    return int(std::fabs(pixels - nearest) < 0.01f ? nearest : pixels);
}

GL::Target::Box toPixels(const GLViewProtocol& view, const Rect& points)
{
    const auto& [x, y] = view.getViewPortRect().origin;
    const float scaleX = view.getScaleX(), scaleY = view.getScaleY();
    return {wholePixels(points.origin.x * scaleX + x), wholePixels(points.origin.y * scaleY + y),
        wholePixels(points.size.width * scaleX), wholePixels(points.size.height * scaleY)};
}

/// The caller's list keeps the touches alive, because a listener may run a frame in which they end.
void dispatch(const Vector<Touch*>& touches, EventTouch::EventCode code)
{
    if (touches.empty()) return;
    const auto event = makeRef<EventTouch>();   // not on the stack, because scripts may keep the event
    event->setEventCode(code);
    for (Touch* touch : touches) event->addTouch(touch);
    Director::getInstance()->getEventDispatcher()->dispatchEvent(event);
    *event = EventTouch();   // the event may live longer than the touches
}

void dispatchLast(const Vector<Touch*>& touches, EventTouch::EventCode code)
{
    dispatch(touches, code);
    for (Touch* touch : touches) touch->finish();
}

}

void GLViewProtocol::setFrameSize(float width, float height)
{
    if (isSize(width, height)) _screenSize = _designResolutionSize = _sizeInSight = {width, height};
}

void GLViewProtocol::resizeFrame(float width, float height)
{
    if (!isSize(width, height)) return;
    _screenSize = {width, height};
    _scaleX = width / _sizeInSight.width;
    _scaleY = height / _sizeInSight.height;
    const float scale = std::min(_scaleX, _scaleY);
    const Size free = _screenSize - _sizeInSight * scale;
    // Bars that are thinner than a pixel would show as black lines.
    const bool needsBars = free.width >= 1 || free.height >= 1;
    if (_resolutionPolicy != ResolutionPolicy::EXACT_FIT && needsBars) _scaleX = _scaleY = scale;
    updateViewPort();
}

void GLViewProtocol::setDesignResolutionSize(float width, float height, ResolutionPolicy policy)
{
    if (!isSize(width, height)) return;
    _designResolutionSize = {width, height};
    _resolutionPolicy = policy;
    updateDesignResolutionSize();
}

Size GLViewProtocol::getVisibleSize() const
{
    if (_resolutionPolicy != ResolutionPolicy::NO_BORDER) return _designResolutionSize;
    return {std::min(_screenSize.width / _scaleX, _designResolutionSize.width),
        std::min(_screenSize.height / _scaleY, _designResolutionSize.height)};
}

Vec2 GLViewProtocol::getVisibleOrigin() const
{
    const Size hidden = _designResolutionSize - getVisibleSize();
    return {hidden.width / 2, hidden.height / 2};
}

void GLViewProtocol::setViewPortInPoints(float x, float y, float w, float h)
{
    GL::Target target = GL::getTarget();
    target.viewport = toPixels(*this, {x, y, w, h});
    GL::set(target);
}

void GLViewProtocol::setScissorInPoints(float x, float y, float w, float h)
{
    GL::Target target = GL::getTarget();
    target.scissor = toPixels(*this, {x, y, w, h});
    GL::set(target);
}

Size GLViewProtocol::getWindowSizeInPixels() const
{
    const auto box = toPixels(*this, {{}, _designResolutionSize});
    return Size(box.width, box.height);
}

bool GLViewProtocol::isScissorEnabled() const { return GL::getTarget().scissorTest; }

Rect GLViewProtocol::getScissorRect() const
{
    const auto& [x, y, width, height] = GL::getTarget().scissor;
    const Vec2& origin = _viewPortRect.origin;
    return {(x - origin.x) / _scaleX, (y - origin.y) / _scaleY, width / _scaleX, height / _scaleY};
}

void GLViewProtocol::handleTouchesBegin(TouchPoints points)
{
    if (Director::getInstance()->isToSwitchScenes()) return;   // a second tap on "Back" would go back twice
    Vector<Touch*> touches;
    for (const auto& point : points) {
        if (slotOf(point.id)) continue;
        const auto slot = std::ranges::find(_touchSlots, nullptr, [](const TouchSlot& s) { return s.touch.get(); });
        if (slot == _touchSlots.end()) break;   // more fingers than any game needs
        *slot = {point.id, Touch::create()};
        update(*slot, point);
        touches.pushBack(slot->touch);
    }
    dispatch(touches, EventTouch::EventCode::BEGAN);
}

void GLViewProtocol::handleTouchesMove(TouchPoints points)
{
    Vector<Touch*> touches;
    for (const auto& point : points) {
        TouchSlot* slot = slotOf(point.id);
        if (!slot) continue;
        update(*slot, point);
        touches.pushBack(slot->touch);
    }
    dispatch(touches, EventTouch::EventCode::MOVED);
}

void GLViewProtocol::handleTouchesOfEndOrCancel(EventTouch::EventCode code, TouchPoints points)
{
    Vector<Touch*> touches;
    for (const auto& point : points) {
        TouchSlot* slot = slotOf(point.id);
        if (!slot) continue;
        update(*slot, point);
        touches.pushBack(slot->touch);
        slot->touch = nullptr;
    }
    dispatchLast(touches, code);
}

void GLViewProtocol::cancelAllTouches()
{
    Vector<Touch*> touches;
    for (TouchSlot& slot : _touchSlots) {
        if (!slot.touch) continue;
        touches.pushBack(slot.touch);
        slot.touch = nullptr;
    }
    dispatchLast(touches, EventTouch::EventCode::CANCELLED);
}

void GLViewProtocol::updateDesignResolutionSize()
{
    Size& design = _designResolutionSize;
    if (!isSize(_screenSize.width, _screenSize.height) || !isSize(design.width, design.height)) return;

    _scaleX = _screenSize.width / design.width;
    _scaleY = _screenSize.height / design.height;
    switch (_resolutionPolicy) {
    case ResolutionPolicy::NO_BORDER: _scaleX = _scaleY = std::max(_scaleX, _scaleY); break;
    case ResolutionPolicy::SHOW_ALL: _scaleX = _scaleY = std::min(_scaleX, _scaleY); break;
    case ResolutionPolicy::FIXED_HEIGHT:
        _scaleX = _scaleY;
        design.width = std::ceil(_screenSize.width / _scaleX);
        break;
    case ResolutionPolicy::FIXED_WIDTH:
        _scaleY = _scaleX;
        design.height = std::ceil(_screenSize.height / _scaleY);
        break;
    case ResolutionPolicy::EXACT_FIT:
    case ResolutionPolicy::UNKNOWN: break;
    }
    _sizeInSight = getVisibleSize();
    updateViewPort();
}

void GLViewProtocol::updateViewPort()
{
    const Size covered{_designResolutionSize.width * _scaleX, _designResolutionSize.height * _scaleY};
    _viewPortRect = {{(_screenSize.width - covered.width) / 2, (_screenSize.height - covered.height) / 2}, covered};
    if (onDesignResolutionChanged) onDesignResolutionChanged();
}

GLViewProtocol::TouchSlot* GLViewProtocol::slotOf(std::intptr_t finger)
{
    const auto slot =
        std::ranges::find_if(_touchSlots, [&](const TouchSlot& s) { return s.touch && s.finger == finger; });
    return slot == _touchSlots.end() ? nullptr : &*slot;
}

void GLViewProtocol::update(TouchSlot& slot, const platform::TouchPoint& point)
{
    const Vec2 position = toDesignUnits(point);
    slot.touch->setTouchInfo(int(&slot - _touchSlots.data()), position.x, position.y);
}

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
    // While the keyboard on the screen is open, touches outside of the text only close it.
    const bool isCovered = isKeyboardShown() && _shownKeyboard && _shownKeyboard->end.size.height > 0;
    switch (phase) {
    case began:
        _touchesText = !points.empty() && isInText(points[0]);   // this may end the text input
        if (!isCovered || _touchesText) _view->handleTouchesBegin(points);
        IMEDispatcher::sharedDispatcher()->forgetTouch();
        break;
    case moved:
        if (!isCovered || _touchesText) _view->handleTouchesMove(points);
        break;
    // Always send these, or the game would miss the end of a touch that began before the keyboard opened.
    case ended: _view->handleTouchesEnd(points); break;
    case cancelled: _view->handleTouchesCancel(points); break;
    }
}

bool CCEAGLView::isInText(const platform::TouchPoint& point) const
{
    const Vec2 position = View::toScene(_view->toDesignUnits(point));
    return IMEDispatcher::sharedDispatcher()->dispatchTouchWhileTyping(position);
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

    // In the scene, the keyboard is measured from the lower edge. If a part of the design area is below the screen, the
    // keyboard covers that part, too.
    const float hidden = std::max(-_view->getViewPortRect().origin.y, 0.0f);
    auto inDesignUnits = [&](const platform::KeyboardFrame& frame) {
        const float y = getHeight() - frame.y - frame.height;
        return Rect(frame.x / _view->getScaleX(), y / _view->getScaleY(), frame.width / _view->getScaleX(),
            (frame.height > 0 ? frame.height + hidden : 0) / _view->getScaleY());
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

GLView* GLView::createWithEAGLView(std::unique_ptr<CCEAGLView> eaglview)
{
    return cc::create<GLView>([&](GLView& view) {
        view._eaglview = std::move(eaglview);
        view._eaglview->setGLView(&view);
        view.setFrameSize(view._eaglview->getWidth(), view._eaglview->getHeight());
        return true;
    });
}

GLView* GLView::create(const std::string& viewName)
{
    auto* platform = platform::Platform::getInstance();
    if (!platform) return nullptr;
    GLView* view = createWithEAGLView(std::make_unique<CCEAGLView>(platform->surface()));
    view->setViewName(viewName);
    return view;
}

void GLView::end()
{
    CCDirectorCaller::destroy();
    _eaglview = nullptr;
}

void GLView::swapBuffers()
{
    if (beforeSwap) beforeSwap();
    if (_eaglview) _eaglview->swapBuffers();
}

void GLView::setIMEKeyboardState(bool open)
{
    if (!_eaglview) return;
    if (open) _eaglview->becomeFirstResponder();
    else _eaglview->resignFirstResponder();
}

}
