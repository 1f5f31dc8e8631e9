#pragma once

#include "engine/base/InlineFunction.h"

namespace cc {

/// Holds back changes to chipmunk's spaces until the outermost guard ends. There are two reasons for one: a space takes
/// no changes while it steps or answers a query, which is when listeners run; and a change itself may call listeners,
/// of shapes that part by it, which must not run in the middle of other work.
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
