#pragma once

#include "engine/audio/file/SoundDecoder.h"

#include <optional>

namespace ccaudio {

/// AAC as a container holds it: packets of a set length each, and what to tell the decoder of them.
struct AacTrack {
    struct Packet {
        std::int64_t begin;
        std::uint32_t size;
    };

    /// False when the packet isn't within the file, which may have been cut, or when there are too many.
    bool add(const SoundBytes& file, std::int64_t begin, std::uint64_t size);

    std::vector<std::uint8_t> config{};
    std::vector<Packet> packets{};
    /// The part that is the sound, in ticks. Where the file doesn't say, it begins with the second packet: the first only
    /// leads to it.
    double ticksPerSecond = 0;
    std::optional<std::int64_t> begin{};
    std::int64_t end = std::numeric_limits<std::int64_t>::max();
};

/// The configuration among the descriptors that both MP4 and CAF hold. Empty when there is none.
std::vector<std::uint8_t> aacConfigIn(std::span<const std::uint8_t> descriptors);

/// Decodes AAC with a library that need not be there: it is loaded when the first such file opens.
class AacDecoder : public SoundDecoder {
public:
    static std::unique_ptr<AacDecoder> open(Bytes bytes, AacTrack track, const char*& fault);
    ~AacDecoder() override;

    std::size_t read(std::span<float> samples) override;
    void seek(std::int64_t frame) override;

    /// What the library tells of a packet.
    struct PacketInfo {
        unsigned long bytesRead, samples;
        unsigned char channels, error;
        unsigned long frequency;
        unsigned char others[71];
        unsigned char isWidened;   // to stereo, by a few words on where the one signal comes from
    };

private:
    AacDecoder(Bytes bytes, AacTrack track) : _bytes(std::move(bytes)), _track(std::move(track)) {}
    bool restart();
    bool start();
    const float* decode(const AacTrack::Packet& packet, PacketInfo& info);
    bool decodeNext();

    const Bytes _bytes;
    const AacTrack _track;
    void* _decoder = nullptr;
    std::size_t _nextPacket = 0;
    std::int64_t _framesPerPacket = 0;
    std::vector<std::uint8_t> _packet;
    std::vector<float> _samples;   // of the last packet
    std::size_t _samplesRead = 0;
};

}
