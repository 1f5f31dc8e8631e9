#pragma once

#include <filesystem>

namespace platform {

struct Options;

/// The folders of a game. Its settings, documents and caches are in the user's folders, under the game's id, unless the
/// player has chosen another folder. All are absolute paths that end with "/".
struct GameFolders {
    explicit GameFolders(const Options& options);

    std::filesystem::path game;   // has the game's own files
    std::filesystem::path settings, documents, caches;
};

}
