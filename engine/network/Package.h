#pragma once

#include <filesystem>
#include <functional>
#include <stop_token>
#include <string>

namespace cc::network {

/// Hears that all files of a package are in their places in this folder. Where the game ends meanwhile, it hears it again.
using Installed = std::function<void(const std::filesystem::path& folder)>;

/// Unpacks a zip archive into a folder that exists, over the files that are there. Answers what went wrong, or nothing.
/// An archive that is damaged, too large for the disk, or names a place outside the folder changes no file. One at a time,
/// and only after `finishUnpacking` had nothing to complain of.
std::string unpack(const std::filesystem::path& archive, const std::filesystem::path& folder, std::stop_token = {},
    const Installed& installed = {});

/// Where the game ended while files were moved into place, they would be a mix of two versions. This moves the others, and
/// answers what went wrong. It has to come before any of them is read.
std::string finishUnpacking(const Installed& installed = {});

/// Returns when the disk has all that was written into the folder: a power cut may come between any two files.
void sync(const std::filesystem::path& folder);

}
