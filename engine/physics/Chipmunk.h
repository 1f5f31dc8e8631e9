#pragma once

#include "engine/base/InlineFunction.h"
#include "engine/math/Vec.h"

#include <chipmunk/chipmunk.h>

#include <cmath>

namespace cc {

// Chipmunk ends the process when its sums overflow, so what isn't a number, or beyond any game, counts as zero.
inline double sane(float value) { return std::abs(value) < 1e12f ? value : 0; }
inline cpVect toChipmunk(const Vec2& v) { return {sane(v.x), sane(v.y)}; }
inline Vec2 fromChipmunk(cpVect v) { return {float(v.x), float(v.y)}; }

/// Chipmunk takes no changes to a space while it steps or answers a query, which is when listeners and callbacks run.
/// A guard stands around each of those; what is to be changed meanwhile waits for the end of the outermost.
class ChipmunkGuard {
public:
    using Change = InlineFunction<16>;

    ChipmunkGuard() { ++s_depth; }
    ~ChipmunkGuard();
    ChipmunkGuard(const ChipmunkGuard&) = delete;

    static void change(Change change);   // now, or as soon as that is possible, in the order of the calls

private:
    static int s_depth;
};

}
