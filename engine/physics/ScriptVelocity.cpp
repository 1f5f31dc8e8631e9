#include "engine/physics/ScriptVelocity.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Touched.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace cc {

Vec2 ScriptVelocity::get() const
{
    // In many games, a hero may jump if his vertical speed is exactly 0. The solver leaves rounding errors.
    const auto rounded = [](float speed) { return std::abs(speed) < 1e-6f ? 0 : speed; };
    const Vec2 velocity = fromChipmunk(_body.v) + getLead();
    return {rounded(velocity.x), rounded(velocity.y)};
}

Vec2 ScriptVelocity::getLead() const { return _lead == 0 ? Vec2() : fromChipmunk(_body.space->gravity * _lead); }

void ScriptVelocity::set(const Vec2& velocity)
{
    const bool isNewFall = _body.space && std::abs(cpvdot(toChipmunk(velocity - get()), downOf(_body))) > 0.01;
    // In a long step, gravity acts directly after contact functions, except for onContactPostSolve.
    const PhysicsWorld* world = ownerOf(_body).getWorld();   // null after a contact function has removed the body
    const bool isBeforeGravity = world && world->isInFrame() && !_body.arbiterList;
    if (isBeforeGravity) _path.reset();
    else _path = toChipmunk(velocity);
    _isDriven = true;
    _isNewFall = false;
    if (isNewFall) _lead = 0;
    _body.v = toChipmunk(velocity - getLead());
    if (isNewFall && world) beginFall(isBeforeGravity ? -world->getLead() : world->getLead());
}

void ScriptVelocity::setSpin(double radiansPerSecond)
{
    if (radiansPerSecond == float(_body.w)) return;   // a script that limits the spin must not drive a pendulum
    _body.w = radiansPerSecond;
    const PhysicsWorld* world = ownerOf(_body).getWorld();
    if (!world || !world->isInFrame()) _turn = radiansPerSecond;
}

void ScriptVelocity::stop()
{
    _body.v = cpvzero;
    _body.w = _lead = 0;
    _path.reset();
    _turn.reset();
}

void ScriptVelocity::beginFall(double lead)
{
    if (!ownerOf(_body).isGravityEnabled()) return;
    _isNewFall = true;
    _lead = lead;
    _body.v = _body.v - _body.space->gravity * lead;
}

void ScriptVelocity::forgetLead()
{
    _body.v = toChipmunk(get());
    _lead = 0;
}

void ScriptVelocity::beginMove(bool isLastOfPath)
{
    _own = _body.v;
    if (_path && !_body.constraintList) {
        const cpVect down = cpvnormalize(_body.space->gravity);
        if (!_isNewFall) *_path = *_path + down * cpvdot(_own - *_path, down);
        _body.v = *_path;
    }
    _onPath = _body.v;
    // A flipper turns on, although the ball has slowed it down. Otherwise the script would drive it for more frames,
    // and the ball would get up to twice as fast as in a single step.
    if (_turn) _body.w_bias += *_turn - _body.w;
    _isLastOfPath = isLastOfPath;
}

void ScriptVelocity::push(cpVect velocity)
{
    for (cpVect* each : {&_body.v, &_own, &_onPath}) *each = *each + velocity;
    if (_path) *_path = *_path + velocity;
    _isDriven = true;
}

void ScriptVelocity::endMove()
{
    const cpVect change = _body.v - _onPath;   // by a wall, which has the same effect on the body's own velocity
    _body.v = cpveql(change, cpvzero) ? _own : _own + cpvproject(_body.v - _own, change);
    if (!_isLastOfPath) return;
    _path.reset();
    _turn.reset();
    _isDriven = false;
}

void ScriptVelocity::endStep()
{
    _lead = std::abs(_lead);
    for (const Touched& other : touchedBy(_body)) {
        const auto isPressed = [](const cpContact& contact) { return contact.jnAcc > 0; };
        if (std::ranges::none_of(contactsOf(other.arbiter), isPressed)) continue;
        _lead = 0;
        // Walls and floors don't end the path of a character, because it climbs steps.
        const bool isNew = other.arbiter.state == CP_ARBITER_STATE_FIRST_COLLISION;
        if (isNew && (other.body().m_inv > 0 || _body.i_inv > 0)) _path.reset();
    }
}

}
