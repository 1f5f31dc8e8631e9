#pragma once

#include "engine/2d/drawing/ClippingArea.h"
#include "engine/2d/node/Layer.h"
#include "engine/action/ActionTween.h"
#include "engine/event/Momentum.h"
#include "engine/event/Touch.h"
#include "engine/event/TouchTarget.h"

namespace cc::extension {

/// A window onto a container that a finger moves. After a flick it glides on, and beyond its edges it springs back. The
/// content size is that of the container, and other children go into it. What lies below it gets the same touches, and so
/// does it get those of the buttons in it.
class ScrollView : public Layer, public ActionTweenDelegate, public ClippingArea, public TouchTarget {
public:
    enum class Direction { HORIZONTAL, VERTICAL, BOTH };
    using Watcher = std::function<void(ScrollView*)>;

    ScrollView();
    ~ScrollView() override;
    static ScrollView* create() { return createWithInit<ScrollView>(); }
    static ScrollView* create(const Size& viewSize, Node* container = nullptr);
    bool init() override { return initWithViewSize({200, 200}); }
    virtual bool initWithViewSize(const Size& viewSize, Node* container = nullptr);

    void setViewSize(const Size& size);
    const Size& getViewSize() const { return _contentSize; }
    void setContainer(Node* container);   // the one before is removed; null changes nothing
    Node* getContainer() const { return _container; }
    virtual void setDirection(Direction direction) { _direction = direction; }
    Direction getDirection() const { return _direction; }
    void setBounceable(bool bounceable) { _bounceable = bounceable; }
    bool isBounceable() const { return _bounceable; }
    void setClippingToBounds(bool clipping) { _clippingToBounds = clipping; }
    bool isClippingToBounds() const { return _clippingToBounds; }

    // ---- where the container is. Without bouncing, an offset that is not animated is kept within the limits.
    void setContentOffset(const Vec2& offset, bool animated = false);
    void setContentOffsetInDuration(const Vec2& offset, float seconds);
    Vec2 getContentOffset() const { return _container->getPosition(); }
    Vec2 minContainerOffset() const;
    Vec2 maxContainerOffset() const { return Vec2::ZERO; }
    void updateInset() {}                         // has nothing to do: the limits follow the sizes by themselves
    bool isNodeVisible(const Node* node) const;   // of the nodes in the container

    // ---- its scale
    void setZoomScale(float scale);
    /// Only to 1. For others, scale getContainer(): the limits follow.
    void setZoomScale(float scale, bool animated) { setZoomScaleInDuration(scale, animated ? animationSeconds : 0); }
    void setZoomScaleInDuration(float scale, float seconds);
    float getZoomScale() const { return _container->getScale(); }
    void updateTweenAction(float value, const std::string&) override { setZoomScale(value); }

    // ---- who hears of it. A watcher that moves the view is not told of that.
    Watcher onScroll, onZoom;

    // ---- the fingers: the one that sets off moves the container. What lies below gets them too. Two on a map, which
    // scrolls both ways, only tell `onZoom`: scripts may scale it by them.
    void setTouchEnabled(bool enabled);
    bool isDragging() const { return _dragging; }
    bool isTouchMoved() const { return _touchMoved; }
    bool isTouchedBy(Touch* touch) override;
    bool scrolls() const override { return true; }
    bool isDecelerating() const override { return _isDecelerating && !isMap(); }
    void clearPressed(Touch* touch) override { lift(touch, false); }
    bool onTouchBegan(Touch* touch, Event* event) override;
    bool onTouchClaimedInside(Touch* touch, const Node& claimant, bool mayScroll) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

    // ---- as a node
    using Node::pause;
    using Node::resume;
    void pause(Ref*);   // the container and its children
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
    void cleanup() override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    virtual void didScroll() { tell(onScroll, _tellsScroll); }
    Vec2 getRestPlace(const Vec2& offset) const;   // the nearest offset at which the content fills the view
    /// For adding and removing its children, whose handlers may give the view another container.
    RefPtr<Node> holdContainer() const { return _container; }
    virtual void letGo(const Vec2& speed);   // no finger holds it any more
    bool isInView(Touch* touch) const;
    bool isHeldBy(Touch* touch) const { return _touches.contains(touch); }

private:
    static constexpr float animationSeconds = 0.15f;

    void tell(const Watcher& watcher, bool& isTelling);
    bool isMap() const { return _direction == Direction::BOTH; }
    bool scrollsAlong(float Vec2::*axis) const;
    Vec2 getPull(Vec2 way, float beyondEdges) const;
    void slideTo(const Vec2& offset, float seconds, bool fillsView);
    void moveTo(Vec2 offset);
    void moveBy(const Vec2& step);
    void place(const Vec2& offset);
    void stopMoving();
    void hold(Touch* touch);
    Vec2 getWay(Touch* touch) const;
    bool isTap(Touch* touch) const;
    bool goesAlong(Touch* touch) const;
    void startScrolling(Touch* touch);
    void drag(Touch* touch);
    void lift(Touch* touch, bool glides);
    void glide(float delta);
    void springBack();
    bool isSliding() const;   // to an animated offset
    void followSlide(float delta);
    void didZoom(float before);
    float getDistanceOfTouches() const;

    RefPtr<Node> _container;
    Direction _direction = Direction::BOTH;
    bool _bounceable = true, _clippingToBounds = true;
    bool _dragging = false, _touchMoved = false;
    bool _wasStopped = false;   // a finger has caught it while it moved
    bool _tellsScroll = false, _tellsZoom = false;
    Vector<Touch*> _touches;
    Vec2 _touchPoint;         // of one finger, or between two
    float _touchLength = 0;   // between two, as seen in the container; 0 without them
    Momentum _momentum{1};    // in frames
    Vec2 _speed;              // in points a frame
    Vec2 _lostStep;
    bool _isDecelerating = false;
};

}
