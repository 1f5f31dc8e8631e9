#pragma once

#include <string>
#include <vector>

struct SDL_SysWMmsg;

namespace platform {

/// The links in a list of addresses that another program drops on the window. SDL takes only files out of it. Empty for
/// all other messages.
std::vector<std::string> takeDroppedLinks(const SDL_SysWMmsg& message);

}
