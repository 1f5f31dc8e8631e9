#pragma once

#include "engine/base/Log.h"

namespace cc {

/// Says what is wrong with a call, such as a name that is not known. Whoever runs scripts exchanges it, to tell the line
/// that has made the call.
inline void (*complain)(const std::string& text) = [](const std::string& text) { log("%s", text.c_str()); };

}
