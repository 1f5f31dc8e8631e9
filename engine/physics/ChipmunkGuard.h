#pragma once

#include "engine/base/InlineFunction.h"

namespace cc {

/// Postpones the separate events of contacts until the outermost guard is destroyed. Removing a body or a shape
/// separates it from others, and listeners must not run in the middle of such a change, for example while the node tree
/// is traversed.
class ChipmunkGuard {
public:
    using News = InlineFunction<16>;

    ChipmunkGuard() { ++s_depth; }
    ~ChipmunkGuard();
    ChipmunkGuard(const ChipmunkGuard&) = delete;

    static void tell(News news);   // runs when no guard is left, in the order of the calls

private:
    static int s_depth;
};

}
