#pragma once

#include <filesystem>
#include <string>

namespace platform {

struct Options;

/// Where a game keeps its settings, its files, and what it can fetch again. A note beside the settings says whose they are:
/// an id, or the path of a game that has none. So a game finds them under another title and after it was moved, and two
/// that exist never share them. All are full paths that end in "/".
struct GameFolders {
    explicit GameFolders(const Options& options);
    void noteOwner() const;   // unless it is

    std::filesystem::path game;   // where it lies itself
    std::filesystem::path settings, documents, caches;
    std::string owner;   // as it is noted; empty where the player has chosen the folders

private:
    bool isNoted() const;
};

}
