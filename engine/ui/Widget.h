#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/event/EventListener.h"
#include "engine/scene/event/Touch.h"
#include "engine/scene/event/TouchTarget.h"
#include "engine/scene/node/ClippingArea.h"
#include "engine/ui/ProtectedNode.h"
#include "engine/ui/layout/LayoutParameter.h"

#include <functional>
#include <optional>

namespace cc::ui {

/// Base of all widgets. A widget reports touches, can look pressed or disabled, and can take its size and position from
/// its parent in percent. The images and labels that it shows are not among its children.
class Widget : public ProtectedNode, public TouchTarget {
public:
    enum class SizeType { ABSOLUTE, PERCENT };
    enum class PositionType { ABSOLUTE, PERCENT };
    enum class BrightStyle { NONE = -1, NORMAL, HIGHLIGHT };
    enum class TouchEventType { BEGAN, MOVED, ENDED, CANCELED };
    enum class FocusDirection { LEFT, RIGHT, UP, DOWN };
    enum class TextureResType { LOCAL, PLIST };   // an image file, or a sprite frame

    static Widget* create() { return createWithInit<Widget>(); }
    Widget();
    ~Widget() override;
    std::string getDescription() const override { return "Widget"; }
    /// Copies the widget and the widgets in it, but no other nodes.
    Widget* clone() const;

    // ---- names
    void setName(const std::string& name) { _settings.name = name; }
    const std::string& getName() const { return _settings.name; }
    /// Animations from the editor find the widget by this tag.
    void setActionTag(int tag) { _settings.actionTag = tag; }
    int getActionTag() const { return _settings.actionTag; }
    virtual Widget* getChildByName(const std::string& name) const;
    Widget* getWidgetParent() const { return dynamic_cast<Widget*>(_parent); }

    // ---- state
    /// A disabled widget takes no touches, and neither do the widgets in it, unless a plain cc.Node is between them. It
    /// looks the same until you also call `setBright(false)`.
    virtual void setEnabled(bool enabled);
    bool isEnabled() const { return _settings.enabled; }
    void setBright(bool bright);   // false shows the disabled image, if there is one
    bool isBright() const { return _settings.bright; }
    void setBrightStyle(BrightStyle style);   // changes only the look; prefer setHighlighted
    /// Whether the widget looks pressed. A touch that ends while this is false doesn't tap the widget.
    void setHighlighted(bool highlighted);
    bool isHighlighted() const { return _highlighted; }
    virtual void setFlippedX(bool flipped);
    bool isFlippedX() const { return _settings.flippedX; }
    virtual void setFlippedY(bool flipped);
    bool isFlippedY() const { return _settings.flippedY; }

