#include "engine/image/ZipUtils.h"
#include "tests/image/Pictures.h"

#include <zlib.h>

#include <random>

using namespace cc;
using test::Bytes;

namespace {

Bytes deflated(const Bytes& bytes, int windowBits = MAX_WBITS, int flush = Z_FINISH)
{
    z_stream stream{};
    deflateInit2(&stream, 9, Z_DEFLATED, windowBits, 8, Z_DEFAULT_STRATEGY);
    Bytes out(deflateBound(&stream, bytes.size()) + 32);
    stream.next_in = const_cast<Bytef*>(bytes.data()), stream.avail_in = uInt(bytes.size());
    stream.next_out = out.data(), stream.avail_out = uInt(out.size());
    deflate(&stream, flush);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

Bytes ccz(std::string_view mark, std::uint8_t compression, std::uint8_t version, std::uint8_t size, const Bytes& stream)
{
    return test::FileMaker()
        .text(mark)
        .bytes({0, compression, 0, version, 0, 0, 0, 0, 0, 0, 0, size})
        .bytes(stream)
        .file;
}

Bytes toBytes(const Data& data) { return {data.bytes().begin(), data.bytes().end()}; }

TEST(ZipUtils, InflatesMoreDataThanTheHint)
{
    Bytes bytes(100'000);
    for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = std::uint8_t(i * i >> 8);
    EXPECT_EQ(bytes, toBytes(ZipUtils::inflateMemoryWithHint(deflated(bytes), 10)));
    EXPECT_EQ(bytes, toBytes(ZipUtils::inflateMemory(deflated(bytes, MAX_WBITS + 16))));   // gzip
}

TEST(ZipUtils, RejectsDamagedStreams)
{
    const Bytes whole = deflated(Bytes(1000, 'x'));
    for (std::size_t size = 0; size < whole.size(); ++size)
        EXPECT_TRUE(ZipUtils::inflateMemory(std::span(whole).first(size)).isNull()) << size;
    EXPECT_TRUE(ZipUtils::inflateMemory(Bytes(1000, 'x')).isNull());
}

TEST(ZipUtils, RejectsStreamsLargerThanAnyImage)
{
    const auto zeros = [](std::size_t megabytes) {
        const Bytes megabyte = deflated(Bytes(1 << 20), -MAX_WBITS, Z_FULL_FLUSH);   // can be repeated within a stream
        test::FileMaker stream;
        stream.bytes({0x78, 0x01});
        for (std::size_t i = 0; i < megabytes; ++i) stream.bytes(megabyte);
        const auto checksum = (megabytes << 20) % 65521;
        return stream.bytes({3, 0, std::uint8_t(checksum >> 8), std::uint8_t(checksum), 0, 1}).file;
    };
    EXPECT_EQ(2 << 20, ZipUtils::inflateMemory(zeros(2)).getSize());
    EXPECT_TRUE(ZipUtils::inflateMemory(zeros((Picture::maxSize >> 20) + 1)).isNull());
}

TEST(ZipUtils, DecompressesCCZ)
{
    const Bytes content(100, 'x'), stream = deflated(content);
    EXPECT_EQ(content, toBytes(ZipUtils::inflateCCZBuffer(ccz("CCZ!", 0, 2, 100, stream))));
    for (const auto& damaged : {
             ccz("CCZ!", 0, 3, 100, stream),
             ccz("CCZ!", 1, 0, 100, stream),
             ccz("CCZp", 0, 1, 100, stream),
             ccz("CCZ?", 0, 0, 100, stream),
             ccz("CCZ!", 0, 0, 101, stream),   // the stream is shorter than it should be
             ccz("CCZ!", 0, 0, 100, {}),
             Bytes{'C', 'C', 'Z', '!', 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
         })
        EXPECT_TRUE(ZipUtils::inflateCCZBuffer(damaged).isNull());
}

// The file was made by another program.
TEST(ZipUtils, DecryptsCCZ)
{
    const Bytes file = test::readFile("image/files/encrypted.pvr.ccz"), before = file;
    EXPECT_TRUE(ZipUtils::inflateCCZBuffer(file).isNull());   // there is no key yet
    ZipUtils::encryptedPvrKeyParts = {0x11111111, 0x22222222, 0x33333333, 0x44444444};
    const auto picture = decodePicture(file, "encrypted.pvr.ccz", {.npot = true});
    ASSERT_TRUE(picture);
    EXPECT_EQ(before, file);
    const test::LogLines log;
    EXPECT_FALSE(decodePicture(std::span(file).first(file.size() / 2), "cut.ccz", {}));
    EXPECT_NE(log.lines[0].npos, log.lines[0].find("cut.ccz: damaged, or encrypted with another key"));
    std::minstd_rand noise;
    for (const std::uint8_t byte : picture->pixels.bytes()) ASSERT_EQ(std::uint8_t(noise()), byte);
}

}
