#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Ref.h"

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

}
