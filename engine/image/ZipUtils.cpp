#include "engine/image/ZipUtils.h"

#include "engine/base/ByteReader.h"
#include "engine/base/Log.h"
#include "engine/file/XXTEAUtil.h"
#include "engine/image/Picture.h"

#include <zlib.h>

#include <algorithm>
#include <cstring>

namespace cc::ZipUtils {

std::optional<std::array<std::uint32_t, 4>> encryptedPvrKeyParts;

static bool startsWith(std::span<const std::uint8_t> data, std::string_view mark)
{
    return data.size() >= mark.size() && std::memcmp(data.data(), mark.data(), mark.size()) == 0;
}

/// Only the first 2 KB and every 64th word after them are encrypted.
static void decrypt(std::span<std::uint8_t> data)
{
    static const auto keyStream = [] {
        std::array<std::uint32_t, 1024> words{};
        xxtea_encipher(words, *encryptedPvrKeyParts);
        return words;
    }();
    std::size_t used = 0;
    for (std::size_t word = 0; word < data.size() / 4; word += word < 512 ? 1 : 64) {
        const std::uint32_t key = keyStream[used++ % keyStream.size()];
        for (int i = 0; i < 4; ++i) data[word * 4 + i] ^= std::uint8_t(key >> 8 * i);
    }
}

bool isCCZBuffer(std::span<const std::uint8_t> data)
{
    return data.size() >= 16 && (startsWith(data, "CCZ!") || startsWith(data, "CCZp"));
}

bool isEncrypted(std::span<const std::uint8_t> ccz) { return startsWith(ccz, "CCZp"); }

bool isGZipBuffer(std::span<const std::uint8_t> data) { return startsWith(data, "\x1F\x8B"); }

Data inflateCCZBuffer(std::span<const std::uint8_t> data)
{
    if (!isCCZBuffer(data)) return {};
    const bool isEncrypted = ZipUtils::isEncrypted(data);
    ByteReader header(data);
    header.skip(4);
    const int compression = header.big<std::uint16_t>(), version = header.big<std::uint16_t>();
    if (isEncrypted && !encryptedPvrKeyParts) return log("An encrypted CCZ file needs the game's key"), Data();
    if (compression != 0 || version > (isEncrypted ? 0 : 2)) return {};
    header.skip(4);

    Data decrypted;
    if (isEncrypted) {
        decrypted = Data(header.rest());
        decrypt({decrypted.getBytes(), std::size_t(decrypted.getSize())});
        header = ByteReader(decrypted.bytes());
    }
    const std::size_t size = header.big<std::uint32_t>();
    if (size > Picture::maxSize) return {};
    Data result = unzip(header.rest(), size);
    return std::size_t(result.getSize()) == size ? result : Data();
}

Data inflateMemoryWithHint(std::span<const std::uint8_t> data, std::ptrdiff_t hint, std::ptrdiff_t limit)
{
    constexpr int gzipOrZlib = MAX_WBITS + 32;
    z_stream stream{};
    stream.next_in = const_cast<Bytef*>(data.data());
    stream.avail_in = uInt(data.size());
    if (inflateInit2(&stream, gzipOrZlib) != Z_OK) return {};

    limit = std::clamp<std::ptrdiff_t>(limit, 1, Picture::maxSize);
    Data result;
    int status = Z_OK;
    for (std::ptrdiff_t size = std::clamp<std::ptrdiff_t>(hint, 1, limit); status == Z_OK && size <= limit; size *= 2) {
        Data larger = Data::withSize(size);
        std::ranges::copy(result.bytes(), larger.getBytes());
        result = std::move(larger);
        stream.next_out = result.getBytes() + stream.total_out;
        stream.avail_out = uInt(size - stream.total_out);
        status = inflate(&stream, Z_NO_FLUSH);
        if (stream.avail_out > 0) break;   // end of the data, or the input is incomplete
    }
    inflateEnd(&stream);
    if (status != Z_STREAM_END) return {};
    result.shrink(std::ptrdiff_t(stream.total_out));
    return result;
}

}
