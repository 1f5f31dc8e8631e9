#include "engine/audio/mixer/SoundBuffer.h"

namespace ccaudio {

std::shared_ptr<SoundBuffer> SoundBuffer::create(const Samples& samples)
{
    std::shared_ptr<SoundBuffer> buffer(new SoundBuffer);
    alBufferData(buffer->_name, samples.format, samples.bytes.data(), ALsizei(samples.bytes.size()), samples.frequency);
    return buffer->sizeInBytes() > 0 ? buffer : nullptr;   // not by alGetError, which all threads share
}

float SoundBuffer::seconds() const
{
    const int frames = sizeInBytes() / (get(AL_CHANNELS) * get(AL_BITS) / 8);
    return float(frames) / float(frequency());
}

int SoundBuffer::get(ALenum property) const
{
    ALint value = 0;
    alGetBufferi(_name, property, &value);
    return value;
}

}
