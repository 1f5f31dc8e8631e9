#pragma once

#include "engine/network/HttpRequest.h"
#include "engine/network/HttpTransfer.h"

namespace cc::network {

/// What came of a request.
class HttpResponse : public Ref, public HttpTransfer::Reply {
public:
    explicit HttpResponse(HttpRequest* request) : request(request) {}

    const RefPtr<HttpRequest> request;
};

}
