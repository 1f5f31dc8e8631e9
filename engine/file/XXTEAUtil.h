#pragma once

#include "engine/base/Data.h"
#include "engine/base/Permanent.h"

#include <array>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace cc {

/// Encrypts the words in place with XXTEA.
void xxtea_encipher(std::span<std::uint32_t> words, const std::array<std::uint32_t, 4>& key);

/// Encrypts the bytes and their length. Only the first 16 characters of the key are used.
Data xxtea_encrypt(std::span<const std::uint8_t> bytes, std::string_view key);
Data xxtea_decrypt(std::span<const std::uint8_t> bytes, std::string_view key);   // null if the key is wrong

/// The maximum ratio of a deflated stream. A file that claims a greater size is damaged.
inline constexpr std::size_t maxInflation = 1032;

/// Inflates a zlib stream, at most `size` bytes of it. Null when the stream is damaged.
Data unzip(std::span<const std::uint8_t> stream, std::size_t size);

/// Decrypts signed files. These begin with the game's signature, and the rest is encrypted. The decrypted content may
/// also be compressed. Any thread may call these functions.
class XXTEAUtil : public Permanent<XXTEAUtil> {
public:
    void setXXTEAKeyAndSign(std::string key, std::string sign);   // an empty key or signature switches decryption off
    void cleanupXXTEAKeyAndSign() { setXXTEAKeyAndSign({}, {}); }
    std::string getKey() const;

    bool isXXTEA(std::span<const std::uint8_t> file) const;   // whether the file begins with the signature
    Data decrypt(std::span<const std::uint8_t> file) const;   // for a signed file; null if it is damaged
    /// Decompresses the content. Returns it unchanged if it isn't compressed, or if it is damaged.
    Data uncompress(const std::string& name, Data file) const;

    /// The extensions of compressed files, only for the game's information: `uncompress` checks the content of a file
    /// instead.
    std::vector<std::string> compressedExtensions;
    void addCompressedFileExtension(const std::string& extension);   // does nothing if it is already there
    void clearCompressedFileExtensions() { compressedExtensions.clear(); }

private:
    mutable std::mutex _mutex;
    std::string _key, _sign;
};

}
