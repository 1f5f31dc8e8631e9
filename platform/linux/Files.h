#pragma once

#include <string>

namespace platform {

/// Owns the descriptor of an open file, folder or socket. It is negative if that couldn't be opened.
class Descriptor {
public:
    explicit Descriptor(int number) : _number(number) {}
    ~Descriptor();
    Descriptor(const Descriptor&) = delete;
    operator int() const { return _number; }

    bool close();   // false if not all bytes could be written

private:
    int _number;
};

Descriptor openFolder(const std::string& folder);

enum class Folders { one, withAllBelow };
/// Removes temporary files that were left over when a client was killed, see writeFile.
void removeParts(const std::string& folder, Folders folders);

/// Locks a folder until it is destroyed. Only one process can lock a folder at a time.
class FolderLock {
public:
    /// Waits for up to half a second, because a process that was just killed keeps its lock for a moment.
    explicit FolderLock(const std::string& folder);

    bool isTaken() const { return _isTaken; }    // another process has locked the folder
    int descriptor() const { return _folder; }   // of the open folder

private:
    const Descriptor _folder;
    bool _isTaken = false;
};

}
