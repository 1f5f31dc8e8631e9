#pragma once

#include "engine/base/Value.h"

#include <string>
#include <string_view>

namespace cc {

/// Returns the dictionary or the array in an XML property list. If the text is malformed, logs an error under `name`
/// and returns none.
Value readPropertyList(std::string_view xml, const std::string& name);

std::string writePropertyList(const ValueMap& dictionary);

}
