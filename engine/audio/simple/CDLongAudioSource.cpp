#include "engine/audio/simple/CDLongAudioSource.h"

#include "engine/audio/simple/CDOpenALSupport.h"

namespace ccaudio {
namespace {

/// By value: the listener may destroy the channel that holds it.
void tell(std::function<void()> listener)
{
    if (listener) listener();
}

}

CDLongAudioSource::CDLongAudioSource() : _player([this] { tell(onFinishedPlaying); }) {}

void CDLongAudioSource::load(const std::string& path)
{
    if (_player.hasSound() && path == _path) {
        const bool wasPlaying = isPlaying();
        _player.rewind();
        if (wasPlaying) _player.play();
        return;
    }
    _path = path;
    auto file = SoundFile::open(CDUtilities::fullPathFromRelativePath(path));
    _player.setStream(file ? std::make_unique<Stream>(std::move(file)) : nullptr);
    if (_player.hasSound()) tell(onFileChanged);
}

void CDLongAudioSource::play()
{
    if (!enabled()) return;
    _isStopped = false;
    if (!isPlaying()) _player.play();
}

void CDLongAudioSource::stop()
{
    _player.pause();
    _isStopped = true;
}

void CDLongAudioSource::pause() { _player.pause(); }

void CDLongAudioSource::rewind()
{
    _isStopped = false;
    _player.rewind();
    play();
}

void CDLongAudioSource::resume()
{
    if (paused()) play();
}

void CDLongAudioSource::setVolume(float volume)
{
    _volume = volume;
    _player.setGain(mute() ? 0 : volume);
}

void CDLongAudioSource::setNumberOfLoops(int loops)
{
    _numberOfLoops = loops;
    _player.setNumberOfLoops(loops);
}

void CDLongAudioSource::enabledChanged()
{
    if (enabled()) return;
    pause();
    rewind();
}

}
