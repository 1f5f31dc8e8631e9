#pragma once

#include "engine/base/Data.h"

#include <array>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace cc {

/// Enciphers the words in their place with XXTEA.
void xxtea_encipher(std::span<std::uint32_t> words, const std::array<std::uint32_t, 4>& key);

/// The bytes and their length, enciphered. Of a key the first 16 characters count.
Data xxtea_encrypt(std::span<const std::uint8_t> bytes, std::string_view key);
Data xxtea_decrypt(std::span<const std::uint8_t> bytes, std::string_view key);   // null for another key's

/// No deflated stream gives more than this for each of its bytes, whatever a file says of itself.
inline constexpr std::size_t maxInflation = 1032;

/// Inflates a zlib stream, at most `size` bytes of it. Null when the stream is damaged.
Data unzip(std::span<const std::uint8_t> stream, std::size_t size);

/// Knows the key of the game's files: scripts and resources may be signed, which is to say encrypted behind a few
/// characters that tell it, and packed within. Any thread may use it.
class XXTEAUtil {
public:
    static XXTEAUtil* getInstance();

    void setXXTEAKeyAndSign(std::string key, std::string sign);   // an empty one switches decryption off
    void cleanupXXTEAKeyAndSign() { setXXTEAKeyAndSign({}, {}); }
    std::string getKey() const;

    bool isXXTEA(std::span<const std::uint8_t> file) const;   // is it signed?
    Data decrypt(std::span<const std::uint8_t> file) const;   // of a signed file; null when it is damaged
    /// Unpacks the file if it is a container; the file itself if it is none, or a damaged one.
    Data uncompress(const std::string& name, Data file) const;

    /// The extensions of files that are packed, for whoever wants to know: `uncompress` looks at the files themselves.
    std::vector<std::string> compressedExtensions;
    void addCompressedFileExtension(const std::string& extension);   // once
    void clearCompressedFileExtensions() { compressedExtensions.clear(); }

private:
    mutable std::mutex _mutex;
    std::string _key, _sign;
};

}
