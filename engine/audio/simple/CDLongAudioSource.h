#pragma once

#include "engine/audio/mixer/Voice.h"
#include "engine/audio/simple/CDAudioInterruptTarget.h"
#include "engine/base/Callback.h"

#include <filesystem>

namespace ccaudio {

/// A channel for long sounds, such as the music. It plays one file at a time. Its volume and loops also apply to the
/// next file.
class CDLongAudioSource : public CDAudioInterruptTarget {
public:
    CDLongAudioSource();

    /// If the file is already loaded and hasn't been written since, this only goes back to its start. If it was
    /// playing, it continues to play.
    void load(const std::string& path);
    const std::string& audioSourceFilePath() const { return _path; }

    void play();
    void stop();
    void pause();
    void rewind();   // plays from the start
    void resume();   // after a pause; also plays another file that was loaded during the pause
    bool isPlaying() const { return _player.state() == Voice::State::playing; }
    bool paused() const { return _halt == Halt::paused; }

    float volume() const { return _volume; }
    void setVolume(float volume);
    int numberOfLoops() const { return _numberOfLoops; }
    void setNumberOfLoops(int loops);   // repetitions: 0 plays the sound once, -1 endlessly

    cc::Callback<void()> onFinishedPlaying, onFileChanged;

private:
    enum class Halt { none, paused, stopped };

    void muteChanged() override { setVolume(_volume); }
    void enabledChanged() override;

    std::string _path;
    std::filesystem::file_time_type _writeTime;
    Voice _player;
    float _volume = 1;
    int _numberOfLoops = 0;
    Halt _halt = Halt::none;   // paused or stopped, it keeps its position, but `resume` works only after a pause
};

}
