#include "engine/audio/file/AacDecoder.h"

#include "engine/base/ByteReader.h"

#include <dlfcn.h>

#include <algorithm>
#include <cmath>

namespace ccaudio {
namespace {

// The licence of the library may be unsuitable for a game. So the program neither links to the library nor includes its
// header. Instead, these types declare the parts of version 2 that are needed.
struct Configuration {
    unsigned char objectType;
    unsigned long frequency;
    unsigned char outputFormat, mixesDown, isOldFormat, keepsLowFrequencies;
};
using PacketInfo = AacDecoder::PacketInfo;

struct Library {
    void* (*open)();
    void (*close)(void*);
    Configuration* (*configuration)(void*);
    unsigned char (*configure)(void*, Configuration*);
    char (*begin)(void*, const unsigned char*, unsigned long, unsigned long* frequency, unsigned char* channels);
    void* (*decode)(void*, PacketInfo*, const unsigned char*, unsigned long);
};

/// Null if the library isn't installed.
const Library* library()
{
    static const std::optional<Library> loaded = []() -> std::optional<Library> {
        void* const file = dlopen("libfaad.so.2", RTLD_NOW);
        if (!file) return std::nullopt;
        bool isWhole = true;
        auto find = [&]<class F>(F*& function, const char* name) {
            function = reinterpret_cast<F*>(dlsym(file, name));
            isWhole = isWhole && function;
        };
        Library found{};
        find(found.open, "NeAACDecOpen");
        find(found.close, "NeAACDecClose");
        find(found.configuration, "NeAACDecGetCurrentConfiguration");
        find(found.configure, "NeAACDecSetConfiguration");
        find(found.begin, "NeAACDecInit2");
        find(found.decode, "NeAACDecDecode");
        return isWhole ? std::optional(found) : std::nullopt;
    }();
    return loaded ? &*loaded : nullptr;
}

/// Whether the sound is mono. The library always decodes two channels.
bool isMono(std::span<const std::uint8_t> config)
{
    // The sample rate is either an index of 4 bits, or a number, which takes three more bytes.
    const bool isFrequencySpeltOut = (config[0] & 7) == 7 && config[1] >> 7;
    const std::size_t offset = isFrequencySpeltOut ? 4 : 1;
    return offset < config.size() && (config[offset] >> 3 & 15) == 1;
}

}

bool AacTrack::add(const SoundBytes& file, std::int64_t begin, std::uint64_t size)
{
    constexpr std::uint64_t maxSize = 1 << 16, maxPackets = 1 << 22;   // a packet in bytes, and the packets of a day
    if (packets.size() == maxPackets || size > maxSize || begin < 0 || begin > file.size() - std::int64_t(size))
        return false;
    packets.push_back({begin, std::uint32_t(size)});
    return true;
}

std::vector<std::uint8_t> aacConfigIn(std::span<const std::uint8_t> descriptors)
{
    enum { stream = 3, decoder, config };
    cc::ByteReader reader(descriptors);
    while (!reader.isCut()) {
        const auto tag = reader.big<std::uint8_t>();
        std::uint32_t size = 0;
        for (int i = 0; i < 4; ++i) {
            const auto byte = reader.big<std::uint8_t>();
            size = size << 7 | (byte & 0x7f);
            if (byte < 0x80) break;
        }
        if (tag == config) {
            const auto found = reader.take(size);
            return {found.begin(), found.end()};
        }
        // Stream and decoder descriptors contain further descriptors, so skip only their own fields.
        if (tag == stream) {
            reader.skip(2);
            const auto flags = reader.big<std::uint8_t>();
            if (flags & 0x80) reader.skip(2);
            if (flags & 0x40) reader.skip(reader.big<std::uint8_t>());
            if (flags & 0x20) reader.skip(2);
        } else reader.skip(tag == decoder ? 13 : size);
    }
    return {};
}

std::unique_ptr<AacDecoder> AacDecoder::open(Bytes bytes, AacTrack track, const char*& fault)
{
    if (!library()) {
        fault = "AAC needs the package libfaad2, which is not installed";
        return nullptr;
    }
    std::unique_ptr<AacDecoder> decoder(new AacDecoder(std::move(bytes), std::move(track)));
    return decoder->start() ? std::move(decoder) : nullptr;
}

AacDecoder::~AacDecoder()
{
    if (_decoder) library()->close(_decoder);
}

std::size_t AacDecoder::read(std::span<float> samples)
{
    std::size_t done = 0;
    while (done < samples.size()) {
        if (_samplesRead == _samples.size() && !decodeNext()) break;
        const auto count = std::min(samples.size() - done, _samples.size() - _samplesRead);
        std::copy_n(_samples.begin() + _samplesRead, count, samples.begin() + done);
        _samplesRead += count;
        done += count;
    }
    return done;
}

void AacDecoder::seek(std::int64_t frame)
{
    // Packets overlap, and after a restart, the library returns nothing for the first one.
    constexpr std::size_t runUp = 2;
    const auto packet = std::size_t(std::clamp<std::int64_t>(frame / _framesPerPacket, 0, std::ssize(_track.packets)));
    restart();
    _nextPacket = packet - std::min(packet, runUp);
    while (_nextPacket <= packet && decodeNext()) {}
    _samplesRead = std::min(_samples.size(), std::size_t(frame % _framesPerPacket) * _format.channels);
}

bool AacDecoder::restart()
{
    if (_decoder) library()->close(_decoder);
    _decoder = library()->open();
    if (!_decoder) return false;
    Configuration* const configuration = library()->configuration(_decoder);
    configuration->outputFormat = 4;   // floats
    configuration->keepsLowFrequencies = true;
    library()->configure(_decoder, configuration);
    unsigned long frequency;
    unsigned char channels;
    const char error = library()->begin(_decoder, _track.config.data(), _track.config.size(), &frequency, &channels);
    return !error;
}

bool AacDecoder::start()
{
    constexpr std::size_t mostSilentPackets = 4;
    if (_track.config.size() < 2 || !(_track.ticksPerSecond > 0) || !restart()) return false;
    PacketInfo info{};
    for (std::size_t i = 0; info.samples == 0 && i < std::min(mostSilentPackets, _track.packets.size()); ++i)
        decode(_track.packets[i], info);
    if (info.channels == 0 || info.samples < info.channels) return false;

    _framesPerPacket = std::int64_t(info.samples / info.channels);
    _format.channels = isMono(_track.config) && !info.isWidened ? 1 : info.channels;
    _format.frequency = int(info.frequency);
    _format.frames = _framesPerPacket * std::ssize(_track.packets);
    const double framesPerTick = _format.frequency / _track.ticksPerSecond;
    auto frameAt = [&](std::int64_t tick) {
        return std::int64_t(std::clamp(std::round(double(tick) * framesPerTick), 0.0, double(_format.frames)));
    };
    _format.begin = _track.begin ? frameAt(*_track.begin) : _framesPerPacket;
    _format.end = frameAt(_track.end);
    seek(_format.begin);
    return true;
}

const float* AacDecoder::decode(const AacTrack::Packet& packet, PacketInfo& info)
{
    _packet.resize(packet.size);
    _packet.resize(_bytes->read(packet.begin, _packet));
    info = {};
    return static_cast<const float*>(library()->decode(_decoder, &info, _packet.data(), _packet.size()));
}

bool AacDecoder::decodeNext()
{
    _samples.clear();
    _samplesRead = 0;
    if (_nextPacket == _track.packets.size()) return false;
    PacketInfo info;
    const float* const samples = decode(_track.packets[_nextPacket++], info);
    const auto channels = std::size_t(_format.channels), frames = std::size_t(_framesPerPacket);
    _samples.resize(frames * channels);   // silence, so that a damaged packet keeps its duration
    if (info.error) _isDamaged = true;
    if (!samples || info.samples != frames * info.channels || info.channels < channels) return true;
    for (std::size_t i = 0; i < _samples.size(); ++i)
        _samples[i] = samples[i / channels * info.channels + i % channels];
    return true;
}

}
