#include "engine/ui/scroll/Scroller.h"

#include "engine/director/Device.h"
#include "engine/event/EventDispatcher.h"
#include "engine/event/Touch.h"
#include "engine/ui/Button.h"

namespace cc::ui {

bool Scroller::freeForAdoption(Widget& widget) const
{
    if (isWithin(&widget)) return false;
    widget.removeFromParentAndCleanup(false);
    return !widget.getParent() && !isWithin(&widget);   // its handlers may have had other plans
}

void Scroller::setTouchEnabled(bool enabled)
{
    _standsStill = !enabled;
    Layout::setTouchEnabled(enabled);
}

void Scroller::copySpecialProperties(const Widget& model)
{
    Layout::copySpecialProperties(model);
    _standsStill = static_cast<const Scroller&>(model)._standsStill;
}

// ---- touches of the widgets in it

void Scroller::checkChildInfo(int state, Widget* sender, const Vec2& worldPoint)
{
    const auto type = TouchEventType(state);
    const bool isNearest = isNearestTo(*sender) && !sender->isTouchBorrowed();
    if (type == TouchEventType::BEGAN) startClock();
    if (type == TouchEventType::MOVED) takeIfAlong(*sender, worldPoint);
    Layout::checkChildInfo(state, sender, worldPoint);
    if (isNearest) return interceptTouchEvent(type, sender, worldPoint);

    // An outer container stays still and silent until the finger is its own: a tap in a list is no turn of the page.
    if (type != TouchEventType::BEGAN) track(type, *sender, worldPoint);
}

/// The widgets in it tell of their touches by themselves. That of anything else counts as one of the container's own,
/// except that it stays still and silent until the finger leaves the press.
bool Scroller::followTouchWithin(Touch* touch, const Node& claimant, bool mayTake)
{
    const auto* widget = dynamic_cast<const Widget*>(&claimant);
    while (widget && widget != this) widget = widget->getWidgetParent();
    if (widget && !isGliding()) return false;
    if (mayTake) return startPress(touch, Purpose::FOLLOW);
    if (!isGliding()) return false;
    handlePressLogic(touch->getLocation());
    handleReleaseLogic(touch->getLocation());
    return false;
}

bool Scroller::isNearestTo(const Widget& sender) const
{
    const Widget* above = sender.getWidgetParent();
    while (above && !dynamic_cast<const Scroller*>(above)) above = above->getWidgetParent();
    return !above || above == this;   // scripts may pass on the touches of any widget
}

void Scroller::interceptTouchEvent(TouchEventType state, Widget* sender, const Vec2& worldPoint)
{
    // No container goes the finger's way, but at some time it is no tap any more. A button forgives a thumb that slips.
    const Vec2 way = worldPoint - sender->getTouchStartPos();
    const float across = std::max(getDistance({way.x, 0}), getDistance({0, way.y}));
    if (state == TouchEventType::MOVED && hasLeftPress(*sender, across, dynamic_cast<const Button*>(sender)))
        take(*sender, true);
    track(state, *sender, worldPoint);
}

// ---- its own touches

/// One that stops it is no tap, and may still turn the page that it lies on.
bool Scroller::onTouchBegan(Touch* touch, Event*)
{
    return startPress(touch, isGliding() ? Purpose::STOP : Purpose::PRESS);
}

bool Scroller::startPress(Touch* touch, Purpose purpose)
{
    if (!press(touch, purpose)) return false;
    startClock();
    if (isPressed() && (purpose == Purpose::PRESS || isGliding())) track(TouchEventType::BEGAN, *this, _touchStartPos);
    return true;
}

void Scroller::startClock()
{
    if (_fingers.empty()) _pressSeconds = 0;
}

void Scroller::onTouchMoved(Touch* touch, Event* event)
{
    takeIfAlong(*this, touch->getLocation());
    Layout::onTouchMoved(touch, event);
    track(TouchEventType::MOVED, *this, _touchMovePos);
}

void Scroller::onTouchEnded(Touch* touch, Event* event)
{
    Layout::onTouchEnded(touch, event);
    track(TouchEventType::ENDED, *this, _touchEndPos);
}

void Scroller::loseTouch()
{
    Layout::loseTouch();
    track(TouchEventType::CANCELED, *this, _touchMovePos);
}

// ---- following the finger

void Scroller::track(TouchEventType state, Widget& sender, const Vec2& worldPoint)
{
    const Finger finger{sender.getFinger(), worldPoint};
    if (state == TouchEventType::BEGAN) {
        std::erase(_fingers, finger);   // one whose end was lost
        if (_standsStill) return;
        if (!_fingers.empty()) return void(_fingers.insert(_fingers.begin(), finger));
        return follow(finger);
    }
    const auto known = std::ranges::find(_fingers, finger);
    if (known == _fingers.end()) return;
    const bool isFollowed = finger == _fingers.back();
    if (state == TouchEventType::MOVED) {
        *known = finger;
        const Node* taker = sender.getTaker();
        const bool isMine = taker ? taker == this : &sender == this && !isTouchBorrowed();
        if (isFollowed && isMine && !_standsStill) handleMoveLogic(worldPoint);
        return;
    }
    _fingers.erase(known);
    if (!isFollowed) return;
    if (_fingers.empty()) handleReleaseLogic(worldPoint);
    else handlePressLogic(_fingers.back().point);   // goes on from here
}

void Scroller::follow(const Finger& finger)
{
    if (!_fingers.empty() && _fingers.back() == finger) return;
    std::erase(_fingers, finger);
    _fingers.push_back(finger);
    handlePressLogic(finger.point);
}

void Scroller::takeIfAlong(Widget& sender, const Vec2& worldPoint)
{
    const Vec2 way = worldPoint - sender.getTouchStartPos();
    if (!goesAlong(way) || !hasLeftPress(sender, getDistance(way), false)) return;
    take(sender);
    follow({sender.getFinger(), sender.getTouchStartPos()});
}

bool Scroller::hasLeftPress(const Widget& sender, float distance, bool forgives) const
{
    if (sender.getTaker() || _standsStill) return false;
    return distance > std::max(Device::getTapDistance(!forgives), pressDistance);
}

void Scroller::take(const Widget& sender, bool loosely)
{
    _eventDispatcher->getFingers().take(sender.getFinger(), *this, &sender, loosely);
}

// ---- each frame

void Scroller::onEnter()
{
    schedule(selector(&Scroller::tick));   // apart from `update`, which is the scripts'
    Layout::onEnter();
}

void Scroller::tick(float delta)
{
    _pressSeconds += delta;
    advance(delta);
}

}
