#include "engine/network/HttpClient.h"

#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"

namespace cc::network {
namespace {

// Each request waits for the one before it, so a server that never answers must not block them for ever.
constexpr std::chrono::seconds longestSilence{30};

JobQueue::Job jobFor(const HttpRequest& request, HttpTransfer::Reply& reply)
{
    static constexpr const char* methods[] = {"GET", "POST", "PUT", "DELETE"};
    if (std::size_t(request.type) >= std::size(methods)) return [](std::stop_token) {};
    HttpTransfer transfer{.method = methods[int(request.type)],
        .url = request.url,
        .headers = request.headers,
        .body = request.body,
        .connectTimeout = longestSilence,
        .stallTimeout = longestSilence};
    return [transfer = std::move(transfer), &reply](std::stop_token stop) { reply = transfer.perform(stop); };
}

}

void HttpClient::send(HttpRequest* request)
{
    const auto response = makeRef<HttpResponse>(request);
    const auto deliver = [this, response] {
        // Don't log the URL, because it may contain a password or a token.
        if (!response->succeeded()) log("An HTTP request failed: %s", response->error.c_str());
        response->request->callback(this, response);
    };
    _requests.run(jobFor(*request, *response), deliver, Scheduler::getInstance());
}

}
