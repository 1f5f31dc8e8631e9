#pragma once

#include "engine/audio/mixer/SoundBuffer.h"
#include "engine/audio/mixer/Voice.h"
#include "engine/audio/simple/CDAudioInterruptTarget.h"

#include <deque>

namespace ccaudio {

/// A table of sounds. Their ids are small numbers.
class BufferTable {
public:
    int size() const { return int(_sounds.size()); }
    std::shared_ptr<SoundBuffer> at(int soundId) const;   // null if there is no such sound
    void put(int soundId, SoundToCome sound);             // enlarges the table if necessary

private:
    static constexpr int firstSize = 64, growth = 16;

    std::vector<SoundToCome> _sounds{firstSize};
};

struct CDBufferLoadRequest {
    int soundId;
    std::string filePath;
};

/// A job for the mixer's preloader. It decodes these sounds, and updates `progress` after each of them.
struct CDAsynchBufferLoader {
    void operator()(std::stop_token stop) const;

    std::vector<SoundToCome> sounds;
    std::shared_ptr<std::atomic<float>> progress;   // from 0 to 1
    std::function<void()> onComplete;
};

class CDSoundSource;

/// Plays short effects. It has a table of sounds, whose ids are small numbers, and 32 sources, each of which plays one
/// sound at a time. The sources can be divided into groups, so that one kind of effect can't take all sources from
/// another.
class CDSoundEngine : public CDAudioInterruptTarget {
public:
    // playSound returns one of these if it can't play the sound.
    static constexpr unsigned notPlayed = 0xFEEDBAB;   // there is no such sound, or the engine or the group is disabled
    static constexpr unsigned noSource = 0xFEEDFAC;    // the group has no free source, or the mixer is paused

    static void setMixerSampleRate(int hertz) { Mixer::setSampleRate(hertz); }
    CDSoundEngine();

    bool functioning() const { return _mixer->isFunctioning(); }
    int lastErrorCode() const { return _lastErrorCode; }   // OpenAL's error code for the last playSound
    std::function<void()> onBadAlContext;                  // called if a sound can't play because the mixer is paused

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

    /// Reserves a source for a sound until the result is destroyed. Null if there is no free source, or no such sound.
    cc::RefPtr<CDSoundSource> soundSourceForSound(int soundId, int sourceGroupId);

    // ---- groups
    int sourceTotal() const { return int(_sources.size()); }
    int sourceGroupTotal() const { return int(_sourceGroups.size()); }
    void defineSourceGroups(const std::vector<int>& sizes);
    void setSourceGroupNonInterruptible(int sourceGroupId, bool isNonInterruptible);
    void setSourceGroupEnabled(int sourceGroupId, bool silenced);   // in spite of its name, `true` disables the group
    bool sourceGroupEnabled(int sourceGroupId) const;               // true if the group is disabled
    void stopSourceGroup(int sourceGroupId);

    // ---- sounds
    /// Returns whether the file has a sound. The sound can be played at once, and is decoded in the background.
    bool loadBuffer(int soundId, const std::string& filePath);
    /// Like loadBuffer, but opens the file in the background as well. Sources that play the old sound of this id
    /// continue to do so.
    SoundToCome preloadBuffer(int soundId, const std::string& filePath);
    bool loadBufferFromData(int soundId, const Samples& samples);
    /// Loads sounds in the background, after those that were requested before. `onComplete` is called on another
    /// thread.
    void loadBuffersAsynchronously(
        const std::vector<CDBufferLoadRequest>& requests, std::function<void()> onComplete = {});
    float asynchLoadProgress() const { return *_progress; }
    bool unloadBuffer(int soundId);
    bool validateBufferId(int soundId) const { return _buffers.at(soundId) != nullptr; }
    int bufferTotal() const { return _buffers.size(); }

    // These return -1 if there is no such sound, or if it isn't decoded yet.
    float bufferDurationInSeconds(int soundId) const;
    int bufferSizeInBytes(int soundId) const;
    int bufferFrequencyInHertz(int soundId) const;

private:
    friend class CDSoundSource;

    struct SourceSlot {
        explicit SourceSlot(unsigned id) : id(id) {}

        const unsigned id;
        Voice voice;
        int soundId = -1;   // the sound that it plays
        bool isLocked = false;
    };
    struct SourceGroupRecord {
        std::vector<SourceSlot*> members;   // in the order of their last use
        bool isSilenced = false, isNonInterruptible = false;
    };

    void muteChanged() override { setMasterGain(_masterGain); }
    void enabledChanged() override;

    bool hasGroup(int sourceGroupId) const { return sourceGroupId >= 0 && sourceGroupId < sourceGroupTotal(); }
    SourceSlot* pickSource(int sourceGroupId);
    Voice* findVoice(unsigned source);
    SoundToCome soundIn(const std::string& filePath) const;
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
