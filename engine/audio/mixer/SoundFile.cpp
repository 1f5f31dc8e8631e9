#include "engine/audio/mixer/SoundFile.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"

#include <sys/stat.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <mutex>

namespace ccaudio {
namespace {

constexpr int lowestFrequency = 1000, highestFrequency = 384000;
constexpr sf_count_t mostSamples = 1 << 26;   // in memory at once: twelve minutes of stereo

SoundFileHandle& handleOf(void* handle) { return *static_cast<SoundFileHandle*>(handle); }

sf_count_t sizeOf(void* handle) { return std::ssize(handleOf(handle).bytes); }

sf_count_t positionIn(void* handle) { return handleOf(handle).position; }

sf_count_t seekIn(sf_count_t offset, int whence, void* handle)
{
    const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? positionIn(handle) : sizeOf(handle);
    return handleOf(handle).position = from + std::clamp(offset, -from, sizeOf(handle) - from);
}

sf_count_t readFrom(void* out, sf_count_t count, void* handle)
{
    auto& [bytes, position] = handleOf(handle);
    count = std::clamp<sf_count_t>(count, 0, sizeOf(handle) - position);
    std::copy_n(bytes.begin() + position, count, static_cast<std::uint8_t*>(out));
    position += count;
    return count;
}

/// Others are read in a moment, while a process can only have so many files open, which may all wait to be decoded.
bool isLarge(FILE& file)
{
    struct stat status;
    return fstat(fileno(&file), &status) == 0 && status.st_size > 1 << 18;
}

std::int16_t toInteger(float sample)
{
    return std::isnan(sample) ? 0 : std::int16_t(std::clamp(sample * 32768, -32768.0f, 32767.0f));
}

void narrowTo8Bits(Samples& samples)
{
    auto& bytes = samples.bytes;
    for (std::size_t i = 0; i < bytes.size() / 2; ++i) bytes[i] = bytes[2 * i + 1] ^ 0x80;   // silence is 128
    bytes.resize(bytes.size() / 2);
    samples.format = samples.format == AL_FORMAT_MONO16 ? AL_FORMAT_MONO8 : AL_FORMAT_STEREO8;
}

}

std::unique_ptr<SoundFile> SoundFile::open(const std::string& path)
{
    const auto* files = cc::FileUtils::getInstance();
    if (auto file = files->openPlainFile(path); file && isLarge(*file)) return open(std::move(file), nullptr, path);
    return open(std::make_shared<const cc::Data>(files->getDataFromFile(path)), path);
}

std::unique_ptr<SoundFile> SoundFile::open(std::shared_ptr<const cc::Data> data, const std::string& name)
{
    return open({nullptr, fclose}, std::move(data), name);
}

std::unique_ptr<SoundFile> SoundFile::open(File stored, std::shared_ptr<const cc::Data> data, const std::string& name)
{
    auto refuse = [&](const char* reason) {
        cc::log("%s: %s", name.c_str(), reason);
        return nullptr;
    };
    if (data && data->isNull()) return refuse("the sound is missing or can't be read");
    std::unique_ptr<SoundFile> file(new SoundFile(std::move(stored), std::move(data), name));
    if (!file->_decoder) return refuse("no sound in a known format");
    if (file->channels() > 2) return refuse("more than two channels");
    if (file->frequency() < lowestFrequency || file->frequency() > highestFrequency)
        return refuse("no usable sample rate");
    return file;
}

SoundFile::SoundFile(File file, std::shared_ptr<const cc::Data> data, const std::string& name)
    : _file(std::move(file)), _data(std::move(data)), _name(name)
{
    if (_data) _handle.bytes = _data->bytes();
    static SF_VIRTUAL_IO memory{sizeOf, seekIn, readFrom, nullptr, positionIn};
    static std::mutex opening;   // the library notes its failures in global variables
    std::lock_guard lock(opening);
    _decoder = _file ? sf_open_fd(fileno(_file.get()), SFM_READ, &_info, false)
                     : sf_open_virtual(&memory, SFM_READ, &_info, &_handle);
}

SoundFile::~SoundFile()
{
    if (_decoder) sf_close(_decoder);
}

bool SoundFile::isPlain() const
{
    switch (_info.format & SF_FORMAT_SUBMASK) {
    case SF_FORMAT_PCM_U8:
    case SF_FORMAT_PCM_S8: return true;
    case SF_FORMAT_PCM_16: return !sf_command(_decoder, SFC_RAW_DATA_NEEDS_ENDSWAP, nullptr, 0);
    default: return false;
    }
}

std::size_t SoundFile::read(std::span<std::int16_t> samples)
{
    // By way of floats: the library's own integers wrap around where a lossy format overshoots.
    std::array<float, 2048> floats;
    std::size_t done = 0;
    while (done < samples.size()) {
        const auto wanted = sf_count_t(std::min(floats.size(), samples.size() - done));
        const sf_count_t got = sf_readf_float(_decoder, floats.data(), wanted / channels()) * channels();
        if (got <= 0) break;
        std::transform(floats.begin(), floats.begin() + got, samples.begin() + done, toInteger);
        done += got;
    }
    return done;
}

std::optional<Samples> SoundFile::readAll(std::stop_token stop)
{
    // Memory grows with what really comes, whatever length the file claims.
    Samples samples{{}, format(), frequency()};
    std::array<std::int16_t, 8192> part;
    while (const std::size_t count = read(part)) {
        if (stop.stop_requested()) return std::nullopt;
        if (samples.bytes.size() / 2 + count > mostSamples) {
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
    if ((_info.format & SF_FORMAT_SUBMASK) == SF_FORMAT_PCM_U8) narrowTo8Bits(samples);
    return samples;
}

void SoundFile::seek(double seconds) { sf_seek(_decoder, sf_count_t(seconds * frequency()), SEEK_SET); }

}
