#include "platform/linux/GameFolders.h"

#include "platform/Platform.h"
#include "platform/linux/Files.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace fs = std::filesystem;

namespace platform {

namespace {

constexpr const char* noteName = ".game";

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
    return ((error ? folder : full) / "").lexically_normal();
}

/// A name must not lead out of the folder.
std::string folderName(const std::string& name)
{
    const std::string last = fs::path(name.c_str()).filename();   // no file system takes a zero byte
    return last.empty() || last.starts_with('.') ? "game" : last;
}

/// What tells a game from others.
struct Identity {
    std::size_t claimTo(const std::string& folder, const std::optional<std::string>& noted) const;
    std::size_t claimToThatOf(const fs::path& game) const;

    const std::string path, title;
    const std::string id;   // empty for none
    const std::string owner = id.empty() ? path : id;
};

/// Of all folders the game gets the one with the highest number, and none with 0.
std::size_t Identity::claimTo(const std::string& folder, const std::optional<std::string>& noted) const
{
    constexpr auto certain = std::numeric_limits<std::size_t>::max(), sameTitle = certain - 1;
    if (!noted) return folder == title ? sameTitle : folder == id;   // of an older client, or no game's
    if (*noted == owner) return certain;
    if (noted->starts_with('/')) return claimToThatOf(*noted);
    return !id.empty() && *noted == title ? sameTitle : 0;   // of a version without an id
}

/// A game that had neither an id nor a title. Of several that are gone, the one whose path ended most like this was moved
/// here.
std::size_t Identity::claimToThatOf(const fs::path& game) const
{
    std::error_code error;
    const std::string& old = game.native();
    if (fs::equivalent(game, path, error)) return old.size() + path.size();   // it may have both now
    if (fs::exists(game, error) || error || folderName(game) != title) return 0;
    return std::mismatch(old.rbegin(), old.rend(), path.rbegin(), path.rend()).first - old.rbegin();
}

/// The name of the game's folders in those of the user.
std::string findOwn(const fs::path& settings, const Identity& game)
{
    std::error_code ignored;
    std::string own;
    std::size_t best = 0;
    for (const fs::directory_entry& entry : fs::directory_iterator(settings, ignored)) {
        const std::string folder = entry.path().filename();
        const std::size_t claim = game.claimTo(folder, readFile(entry.path() / noteName));
        if (claim > best) best = claim, own = folder;
    }
    if (!own.empty()) return own;

    const std::string usual = game.id.empty() ? game.title : game.id;
    const auto isFree = [&](const fs::path& folder) {
        return !fs::exists(folder, ignored) || fs::is_empty(folder, ignored);   // a full disk took no note
    };
    own = usual;
    for (int number = 2; !isFree(settings / own); ++number) own = usual + '-' + std::to_string(number);
    return own;
}

}

GameFolders::GameFolders(const Options& options)
{
    std::error_code ignored;
    game = fullPath(
        options.game.empty() ? fs::read_symlink("/proc/self/exe", ignored).parent_path() : fs::path(options.game));
    if (!options.data.empty()) {
        settings = fullPath(options.data);
        documents = settings / "documents/";
        caches = settings / "caches/";
        return;
    }
    const Identity identity{
        game.parent_path(), folderName(options.name), options.id.empty() ? "" : folderName(options.id)};
    const fs::path ofAll = fullPath(userFolder("XDG_CONFIG_HOME", ".config"));
    fs::create_directories(ofAll, ignored);
    const FolderLock lock(ofAll);   // two games that start at once must not take the same folders
    const std::string own = findOwn(ofAll, identity) + '/';
    settings = ofAll / own;
    documents = fullPath(userFolder("XDG_DATA_HOME", ".local/share") / own);
    caches = fullPath(userFolder("XDG_CACHE_HOME", ".cache") / own);
    owner = identity.owner;
    fs::create_directories(settings, ignored);
    if (!isNoted() && !FolderLock(settings).isTaken()) noteOwner();   // an older version may be playing with them
}

bool GameFolders::isNoted() const { return owner.empty() || readFile(settings / noteName) == owner; }

void GameFolders::noteOwner() const
{
    if (isNoted()) return;
    writeFile(settings / noteName, {reinterpret_cast<const std::uint8_t*>(owner.data()), owner.size()});
}

}
