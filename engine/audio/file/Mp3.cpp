// Reads MP3 files. If a file doesn't say how many packets it has, libsndfile estimates the length from the bit rate of
// the first packet, and music that begins loudly would end after a third. So this counts the packets, and puts a packet
// with their number before them.
#include "engine/audio/file/SndfileDecoder.h"

#include <algorithm>

namespace ccaudio {
namespace {

struct Mp3Header {
    explicit Mp3Header(std::span<const std::uint8_t> bytes)
        : version(bytes[1] >> 3 & 3),
          bitRate(bytes[2] >> 4),
          frequency(bytes[2] >> 2 & 3),
          isPadded(bytes[2] >> 1 & 1),
          isMono(bytes[3] >> 6 == 3),
          isGood(bytes[0] == 0xff && (bytes[1] & 0xe6) == 0xe2 && version != 1 && frequency != 3 && bitRate % 15 != 0)
    {}
    bool isOld() const { return version == 3; }   // packets of the newer versions have half as many samples
    int packetSize() const
    {
        constexpr int kilobits[2][15] = {{0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
            {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320}};
        constexpr int hertz[] = {44100, 48000, 32000};
        const int halvings = isOld() ? 0 : version == 2 ? 1 : 2;
        return (isOld() ? 144000 : 72000) * kilobits[isOld()][bitRate] / (hertz[frequency] >> halvings) + isPadded;
    }
    int offsetOfCount() const { return isOld() ? (isMono ? 21 : 36) : (isMono ? 13 : 21); }

    int version, bitRate, frequency;
    bool isPadded, isMono, isGood;
};

/// Counts the packets, also those after damaged bytes, or after the tag of a second file that was appended to this one.
/// After such a gap, a packet counts only if another one follows it, because other bytes may look like a header by
/// chance.
std::uint32_t countPackets(HeaderWindow& window, std::int64_t offset)
{
    const auto sizeAt = [&](std::int64_t offset) {
        const auto bytes = window.at(offset, 4);
        return !bytes.empty() && Mp3Header(bytes).isGood ? Mp3Header(bytes).packetSize() : 0;
    };
    std::uint32_t count = 0;
    for (bool isLost = false; !window.at(offset, 4).empty();) {
        const int size = sizeAt(offset);
        isLost = size == 0 || (isLost && sizeAt(offset + size) == 0);
        offset += isLost ? 1 : size;
        count += !isLost;
    }
    return count;
}

/// Makes a silent packet that contains the number of packets. It has the same format as the others, so that the decoder
/// accepts it as the first one.
std::vector<std::uint8_t> packetWithCount(std::span<const std::uint8_t> header, std::uint32_t count)
{
    std::vector<std::uint8_t> packet{
        0xff, std::uint8_t(header[1] | 1), std::uint8_t(0x90 | (header[2] & 0x0c)), header[3]};
    const Mp3Header own(packet);
    packet.resize(own.packetSize());
    const std::uint8_t text[] = {'X', 'i', 'n', 'g', 0, 0, 0, 1, std::uint8_t(count >> 24), std::uint8_t(count >> 16),
        std::uint8_t(count >> 8), std::uint8_t(count)};
    std::ranges::copy(text, packet.begin() + own.offsetOfCount());
    return packet;
}

}

std::unique_ptr<SoundDecoder> openMp3(Bytes bytes)
{
    HeaderWindow window(*bytes);
    std::int64_t begin = 0;
    if (const auto tag = window.at(0, 10); !tag.empty() && tag[0] == 'I')
        begin = 10 + (tag[6] << 21 | tag[7] << 14 | tag[8] << 7 | tag[9]);
    const auto first = bytes->table(begin, 48);
    const std::string_view text(reinterpret_cast<const char*>(first.data()), first.size());
    if (first.empty() || !Mp3Header(first).isGood || text.find("Xing") != text.npos || text.find("Info") != text.npos)
        return openWithSndfile(bytes);

    auto header = packetWithCount(first, countPackets(window, begin));
    const std::int64_t size = bytes->size() - begin;
    return SndfileDecoder::open({std::move(bytes), begin, size, std::move(header)});
}

}
