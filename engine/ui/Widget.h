#pragma once

#include "engine/2d/drawing/ClippingArea.h"
#include "engine/event/EventListener.h"
#include "engine/event/Touch.h"
#include "engine/event/TouchTarget.h"
#include "engine/ui/ProtectedNode.h"
#include "engine/ui/layout/LayoutParameter.h"

#include <functional>

namespace cc::ui {

/// Base of all widgets: it has a size and a place that may follow its parent, looks pressed or disabled, reports touches,
/// and can be copied with all that lies in it. What it shows are its own parts, beside the children that are given to it.
class Widget : public ProtectedNode, public TouchTarget {
public:
    enum class SizeType { ABSOLUTE, PERCENT };
    enum class PositionType { ABSOLUTE, PERCENT };
    enum class BrightStyle { NONE = -1, NORMAL, HIGHLIGHT };
    enum class TouchEventType { BEGAN, MOVED, ENDED, CANCELED };
    enum class FocusDirection { LEFT, RIGHT, UP, DOWN };
    enum class TextureResType { LOCAL, PLIST };   // a file, or a frame of a sheet

    static Widget* create() { return createWithInit<Widget>(); }
    Widget();
    ~Widget() override;
    std::string getDescription() const override { return "Widget"; }
    Widget* clone() const;   // with the widgets in it; other nodes are left out

    // ---- what it is known by
    void setName(const std::string& name) { _settings.name = name; }
    const std::string& getName() const { return _settings.name; }
    void setActionTag(int tag) { _settings.actionTag = tag; }   // for the animations of an editor
    int getActionTag() const { return _settings.actionTag; }
    virtual Widget* getChildByName(const std::string& name) const;
    Widget* getWidgetParent() const { return dynamic_cast<Widget*>(_parent); }

    // ---- its state
    virtual void setEnabled(bool enabled);   // a disabled one and the widgets right in it take no touches
    bool isEnabled() const { return _settings.enabled; }
    void setBright(bool bright);   // without, it shows its disabled picture, if it has one
    bool isBright() const { return _settings.bright; }
    void setBrightStyle(BrightStyle style);   // only changes how it looks
    void setHighlighted(bool highlighted);    // looks pressed; false takes away the tap
    bool isHighlighted() const { return _highlighted; }
    virtual void setFlippedX(bool flipped);
    bool isFlippedX() const { return _settings.flippedX; }
    virtual void setFlippedY(bool flipped);
    bool isFlippedY() const { return _settings.flippedY; }

    // ---- touches
    using TouchCallback = std::function<void(Ref* widget, TouchEventType)>;
    /// One at a time. Canceled also tells of a finger that was lifted elsewhere.
    void addTouchEventListener(const TouchCallback& callback) { _settings.touchCallback = callback; }
    virtual void setTouchEnabled(bool enabled);   // a new one takes touches, from what is below it too
    bool isTouchEnabled() const { return _settings.touchEnabled; }
    bool acceptsTouches() const override { return _settings.enabled && isReachable(); }
    bool reportsPosition() const override { return true; }
    void clearPressed(Touch* touch) override;
    // With several touches, these are the positions of the one that was reported last.
    const Vec2& getTouchStartPos() const { return _touchStartPos; }
    const Vec2& getTouchMovePos() const { return _touchMovePos; }
    const Vec2& getTouchEndPos() const { return _touchEndPos; }
    virtual bool hitTest(const Vec2& worldPoint) const;
    bool clippingParentAreaContainPoint(const Vec2& worldPoint) const;
    bool isTouchedBy(Touch* touch) override;
    virtual bool onTouchBegan(Touch* touch, Event*) { return press(touch); }
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);
    /// Passes on the latest touch of another widget, so that this widget scrolls with it if it is a list. `state` is a
    /// TouchEventType. The position isn't used, as the touch knows its own.
    void checkChildInfo(int state, Widget* sender, const Vec2& worldPoint);
    /// Called for the touches of all widgets in this one. A list may scroll with them.
    virtual void onTouchInside(TouchEventType type, Widget& sender, Touch* touch);
    bool isTouchBorrowed(const Touch* touch) const;   // not a tap on this widget, which may only scroll with the touch
    const Node* getScrollingList(const Touch* touch) const;   // that scrolls with the touch; null until one does

