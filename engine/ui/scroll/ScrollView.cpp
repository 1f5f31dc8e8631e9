#include "engine/ui/scroll/ScrollView.h"

#include "engine/base/ScopedFlag.h"
#include "engine/ui/scroll/InnerContainer.h"

#include <cmath>

namespace cc::ui {

namespace {

constexpr float bounceSeconds = 0.2f;
constexpr float minDragSeconds = 0.016f;    // there is no inertia after a shorter drag
constexpr float maxSpeed = 1000;            // in points per second
constexpr float deceleration = 1000;        // in points per second squared
constexpr float maxOverscroll = 1 / 3.0f;   // the limit past each end, as a fraction of the view
constexpr float shiftTolerance = 0.1f;      // in points; in a long list, rounding errors of floats are that large

}

/// Along each axis, the lower left corner of the content moves between a low end, which is negative, and 0.
struct ScrollView::Axis {
    float Vec2::*coordinate;
    float Size::*length;
    EventType reachedLow, reachedHigh, bouncedLow, bouncedHigh;
};
using E = ScrollView::EventType;
constexpr std::array<ScrollView::Axis, 2> ScrollView::axes{{
    {&Vec2::x, &Size::width, E::SCROLL_TO_RIGHT, E::SCROLL_TO_LEFT, E::BOUNCE_RIGHT, E::BOUNCE_LEFT},
    {&Vec2::y, &Size::height, E::SCROLL_TO_TOP, E::SCROLL_TO_BOTTOM, E::BOUNCE_TOP, E::BOUNCE_BOTTOM},
}};

ScrollView::ScrollView() : _innerContainer(makeRef<InnerContainer>(this))
{
    Scroller::addChild(_innerContainer, 1, 1);
    setClippingEnabled(true);
}

ScrollView::~ScrollView() { _innerContainer->detachFromView(); }

void ScrollView::copySpecialProperties(const Widget& model)
{
    Scroller::copySpecialProperties(model);
    auto& view = static_cast<const ScrollView&>(model);
    _innerContainer->setLayoutType(view.getLayoutType());
    _innerContainer->setSize(view.getInnerContainerSize());
    _settings = view._settings;
}

// ---- content

Layout* ScrollView::getInnerContainer() const { return _innerContainer; }

void ScrollView::addChild(Node* child, int localZOrder, int tag) { _innerContainer->addChild(child, localZOrder, tag); }

void ScrollView::removeChild(Node* child, bool cleanup)
{
    if (_protectedChildren.contains(child)) removeProtectedChild(child, cleanup);
    else _innerContainer->removeChild(child, cleanup);
}

void ScrollView::removeAllChildrenWithCleanup(bool cleanup) { _innerContainer->removeAllChildrenWithCleanup(cleanup); }

void ScrollView::reorderChild(Node* child, int localZOrder)
{
    if (child->getParent() == _innerContainer) _innerContainer->reorderChild(child, localZOrder);
    else Scroller::reorderChild(child, localZOrder);
}

const Vector<Node*>& ScrollView::getChildren() const { return _innerContainer->getChildren(); }

Node* ScrollView::getChildByTag(int tag) const { return _innerContainer->getChildByTag(tag); }

void ScrollView::setLayoutType(Type type) { _innerContainer->setLayoutType(type); }

Layout::Type ScrollView::getLayoutType() const { return _innerContainer->getLayoutType(); }

void ScrollView::setSize(const Size& size)
{
    // If the view had its content size until now, empty content has grown to that. It never shrinks with the view.
    const bool hasGrown = !hasCustomSize() && getInnerContainerSize() == getGivenContentSize();
    if (hasGrown && getSize() != size) _innerContainer->setSize(_settings.contentSize);
    Scroller::setSize(size);
}

void ScrollView::onSizeChanged()
{
    Scroller::onSizeChanged();
    _rightBoundary = getSize().width;
    _innerContainer->setSize(fillView(getInnerContainerSize()));
    setCorner({0, getLowEnd(1)});
}

void ScrollView::setInnerContainerSize(const Size& size)
{
    _settings.contentSize = size;
    resizeContent(size);
}

Size ScrollView::fillView(const Size& size) const
{
    // Returns the view's size for NaN.
    return {std::max(getSize().width, size.width), std::max(getSize().height, size.height)};
}

void ScrollView::resizeContent(const Size& size)
{
    const Size& view = getSize();
    const Size newSize = fillView(size);
    const Size growth = newSize - getInnerContainerSize();
    _innerContainer->setSize(newSize);

    // The top of the content keeps its position. The left side does so too, unless the right end is in the view: then
    // the right end keeps its position.
    const bool showsRightEnd = _innerContainer->getRightInParent() <= view.width;
    const bool moves = movesAlong(1) || (movesAlong(0) && showsRightEnd);
    if (moves) {
        // A handler may set another size again. Its events are delayed, so this can't go on for ever.
        const ScopedFlag isResizing(_isResizing);
        const bool wasHolding = _holdsEvents;
        _holdsEvents |= isResizing.wasSet();
        moveTo(getCorner() - Vec2(showsRightEnd ? growth.width : 0, growth.height));
        _holdsEvents = wasHolding;
    }

    // Leave no gap between the content and the edges of the view.
    const Vec2 corner = getCorner();
    const Size hidden = view - getInnerContainerSize();
    setCorner({std::min(std::max(hidden.width, corner.x), 0.0f), std::min(std::max(hidden.height, corner.y), 0.0f)});
}

void ScrollView::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    _isDrawing = true;
    Scroller::visitContent(renderer, transform, transformUpdated);
    _isDrawing = false;
}

