#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Ref.h"
#include "engine/scene/console/ConsoleServer.h"

#include <atomic>
#include <deque>
#include <map>

namespace cc {

/// Lets developers inspect and control the running game. Commands are lines of text from a TCP connection, and run
/// between two frames.
class Console : public ScriptObject {
public:
    struct Command {
        std::string name, help;
        Callback<void(int client, const std::string& arguments)> callback;
    };

    Console();
    ~Console() override;

    /// The IPv4 address on which the console will listen. By default, only this machine can connect, because clients
    /// control the game.
    void setAddress(std::uint32_t address) { _address = address; }
    bool listenOnTCP(int port);                // 0 selects a free port
    bool listenOnFileDescriptor(int socket);   // takes ownership of the socket
    void stop() { _server.stop(); }
    void addCommand(const Command& command) { _commands[command.name] = command; }
    const std::map<std::string, Command>& getCommands() const { return _commands; }

    void update();   // runs waiting commands; called when one arrives, and in each frame

    void send(int client, std::string_view text) { _server.send(client, text); }
    void sendPrompt(int client);
    void disconnect(int client) { _server.disconnect(client); }
    /// Sends a log line to all clients, if one of them has called `debugmsg on`. Any thread may call this.
    void log(std::string_view text);
    bool isLogSent() const { return _sendLog; }
    void setLogSent(bool send) { _sendLog = send; }

private:
    struct Line {
        int client;
        std::optional<std::string> text;   // empty when the client has closed its side
    };
    bool complainIfRunning() const;
    void receive(int client, std::optional<std::string> line);   // on the server's thread
    std::string_view upload(std::string_view arguments) const;
    bool nextLine(Line& line);
    void run(const Line& line);

    std::map<std::string, Command> _commands;
    std::uint32_t _address;
    std::string _uploadFolder;
    std::atomic<bool> _sendLog = false;
    std::mutex _linesMutex;
    std::deque<Line> _lines;
    ConsoleServer _server;   // must be last, because its thread uses the other members
};

}
