#pragma once

#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

namespace cc {

/// Exchanges lines of text with any number of clients, on a thread of its own. The number of a client is never used
/// again.
class ConsoleServer {
public:
    /// Called on the server's thread: for each line, and without a line when the client has closed its side.
    using OnLine = std::function<void(int client, std::optional<std::string> line)>;

    ConsoleServer(std::string greeting, OnLine onLine);
    ~ConsoleServer();
    ConsoleServer(const ConsoleServer&) = delete;

    void start(int listeningSocket);   // takes ownership of the socket
    void stop();
    bool isRunning() const { return _thread.joinable(); }

    // Any thread may call these functions. They never wait for a client, and drop text for clients that have left.
    void send(int client, std::string_view text) { post({client, std::string(text), false}); }
    void sendToAll(std::string_view text) { post({everybody, std::string(text), false}); }
    void disconnect(int client) { post({client, {}, true}); }   // after all earlier text was sent

private:
    class Socket {
    public:
        explicit Socket(int socket) : _socket(socket) {}
        Socket(Socket&& other) noexcept : _socket(std::exchange(other._socket, -1)) {}
        Socket& operator=(Socket&& other) noexcept
        {
            std::swap(_socket, other._socket);
            return *this;
        }
        ~Socket();
        operator int() const { return _socket; }

    private:
        int _socket;
    };
    struct Client {
        int number;
        Socket socket;
        std::string input = {}, output = {};
        bool silent = false;    // the client has closed its side
        bool leaving = false;   // disconnected as soon as its output was sent
        bool gone = false;
    };
    struct Message {
        int client;
        std::string text;
        bool last;
    };
    static constexpr int everybody = 0;

    void post(Message message);
    void run(Socket listening);
    void waitForWork(int listening);
    void accept(int listening);
    void distributeMessages();
    void read(Client& client);
    void write(Client& client);

    const std::string _greeting;
    const OnLine _onLine;
    std::thread _thread;
    Socket _wake;   // readable when there is a message, or when the thread has to stop

    std::mutex _mutex;   // guards _messages and _stopping
    std::vector<Message> _messages;
    bool _stopping = true;

    std::vector<Client> _clients;   // used only by the server's thread, like _lastNumber
    int _lastNumber = everybody;
};

}
