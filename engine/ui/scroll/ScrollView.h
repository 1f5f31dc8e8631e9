#pragma once

#include "engine/scene/event/Momentum.h"
#include "engine/ui/scroll/ScrollAnimation.h"
#include "engine/ui/scroll/Scroller.h"

#include <array>

namespace cc::ui {

class InnerContainer;

/// Shows a part of its content, which players and scripts can scroll. The children are in an inner container. All
/// functions about children and layout apply to that container.
class ScrollView : public Scroller {
public:
    enum class Direction { NONE, VERTICAL, HORIZONTAL, BOTH };
    enum class EventType {
        SCROLL_TO_TOP,
        SCROLL_TO_BOTTOM,
        SCROLL_TO_LEFT,
        SCROLL_TO_RIGHT,
        SCROLLING,
        BOUNCE_TOP,
        BOUNCE_BOTTOM,
        BOUNCE_LEFT,
        BOUNCE_RIGHT
    };
    using EventCallback = Callback<void(Ref* scrollView, EventType)>;

    static ScrollView* create() { return createWithInit<ScrollView>(); }
    ScrollView();
    ~ScrollView() override;
    std::string getDescription() const override { return "ScrollView"; }

    Layout* getInnerContainer() const;
    /// A size smaller than that of the view is enlarged to it.
    void setInnerContainerSize(const Size& size);
    const Size& getInnerContainerSize() const { return getInnerContainer()->getSize(); }
    /// The size that was set for the content. In a list, the real size depends on the rows.
    Size getGivenContentSize() const { return fillView(_settings.contentSize); }
    virtual void setDirection(Direction direction) { _settings.direction = direction; }
    Direction getDirection() const { return _settings.direction; }
    /// Whether the player can drag the content past its ends. It bounces back when the finger is lifted.
    void setBounceEnabled(bool enabled) { _settings.bounces = enabled; }
    bool isBounceEnabled() const { return _settings.bounces; }
    /// Whether the content goes on moving after the finger was lifted.
    void setInertiaScrollEnabled(bool enabled) { _settings.hasInertia = enabled; }
    bool isInertiaScrollEnabled() const { return _settings.hasInertia; }
    /// The x coordinate in the view where the right end of the content stops. When the view gets another size, this is
    /// the right edge again.
    void setRightBoundary(float x) { _rightBoundary = x; }
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }

    // ---- scrolling to a position
    /// Scrolls to a position between the top (0) and the bottom (100). If `attenuated`, the movement slows down at the
    /// end.
    void scrollToPercentVertical(float percent, float seconds, bool attenuated);
    /// Scrolls to a position between the left end (0) and the right end (100).
    void scrollToPercentHorizontal(float percent, float seconds, bool attenuated);
    /// Only for views that scroll in both directions. The same applies to the functions for corners, such as
    /// scrollToTopLeft.
    void scrollToPercentBothDirection(const Vec2& percent, float seconds, bool attenuated);
    void scrollToTop(float seconds, bool attenuated) { scrollToPercentVertical(0, seconds, attenuated); }
    void scrollToBottom(float seconds, bool attenuated) { scrollToPercentVertical(100, seconds, attenuated); }
    void scrollToLeft(float seconds, bool attenuated) { scrollToPercentHorizontal(0, seconds, attenuated); }
    void scrollToRight(float seconds, bool attenuated) { scrollToPercentHorizontal(100, seconds, attenuated); }
    void scrollToTopLeft(float seconds, bool attenuated) { scrollToPercentBothDirection({0, 0}, seconds, attenuated); }
    void scrollToTopRight(float seconds, bool attenuated)
    {
        scrollToPercentBothDirection({100, 0}, seconds, attenuated);
    }
    void scrollToBottomLeft(float seconds, bool attenuated)
    {
        scrollToPercentBothDirection({0, 100}, seconds, attenuated);
    }
    void scrollToBottomRight(float seconds, bool attenuated)
    {
        scrollToPercentBothDirection({100, 100}, seconds, attenuated);
    }

