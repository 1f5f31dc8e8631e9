#pragma once

#include "platform/linux/Files.h"

#include <optional>
#include <string>

namespace platform {

/// Makes sure that only one client runs with the same folders, because two would overwrite each other's files. A client
/// that is started later can pass a link to the first one.
class SingleInstance {
public:
    explicit SingleInstance(const std::string& folder);
    ~SingleInstance();
    SingleInstance(const SingleInstance&) = delete;

    bool isTaken() const { return _folder.isTaken(); }   // another client is already running
    /// Returns the link of the next client that was started later, or an empty text if it had no link. Returns nothing
    /// if there was no such client.
    std::optional<std::string> nextLink() const;

    /// Passes a link to the client that is running with this folder. False if there is none.
    static bool sendLink(const std::string& folder, const std::string& link);

private:
    const FolderLock _folder;
    const Descriptor _socket;
};

}