// ---- position of the content

bool ScrollView::movesAlong(std::size_t axis) const
{
    return _settings.direction == Direction::BOTH ||
           _settings.direction == (axis == 0 ? Direction::HORIZONTAL : Direction::VERTICAL);
}

float ScrollView::getLowEnd(std::size_t axis) const
{
    const float edge = axis == 0 ? _rightBoundary : getSize().height;
    return std::min(edge - getInnerContainerSize().*axes[axis].length, 0.0f);
}

Vec2 ScrollView::getCorner() const
{
    return {_innerContainer->getLeftInParent(), _innerContainer->getBottomInParent()};
}

void ScrollView::setCorner(const Vec2& corner)
{
    const Vec2& anchor = _innerContainer->getAnchorPoint();
    const auto [width, height] = getInnerContainerSize();
    _innerContainer->setPosition({corner.x + anchor.x * width, corner.y + anchor.y * height});
}

// ---- scrolling by scripts

void ScrollView::scrollToPercentVertical(float percent, float seconds, bool attenuated)
{
    updateContentSize();
    const float top = getSize().height - getInnerContainerSize().height;
    scrollTo({getCorner().x, top * (1 - percent / 100)}, seconds, attenuated);
}

void ScrollView::scrollToPercentHorizontal(float percent, float seconds, bool attenuated)
{
    updateContentSize();
    const float right = getSize().width - getInnerContainerSize().width;
    scrollTo({right * percent / 100, getCorner().y}, seconds, attenuated);
}

void ScrollView::scrollToPercentBothDirection(const Vec2& percent, float seconds, bool attenuated)
{
    if (_settings.direction != Direction::BOTH) return;
    updateContentSize();
    const Size hidden = getSize() - getInnerContainerSize();
    scrollTo({hidden.width * percent.x / 100, hidden.height * (1 - percent.y / 100)}, seconds, attenuated);
}

void ScrollView::stop()
{
    ++_commands;
    _motions = {};
    _momentum.start(getPressSeconds());
}

