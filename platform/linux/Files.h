#pragma once

#include <string>

namespace platform {

int openFolder(const std::string& folder);   // the descriptor is the caller's to close

enum class Folders { one, withAllBelow };
/// Removes what clients that were killed had begun to write.
void removeParts(const std::string& folder, Folders folders);

/// Keeps other processes from locking the same folder, for as long as it lives.
class FolderLock {
public:
    /// Waits for a moment: one that was just killed may hold it for that long.
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    bool isTaken() const { return _isTaken; }    // by another process
    int descriptor() const { return _folder; }   // of the open folder

private:
    const int _folder;
    bool _isTaken = false;
};

}
