// Conversions between the engine's types and those of chipmunk, the physics library.
#pragma once

#include "engine/math/Vec.h"

#include <chipmunk/chipmunk.h>
#include <chipmunk/chipmunk_structs.h>

#include <cmath>
#include <initializer_list>

// This folder reads and writes many fields of chipmunk's structs directly. Most of its setters and getters check their
// arguments, and would end the process if a script passes an invalid value.
static_assert(CP_VERSION_MAJOR == 7 && CP_VERSION_MINOR == 0 && CP_VERSION_RELEASE == 3,
    "engine/physics relies on the structs of chipmunk 7.0.3: compare them with this version's, and run its tests");

namespace cc {

class PhysicsBody;
class PhysicsShape;

/// Returns zero for values that aren't numbers or are too large for any game. Chipmunk would end the process if a
/// calculation overflows.
inline double sane(double value) { return std::abs(value) < 1e12 ? value : 0; }
inline cpVect sane(cpVect v) { return {sane(v.x), sane(v.y)}; }
/// The same for torques, which are larger because they are multiplied by lengths.
inline double saneTorque(double value) { return std::abs(value) < 1e24 ? value : 0; }

/// Does the same for all values of a body. Call this before you move it. Such values come from bodies such as one on a
/// spring that is too stiff for its mass.
inline void tame(cpBody& body)
{
    for (cpVect* vector : {&body.p, &body.v, &body.v_bias, &body.f}) *vector = sane(*vector);
    for (cpFloat* number : {&body.a, &body.w, &body.w_bias}) *number = sane(*number);
    body.t = saneTorque(body.t);
}

/// Lets a body move by an additional velocity, but only in the next step. Chipmunk moves a body by v + v_bias, and then
/// sets v_bias to zero.
inline void moveInNextStep(cpBody& body, cpVect velocity) { body.v_bias = body.v_bias + velocity; }

inline cpVect toChipmunk(const Vec2& v) { return {sane(v.x), sane(v.y)}; }
inline Vec2 fromChipmunk(cpVect v) { return {float(v.x), float(v.y)}; }

inline PhysicsBody& ownerOf(const cpBody& body) { return *static_cast<PhysicsBody*>(body.userData); }
inline PhysicsShape& ownerOf(const cpShape& shape) { return *static_cast<PhysicsShape*>(shape.userData); }

}
