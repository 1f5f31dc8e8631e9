#pragma once

#include <filesystem>
#include <string>

namespace script {

/// The page docs/api/classes.md: every function of every class that is open to scripts, with what it takes and gives.
/// Names and comments come from the sources of the house.
std::string writeReference(const std::filesystem::path& house);

}
