#include "engine/ui/scroll/Scroller.h"

#include "engine/event/Touch.h"

namespace cc::ui {

namespace {

const Scroller* findScroller(const Widget* widget)
{
    const Widget* above = widget->getWidgetParent();
    while (above && !dynamic_cast<const Scroller*>(above)) above = above->getWidgetParent();
    return static_cast<const Scroller*>(above);
}

}

bool Scroller::hasLeftPress(const Widget& sender, const Vec2& worldPoint) const
{
    return !sender.getTouchFollower() && getDistance(worldPoint - sender.getTouchStartPos()) > pressDistance;
}

void Scroller::followIfAlong(Widget& sender, const Vec2& worldPoint)
{
    if (hasLeftPress(sender, worldPoint) && goesAlong(worldPoint - sender.getTouchStartPos()))
        sender.handOverTouch(this);
}

void Scroller::checkChildInfo(int state, Widget* sender, const Vec2& worldPoint)
{
    if (TouchEventType(state) == TouchEventType::MOVED) followIfAlong(*sender, worldPoint);
    Layout::checkChildInfo(state, sender, worldPoint);
    interceptTouchEvent(TouchEventType(state), sender, worldPoint);
}

void Scroller::interceptTouchEvent(TouchEventType state, Widget* sender, const Vec2& worldPoint)
{
    if (state == TouchEventType::BEGAN) {
        _pressed = sender;
        if (getWayToGo() > pressDistance) sender->handOverTouch(this);
        handlePressLogic(worldPoint);
        return;
    }
    if (sender != _pressed) return;
    if (state != TouchEventType::MOVED) {
        _pressed = nullptr;
        handleReleaseLogic(worldPoint);
        return;
    }
    if (hasLeftPress(*sender, worldPoint) && findScroller(sender) == this) sender->handOverTouch(this);
    const Widget* follower = sender->getTouchFollower();
    if (follower == this || (!follower && sender == this)) handleMoveLogic(worldPoint);
}

bool Scroller::onTouchBegan(Touch* touch, Event* event)
{
    const bool isMine = Layout::onTouchBegan(touch, event);
    if (_touchHit) Scroller::interceptTouchEvent(TouchEventType::BEGAN, this, _touchStartPos);
    return isMine;
}

void Scroller::onTouchMoved(Touch* touch, Event* event)
{
    followIfAlong(*this, touch->getLocation());
    Layout::onTouchMoved(touch, event);
    Scroller::interceptTouchEvent(TouchEventType::MOVED, this, _touchMovePos);
}

void Scroller::onTouchEnded(Touch* touch, Event* event)
{
    Layout::onTouchEnded(touch, event);
    Scroller::interceptTouchEvent(TouchEventType::ENDED, this, _touchEndPos);
}

void Scroller::onTouchCancelled(Touch* touch, Event* event)
{
    Layout::onTouchCancelled(touch, event);
    Scroller::interceptTouchEvent(TouchEventType::CANCELED, this, touch->getLocation());
}

void Scroller::onEnter()
{
    Layout::onEnter();
    schedule(selector(&Scroller::tick));   // apart from `update`, which is the scripts'
}

void Scroller::onExit()
{
    if (const Widget* pressed = std::exchange(_pressed, nullptr)) handleReleaseLogic(pressed->getTouchMovePos());
    Layout::onExit();
}

void Scroller::tick(float delta)
{
    const RefPtr keep(this);   // handlers may remove it
    advance(delta);
}

}
