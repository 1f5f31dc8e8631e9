#pragma once

#include "engine/scene/action/Action.h"
#include "engine/scene/sprite/Sprite.h"

#include <functional>

namespace cc {

/// An action without a duration. It acts once each time it is started.
class ActionInstant : public FiniteTimeAction {
public:
    ActionInstant* clone() const override = 0;
    /// The same action, so that sequences with it can be reversed.
    ActionInstant* reverse() const override { return clone(); }

    void startWithTarget(Node* target) override;
    void step(float) override { update(1); }
    void update(float time) override;

protected:
    virtual void act() = 0;

private:
    bool _hasActed = false;
};

template<bool visible> class SetVisible : public ActionInstant {
public:
    static SetVisible* create() { return autoreleased<SetVisible>(); }
    SetVisible* clone() const override { return create(); }
    ActionInstant* reverse() const override { return SetVisible<!visible>::create(); }

protected:
    void act() override { _target->setVisible(visible); }
};
using Show = SetVisible<true>;
using Hide = SetVisible<false>;

class ToggleVisibility : public ActionInstant {
public:
    static ToggleVisibility* create() { return autoreleased<ToggleVisibility>(); }
    ToggleVisibility* clone() const override { return create(); }

protected:
    void act() override { _target->setVisible(!_target->isVisible()); }
};

/// Removes the node from its parent, which ends the node's actions. In a sequence, only actions without a duration that
/// follow directly still run.
class RemoveSelf : public ActionInstant {
public:
    /// `cleanup` as in Node:removeFromParent
    static RemoveSelf* create(bool cleanup = true) { return autoreleased<RemoveSelf>(cleanup); }
    explicit RemoveSelf(bool cleanup) : _cleanup(cleanup) {}
    RemoveSelf* clone() const override { return create(_cleanup); }

protected:
    void act() override;

private:
    bool _cleanup;
};

/// Mirrors a sprite, or shows it normally again.
template<void (Sprite::*setFlipped)(bool)> class Flip : public ActionInstant {
public:
    static Flip* create(bool flipped) { return autoreleased<Flip>(flipped); }
    explicit Flip(bool flipped) : _flipped(flipped) {}
    Flip* clone() const override { return create(_flipped); }
    Flip* reverse() const override { return create(!_flipped); }

protected:
    void act() override
    {
        if (auto* sprite = dynamic_cast<Sprite*>(_target.get())) (sprite->*setFlipped)(_flipped);
    }

private:
    bool _flipped;
};
using FlipX = Flip<&Sprite::setFlippedX>;
using FlipY = Flip<&Sprite::setFlippedY>;

/// Moves the node to a position at once.
class Place : public ActionInstant {
public:
    static Place* create(const Vec2& position) { return autoreleased<Place>(position); }
    explicit Place(const Vec2& position) : _position(position) {}
    Place* clone() const override { return create(_position); }

protected:
    void act() override;

private:
    Vec2 _position;
};

/// Calls a function.
class CallFunc : public ActionInstant {
public:
    static CallFunc* create(std::function<void()> function);
    explicit CallFunc(std::function<void(Node*)> function) : _function(std::move(function)) {}
    CallFunc* clone() const override { return autoreleased<CallFunc>(*this); }

    void execute();   // calls the function immediately
    Ref* getTargetCallback() const { return _targetCallback; }
    /// An object that the function needs, and that the action keeps alive.
    void setTargetCallback(Ref* target) { _targetCallback = target; }

protected:
    void act() override { execute(); }

private:
    std::function<void(Node*)> _function;
    RefPtr<Ref> _targetCallback;
};

/// Calls a function with the node that runs the action, or with null if no node does.
class CallFuncN : public CallFunc {
public:
    static CallFuncN* create(std::function<void(Node*)> function);
    using CallFunc::CallFunc;
    CallFuncN* clone() const override { return autoreleased<CallFuncN>(*this); }
};

}
