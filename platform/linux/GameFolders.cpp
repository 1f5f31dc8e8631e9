#include "platform/linux/GameFolders.h"

#include "platform/Platform.h"

#include <cstdlib>

namespace fs = std::filesystem;

namespace platform {

namespace {

/// Returns a folder of the user: the one in the environment variable, or else the usual one in the home directory.
fs::path userFolder(const char* variable, const char* usual)
{
    if (const char* folder = std::getenv(variable); folder && fs::path(folder).is_absolute()) return folder;
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / usual;
}

/// Returns the absolute path. It stays relative if the working directory has been deleted.
fs::path fullPath(const fs::path& folder)
{
    std::error_code error;
    const fs::path full = fs::absolute(folder, error);
    return (error ? folder : full).lexically_normal() / "";
}

/// Turns a game's id into the name of a folder. It must not lead out of the user's folder.
std::string folderName(const std::string& id)
{
    const std::string last = fs::path(id).filename().c_str();   // up to the first zero byte, which no name may contain
    return last.empty() || last.starts_with('.') ? "game" : last;
}

}

GameFolders::GameFolders(const Options& options)
{
    std::error_code unknown;
    game = fullPath(
        options.game.empty() ? fs::read_symlink("/proc/self/exe", unknown).parent_path() : fs::path(options.game));
    if (!options.data.empty()) {
        settings = fullPath(options.data);
        documents = settings / "documents/";
        caches = settings / "caches/";
        return;
    }
    const std::string own = folderName(options.id);
    settings = fullPath(userFolder("XDG_CONFIG_HOME", ".config") / own);
    documents = fullPath(userFolder("XDG_DATA_HOME", ".local/share") / own);
    caches = fullPath(userFolder("XDG_CACHE_HOME", ".cache") / own);
}

}
