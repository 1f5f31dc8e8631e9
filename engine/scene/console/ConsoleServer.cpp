#include "engine/scene/console/ConsoleServer.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

namespace cc {

namespace {

constexpr std::size_t mostClients = 256;
constexpr std::size_t longestLine = 64 << 20;     // in bytes, enough for an uploaded file
constexpr std::size_t longestOutput = 16 << 20;   // in bytes, of text that a client hasn't read yet

/// Whether this is the first line of an HTTP request or of a TLS handshake. Any website can let the browser send these,
/// with commands in the body of the request or in the session ID of the handshake.
bool isFromBrowser(std::string_view line) { return line.ends_with(" HTTP/1.1\r") || line.starts_with('\x16'); }

}

ConsoleServer::Socket::~Socket()
{
    if (_socket >= 0) close(_socket);
}

ConsoleServer::ConsoleServer(std::string greeting, OnLine onLine)
    : _greeting(std::move(greeting)), _onLine(std::move(onLine)), _wake(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC))
{}

ConsoleServer::~ConsoleServer() { stop(); }

void ConsoleServer::start(int listeningSocket)
{
    {
        std::lock_guard lock(_mutex);
        _stopping = false;
    }
    _thread = std::thread([this, listeningSocket] { run(Socket(listeningSocket)); });
}

void ConsoleServer::stop()
{
    if (!isRunning()) return;
    {
        std::lock_guard lock(_mutex);
        _stopping = true;
        _messages.clear();
    }
    eventfd_write(_wake, 1);
    _thread.join();
}

void ConsoleServer::post(Message message)
{
    {
        std::lock_guard lock(_mutex);
        if (_stopping) return;
        _messages.push_back(std::move(message));
    }
    eventfd_write(_wake, 1);
}

void ConsoleServer::run(Socket listening)
{
    while (true) {
        waitForWork(listening);
        {
            std::lock_guard lock(_mutex);
            if (_stopping) break;
        }
        distributeMessages();
        for (Client& client : _clients) {
            read(client);
            write(client);
        }
        std::erase_if(_clients, [](const Client& client) { return client.gone; });
        accept(listening);
    }
    _clients.clear();
}

void ConsoleServer::waitForWork(int listening)
{
    std::vector<pollfd> sockets{{_wake, POLLIN, 0}, {_clients.size() < mostClients ? listening : -1, POLLIN, 0}};
    for (const Client& client : _clients) {
        const short events = (client.silent ? 0 : POLLIN) | (client.output.empty() ? 0 : POLLOUT);
        sockets.push_back({events ? int(client.socket) : -1, events, 0});
    }
    poll(sockets.data(), sockets.size(), -1);
    eventfd_t count;
    eventfd_read(_wake, &count);
}

void ConsoleServer::accept(int listening)
{
    while (_clients.size() < mostClients) {
        Socket socket(accept4(listening, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        if (socket < 0) return;
        _clients.push_back({.number = ++_lastNumber, .socket = std::move(socket)});
        _clients.back().output = _greeting;
    }
}

void ConsoleServer::distributeMessages()
{
    std::vector<Message> messages;
    {
        std::lock_guard lock(_mutex);
        messages.swap(_messages);
    }
    for (const Message& message : messages)
        for (Client& client : _clients) {
            if (client.leaving || (message.client != everybody && message.client != client.number)) continue;
            if (client.output.size() > longestOutput) client.gone = true;
            client.output += message.text;
            client.leaving = message.last;
        }
}

void ConsoleServer::read(Client& client)
{
    char buffer[1 << 14];
    const ssize_t size = client.silent ? -1 : recv(client.socket, buffer, sizeof buffer, MSG_DONTWAIT);
    if (size < 0 && (client.silent || errno == EAGAIN || errno == EINTR)) return;
    if (size <= 0) {
        client.silent = true;
        return _onLine(client.number, std::nullopt);
    }
    std::string_view received(buffer, size);
    for (auto end = received.find('\n'); end != received.npos; end = received.find('\n')) {
        client.input += received.substr(0, end);
        received.remove_prefix(end + 1);
        if (isFromBrowser(client.input)) {
            client.gone = true;
            return;
        }
        _onLine(client.number, std::exchange(client.input, {}));
    }
    client.input += received;
    if (client.input.size() > longestLine) client.gone = true;
}

void ConsoleServer::write(Client& client)
{
    if (!client.output.empty()) {
        const ssize_t size =
            ::send(client.socket, client.output.data(), client.output.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        if (size >= 0) client.output.erase(0, size);
        else if (errno != EAGAIN && errno != EINTR) client.gone = true;
    }
    if (client.leaving && client.output.empty()) client.gone = true;
}

}
