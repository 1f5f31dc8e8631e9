#include "engine/network/Package.h"

#include "engine/file/FileUtils.h"
#include "engine/network/Libraries.h"

#include <minizip/unzip.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <fstream>
#include <vector>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace cc::network {
namespace {

namespace fs = std::filesystem;

/// The folder in which unpacked files wait until the whole archive has turned out to be undamaged.
constexpr const char* stagingName = "update-temp-files";

/// A symbolic link to that folder. It exists only while the files are being moved to their final paths, so a link that
/// is there at the start of the game means an interrupted update. Its path is relative, so that it still leads to the
/// right files after the player has copied or moved the whole data folder. Older versions wrote an absolute path.
fs::path linkToStaging() { return FileUtils::getInstance()->getWritablePath() + "unfinished-update"; }

/// Calls `move` for each file and folder that has to be moved, with its final path. If a folder exists already at its
/// final path, its content is moved instead.
void forEachMove(const fs::path& staging, const fs::path& folder, const auto& move)
{
    for (const fs::directory_entry& entry : fs::directory_iterator(staging)) {
        const fs::path target = folder / entry.path().filename();
        if (entry.is_directory() && fs::is_directory(target)) forEachMove(entry, target, move);
        else move(entry, target);
    }
}

void moveIntoPlace(const Installed& installed)
{
    const fs::path staging = fs::canonical(linkToStaging()), folder = staging.parent_path();
    forEachMove(staging, folder, [](const fs::directory_entry& entry, const fs::path& target) {
        // In the old version, this path may have been a folder and now be a file, or the other way round.
        if (entry.is_directory() != fs::is_directory(target)) fs::remove_all(target);
        fs::rename(entry, target);
    });
    sync(folder);
    if (installed) installed(folder);
    fs::remove_all(staging);
    fs::remove(linkToStaging());
}

/// One run of `unpack`. Functions of std::filesystem throw exceptions when they fail, so the other steps do the same.
class Unpacker {
public:
    Unpacker(const fs::path& archive, const fs::path& folder, std::stop_token stop)
        : _zip(unzOpen64(archive.c_str())),
          _folder(fs::canonical(folder)),
          _staging(_folder / stagingName),
          _reserved{_staging, fs::weakly_canonical(archive), fs::weakly_canonical(linkToStaging())},
          _stop(stop)
    {}
    ~Unpacker()
    {
        std::error_code ignored;
        if (!fs::exists(linkToStaging(), ignored)) fs::remove_all(_staging, ignored);
    }

    void extractAll()
    {
        unz_global_info64 archive;
        require(_zip && unzGetGlobalInfo64(_zip.get(), &archive) == UNZ_OK, "it isn't a zip archive");
        fs::remove_all(_staging);   // an interrupted run may have left it
        fs::create_directory(_staging);
        for (ZPOS64_T i = 0; i < archive.number_entry; ++i) {
            require((i == 0 ? unzGoToFirstFile : unzGoToNextFile)(_zip.get()) == UNZ_OK, "its file list is damaged");
            extractEntry();
        }
    }

    /// Checks that all files can be moved, because a failure in the middle would leave a mix of two versions.
    void preparePlace()
    {
        forEachMove(_staging, _folder, [this](const fs::directory_entry&, const fs::path& target) {
            const fs::path parent = target.parent_path();
            require(takesFiles(parent), "no file can be moved into '" + parent.string() + "'");
        });
        sync(_folder);
        fs::create_directory_symlink(fs::relative(_staging, linkToStaging().parent_path()), linkToStaging());
        sync(linkToStaging().parent_path());   // the link may be on another disk than the files
    }

private:
    static void require(bool holds, const std::string& problem)
    {
        if (!holds) throw std::runtime_error(problem);
    }

    void extractEntry()
    {
        unz_file_info64 entry;
        char name[4096];
        require(unzGetCurrentFileInfo64(_zip.get(), &entry, name, sizeof name, nullptr, 0, nullptr, 0) == UNZ_OK &&
                    entry.size_filename < sizeof name,
            "its file list is damaged");
        constexpr int dos = 0;   // archives that were made on Windows may have backslashes in their paths
        if (entry.version >> 8 == dos && !std::strchr(name, '/'))
            std::replace(name, name + entry.size_filename, '\\', '/');
        const fs::path path = fs::path(name).relative_path().lexically_normal();
        const fs::path target = fs::weakly_canonical(_folder / path);   // a link in the folder may lead out of it
        require(!climbs(path) && isBelow(target, _folder), "'" + path.string() + "' is outside the folder");
        const bool isReserved = std::ranges::any_of(_reserved, std::bind_front(isBelow, target));
        require(!isReserved, "'" + path.string() + "' is a name that is reserved for updates");
        fs::create_directories(_staging / path.parent_path());
        if (!path.has_filename() || path == ".") return;

        require(entry.uncompressed_size <= fs::space(_folder).available, "the disk is too full");
        require(extractFile(_staging / path, entry.uncompressed_size), "'" + path.string() + "' is damaged");
    }

    static bool climbs(const fs::path& relative) { return !relative.empty() && *relative.begin() == ".."; }
    static bool isBelow(const fs::path& path, const fs::path& folder)
    {
        return !climbs(path.lexically_relative(folder));
    }

    /// Whether files can be moved into the folder: the game must be allowed to write there, and it must be on the same
    /// disk.
    bool takesFiles(const fs::path& folder) const
    {
        struct stat target, staging;
        return access(folder.c_str(), W_OK | X_OK) == 0 && stat(folder.c_str(), &target) == 0 &&
               stat(_staging.c_str(), &staging) == 0 && target.st_dev == staging.st_dev;
    }

    bool extractFile(const fs::path& path, std::uint64_t size)
    {
        if (unzOpenCurrentFile(_zip.get()) != UNZ_OK) return false;
        std::ofstream file(path, std::ios::binary);
        for (int got; (got = unzReadCurrentFile(_zip.get(), _buffer.data(), _buffer.size())) > 0; size -= got) {
            require(!_stop.stop_requested(), "the game has ended");
            file.write(_buffer.data(), got);
        }
        require(bool(file.flush()), "'" + path.string() + "' can't be written");
        return unzCloseCurrentFile(_zip.get()) == UNZ_OK && size == 0;   // closing compares the checksum
    }

    const Owned<void, unzClose> _zip;
    const fs::path _folder, _staging;
    const std::array<fs::path, 3> _reserved;
    const std::stop_token _stop;
    std::vector<char> _buffer = std::vector<char>(64 << 10);
};

}

std::string unpack(const fs::path& archive, const fs::path& folder, std::stop_token stop, const Installed& installed)
{
    try {
        Unpacker unpacker(archive, folder, stop);
        unpacker.extractAll();
        unpacker.preparePlace();
        moveIntoPlace(installed);
        return {};
    } catch (const std::runtime_error& problem) {
        return problem.what();
    }
}

std::string finishUnpacking(const Installed& installed)
{
    try {
        if (fs::exists(linkToStaging())) moveIntoPlace(installed);
        else if (fs::is_symlink(linkToStaging())) fs::remove(linkToStaging());   // its folder has been deleted
        return {};
    } catch (const std::runtime_error& problem) {
        return problem.what();
    }
}

void sync(const fs::path& folder)
{
    const int open = ::open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    syncfs(open);
    close(open);
}

}
