// How numbers and objects cross between the engine and chipmunk, the library that does the sums.
#pragma once

#include "engine/math/Vec.h"

#include <chipmunk/chipmunk.h>
#include <chipmunk/chipmunk_structs.h>

#include <cmath>

// The rooms around it write masses, forces and velocities into chipmunk's own records, and read its lists there: most of
// its setters and getters test what they get, and end the process when a script gives them something odd.
namespace cc {

class PhysicsBody;
class PhysicsShape;

/// Chipmunk ends the process when its sums overflow, so what isn't a number, or beyond any game, counts as zero.
inline double sane(double value) { return std::abs(value) < 1e12 ? value : 0; }
inline cpVect sane(cpVect v) { return {sane(v.x), sane(v.y)}; }

inline cpVect toChipmunk(const Vec2& v) { return {sane(v.x), sane(v.y)}; }
inline Vec2 fromChipmunk(cpVect v) { return {float(v.x), float(v.y)}; }

inline PhysicsBody& ownerOf(const cpBody& body) { return *static_cast<PhysicsBody*>(body.userData); }
inline PhysicsShape& ownerOf(const cpShape& shape) { return *static_cast<PhysicsShape*>(shape.userData); }

}
