#pragma once

#include <filesystem>
#include <stop_token>
#include <string>

namespace cc::network {

/// Unpacks a zip archive into a folder that exists, over the files that are there. Answers what went wrong, or nothing.
/// An archive that is damaged, too large for the disk, or names a place outside the folder changes no file.
std::string unpack(const std::filesystem::path& archive, const std::filesystem::path& folder, std::stop_token = {});

}
