#include "engine/physics/ScriptVelocity.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Touched.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace cc {

/// In many games, a hero may jump if his vertical speed is exactly 0. The solver leaves rounding errors.
static float rounded(float speed) { return std::abs(speed) < 1e-6f ? 0 : speed; }

Vec2 ScriptVelocity::get() const
{
    const Vec2 velocity = fromChipmunk(_body.v) + getLead();
    return {rounded(velocity.x), rounded(velocity.y)};
}

Vec2 ScriptVelocity::getLead() const
{
    // During a contact, the body's own velocity is on average the same as in a long step.
    const bool isInContact = _isBeforeGravity || isPressed();
    return _lead == 0 || isInContact ? Vec2() : fromChipmunk(_body.space->gravity * _lead);
}

/// The duration of the step to which the game is tuned, in seconds.
double ScriptVelocity::longStep() const
{
    const PhysicsWorld* world = ownerOf(_body).getWorld();   // null after a contact function has removed the body
    return world ? world->getLongStep() : _body.space->curr_dt;
}

/// The duration of the lead, in seconds. Between two frames, curr_dt is the duration of a whole frame, so this is
/// usually 0.
double ScriptVelocity::leadOfLongStep() const { return (longStep() - _body.space->curr_dt) / 2; }

void ScriptVelocity::set(const Vec2& velocity)
{
    const cpVect gravity = _body.space ? _body.space->gravity : cpvzero, change = toChipmunk(velocity - get());
    // Many games set only the horizontal part, and leave the fall as it is.
    const bool isNewFall = !_body.space || std::abs(cpvdot(change, gravity)) > cpvlengthsq(gravity) / 1000;
    const bool isHeld = !_isBeforeGravity && (isNewFall || (_body.i_inv == 0 && !_body.constraintList));
    _hasChanged = true;
    if (isNewFall) _lead = 0;
    else if (isHeld && _lead != 0) _lead = leadOfLongStep();
    const Vec2 own = velocity - getLead();
    _body.v = toChipmunk(own);
    const PhysicsWorld* world = ownerOf(_body).getWorld();
    if (!world || !world->isInFrame()) _frameVelocity = own;   // contact functions take effect in the next frame
    if (_isBeforeGravity && isNewFall) {   // in a long step, gravity acts directly after the contact functions
        _wanted.reset();
        _lateGravity = longStep();
    } else if (_wanted || isHeld) _wanted = own;
}

void ScriptVelocity::setSpin(double radiansPerSecond)
{
    if (radiansPerSecond == float(_body.w)) return;   // a script that limits the spin must not drive a pendulum
    _body.w = radiansPerSecond;
    if (!_isBeforeGravity) _wantedSpin = radiansPerSecond;
}

void ScriptVelocity::stop()
{
    _body.v = cpvzero;
    _body.w = _lead = _lateGravity = 0;
    _isBeforeGravity = false;
    _wanted.reset();
    _wantedSpin.reset();
    _frameVelocity.reset();
}

void ScriptVelocity::leaveSpace()
{
    _body.v = toChipmunk(get());
    _lead = _lateGravity = 0;
}

/// Whether the body pushes another one, or stands on it. Bodies on its head don't matter, and neither does a ball that
/// rolls ahead of it.
static bool pushesMovable(cpBody& body)
{
    const cpVect down = cpvnormalize(body.space->gravity);
    return std::ranges::any_of(touchedBy(body), [&](const Touched& other) {
        const bool isOnHead = cpvdot(other.normal(), down) > 0.7;
        const bool isBall = other.shape().klass->type == CP_CIRCLE_SHAPE;
        const bool rollsAhead = isBall && cpvdot(other.body().v, body.v) > cpvlengthsq(body.v) / 2;
        return other.body().m_inv > 0 && !isOnHead && !rollsAhead;
    });
}

/// Whether a joint connects the body with a movable one.
static bool hasLoad(const cpBody& body)
{
    for (const cpConstraint* joint = body.constraintList; joint;) {
        const bool isFirst = joint->a == &body;
        if ((isFirst ? joint->b : joint->a)->m_inv > 0) return true;
        joint = isFirst ? joint->next_a : joint->next_b;
    }
    return false;
}