    // ---- its size: as set, as a share of the parent, or that of what it shows
    virtual void setSize(const Size& size);   // not its content size
    const Size& getSize() const { return _size; }
    const Size& getLayoutSize() const { return _size; }
    const Size& getCustomSize() const { return _settings.customSize; }   // unless it follows what it shows
    void setSizeType(SizeType type) { _settings.sizeType = type; }
    SizeType getSizeType() const { return _settings.sizeType; }
    virtual void setSizePercent(const Vec2& percent);
    const Vec2& getSizePercent() const { return _settings.sizePercent; }
    virtual void ignoreContentAdaptWithSize(bool ignore);   // follows what it shows
    bool isIgnoreContentAdaptWithSize() const { return _settings.ignoreSize; }
    virtual Node* getVirtualRenderer() { return this; }
    virtual Size getVirtualRendererSize() const { return getContentSize(); }
    void adaptRenderers();   // fits what it shows into its size, if something has changed

    // ---- its place
    using ProtectedNode::setPosition;
    void setPosition(const Vec2& position) override;
    void setPositionType(PositionType type) { _settings.positionType = type; }
    PositionType getPositionType() const { return _settings.positionType; }
    void setPositionPercent(const Vec2& percent);
    const Vec2& getPositionPercent() const { return _settings.positionPercent; }
    void updateSizeAndPosition();   // after the parent's size
    void updateSizeAndPosition(const Size& parentSize);
    float getLeftInParent() const { return getPositionX() - getAnchorPoint().x * _size.width; }
    float getBottomInParent() const { return getPositionY() - getAnchorPoint().y * _size.height; }
    float getRightInParent() const { return getLeftInParent() + _size.width; }
    float getTopInParent() const { return getBottomInParent() + _size.height; }
    Vec2 getWorldPosition() const { return convertToWorldSpace(getAnchorPointInPoints()); }
    void setLayoutParameter(LayoutParameter* parameter);   // one of each type
    LayoutParameter* getLayoutParameter(LayoutParameter::Type type) const;
    template<class T> T* findLayoutParameter() const { return static_cast<T*>(getLayoutParameter(T::TYPE)); }

    // ---- the focus, which keys or a remote control move about (Focus.cpp)
    void setFocused(bool focused);
    bool isFocused() const { return _settings.focused; }
    void setFocusEnabled(bool enabled) { _settings.focusEnabled = enabled; }
    bool isFocusEnabled() const { return _settings.focusEnabled; }
    void requestFocus();
    /// Whatever has the focus; with `isWidget`, the last one that had it and is no layout.
    static Widget* getCurrentFocusedWidget(bool isWidget);
    /// Moves the focus on from `current`, and answers who has it.
    virtual Widget* findNextFocusedWidget(FocusDirection direction, Widget* current);
    virtual void onFocusChange(Widget* lost, Widget* gained);
    std::function<Widget*(FocusDirection)> nextFocusProvider;   // decides for this widget, unless it answers null

    void onEnter() override;
    void onExit() override;
    void leaveSight();   // of a long list, until it is visited again
    using ProtectedNode::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated) override;
    void updateDisplayedColor(const Color3B& outerColor) override;
    void updateDisplayedOpacity(std::uint8_t outerOpacity) override;
    void setCascadeColorEnabled(bool enabled) override;
    void setCascadeOpacityEnabled(bool enabled) override;

