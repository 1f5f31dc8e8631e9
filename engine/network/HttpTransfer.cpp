#include "engine/network/HttpTransfer.h"

#include "engine/network/Libraries.h"

#include <curl/curl.h>

#include <algorithm>
#include <cstdlib>

namespace cc::network {
namespace {

constexpr long mostRedirections = 20;
constexpr std::size_t longestHeaders = 1 << 20;

/// In seconds. An idle connection can break without notice, and the next request on it would get no answer. So
/// connections that were idle for longer aren't used again.
constexpr long longestIdle = 15;

/// The data that libcurl passes to the callbacks of a transfer.
struct Exchange {
    const HttpTransfer& request;
    HttpTransfer::Reply reply = {};
};

bool append(std::string& text, std::string_view piece, std::size_t limit)
{
    if (piece.size() > limit - text.size()) return false;
    text += piece;
    return true;
}

std::size_t takeHeader(const char* bytes, std::size_t, std::size_t size, void* data)
{
    return append(static_cast<Exchange*>(data)->reply.headers, {bytes, size}, longestHeaders) ? size : 0;
}

std::size_t takeBody(const char* bytes, std::size_t, std::size_t size, void* data)
{
    auto& [request, reply] = *static_cast<Exchange*>(data);
    const std::string_view piece(bytes, size);
    if (request.onBody) return request.onBody(piece) ? size : 0;
    if (append(reply.body, piece, request.longestBody)) return size;
    reply.error = "The reply has more than " + std::to_string(request.longestBody) + " bytes";
    return 0;
}

int tellProgress(void* data, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
{
    static_cast<Exchange*>(data)->request.onProgress(received, total);
    return 0;
}

/// libcurl sends an empty header only for "Name;". With "Name:" it would leave out its own header of that name.
std::string lineOf(const std::string& header)
{
    const std::size_t colon = header.find(':');
    const bool isEmpty = colon != header.npos && header.find_first_not_of(" \t", colon + 1) == header.npos;
    return isEmpty ? header.substr(0, colon) + ';' : header;
}

void setRequest(CURL* curl, const HttpTransfer& request)
{
    curl_easy_setopt(curl, CURLOPT_URL, escapeSpaces(request.url).c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    // HTTP/2 would turn the names of the reply's headers into lower case, and scripts wouldn't find them.
    curl_easy_setopt(curl, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
    if (const char* trusted = std::getenv("SSL_CERT_FILE")) curl_easy_setopt(curl, CURLOPT_CAINFO, trusted);
    if (request.method == "GET") {
        const bool isSecure = curl_strnequal(request.url.c_str(), "https:", 6);
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl, CURLOPT_MAXREDIRS, mostRedirections);
        curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? "https" : "http,https");
        return;
    }
    // If a reused connection closes before a reply comes, libcurl sends the request again. But the server may have
    // handled it already, and would then take a payment twice. On a new connection, libcurl doesn't repeat requests.
    curl_easy_setopt(curl, CURLOPT_FRESH_CONNECT, 1L);
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
}

void setTimeouts(CURL* curl, const HttpTransfer& request)
{
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);   // or a stopped transfer would wait until its host is looked up
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(request.timeout.count()));
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT_MS, long(request.connectTimeout.count()));
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, long(request.stallTimeout.count()));
    curl_easy_setopt(curl, CURLOPT_MAXAGE_CONN, longestIdle);
}

void setCallbacks(CURL* curl, Exchange& exchange)
{
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, takeHeader);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, &exchange);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, takeBody);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &exchange);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, tellProgress);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &exchange);
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, long(!exchange.request.onProgress));
}

/// Like curl_easy_perform, but another thread can stop it at any time. Each thread keeps its connections and the
/// trusted certificates for its next transfers.
CURLcode run(CURL* curl, std::stop_token stop)
{
    thread_local const Owned<CURLM, curl_multi_cleanup> connections(curl_multi_init());
    CURLM* const loop = connections.get();   // `connections` is thread-local, but `wake` may run on another thread
    curl_multi_setopt(loop, CURLMOPT_MAX_HOST_CONNECTIONS, 1L);   // a small server may accept only one at a time
    if (curl_multi_add_handle(loop, curl) != CURLM_OK) return CURLE_FAILED_INIT;
    const std::stop_callback wake(stop, [loop] { curl_multi_wakeup(loop); });
    int running = 0, left = 0;
    while (!stop.stop_requested() && curl_multi_perform(loop, &running) == CURLM_OK && running)
        curl_multi_poll(loop, nullptr, 0, 1000, nullptr);
    const CURLMsg* end = curl_multi_info_read(loop, &left);
    const CURLcode result = end ? end->data.result : CURLE_ABORTED_BY_CALLBACK;
    curl_multi_remove_handle(loop, curl);
    return result;
}

}

HttpTransfer::Reply HttpTransfer::perform(std::stop_token stop) const
{
    startLibraries();
    Exchange exchange{*this};
    Reply& reply = exchange.reply;
    if (breaksLine(method) || breaksLine(url) || std::ranges::any_of(headers, breaksLine)) {
        reply.error = "The URL or a header of the request has a line break";
        return reply;
    }
    Owned<curl_slist, curl_slist_free_all> lines;
    for (const std::string& line : headers) lines.reset(curl_slist_append(lines.release(), lineOf(line).c_str()));

    char reason[CURL_ERROR_SIZE] = "";
    const Owned<CURL, curl_easy_cleanup> curl(curl_easy_init());
    curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, lines.get());
    setRequest(curl.get(), *this);
    setTimeouts(curl.get(), *this);
    setCallbacks(curl.get(), exchange);
    curl_easy_setopt(curl.get(), CURLOPT_ERRORBUFFER, reason);
    const CURLcode result = run(curl.get(), stop);
    if (result == CURLE_OK) curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &reply.status);
    else if (reply.error.empty()) reply.error = *reason ? reason : curl_easy_strerror(result);
    return std::move(reply);
}

}