    // ---- touches
    using TouchCallback = Callback<void(Ref* widget, TouchEventType)>;
    /// Replaces the previous listener. "Canceled" also means that the finger was lifted outside of the widget.
    void addTouchEventListener(const TouchCallback& callback) { _settings.touchCallback = callback; }
    /// On by default. A touch on the widget doesn't reach the nodes behind it.
    virtual void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return _settings.touchEnabled; }
    bool acceptsTouches() const override { return _settings.enabled && isReachable(); }
    bool reportsPosition() const override { return true; }
    void clearPressed(Touch* touch) override;
    // In world coordinates. If several touches press the widget, these belong to the one that was reported last.
    const Vec2& getTouchStartPos() const { return _touchStartPos; }
    /// The position of the last "moved" event, which may belong to an earlier touch. So use getTouchStartPos when a
    /// touch has begun, and getTouchEndPos when it has ended or was canceled.
    const Vec2& getTouchMovePos() const { return _touchMovePos; }
    const Vec2& getTouchEndPos() const { return _touchEndPos; }
    virtual bool hitTest(const Vec2& worldPoint) const;
    /// Whether the point is visible through all clipping layouts around this widget.
    bool clippingParentAreaContainPoint(const Vec2& worldPoint) const;
    bool isTouchedBy(Touch* touch) override;
    virtual bool onTouchBegan(Touch* touch, Event*) { return press(touch); }
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);
    /// Passes on the latest touch of another widget, so that this widget scrolls with it if it is a list. `state` is
    /// the event of the touch: 0 began, 1 moved, 2 ended, 3 canceled.
    void checkChildInfo(int state, Widget* sender, const Vec2& worldPoint);
    virtual void scrollByScript(TouchEventType type, const Vec2& worldPoint);   // without a touch on a widget
    /// Scrolls with a touch on a widget, but by positions of the script's own.
    virtual void steerByScript(const Vec2& from, const Vec2& to, Touch* touch);
    /// Called for the touches of all widgets in this one. A list may scroll with them.
    virtual void onTouchInside(TouchEventType type, Widget& sender, Touch* touch);
    bool reportsTo(const Widget& list) const;     // whether the list gets the touches of this widget without a script
    bool onlyScrolls(const Touch* touch) const;   // a touch that can scroll this widget, but not tap it
    const Node* getScrollingList(const Touch* touch) const;   // the list that scrolls with the touch; null if none does

    // ---- size: set in points or in percent of the parent, or taken from the images or the text of the widget
    /// Has no effect while isIgnoreContentAdaptWithSize is true, because the widget is as large as its image or text
    /// then.
    virtual void setSize(const Size& size);
    const Size& getSize() const { return _size; }
    const Size& getLayoutSize() const { return _size; }
    /// The size that was set, even while it has no effect.
    Size getCustomSize() const { return _settings.customSize.value_or(Size::ZERO); }
    void setSizeType(SizeType type) { _settings.sizeType = type; }
    SizeType getSizeType() const { return _settings.sizeType; }
    /// As a fraction of the parent's size: 1 means 100 percent.
    virtual void setSizePercent(const Vec2& percent);
    const Vec2& getSizePercent() const { return _settings.sizePercent; }
    /// Whether the widget is as large as its image or text, instead of the size that was set.
    virtual void ignoreContentAdaptWithSize(bool ignore);
    bool isIgnoreContentAdaptWithSize() const { return _settings.ignoreSize; }
    virtual Node* getVirtualRenderer() { return this; }
    virtual Size getVirtualRendererSize() const { return getContentSize(); }
    /// Adapts the images and labels to the widget's size, if something has changed.
    void adaptRenderers();

    // ---- position
    using ProtectedNode::setPosition;
    void setPosition(const Vec2& position) override;
    void setPositionType(PositionType type) { _settings.positionType = type; }
    PositionType getPositionType() const { return _settings.positionType; }
    /// As a fraction of the parent's size: 0.5 means its middle.
    void setPositionPercent(const Vec2& percent);
    const Vec2& getPositionPercent() const { return _settings.positionPercent; }
    /// Computes the size and position again, for example after the parent's size has changed.
    void updateSizeAndPosition();
    void updateSizeAndPosition(const Size& parentSize);
    float getLeftInParent() const { return getPositionX() - getAnchorPoint().x * _size.width; }
    float getBottomInParent() const { return getPositionY() - getAnchorPoint().y * _size.height; }
    float getRightInParent() const { return getLeftInParent() + _size.width; }
    float getTopInParent() const { return getBottomInParent() + _size.height; }
    Vec2 getWorldPosition() const { return convertToWorldSpace(getAnchorPointInPoints()); }
    void setLayoutParameter(LayoutParameter* parameter);   // replaces the parameter of the same type
    LayoutParameter* getLayoutParameter(LayoutParameter::Type type) const;
    template<class T> T* findLayoutParameter() const { return static_cast<T*>(getLayoutParameter(T::TYPE)); }

    // ---- focus, for games that are played with keys or a remote control (Focus.cpp)
    void setFocused(bool focused);
    bool isFocused() const { return _settings.focused; }
    void setFocusEnabled(bool enabled) { _settings.focusEnabled = enabled; }
    bool isFocusEnabled() const { return _settings.focusEnabled; }
    void requestFocus();
    /// The widget that has the focus. With `isWidget`, the last one that had it and isn't a layout.
    static Widget* getCurrentFocusedWidget(bool isWidget);
    /// Moves the focus from `current` in this direction, and returns the widget that has it now.
    virtual Widget* findNextFocusedWidget(FocusDirection direction, Widget* current);
    virtual void onFocusChange(Widget* lost, Widget* gained);
    /// Chooses the widget that gets the focus next. If it returns null, the layout decides.
    Callback<Widget*(FocusDirection)> nextFocusProvider;

    void onEnter() override;
    void onExit() override;
    /// Called in a long list when the widget is far outside the view. It takes no touches until it is visited again.
    void onScrolledOut();
    using ProtectedNode::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated) override;
    void updateDisplayedColor(const Color3B& parentColor) override;
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
    void setCascadeColorEnabled(bool enabled) override;
    void setCascadeOpacityEnabled(bool enabled) override;

