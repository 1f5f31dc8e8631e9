#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/action/ActionTween.h"
#include "engine/scene/event/Momentum.h"
#include "engine/scene/event/Touch.h"
#include "engine/scene/event/TouchTarget.h"
#include "engine/scene/node/ClippingArea.h"
#include "engine/scene/node/Layer.h"

namespace cc::extension {

/// A view that shows a part of a larger container. A touch scrolls the container, which goes on by inertia after a
/// flick and bounces back at its edges. setContentSize and addChild apply to the container. The view doesn't swallow
/// touches: the nodes behind it get them too.
class ScrollView : public Layer, public ActionTweenDelegate, public ClippingArea, public TouchTarget {
public:
    enum class Direction { HORIZONTAL, VERTICAL, BOTH };
    using Listener = Callback<void(ScrollView*)>;

    ScrollView();
    ~ScrollView() override;
    static ScrollView* create() { return createWithInit<ScrollView>(); }
    static ScrollView* create(const Size& viewSize, Node* container = nullptr);
    bool init() override { return initWithViewSize({200, 200}); }
    virtual bool initWithViewSize(const Size& viewSize, Node* container = nullptr);

    void setViewSize(const Size& size);
    const Size& getViewSize() const { return _contentSize; }
    void setContainer(Node* container);   // removes the previous one; null is ignored
    Node* getContainer() const { return _container; }
    virtual void setDirection(Direction direction) { _direction = direction; }
    Direction getDirection() const { return _direction; }
    void setBounceable(bool bounceable) { _bounceable = bounceable; }
    bool isBounceable() const { return _bounceable; }
    void setClippingToBounds(bool clipping) { _clippingToBounds = clipping; }
    bool isClippingToBounds() const { return _clippingToBounds; }

    // ---- the position of the container, relative to the view. If the view isn't bounceable, offsets are kept within
    // the limits, except for animated ones.
    void setContentOffset(const Vec2& offset, bool animated = false);
    void setContentOffsetInDuration(const Vec2& offset, float seconds);
    Vec2 getContentOffset() const { return _container->getPosition(); }
    Vec2 minContainerOffset() const;
    Vec2 maxContainerOffset() const { return Vec2::ZERO; }
    void updateInset() {}                         // does nothing, because the scroll limits always fit the sizes
    bool isNodeVisible(const Node* node) const;   // for nodes in the container; ignores visible flags

    // ---- its scale
    void setZoomScale(float scale);
    /// Only the scale 1 is allowed. To zoom, call `setScale` of getContainer(): the scroll limits adapt to it.
    void setZoomScale(float scale, bool animated) { setZoomScaleInDuration(scale, animated ? animationSeconds : 0); }
    void setZoomScaleInDuration(float scale, float seconds);
    float getZoomScale() const { return _container->getScale(); }
    void updateTweenAction(float value, const std::string& /*key*/) override { setZoomScale(value); }

    // ---- called after the content has scrolled or zoomed, unless the same function has caused that
    Listener onScroll, onZoom;

    // ---- touches. The first one that moves far enough scrolls. In a view that scrolls in both directions, two touches
    // don't scroll, but call onZoom, so that scripts can zoom.
    void setTouchEnabled(bool enabled);
    bool isDragging() const { return _dragging; }
    bool isTouchMoved() const { return _touchMoved; }
    bool isTouchedBy(Touch* touch) override;
    bool scrolls() const override { return true; }
    bool isDecelerating() const override { return _isDecelerating && !isMap(); }
    bool onTouchBegan(Touch* touch, Event* event) override;
    bool onTouchClaimedInside(Touch* touch, const Node& claimant, bool mayScroll) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

    // ---- as a node
    using Node::pause;
    using Node::resume;
    void pause(Ref*);   // pauses the container and its children
    void resume(Ref*);
    void setContentSize(const Size& size) override;
    const Size& getContentSize() const override;
    Rect getBoundingBox() const override;
    using Layer::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void removeChild(Node* child, bool cleanup) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    bool showsChildrenAt(const Vec2& worldPoint) const override;
    void onEnter() override;
    void onExit() override;
    void cleanup() override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    virtual void didScroll() { notify(onScroll, _isInOnScroll); }
    Vec2 getRestOffset(const Vec2& offset) const;   // the nearest offset without a gap at an edge
    /// Keeps the container while its children are added and removed, because their handlers may replace the container.
    RefPtr<Node> holdContainer() const { return _container; }
    virtual void endDrag(const Vec2& velocity);   // called when the last touch on it ends; velocity in points per frame
    bool isInView(const Vec2& worldPoint) const;
    bool isHeldBy(Touch* touch) const { return _touches.contains(touch); }
    bool canScrollWith(Touch* touch) const;   // false for touches that began elsewhere, which scripts may pass on

private:
    static constexpr float animationSeconds = 0.15f;

    void notify(const Listener& listener, bool& isRunning);
    bool isMap() const { return _direction == Direction::BOTH; }
    bool scrollsAlong(float Vec2::*axis) const;
    Vec2 getScrollStep(Vec2 step, float factorBeyondEdges) const;
    void slideTo(const Vec2& offset, float seconds, bool fillsView);
    void moveTo(Vec2 offset);
    void moveBy(const Vec2& step);
    void setContainerPosition(const Vec2& offset);
    void stopMoving();
    void hold(Touch* touch);
    bool hasNewTouch() const;
    Vec2 getMovement(Touch* touch) const;
    bool isTap(Touch* touch) const;
    bool movesInScrollDirection(Touch* touch) const;
    void startScrolling(Touch* touch);
    void drag(Touch* touch);
    void releaseTouch(Touch* touch, bool hasInertia);
    void moveByInertia(float delta);
    void springBack();
    bool isSliding() const;   // whether it moves to an animated offset
    void followSlide(float delta);
    void didZoom(float before);
    float getDistanceOfTouches() const;

    RefPtr<Node> _container;
    Direction _direction = Direction::BOTH;
    bool _bounceable = true, _clippingToBounds = true;
    bool _dragging = false, _touchMoved = false;
    bool _wasStopped = false;       // the touch has stopped a movement of the content
    bool _dragStopsSlide = false;   // the content was already sliding when the touch began
    bool _isInOnScroll = false, _isInOnZoom = false;
    Vector<Touch*> _buttonTouches;   // touches that began on a button or another node in this view
    Vector<Touch*> _touches;
    Vec2 _touchPoint;         // position of the touch, or the middle between two
    float _touchLength = 0;   // distance between two touches, in the container; 0 without them
    Momentum _momentum{1};    // measures time in frames
    float _holdFrame = 0;     // the frame in which the latest of the touches began
    Vec2 _velocity;           // in points per frame
    Vec2 _roundingError;
    bool _isDecelerating = false;
};

}
