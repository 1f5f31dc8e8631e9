#pragma once

#include "script/reference/Api.h"

namespace script {

/// The page docs/api/classes.md. It lists all functions of all classes, with their arguments and results. Its first
/// sections come from the file `guide`.
std::string writePage(const Api&, const std::filesystem::path& guide);

}
