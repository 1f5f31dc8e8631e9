#pragma once

#include "engine/base/Log.h"

namespace cc {

/// Logs what is wrong with a call from the game, such as an unknown name. The script layer replaces this function by
/// one that adds the script's file and line.
inline void (*complain)(const std::string& text) = [](const std::string& text) { log("%s", text.c_str()); };

}