    // ---- the same without a movement and without events
    void jumpToPercentVertical(float percent) { scrollToPercentVertical(percent, 0, false); }
    void jumpToPercentHorizontal(float percent) { scrollToPercentHorizontal(percent, 0, false); }
    void jumpToPercentBothDirection(const Vec2& percent) { scrollToPercentBothDirection(percent, 0, false); }
    void jumpToTop() { jumpToPercentVertical(0); }
    void jumpToBottom() { jumpToPercentVertical(100); }
    void jumpToLeft() { jumpToPercentHorizontal(0); }
    void jumpToRight() { jumpToPercentHorizontal(100); }
    void jumpToTopLeft() { jumpToPercentBothDirection({0, 0}); }
    void jumpToTopRight() { jumpToPercentBothDirection({100, 0}); }
    void jumpToBottomLeft() { jumpToPercentBothDirection({0, 100}); }
    void jumpToBottomRight() { jumpToPercentBothDirection({100, 100}); }

    // ---- children and layout of the inner container
    using Scroller::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void reorderChild(Node* child, int localZOrder) override;
    const Vector<Node*>& getChildren() const override;
    std::ptrdiff_t getChildrenCount() const override { return getChildren().size(); }
    Node* getChildByTag(int tag) const override;
    void setLayoutType(Type type) override;
    Type getLayoutType() const override;
    void setSize(const Size& size) override;

protected:
    friend class InnerContainer;

    bool isDrawing() const { return _isDrawing; }
    virtual void onChildRemoved(Node*) {}   // called when a child was removed from the inner container
    virtual void updateContentSize() {}     // called before a script scrolls to a position
    /// Delays events until the next frame, because their handlers could change the scene graph while it is visited.
    void holdEvents(bool hold) { _holdsEvents = hold; }

    bool isDecelerating() const override;
    bool canScrollAlong(const Vec2& offset) const override;
    void handlePressLogic(const Vec2& worldPoint) override;
    void handleMoveLogic(const Vec2& worldPoint) override;
    void handleReleaseLogic(const Vec2& worldPoint) override;
    void advance(float delta) override;
    void onSizeChanged() override;
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;
    void resizeContent(const Size& size);

    const RefPtr<InnerContainer> _innerContainer;

private:
    struct Axis;
    static const std::array<Axis, 2> axes;
    /// A movement of the content along one axis, without a touch.
    struct Motion : ScrollAnimation {
        enum class Kind { COMMAND, INERTIA, BOUNCE } kind = Kind::COMMAND;
        EventType arrival{};   // the event that a bounce sends at its end
    };

    Size fillView(const Size& size) const;   // at least as large as the view
    bool movesAlong(std::size_t axis) const;
    float getLowEnd(std::size_t axis) const;
    Vec2 getCorner() const;
    void setCorner(const Vec2& corner);
    void stop();
    void scrollTo(const Vec2& corner, float seconds, bool slowsDown);
    void jumpTo(const Vec2& corner);
    void adaptMotion(std::size_t axis);
    void moveTo(Vec2 corner);
    float stopAtEnds(std::size_t axis, float from, float to);
    bool bounce(std::size_t axis);
    void send(EventType event);

    /// Copied by clone().
    struct Settings {
        Direction direction = Direction::VERTICAL;
        bool bounces = false, hasInertia = true;
        Size contentSize;
        EventCallback callback;
    };

    Settings _settings;
    float _rightBoundary = 0;
    bool _holdsEvents = false;
    bool _isResizing = false;   // resizeContent is sending events
    std::vector<EventType> _heldEvents;

    /// By axis: whether a touch or a motion has moved the content here. Then it bounces back if it is past an end.
    std::array<bool, 2> _mayBounce{};
    std::array<Motion, 2> _motions;
    /// The number of scrolls, jumps and presses. If it changes during an event, a handler has given a new command.
    unsigned _commands = 0;
    bool _isDrawing = false;
    bool _wasDragged = false;   // the content has moved since the press
    Vec2 _lastPoint;            // of the touch, in the view
    Momentum _momentum{1 / 60.0f};
};

}
