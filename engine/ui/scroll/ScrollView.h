#pragma once

#include "engine/event/Momentum.h"
#include "engine/ui/scroll/Glide.h"
#include "engine/ui/scroll/Scroller.h"

#include <array>

namespace cc::ui {

class InnerContainer;

/// Shows a part of a larger content, which can be moved by a finger or by a script. Its children lie in an inner container:
/// all functions about children and layout are about those.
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
    using EventCallback = std::function<void(Ref* scrollView, EventType)>;

    static ScrollView* create() { return createWithInit<ScrollView>(); }
    ScrollView();
    ~ScrollView() override;
    std::string getDescription() const override { return "ScrollView"; }

    Layout* getInnerContainer() const;
    void setInnerContainerSize(const Size& size);   // at least that of the view
    const Size& getInnerContainerSize() const { return getInnerContainer()->getSize(); }
    Size getGivenContentSize() const { return fillView(_settings.contentSize); }   // a list makes its own of it
    virtual void setDirection(Direction direction) { _settings.direction = direction; }
    Direction getDirection() const { return _settings.direction; }
    void setBounceEnabled(bool enabled) { _settings.bounces = enabled; }   // is pulled past its ends, and springs back
    bool isBounceEnabled() const { return _settings.bounces; }
    void setInertiaScrollEnabled(bool enabled) { _settings.glides = enabled; }   // goes on after the finger left
    bool isInertiaScrollEnabled() const { return _settings.glides; }
    void setRightBoundary(float x) { _rightBoundary = x; }   // where its right end stops; the edge after a new size
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }

    // ---- to a part of the content: 0 percent is its top or left end. Those for both directions need both.
    void scrollToPercentVertical(float percent, float seconds, bool attenuated);   // attenuated: slows down
    void scrollToPercentHorizontal(float percent, float seconds, bool attenuated);
    void scrollToPercentBothDirection(const Vec2& percent, float seconds, bool attenuated);
    void scrollToTop(float seconds, bool attenuated) { scrollToPercentVertical(0, seconds, attenuated); }
    void scrollToBottom(float seconds, bool attenuated) { scrollToPercentVertical(100, seconds, attenuated); }
    void scrollToLeft(float seconds, bool attenuated) { scrollToPercentHorizontal(0, seconds, attenuated); }
    void scrollToRight(float seconds, bool attenuated) { scrollToPercentHorizontal(100, seconds, attenuated); }
    void scrollToTopLeft(float seconds, bool slows) { scrollToPercentBothDirection({0, 0}, seconds, slows); }
    void scrollToTopRight(float seconds, bool slows) { scrollToPercentBothDirection({100, 0}, seconds, slows); }
    void scrollToBottomLeft(float seconds, bool slows) { scrollToPercentBothDirection({0, 100}, seconds, slows); }
    void scrollToBottomRight(float seconds, bool slows) { scrollToPercentBothDirection({100, 100}, seconds, slows); }

    // ---- the same at once, and without events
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

    // ---- of the content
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

protected:
    friend class InnerContainer;

    bool isDrawing() const { return _isDrawing; }
    virtual void childLeft(Node*) {}                      // the inner container
    virtual void updateContentSize() {}                   // before it is scrolled to a place
    void holdEvents(bool hold) { _holdsEvents = hold; }   // until the next frame, while handlers would do harm

    bool isDecelerating() const override;
    bool goesAlong(const Vec2& way) const override;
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
    /// How the content moves along an axis by itself.
    struct Motion : Glide {
        enum class Kind { COMMAND, INERTIA, BOUNCE } kind = Kind::COMMAND;
        EventType arrival{};   // what a bounce reports at its end
    };

    Size fillView(const Size& size) const;   // at least as large as the view
    bool movesAlong(std::size_t axis) const;
    float getLowEnd(std::size_t axis) const;
    Vec2 getCorner() const;
    void setCorner(const Vec2& corner);
    void stop();
    void scrollTo(const Vec2& corner, float seconds, bool slowsDown);
    void jumpTo(const Vec2& corner);
    void catchUp(std::size_t axis);
    void moveTo(Vec2 corner);
    float stopAtEnds(std::size_t axis, float from, float to);
    bool bounce(std::size_t axis);
    void send(EventType event);

    /// What a copy takes over as it is.
    struct Settings {
        Direction direction = Direction::VERTICAL;
        bool bounces = false, glides = true;
        Size contentSize;
        EventCallback callback;
    };

    Settings _settings;
    float _rightBoundary = 0;
    bool _holdsEvents = false;
    bool _isResizing = false;   // and reporting it
    std::vector<EventType> _heldEvents;

    std::array<bool, 2> _isLoose{};   // a finger or a motion has brought it here: past an end, it springs back
    std::array<Motion, 2> _motions;
    unsigned _commands = 0;   // counts scrolls, jumps and presses, to notice one that a handler has given
    bool _isDrawing = false;
    bool _wasDragged = false;   // since the press
    Vec2 _lastPoint;            // of the finger, in the view
    Momentum _momentum{1 / 60.0f};
};

}
