// Moves the focus from widget to widget. A layout that gets the focus passes it on to one of its children. At the end
// of a row, the focus goes back to the layout, and from there to the next widget in the parent layout.

#include "engine/scene/event/EventDispatcher.h"
#include "engine/ui/layout/Layout.h"

#include <cmath>
#include <limits>

namespace cc::ui {

namespace {

using Direction = Widget::FocusDirection;

Vec2 centerOf(const Widget& widget)
{
    const auto [width, height] = widget.getSize();
    return widget.convertToWorldSpace({width / 2, height / 2});
}

bool isForward(Direction direction) { return direction == Direction::RIGHT || direction == Direction::DOWN; }

/// Whether the second point lies in this direction, seen from the first one.
bool liesTowards(Direction direction, const Vec2& from, const Vec2& to)
{
    switch (direction) {
    case Direction::LEFT: return to.x < from.x;
    case Direction::RIGHT: return to.x >= from.x;
    case Direction::UP: return to.y > from.y;
    default: return to.y < from.y;
    }
}

/// Whether the layout arranges its widgets along this direction.
bool arrangesAlong(const Layout& layout, Direction direction)
{
    const bool isVertical = direction == Direction::UP || direction == Direction::DOWN;
    return layout.getLayoutType() == (isVertical ? Layout::Type::VERTICAL : Layout::Type::HORIZONTAL);
}

bool isLinear(const Layout& layout)
{
    return layout.getLayoutType() == Layout::Type::VERTICAL || layout.getLayoutType() == Layout::Type::HORIZONTAL;
}

/// Whether this is the last widget in this direction: neither it nor any layout around it has a next sibling there.
bool isLast(const Widget& widget, Direction direction)
{
    auto* layout = dynamic_cast<const Layout*>(widget.getParent());
    if (!layout) return true;
    if (!isLinear(*layout)) return false;
    const auto& siblings = layout->getChildren();
    if (siblings.empty()) return isLast(*layout, direction);   // the widget is a protected child of the layout
    const Node* last = isForward(direction) ? siblings.back() : siblings.front();
    return (!arrangesAlong(*layout, direction) || last == &widget) && isLast(*layout, direction);
}

bool isInLoop(const Widget& widget, Direction direction)
{
    auto* layout = dynamic_cast<const Layout*>(widget.getParent());
    while (layout && !(layout->isLoopFocus() && arrangesAlong(*layout, direction)))
        layout = dynamic_cast<const Layout*>(layout->getParent());
    return layout;
}

/// Calls the function for each widget in the layout and in nested layouts that can take the focus. Leaves out the
/// layouts themselves.
void forEachWidget(const Layout& layout, const std::function<void(const Widget&)>& function)
{
    for (Node* child : layout.getChildren()) {
        auto* inner = dynamic_cast<Layout*>(child);
        auto* widget = dynamic_cast<Widget*>(child);
        if (inner) forEachWidget(*inner, function);
        else if (widget && widget->isFocusEnabled()) function(*widget);
    }
}

}

// ---- widgets

void Widget::setFocused(bool focused)
{
    _settings.focused = focused;
    if (!focused) return;
    s_focusedWidget = this;
    if (!dynamic_cast<Layout*>(this)) s_realFocusedWidget = this;
}

void Widget::requestFocus()
{
    if (this != s_focusedWidget) dispatchFocusEvent(s_focusedWidget, this);
}

Widget* Widget::getCurrentFocusedWidget(bool isWidget) { return isWidget ? s_realFocusedWidget : s_focusedWidget; }

void Widget::onFocusChange(Widget* lost, Widget* gained)
{
    if (lost) lost->setFocused(false);
    if (gained) gained->setFocused(true);
}

void Widget::dispatchFocusEvent(Widget* lost, Widget* gained)
{
    if (lost && !lost->_settings.focused) lost = s_focusedWidget;
    if (lost == gained) return;
    if (gained) gained->onFocusChange(lost, gained);
    if (lost) lost->onFocusChange(lost, gained);
    EventFocus event(lost, gained);
    (gained ? gained : lost)->getEventDispatcher()->dispatchEvent(&event);
}

Widget* Widget::findNextFocusedWidget(FocusDirection direction, Widget* current)
{
    if (Widget* next = nextFocusProvider(direction)) {
        dispatchFocusEvent(this, next);
        return next;
    }
    if (!current || (!_settings.focused && current->_settings.focusEnabled)) return current;
    if (auto* layout = dynamic_cast<Layout*>(_parent)) return layout->findNextFocusedWidget(direction, current);
    auto* outermost = dynamic_cast<Layout*>(current);
    return outermost ? outermost->findNextFocusedWidget(direction, outermost) : current;
}

// ---- layouts

Widget* Layout::findNextFocusedWidget(FocusDirection direction, Widget* current)
{
    if (isFocused()) {
        Widget* child = _settings.passFocusToChild ? passFocusToChild(direction, current) : this;
        Layout* outer = getLayoutParent();
        return outer && dynamic_cast<Layout*>(child) ? outer->findNextFocusedWidget(direction, this) : child;
    }
    if (!current || (!current->isFocused() && current->isFocusEnabled()) || !isLinear(*this)) return current;
    if (!arrangesAlong(*this, direction)) return moveFocusToParent(direction, current);
    return moveFocus(direction, current, isForward(direction) ? 1 : -1);
}

/// Whether the focus can move to this child. An empty layout can't pass it on, so it doesn't get it.
bool Layout::isFocusTarget(const Node* child) const
{
    auto* widget = dynamic_cast<const Widget*>(child);
    auto* layout = dynamic_cast<const Layout*>(child);
    return widget && widget->isFocusEnabled() &&
           (!layout || (layout->_settings.passFocusToChild && layout->hasFocusTarget()));
}

bool Layout::hasFocusTarget() const
{
    return std::ranges::any_of(getChildren(), [this](const Node* child) { return isFocusTarget(child); });
}

/// Chooses the child nearest to the widget that had the focus. If the layout lies in the opposite direction, the focus
/// has looped, so the farthest child gets it.
Widget* Layout::passFocusToChild(FocusDirection direction, Widget* current)
{
    const Widget* previous = getCurrentFocusedWidget(true);
    const Widget* first = nullptr;
    forEachWidget(*this, [&](const Widget& widget) {
        if (!first) first = &widget;
    });
    const bool isNearest = !previous || !first || liesTowards(direction, centerOf(*previous), centerOf(*first));

    const auto scoreOf = [&](Node* child) {
        float score = std::numeric_limits<float>::infinity();
        const auto measure = [&](const Widget& widget) {
            const float distance = previous ? centerOf(widget).distance(centerOf(*previous)) : 0;
            score = std::min(score, isNearest ? distance : -distance);
        };
        if (auto* layout = dynamic_cast<Layout*>(child)) forEachWidget(*layout, measure);
        else measure(static_cast<Widget&>(*child));
        return score;
    };
    Widget* best = nullptr;
    float bestScore = std::numeric_limits<float>::infinity();
    for (Node* child : getChildren()) {
        const float score = isFocusTarget(child) ? scoreOf(child) : bestScore;
        if (score >= bestScore) continue;
        best = static_cast<Widget*>(child);
        bestScore = score;
    }
    return best ? giveFocusTo(best, direction, current) : this;
}

Widget* Layout::giveFocusTo(Widget* child, FocusDirection direction, Widget* current)
{
    dispatchFocusEvent(current, child);
    auto* layout = dynamic_cast<Layout*>(child);
    return layout ? layout->findNextFocusedWidget(direction, layout) : child;
}

/// Tries each child once, beginning after the current one.
Widget* Layout::moveFocus(FocusDirection direction, Widget* current, int step)
{
    const Vector<Node*> children = getChildren();
    const auto count = children.size(), start = children.getIndex(current);
    for (std::ptrdiff_t tried = 1; tried <= count; ++tried) {
        std::ptrdiff_t i = start + step * tried;
        if (start < 0 && step < 0) i += count + 1;   // the focus comes from outside, so it starts with the last child
        const bool isBeyondEnd = i < 0 || i >= count;
        if (isBeyondEnd && !_settings.loopFocus) break;
        Node* child = children[(i + count) % count];
        if (isFocusTarget(child)) return giveFocusTo(static_cast<Widget*>(child), direction, current);
    }
    return moveFocusToParent(direction, current);
}

Widget* Layout::moveFocusToParent(FocusDirection direction, Widget* current)
{
    if (_settings.loopFocus && arrangesAlong(*this, direction)) return current;
    if (isLast(*this, direction) && !isInLoop(*this, direction)) return current;
    dispatchFocusEvent(current, this);
    return Widget::findNextFocusedWidget(direction, this);
}

}
