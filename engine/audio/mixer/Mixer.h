#pragma once

#include <AL/alc.h>

#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace ccaudio {

class Stream;

/// The one OpenAL device that all sound goes to. It is open for as long as somebody holds it.
class Mixer {
public:
    enum class Output {
        speakers,   // or silence, on a machine that has none
        silence,    // sounds take their time, and nobody hears them
        stepped,    // the same, but time passes only in `step`
    };

    // These two hold for the next device that opens. It is stepped unless the application asks for more.
    static void setOutput(Output output);
    static void setSampleRate(int hertz);

    static std::shared_ptr<Mixer> open();
    static bool isOpen();

    /// Lets time pass on a stepped device, if one is open. Adds the mixed samples to `heard`, left and right in turn.
    static void step(double seconds, std::vector<float>* heard = nullptr);

    /// While the mixer is not active, every sound stands still. Answers false when the device does not come back.
    static bool setActive(bool active);
    static bool isActive();

    ~Mixer();

    bool isFunctioning() const { return _context != nullptr; }
    bool isAudible() const { return _output == Output::speakers; }
    double seconds() const;   // of sound that it has mixed

private:
    friend class Stream;

    Mixer(Output output, int sampleRate);
    bool connect(ALCdevice* device);
    void keepGoing(std::stop_token stop);
    void mix(double seconds, std::vector<float>* heard);
    void feedStreams();

    Output _output;
    const int _sampleRate;
    ALCdevice* _device = nullptr;
    ALCcontext* _context = nullptr;
    double _framesDue = 0;   // what the last step left over: less than one

    std::mutex _streamMutex;   // for the list, and for what is inside each stream
    std::vector<Stream*> _streams;
    std::jthread _thread;   // music goes on while the game loads or pauses
};

}
