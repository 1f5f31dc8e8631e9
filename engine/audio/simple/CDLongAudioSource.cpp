#include "engine/audio/simple/CDLongAudioSource.h"

#include "engine/audio/simple/CDOpenALSupport.h"

namespace ccaudio {

CDLongAudioSource::CDLongAudioSource() : _player([this] { onFinishedPlaying(); }) {}

void CDLongAudioSource::load(const std::string& path)
{
    const std::string file = CDUtilities::fullPathFromRelativePath(path);
    std::error_code missing;
    const auto writeTime = std::filesystem::last_write_time(file, missing);
    const bool isSame = path == _path && _player.hasSound(), wasPlaying = isSame && isPlaying();
    if (isSame && (missing || writeTime == _writeTime)) {
        _player.rewind();
    } else {
        _path = path;
        _writeTime = writeTime;
        auto sound = SoundFile::open(file);
        _player.setStream(sound ? std::make_unique<Stream>(std::move(sound)) : nullptr);
        if (_player.hasSound()) onFileChanged();
    }
    if (wasPlaying) _player.play();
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
