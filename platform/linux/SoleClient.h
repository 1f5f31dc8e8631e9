#pragma once

#include "platform/linux/Files.h"

#include <optional>
#include <string>

namespace platform {

/// Of the clients that have the same files only one plays, since each would write over what the other saves. Those that are
/// started later leave their link with it.
class SoleClient {
public:
    explicit SoleClient(const std::string& folder);
    ~SoleClient();
    SoleClient(const SoleClient&) = delete;

    bool isTaken() const { return _folder.isTaken(); }   // another one plays
    std::optional<std::string> nextLink() const;         // empty when it was started without one

    /// False when nobody plays with that folder.
    static bool leaveLink(const std::string& folder, const std::string& link);

private:
    const FolderLock _folder;
    const Descriptor _socket;
};

}
