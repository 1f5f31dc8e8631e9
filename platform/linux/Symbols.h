// Names for places in the code. A module is named as the loader does: a library by its path, the program by "".
#pragma once

#include <cstdint>
#include <string>

namespace platform {

/// Tells one build of a module from the next. 0 if its file is gone. May be called by a signal handler.
std::int64_t buildTimeOf(const char* module);

/// The function at that place in a module that this process has loaded. Empty if it is not known.
std::string symbolAt(const std::string& module, std::uintptr_t offset);

std::string demangled(const char* name);   // as it stands in the source

}
