#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

namespace cc::network {

/// One request over HTTP or HTTPS. It blocks the thread that performs it, and any thread may.
///
///     const auto reply = HttpTransfer{.method = "POST", .url = url, .body = report, .timeout = 30s}.perform(stop);
///
/// A server must show a certificate for its name that the system trusts, or the file in the variable SSL_CERT_FILE.
struct HttpTransfer {
    struct Reply {
        bool succeeded() const { return error.empty(); }   // a whole reply came, whatever its status

        long status = -1;
        std::string headers;   // as received: with status lines and line ends, also those of redirections
        std::string body;
        std::string error;
    };

    /// Fails soon after a stop is requested.
    Reply perform(std::stop_token stop = {}) const;

    /// Only this one follows redirections, and never from HTTPS to HTTP. All others reach the server once at most.
    std::string method = "GET";
    std::string url = {};
    std::vector<std::string> headers = {};   // each "Name: value"; a line break in one fails the transfer
    std::string body = {};

    // How long to wait, or 0 for no limit.
    std::chrono::milliseconds timeout = {};          // for all of it
    std::chrono::milliseconds connectTimeout = {};   // for the connection
    std::chrono::seconds stallTimeout = {};          // while less than a byte a second moves

    std::size_t longestBody = 256 << 20;   // that the reply may have; a longer one fails
    /// Takes the body piece by piece, in place of the reply. False fails the transfer.
    std::function<bool(std::string_view piece)> onBody = {};
    /// Hears how many bytes of the body have come. The total is 0 as long as it is unknown.
    std::function<void(std::int64_t received, std::int64_t total)> onProgress = {};
};

}
