#pragma once

#include "engine/base/Callback.h"
#include "engine/base/JobQueue.h"
#include "engine/base/Ref.h"
#include "engine/base/Shared.h"
#include "engine/network/HttpTransfer.h"

#include <string>
#include <vector>

namespace cc::network {

class HttpClient;
class HttpResponse;

/// A request to a web server, with the function that gets the response.
class HttpRequest : public Ref {
public:
    enum class Type { GET, POST, PUT, DELETE, UNKNOWN };

    Type type = Type::UNKNOWN;
    std::string url;
    std::vector<std::string> headers;   // each "Name: value"
    std::string body;
    Callback<void(HttpClient*, HttpResponse*)> callback;
};

/// The server's reply to a request, or the error if the request failed.
class HttpResponse : public Ref, public HttpTransfer::Reply {
public:
    explicit HttpResponse(HttpRequest* request) : request(request) {}

    const RefPtr<HttpRequest> request;
};

/// Makes requests in the background, one at a time and in the order in which they were sent.
class HttpClient : public Shared<HttpClient> {
public:
    /// Sends the request as it is now, and calls its callback in a later frame, also when the request fails. A request
    /// of an unknown type isn't sent; it succeeds with the status -1.
    void send(HttpRequest* request);

private:
    friend Shared;
    HttpClient() = default;

    JobQueue _requests{"HttpClient"};
};

}
