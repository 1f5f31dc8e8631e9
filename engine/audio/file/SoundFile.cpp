#include "engine/audio/file/SoundFile.h"

#include "engine/base/Complaint.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace ccaudio {
namespace {

constexpr int lowestFrequency = 1000, highestFrequency = 384000;
constexpr std::size_t maxSamples = 1 << 26;   // in memory at once: twelve minutes of stereo

std::unique_ptr<SoundDecoder> openDecoder(const Bytes& bytes, const char*& fault)
{
    std::array<std::uint8_t, 8> start{};
    bytes->read(0, start);
    const std::string_view text(reinterpret_cast<const char*>(start.data()), start.size());
    if (text.starts_with("caff")) return openCaf(bytes, fault);
    if (text.ends_with("ftyp")) return openMp4(bytes, fault);
    if (text.starts_with('\xff') && (text[1] & 0xf6) == 0xf0) return openAdts(bytes, fault);
    if (text.starts_with('\xff') || text.starts_with("ID3")) return openMp3(bytes);
    return openWithSndfile(bytes);
}

std::int16_t toInteger(float sample)
{
    return std::isnan(sample) ? 0 : std::int16_t(std::clamp(sample * 32768, -32768.0f, 32767.0f));
}

void narrowTo8Bits(Samples& samples)
{
    auto& bytes = samples.bytes;
    for (std::size_t i = 0; i < bytes.size() / 2; ++i) bytes[i] = bytes[2 * i + 1] ^ 0x80;   // unsigned: silence is 128
    bytes.resize(bytes.size() / 2);
    samples.format = samples.format == AL_FORMAT_MONO16 ? AL_FORMAT_MONO8 : AL_FORMAT_STEREO8;
}

}

std::unique_ptr<SoundFile> SoundFile::open(const std::string& path) { return open(SoundBytes::open(path), path); }

std::unique_ptr<SoundFile> SoundFile::open(Bytes bytes, const std::string& name)
{
    auto refuse = [&](const char* reason) {
        cc::complain(name + ": " + reason);
        return nullptr;
    };
    if (!bytes) return refuse("the sound is missing or can't be read");
    const char* fault = "no sound in a known format";
    auto decoder = openDecoder(bytes, fault);
    if (!decoder) return refuse(fault);
    const auto& format = decoder->format();
    if (format.channels > 2) return refuse("more than two channels");
    if (format.frequency < lowestFrequency || format.frequency > highestFrequency)
        return refuse("no usable sample rate");
    return std::unique_ptr<SoundFile>(new SoundFile(std::move(bytes), std::move(decoder), name));
}

SoundFile::SoundFile(Bytes bytes, std::unique_ptr<SoundDecoder> decoder, const std::string& name)
    : _bytes(std::move(bytes)), _decoder(std::move(decoder)), _name(name), _next(_decoder->format().begin)
{}

double SoundFile::seconds() const
{
    const auto& format = _decoder->format();
    return double(std::max<std::int64_t>(std::min(format.end, format.frames) - format.begin, 0)) / frequency();
}

std::size_t SoundFile::read(std::span<std::int16_t> samples)
{
    // Convert from floats here, with a limit. The samples of lossy formats can be beyond the range of integers, and
    // would wrap around if the library converted them.
    std::array<float, 2048> floats;
    std::size_t done = 0;
    while (done < samples.size()) {
        const auto frames = std::min(floats.size(), samples.size() - done) / channels();
        const auto wanted =
            std::size_t(std::clamp<std::int64_t>(_decoder->format().end - _next, 0, std::int64_t(frames)));
        const auto got = _decoder->read(std::span(floats).first(wanted * channels()));
        if (got == 0) break;
        std::transform(floats.begin(), floats.begin() + got, samples.begin() + done, toInteger);
        done += got;
        _next += std::int64_t(got) / channels();
    }
    if (_decoder->isDamaged() && !_isReported) {
        _isReported = true;
        cc::log("%s: parts are damaged", _name.c_str());
    }
    return done;
}

std::optional<Samples> SoundFile::readAll(std::stop_token stop)
{
    // Allocate only memory for samples that exist, because the length in the file may be wrong.
    Samples samples{{}, format(), frequency()};
    std::array<std::int16_t, 8192> part;
    while (const std::size_t count = read(part)) {
        if (stop.stop_requested()) return std::nullopt;
        if (samples.bytes.size() / 2 + count > maxSamples) {
            cc::log("%s: too long to be kept in memory", _name.c_str());
            return std::nullopt;
        }
        const auto* bytes = reinterpret_cast<const std::uint8_t*>(part.data());
        samples.bytes.insert(samples.bytes.end(), bytes, bytes + 2 * count);
    }
    if (samples.bytes.empty()) {
        cc::log("%s: no samples", _name.c_str());
        return std::nullopt;
    }
    if (_decoder->format().isWave8) narrowTo8Bits(samples);
    return samples;
}

void SoundFile::seek(double seconds)
{
    _next = _decoder->format().begin + std::int64_t(std::round(seconds * frequency()));
    _decoder->seek(_next);
}

}
