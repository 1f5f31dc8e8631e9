#include "engine/physics/SpaceLock.h"

#include "engine/physics/ChipmunkGuard.h"

namespace cc {

SpaceLock* SpaceLock::s_innermost = nullptr;

SpaceLock::~SpaceLock()
{
    s_innermost = _outer;
    const ChipmunkGuard guard;
    for (Change& change : _changes) change();
}

bool SpaceLock::postpones(const cpSpace* space, Change change)
{
    SpaceLock* lock = find(space);
    if (lock) lock->_changes.push_back(std::move(change));
    return lock;
}

/// Returns the outermost lock of the space: when it is destroyed, the space can be changed.
SpaceLock* SpaceLock::find(const cpSpace* space)
{
    SpaceLock* found = nullptr;
    for (SpaceLock* lock = space ? s_innermost : nullptr; lock; lock = lock->_outer)
        if (lock->_space == space) found = lock;
    return found;
}

}