void ScrollView::scrollTo(const Vec2& corner, float seconds, bool slowsDown)
{
    // Scripts may pass 0 / 0, for example for the first row of an empty list.
    if (!std::isfinite(corner.x) || !std::isfinite(corner.y)) return;
    if (!(seconds > 0)) return jumpTo(corner);
    stop();
    for (std::size_t i = 0; i < axes.size(); ++i) {
        const float from = getCorner().*axes[i].coordinate, to = corner.*axes[i].coordinate;
        if (movesAlong(i) && from != to) _motions[i] = {{from, to, seconds, slowsDown}};
    }
}

void ScrollView::jumpTo(const Vec2& corner)
{
    stop();
    for (std::size_t i = 0; i < axes.size(); ++i)
        if (corner.*axes[i].coordinate != getCorner().*axes[i].coordinate) _mayBounce[i] = false;
    const Size hidden = getSize() - getInnerContainerSize();
    const auto notBeyond = [](float end, float position) { return position > 0 ? position : std::max(position, end); };
    setCorner({notBeyond(hidden.width, corner.x), notBeyond(hidden.height, corner.y)});
}

// ---- scrolling with a touch

bool ScrollView::isDecelerating() const
{
    return std::ranges::any_of(_motions, [](const Motion& motion) {
        return motion.kind == Motion::Kind::INERTIA && std::fabs(motion.to - motion.getPosition()) > pressDistance;
    });
}

bool ScrollView::canScrollAlong(const Vec2& offset) const
{
    const std::size_t axis = std::fabs(offset.x) > std::fabs(offset.y) ? 0 : 1;
    return movesAlong(axis) && (_settings.bounces || getLowEnd(axis) < 0);
}

void ScrollView::handlePressLogic(const Vec2& worldPoint)
{
    stop();
    _wasDragged = false;
    _lastPoint = convertToNodeSpace(worldPoint);
    _momentum.start(0);
}

void ScrollView::handleMoveLogic(const Vec2& worldPoint)
{
    const Vec2 point = convertToNodeSpace(worldPoint), before = getCorner();
    const Vec2 step = point - _lastPoint;
    _lastPoint = point;
    _mayBounce = {true, true};
    if (_settings.direction != Direction::NONE) moveTo(before + step);
    _wasDragged |= getCorner() != before;
    _momentum.move(step, getPressSeconds());
}

void ScrollView::handleReleaseLogic(const Vec2&)
{
    Vec2 velocity = _momentum.getSpeed(getPressSeconds());
    for (std::size_t i = 0; i < axes.size(); ++i)   // no inertia if a script or a bounce moves the content
        if (!movesAlong(i) || _motions[i].isRunning() || bounce(i)) velocity.*axes[i].coordinate = 0;
    if (!_settings.hasInertia || !_wasDragged || getPressSeconds() <= minDragSeconds || velocity == Vec2::ZERO) return;

    const float speed = std::min(velocity.length(), maxSpeed);
    const Vec2 offset = velocity * (speed * speed / (2 * deceleration) / velocity.length());
    for (std::size_t i = 0; i < axes.size(); ++i) {
        const float from = getCorner().*axes[i].coordinate, distance = offset.*axes[i].coordinate;
        if (distance != 0) _motions[i] = {{from, from + distance, speed / deceleration, true}, Motion::Kind::INERTIA};
    }
}

// ---- movement in each frame

void ScrollView::advance(float delta)
{
    for (const EventType event : std::exchange(_heldEvents, {})) send(event);

    const auto before = _motions;
    Vec2 corner = getCorner();
    bool scrolls = false, bounces = false;
    for (std::size_t i = 0; i < axes.size(); ++i) {
        if (!_motions[i].isRunning()) continue;
        adaptMotion(i);
        corner.*axes[i].coordinate = _motions[i].advance(delta);
        if (_motions[i].kind == Motion::Kind::BOUNCE) bounces = true;
        else scrolls = true;
    }
    const unsigned commands = _commands;
    if (scrolls) moveTo(corner);
    else if (bounces) setCorner(corner);
    for (std::size_t i = 0; i < axes.size() && commands == _commands; ++i) {
        if (!before[i].isRunning() || _motions[i].isRunning()) continue;   // this motion hasn't ended in this frame
        _mayBounce[i] = before[i].kind != Motion::Kind::BOUNCE;
        if (!_mayBounce[i]) send(before[i].arrival);
    }
    for (std::size_t i = 0; i < axes.size(); ++i)
        if (_mayBounce[i] && !_motions[i].isRunning() && !isHeld()) _mayBounce[i] = bounce(i);
}

