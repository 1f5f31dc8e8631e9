#include "engine/network/HttpTransfer.h"
#include "tests/support/HttpServer.h"

#include <gtest/gtest.h>

#include <atomic>
#include <mutex>

#include <sys/syscall.h>
#include <unistd.h>

using namespace std::literals;
using cc::network::HttpTransfer;
using test::HttpServer;

namespace {

std::atomic<int> secondsAhead = 0;   // added to all clocks of this program

/// Replies to "/to/URL" with a redirection, and to other requests with their own body.
void echo(const HttpServer::Request& request, HttpServer::Client& client)
{
    if (request.path.starts_with("/to/")) client.reply("302 Found", "", "Location: " + request.path.substr(4) + "\r\n");
    else client.reply("201 Created", request.body, "Path: " + request.path + "\r\n");
}

}

/// Replaces the function of the C library.
int clock_gettime(clockid_t clock, timespec* time) noexcept
{
    const int result = int(syscall(SYS_clock_gettime, clock, time));
    time->tv_sec += secondsAhead;
    return result;
}

TEST(HttpTransfer, SendsAndReceivesAnyBytes)
{
    HttpServer server(echo);
    const std::string url = server.url("/a b?é  d&e=%20+%2f");
    for (std::string method : {"POST", "PUT", "DELETE"})
        for (std::string body : {""s, "a\0b"s, std::string(2 << 20, 'x')}) {
            const auto reply =
                HttpTransfer{.method = method, .url = url, .headers = {"Who: me"}, .body = body}.perform();
            EXPECT_TRUE(reply.succeeded()) << reply.error;
            EXPECT_EQ(201, reply.status);
            EXPECT_TRUE(reply.body == body);
            EXPECT_TRUE(reply.headers.ends_with("Path: /a%20b?é%20%20d&e=%20+%2f\r\n\r\n")) << reply.headers;
            EXPECT_EQ(method, server.requests().back().method);
            EXPECT_EQ("me", server.requests().back().header("Who"));
        }
}

TEST(HttpTransfer, SendsHeadersWithoutAValue)
{
    HttpServer server(echo);
    HttpTransfer{.url = server.url(), .headers = {"None: ", "Accept:"}}.perform();
    const std::string sent = server.requests().back().headers;
    for (std::string line : {"None:\r\n", "Accept:\r\n"}) EXPECT_NE(sent.npos, sent.find(line)) << sent;
}

TEST(HttpTransfer, ReusesConnections)
{
    for (auto security : {HttpServer::Security::NONE, HttpServer::Security::TRUSTED}) {
        HttpServer server(echo, security);
        for (int i = 0; i < 40; ++i) EXPECT_EQ(201, HttpTransfer{.url = server.url()}.perform().status);
        for (auto& request : server.requests()) EXPECT_EQ(server.requests()[0].connection, request.connection);

        secondsAhead = 20;   // the server may have closed the connection meanwhile
        HttpTransfer{.url = server.url()}.perform();
        secondsAhead = 0;
        EXPECT_NE(server.requests()[0].connection, server.requests().back().connection);
    }
}

TEST(HttpTransfer, NeverSendsAPostRequestTwice)
{
    HttpServer server([](auto& request, auto& client) {
        // For other paths, the server closes the connection, as if it restarted.
        if (request.path == "/") client.reply("200 OK");
    });
    for (std::string body : {""s, "coins=100"s, std::string(2 << 20, 'x')}) {
        HttpTransfer{.url = server.url()}.perform();   // leaves a connection that can be reused
        const std::size_t before = server.requests().size();
        EXPECT_FALSE((HttpTransfer{.method = "POST", .url = server.url("/spend"), .body = body}.perform().succeeded()));
        EXPECT_EQ(before + 1, server.requests().size());
    }
}

TEST(HttpTransfer, ReachesServersThatCloseConnectionsOrAcceptOnlyOne)
{
    std::mutex turn;
    HttpServer server([&](auto& request, auto& client) {
        const std::lock_guard lock(turn);
        client.write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        if (request.path == "/stay") client.waitUntilGone();
    });
    for (std::string path : {"/", "/stay"})
        for (std::string method : {"GET", "POST", "POST"})
            EXPECT_EQ(200, (HttpTransfer{.method = method, .url = server.url(path), .timeout = 30s}.perform().status));
}

TEST(HttpTransfer, FollowsRedirectionsOnlyForGet)
{
    HttpServer server(echo);
    const auto reply = HttpTransfer{.url = server.url("/to//there")}.perform();
    EXPECT_EQ(201, reply.status);
    EXPECT_TRUE(reply.headers.starts_with("HTTP/1.1 302 Found\r\n"));
    EXPECT_EQ(302, (HttpTransfer{.method = "POST", .url = server.url("/to//there")}.perform().status));
}

TEST(HttpTransfer, FailsIfTheReplyIsUnsafeOrIncomplete)
{
    HttpServer plain(echo), trusted(echo, HttpServer::Security::TRUSTED);
    HttpServer stranger(echo, HttpServer::Security::UNTRUSTED);
    HttpServer circle([](auto&, auto& client) { client.reply("302 Found", "", "Location: /\r\n"); });
    HttpServer cut([](auto&, auto& client) { client.write("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"); });
    HttpServer silent([](auto&, auto& client) { client.waitUntilGone(); });
    ASSERT_EQ("", HttpTransfer{.url = trusted.url()}.perform().error);

    const HttpTransfer transfers[] = {
        {.url = ""},
        {.url = HttpServer::deadUrl()},
        {.url = "file:///dev/null"},
        {.url = plain.url("/to/file:///dev/null")},
        {.url = plain.url(), .headers = {"A: b\r\nCookie: mine"}},
        {.url = stranger.url()},
        {.url = "https://127.0.0.1:" + std::to_string(trusted.port())},   // the certificate has another name
        {.url = trusted.url("/to/" + plain.url())},
        {.url = circle.url()},
        {.url = cut.url()},
        {.url = silent.url(), .timeout = 20ms},
        {.method = "POST", .url = plain.url(), .body = "x", .onBody = [](auto) { return false; }},
    };
    for (const HttpTransfer& transfer : transfers) {
        const auto reply = transfer.perform();
        EXPECT_FALSE(reply.succeeded()) << transfer.url;
        EXPECT_EQ(-1, reply.status) << transfer.url;
    }
    EXPECT_TRUE(stranger.requests().empty());
}

TEST(HttpTransfer, GivesUpIfTheServerSendsNothing)
{
    HttpServer silent([](auto&, auto& client) { client.waitUntilGone(); });
    const auto start = std::chrono::steady_clock::now();
    EXPECT_FALSE((HttpTransfer{.url = silent.url(), .timeout = 30s, .stallTimeout = 1s}.perform().succeeded()));
    EXPECT_LT(std::chrono::steady_clock::now() - start, 20s);
}

TEST(HttpTransfer, EndsWhenAStopIsRequested)
{
    std::stop_source stop;
    HttpServer server([&](auto&, auto& client) {
        stop.request_stop();
        client.waitUntilGone();
    });
    EXPECT_FALSE(HttpTransfer{.url = server.url()}.perform(stop.get_token()).succeeded());
}
