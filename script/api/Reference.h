#pragma once

#include <string>

namespace script {

/// The page docs/api/classes.md: every function of every class that scripts see, with what it takes and gives.
std::string writeReference();

}
