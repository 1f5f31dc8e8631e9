#pragma once

#include <functional>

namespace platform {

/// Calls the function, and discards what the process writes to standard output meanwhile.
void runSilently(const std::function<void()>& function);

}
