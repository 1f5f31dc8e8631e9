#pragma once

#include "engine/audio/mixer/Voice.h"
#include "engine/audio/simple/BufferTable.h"
#include "engine/audio/simple/CDAsynchBufferLoader.h"
#include "engine/audio/simple/CDAudioInterruptTarget.h"

#include <deque>

namespace ccaudio {

class CDSoundSource;

/// Plays short effects: a table of sounds, each under a small number, and 32 sources that take turns to play them.
/// The sources are split into groups, at first into one, so that one kind of effect can't crowd out another.
class CDSoundEngine : public CDAudioInterruptTarget {
public:
    // What playSound answers in place of a source.
    static constexpr unsigned notPlayed = 0xFEEDBAB;   // no such sound, or the engine or the group is switched off
    static constexpr unsigned noSource = 0xFEEDFAC;

    static void setMixerSampleRate(int hertz) { Mixer::setSampleRate(hertz); }
    CDSoundEngine();

    bool functioning() const { return _mixer->isFunctioning(); }
    int lastErrorCode() const { return _lastErrorCode; }   // what OpenAL would say of the last playSound
    std::function<void()> onBadAlContext;                  // a sound could not play because the mixer stands still

    // ---- playing
    unsigned playSound(int soundId, int sourceGroupId, float pitch, float pan, float gain, bool loop);
    void stopSound(unsigned source);
    void pauseSound(unsigned source);
    void resumeSound(unsigned source);
    void stopAllSounds();
    void pauseAllSounds();
    void resumeAllSounds();
    float masterGain() const { return _masterGain; }
    void setMasterGain(float gain);

    /// Takes a source out of the turns for as long as the result lives. Null when there is none, or no such sound.
    cc::RefPtr<CDSoundSource> soundSourceForSound(int soundId, int sourceGroupId);

    // ---- groups
    int sourceTotal() const { return int(_sources.size()); }
    int sourceGroupTotal() const { return int(_sourceGroups.size()); }
    void defineSourceGroups(const std::vector<int>& sizes);
    void setSourceGroupNonInterruptible(int sourceGroupId, bool isNonInterruptible);
    void setSourceGroupEnabled(int sourceGroupId, bool silenced);   // mind the sense: true switches the group off
    bool sourceGroupEnabled(int sourceGroupId) const;               // likewise
    void stopSourceGroup(int sourceGroupId);

    // ---- sounds
    /// Answers whether the file is a sound. It is decoded on the mixer's queue, and can be played already.
    bool loadBuffer(int soundId, const std::string& filePath);
    /// The same, but nobody waits until the file is opened. What plays there goes on with the sound that it has.
    SoundToCome preloadBuffer(int soundId, const std::string& filePath);
    bool loadBufferFromData(int soundId, const Samples& samples);
    /// After those that were asked for before. `onComplete` runs on the queue's thread.
    void loadBuffersAsynchronously(
        const std::vector<CDBufferLoadRequest>& requests, std::function<void()> onComplete = {});
    float asynchLoadProgress() const { return *_progress; }
    bool unloadBuffer(int soundId);
    bool validateBufferId(int soundId) const { return _buffers.at(soundId) != nullptr; }
    int bufferTotal() const { return _buffers.size(); }

    // These answer -1 for a sound that is not there, or not yet.
    float bufferDurationInSeconds(int soundId) const;
    int bufferSizeInBytes(int soundId) const;
    int bufferFrequencyInHertz(int soundId) const;

private:
    friend class CDSoundSource;

    struct SourceSlot {
        explicit SourceSlot(unsigned id) : id(id) {}

        const unsigned id;
        Voice voice;
        int soundId = -1;   // of what it plays
        bool isLocked = false;
    };
    struct SourceGroupRecord {
        std::vector<SourceSlot*> members;   // the one that was used last is the last
        bool isSilenced = false, isNonInterruptible = false;
    };

    void muteChanged() override { setMasterGain(_masterGain); }
    void enabledChanged() override;

    bool hasGroup(int sourceGroupId) const { return sourceGroupId >= 0 && sourceGroupId < sourceGroupTotal(); }
    SourceSlot* pickSource(int sourceGroupId);
    Voice* findVoice(unsigned source);
    std::shared_ptr<SoundBuffer> loadedBuffer(int soundId) const;
    bool attach(SourceSlot& slot, int soundId);

    const std::shared_ptr<Mixer> _mixer = Mixer::open();
    std::deque<SourceSlot> _sources;
    std::vector<SourceGroupRecord> _sourceGroups;
    float _masterGain = 1;
    int _lastErrorCode = AL_NO_ERROR;
    BufferTable _buffers;
    const std::shared_ptr<std::atomic<float>> _progress = std::make_shared<std::atomic<float>>(0);
};

}
