#include "engine/audio/simple/CDSoundEngine.h"

#include "engine/audio/simple/CDOpenALSupport.h"
#include "engine/audio/simple/CDSoundSource.h"

#include <algorithm>

namespace ccaudio {
namespace {

constexpr int mostSources = 32;

void resume(Voice& voice)
{
    if (voice.state() == Voice::State::paused) voice.play();
}

}

std::shared_ptr<SoundBuffer> BufferTable::at(int soundId) const
{
    return soundId >= 0 && soundId < size() && _sounds[soundId].valid() ? _sounds[soundId].get() : nullptr;
}

void BufferTable::put(int soundId, SoundToCome sound)
{
    if (soundId >= size()) _sounds.resize((std::size_t(soundId) / growth + 1) * growth);
    _sounds[soundId] = std::move(sound);
}

void CDAsynchBufferLoader::operator()(std::stop_token stop) const
{
    *progress = 0;
    for (std::size_t i = 0; i < sounds.size(); ++i) {
        if (const auto sound = sounds[i].get()) sound->decode(stop);
        if (stop.stop_requested()) return;
        *progress = float(i + 1) / float(sounds.size());
    }
    *progress = 1;
    if (onComplete) onComplete();
}

CDSoundEngine::CDSoundEngine()
{
    for (int i = 0; i < mostSources; ++i)
        if (!_sources.emplace_back(i + 1).voice.isUsable()) _sources.pop_back();
    defineSourceGroups({sourceTotal()});
}

unsigned CDSoundEngine::playSound(int soundId, int sourceGroupId, float pitch, float pan, float gain, bool loop)
{
    if (!enabled() || !validateBufferId(soundId)) return notPlayed;
    if (!hasGroup(sourceGroupId) || _sourceGroups[sourceGroupId].isSilenced) return notPlayed;
    _lastErrorCode = Mixer::isActive() ? AL_NO_ERROR : AL_INVALID_OPERATION;
    if (_lastErrorCode != AL_NO_ERROR) {
        if (onBadAlContext) onBadAlContext();
        return noSource;
    }
    SourceSlot* slot = pickSource(sourceGroupId);
    if (!slot || !attach(*slot, soundId)) return noSource;

    Voice& voice = slot->voice;
    voice.setPitch(pitch);
    voice.setPan(pan);
    voice.setGain(gain);
    voice.setLooping(loop);
    voice.play();
    return slot->id;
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
    // The gain of OpenAL's listener can't be used for this, because it also applies to the music and the sound events.
    _masterGain = gain;
    for (auto& slot : _sources) slot.voice.setMasterGain(mute() ? 0 : gain);
}

cc::RefPtr<CDSoundSource> CDSoundEngine::soundSourceForSound(int soundId, int sourceGroupId)
{
    SourceSlot* slot = pickSource(sourceGroupId);
    if (!slot || !attach(*slot, soundId)) return nullptr;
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
    if (soundId < 0) return false;
    unloadBuffer(soundId);
    _buffers.put(soundId, soundIn(filePath));
    // This opens the file on the current thread. On the preloader's, a fault would be logged in each call, and without
    // the line of the script.
    return validateBufferId(soundId);
}

SoundToCome CDSoundEngine::preloadBuffer(int soundId, const std::string& filePath)
{
    auto sound = soundIn(filePath);
    _mixer->preload(sound);
    if (soundId >= 0) _buffers.put(soundId, sound);
    return sound;
}

bool CDSoundEngine::loadBufferFromData(int soundId, const Samples& samples)
{
    if (!functioning() || soundId < 0) return false;
    unloadBuffer(soundId);
    std::promise<std::shared_ptr<SoundBuffer>> sound;
    sound.set_value(SoundBuffer::create(samples));
    _buffers.put(soundId, sound.get_future());
    return validateBufferId(soundId);
}

void CDSoundEngine::loadBuffersAsynchronously(
    const std::vector<CDBufferLoadRequest>& requests, std::function<void()> onComplete)
{
    *_progress = 0;
    CDAsynchBufferLoader loader{{}, _progress, std::move(onComplete)};
    for (auto& [soundId, filePath] : requests) loader.sounds.push_back(preloadBuffer(soundId, filePath));
    _mixer->preloader().run(std::move(loader));
}

bool CDSoundEngine::unloadBuffer(int soundId)
{
    if (soundId < 0 || soundId >= bufferTotal()) return false;
    _buffers.put(soundId, {});
    for (auto& slot : _sources)
        if (slot.soundId == soundId) slot.voice.setBuffer(nullptr);
    return true;
}

float CDSoundEngine::bufferDurationInSeconds(int soundId) const
{
    const auto sound = loadedBuffer(soundId);
    return sound ? sound->seconds() : -1;
}

int CDSoundEngine::bufferSizeInBytes(int soundId) const
{
    const auto sound = loadedBuffer(soundId);
    return sound ? sound->sizeInBytes() : -1;
}

int CDSoundEngine::bufferFrequencyInHertz(int soundId) const
{
    const auto sound = loadedBuffer(soundId);
    return sound ? sound->frequency() : -1;
}

void CDSoundEngine::enabledChanged()
{
    if (!enabled()) stopAllSounds();
}

CDSoundEngine::SourceSlot* CDSoundEngine::pickSource(int sourceGroupId)
{
    if (!hasGroup(sourceGroupId)) return nullptr;
    auto& [members, isSilenced, isNonInterruptible] = _sourceGroups[sourceGroupId];
    const auto fitness = [&](const SourceSlot* slot) {
        const auto state = slot->voice.state();
        if (slot->isLocked || (isNonInterruptible && state == Voice::State::playing)) return 0;
        return state == Voice::State::playing || state == Voice::State::paused ? 1 : 2;
    };
    const auto best = std::ranges::max_element(members, {}, fitness);
    if (best == members.end() || fitness(*best) == 0) return nullptr;
    std::rotate(best, best + 1, members.end());
    return members.back();
}

Voice* CDSoundEngine::findVoice(unsigned source)
{
    for (auto& slot : _sources)
        if (slot.id == source) return &slot.voice;
    return nullptr;
}

SoundToCome CDSoundEngine::soundIn(const std::string& filePath) const
{
    auto open = [mixer = _mixer.get(), path = CDUtilities::fullPathFromRelativePath(filePath)] {
        auto file = CDOpenAudioFile(path);
        return file && mixer->isFunctioning() ? SoundBuffer::load(*mixer, std::move(file)) : nullptr;
    };
    return std::async(std::launch::deferred, std::move(open));
}

std::shared_ptr<SoundBuffer> CDSoundEngine::loadedBuffer(int soundId) const
{
    auto buffer = _buffers.at(soundId);
    return buffer && !buffer->isLoading() ? buffer : nullptr;
}

bool CDSoundEngine::attach(SourceSlot& slot, int soundId)
{
    auto buffer = _buffers.at(soundId);
    if (!buffer) return false;
    slot.voice.setBuffer(std::move(buffer));
    slot.soundId = soundId;
    return true;
}

}
