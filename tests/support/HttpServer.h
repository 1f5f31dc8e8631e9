#pragma once

#include <condition_variable>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

struct ssl_st;

namespace test {

/// A web server on a free port of this machine. It serves each connection on a thread of its own:
///
///     test::HttpServer server([](auto& request, auto& client) { client.reply("200 OK", "You said " + request.body); });
///     post(server.url("/echo"), "hello");
///     EXPECT_EQ("hello", server.waitForRequests(1)[0].body);
class HttpServer {
public:
    struct Request {
        std::string header(const std::string& name) const;   // its value; empty when there is none

        std::string method, path;
        std::string headers;   // all header lines, unchanged
        std::string body;
        int connection = 0;   // identifies the connection of the request
    };

    /// The connection of a request. It is closed when the handler returns, unless the handler has called `reply`.
    class Client {
    public:
        void reply(const std::string& status, const std::string& body = {}, const std::string& headerLines = {});
        bool write(std::string_view bytes);   // false if the client has disconnected
        /// Returns fewer bytes if the client has disconnected, or if the server ends.
        std::string read(std::size_t size);
        void waitUntilGone();

    private:
        friend HttpServer;
        Client(int socket, ssl_st* tls) : _socket(socket), _tls(tls) {}
        bool readRequest(Request& request);

        int _socket;
        ssl_st* _tls;
        bool _isReusable = false;
    };

    /// With TLS, the server has a certificate for "localhost" that the tests trust, or one that they don't trust.
    enum class Security { NONE, TRUSTED, UNTRUSTED };
    using Handler = std::function<void(const Request&, Client&)>;

    explicit HttpServer(Handler handler, Security security = Security::NONE);
    ~HttpServer();

    int port() const { return _port; }
    std::string url(const std::string& path = "/") const;
    static std::string deadUrl() { return "http://127.0.0.1:1/"; }   // a port without a server

    /// All requests so far. Each is added before its handler runs.
    std::vector<Request> requests() const { return waitForRequests(0); }
    std::vector<Request> waitForRequests(std::size_t count) const;   // gives up after a minute

private:
    void acceptClients();
    void serve(int socket);

    const Handler _handler;
    const Security _security;
    int _listening, _port;
    std::list<std::pair<int, std::thread>> _connections;
    std::thread _acceptor;

    mutable std::mutex _mutex;
    mutable std::condition_variable _requestCame;
    std::vector<Request> _requests;
};

}