protected:
    friend class WidgetPicture;

    enum class State { NORMAL, PRESSED, DISABLED };
    State getState() const;
    virtual void showState() {}   // called after the state has changed

    // ---- parts: the images and labels that the widget shows
    void addPart(Node* part, int localZOrder);
    /// Whether the widget's own colour and opacity apply to the part. Those of the parents always do.
    virtual bool isTinted(const Node* /*part*/) const { return true; }
    Color3B getColorFor(const Node* child) const override;
    std::uint8_t getOpacityFor(const Node* child) const override;
    void markForFit() { _fitDirty = true; }
    virtual void fitRenderers() {}
    bool hasCustomSize() const { return _settings.customSize.has_value(); }
    /// Whether getVirtualRendererSize is the size of the widget.
    virtual bool isSizedByRenderer() const { return _settings.ignoreSize; }
    /// Called when the image or text of the widget has another size.
    void updateContentSizeWithTextureSize(const Size& size);
    /// Like updateContentSizeWithTextureSize, but measures the image or text only if the widget takes its size from it.
    /// Measuring a text is slow, because it has to be laid out.
    void updateSize()
    {
        updateContentSizeWithTextureSize(isSizedByRenderer() ? getVirtualRendererSize() : getCustomSize());
    }
    virtual void onSizeChanged();

    virtual Widget* createCloneInstance() const { return create(); }   // a new widget of the same class
    virtual void copySpecialProperties(const Widget&) {}   // copies what the class adds; the model has the same class
    virtual void copyClonedWidgetChildren(const Widget& model);

    /// Whether the widgets in this one need touch listeners only near the view, because there may be thousands of them.
    virtual bool isVirtualized() const { return _isScrolledOut; }
    virtual void onChildMoved(const Widget&) {}
    /// The size that the percentages of the widgets in this one refer to.
    virtual Size getPercentBase() const { return _size; }

    // ---- presses
    // A handler may also get a touch that doesn't press the widget, because scripts can send stored events again.
    enum class Purpose {
        PRESS,   // presses this widget
        STOP,    // stops its scrolling; the lists around it may still scroll with the touch
        FOLLOW   // the same, for a touch on a node in this widget; scripts get no events for it
    };
    bool press(Touch* touch, Purpose purpose = Purpose::PRESS);   // returns whether the touch is for this widget
    void sendTouchEvent(Touch* touch, TouchEventType type);
    /// Notifies the lists around this widget, until they have got the end of the touch.
    void notifyLists(Touch* touch, TouchEventType type);
    bool hasTouchEventListener() const { return bool(_settings.touchCallback); }
    bool isPressedBy(const Touch* touch) const;   // false after loseTouch
    bool isTap(Touch* touch);                     // called at the end of the touch
    void setInside(Touch* touch, bool inside);    // the widget is highlighted while one touch is inside
    /// Called when the widget loses a touch before its end: the touch was cancelled, or the widget was removed.
    virtual void loseTouch(Touch* touch);
    void dropPress(Touch* touch);   // without an event, because the touch continues on another widget
    static void dispatchFocusEvent(Widget* lost, Widget* gained);

    Vec2 _touchStartPos, _touchMovePos, _touchEndPos;

private:
    struct Press {
        RefPtr<Touch> touch;
        Purpose purpose;
        bool isInside = true;
        bool isLost = false;   // ended for the lists around the widget; scripts still get its events
        Vec2 passedPoint{};    // the last position that a script has passed on with the touch
    };
    const Press* findPress(const Touch* touch) const;
    Press* findPress(const Touch* touch) { return const_cast<Press*>(std::as_const(*this).findPress(touch)); }
    void listen();
    void stopListening();
    template<auto handler> std::function<void(Touch*, Event*)> forwardTo(bool endsPress = false);
    void loseTouches();
    void updateInside(Touch* touch);
    bool isScrolling(const Touch* touch) const;   // the touch scrolls a list, so it can't tap this widget
    bool isReachable() const;
    void copyProperties(const Widget& model);
    Size getParentSize() const;
    void changeSize(const Size& size);

    /// Copied by clone().
    struct Settings {
        std::string name = "default";
        int actionTag = 0;
        bool enabled = true, bright = true;
        bool flippedX = false, flippedY = false;
        bool focused = false, focusEnabled = true;
        bool touchEnabled = true;
        TouchCallback touchCallback;
        bool ignoreSize = true;
        std::optional<Size> customSize;   // none until the game sets one
        SizeType sizeType = SizeType::ABSOLUTE;
        PositionType positionType = PositionType::ABSOLUTE;
        Vec2 sizePercent, positionPercent;
    };

    Settings _settings;
    bool _highlighted = false;
    bool _fitDirty = true;
    bool _isScrolledOut = false;   // far outside the view of a list, so the widget needs no touch listener
    BrightStyle _brightStyle = BrightStyle::NORMAL;
    Color3B _parentColor = Color3B::WHITE;   // the combined colour of the parents
    std::uint8_t _parentOpacity = 255;

    std::vector<Press> _presses;   // the one that was reported last is the last
    RefPtr<EventListenerTouchOneByOne> _touchListener;

    Size _size;
    Vector<LayoutParameter*> _layoutParameters;

    static Widget *s_focusedWidget, *s_realFocusedWidget;
};

}
