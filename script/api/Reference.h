#pragma once

#include <string>

namespace script {

/// The page docs/api/classes.md: every function of every class that is open to scripts, with what it takes and gives.
std::string writeReference();

}
