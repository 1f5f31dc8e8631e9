#pragma once

#include "engine/base/JobQueue.h"
#include "platform/Speakers.h"

#include <AL/alc.h>

#include <future>

namespace ccaudio {

struct Source;
class Voice;

/// Mixes all sound, for whoever asks for samples: the speakers, a clock or `step`. It lives for as long as somebody
/// holds it.
class Mixer {
public:
    enum class Output {
        speakers,   // or silence, until the machine has some
        silence,    // sounds take their time, and nobody hears them
        stepped,    // the same, but time passes only in `step`
    };

    // These two hold for the next mixer that opens. It is stepped unless the application asks for more.
    static void setOutput(Output output);
    static void setSampleRate(int hertz);

    static std::shared_ptr<Mixer> open();   // takes a moment the first time
    static bool isOpen();

    /// Lets time pass for a stepped mixer, if one is open. Adds what it mixes to `heard`, left and right in turn.
    static void step(double seconds, std::vector<float>* heard = nullptr);

    /// While the mixer is not active, every sound stands still.
    static void setActive(bool active);
    static bool isActive() { return s_isActive; }

    ~Mixer();

    bool isFunctioning() const { return _context != nullptr; }
    bool isAudible() const { return _isAudible; }   // the machine has speakers
    double seconds() const { return double(_framesMixed) / _sampleRate; }
    // Two queues, so that no sound that is to be heard waits for those that are only wanted later.
    cc::JobQueue& decoder() { return _decoder; }
    cc::JobQueue& preloader() { return _preloader; }
    /// What `open` makes of a file. It runs on the second queue, unless somebody asks for the result before its turn comes.
    auto preload(auto open)
    {
        const auto result = std::async(std::launch::deferred, std::move(open)).share();
        _preloader.run([result](std::stop_token) { result.wait(); });
        return result;
    }

private:
    friend class Voice;

    Mixer(Output output, int sampleRate);
    bool connect(ALCdevice* device);
    void keepGoing(std::stop_token stop);
    void tendSpeakers(double now);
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
    double _framesDue = 0;   // what the last step left over: less than one
    std::vector<float> _unheard;

    std::mutex _mutex;   // is held while it mixes; for what is below, and for what voices share with it
    std::vector<Voice*> _voices;
    std::vector<std::unique_ptr<Source>> _fading;   // they end with the next slice
    std::atomic<bool> _isSilent = false;   // the listener has heard nothing yet, or the end of a glide to a halt

    std::unique_ptr<platform::Speakers> _speakers;   // the thread's own, like the next
    double _nextSearch = 0;
    std::atomic<bool> _isAudible = false;
    cc::JobQueue _decoder{"decoder"}, _preloader{"preloader"};
    std::mutex _alarmMutex;
    std::condition_variable_any _alarm;   // as the player leaves or returns, or music would drift from the frames
    std::jthread _thread;                 // music goes on while the game loads or pauses
};

}
