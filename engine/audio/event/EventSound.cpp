#include "engine/audio/event/EventSound.h"

namespace ccaudio {

constexpr double longestInMemory = 10;   // seconds

std::shared_ptr<const EventSound> EventSound::load(Mixer& mixer, const std::string& name)
{
    auto file = SoundFile::open(name);
    if (!file) return nullptr;
    auto sound = std::make_shared<EventSound>();
    sound->_name = name;
    sound->_seconds = file->seconds();
    if (sound->_seconds > longestInMemory) sound->_bytes = file->bytes();
    else sound->_buffer = SoundBuffer::load(mixer, std::move(file));
    return sound;
}

std::unique_ptr<Voice> EventSound::newVoice() const
{
    auto voice = std::make_unique<Voice>();
    if (_buffer) voice->setBuffer(_buffer);
    else if (auto file = SoundFile::open(_bytes, _name)) voice->setStream(std::make_unique<Stream>(std::move(file)));
    return voice;
}

}
