#pragma once

#include "engine/audio/file/SoundDecoder.h"

#include <optional>

namespace ccaudio {

/// An AAC track of a file: its packets, which all have the same duration, and the configuration for the decoder.
struct AacTrack {
    struct Packet {
        std::int64_t begin;
        std::uint32_t size;
    };

    /// Returns false if the packet isn't within the file, which may be truncated, or if there are too many packets.
    bool add(const SoundBytes& file, std::int64_t begin, std::uint64_t size);

    std::vector<std::uint8_t> config{};
    std::vector<Packet> packets{};
    /// The sound is the part from `begin` to `end`, in ticks. If the file doesn't say where it begins, it begins with
    /// the second packet, because the first one only prepares the decoder.
    double ticksPerSecond = 0;
    std::optional<std::int64_t> begin{};
    std::int64_t end = std::numeric_limits<std::int64_t>::max();
};

/// Finds the decoder's configuration in a list of descriptors, as MP4 and CAF files have it. Empty if there is none.
std::vector<std::uint8_t> aacConfigIn(std::span<const std::uint8_t> descriptors);

/// Decodes AAC with a library that is optional: it is loaded with the first AAC file.
class AacDecoder : public SoundDecoder {
public:
    static std::unique_ptr<AacDecoder> open(Bytes bytes, AacTrack track, const char*& fault);
    ~AacDecoder() override;

    std::size_t read(std::span<float> samples) override;
    void seek(std::int64_t frame) override;

    /// The library's information about a decoded packet.
    struct PacketInfo {
        unsigned long bytesRead, samples;
        unsigned char channels, error;
        unsigned long frequency;
        unsigned char others[71];
        unsigned char isWidened;   // parametric stereo: a mono signal, and data that make it stereo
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
