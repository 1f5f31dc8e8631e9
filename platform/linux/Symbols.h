// Finds the names of functions by their addresses. Modules have the names that the dynamic loader uses: the path of a
// library, and an empty name for the program.
#pragma once

#include <cstdint>
#include <string>

namespace platform {

/// Returns the modification time of a module's file, which tells its builds apart. 0 if the file doesn't exist. May be
/// called by a signal handler.
std::int64_t buildTimeOf(const char* module);

/// Returns the name of the function at this offset in a loaded module. Empty if it is unknown.
std::string symbolAt(const std::string& module, std::uintptr_t offset);

std::string demangled(const char* name);   // the name as in the source code

}
