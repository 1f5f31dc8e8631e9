#pragma once

#include "engine/base/JobQueue.h"
#include "engine/base/Shared.h"
#include "engine/network/HttpResponse.h"

namespace cc::network {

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
