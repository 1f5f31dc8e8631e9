// Reads CAF files, which consist of chunks with a name and a size. libsndfile decodes the samples, except for AAC.
#include "engine/audio/file/AacDecoder.h"
#include "engine/audio/file/SndfileDecoder.h"
#include "engine/base/ByteReader.h"

#include <bit>

namespace ccaudio {
namespace {

using std::int64_t, std::uint8_t, std::uint32_t, std::uint64_t;

struct Caf {
    double frequency = 0;
    std::string coder;
    uint32_t bytesPerPacket = 0, channels = 0;
    std::vector<uint8_t> cookie, packetTable;
    int64_t dataBegin = 0, dataSize = 0;
};

std::string nameIn(cc::ByteReader& reader)
{
    const auto name = reader.take(4);
    return {name.begin(), name.end()};
}

void readDescription(std::span<const uint8_t> bytes, Caf& caf)
{
    cc::ByteReader reader(bytes);
    caf.frequency = std::bit_cast<double>(reader.big<uint64_t>());
    caf.coder = nameIn(reader);
    reader.skip(4);
    caf.bytesPerPacket = reader.big<uint32_t>();
    reader.skip(4);
    caf.channels = reader.big<uint32_t>();
}

Caf readCaf(const SoundBytes& file)
{
    constexpr int64_t fileHeader = 8, chunkHeader = 12, editCount = 4;
    Caf caf;
    for (int64_t offset = fileHeader; offset < file.size();) {
        const auto header = file.table(offset, chunkHeader);
        cc::ByteReader reader(header);
        const std::string name = nameIn(reader);
        auto size = int64_t(reader.big<uint64_t>());
        offset += chunkHeader;
        if (reader.isCut()) break;
        if (size < 0 || size > file.size() - offset)
            size = file.size() - offset;   // the last chunk may have the size -1
        if (name == "desc") readDescription(file.table(offset, size), caf);
        if (name == "kuki") caf.cookie = file.table(offset, size);
        if (name == "pakt") caf.packetTable = file.table(offset, size);
        if (name == "data") {
            caf.dataBegin = offset + editCount;
            caf.dataSize = std::max<int64_t>(size - editCount, 0);
        }
        offset += size;
    }
    return caf;
}

struct PacketTable {
    explicit PacketTable(std::span<const uint8_t> bytes) : reader(bytes)
    {
        constexpr uint64_t maxFrames = 1ull << 40;
        reader.skip(8);   // the number of packets
        validFrames = int64_t(std::min(reader.big<uint64_t>(), maxFrames));
        primingFrames = int64_t(reader.big<uint32_t>());
        reader.skip(4);
    }
    uint64_t nextSize()
    {
        uint64_t size = 0;
        for (uint8_t byte = 0x80; byte & 0x80;) {
            byte = reader.big<uint8_t>();
            size = size << 7 | (byte & 0x7f);
        }
        return size;
    }

    cc::ByteReader reader;
    int64_t validFrames, primingFrames;
};

/// The header of an AIFF-C file with the same packets: libsndfile decodes IMA4 in AIFF-C files, but not in CAF files.
std::vector<uint8_t> aiffHeaderFor(const Caf& caf)
{
    std::vector<uint8_t> bytes;
    auto text = [&](std::string_view text) { bytes.insert(bytes.end(), text.begin(), text.end()); };
    auto number = [&](uint64_t value, int size) {
        for (int i = size - 1; i >= 0; --i) bytes.push_back(uint8_t(value >> 8 * i));
    };
    const auto frequency = uint64_t(caf.frequency);
    const int zeros = std::countl_zero(frequency);
    const auto dataSize = uint32_t(std::min<int64_t>(caf.dataSize, 0x7fffff00));
    text("FORM"), number(dataSize + 56, 4), text("AIFCCOMM"), number(24, 4), number(caf.channels, 2);
    number(dataSize / caf.bytesPerPacket, 4), number(16, 2);
    number(16383 + 63 - zeros, 2), number(frequency << zeros, 8);   // the sample rate as a float with 80 bits
    text("ima4"), number(0, 2), text("SSND"), number(dataSize + 8, 4), number(0, 8);
    return bytes;
}

std::unique_ptr<SoundDecoder> openIma4(Bytes bytes, const Caf& caf)
{
    if (caf.bytesPerPacket == 0 || !(caf.frequency >= 1 && caf.frequency < 1e6)) return nullptr;
    auto decoder = SndfileDecoder::open({std::move(bytes), caf.dataBegin, caf.dataSize, aiffHeaderFor(caf)});
    const PacketTable table(caf.packetTable);
    if (decoder && !table.reader.isCut())
        decoder->setPart(table.primingFrames, table.primingFrames + table.validFrames);
    return decoder;
}

/// libsndfile refuses a file whose header has no bit depth, as some tools write it. But it then uses the depth that is
/// stored with the lossless samples, so any value in the header is good enough.
std::unique_ptr<SoundDecoder> openLossless(Bytes bytes)
{
    constexpr int64_t headerSize = 36;   // in bytes; the last one stands for the bit depth
    auto header = bytes->table(0, headerSize);
    if (header.empty()) return nullptr;
    header.back() = 1;
    const int64_t rest = bytes->size() - headerSize;
    return SndfileDecoder::open({std::move(bytes), headerSize, rest, std::move(header)});
}

std::unique_ptr<SoundDecoder> openAac(Bytes bytes, const Caf& caf, const char*& fault)
{
    AacTrack track{.config = aacConfigIn(caf.cookie), .ticksPerSecond = caf.frequency};
    PacketTable table(caf.packetTable);
    if (table.reader.isCut()) return nullptr;
    track.begin = table.primingFrames;
    track.end = table.primingFrames + table.validFrames;
    int64_t offset = caf.dataBegin;
    while (!table.reader.rest().empty()) {
        const uint64_t size = table.nextSize();
        if (!track.add(*bytes, offset, size)) break;
        offset += int64_t(size);
    }
    return AacDecoder::open(std::move(bytes), std::move(track), fault);
}

}

std::unique_ptr<SoundDecoder> openCaf(Bytes bytes, const char*& fault)
{
    const Caf caf = readCaf(*bytes);
    if (caf.coder == "ima4") return openIma4(std::move(bytes), caf);
    if (caf.coder.starts_with("aac")) return openAac(std::move(bytes), caf, fault);
    if (caf.coder == "alac") return openLossless(std::move(bytes));
    return openWithSndfile(std::move(bytes));
}

}
