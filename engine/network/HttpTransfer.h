#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

namespace cc::network {

/// One request over HTTP or HTTPS. `perform` blocks the calling thread, which may be any thread.
///
///     const auto reply = HttpTransfer{.method = "POST", .url = url, .body = report, .timeout = 30s}.perform(stop);
///
/// The certificate of an HTTPS server must be for its host name, and trusted by the system. If the environment variable
/// SSL_CERT_FILE names a file, the certificates in this file are trusted instead.
struct HttpTransfer {
    struct Reply {
        bool succeeded() const { return error.empty(); }   // a complete reply came, with any status

        long status = -1;
        std::string headers;   // as received, with status lines and line breaks, and with the headers of redirections
        std::string body;
        std::string error;
    };

    /// Sends the request and waits for the reply. It fails soon after a stop is requested.
    Reply perform(std::stop_token stop = {}) const;

    /// Only GET follows redirections, and never from HTTPS to HTTP. A request with another method is sent only once.
    std::string method = "GET";
    std::string url = {};
    std::vector<std::string> headers = {};   // each "Name: value"; a line break in one fails the transfer
    std::string body = {};

    // Time limits. 0 means no limit.
    std::chrono::milliseconds timeout = {};          // for the whole transfer
    std::chrono::milliseconds connectTimeout = {};   // for connecting to the server
    std::chrono::seconds stallTimeout = {};          // for a pause in which less than one byte a second is transferred

    std::size_t longestBody = 256 << 20;   // in bytes; the transfer fails if the reply's body is longer
    /// Gets the body piece by piece; `Reply::body` then stays empty. If it returns false, the transfer fails.
    std::function<bool(std::string_view piece)> onBody = {};
    /// Gets the number of bytes of the body that have arrived. `total` is 0 as long as it is unknown.
    std::function<void(std::int64_t received, std::int64_t total)> onProgress = {};
};

}
