#include "engine/controls/ScrollView.h"

#include "engine/math/View.h"
#include "engine/renderer/BoxClip.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/director/Device.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/event/EventDispatcher.h"

#include <algorithm>
#include <cmath>

namespace cc::extension {

namespace {

constexpr float minScale = 1, maxScale = 1;
constexpr float friction = 0.95f;       // factor of the speed in each frame
constexpr float minSpeed = 1;           // in points per frame; below that, inertia ends
constexpr float maxOverscroll = 0.2f;   // how far inertia may move the content beyond an edge, as a part of the view
constexpr float resistance = 0.35f;     // factor for a touch that pulls the content beyond an edge
constexpr float tapTime = 20;           // in frames; a finger that stays longer isn't tapping a button
constexpr int slideTag = 0x51DE;

constexpr float Vec2::*axes[]{&Vec2::x, &Vec2::y};

float getFrame() { return float(Director::getInstance()->getTotalFrames()); }

}

ScrollView* ScrollView::create(const Size& viewSize, Node* container)
{
    return cc::create<ScrollView>([&](ScrollView& view) { return view.initWithViewSize(viewSize, container); });
}

ScrollView::ScrollView()
{
    setContainer(Layer::create());
    _container->setCascadeColorEnabled(true);   // the view's own flags decide
    _container->setCascadeOpacityEnabled(true);
}

ScrollView::~ScrollView() { _container->stopActionByTag(slideTag); }   // the container may outlive the view

bool ScrollView::initWithViewSize(const Size& viewSize, Node* container)
{
    setContainer(container);
    _container->setPosition(Vec2::ZERO);
    setViewSize(viewSize);
    setTouchMode(DispatchMode::ONE_BY_ONE);
    setSwallowsTouches(false);
    setTouchEnabled(true);
    return !container || container == _container;
}

void ScrollView::setViewSize(const Size& size) { Layer::setContentSize(size); }

void ScrollView::setContainer(Node* container)
{
    if (!container || container == _container) return;
    const RefPtr<Node> keep(container), before = std::exchange(_container, container);
    addChild(container);
    if (container->getParent() != this) {   // the container contains this view
        _container = before;
        return;
    }
    container->ignoreAnchorPointForPosition(false);
    container->setAnchorPoint(Vec2::ZERO);
    if (!before) return;
    before->stopActionByTag(slideTag);
    Layer::removeChild(before, true);
}

// ---- position of the container

void ScrollView::setContentOffset(const Vec2& offset, bool animated)
{
    if (animated) return setContentOffsetInDuration(offset, animationSeconds);
    stopMoving();
    _momentum.start(getFrame());   // or the content would continue to move at the end of a touch
    moveTo(offset);
}

void ScrollView::moveTo(Vec2 offset)
{
    const Vec2 min = minContainerOffset();
    if (!_bounceable)
        for (auto axis : axes) offset.*axis = std::max(std::min(offset.*axis, 0.0f), min.*axis);
    setContainerPosition(offset);
}

/// Millions of points away from 0, floats are too coarse for a small step. The rounding error is added to the next
/// step.
void ScrollView::moveBy(const Vec2& step)
{
    const Vec2 from = getContentOffset(), wanted = step + _roundingError, to = from + wanted;
    _roundingError = wanted - (to - from);
    moveTo(to);
}

/// Uses an action of the container, so that scripts can pause or stop the movement like other actions.
void ScrollView::setContentOffsetInDuration(const Vec2& offset, float seconds)
{
    _dragStopsSlide = false;
    slideTo(offset, seconds, false);
}

void ScrollView::slideTo(const Vec2& offset, float seconds, bool fillsView)
{
    stopMoving();
    if (!std::isfinite(offset.x) || !std::isfinite(offset.y)) return;
    auto* arrive = CallFunc::create([this, offset, fillsView] {
        const RefPtr keep(this);   // the action keeps only the container
        unschedule(selector(&ScrollView::followSlide));
        setContainerPosition(offset);
        // The limits may have changed during the movement.
        if (fillsView && getContentOffset() == offset) springBack();
    });
    _container->runAction(Sequence::create(MoveTo::create(seconds, offset), arrive))->setTag(slideTag);
    schedule(selector(&ScrollView::followSlide));
}

bool ScrollView::isSliding() const { return _container->getActionByTag(slideTag); }

void ScrollView::followSlide(float)
{
    if (!isSliding()) unschedule(selector(&ScrollView::followSlide));
    didScroll();
}

void ScrollView::setContainerPosition(const Vec2& offset)
{
    if (!std::isfinite(offset.x) || !std::isfinite(offset.y)) return;
    _container->setPosition(offset);
    didScroll();
}

void ScrollView::stopMoving()
{
    _container->stopActionByTag(slideTag);
    _isDecelerating = false;
    unschedule(selector(&ScrollView::followSlide));
    unschedule(selector(&ScrollView::moveByInertia));
}

Vec2 ScrollView::minContainerOffset() const
{
    const Size& size = _container->getContentSize();
    return {_contentSize.width - size.width * _container->getScaleX(),
        _contentSize.height - size.height * _container->getScaleY()};
}

/// Content that is smaller than the view rests in the upper left corner.
Vec2 ScrollView::getRestOffset(const Vec2& offset) const
{
    const Vec2 min = minContainerOffset();
    return {std::min(std::max(offset.x, min.x), 0.0f), std::max(std::min(offset.y, 0.0f), min.y)};
}

bool ScrollView::isNodeVisible(const Node* node) const
{
    const float scale = getZoomScale();
    const Rect seen(getContentOffset() * (-1 / scale), _contentSize * (1 / scale));
    return node && seen.intersectsRect(node->getBoundingBox());
}

// ---- its scale

void ScrollView::setZoomScale(float scale)
{
    const float before = getZoomScale();
    if (scale == before) return;
    _container->setScale(std::max(minScale, std::min(scale, maxScale)));   // 1 for NaN
    didZoom(before);
}

void ScrollView::didZoom(float before)
{
    const Vec2 centre = _touchLength > 0 ? _touchPoint : Vec2(_contentSize.width / 2, _contentSize.height / 2);
    const Vec2 fixed = (centre - getContentOffset()) * (1 / before);   // in the container
    notify(onZoom, _isInOnZoom);
    setContentOffset(centre - fixed * getZoomScale());
}

void ScrollView::setZoomScaleInDuration(float scale, float seconds)
{
    if (!(seconds > 0)) return setZoomScale(scale);
    if (scale != getZoomScale()) runAction(ActionTween::create(seconds, "zoomScale", getZoomScale(), scale));
}

void ScrollView::notify(const Listener& listener, bool& isRunning)
{
    if (isRunning || !listener) return;
    isRunning = true;
    listener(this);
    isRunning = false;
}

// ---- touches

void ScrollView::setTouchEnabled(bool enabled)
{
    Layer::setTouchEnabled(enabled);
    if (!enabled && !_touches.empty()) endDrag(Vec2::ZERO);
}

bool ScrollView::isInView(const Vec2& worldPoint) const
{
    return Rect(Vec2::ZERO, _contentSize).containsPoint(convertToNodeSpace(worldPoint));
}

bool ScrollView::canScrollWith(Touch* touch) const { return isHeldBy(touch) || isInView(touch->getStartLocation()); }

bool ScrollView::isTouchedBy(Touch* touch)
{
    return _visible && isInView(touch->getLocation()) && isShownAt(*this, touch->getLocation());
}

bool ScrollView::onTouchBegan(Touch* touch, Event*)
{
    if (!isTouchedBy(touch)) return false;
    if (_touches.size() < 2 && !_touchMoved) hold(touch);
    return true;
}

/// A touch on a button in this view stops its inertia, but scrolls only after it has moved. If there is nothing to
/// scroll, the view may just be the frame of a dialog, so it doesn't claim the touch.
bool ScrollView::onTouchClaimedInside(Touch* touch, const Node&, bool mayScroll)
{
    if (!isTouchedBy(touch)) return false;
    const Vec2 min = minContainerOffset();
    mayScroll &= std::ranges::any_of(axes, [&](auto axis) { return scrollsAlong(axis) && min.*axis < 0; });
    // Lists may have the direction BOTH as well, since it is the default. In a list, one finger may rest on a row while
    // another one scrolls.
    const bool isZoomable = isMap() && ((min.x < 0 && min.y < 0) || getZoomScale() != 1);
    if (_isDecelerating) {
        hold(touch);
        if (!mayScroll) releaseTouch(touch, false);
    } else if (mayScroll && isZoomable && _touches.size() < 2 && !_touchMoved) {
        hold(touch);         // it may be one of the two touches of a pinch
        _dragging = false;   // or just a tap on the button
        _buttonTouches.pushBack(touch);
    }
    return mayScroll;
}

void ScrollView::hold(Touch* touch)
{
    if (_isDecelerating) {
        stopMoving();
        _wasStopped = true;
    }
    // A finger that has rested on a button doesn't begin a pinch. The player may just hold the device with it.
    if (_touches.size() == 1 && _buttonTouches.contains(_touches[0]) && !hasNewTouch()) _touches.clear();
    if (!_touches.contains(touch)) _touches.pushBack(touch);
    _holdFrame = getFrame();
    _dragStopsSlide = isSliding();
    _dragging = _touches.size() == 1;
    _touchPoint = convertTouchToNodeSpace(_touches[0]);
    if (!_dragging) _touchPoint = (_touchPoint + convertTouchToNodeSpace(_touches[1])) * 0.5f;
    _touchLength = getDistanceOfTouches();
    _roundingError = Vec2::ZERO;
    _momentum.start(getFrame());
}

bool ScrollView::hasNewTouch() const { return getFrame() - _holdFrame < tapTime; }

void ScrollView::onTouchMoved(Touch* touch, Event*)
{
    if (!_visible || !canScrollWith(touch)) return;
    if (isHeldBy(touch) && _touches.size() == 2 && _touchLength > 0 && getDistanceOfTouches() != _touchLength) {
        _wasStopped |= isSliding();
        didZoom(getZoomScale());        // calls onZoom, in which scripts may change the scale
        if (!isHeldBy(touch)) return;   // a script has cancelled the touch
    }
    const bool isPinched = isMap() && _touchLength > 0;
    if (isPinched && isHeldBy(touch) && !isTap(touch)) startScrolling(touch);   // a touch that zooms taps nothing
    if (!isPinched && !(isHeldBy(touch) && _dragging) && !isTap(touch) && movesInScrollDirection(touch)) {
        if (!_touchMoved) {
            _touches.clear();   // drops the touches that only rest
            _touchMoved = true;
            stopMoving();
            hold(touch);
        }
        startScrolling(touch);
    }
    if (isHeldBy(touch) && _dragging) drag(touch);
}

/// In the coordinates of the container.
float ScrollView::getDistanceOfTouches() const
{
    if (_touches.size() < 2) return 0;
    return _container->convertTouchToNodeSpace(_touches[0]).distance(_container->convertTouchToNodeSpace(_touches[1]));
}

bool ScrollView::scrollsAlong(float Vec2::*axis) const
{
    return isMap() || (_direction == Direction::VERTICAL) == (axis == &Vec2::y);
}

/// The part of a touch's movement that the content follows. Beyond an edge, that is multiplied by `factorBeyondEdges`.
Vec2 ScrollView::getScrollStep(Vec2 step, float factorBeyondEdges) const
{
    const Vec2 min = minContainerOffset(), offset = getContentOffset();
    for (auto axis : axes) {
        if (!scrollsAlong(axis) || (!_bounceable && min.*axis >= 0)) step.*axis = 0;
        else if (offset.*axis < min.*axis || offset.*axis > 0) step.*axis *= factorBeyondEdges;
    }
    return step;
}

/// The distance that the touch has moved since its start, in the coordinates of the view.
Vec2 ScrollView::getMovement(Touch* touch) const
{
    return convertTouchToNodeSpace(touch) - convertToNodeSpace(touch->getStartLocation());
}

/// Also measures directions in which there is nothing to scroll: games ask isTouchMoved() whether the player has
/// swiped.
bool ScrollView::isTap(Touch* touch) const
{
    Vec2 movement = getMovement(touch);
    for (auto axis : axes)
        if (!scrollsAlong(axis)) movement.*axis = 0;
    movement = convertToWorldSpace(movement) - convertToWorldSpace(Vec2::ZERO);   // the view may be scaled
    return movement.length() < Device::getTapDistance();
}

/// Whether the touch moves mostly in the direction of scrolling. Otherwise it may swipe a row to the side.
bool ScrollView::movesInScrollDirection(Touch* touch) const
{
    const Vec2 movement = getMovement(touch), along = getScrollStep(movement, 1);
    return along.length() > movement.distance(along);
}

void ScrollView::startScrolling(Touch* touch)
{
    const Vec2 movement = getScrollStep(getMovement(touch), 1), min = minContainerOffset();
    if (movement == Vec2::ZERO) return;
    // If the content can only bounce, a page view around this view may scroll instead.
    const bool onlyBounces = (std::fabs(movement.x) > std::fabs(movement.y) ? min.x : min.y) >= 0;
    _eventDispatcher->getTouchArbiter().startScrolling(touch, *this, nullptr, onlyBounces);
}

void ScrollView::drag(Touch* touch)
{
    const Vec2 point = convertTouchToNodeSpace(touch), before = convertToNodeSpace(touch->getPreviousLocation());
    const Vec2 step = getScrollStep(point - before, resistance);
    if (!_touchMoved && !isTap(touch)) {
        _touchMoved = true;
        if (_dragStopsSlide) stopMoving();
        _touchPoint = point;   // or the content would jump
        startScrolling(touch);
    }
    if (_touchMoved) {
        const Vec2 movement = point - _touchPoint;
        _touchPoint = point;
        moveBy(getScrollStep(movement, resistance));
    }
    _momentum.move(step, getFrame());   // the speed of the touch, also if a handler has set another offset
}

void ScrollView::onTouchEnded(Touch* touch, Event*) { releaseTouch(touch, true); }

void ScrollView::onTouchCancelled(Touch* touch, Event*) { releaseTouch(touch, false); }

void ScrollView::releaseTouch(Touch* touch, bool hasInertia)
{
    if (!isHeldBy(touch)) return;
    _touches.eraseObject(touch);
    if (_touches.empty()) return endDrag(hasInertia && _touchMoved ? _momentum.getSpeed(getFrame()) : Vec2::ZERO);
    // After a tap, or while a script drags a piece with the touch, the other touch may scroll. If that one has moved,
    // only a short touch on a button was a tap. Otherwise, the touches were a pinch, and the map would jump after it.
    const bool hasTappedButton = _buttonTouches.contains(touch) && hasNewTouch();
    if (!hasInertia || (isTap(touch) && (hasTappedButton || isTap(_touches[0])))) _touchLength = 0;
}

void ScrollView::endDrag(const Vec2& velocity)
{
    _isDecelerating = (_touchMoved || _wasStopped) && !isSliding();   // a script may have started an animated movement
    _touches.clear();
    _buttonTouches.clear();
    _dragging = _touchMoved = _wasStopped = false;
    _touchLength = 0;
    _velocity = velocity;
    if (_isDecelerating) schedule(selector(&ScrollView::moveByInertia));
}

void ScrollView::moveByInertia(float)
{
    moveBy(_velocity);
    if (!_isDecelerating) return;   // a handler has stopped it
    _velocity *= friction;

    const Vec2 offset = getContentOffset(), min = minContainerOffset();
    const Vec2 overscroll = _bounceable ? Vec2(_contentSize.width, _contentSize.height) * maxOverscroll : Vec2::ZERO;
    bool bounces = false;
    for (auto axis : axes) {
        const bool isAtEnd = offset.*axis <= min.*axis - overscroll.*axis || offset.*axis >= overscroll.*axis;
        if (!isAtEnd || !scrollsAlong(axis)) continue;
        // If this axis has nothing to scroll or can't bounce, only this axis stops.
        if (_bounceable && min.*axis <= 0) bounces = true;
        else _velocity.*axis = 0;
    }
    if (!bounces && (std::fabs(_velocity.x) > minSpeed || std::fabs(_velocity.y) > minSpeed)) return;
    stopMoving();
    springBack();
}

void ScrollView::springBack()
{
    Vec2 rest = getContentOffset();
    for (auto axis : axes)
        if (scrollsAlong(axis)) rest.*axis = getRestOffset(rest).*axis;
    if (rest != getContentOffset()) slideTo(rest, animationSeconds, true);
}

// ---- as a node

void ScrollView::pause(Ref*)
{
    _container->pause();
    for (Node* child : _container->getChildren()) child->pause();
}

void ScrollView::resume(Ref*)
{
    for (Node* child : _container->getChildren()) child->resume();
    _container->resume();
}

void ScrollView::setContentSize(const Size& size) { _container->setContentSize(size); }

const Size& ScrollView::getContentSize() const { return _container->getContentSize(); }

Rect ScrollView::getBoundingBox() const
{
    return RectApplyAffineTransform({Vec2::ZERO, _contentSize}, getNodeToParentAffineTransform());
}

void ScrollView::addChild(Node* child, int localZOrder, int tag)
{
    if (child == _container) Layer::addChild(child, localZOrder, tag);
    else holdContainer()->addChild(child, localZOrder, tag);
}

void ScrollView::removeChild(Node* child, bool cleanup)
{
    if (child == _container) Layer::removeChild(child, cleanup);
    else holdContainer()->removeChild(child, cleanup);
}

void ScrollView::removeAllChildrenWithCleanup(bool cleanup) { holdContainer()->removeAllChildrenWithCleanup(cleanup); }

bool ScrollView::showsChildrenAt(const Vec2& worldPoint) const
{
    return !_clippingToBounds || Rect(Vec2::ZERO, _contentSize).containsPoint(convertToNodeSpace(worldPoint));
}

void ScrollView::onEnter()
{
    Layer::onEnter();
    // Leaving the scene may have removed this timer.
    if (_isDecelerating) schedule(selector(&ScrollView::moveByInertia));
}

void ScrollView::onExit()
{
    if (!_touches.empty()) endDrag(Vec2::ZERO);
    Layer::onExit();
}

/// This removes all actions, so an animated movement may end beyond an edge. When the view is added again, it bounces
/// back.
void ScrollView::cleanup()
{
    if (isSliding()) {
        stopMoving();
        _isDecelerating = true;
        _velocity = Vec2::ZERO;
    }
    Layer::cleanup();
}

void ScrollView::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    std::optional<BoxClip> clip;
    if (_clippingToBounds) clip.emplace(renderer, _globalZOrder, transform, _contentSize);
    Layer::visitContent(renderer, transform, transformUpdated);
}

}
