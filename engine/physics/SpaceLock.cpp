#include "engine/physics/SpaceLock.h"

namespace cc {

SpaceLock* SpaceLock::s_innermost = nullptr;

SpaceLock::~SpaceLock()
{
    s_innermost = _outer;
    if (_changes.empty()) return;
    const EventLock lock;
    for (Change& change : _changes) change();
}

bool SpaceLock::postpones(const cpSpace* space, Change change)
{
    const bool isLocked = isOn(space);
    if (isLocked) find(space)->_changes.push_back(std::move(change));
    return isLocked;
}

/// Returns the outermost lock of the space: when it is destroyed, the space can be changed.
SpaceLock* SpaceLock::find(const cpSpace* space)
{
    SpaceLock* found = nullptr;
    for (SpaceLock* lock = s_innermost; lock; lock = lock->_outer)
        if (lock->_space == space) found = lock;
    return found;
}

}
