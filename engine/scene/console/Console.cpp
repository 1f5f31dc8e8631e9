#include "engine/scene/console/Console.h"

#include "engine/base/Log.h"
#include "engine/base/Scanning.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "platform/Platform.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>

namespace cc {

using namespace std::string_view_literals;

namespace {

// These texts are sent with their terminating zero.
constexpr std::string_view prompt = "> \0"sv, unknownCommand = "Unknown command. Type 'help' for options\n\0"sv,
                           noUploadArguments = "upload: invalid args! Type 'help' for options\n\0"sv,
                           invalidFileName = "upload: invalid file name!\n\0"sv, noFile = "can't create file!\n\0"sv;
constexpr std::string_view uploadCommand = "upload";
constexpr std::size_t longestCommand = 511, mostLines = 10000;
constexpr double secondsInFrame = 0.001;   // the time that commands may take in each frame

std::mutex consoleMutex;
Console* theConsole = nullptr;   // set by the main thread; other threads may log meanwhile

void logToConsole(std::string_view line)
{
    std::lock_guard lock(consoleMutex);
    if (theConsole) theConsole->log(line);
}

void setConsole(Console* console)
{
    std::lock_guard lock(consoleMutex);
    theConsole = console;
    setLogSink(console ? logToConsole : nullptr);
}

/// Runs commands on the main thread soon, because a paused game has only few frames.
void callMainThread()
{
    auto* platform = platform::Platform::getInstance();
    if (!platform) return;
    platform->runLoop().post([] {
        if (theConsole) theConsole->update();
    });
}

/// Splits the text at its first space.
std::pair<std::string_view, std::string_view> splitOff(std::string_view text)
{
    const auto blank = std::min(text.find(' '), text.size());
    return {text.substr(0, blank), text.substr(std::min(blank + 1, text.size()))};
}

bool isFileName(std::string_view name)
{
    return !name.empty() && !name.starts_with('.') && name.find_first_of(":/\\?%*<>\"|\r\n\t\0"sv) == name.npos;
}

/// Decodes a file that may have been encoded in pieces, each with padding of its own. Empty if a piece is malformed.
std::optional<std::vector<std::uint8_t>> decodePieces(std::string_view base64)
{
    std::vector<std::uint8_t> bytes;
    while (!base64.empty()) {
        const auto end = std::min(base64.find_first_not_of('=', base64.find('=')), base64.size());
        const Data piece = base64Decode(base64.substr(0, end));
        if (!piece.getBytes()) return {};
        bytes.insert(bytes.end(), piece.bytes().begin(), piece.bytes().end());
        base64.remove_prefix(end);
    }
    return bytes;
}

}

Console::Console() : _address(INADDR_LOOPBACK), _server(std::string(prompt), std::bind_front(&Console::receive, this))
{
    setConsole(this);
}

Console::~Console()
{
    if (theConsole == this) setConsole(nullptr);   // a second call of Director::init has replaced it already
}

bool Console::listenOnTCP(int port)
{
    if (complainIfRunning()) return false;
    if (port < 0 || port > 0xffff) return cc::log("net_listen: there is no port %d", port), false;
    const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(_address);
    socklen_t size = sizeof address;
    if (bind(socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(socket, SOMAXCONN) != 0) {
        cc::log("net_listen: port %d: %s", port, std::strerror(errno));
        close(socket);
        return false;
    }
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
    cc::log("Console: listening on  %s : %d", inet_ntoa(address.sin_addr), ntohs(address.sin_port));
    return listenOnFileDescriptor(socket);
}

bool Console::listenOnFileDescriptor(int socket)
{
    if (complainIfRunning()) return false;
    int listening = 0;
    socklen_t size = sizeof listening;
    if (getsockopt(socket, SOL_SOCKET, SO_ACCEPTCONN, &listening, &size) != 0 || !listening)
        return cc::log("Console: descriptor %d is no listening socket", socket), false;
    fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
    _uploadFolder = FileUtils::getInstance()->getWritablePath();
    _server.start(socket);
    return true;
}

void Console::update()
{
    const double end = platform::monotonicSeconds() + secondsInFrame;
    for (Line line; nextLine(line);) {
        run(line);
        if (platform::monotonicSeconds() > end) return;
    }
}

void Console::sendPrompt(int client) { send(client, prompt); }

void Console::log(std::string_view text)
{
    if (_sendLog) _server.sendToAll(text);
}

bool Console::complainIfRunning() const
{
    if (_server.isRunning()) cc::log("Console already started. 'stop' it before calling 'listen' again");
    return _server.isRunning();
}

void Console::receive(int client, std::optional<std::string> line)
{
    // Write uploaded files on the server's thread, because this takes longer than a frame.
    if (line && line->starts_with(uploadCommand)) {
        send(client, upload(std::string_view(*line).substr(uploadCommand.size())));
        return sendPrompt(client);
    }
    if (line) line = line->substr(0, longestCommand);
    std::lock_guard lock(_linesMutex);
    if (_lines.size() == mostLines) return disconnect(client);
    if (_lines.empty()) callMainThread();
    _lines.push_back({client, std::move(line)});
}

/// Writes a file. The arguments are its name and its content in base64. Returns an error message, or an empty text.
std::string_view Console::upload(std::string_view arguments) const
{
    if (!arguments.starts_with(' ')) return noUploadArguments;
    const auto [name, base64] = splitOff(arguments.substr(1));
    const bool hasNoContent = name.end() == arguments.end();   // without content, an existing file would become empty
    if (hasNoContent || !isFileName(name)) return invalidFileName;
    const auto content = decodePieces(base64);
    if (!content || !platform::writeFile(_uploadFolder + std::string(name), *content)) return noFile;
    FileUtils::getInstance()->purgeCachedEntries();
    return {};
}

bool Console::nextLine(Line& line)
{
    std::lock_guard lock(_linesMutex);
    if (_lines.empty()) return false;
    line = std::move(_lines.front());
    _lines.pop_front();
    return true;
}

void Console::run(const Line& line)
{
    if (!line.text) return disconnect(line.client);   // after the answers to its earlier commands
    const auto [name, arguments] = splitOff(*line.text);
    const auto command = _commands.find(std::string(trim(name)));
    if (command == _commands.end()) send(line.client, unknownCommand);
    else command->second.callback(line.client, std::string(trim(arguments)));
    sendPrompt(line.client);
}

}
