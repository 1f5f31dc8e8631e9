#pragma once

#include "engine/base/Ref.h"
#include "engine/console/ConsoleServer.h"

#include <atomic>
#include <deque>
#include <map>

namespace cc {

/// Lets a developer look into the running game and steer it: commands come as lines of text over a TCP connection, and
/// are carried out between two frames.
class Console : public ScriptObject {
public:
    struct Command {
        std::string name, help;
        std::function<void(int client, const std::string& arguments)> callback;
    };

    Console();
    ~Console() override;

    /// The IPv4 address to listen on from now on. At first only this machine can connect: who can, steers the game.
    void setAddress(std::uint32_t address) { _address = address; }
    bool listenOnTCP(int port);                // 0 for any that is free
    bool listenOnFileDescriptor(int socket);   // takes it over
    void stop() { _server.stop(); }
    void addCommand(const Command& command) { _commands[command.name] = command; }
    const std::map<std::string, Command>& getCommands() const { return _commands; }

    void update();   // answers what came in; called when something does, and at every tick for the rest of it

    void send(int client, std::string_view text) { _server.send(client, text); }
    void sendPrompt(int client);
    void disconnect(int client) { _server.disconnect(client); }
    void log(std::string_view text);   // to all clients, once one has asked for it; from any thread
    bool isLogSent() const { return _sendLog; }
    void setLogSent(bool send) { _sendLog = send; }

private:
    struct Line {
        int client;
        std::optional<std::string> text;   // none when the client has said all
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
    ConsoleServer _server;   // last: its thread uses the others
};

}
