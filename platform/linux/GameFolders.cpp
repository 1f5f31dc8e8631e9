#include "platform/linux/GameFolders.h"

#include "platform/Platform.h"

#include <cstdlib>

namespace fs = std::filesystem;

namespace platform {

namespace {

/// A folder of the user: where `variable` says, or at its usual place.
fs::path userFolder(const char* variable, const char* usual)
{
    if (const char* folder = std::getenv(variable); folder && fs::path(folder).is_absolute()) return folder;
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / usual;
}

/// Stays relative where the folder that the process works in is gone.
fs::path fullPath(const fs::path& folder)
{
    std::error_code error;
    const fs::path full = fs::absolute(folder, error);
    return (error ? folder : full).lexically_normal() / "";
}

/// An id must not lead out of the user's folder.
std::string folderName(const std::string& id)
{
    const std::string last = fs::path(id).filename().c_str();   // no file system takes a zero byte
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