/// Adapts a motion to content that has grown or was moved since the last frame, so that the motion continues from the
/// current position.
void ScrollView::adaptMotion(std::size_t i)
{
    Motion& motion = _motions[i];
    const float position = getCorner().*axes[i].coordinate, shift = position - motion.getPosition();
    if (std::fabs(shift) < shiftTolerance) return;
    if (motion.slowsDown) {   // keeps its speed
        motion.from += shift;
        motion.to += shift;
        return;
    }
    motion.from = position;   // keeps its destination
    motion.seconds -= motion.elapsed;
    motion.elapsed = 0;
    if (motion.kind == Motion::Kind::BOUNCE) motion.to = std::clamp(position, getLowEnd(i), 0.0f);
}

/// Sends the event before the move. If a handler scrolls or jumps, only that applies. If a handler just shifts the
/// content, for example by adding rows, the move is added to the shift.
void ScrollView::moveTo(Vec2 corner)
{
    const unsigned commands = _commands;
    const Vec2 before = getCorner();
    send(EventType::SCROLLING);
    if (commands != _commands) return;
    const Vec2 from = getCorner();
    corner += from - before;
    for (std::size_t i = 0; i < axes.size(); ++i) {
        auto coordinate = axes[i].coordinate;
        corner.*coordinate = movesAlong(i) ? stopAtEnds(i, from.*coordinate, corner.*coordinate) : from.*coordinate;
    }
    if (commands == _commands) setCorner(corner + (getCorner() - from));
}

/// Limits a move to the ends of the content, or to a little past them if the content can bounce. At the limit, stops
/// the motion and sends an event.
float ScrollView::stopAtEnds(std::size_t i, float from, float to)
{
    if (_motions[i].kind == Motion::Kind::BOUNCE && _motions[i].isRunning()) return to;
    const float view = getSize().*axes[i].length, content = getInnerContainerSize().*axes[i].length;
    const float high = _settings.bounces ? view * maxOverscroll : 0;
    const float low = _settings.bounces ? view - content - high : getLowEnd(i);

    // With a single scroll direction, the event is also sent if the content already was at the end.
    const bool isBoth = _settings.direction == Direction::BOTH;
    const bool isBelow = to <= low && (to < from || !isBoth), isAbove = to >= high && (to > from || !isBoth);
    if ((isBelow && to < from) || (isAbove && to > from)) _motions[i].seconds = 0;
    const bool isVertical = i == 1;   // events are sent in the order bottom, top, and right, left
    if (isAbove && isVertical) send(axes[i].reachedHigh);
    if (isBelow) send(axes[i].reachedLow);
    if (isAbove && !isVertical) send(axes[i].reachedHigh);
    return isBelow ? low : isAbove ? high : to;
}

/// If the content is past an end, starts to move it back there and returns true.
bool ScrollView::bounce(std::size_t i)
{
    const Axis& axis = axes[i];
    const float from = getCorner().*axis.coordinate, low = getLowEnd(i);
    if (!_settings.bounces || !movesAlong(i) || (from >= low && from <= 0)) return false;
    const bool isBelow = from < low;
    _motions[i] = {
        {from, isBelow ? low : 0, bounceSeconds}, Motion::Kind::BOUNCE, isBelow ? axis.bouncedLow : axis.bouncedHigh};
    send(isBelow ? axis.reachedLow : axis.reachedHigh);
    return true;
}

void ScrollView::send(EventType event)
{
    if (!_settings.callback) return;
    if (!_holdsEvents) _settings.callback(this, event);
    else if (!std::ranges::count(_heldEvents, event)) _heldEvents.push_back(event);
}

}
