#pragma once

#include "engine/audio/mixer/Voice.h"
#include "engine/audio/simple/CDAudioInterruptTarget.h"

namespace ccaudio {

/// A channel for one long sound after another, such as the music. Its settings stay from file to file.
class CDLongAudioSource : public CDAudioInterruptTarget {
public:
    CDLongAudioSource();

    void load(const std::string& path);   // the file that it has already only goes back to its start
    const std::string& audioSourceFilePath() const { return _path; }

    void play();
    void stop();
    void pause();
    void rewind();   // and plays
    void resume();   // after a pause, also another file that was loaded meanwhile
    bool isPlaying() const { return _player.state() == Voice::State::playing; }
    bool paused() const { return _halt == Halt::paused; }

    float volume() const { return _volume; }
    void setVolume(float volume);
    int numberOfLoops() const { return _numberOfLoops; }
    void setNumberOfLoops(int loops);   // 0 plays once, -1 for ever

    std::function<void()> onFinishedPlaying, onFileChanged;

private:
    enum class Halt { none, paused, stopped };

    void muteChanged() override { setVolume(_volume); }
    void enabledChanged() override;

    std::string _path;
    Voice _player;
    float _volume = 1;
    int _numberOfLoops = 0;
    Halt _halt = Halt::none;   // both keep the place, but only a pause can be resumed
};

}
