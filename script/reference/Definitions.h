#pragma once

#include "script/reference/Api.h"

namespace script {

/// The file docs/api/definitions.lua. It describes all classes in the notation of the Lua Language Server, so that
/// editors complete names, show help, and underline mistakes. It is valid Lua.
std::string writeDefinitions(const Api&);

}
