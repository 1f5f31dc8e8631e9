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

void CDLongAudioSource::load(const std::string& path)
{
    if (_player && path == _path) return _player->rewind();
    _path = path;
    _player = Stream::open(CDUtilities::fullPathFromRelativePath(path), [this] { tell(onFinishedPlaying); });
    setVolume(_volume);
    setNumberOfLoops(_numberOfLoops);
    if (_player) tell(onFileChanged);
}

void CDLongAudioSource::play()
{
    if (!enabled()) return;
    _paused = _stopped = false;
    if (_player) _player->play();
}

void CDLongAudioSource::stop()
{
    pause();
    _paused = false;
    _stopped = true;
}

void CDLongAudioSource::pause()
{
    _paused = true;
    if (_player) _player->pause();
}

void CDLongAudioSource::rewind()
{
    _paused = _stopped = false;
    if (_player) _player->rewind();
    play();
}

void CDLongAudioSource::resume()
{
    if (!_stopped) play();
}

void CDLongAudioSource::setVolume(float volume)
{
    _volume = volume;
    if (_player) _player->setVolume(mute() ? 0 : volume);
}

void CDLongAudioSource::setNumberOfLoops(int loops)
{
    _numberOfLoops = loops;
    if (_player) _player->setNumberOfLoops(loops);
}

void CDLongAudioSource::enabledChanged()
{
    if (enabled()) return;
    pause();
    rewind();
}

}
