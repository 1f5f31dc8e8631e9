#pragma once

#include "platform/Platform.h"

#include <map>

namespace platform {

using Settings = std::map<std::string, Setting>;

/// The text of a settings file: {"volume": {"float": 0.5}, ...}. So numbers keep their type.
std::string toText(const Settings& settings);

/// Leaves out what is no setting. Nothing where the text is damaged, or holds only what another program has written.
std::optional<Settings> parseSettings(std::string_view text);

}
