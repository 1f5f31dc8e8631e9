#pragma once

#include "engine/scene/action/Action.h"
#include "engine/scene/action/Running.h"

namespace cc {

/// Hides and shows its target several times. At the end, or when the action is stopped, the node is as visible as
/// before.
class Blink : public ActionInterval {
public:
    static Blink* create(float duration, int times) { return autoreleased<Blink>(duration, times); }
    Blink(float duration, int times) : _times(times) { initWithDuration(duration); }
    Blink* clone() const override { return autoreleased<Blink>(*this); }
    Blink* reverse() const override { return clone(); }
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    int _times;
    bool _wasVisible = true, _isBlinking = false;
    Running<Blink> _running;
};

}
