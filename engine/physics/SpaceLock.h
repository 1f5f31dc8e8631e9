#pragma once

#include "engine/base/InlineFunction.h"

#include <vector>

struct cpSpace;

namespace cc {

/// Exists while a chipmunk space steps or runs a query. Listeners and callbacks run meanwhile, but the space can't be
/// changed, so their changes wait until the lock is destroyed. Other spaces aren't affected.
class SpaceLock {
public:
    using Change = InlineFunction<16>;

    explicit SpaceLock(const cpSpace* space) : _space(space), _outer(s_innermost) { s_innermost = this; }
    ~SpaceLock();
    SpaceLock(const SpaceLock&) = delete;

    static bool isOn(const cpSpace* space) { return find(space); }
    /// If the space is locked, stores the change for later and returns true.
    static bool postpones(const cpSpace* space, Change change);

private:
    static SpaceLock* find(const cpSpace* space);

    const cpSpace* _space;
    SpaceLock* _outer;   // locks can be nested: a listener may step another space, or query this one
    std::vector<Change> _changes;
    static SpaceLock* s_innermost;
};

}
