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
    void resume();   // only what is paused
    bool isPlaying() const { return _player.state() == Voice::State::playing; }
    bool paused() const { return _player.state() == Voice::State::paused && !_isStopped; }

    float volume() const { return _volume; }
    void setVolume(float volume);
    int numberOfLoops() const { return _numberOfLoops; }
    void setNumberOfLoops(int loops);   // 0 plays once, -1 for ever

    std::function<void()> onFinishedPlaying, onFileChanged;

private:
    void muteChanged() override { setVolume(_volume); }
    void enabledChanged() override;

    std::string _path;
    Voice _player;
    float _volume = 1;
    int _numberOfLoops = 0;
    bool _isStopped = false;   // which keeps the place, as a pause does, but can't be resumed
};

}
