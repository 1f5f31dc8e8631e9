// What each system does in its own way. The build takes the folder that is named after the system, which defines these.
#pragma once

#include "platform/System.h"

#include <vector>

struct SDL_SysWMmsg;

namespace platform {

class DesktopRunLoop;

/// Null, with a line on standard error, where another client plays with the same files. The run loop hears of others that
/// are started later.
std::unique_ptr<Storage> openStorage(const Options& options, DesktopRunLoop& runLoop);

std::unique_ptr<Device> makeDevice(const Surface& surface, bool isTablet, DesktopRunLoop& runLoop);

std::unique_ptr<System> makeSystem(Platform& platform);

/// The links in a list of addresses that another program drops on the window. SDL takes only files out of it. Empty for
/// all other messages.
std::vector<std::string> takeDroppedLinks(const SDL_SysWMmsg& message);

}
