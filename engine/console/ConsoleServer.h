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

/// Speaks with any number of clients at a time, line by line, on a thread of its own. A client has a number that nobody
/// gets after it.
class ConsoleServer {
public:
    /// Is called on the server's thread: for each line, and without one when the client has closed its side.
    using OnLine = std::function<void(int client, std::optional<std::string> line)>;

    ConsoleServer(std::string greeting, OnLine onLine);
    ~ConsoleServer();
    ConsoleServer(const ConsoleServer&) = delete;

    void start(int listeningSocket);   // takes it over
    void stop();
    bool isRunning() const { return _thread.joinable(); }

    // Any thread may call these, and never waits for a client. One that has left misses what it is sent.
    void send(int client, std::string_view text) { post({client, std::string(text), false}); }
    void sendToAll(std::string_view text) { post({everybody, std::string(text), false}); }
    void disconnect(int client) { post({client, {}, true}); }   // after what was sent before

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
        bool silent = false;    // will send nothing more
        bool leaving = false;   // goes when it has got its output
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
    Socket _wake;   // readable when there is a message, or nothing more to do

    std::mutex _mutex;   // for the next two
    std::vector<Message> _messages;
    bool _stopping = true;

    std::vector<Client> _clients;   // the thread's own, as is the rest
    int _lastNumber = everybody;
};

}
