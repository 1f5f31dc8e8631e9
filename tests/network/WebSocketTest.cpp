#include "engine/network/WebSocket.h"
#include "engine/base/Log.h"
#include "tests/network/Network.h"
#include "tests/support/WebSocketPeer.h"

#include <filesystem>
#include <future>
#include <semaphore>

#include <dlfcn.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>

namespace {

std::counting_semaphore<> lookUps(0), answers(0);   // count the lookups of "slow.example" and the replies to them
std::atomic<int> refusedPort = 0;
std::atomic<bool> joinsEvents = false;

}

/// Replaces the function of the C library, so that the tests can delay the name server's reply. "ipv4.example" can only
/// be reached by IPv4. With "ipv6.example", the first try works, so nothing may look up its IPv4 address.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** found)
{
    static const auto own = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    const std::string name = host;
    if (name == "ipv4.example" || name == "ipv6.example") {
        const bool isFirst = hints->ai_family != AF_INET;
        EXPECT_TRUE(isFirst || name == "ipv4.example");
        host = isFirst && name == "ipv4.example" ? "127.0.0.2" : "127.0.0.1";
    }
    if (name != "slow.example") return own(host, service, hints, found);
    lookUps.release();
    answers.acquire();
    return EAI_FAIL;
}

/// Replaces the function of the C library, so that the tests never reach a real server on the ports of HTTP and HTTPS.
extern "C" int connect(int socket, const sockaddr* address, socklen_t size)
{
    static const auto own = reinterpret_cast<decltype(&connect)>(dlsym(RTLD_NEXT, "connect"));
    const int port = address->sa_family == AF_INET ? ntohs(reinterpret_cast<const sockaddr_in*>(address)->sin_port) : 0;
    if (port != 80 && port != 443) return own(socket, address, size);
    refusedPort = port;
    errno = ECONNREFUSED;
    return -1;
}

/// Replaces the function of the C library. After a test has set `joinsEvents`, the next event of a connection waits for a
/// second one, so that libwebsockets handles both in one round.
extern "C" int poll(pollfd* files, nfds_t count, int timeout)
{
    static const auto own = reinterpret_cast<decltype(&poll)>(dlsym(RTLD_NEXT, "poll"));
    int ready = own(files, count, timeout);
    while (ready == 1 && joinsEvents) ready = own(files, count, timeout);
    if (ready > 1) joinsEvents = false;
    return ready;
}

namespace test {
namespace {

using namespace std::literals;
using cc::network::WebSocket;
using State = WebSocket::State;
using Events = std::vector<std::string>;
using Frames = std::vector<WebSocketPeer::Frame>;
using enum WebSocketPeer::Head;

/// A socket, and the events that its delegate got.
struct Client : WebSocket::Delegate {
    explicit Client(const std::string& url, const std::vector<std::string>& protocols = {})
    {
        socket->init(*this, url, protocols);
    }
    void onOpen(WebSocket*) override { events.push_back("open"); }
    void onMessage(WebSocket*, const WebSocket::Data& message) override
    {
        events.push_back((message.isBinary ? "binary " : "") + message.bytes);
        if (message.bytes == "destroy") socket = nullptr;
    }
    void onClose(WebSocket*) override { events.push_back("close"); }
    void onError(WebSocket*, WebSocket::ErrorCode) override { events.push_back("error"); }
    bool hasEnded() const { return !events.empty() && (events.back() == "close" || events.back() == "error"); }

