// Reads .aac files, whose format is called ADTS: a sequence of AAC packets, each with a header. Nothing says how many
// there are.
#include "engine/audio/file/AacDecoder.h"

#include <array>

namespace ccaudio {
namespace {

constexpr std::array frequencies{
    96000, 88200, 64000, 48000, 44100, 32000, 24000, 22050, 16000, 12000, 11025, 8000, 7350};

struct Header {
    explicit Header(std::span<const std::uint8_t, 7> bytes)
        : isGood(bytes[0] == 0xff && (bytes[1] & 0xf6) == 0xf0),
          ownSize(bytes[1] & 1 ? 7 : 9),
          kind(bytes[2] >> 6),
          frequency(bytes[2] >> 2 & 15),
          channels((bytes[2] & 1) << 2 | bytes[3] >> 6),
          packetSize((bytes[3] & 3) << 11 | bytes[4] << 3 | bytes[5] >> 5)
    {}

    bool isGood;
    int ownSize, kind, frequency, channels, packetSize;
};

}

std::unique_ptr<SoundDecoder> openAdts(Bytes bytes, const char*& fault)
{
    AacTrack track;
    HeaderWindow window(*bytes);
    for (std::int64_t offset = 0; !window.at(offset, 7).empty();) {
        const Header header(window.at(offset, 7).first<7>());
        if (!header.isGood || header.packetSize <= header.ownSize || header.frequency >= int(frequencies.size())) break;
        if (track.packets.empty()) {
            track.config = {std::uint8_t((header.kind + 1) << 3 | header.frequency >> 1),
                std::uint8_t(header.frequency << 7 | header.channels << 3)};
            track.ticksPerSecond = frequencies[header.frequency];
        }
        if (!track.add(*bytes, offset + header.ownSize, header.packetSize - header.ownSize)) break;
        offset += header.packetSize;
    }
    return AacDecoder::open(std::move(bytes), std::move(track), fault);
}

}
