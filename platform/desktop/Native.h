// Functions that every operating system implements differently. They are defined in the folder that is named after the
// system, such as platform/linux.
#pragma once

#include "platform/System.h"

#include <vector>

struct SDL_SysWMmsg;

namespace platform {

class DesktopRunLoop;

/// If the game is already running with the same folders, this prints so to standard error and returns null. Otherwise,
/// the run loop is notified when the game is started a second time, see DesktopRunLoop::beCalled.
std::unique_ptr<Storage> openStorage(const Options& options, DesktopRunLoop& runLoop);

std::unique_ptr<Device> makeDevice(const Surface& surface, bool isTablet, DesktopRunLoop& runLoop);

std::unique_ptr<System> makeSystem(Platform& platform);

/// Returns the links that the player has dropped on the window from another program, because SDL reports only files.
/// Empty for all other messages.
std::vector<std::string> takeDroppedLinks(const SDL_SysWMmsg& message);

}