    Events events;
    std::unique_ptr<WebSocket> socket = std::make_unique<WebSocket>();
};

void echo(const HttpServer::Request& request, HttpServer::Client& client) { WebSocketPeer(request, client).echo(); }

/// Sends the frames, then these bytes, and hangs up.
HttpServer::Handler sending(const Frames& frames, const std::string& bytes = {})
{
    return [=](auto& request, auto& client) {
        WebSocketPeer peer(request, client);
        for (auto& frame : frames) peer.send(frame);
        client.write(bytes);
    };
}

}

class Socket : public Network {
protected:
    Events eventsFrom(const std::string& url)
    {
        Client client(url);
        stepUntil([&] { return client.hasEnded(); });
        EXPECT_EQ(client.events.back() == "error" ? State::CLOSING : State::CLOSED, client.socket->getReadyState());
        client.socket->close();
        return client.events;
    }
};

TEST_F(Socket, SendsAndReceivesMessagesOfAnySize)
{
    HttpServer server(echo);
    Client client(WebSocketPeer::urlOf(server, "/chat?name=Ann Lee"), {"old", "new"});
    ASSERT_TRUE(stepUntil([&] { return !client.events.empty(); }));
    EXPECT_EQ(State::OPEN, client.socket->getReadyState());
    const auto request = server.requests()[0];
    EXPECT_EQ("/chat?name=Ann%20Lee", request.path);
    EXPECT_EQ("127.0.0.1:" + std::to_string(server.port()), request.header("Host"));
    EXPECT_EQ("old,new", request.header("Sec-WebSocket-Protocol"));

    const unsigned char bytes[] = {0, 255};
    const std::string large(3 << 20, 'x');
    for (const std::string& text : {"one"s, ""s, large, large}) client.socket->send(text);
    client.socket->send(bytes, 2);
    ASSERT_TRUE(stepUntil([&] { return client.events.size() == 6; }));
    EXPECT_TRUE((Events{"open", "one", "", large, large, "binary \0\xff"s}) == client.events);
}

TEST_F(Socket, SendsWaitingMessagesAfterItWasClosed)
{
    std::promise<void> closed;
    std::promise<Frames> received;
    HttpServer server([&](auto& request, auto& client) {
        WebSocketPeer peer(request, client);
        closed.get_future().wait();
        received.set_value(peer.echo());
    });
    Client client(WebSocketPeer::urlOf(server));
    // Don't use ASSERT_TRUE, because the server waits for `closed`.
    EXPECT_TRUE(stepUntil([&] { return !client.events.empty(); }));
    const std::string large(12 << 20, 'x');   // too much to be sent before the server reads
    for (const std::string& text : {large, "bye"s}) client.socket->send(text);
    client.socket->close();
    closed.set_value();
    EXPECT_EQ((Events{"open", "close"}), client.events);
    EXPECT_TRUE((Frames{{TEXT, large}, {TEXT, "bye"}, {CLOSE, "\x03\xE8"}}) == received.get_future().get());
    client.socket->close();
    client.socket->send("too late");
    stage.steps(3);
    EXPECT_EQ(2u, client.events.size());
}

TEST_F(Socket, ReportsOnceThatItIsClosedIfTheServerHasEndedTheConnection)
{
    const HttpServer::Handler refuse = [](auto&, auto& client) { client.reply("404 Not Found"); };
    for (auto& handler : {sending({{TEXT, "unheard"}, {CLOSE, ""}}), refuse}) {
        HttpServer server(handler);
        Client client(WebSocketPeer::urlOf(server));
        while (client.socket->getReadyState() < State::CLOSING) std::this_thread::yield();
        for (int i = 0; i < 2; ++i) client.socket->close();
        stage.steps(3);
        EXPECT_EQ(Events{"close"}, client.events);
        EXPECT_EQ(State::CLOSED, client.socket->getReadyState());
    }
}

TEST_F(Socket, ReportsOneEventPerFrameAndMoreWhileManyWait)
{
    Frames frames(200, {TEXT, "late"});
    for (const char* text : {"start", "cards", "destroy", "unheard"}) frames.push_back({TEXT, text});
    HttpServer server(sending(frames));
    Client client(WebSocketPeer::urlOf(server));
    while (client.socket->getReadyState() < State::CLOSING) std::this_thread::yield();
    int passed = 0;
    for (; client.events.size() < 196; ++passed) stage.step();
    EXPECT_LT(passed, 50);
    for (std::size_t count = 196; count < 204; ++count) {
        EXPECT_EQ(count, client.events.size());
        stage.step();
    }
    stage.steps(5);
    EXPECT_EQ((Events{"destroy", "close"}), Events(client.events.end() - 2, client.events.end()));
}

TEST_F(Socket, ReceivesManyMessagesWithoutLoss)
{
    HttpServer server(sending(Frames(300, {TEXT, std::string(100'000, 'x')})));
    EXPECT_EQ(302u, eventsFrom(WebSocketPeer::urlOf(server)).size());
    // Each message is longer than the backlog, and the next one begins in the same TLS record.
    const std::string message = "\x81\x7f\0\0\0\0\0\x50\0\0"s + std::string(5 << 20, 'x');
    HttpServer secure(sending({}, message + message + message), HttpServer::Security::TRUSTED);
    EXPECT_EQ(5u, eventsFrom(WebSocketPeer::urlOf(secure)).size());
}

TEST_F(Socket, HandlesFaultyServers)
{
    const Events failure{"error"}, nothing{"open", "close"};
    const std::pair<HttpServer::Handler, Events> cases[] = {
        {sending({{TEXT_BEGINS, "a"}, {PING, "?"}, {MORE, "b"}, {ENDS, "c"}, {CLOSE, ""}}), {"open", "abc", "close"}},
        {sending({{TEXT_BEGINS, "never finished"}}), nothing}, {sending({}, "\x81\x09half"), nothing},
        {sending({}, "\x82\x7f\x7f\xff\xff\xff\xff\xff\xff\xff endless"), nothing},
        {sending({{TEXT_BEGINS, std::string(9 << 20, 'x')}, {ENDS, std::string(9 << 20, 'x')}}), nothing},
        {sending({}, "\x8f\x01?"), nothing}, {[](auto&, auto&) {}, failure},
        {[](auto&, auto& client) { client.reply("404 Not Found"); }, failure},
        {[](auto&, auto& client) { client.reply("302 Found", "", "Location: /\r\n"); }, failure},
        {[](auto&, auto& client) { client.write("nonsense\r\n\r\n"); }, failure},
        {[](auto&, auto& client) { WebSocketPeer({}, client); }, failure},   // doesn't reply with the accepted key
    };
    for (auto& row : cases) {
        HttpServer server(row.first);
        EXPECT_EQ(row.second, eventsFrom(WebSocketPeer::urlOf(server))) << "row " << &row - cases;
    }
}

TEST_F(Socket, ConnectsOnlyToTrustedServers)
{
    HttpServer plain(echo), trusted(echo, HttpServer::Security::TRUSTED);
    HttpServer stranger(echo, HttpServer::Security::UNTRUSTED);
    std::list<Client> clients;   // several at once, because their threads share the libraries
    for (int i = 0; i < 4; ++i) clients.emplace_back(WebSocketPeer::urlOf(trusted));
    static std::string log;
    cc::setLogSink([](std::string_view line) { log += line; });
    for (const std::string& url : {""s, "ws://"s, "ws://127.0.0.1:1"s, "ws://127.0.0.1:99999"s, plain.url(),
             WebSocketPeer::urlOf(plain, "/\r\nCookie: mine"), WebSocketPeer::urlOf(stranger),
             "wss://127.0.0.1:" + std::to_string(trusted.port())})
        EXPECT_EQ(Events{"error"}, eventsFrom(url)) << url;
    cc::setLogSink(nullptr);
    EXPECT_TRUE(log.find("issuer certificate") != log.npos && log.find("address mismatch") != log.npos) << log;
    for (Client& client : clients) {
        stepUntil([&] { return !client.events.empty(); });
        EXPECT_EQ(Events{"open"}, client.events);
    }
    EXPECT_TRUE(plain.requests().empty() && stranger.requests().empty());
}

TEST_F(Socket, ConnectsToTheUsualPortIfTheURLHasNone)
{
    for (auto [url, port] : {std::pair("ws://127.0.0.1", 80), {"wss://127.0.0.1", 443}}) {
        EXPECT_EQ(Events{"error"}, eventsFrom(url));
        EXPECT_EQ(port, refusedPort);
    }
}

TEST_F(Socket, UsesIPv4IfIPv6Fails)
{
    HttpServer server(sending({}));
    for (const char* host : {"ipv4.example", "ipv6.example"})
        EXPECT_EQ((Events{"open", "close"}), eventsFrom("ws://" + (host + (":" + std::to_string(server.port())))));
}

TEST_F(Socket, LeavesNoFileOpen)
{
    auto countFiles = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); };
    auto openAndClose = [&](int sockets) {
        HttpServer server(sending({}));
        while (sockets-- > 0) eventsFrom(WebSocketPeer::urlOf(server));
    };
    openAndClose(5);
    const auto before = countFiles();
    openAndClose(50);
    EXPECT_LT(countFiles(), before + 10) << "the latest sockets may still be closing";
}

TEST_F(Socket, ClosesDuringTheLookupOfItsHost)
{
    const std::string url = "ws://slow.example";
    Client closed(url), dropped(url);
    for (int i = 0; i < 2; ++i) lookUps.acquire();
    closed.socket->close();
    dropped.socket = nullptr;
    EXPECT_EQ(Events{"close"}, closed.events);
    answers.release(2);   // ends the threads that look up the host
}

TEST_F(Socket, DisconnectsIfItIsClosedWhileTheServerAcceptsIt)
{
    std::promise<void> accepted, disconnected;
    HttpServer server([&](auto& request, auto& client) {
        joinsEvents = true;
        WebSocketPeer(request, client);
        accepted.set_value();
        client.waitUntilGone();
        disconnected.set_value();
    });
    Client client(WebSocketPeer::urlOf(server));
    accepted.get_future().wait();
    client.socket->close();
    EXPECT_EQ(std::future_status::ready, disconnected.get_future().wait_for(1min));
    joinsEvents = false;
    EXPECT_EQ(Events{"close"}, client.events);
}

TEST_F(Socket, ClosesWithoutWaitingForASilentServer)
{
    std::promise<void> done;
    HttpServer server([&, end = done.get_future().share()](auto& request, auto& client) {
        if (request.path == "/deaf") WebSocketPeer(request, client);
        end.wait();
    });
    Client connecting(WebSocketPeer::urlOf(server)), unread(WebSocketPeer::urlOf(server, "/deaf"));
    stepUntil([&] { return !unread.events.empty(); });
    connecting.socket->send("dropped");
    EXPECT_EQ(State::CONNECTING, connecting.socket->getReadyState());
    for (int i = 0; i < 3; ++i) unread.socket->send(std::string(10 << 20, 'x'));
    connecting.socket->close();
    stage.director()->end();
    stage.step();
    done.set_value();
    EXPECT_EQ(Events{"close"}, connecting.events);
    EXPECT_EQ(State::CLOSED, unread.socket->getReadyState());
}

}
