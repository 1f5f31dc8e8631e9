#pragma once

#include "engine/ui/layout/Layout.h"

namespace cc::ui {

/// Base of the containers whose content follows a finger, also one that went down on a widget in it. That widget keeps
/// its press until the finger has gone a little way. Of several fingers it follows the one that set off last.
///
/// Where containers lie in one another, a finger belongs to the nearest one, unless it sets off in a direction that only
/// an outer one scrolls in. One whose touches a script has switched off stands still.
class Scroller : public Layout {
public:
    void setTouchEnabled(bool enabled) override;
    void onTouchInside(TouchEventType type, Widget& sender, Touch* touch) override;
    bool scrolls() const override { return true; }
    bool onTouchClaimedInside(Touch* touch, const Node& claimant, bool mayScroll) override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onEnter() override;

protected:
    static constexpr float pressDistance = 5;   // that a finger may go without leaving a press, at least

    /// Takes a widget away from its parent. False if it can't become an item or a page of this container.
    bool freeForAdoption(Widget& widget) const;

    void copySpecialProperties(const Widget& model) override;
    void loseTouch(Touch* touch) override;
    /// For the touches of the widgets in it, unless these are in another container within this one.
    virtual void interceptTouchEvent(TouchEventType type, Widget& sender, Touch* touch);
    void track(TouchEventType type, const Widget& sender, Touch* touch);   // any touch that may move the content
    void startScrollingIfAlong(const Widget& sender, Touch* touch);   // a touch that leaves a press in its direction

    virtual void handlePressLogic(const Vec2& worldPoint) = 0;
    virtual void handleMoveLogic(const Vec2& worldPoint) = 0;
    virtual void handleReleaseLogic(const Vec2& worldPoint) = 0;
    virtual bool goesAlong(const Vec2& way) const = 0;
    /// How much of a finger's way takes it from the widget below.
    virtual float getDistance(const Vec2& way) const { return way.length(); }
    virtual void advance(float delta) = 0;                    // each frame
    float getPressSeconds() const { return _pressSeconds; }   // since a finger came down, also on what lies in it
    bool isHeld() const { return !_touches.empty(); }

private:
    void tick(float delta);
    bool startPress(Touch* touch, Purpose purpose);
    void startClock();
    bool hasLeftPress(const Widget& sender, const Touch* touch, float distance, bool forgives) const;
    void startScrolling(const Widget& sender, const Touch* touch, bool isTentative = false);
    bool isNearestTo(const Widget& sender) const;
    void follow(Touch* touch);

    bool _standsStill = false;
    Vector<Touch*> _touches;   // on it and on the widgets in it; it follows the last one
    float _pressSeconds = 0;
};

}
