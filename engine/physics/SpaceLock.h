#pragma once

#include "engine/base/InlineFunction.h"

#include <vector>

struct cpSpace;

namespace cc {

/// Stands around whatever makes a space of chipmunk step or answer a query. Listeners run meanwhile, but the space takes
/// no changes: they wait until the lock ends. Other spaces stay as free as before.
class SpaceLock {
public:
    using Change = InlineFunction<16>;

    explicit SpaceLock(const cpSpace* space) : _space(space), _outer(s_innermost) { s_innermost = this; }
    ~SpaceLock();
    SpaceLock(const SpaceLock&) = delete;

    static bool isOn(const cpSpace* space) { return find(space); }
    /// Keeps the change for later and answers true if the space is locked.
    static bool postpones(const cpSpace* space, Change change);

private:
    static SpaceLock* find(const cpSpace* space);

    const cpSpace* _space;
    SpaceLock* _outer;   // a listener may let another space step, or ask this one
    std::vector<Change> _changes;
    static SpaceLock* s_innermost;
};

}
