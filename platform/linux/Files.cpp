#include "platform/linux/Files.h"

#include "platform/Platform.h"

#include <atomic>
#include <cerrno>
#include <filesystem>
#include <thread>
#include <utility>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace platform {

namespace {

constexpr const char* partPrefix = ".part-";   // the names of temporary files begin with this

/// Creates a temporary file in the same folder as another file, and stores its path in `name`.
int openPart(const fs::path& beside, fs::path& name)
{
    static std::atomic<unsigned> count = 0;
    int file;
    do {   // the name may exist: in a container, a killed client may have had the same process ID
        name = beside.parent_path() / (partPrefix + std::to_string(getpid()) + "-" + std::to_string(count++));
        file = open(name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    } while (file < 0 && errno == EEXIST);
    return file;
}

/// Calls `read` or `write` until all bytes are transferred. False after an error, or if the file ends before.
bool transfer(auto move, int file, auto* bytes, std::size_t size)
{
    while (size > 0) {
        const ssize_t moved = move(file, bytes, size);
        if (moved < 0 && errno == EINTR) continue;
        if (moved <= 0) return false;
        bytes += moved;
        size -= moved;
    }
    return true;
}

/// Gives a new file the owner and the mode of the old one, which the player may have made private. The owner is
/// different if the game runs as root this time.
void copyOwner(const struct stat& from, int to)
{
    if (fchown(to, from.st_uid, from.st_gid) == 0 || from.st_uid == geteuid()) fchmod(to, from.st_mode & 07777);
}

/// Writes a folder to the disk, because otherwise a new file in it could be lost in a power cut. Some file systems
/// don't support that, which is no failure.
bool syncFolder(const fs::path& folder)
{
    const Descriptor file = openFolder(folder.empty() ? "." : folder);
    return file < 0 || fsync(file) == 0 || errno == EINVAL;
}

}

Descriptor::~Descriptor()
{
    if (_number >= 0) close();
}

bool Descriptor::close() { return ::close(std::exchange(_number, -1)) == 0; }

Descriptor openFolder(const std::string& folder)
{
    return Descriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
}

void removeParts(const std::string& folder, Folders folders)
{
    std::error_code error;
    fs::recursive_directory_iterator file(folder, fs::directory_options::skip_permission_denied, error);
    for (; !error && file != end(file); file.increment(error)) {
        std::error_code ignored;
        if (folders == Folders::one) file.disable_recursion_pending();
        if (file->path().filename().native().starts_with(partPrefix)) fs::remove(*file, ignored);
    }
}

FolderLock::FolderLock(const std::string& folder) : _folder(openFolder(folder))
{
    using namespace std::chrono_literals;
    const double end = monotonicSeconds() + 0.5;
    const auto isLocked = [this] { return flock(_folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; };
    _isTaken = isLocked();
    while (_isTaken && monotonicSeconds() < end) {
        std::this_thread::sleep_for(10ms);
        _isTaken = isLocked();
    }
}

bool readFile(const std::string& path, const std::function<void*(std::size_t size)>& allocate)
{
    const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));   // or a pipe would block
    struct stat status;
    if (file < 0 || fstat(file, &status) != 0) return false;
    errno = S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
    if (!S_ISREG(status.st_mode)) return false;
    errno = status.st_size > 0 ? EFBIG : ENODATA;   // the reason if `allocate` returns null
    auto* bytes = static_cast<std::uint8_t*>(allocate(status.st_size));
    return bytes && transfer(read, file, bytes, status.st_size);
}

std::optional<std::string> readFile(const std::string& path, std::size_t largest)
{
    std::string text;
    const auto allocate = [&](std::size_t size) { return size > largest ? nullptr : (text.resize(size), text.data()); };
    return readFile(path, allocate) ? std::optional(std::move(text)) : std::nullopt;
}

bool writeFile(const std::string& path, std::span<const std::uint8_t> bytes, Durability durability)
{
    std::error_code error;
    fs::path target = fs::canonical(path, error);   // replaces the target of a link, not the link
    if (error) target = path;
    struct stat old;
    const bool isNew = stat(target.c_str(), &old) != 0;
    if (isNew ? errno != ENOENT || !target.has_filename() : !S_ISREG(old.st_mode)) {
        if (!isNew) errno = S_ISDIR(old.st_mode) ? EISDIR : EEXIST;
        return false;
    }
    fs::path part;
    Descriptor file(openPart(target, part));
    if (file < 0) return false;
    if (!isNew) copyOwner(old, file);
    const bool survivesPowerCut = durability == Durability::survivesPowerCut;
    const bool isWritten = transfer(write, file, bytes.data(), bytes.size()) && (!survivesPowerCut || fsync(file) == 0);
    if (file.close() && isWritten && rename(part.c_str(), target.c_str()) == 0)
        return !survivesPowerCut || syncFolder(target.parent_path());
    const int reason = errno;
    unlink(part.c_str());
    errno = reason;
    return false;
}

}
