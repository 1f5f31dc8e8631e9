#include "platform/linux/SingleInstance.h"

#include "platform/Platform.h"

#include <array>
#include <cstdio>

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace platform {

namespace {

constexpr char socketName[] = ".running";
constexpr std::size_t longestLink = 1 << 16;

Descriptor openSocket() { return Descriptor(socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)); }

/// Calls `bind` or `connect`. The path of a socket can have only 107 characters, so it refers to the folder by its
/// descriptor.
bool address(auto call, int socket, int folder)
{
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    std::snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s", folder, socketName);
    return call(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

}

SingleInstance::SingleInstance(const std::string& folder) : _folder(folder), _socket(openSocket())
{
    if (isTaken()) return;
    unlinkat(_folder.descriptor(), socketName, 0);   // left over if the last client was killed
    address(bind, _socket, _folder.descriptor());
}

SingleInstance::~SingleInstance()
{
    if (!isTaken()) unlinkat(_folder.descriptor(), socketName, 0);
}

std::optional<std::string> SingleInstance::nextLink() const
{
    std::array<char, longestLink> link;
    const ssize_t size = recv(_socket, link.data(), link.size(), 0);
    return size < 0 ? std::nullopt : std::optional(std::string(link.data(), size));
}

bool SingleInstance::sendLink(const std::string& folder, const std::string& link)
{
    const Descriptor directory = openFolder(folder), socket = openSocket();
    return link.size() <= longestLink && address(connect, socket, directory) &&
           send(socket, link.data(), link.size(), 0) == ssize_t(link.size());
}

}
