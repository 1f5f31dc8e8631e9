#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

std::shared_ptr<SoundBuffer> SoundBuffer::create(const Samples& samples)
{
    const bool isMono = samples.format == AL_FORMAT_MONO8 || samples.format == AL_FORMAT_MONO16;
    std::shared_ptr<SoundBuffer> buffer(new SoundBuffer(isMono ? 1 : 2));
    buffer->fill(samples);
    return buffer->sizeInBytes() > 0 ? buffer : nullptr;   // alGetError might return another thread's error
}

std::shared_ptr<SoundBuffer> SoundBuffer::load(Mixer& mixer, std::unique_ptr<SoundFile> file)
{
    std::shared_ptr<SoundBuffer> buffer(new SoundBuffer(file->channels()));
    buffer->_file = std::move(file);
    buffer->_isLoading = true;
    mixer.preloader().run([buffer](std::stop_token stop) { buffer->decode(stop); });
    return buffer;
}

void SoundBuffer::decode(std::stop_token stop)
{
    if (!_isLoading || _isBegun.exchange(true)) return;
    if (const auto samples = _file->readAll(stop)) fill(*samples);
    _file = nullptr;
    _isLoading = false;
}

double SoundBuffer::seconds() const
{
    const int frames = sizeInBytes() / (get(AL_CHANNELS) * get(AL_BITS) / 8);
    return frames > 0 ? double(frames) / frequency() : 0;
}

void SoundBuffer::fill(const Samples& samples)
{
    alBufferData(_name, samples.format, samples.bytes.data(), ALsizei(samples.bytes.size()), samples.frequency);
}

int SoundBuffer::get(ALenum property) const
{
    ALint value = 0;
    alGetBufferi(_name, property, &value);
    return value;
}

}
