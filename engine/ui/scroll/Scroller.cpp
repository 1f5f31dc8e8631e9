#include "engine/ui/scroll/Scroller.h"

#include "engine/scene/director/Device.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/ui/Button.h"

namespace cc::ui {

bool Scroller::takeFromParent(Widget& widget) const
{
    if (isWithin(&widget)) return false;
    widget.removeFromParentAndCleanup(false);
    return !widget.getParent() && !isWithin(&widget);   // its handlers may have moved it elsewhere
}

void Scroller::setTouchEnabled(bool enabled)
{
    _settings.scrollingDisabled = !enabled;
    Layout::setTouchEnabled(enabled);
}

void Scroller::copySpecialProperties(const Widget& model)
{
    Layout::copySpecialProperties(model);
    _settings = static_cast<const Scroller&>(model)._settings;
}

// ---- touches on widgets in the container

/// For scripts that pass on the touches of a plain node, or turn a mouse wheel into touches. Real touches have priority.
void Scroller::scrollByScript(TouchEventType type, const Vec2& worldPoint)
{
    const bool begins = type == TouchEventType::BEGAN;
    if (begins) startClock();
    if (_settings.scrollingDisabled || !_touches.empty() || !(begins || _isHeldByScript)) return;
    _isHeldByScript = begins || type == TouchEventType::MOVED;
    if (begins) handlePressLogic(worldPoint);
    else if (_isHeldByScript) handleMoveLogic(worldPoint);
    else handleReleaseLogic(worldPoint);
}

/// For scripts that scroll faster than the touch moves, or when it presses an arrow. Once a script has passed on a
/// position that isn't that of the touch, all later positions of the touch are the script's own.
void Scroller::steerByScript(const Vec2& from, const Vec2& to, Touch* touch)
{
    if (_settings.scrollingDisabled || (!_isHeldByScript && to == touch->getLocation())) return;
    follow(touch);
    if (!_isHeldByScript) {
        _isHeldByScript = true;
        handlePressLogic(from);
    }
    handleMoveLogic(to);
}

void Scroller::onTouchInside(TouchEventType type, Widget& sender, Touch* touch)
{
    if (!sender.reportsTo(*this)) dropPress(touch);   // a script passes it on, so don't follow it twice
    const bool isInnermost = isInnermostFor(sender) && !sender.onlyScrolls(touch);
    if (type == TouchEventType::BEGAN) startClock();
    if (type == TouchEventType::MOVED) startScrollingIfMoved(sender, touch);
    Layout::onTouchInside(type, sender, touch);
    if (isInnermost) return interceptTouchEvent(type, sender, touch);

    // An outer container doesn't react when the touch begins, but only once it scrolls with the touch. Otherwise, a tap
    // in a list could turn the page around the list.
    if (type != TouchEventType::BEGAN) track(type, sender, touch);
}

/// Widgets in the container report their touches themselves. A touch on any other node presses the container, but
/// scripts get no events for it, and the container scrolls only after the touch has moved far enough.
bool Scroller::onTouchClaimedInside(Touch* touch, const Node& claimant, bool mayScroll)
{
    const auto* widget = dynamic_cast<const Widget*>(&claimant);
    if (widget && widget->reportsTo(*this) && !isDecelerating()) return false;
    if (mayScroll) return startPress(touch, Purpose::FOLLOW);
    if (!isDecelerating()) return false;
    handlePressLogic(touch->getLocation());
    handleReleaseLogic(touch->getLocation());
    return false;
}

bool Scroller::isInnermostFor(const Widget& sender) const
{
    const Widget* above = sender.getWidgetParent();
    while (above && !dynamic_cast<const Scroller*>(above)) above = above->getWidgetParent();
    // True also if `sender` is in no container, because scripts can pass on the touches of any widget.
    return !above || above == this;
}

void Scroller::interceptTouchEvent(TouchEventType type, Widget& sender, Touch* touch)
{
    // No container scrolls in this direction, but after some distance the touch isn't a tap any more. For buttons this
    // distance is longer, because thumbs slip.
    const Vec2 offset = touch->getLocation() - touch->getStartLocation();
    const float distance = std::max(getDistance({offset.x, 0}), getDistance({0, offset.y}));
    if (type == TouchEventType::MOVED && hasMovedTooFar(sender, touch, distance, dynamic_cast<const Button*>(&sender)))
        startScrolling(sender, touch, true);
    track(type, sender, touch);
}

// ---- touches on the container itself

/// A touch that stops the inertia doesn't tap the container, but may still scroll a container around this one.
bool Scroller::onTouchBegan(Touch* touch, Event*)
{
    return startPress(touch, isDecelerating() ? Purpose::STOP : Purpose::PRESS);
}

bool Scroller::startPress(Touch* touch, Purpose purpose)
{
    if (!press(touch, purpose)) return false;
    startClock();
    if (isPressedBy(touch) && (purpose == Purpose::PRESS || isDecelerating()))
        track(TouchEventType::BEGAN, *this, touch);
    return true;
}

void Scroller::startClock()
{
    if (_touches.empty()) _pressSeconds = 0;
}

void Scroller::onTouchMoved(Touch* touch, Event* event)
{
    startScrollingIfMoved(*this, touch);
    Layout::onTouchMoved(touch, event);
    track(TouchEventType::MOVED, *this, touch);
}

void Scroller::onTouchEnded(Touch* touch, Event* event)
{
    Layout::onTouchEnded(touch, event);
    track(TouchEventType::ENDED, *this, touch);
}

void Scroller::loseTouch(Touch* touch)
{
    Layout::loseTouch(touch);
    track(TouchEventType::CANCELED, *this, touch);
}

// ---- scrolling with a touch

void Scroller::track(TouchEventType type, const Widget& sender, Touch* touch)
{
    if (type == TouchEventType::BEGAN) {
        _touches.eraseObject(touch);   // a script may send a stored event again
        if (_settings.scrollingDisabled) return;
        if (_touches.empty()) follow(touch);
        else _touches.insert(0, touch);
        return;
    }
    if (!_touches.contains(touch)) return;
    const bool isFollowed = touch == _touches.back();
    if (type == TouchEventType::MOVED) {
        const Node* list = sender.getScrollingList(touch);
        const bool isMine = list ? list == this : &sender == this && !onlyScrolls(touch);
        if (isFollowed && isMine && !_settings.scrollingDisabled && !_isHeldByScript)
            handleMoveLogic(touch->getLocation());
        return;
    }
    _touches.eraseObject(touch);
    if (!isFollowed) return;
    _isHeldByScript = false;
    if (_touches.empty()) handleReleaseLogic(touch->getLocation());
    else handlePressLogic(_touches.back()->getLocation());   // continues with that touch
}

void Scroller::follow(Touch* touch)
{
    if (!_touches.empty() && _touches.back() == touch) return;
    _touches.eraseObject(touch);
    _touches.pushBack(touch);
    _isHeldByScript = false;
    handlePressLogic(touch->getStartLocation());
}

void Scroller::startScrollingIfMoved(const Widget& sender, Touch* touch)
{
    const Vec2 offset = touch->getLocation() - touch->getStartLocation();
    if (!canScrollAlong(offset) || !hasMovedTooFar(sender, touch, getDistance(offset), false)) return;
    startScrolling(sender, touch);
    follow(touch);
}

bool Scroller::hasMovedTooFar(const Widget& sender, const Touch* touch, float distance, bool allowsSlip) const
{
    if (sender.getScrollingList(touch) || _settings.scrollingDisabled) return false;
    return distance > std::max(Device::getTapDistance(!allowsSlip), pressDistance);
}

void Scroller::startScrolling(const Widget& sender, const Touch* touch, bool isTentative)
{
    _eventDispatcher->getTouchArbiter().startScrolling(touch, *this, &sender, isTentative);
}

// ---- each frame

void Scroller::onEnter()
{
    schedule(selector(&Scroller::tick));   // not `update`, because scripts use that one
    Layout::onEnter();
}

void Scroller::tick(float delta)
{
    _pressSeconds += delta;
    for (Touch* touch : Vector(_touches))
        if (touch->isOver()) track(TouchEventType::CANCELED, *this, touch);   // scripts may pass on only moves
    advance(delta);
}

}
