#include "engine/audio/simple/CDSoundEngine.h"

#include "engine/audio/simple/CDOpenALSupport.h"
#include "engine/audio/simple/CDSoundSource.h"

namespace ccaudio {
namespace {

constexpr int mostSources = 32;
constexpr int firstBufferTotal = 64, bufferGrowth = 16;

void resume(Voice& voice)
{
    if (voice.state() == Voice::State::paused) voice.play();
}

}

CDSoundEngine::CDSoundEngine() : _buffers(firstBufferTotal)
{
    for (int i = 0; i < mostSources; ++i)
        if (_sources.emplace_back().voice.name() == 0) _sources.pop_back();
    defineSourceGroups({sourceTotal()});
}

unsigned CDSoundEngine::playSound(int soundId, int sourceGroupId, float pitch, float pan, float gain, bool loop)
{
    if (!enabled() || !validateBufferId(soundId)) return notPlayed;
    if (!hasGroup(sourceGroupId) || _sourceGroups[sourceGroupId].isSilenced) return notPlayed;
    if (!Mixer::isActive()) {
        if (onBadAlContext) onBadAlContext();
        return noSource;
    }
    SourceSlot* slot = pickSource(sourceGroupId);
    if (!slot || !attach(slot->voice, soundId)) return noSource;

    Voice& voice = slot->voice;
    voice.setPitch(pitch);
    voice.setPan(pan);
    voice.setGain(gain);
    voice.setLooping(loop);
    alGetError();
    voice.play();
    _lastErrorCode = alGetError();
    return _lastErrorCode == AL_NO_ERROR ? voice.name() : noSource;
}

void CDSoundEngine::stopSound(unsigned source)
{
    if (Voice* voice = findVoice(source)) voice->stop();
}

void CDSoundEngine::pauseSound(unsigned source)
{
    if (Voice* voice = findVoice(source)) voice->pause();
}

void CDSoundEngine::resumeSound(unsigned source)
{
    if (Voice* voice = findVoice(source)) resume(*voice);
}

void CDSoundEngine::stopAllSounds()
{
    for (auto& slot : _sources) slot.voice.stop();
}

void CDSoundEngine::pauseAllSounds()
{
    for (auto& slot : _sources) slot.voice.pause();
}

void CDSoundEngine::resumeAllSounds()
{
    for (auto& slot : _sources) resume(slot.voice);
}

void CDSoundEngine::setMasterGain(float gain)
{
    // Not the gain of OpenAL's listener, who also hears the music and the events.
    _masterGain = gain;
    for (auto& slot : _sources) slot.voice.setMasterGain(mute() ? 0 : gain);
}

cc::RefPtr<CDSoundSource> CDSoundEngine::soundSourceForSound(int soundId, int sourceGroupId)
{
    SourceSlot* slot = pickSource(sourceGroupId);
    if (!slot || !attach(slot->voice, soundId)) return nullptr;
    return cc::RefPtr<CDSoundSource>::adopt(new CDSoundSource(*this, *slot, soundId));
}

void CDSoundEngine::defineSourceGroups(const std::vector<int>& sizes)
{
    stopAllSounds();
    _sourceGroups.clear();
    auto slot = _sources.begin();
    for (const int size : sizes) {
        auto& members = _sourceGroups.emplace_back().members;
        while (std::ssize(members) < size && slot != _sources.end()) members.push_back(&*slot++);
    }
}

void CDSoundEngine::setSourceGroupNonInterruptible(int sourceGroupId, bool isNonInterruptible)
{
    if (hasGroup(sourceGroupId)) _sourceGroups[sourceGroupId].isNonInterruptible = isNonInterruptible;
}

void CDSoundEngine::setSourceGroupEnabled(int sourceGroupId, bool silenced)
{
    if (!hasGroup(sourceGroupId)) return;
    _sourceGroups[sourceGroupId].isSilenced = silenced;
    if (silenced) stopSourceGroup(sourceGroupId);
}

bool CDSoundEngine::sourceGroupEnabled(int sourceGroupId) const
{
    return hasGroup(sourceGroupId) && _sourceGroups[sourceGroupId].isSilenced;
}

void CDSoundEngine::stopSourceGroup(int sourceGroupId)
{
    if (!hasGroup(sourceGroupId)) return;
    for (auto* slot : _sourceGroups[sourceGroupId].members) slot->voice.stop();
}

bool CDSoundEngine::loadBuffer(int soundId, const std::string& filePath)
{
    const auto samples = CDGetOpenALAudioData(CDUtilities::fullPathFromRelativePath(filePath));
    return loadBufferFromData(soundId, samples ? *samples : Samples());
}

bool CDSoundEngine::loadBufferFromData(int soundId, const Samples& samples)
{
    if (!functioning() || soundId < 0) return false;
    std::lock_guard lock(_bufferMutex);
    if (soundId >= bufferTotal()) _buffers.resize((std::size_t(soundId) / bufferGrowth + 1) * bufferGrowth);
    unloadBuffer(soundId);
    _buffers[soundId] = SoundBuffer::create(samples);
    return validateBufferId(soundId);
}

void CDSoundEngine::loadBuffersAsynchronously(
    std::vector<CDBufferLoadRequest> requests, std::function<void()> onComplete)
{
    _loader =
        std::make_unique<CDAsynchBufferLoader>(*this, std::move(requests), std::move(onComplete), std::move(_loader));
}

bool CDSoundEngine::unloadBuffer(int soundId)
{
    std::lock_guard lock(_bufferMutex);
    if (soundId < 0 || soundId >= bufferTotal()) return false;
    const auto unloaded = std::move(_buffers[soundId]);
    for (auto& slot : _sources)
        if (unloaded && slot.voice.buffer() == unloaded.get()) slot.voice.setBuffer(nullptr);
    return true;
}

int CDSoundEngine::bufferTotal() const
{
    std::lock_guard lock(_bufferMutex);
    return int(_buffers.size());
}

float CDSoundEngine::bufferDurationInSeconds(int soundId) const
{
    const auto sound = buffer(soundId);
    return sound ? sound->seconds() : -1;
}

int CDSoundEngine::bufferSizeInBytes(int soundId) const
{
    const auto sound = buffer(soundId);
    return sound ? sound->sizeInBytes() : -1;
}

int CDSoundEngine::bufferFrequencyInHertz(int soundId) const
{
    const auto sound = buffer(soundId);
    return sound ? sound->frequency() : -1;
}

void CDSoundEngine::enabledChanged()
{
    if (!enabled()) stopAllSounds();
}

CDSoundEngine::SourceSlot* CDSoundEngine::pickSource(int sourceGroupId)
{
    if (!hasGroup(sourceGroupId)) return nullptr;
    auto& group = _sourceGroups[sourceGroupId];
    for (std::size_t tries = group.members.size(); tries > 0; --tries) {
        SourceSlot* slot = group.members[group.next];
        group.next = (group.next + 1) % group.members.size();
        const bool isBusy = group.isNonInterruptible && slot->voice.state() == Voice::State::playing;
        if (!slot->isLocked && !isBusy) return slot;
    }
    return nullptr;
}

Voice* CDSoundEngine::findVoice(unsigned source)
{
    for (auto& slot : _sources)
        if (slot.voice.name() == source) return &slot.voice;
    return nullptr;
}

std::shared_ptr<SoundBuffer> CDSoundEngine::buffer(int soundId) const
{
    std::lock_guard lock(_bufferMutex);
    return soundId >= 0 && soundId < bufferTotal() ? _buffers[soundId] : nullptr;
}

bool CDSoundEngine::attach(Voice& voice, int soundId)
{
    std::lock_guard lock(_bufferMutex);
    if (!validateBufferId(soundId)) return false;
    voice.setBuffer(_buffers[soundId]);
    return true;
}

}
