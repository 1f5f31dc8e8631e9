#include "engine/audio/simple/CDSoundSource.h"

namespace ccaudio {

bool CDSoundSource::play()
{
    if (!enabled()) return false;
    _slot.voice.play();
    _lastError = isPlaying() ? AL_NO_ERROR : AL_INVALID_OPERATION;
    return isPlaying();
}

void CDSoundSource::setGain(float gain)
{
    _gain = gain;
    _slot.voice.setGain(mute() ? 0 : gain);
}

void CDSoundSource::setSoundId(int soundId)
{
    if (_engine->attach(_slot, soundId)) _soundId = soundId;
}

CDSoundSource::CDSoundSource(CDSoundEngine& engine, CDSoundEngine::SourceSlot& slot, int soundId)
    : _engine(&engine), _slot(slot), _soundId(soundId)
{
    _slot.isLocked = true;
    setPitch(1);
    setPan(0);
    setGain(1);
    setLooping(false);
}

void CDSoundSource::enabledChanged()
{
    if (!enabled()) stop();
}

}
