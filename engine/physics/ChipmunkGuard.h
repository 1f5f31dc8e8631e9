#pragma once

#include "engine/base/InlineFunction.h"

namespace cc {

/// Keeps listeners quiet until the outermost guard ends. Whoever takes bodies or shapes away may part them from others
/// by that, and listeners that hear of it must not run in the middle of the work, such as a walk over the tree.
class ChipmunkGuard {
public:
    using News = InlineFunction<16>;

    ChipmunkGuard() { ++s_depth; }
    ~ChipmunkGuard();
    ChipmunkGuard(const ChipmunkGuard&) = delete;

    static void tell(News news);   // as soon as that is possible, in the order of the calls

private:
    static int s_depth;
};

}
