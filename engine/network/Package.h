#pragma once

#include <filesystem>
#include <stop_token>
#include <string>

namespace cc::network {

/// Unpacks a zip archive into a folder that exists, over the files that are there. Answers what went wrong, or nothing.
/// An archive that is damaged, too large for the disk, or names a place outside the folder changes no file. One at a time.
std::string unpack(const std::filesystem::path& archive, const std::filesystem::path& folder, std::stop_token = {});

/// Where the game ended while files were moved into place, they would be a mix of two versions. This moves the others. It
/// has to come before any of them is read.
void finishUnpacking();

}
