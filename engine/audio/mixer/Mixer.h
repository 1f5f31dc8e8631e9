#pragma once

#include "engine/base/JobQueue.h"
#include "platform/Speakers.h"

#include <AL/alc.h>

namespace ccaudio {

struct Source;
class Voice;

/// Mixes all sounds whenever samples are requested: by the speakers, by a timer if there are no speakers, or by `step`.
/// The mixer is closed when the last shared pointer to it is gone.
class Mixer {
public:
    enum class Output {
        speakers,   // like `silence` while no speakers are connected
        silence,    // sounds play in real time, but can't be heard
        stepped,    // like `silence`, but sounds advance only during `step`
    };

    // These apply to the next mixer that is opened. The default output is `stepped`.
    static void setOutput(Output output);
    static void setSampleRate(int hertz);

    static std::shared_ptr<Mixer> open();   // returns the open mixer, or opens one, which takes 40 to 100 ms
    static bool isOpen();

    /// Advances the sounds of an open mixer with the output `stepped`. Appends the mixed samples to `heard`, left and
    /// right in turn.
    static void step(double seconds, std::vector<float>* heard = nullptr);

    /// While the mixer isn't active, all sounds are paused.
    static void setActive(bool active);
    static bool isActive() { return s_isActive; }

    ~Mixer();

    bool isFunctioning() const { return _context != nullptr; }
    bool isAudible() const { return _isAudible; }   // the machine has speakers
    double seconds() const { return double(_framesMixed) / _sampleRate; }
    // There are two queues, so that sounds that are to be played now don't wait for those that are only preloaded.
    cc::JobQueue& decoder() { return _decoder; }
    cc::JobQueue& preloader() { return _preloader; }
    /// Opens a sound on the preloader's queue, unless another thread needs it before that.
    void preload(auto soundToCome)
    {
        _preloader.run([soundToCome](std::stop_token) { soundToCome.wait(); });
    }

private:
    friend class Voice;

    Mixer(Output output, int sampleRate);
    bool connect(ALCdevice* device);
    void keepGoing(std::stop_token stop);
    void updateSpeakers(double now);
    void mixFor(double seconds, std::vector<float>& heard);
    void mix(std::span<float> samples);
    void mixSlice(std::span<float> samples);

    static inline std::atomic<bool> s_isActive = true;

    const Output _output;
    const int _sampleRate;
    ALCdevice* _device = nullptr;
    ALCcontext* _context = nullptr;
    int _resampler = 0;
    std::atomic<std::int64_t> _framesMixed = 0;
    double _framesDue = 0;   // the fraction of a frame that the last step has left over
    std::vector<float> _unheard;

    std::mutex _mutex;   // locked during mixing; guards _voices, _fading, and the voices' data that the mixer uses
    std::vector<Voice*> _voices;
    std::vector<std::unique_ptr<Source>> _fading;   // sources to destroy after they have faded out in the next slice
    std::atomic<bool> _isSilent = false;            // true before the first sound, and after the fade-out for a pause

    std::unique_ptr<platform::Speakers> _speakers;   // used only by _thread, like _nextSearch
    double _nextSearch = 0;
    std::atomic<bool> _isAudible = false;
    cc::JobQueue _decoder{"decoder"}, _preloader{"preloader"};
    std::mutex _alarmMutex;
    std::condition_variable_any _alarm;   // notified by setActive, so that _thread reacts at once
    std::jthread _thread;                 // connects the speakers, and mixes while there are none
};

}
