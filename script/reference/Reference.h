#pragma once

#include <filesystem>
#include <string>

namespace script {

/// Writes the page docs/api/classes.md. It lists all functions of all classes that are open to scripts, with their
/// arguments and results. Names and comments come from the sources below `project`, and the first sections from
/// docs/api/guide.md.
std::string writeReference(const std::filesystem::path& project);

}
