#pragma once

#include <functional>

/// Whatever keeps things that can be made again registers here how to let them go, so that the Director frees all of it
/// without knowing any of it.
namespace cc::caches {

/// Runs when memory is short.
void onPurge(std::function<void()> purge);
/// Runs once when the engine ends, the newest first, while there still is a GL context.
void onEnd(std::function<void()> end);

void purge();
void end();

}

namespace cc {

/// Gives what was freed back to the system. Whoever has chosen the malloc of the program sets it.
inline void (*returnMemory)() = [] {};

}
