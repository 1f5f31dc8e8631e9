#pragma once

#include "platform/Platform.h"

#include <map>

namespace platform {

using Settings = std::map<std::string, Setting>;

/// Returns the text of a settings file: {"volume": {"float": 0.5}, ...}. It names the types, because they have to stay
/// the same.
std::string toText(const Settings& settings);

/// Reads the text of a settings file. Ignores entries that are no settings. Returns nothing if the text is damaged, or
/// if it has only such entries, and so comes from another program.
std::optional<Settings> parseSettings(std::string_view text);

}
