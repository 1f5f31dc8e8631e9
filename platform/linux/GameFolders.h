#pragma once

#include <filesystem>

namespace platform {

struct Options;

/// Where a game keeps its settings, its files, and what it can fetch again: in folders of the user that are called like its
/// id, unless the player has chosen another. All are full paths that end in "/".
struct GameFolders {
    explicit GameFolders(const Options& options);

    std::filesystem::path game;   // where it lies itself
    std::filesystem::path settings, documents, caches;
};

}
