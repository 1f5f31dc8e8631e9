#include "engine/file/XXTEAUtil.h"

#include "engine/base/Log.h"

#include <zlib.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <limits>

namespace cc {

static_assert(std::endian::native == std::endian::little);   // files contain the words in this byte order

namespace {

using Key = std::array<std::uint32_t, 4>;

constexpr std::uint32_t delta = 0x9E3779B9;

std::uint32_t cyclesFor(std::size_t words) { return std::uint32_t(6 + 52 / words); }

/// The number that is added to a word, calculated from its neighbours.
std::uint32_t mix(std::uint32_t before, std::uint32_t after, std::uint32_t sum, std::size_t index, const Key& key)
{
    const std::uint32_t part = key[(index & 3) ^ (sum >> 2 & 3)];
    return ((before >> 5 ^ after << 2) + (after >> 3 ^ before << 4)) ^ ((sum ^ after) + (part ^ before));
}

void decipher(std::span<std::uint32_t> words, const Key& key)
{
    const std::size_t last = words.size() - 1;
    std::uint32_t after = words[0];
    for (std::uint32_t sum = cyclesFor(words.size()) * delta; sum != 0; sum -= delta) {
        for (std::size_t i = last; i > 0; --i) {
            words[i] -= mix(words[i - 1], after, sum, i, key);
            after = words[i];
        }
        words[0] -= mix(words[last], after, sum, 0, key);
        after = words[0];
    }
}

Key keyFrom(std::string_view text)
{
    Key key{};
    std::memcpy(key.data(), text.data(), std::min(text.size(), sizeof key));
    return key;
}

/// Copies the bytes into `buffer` as 32-bit words, and fills the rest with zeros.
std::span<std::uint32_t> toWords(std::span<const std::uint8_t> bytes, std::size_t count, Data& buffer)
{
    buffer = Data::withSize(std::ptrdiff_t(count * 4));
    if (buffer.isNull()) return {};
    const auto rest = std::ranges::copy(bytes, buffer.getBytes()).out;
    std::fill(rest, buffer.getBytes() + buffer.getSize(), 0);
    return {reinterpret_cast<std::uint32_t*>(buffer.getBytes()), count};
}

}

void xxtea_encipher(std::span<std::uint32_t> words, const std::array<std::uint32_t, 4>& key)
{
    if (words.size() < 2) return;
    const std::size_t last = words.size() - 1;
    std::uint32_t before = words[last], sum = 0;
    for (std::uint32_t cycle = cyclesFor(words.size()); cycle > 0; --cycle) {
        sum += delta;
        for (std::size_t i = 0; i < last; ++i) {
            words[i] += mix(before, words[i + 1], sum, i, key);
            before = words[i];
        }
        words[last] += mix(before, words[0], sum, last, key);
        before = words[last];
    }
}

Data xxtea_encrypt(std::span<const std::uint8_t> bytes, std::string_view key)
{
    Data buffer;
    const auto words = toWords(bytes, (bytes.size() + 3) / 4 + 1, buffer);
    if (words.empty()) return {};
    words.back() = std::uint32_t(bytes.size());
    xxtea_encipher(words, keyFrom(key));
    return buffer;
}

Data xxtea_decrypt(std::span<const std::uint8_t> bytes, std::string_view key)
{
    Data buffer;
    const auto words = toWords(bytes, (bytes.size() + 3) / 4, buffer);
    if (words.size() < 2) return {};
    decipher(words, keyFrom(key));

    const std::size_t size = words.back(), capacity = 4 * (words.size() - 1);
    if (size > capacity || size + 3 < capacity) return {};
    buffer.shrink(std::ptrdiff_t(size));
    return buffer;
}

Data unzip(std::span<const std::uint8_t> stream, std::size_t size)
{
    constexpr std::size_t largest = std::numeric_limits<uInt>::max();
    Data data = Data::withSize(std::ptrdiff_t(std::min({size, stream.size() * maxInflation, largest})));
    z_stream z{};
    z.next_in = const_cast<Bytef*>(stream.data());
    z.avail_in = uInt(std::min(stream.size(), largest));
    z.next_out = data.getBytes();
    z.avail_out = uInt(data.getSize());
    if (!data.getBytes() || inflateInit(&z) != Z_OK) return {};

    const int result = inflate(&z, Z_FINISH);
    const std::size_t produced = z.total_out;
    inflateEnd(&z);
    const bool isFull = (result == Z_OK || result == Z_BUF_ERROR) && produced == size;
    if (result != Z_STREAM_END && !isFull) return {};
    data.shrink(std::ptrdiff_t(produced));
    return data;
}

void XXTEAUtil::setXXTEAKeyAndSign(std::string key, std::string sign)
{
    std::lock_guard lock(_mutex);
    const bool enabled = !key.empty() && !sign.empty();
    _key = enabled ? std::move(key) : "";
    _sign = enabled ? std::move(sign) : "";
}

std::string XXTEAUtil::getKey() const
{
    std::lock_guard lock(_mutex);
    return _key;
}

bool XXTEAUtil::isXXTEA(std::span<const std::uint8_t> file) const
{
    std::lock_guard lock(_mutex);
    return !_sign.empty() && file.size() >= _sign.size() && std::memcmp(file.data(), _sign.data(), _sign.size()) == 0;
}

Data XXTEAUtil::decrypt(std::span<const std::uint8_t> file) const
{
    std::unique_lock lock(_mutex);
    const std::string key = _key;
    const std::size_t signLength = std::min(_sign.size(), file.size());
    lock.unlock();
    return xxtea_decrypt(file.subspan(signLength), key);
}

Data XXTEAUtil::uncompress(const std::string& name, Data file) const
{
    constexpr std::size_t headerSize = 8;
    static constexpr std::uint8_t mark[] = {0xAA, 0xBB, 0x55, 0x88};
    const auto bytes = file.bytes();
    if (bytes.size() < headerSize || !std::ranges::equal(bytes.first(sizeof mark), mark)) return file;

    const std::size_t size = std::size_t(bytes[4]) << 24 | bytes[5] << 16 | bytes[6] << 8 | bytes[7];
    Data content = unzip(bytes.subspan(headerSize), size);
    if (content.getBytes()) return content;
    log("unzip failed %s", name.c_str());
    return file;
}

void XXTEAUtil::addCompressedFileExtension(const std::string& extension)
{
    if (std::ranges::find(compressedExtensions, extension) == compressedExtensions.end())
        compressedExtensions.push_back(extension);
}

}
