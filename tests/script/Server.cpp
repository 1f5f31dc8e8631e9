// The global `server` of the Lua tests: a local web server that sends the replies of the test.

#include "script/host/tables.h"
#include "script/host/values.h"
#include "tests/support/WebSocketPeer.h"
#include "tests/support/Zip.h"

#include <map>

namespace {

using std::string;

struct Site {
    void serve(const test::HttpServer::Request& request, test::HttpServer::Client& client)
    {
        if (request.path == "/echo") return void(test::WebSocketPeer(request, client).echo());
        std::lock_guard lock(mutex);
        client.write(replies[request.path]);
    }

    std::mutex mutex;
    std::map<string, string> replies;
    test::HttpServer server{std::bind_front(&Site::serve, this)};
};

Site& site()
{
    static Site site;
    return site;
}

/// Sends these bytes for the path from now on. Returns the URL.
string publish(string path, string reply)
{
    std::lock_guard lock(site().mutex);
    site().replies[path] = reply;
    return site().server.url(path);
}

}

namespace script {

static int give(Lua& lua, const test::HttpServer::Request& request)
{
    return giveTable(lua, "method", request.method, "headers", request.headers, "body", request.body);
}

extern const Classes serverClasses = {
    TABLE(server, {"publish", calls<publish>}, {"lastRequest", [] { return site().server.requests().back(); }},
        {"echoUrl", [] { return test::WebSocketPeer::urlOf(site().server, "/echo"); }},
        {"zipped",
            [](string name, string content) {
                return test::zipped({{name, content}});
            }}),
};

}
