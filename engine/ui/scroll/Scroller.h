#pragma once

#include "engine/ui/layout/Layout.h"

namespace cc::ui {

/// Base of containers that scroll with a touch, also with one that began on a widget in the container. The widget stays
/// pressed until the touch has moved a few points. Of several touches, the container follows the one that began to
/// scroll last.
///
/// If containers are nested, a touch scrolls the innermost one that can scroll in its direction. After
/// `setTouchEnabled(false)`, a container doesn't scroll.
class Scroller : public Layout {
public:
    void setTouchEnabled(bool enabled) override;
    void scrollByScript(TouchEventType type, const Vec2& worldPoint) override;
    void steerByScript(const Vec2& from, const Vec2& to, Touch* touch) override;
    void onTouchInside(TouchEventType type, Widget& sender, Touch* touch) override;
    bool scrolls() const override { return true; }
    bool onTouchClaimedInside(Touch* touch, const Node& claimant, bool mayScroll) override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onEnter() override;

protected:
    static constexpr float pressDistance = 5;   // in points; a touch has to move further before it scrolls

    /// Removes a widget from its parent, so that it can become an item or a page of this container. Returns false if it
    /// can't.
    bool takeFromParent(Widget& widget) const;

    /// Without a size, all content would be clipped. Then a content size, which other widgets ignore, is meant as the
    /// size. The container keeps that size if the game switches off the clipping later.
    bool isSizedByRenderer() const override
    {
        const bool isSizedByContent = isClippingEnabled() || getSize() != Size::ZERO;
        return Layout::isSizedByRenderer() || (!hasCustomSize() && isSizedByContent);
    }
    void copySpecialProperties(const Widget& model) override;
    void loseTouch(Touch* touch) override;
    /// Called for touches on widgets in this container, but not for those in a container within this one.
    virtual void interceptTouchEvent(TouchEventType type, Widget& sender, Touch* touch);
    /// Called for all touches that may scroll the content.
    void track(TouchEventType type, const Widget& sender, Touch* touch);
    /// Scrolls with the touch if it has moved far enough in a direction of this container.
    void startScrollingIfMoved(const Widget& sender, Touch* touch);

    virtual void handlePressLogic(const Vec2& worldPoint) = 0;
    virtual void handleMoveLogic(const Vec2& worldPoint) = 0;
    virtual void handleReleaseLogic(const Vec2& worldPoint) = 0;
    virtual bool canScrollAlong(const Vec2& offset) const = 0;
    /// The part of an offset that counts towards the distance after which a touch scrolls.
    virtual float getDistance(const Vec2& offset) const { return offset.length(); }
    virtual void advance(float delta) = 0;   // called in each frame
    /// Time since the first finger went down on the container or on a widget in it.
    float getPressSeconds() const { return _pressSeconds; }
    bool isHeld() const { return _isHeldByScript || !_touches.empty(); }

private:
    void tick(float delta);
    bool startPress(Touch* touch, Purpose purpose);
    void startClock();
    bool hasMovedTooFar(const Widget& sender, const Touch* touch, float distance, bool allowsSlip) const;
    void startScrolling(const Widget& sender, const Touch* touch, bool isTentative = false);
    bool isInnermostFor(const Widget& sender) const;
    void follow(Touch* touch);

    /// Copied by clone().
    struct Settings {
        bool scrollingDisabled = false;
    };

    Settings _settings;
    bool _isHeldByScript = false;   // a script scrolls by positions of its own
    /// The touches on the container and on the widgets in it. The container follows the last one.
    Vector<Touch*> _touches;
    float _pressSeconds = 0;
};

}
