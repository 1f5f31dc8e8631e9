#include "engine/controls/Control.h"

#include "engine/base/ScopedFlag.h"
#include "engine/scene/node/ClippingArea.h"

namespace cc::extension {

bool Control::init()
{
    if (!Layer::init()) return false;
    setEnabled(true);
    setSelected(false);
    setHighlighted(false);
    alwaysListenToTouches();
    return true;
}

void Control::setEnabled(bool enabled)
{
    _enabled = enabled;
    _state = enabled ? State::NORMAL : State::DISABLED;
    needsLayout();
}

void Control::setSelected(bool selected)
{
    _selected = selected;
    needsLayout();
}

void Control::setHighlighted(bool highlighted)
{
    _highlighted = highlighted;
    needsLayout();
}

// ---- events

void Control::addTargetWithActionForControlEvents(Ref* target, Action action, int events)
{
    if (action) _listeners.push_back(std::make_shared<Listener>(target, std::move(action), events));
}

void Control::removeTargetWithActionForControlEvents(Ref* target, int events)
{
    for (auto& listener : _listeners)
        if (!target || listener->target == target) listener->events &= ~events;
    std::erase_if(_listeners, [](auto& listener) { return !listener->events; });
}

void Control::sendActionsForControlEvents(int events)
{
    for (int event = TOUCH_DOWN; event <= VALUE_CHANGED; event <<= 1) {
        if (!(events & event)) continue;
        for (auto& listener : std::vector(_listeners))   // a copy, since handlers may add and remove listeners
            if (listener->events & event) listener->action(this, event);
        sendScriptEvent(ControlScriptData{this, events});
    }
}

bool Control::handlesEvents(int events) const
{
    const auto* scripts = ScriptEngineManager::getInstance()->getScriptEngine();
    return (scripts && scripts->handlesEvents(*this, events)) ||
           std::ranges::any_of(_listeners, [&](auto& listener) { return listener->events & events; });
}

void Control::sendValueChanged(bool changed)
{
    if (_sendingValue && !changed) return;
    const ScopedFlag isSending(_sendingValue);
    sendActionsForControlEvents(VALUE_CHANGED);
}

// ---- touches

bool Control::isTouchInside(Touch* touch)
{
    const Vec2 point = touch->getLocation();
    return getBoundingBox().containsPoint(_parent ? _parent->convertToNodeSpace(point) : point);
}

bool Control::hasVisibleParents() const { return cc::hasVisibleParents(*this); }

bool Control::isTouchedBy(Touch* touch)
{
    return _enabled && _visible && isTouchInside(touch) && isShownAt(*this, touch->getLocation());
}

bool Control::onTouchBegan(Touch* touch, Event*)
{
    if (!isTouchedBy(touch)) return false;
    if (!_touches.contains(touch)) _touches.pushBack(touch);
    if (beginPress(touch)) return true;
    removeTouch(touch);
    return false;
}

void Control::onTouchMoved(Touch* touch, Event*)
{
    if (_touches.contains(touch)) movePress(touch);
}

void Control::onTouchEnded(Touch* touch, Event*)
{
    if (removeTouch(touch)) endPress(touch);
}

void Control::onTouchCancelled(Touch* touch, Event*)
{
    if (removeTouch(touch)) cancelPress();
}

bool Control::removeTouch(Touch* touch)
{
    const bool hasPressed = _touches.contains(touch);
    _touches.eraseObject(touch);
    return hasPressed;
}

// ---- its parts

Size Control::sizeOfBoth(const Node& a, const Node& b)
{
    const Rect first = a.getBoundingBox(), second = b.getBoundingBox();
    return {std::max(first.getMaxX(), second.getMaxX()) - std::min(first.getMinX(), second.getMinX()),
        std::max(first.getMaxY(), second.getMaxY()) - std::min(first.getMinY(), second.getMinY())};
}

void Control::setOpacityModifyRGB(bool modify)
{
    _opacityModifyRGB = modify;
    for (Node* child : _children) child->setOpacityModifyRGB(modify);
}

}
