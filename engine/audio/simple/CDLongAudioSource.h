#pragma once

#include "engine/audio/mixer/Stream.h"
#include "engine/audio/simple/CDAudioInterruptTarget.h"

namespace ccaudio {

/// A channel for one long sound after another, such as the music. Its settings stay from file to file.
class CDLongAudioSource : public CDAudioInterruptTarget {
public:
    void load(const std::string& path);   // the file that it has already only goes back to its start
    const std::string& audioSourceFilePath() const { return _path; }

    void play();
    void stop();
    void pause();
    void rewind();   // and plays
    void resume();   // unless it was stopped
    bool isPlaying() const { return _player && _player->isPlaying(); }
    bool paused() const { return _paused; }

    float volume() const { return _volume; }
    void setVolume(float volume);
    int numberOfLoops() const { return _numberOfLoops; }
    void setNumberOfLoops(int loops);   // 0 plays once, -1 for ever

    std::function<void()> onFinishedPlaying, onFileChanged;

private:
    void muteChanged() override { setVolume(_volume); }
    void enabledChanged() override;

    std::string _path;
    std::unique_ptr<Stream> _player;   // null while it has no file that can be played
    float _volume = 1;
    int _numberOfLoops = 0;
    bool _paused = false, _stopped = false;
};

}
