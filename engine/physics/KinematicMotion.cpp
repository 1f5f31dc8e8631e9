#include "engine/physics/KinematicMotion.h"

#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Touched.h"

#include <algorithm>

namespace cc {

bool isJump(const cpBody& body, const KinematicMotion::Path& movement)
{
    if (!body.shapeList) return true;
    const auto [left, bottom, right, top] = body.shapeList->bb;
    return cpvlength({movement.x, movement.y}) >= std::hypot(right - left, top - bottom) ||
           std::abs(movement.turn) > CP_PI / 4;
}

/// Whether a contact listener has put the body somewhere, such as a key into its lock. After a shorter movement, such
/// as that of a lift that sinks a little under a load, the body still goes the rest of its path.
static bool isPlaced(const KinematicMotion::Path& movement, const KinematicMotion::Path& rest)
{
    return cpvlength({movement.x, movement.y}) >= cpvlength({rest.x, rest.y}) &&
           std::abs(movement.turn) >= std::abs(rest.turn);
}

void KinematicMotion::add(const Path& movement, bool isLate)
{
    if (isPlaced(movement, _rest)) _rest = {};
    const bool isDynamic = ownerOf(_body).isDynamic();
    if (!isDynamic && isJump(_body, movement)) return;
    const cpVect down = cpvnormalize(_body.space->gravity), fall = down * cpvdot({movement.x, movement.y}, down);
    const Path path{fall.x, fall.y, isDynamic ? 0 : movement.turn};
    _path = _path + path;
    _isLate = isLate;
    _newMovement = _newMovement.value_or(Path()) + path;
    if (!isDynamic)   // a script may scroll the level twice in a frame, or move a lift before it scrolls
        for (const Path& distance : {path, *_newMovement}) ownerOf(_body).getWorld()->addFloorMovement(distance);
    push(path);
}

void KinematicMotion::plan(double part, double latePart, double seconds)
{
    _movement = std::exchange(_newMovement, std::nullopt);
    _step = _path * (_isLate ? latePart : part);
    const double distance = cpvlength({_step.x, _step.y}) / (60 * seconds);   // in 1/60 s
    // A lift that eases in, or moves 60 points a second, starts with up to one point in 1/60 s.
    _isSudden = distance > 1.1 + 2 * _usualDistance;
    // Some games move their lifts only in every second or third frame, so forget the distance slowly.
    _usualDistance = std::max(distance, 0.9 * _usualDistance);
    if (!ownerOf(_body).isDynamic() && _isSudden && _body.space && beginsAgain()) goAtOnce();
}

/// Whether no body touches this floor, or the game has also moved one of the bodies on it.
bool KinematicMotion::beginsAgain() const
{
    const auto others = touchedBy(_body);
    return others.empty() ||
           std::ranges::any_of(others, [](const Touched& other) { return hasNewHeight(other.body()); });
}

void KinematicMotion::begin()
{
    if (_path == Path() || !_body.space) return;
    shift(Path() - _path);
    _rest = _path;
}

void KinematicMotion::beginStep()
{
    stopPushing();
    if (_rest == Path()) return;
    shift(_step);
    _rest = _rest - _step;
    push(_step);
}

void KinematicMotion::end()
{
    stopPushing();
    _path = _rest;
    catchUp();
}

void KinematicMotion::cancel()
{
    catchUp();
    _path = {};
    _body.v_bias = cpvzero;
    _body.w_bias = 0;
}

/// Moves the body to the end of its path.
void KinematicMotion::catchUp()
{
    shift(_rest);
    _rest = {};
}

void KinematicMotion::shift(const Path& offset)
{
    if (offset == Path()) return;
    cpBodySetPosition(&_body, _body.p + cpv(offset.x, offset.y));
    cpBodySetAngle(&_body, _body.a + offset.turn);
    if (!_body.space->locked) cpSpaceReindexShapesForBody(_body.space, &_body);
}

/// Adds a velocity to a static body. Without that, other bodies would sink into a rising lift, and fall after a sinking
/// one again and again. A body that turns pushes others like a windmill.
void KinematicMotion::push(const Path& path)
{
    if (ownerOf(_body).isDynamic()) return;
    const cpVect down = cpvnormalize(_body.space->gravity);
    const cpFloat seconds = _body.space->curr_dt;
    _body.v_bias = _body.v_bias + cpv(path.x / seconds, path.y / seconds);
    _body.v = down * std::max(cpvdot(_body.v_bias, down), 0.0);
    _body.w_bias += path.turn / seconds;
}

void KinematicMotion::stopPushing()
{
    if (ownerOf(_body).isDynamic()) return;
    _body.v = _body.v_bias = cpvzero;
    _body.w_bias = 0;
}

}
