#pragma once

#include "engine/base/Ref.h"

#include <limits>

namespace cc {

inline constexpr unsigned REPEAT_FOREVER = std::numeric_limits<unsigned>::max() - 1;

/// A member function that a timer calls with the seconds since its last call.
using Selector = void (Ref::*)(float);
template<class T> Selector selector(void (T::*method)(float)) { return static_cast<Selector>(method); }

}
