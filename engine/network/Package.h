#pragma once

#include <filesystem>
#include <functional>
#include <stop_token>
#include <string>

namespace cc::network {

/// Is called when all files of a package have been moved into the folder. If the game ends during the call, it is
/// called again at the next start.
using Installed = std::function<void(const std::filesystem::path& folder)>;

/// Unpacks a zip archive into an existing folder, and replaces the files there. Returns the reason of a failure, or an
/// empty text. An archive that is damaged, too large for the disk, or has paths outside the folder changes no file.
/// Call it only after `finishUnpacking` has succeeded, and never on two threads at once.
std::string unpack(const std::filesystem::path& archive, const std::filesystem::path& folder, std::stop_token = {},
    const Installed& installed = {});

/// Completes an update that was interrupted because the game ended while files were being moved: until then, the folder
/// has a mix of two versions. Call it before any of these files is read. Returns the reason of a failure, or an empty
/// text.
std::string finishUnpacking(const Installed& installed = {});

/// Waits until all files of the folder are written to the disk, so that a power cut can't damage them.
void sync(const std::filesystem::path& folder);

}
