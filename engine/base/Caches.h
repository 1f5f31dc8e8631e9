#pragma once

#include <functional>

/// A registry of caches. Each cache registers functions that free its contents, so that the Director can free all
/// caches without knowing them.
namespace cc::caches {

/// Registers a function that runs when memory is low.
void onPurge(std::function<void()> purge);
/// Registers a function that runs once when the engine ends, while the GL context still exists. The last registered
/// function runs first.
void onEnd(std::function<void()> end);

void purge();
void end();

}

namespace cc {

/// Gives freed memory back to the operating system. The app sets this function, because it chooses the allocator.
inline void (*returnMemory)() = [] {};

}