protected:
    friend class WidgetPicture;

    enum class State { NORMAL, PRESSED, DISABLED };
    State getState() const;
    virtual void showState() {}   // it has changed

    // ---- its parts
    void addPart(Node* part, int localZOrder);
    /// Whether the widget's own colour and opacity count for it. What comes from above always does.
    virtual bool isTinted(const Node* /*part*/) const { return true; }
    Color3B getColorFor(const Node* child) const override;
    std::uint8_t getOpacityFor(const Node* child) const override;
    void markForFit() { _fitDirty = true; }
    virtual void fitRenderers() {}
    void updateContentSizeWithTextureSize(const Size& size);   // what it shows has changed
    /// The same, but asks what it shows only where that counts: a text is laid out for it.
    void updateSize()
    {
        updateContentSizeWithTextureSize(_settings.ignoreSize ? getVirtualRendererSize() : _settings.customSize);
    }
    virtual void onSizeChanged();

    virtual Widget* createCloneInstance() const { return create(); }   // an empty one of its class
    virtual void copySpecialProperties(const Widget&) {}   // what its class adds; the model is of that class
    virtual void copyClonedWidgetChildren(const Widget& model);

    /// Whether the widgets in it take touches only while they are in sight, because there may be thousands.
    virtual bool hidesMost() const { return _isUnseen; }
    virtual void childMoved(const Widget&) {}
    /// What the percentages of the widgets in it are parts of.
    virtual Size getRoom() const { return _size; }

    // ---- the touches that press it. Scripts may send a stored event again, so a touch may be none of them.
    enum class Purpose {
        PRESS,   // presses this widget
        STOP,    // stops its scrolling; the lists around it may still scroll with the touch
        FOLLOW   // the same, for a touch that belongs to a node in this widget: scripts get no events of it
    };
    bool press(Touch* touch, Purpose purpose = Purpose::PRESS);   // returns whether the touch is for this widget
    void sendTouchEvent(Touch* touch, TouchEventType type);
    void tellLists(Touch* touch, TouchEventType type);   // those around this widget, until one event was an end
    bool isPressedBy(const Touch* touch) const;          // and the lists around it don't know of an end
    bool isTap(Touch* touch);                            // at the end of the touch
    void setInside(Touch* touch, bool inside);           // the widget is highlighted while one touch is inside
    /// Ends a press before its touch ends: the touch was cancelled, or the widget removed.
    virtual void loseTouch(Touch* touch);
    static void dispatchFocusEvent(Widget* lost, Widget* gained);

    Vec2 _touchStartPos, _touchMovePos, _touchEndPos;

private:
    struct Press {
        RefPtr<Touch> touch;
        Purpose purpose;
        bool isInside = true;
        bool isLost = false;   // scripts still get its events, but the lists around the widget got its end
    };
    const Press* findPress(const Touch* touch) const;
    Press* findPress(const Touch* touch) { return const_cast<Press*>(std::as_const(*this).findPress(touch)); }
    void listen();
    void stopListening();
    template<auto handler> std::function<void(Touch*, Event*)> forwardTo(bool endsPress = false);
    void loseTouches();
    void noticeTouch(Touch* touch);
    bool scrollsListAround(const Touch* touch) const;
    bool isReachable() const;
    void copyProperties(const Widget& model);
    Size getParentSize() const;
    void changeSize(const Size& size);

    /// What a copy takes over as it is.
    struct Settings {
        std::string name = "default";
        int actionTag = 0;
        bool enabled = true, bright = true;
        bool flippedX = false, flippedY = false;
        bool focused = false, focusEnabled = true;
        bool touchEnabled = true;
        TouchCallback touchCallback;
        bool ignoreSize = true;
        Size customSize;
        SizeType sizeType = SizeType::ABSOLUTE;
        PositionType positionType = PositionType::ABSOLUTE;
        Vec2 sizePercent, positionPercent;
    };

    Settings _settings;
    bool _highlighted = false;
    bool _fitDirty = true;
    bool _isUnseen = false;   // lies far from the view of a list, so it needs no touch listener
    BrightStyle _brightStyle = BrightStyle::NORMAL;
    Color3B _outerColor = Color3B::WHITE;   // what comes from above
    std::uint8_t _outerOpacity = 255;

    std::vector<Press> _presses;   // the latest one last
    RefPtr<EventListenerTouchOneByOne> _touchListener;

    Size _size;
    Vector<LayoutParameter*> _layoutParameters;

    static Widget *s_focusedWidget, *s_realFocusedWidget;
};

}
