#include "app/Digests.h"

#include "engine/base/StringUtils.h"

#include <openssl/evp.h>

namespace app {
namespace {

std::string digest(const EVP_MD* kind, std::string_view bytes)
{
    // Only the first call has an effect; uploads may still use OpenSSL while the process exits.
    OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr);
    std::string digits;
    for (unsigned char byte : std::span(digest, size)) digits += cc::StringUtils::format("%02x", byte);
    return digits;
}

}

std::string md5(std::string_view bytes) { return digest(EVP_md5(), bytes); }

std::string sha256(std::string_view bytes) { return digest(EVP_sha256(), bytes); }

}
