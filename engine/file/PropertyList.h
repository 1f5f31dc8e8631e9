#pragma once

#include "engine/base/Value.h"

#include <string>
#include <string_view>

namespace cc {

/// The dictionary or the array that a property list in XML holds. None when it is malformed, which is logged by name.
Value readPropertyList(std::string_view xml, const std::string& name);

std::string writePropertyList(const ValueMap& dictionary);

}
