#pragma once

#include <string>

namespace platform {

/// Of an open file, folder or socket, which it closes. Negative when that could not be opened.
class Descriptor {
public:
    explicit Descriptor(int number) : _number(number) {}
    ~Descriptor();
    Descriptor(const Descriptor&) = delete;
    operator int() const { return _number; }

    bool close();   // false when not all has been written

private:
    int _number;
};

Descriptor openFolder(const std::string& folder);

enum class Folders { one, withAllBelow };
/// Removes what clients that were killed had begun to write.
void removeParts(const std::string& folder, Folders folders);

/// Keeps other processes from locking the same folder, for as long as it lives.
class FolderLock {
public:
    /// Waits for a moment: one that was just killed may hold it for that long.
    explicit FolderLock(const std::string& folder);

    bool isTaken() const { return _isTaken; }    // by another process
    int descriptor() const { return _folder; }   // of the open folder

private:
    const Descriptor _folder;
    bool _isTaken = false;
};

}
