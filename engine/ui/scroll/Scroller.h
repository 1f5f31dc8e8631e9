#pragma once

#include "engine/ui/layout/Layout.h"

namespace cc::ui {

/// Base of the containers whose content follows a finger, also one that went down on a widget in it: that keeps its press
/// until the finger has gone a little way. A finger that stops a moving content presses nothing. Of several fingers the
/// last one counts. Where containers lie in one another, a finger moves the one that goes its way.
class Scroller : public Layout {
public:
    void checkChildInfo(int state, Widget* sender, const Vec2& worldPoint) override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;
    void onEnter() override;
    void onExit() override;

protected:
    static constexpr float pressDistance = 5;   // that a finger may go without leaving a press

    virtual void interceptTouchEvent(TouchEventType state, Widget* sender, const Vec2& worldPoint);
    virtual void handlePressLogic(const Vec2& worldPoint) = 0;
    virtual void handleMoveLogic(const Vec2& worldPoint) = 0;
    virtual void handleReleaseLogic(const Vec2& worldPoint) = 0;
    virtual float getWayToGo() const = 0;   // of what moves by itself
    virtual bool goesAlong(const Vec2& way) const = 0;
    /// How much of a finger's way takes it from the widget below.
    virtual float getDistance(const Vec2& way) const { return way.length(); }
    virtual void advance(float delta) = 0;   // each frame

private:
    void tick(float delta);
    bool hasLeftPress(const Widget& sender, const Vec2& worldPoint) const;
    void followIfAlong(Widget& sender, const Vec2& worldPoint);

    const Widget* _pressed = nullptr;   // it or a widget in it, as long as the finger is down
};

}
