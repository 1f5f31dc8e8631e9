#include "engine/audio/simple/CDLongAudioSource.h"

#include "engine/audio/simple/CDOpenALSupport.h"

namespace ccaudio {

CDLongAudioSource::CDLongAudioSource() : _player([this] { onFinishedPlaying(); }) {}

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
    if (_player.hasSound()) onFileChanged();
}

void CDLongAudioSource::play()
{
    if (!enabled()) return;
    _halt = Halt::none;
    if (!isPlaying()) _player.play();
}

void CDLongAudioSource::stop()
{
    _player.pause();
    _halt = Halt::stopped;
}

void CDLongAudioSource::pause()
{
    _player.pause();
    if (_halt == Halt::none) _halt = Halt::paused;
}

void CDLongAudioSource::rewind()
{
    _halt = Halt::none;
    _player.rewind();
    play();
}

void CDLongAudioSource::resume()
{
    if (!paused()) return;
    _halt = Halt::none;
    // Don't play music again that had already ended, such as a fanfare when the player closes the pause menu.
    if (_player.state() != Voice::State::stopped) play();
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
