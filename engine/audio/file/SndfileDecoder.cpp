#include "engine/audio/file/SndfileDecoder.h"

#include <algorithm>
#include <mutex>

namespace ccaudio {
namespace {

SoundFileHandle& handleOf(void* handle) { return *static_cast<SoundFileHandle*>(handle); }

sf_count_t sizeOf(void* handle) { return handleOf(handle).size(); }

sf_count_t positionIn(void* handle) { return handleOf(handle).position; }

sf_count_t seekIn(sf_count_t offset, int whence, void* handle)
{
    const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? positionIn(handle) : sizeOf(handle);
    const sf_count_t position = from + std::clamp(offset, -from, sizeOf(handle) - from);
    handleOf(handle).position = position;
    return position;
}

sf_count_t readFrom(void* out, sf_count_t count, void* handle)
{
    auto& [bytes, from, length, header, position] = handleOf(handle);
    auto* next = static_cast<std::uint8_t*>(out);
    count = std::clamp<sf_count_t>(count, 0, sizeOf(handle) - position);
    const auto ofHeader = std::clamp<sf_count_t>(std::ssize(header) - position, 0, count);
    std::copy_n(header.begin() + std::min(position, std::ssize(header)), ofHeader, next);
    const auto offset = from + std::max<sf_count_t>(position - std::ssize(header), 0);
    const auto got = ofHeader + sf_count_t(bytes->read(offset, {next + ofHeader, std::size_t(count - ofHeader)}));
    position += got;
    return got;
}

bool isPlain(SNDFILE* file, int format)
{
    switch (format & SF_FORMAT_SUBMASK) {
    case SF_FORMAT_PCM_U8:
    case SF_FORMAT_PCM_S8: return true;
    case SF_FORMAT_PCM_16: return !sf_command(file, SFC_RAW_DATA_NEEDS_ENDSWAP, nullptr, 0);
    default: return false;
    }
}

}

std::unique_ptr<SoundDecoder> openWithSndfile(Bytes bytes)
{
    const std::int64_t size = bytes->size();
    return SndfileDecoder::open({std::move(bytes), 0, size});
}

std::unique_ptr<SndfileDecoder> SndfileDecoder::open(SoundFileHandle handle)
{
    std::unique_ptr<SndfileDecoder> decoder(new SndfileDecoder(std::move(handle)));
    return decoder->_file ? std::move(decoder) : nullptr;
}

SndfileDecoder::~SndfileDecoder()
{
    if (_file) sf_close(_file);
}

std::size_t SndfileDecoder::read(std::span<float> samples)
{
    const int channels = _format.channels;
    return std::size_t(std::max<sf_count_t>(sf_readf_float(_file, samples.data(), samples.size() / channels), 0)) *
           channels;
}

void SndfileDecoder::seek(std::int64_t frame)
{
    std::vector<float> unheard(std::size_t(std::clamp<std::int64_t>(frame, 0, _warmUp)) * _format.channels);
    sf_seek(_file, frame - std::ssize(unheard) / _format.channels, SEEK_SET);
    read(unheard);
}

void SndfileDecoder::setPart(std::int64_t begin, std::int64_t end)
{
    _format.begin = begin;
    _format.end = end;
    if (begin != 0) seek(begin);
}

SndfileDecoder::SndfileDecoder(SoundFileHandle handle) : _handle(std::move(handle))
{
    static SF_VIRTUAL_IO access{sizeOf, seekIn, readFrom, nullptr, positionIn};
    static std::mutex opening;   // the library stores its errors in global variables
    std::lock_guard lock(opening);
    SF_INFO info{};
    _file = sf_open_virtual(&access, SFM_READ, &info, &_handle);
    if (!_file) return;
    _format.channels = info.channels;
    _format.frequency = info.samplerate;
    _format.frames = info.frames;
    _format.isPlain = isPlain(_file, info.format);
    constexpr int mp3Packet = 1152;   // frames; a packet uses data of the packets before it
    if ((info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_MPEG) _warmUp = 10 * mp3Packet;
    _format.isWave8 = (info.format & SF_FORMAT_SUBMASK) == SF_FORMAT_PCM_U8;
}

}
