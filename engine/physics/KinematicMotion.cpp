#include "engine/physics/KinematicMotion.h"

#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Touched.h"

#include <algorithm>

namespace cc {

bool KinematicMotion::isSimulated() const
{
    const cpSpace* space = _body.space;
    if (!ownerOf(_body).getWorld() || !space || space->curr_dt == 0) return false;
    const bool isDuringStep = space->locked > 0;   // so a contact listener moves the body
    return isDuringStep || space->stamp == _lastStep;
}

void KinematicMotion::add(const Path& movement)
{
    if (!isSimulated()) return stay();
    _moved = _moved + movement.offset;
    // During the steps, a contact listener may put the body somewhere, such as a key into its lock. That ends the path.
    // But a movement that is shorter than the rest of the path, such as that of a lift that sinks a little under a
    // load, is only added to it.
    const bool endsPath =
        cpvlength(movement.offset) >= cpvlength(_rest.offset) && std::abs(movement.turn) >= std::abs(_rest.turn);
    if (endsPath) _rest = {};
    if (!ownerOf(_body).isDynamic() && exceedsSize(_body, movement)) return;   // a teleport pushes no other bodies
    const Path path{alongGravity(_body, movement.offset), movement.turn};
    _path = _path + path;
    _distance += cpvlength(path.offset);
    _isLate = ownerOf(_body).getWorld()->isFrameOver();
    push(path);   // so that scripts can read the velocity of a sinking lift
}

double KinematicMotion::plan(int steps, double stepTime, double lateScale)
{
    _step = _path * ((_isLate ? lateScale : 1) / steps);
    const double distance = cpvlength(_step.offset) / (60 * stepTime);   // in 1/60 s
    // A lift that eases in, or moves 60 points a second, starts with up to one point in 1/60 s.
    const bool isSudden = distance > 1.1 + 2 * _priorDistance;
    _priorDistance = distance;
    _isPlaced = false;
    if (ownerOf(_body).isDynamic()) return 0;
    if (isSudden && beginsAgain()) place();
    return _isPlaced ? 0 : _distance;
}

void KinematicMotion::beginFrame(double longest)
{
    const bool isMoved = ownerOf(_body).isDynamic() && !_path.isEmpty();
    const auto isPlaced = [](const Touched& other) { return ownerOf(other.body()).getMotion().isPlaced(); };
    if (isMoved && (_distance > 2 * longest || std::ranges::any_of(touchedBy(_body), isPlaced))) place();
    shift(_path * -1);
    _rest = _path;
}

void KinematicMotion::beginStep()
{
    stopPushing();
    if (_rest.isEmpty()) return;
    shift(_step);
    _rest = _rest + _step * -1;
    push(_step);
}

void KinematicMotion::endFrame()
{
    stopPushing();
    _path = _rest;   // a path that was scaled down goes on in the next frame
    _distance = cpvlength(_path.offset);
    shift(_rest);
    _rest = {};
    if (_body.space) _lastStep = _body.space->stamp;
}

void KinematicMotion::cancel()
{
    shift(_rest);
    stopPushing();
    stay();
}

cpVect KinematicMotion::getScroll() const { return _isPlaced ? cpvzero : alongGravity(_body, getStepOffset()); }

/// Whether the level seems to begin again: no body touches this one, or the game has also moved a body that does.
bool KinematicMotion::beginsAgain() const
{
    constexpr double rounding = 1;   // some scripts keep heroes on whole pixels
    const auto others = touchedBy(_body);
    return others.empty() || std::ranges::any_of(others, [](const Touched& other) {
        return ownerOf(other.body()).getMotion().getDistance() > rounding;
    });
}

void KinematicMotion::stay()
{
    _path = _rest = {};
    _moved = cpvzero;
    _distance = 0;
}

/// Changes the plan: the body goes its whole path in the first step.
void KinematicMotion::place()
{
    _isPlaced = true;
    _step = _path;
}

void KinematicMotion::shift(const Path& path)
{
    if (path.isEmpty()) return;
    tame(_body);
    cpBodySetPosition(&_body, _body.p + path.offset);
    cpBodySetAngle(&_body, _body.a + path.turn);
    if (!_body.space->locked) cpSpaceReindexShapesForBody(_body.space, &_body);
}

/// Gives a static body the velocity of its path. Chipmunk moves other bodies by v_bias without changing their velocity,
/// so a rising lift doesn't throw them up when it stops. They follow a sinking lift by v, or they would fall after it
/// again and again.
void KinematicMotion::push(const Path& path)
{
    if (ownerOf(_body).isDynamic()) return;
    const cpVect down = cpvnormalize(_body.space->gravity);
    const cpFloat seconds = _body.space->curr_dt;
    // Games compare the vertical speed with that of a hero on the lift. A factor 1 / seconds would round differently.
    _body.v_bias = _body.v_bias + cpv(path.offset.x / seconds, path.offset.y / seconds);
    _body.v = down * std::max(cpvdot(_body.v_bias, down), 0.0);
    _body.w_bias += path.turn / seconds;
}

void KinematicMotion::stopPushing()
{
    if (ownerOf(_body).isDynamic()) return;
    _body.v = _body.v_bias = cpvzero;
    _body.w_bias = 0;
}

bool exceedsSize(const cpBody& body, const KinematicMotion::Path& movement)
{
    if (!body.shapeList) return true;
    cpBB box = body.shapeList->bb;
    for (const cpShape* shape = body.shapeList; shape; shape = shape->next) box = cpBBMerge(box, shape->bb);
    return cpvlength(movement.offset) >= cpvdist({box.l, box.b}, {box.r, box.t}) || std::abs(movement.turn) > CP_PI / 4;
}

}
