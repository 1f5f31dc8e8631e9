#pragma once

#include "tests/support/HttpServer.h"

namespace test {

/// The server's end of a WebSocket, for a handler of an HttpServer. It works frame by frame, so that a test can also
/// send an invalid sequence.
class WebSocketPeer {
public:
    /// The first byte of a frame: its kind, and whether it ends a message.
    enum Head : int { MORE = 0, TEXT_BEGINS = 1, ENDS = 0x80, TEXT, BINARY, CLOSE = 0x88, PING, PONG, GONE = -1 };
    struct Frame {
        Head head;
        std::string bytes;
        bool operator==(const Frame&) const = default;
    };

    /// Accepts the request, with the last of the protocols that it offers.
    WebSocketPeer(const HttpServer::Request& request, HttpServer::Client& client);
    static std::string urlOf(const HttpServer& server, const std::string& path = "/");

    bool send(const Frame& frame);   // false if the client has disconnected
    Frame receive();                 // GONE if the client has disconnected

    /// Sends every frame back until the client closes the connection or can't be reached. Returns all received frames.
    std::vector<Frame> echo();

private:
    HttpServer::Client& _client;
};

}