void ScriptVelocity::beginStep()
{
    _isBeforeGravity = true;
    if (_wanted) {
        _lateGravity += _body.space->curr_dt;
        // Contacts and joints have changed the velocity. A crane gets it back, or its load would pull it down. But a
        // spring on a wall has to stop a plunger.
        const cpVect wanted = toChipmunk(*_wanted);
        if (hasLoad(_body)) moveInNextStep(_body, alongGravity(_body, wanted - _body.v));
        else if (_body.i_inv == 0 && !_body.constraintList) _body.v = wanted;   // stopAtContacts limits it
        else _wanted = fromChipmunk(_body.v);
        // Gravity, and with it friction, acts on crates in each step. If it acted on a hero only at the end of the
        // frame, he would lose the crate that he pushes, or hop on the one below him.
        if (pushesMovable(_body)) _wanted.reset();
    }
    // A new body goes its whole path in the first step. Then it waits, and _frameVelocity must not move it on.
    if (!_frameVelocity || ownerOf(_body).getContinuousCollision().isNew()) _bounce = {};
    else if (!_body.constraintList) {   // joints have to pull a body at once
        const cpVect change = _body.v - toChipmunk(*_frameVelocity);
        _bounce = fromChipmunk(change - alongGravity(_body, change));
    }
    moveInNextStep(_body, -toChipmunk(_bounce));
    // A flipper turns on, although the ball has slowed it down. Otherwise the script would drive it for more frames,
    // and the ball would get up to twice as fast as in a single step.
    if (_wantedSpin) {
        const cpFloat spin = limitSpin(_body, *_body.space->staticBody, *_wantedSpin);
        if (spin != *_wantedSpin) _body.w = spin;   // or it would push the ball that lies on it
        _body.w_bias += spin - _body.w;
    }
}

cpVect ScriptVelocity::getStepVelocity() const { return _body.v - toChipmunk(_bounce); }

void ScriptVelocity::collide(cpVect stepChange, cpVect change)
{
    if (_body.m_inv == 0) return;
    const cpFloat limit = ownerOf(_body).getVelocityLimit();
    const cpVect stepVelocity = cpvclamp(getStepVelocity() + stepChange, limit);
    _body.v = cpvclamp(_body.v + change, limit);
    const Vec2 before = std::exchange(_bounce, fromChipmunk(_body.v - stepVelocity));
    moveInNextStep(_body, toChipmunk(before - _bounce));
    if (_wanted) _wanted = fromChipmunk(_body.v);
    _frameVelocity = fromChipmunk(stepVelocity);
    _hasChanged = true;
}

void ScriptVelocity::endHold()
{
    _wanted.reset();
    _wantedSpin.reset();
    _frameVelocity.reset();
    _bounce = {};
    _hasChanged = false;
}

/// Whether a character has run into another body, or landed on it, in this step.
static bool isHit(cpBody& character)
{
    return std::ranges::any_of(touchedBy(character), [](const Touched& other) {
        const bool isNew = other.arbiter.state == CP_ARBITER_STATE_FIRST_COLLISION;
        return isNew && other.arbiter.count > 0 && other.arbiter.contacts->jnAcc > 0;
    });
}

double ScriptVelocity::takeGravityTime()
{
    _isBeforeGravity = false;
    return _wanted ? 0 : std::max(_lateGravity, _body.space->curr_dt);
}

void ScriptVelocity::endStep()
{
    // As in a long step, scripts see the new velocity at once, but the body bounces off after the frame.
    if (_wanted && isCharacter(_body) && isHit(_body)) _wanted = fromChipmunk(_body.v);
    if (isPressed() || !ownerOf(_body).isGravityEnabled()) _lead = 0;
    else if (_lateGravity > 0 && !_wanted) {   // the lead begins, and scripts still see the same velocity
        const double before = std::exchange(_lead, leadOfLongStep());
        _body.v = _body.v + _body.space->gravity * (before - _lead);
    }
    if (!_wanted) _lateGravity = 0;
}

/// Whether contacts have changed the velocity in this step.
bool ScriptVelocity::isPressed() const
{
    return _body.m_inv > 0 && std::ranges::any_of(touchedBy(_body), [](const Touched& other) {
        return std::ranges::any_of(
            contactsOf(other.arbiter), [](const cpContact& contact) { return contact.jnAcc > 0; });
    });
}

}
