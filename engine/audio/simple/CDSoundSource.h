#pragma once

#include "engine/audio/simple/CDSoundEngine.h"

namespace ccaudio {

/// A source of a sound engine that is reserved for its owner. Other effects can't use the source until this is
/// destroyed.
class CDSoundSource : public CDAudioInterruptTarget {
public:
    ~CDSoundSource() override { _slot.isLocked = false; }

    bool play();   // returns whether it plays
    void stop() { _slot.voice.stop(); }
    void pause() { _slot.voice.pause(); }
    void rewind() { _slot.voice.rewind(); }
    int lastError() const { return _lastError; }   // OpenAL's error code for the last `play`
    bool isPlaying() const { return _slot.voice.state() == Voice::State::playing; }

    float pitch() const { return _slot.voice.pitch(); }
    void setPitch(float pitch) { _slot.voice.setPitch(pitch); }
    float pan() const { return _slot.voice.pan(); }
    void setPan(float pan) { _slot.voice.setPan(pan); }
    float gain() const { return _gain; }
    void setGain(float gain);
    bool looping() const { return _slot.voice.isLooping(); }
    void setLooping(bool looping) { _slot.voice.setLooping(looping); }

    int soundId() const { return _soundId; }
    void setSoundId(int soundId);   // stops the source; if there is no such sound, nothing changes
    float durationInSeconds() const { return _engine->bufferDurationInSeconds(_soundId); }

private:
    friend class CDSoundEngine;

    CDSoundSource(CDSoundEngine& engine, CDSoundEngine::SourceSlot& slot, int soundId);
    void muteChanged() override { setGain(_gain); }
    void enabledChanged() override;

    const cc::RefPtr<CDSoundEngine> _engine;
    CDSoundEngine::SourceSlot& _slot;
    int _soundId;
    float _gain = 1;
    int _lastError = AL_NO_ERROR;
};

}
