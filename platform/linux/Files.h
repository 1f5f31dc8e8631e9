#pragma once

#include <string>

namespace platform {

/// Removes what clients that were killed had begun to write.
enum class Folders { one, withAllBelow };
void removeParts(const std::string& folder, Folders folders);

}
