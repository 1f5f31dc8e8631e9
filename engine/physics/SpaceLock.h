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

    static bool isOn(const cpSpace* space) { return space && find(space); }
    /// If the space is locked, stores the change for later and returns true.
    static bool postpones(const cpSpace* space, Change change);

private:
    friend class EventLock;
    static SpaceLock* find(const cpSpace* space);

    const cpSpace* _space;   // null for an EventLock
    SpaceLock* _outer;       // locks can be nested: a listener may step another space, or query this one
    std::vector<Change> _changes;
    static SpaceLock* s_innermost;
};

/// Postpones the separate events of contacts. Removing a body or a shape separates it from others, and listeners must
/// not run in the middle of such a change, for example while the node tree is traversed.
class EventLock : SpaceLock {
public:
    EventLock() : SpaceLock(nullptr) {}
    /// Stores an event until no EventLock is left.
    void postpone(Change event) const { find(nullptr)->_changes.push_back(std::move(event)); }
};

}
