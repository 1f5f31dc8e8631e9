#pragma once

#include "engine/file/XXTEAUtil.h"

#include <zlib.h>

#include <string>

// Creates compressed and encrypted files, which the engine itself can only read.
namespace test {

/// The compressed text in a container whose header says that it has `size` bytes.
inline std::string packed(const std::string& text, std::size_t size)
{
    std::string file(8 + compressBound(text.size()), 0);
    uLongf length = file.size() - 8;
    compress(
        reinterpret_cast<Bytef*>(file.data() + 8), &length, reinterpret_cast<const Bytef*>(text.data()), text.size());
    file.resize(8 + length);
    file.replace(0, 4, "\xAA\xBB\x55\x88");
    for (int i = 0; i < 4; ++i) file[4 + i] = char(size >> 8 * (3 - i));
    return file;
}
inline std::string packed(const std::string& text) { return packed(text, text.size()); }

/// The encrypted text with the sign in front of it.
inline std::string signedWith(const std::string& sign, const std::string& key, const std::string& text)
{
    const cc::Data cipher = cc::xxtea_encrypt({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}, key);
    return sign + std::string(cipher.text());
}

}
