#pragma once

#include <string>

namespace platform {

enum class Folders { one, withAllBelow };
/// Removes what clients that were killed had begun to write.
void removeParts(const std::string& folder, Folders folders);

}
