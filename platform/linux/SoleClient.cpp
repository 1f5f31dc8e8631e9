#include "platform/linux/SoleClient.h"

#include "platform/Platform.h"

#include <array>
#include <cerrno>
#include <cstdio>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace platform {

namespace {

constexpr char socketName[] = ".running";
constexpr std::size_t longestLink = 1 << 16;

int openFolder(const std::string& folder) { return open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); }

int openSocket() { return socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }

/// Calls `bind` or `connect`. An address has little room for a path, so it leads through the open folder.
bool address(auto call, int socket, int folder)
{
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    std::snprintf(address.sun_path, sizeof address.sun_path, "/proc/self/fd/%d/%s", folder, socketName);
    return call(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

}

SoleClient::SoleClient(const std::string& folder) : _folder(openFolder(folder))
{
    using namespace std::chrono_literals;
    const double end = monotonicSeconds() + 0.5;
    const auto isLocked = [this] { return flock(_folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; };
    while ((_isTaken = isLocked()) && monotonicSeconds() < end) std::this_thread::sleep_for(10ms);
    if (_isTaken) return;
    unlinkat(_folder, socketName, 0);   // of one that was killed
    _socket = openSocket();
    address(bind, _socket, _folder);
}

SoleClient::~SoleClient()
{
    if (!_isTaken) unlinkat(_folder, socketName, 0);
    close(_socket);
    close(_folder);
}

std::optional<std::string> SoleClient::nextLink() const
{
    std::array<char, longestLink> link;
    const ssize_t size = recv(_socket, link.data(), link.size(), 0);
    return size < 0 ? std::nullopt : std::optional(std::string(link.data(), size));
}

bool SoleClient::leaveLink(const std::string& folder, const std::string& link)
{
    const int place = openFolder(folder), socket = openSocket();
    const bool isLeft = link.size() <= longestLink && address(connect, socket, place) &&
                        send(socket, link.data(), link.size(), 0) == ssize_t(link.size());
    close(socket);
    close(place);
    return isLeft;
}

}
