#pragma once

#include "engine/network/HttpRequest.h"
#include "engine/network/HttpTransfer.h"

namespace cc::network {

/// The server's reply to a request, or the error if the request failed.
class HttpResponse : public Ref, public HttpTransfer::Reply {
public:
    explicit HttpResponse(HttpRequest* request) : request(request) {}

    const RefPtr<HttpRequest> request;
};

}
