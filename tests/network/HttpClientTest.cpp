#include "engine/network/HttpClient.h"
#include "tests/network/Network.h"

namespace test {

using namespace cc::network;

class Http : public Network {
protected:
    HttpRequest* send(HttpRequest::Type type, const std::string& url)
    {
        auto* request = cc::autoreleased<HttpRequest>();
        request->type = type;
        request->url = url;
        request->callback = [this, thread = std::this_thread::get_id()](HttpClient*, HttpResponse* response) {
            EXPECT_EQ(thread, std::this_thread::get_id());
            heard.push_back(response->succeeded() ? std::to_string(response->status) + response->body : "failed");
        };
        HttpClient::getInstance()->send(request);
        return request;
    }

    HttpServer server{[](auto& request, auto& client) {
        if (request.path == "/never") client.waitUntilGone();
        else client.reply("200 OK", request.method);
    }};
    std::vector<std::string> heard;
};

TEST_F(Http, RepliesInTheOrderOfTheRequests)
{
    using enum HttpRequest::Type;
    send(GET, HttpServer::deadUrl());
    for (auto type : {GET, POST, UNKNOWN, PUT, DELETE}) send(type, server.url());
    EXPECT_TRUE(heard.empty());
    ASSERT_TRUE(stepUntil([&] { return heard.size() == 6; }));
    EXPECT_EQ((std::vector<std::string>{"failed", "200GET", "200POST", "-1", "200PUT", "200DELETE"}), heard);
}

TEST_F(Http, DropsRequestsWhenTheEngineEnds)
{
    const cc::RefPtr running = send(HttpRequest::Type::GET, server.url("/never"));
    send(HttpRequest::Type::GET, server.url());
    server.waitForRequests(1);
    stage.director()->end();
    stage.step();
    EXPECT_EQ(1u, running->getReferenceCount());

    Stage next(1, 1);
    send(HttpRequest::Type::PUT, server.url());
    ASSERT_TRUE(stepUntil([&] { return !heard.empty(); }));
    EXPECT_EQ(std::vector<std::string>{"200PUT"}, heard);
}

}
