#include "engine/network/Libraries.h"

#include <curl/curl.h>
#include <libwebsockets.h>
#include <openssl/ssl.h>

#include <mutex>

namespace cc::network {

void startLibraries()
{
    static std::once_flag once;
    std::call_once(once, [] {
        // Without this flag, exit() would free OpenSSL's data while a thread may still be using it for a transfer.
        OPENSSL_init_ssl(OPENSSL_INIT_NO_ATEXIT, nullptr);
        curl_global_init(CURL_GLOBAL_DEFAULT);
        lws_set_log_level(0, nullptr);
    });
}

bool breaksLine(std::string_view text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; }

std::string escapeSpaces(std::string url)
{
    for (std::size_t at = 0; (at = url.find(' ', at)) != url.npos;) url.replace(at, 1, "%20");
    return url;
}

}
