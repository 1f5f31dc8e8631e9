#include "engine/audio/mixer/Mixer.h"

#include "engine/audio/mixer/Stream.h"
#include "platform/Platform.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <condition_variable>

#include <fcntl.h>
#include <unistd.h>

namespace ccaudio {
namespace {

Mixer::Output nextOutput = Mixer::Output::stepped;
int nextSampleRate = 44100;
std::atomic<bool> isMixerActive = true;

std::mutex instanceMutex;   // the audio manager may be made on a thread of its own
std::weak_ptr<Mixer> instance;

std::shared_ptr<Mixer> openMixer()
{
    std::lock_guard lock(instanceMutex);
    return instance.lock();
}

/// While it lives, standard error leads nowhere. Each driver that finds no sound card writes a page about it there.
class Hush {
public:
    Hush()
    {
        const int nowhere = ::open("/dev/null", O_WRONLY | O_CLOEXEC);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~Hush()
    {
        dup2(_standardError, STDERR_FILENO);
        close(_standardError);
    }
    Hush(const Hush&) = delete;

private:
    const int _standardError = fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0);
};

}

void Mixer::setOutput(Output output) { nextOutput = output; }

void Mixer::setSampleRate(int hertz) { nextSampleRate = hertz; }

std::shared_ptr<Mixer> Mixer::open()
{
    std::lock_guard lock(instanceMutex);
    auto mixer = instance.lock();
    if (!mixer) instance = mixer = std::shared_ptr<Mixer>(new Mixer(nextOutput, nextSampleRate));
    return mixer;
}

bool Mixer::isOpen() { return openMixer() != nullptr; }

void Mixer::step(double seconds, std::vector<float>* heard)
{
    const auto mixer = openMixer();
    if (mixer && mixer->isFunctioning() && mixer->_output == Output::stepped) mixer->mix(seconds, heard);
}

bool Mixer::setActive(bool active)
{
    isMixerActive = active;
    const auto mixer = openMixer();
    if (!mixer || !mixer->isAudible()) return true;
    (active ? alcDeviceResumeSOFT : alcDevicePauseSOFT)(mixer->_device);
    return alcGetError(mixer->_device) == ALC_NO_ERROR;
}

bool Mixer::isActive() { return isMixerActive; }

Mixer::Mixer(Output output, int sampleRate) : _output(output), _sampleRate(sampleRate)
{
    const Hush hush;
    if (isAudible() && !connect(alcOpenDevice(nullptr))) _output = Output::silence;
    if (!isAudible() && !connect(alcLoopbackOpenDeviceSOFT(nullptr))) return;
    if (isAudible() && !isActive()) alcDevicePauseSOFT(_device);
    if (_output != Output::stepped) _thread = std::jthread([this](std::stop_token stop) { keepGoing(stop); });
}

Mixer::~Mixer()
{
    _thread = {};
    if (!isFunctioning()) return;
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(_context);
    alcCloseDevice(_device);
}

double Mixer::seconds() const
{
    ALCint64SOFT nanoseconds = 0;
    if (isFunctioning()) alcGetInteger64vSOFT(_device, ALC_DEVICE_CLOCK_SOFT, 1, &nanoseconds);
    return double(nanoseconds) / 1e9;
}

bool Mixer::connect(ALCdevice* device)
{
    if (!device) return false;
    // Left and right are plain loudness, also in headphones. Real devices pass over the format.
    const ALCint attributes[] = {ALC_FREQUENCY, _sampleRate, ALC_HRTF_SOFT, ALC_FALSE, ALC_FORMAT_CHANNELS_SOFT,
        ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0};
    _context = alcCreateContext(device, attributes);
    if (!_context) {
        alcCloseDevice(device);
        return false;
    }
    _device = device;
    alcMakeContextCurrent(_context);
    return true;
}

void Mixer::keepGoing(std::stop_token stop)
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any alarm;   // a sleep that ends at once when the mixer does
    double before = platform::monotonicSeconds();
    const auto pause = [] { return std::chrono::milliseconds(isActive() ? 20 : 100); };   // spares the battery
    while (!alarm.wait_for(lock, stop, pause(), [&] { return stop.stop_requested(); })) {
        const double now = platform::monotonicSeconds();
        if (isAudible()) feedStreams();
        else mix(std::min(now - before, 1.0), nullptr);
        before = now;
    }
}

void Mixer::mix(double seconds, std::vector<float>* heard)
{
    constexpr int sliceFrames = 512;   // far less than a stream has in its queue
    std::array<float, 2 * sliceFrames> slice{};
    for (_framesDue += seconds * _sampleRate; _framesDue >= 1;) {
        const int frames = int(std::min<double>(_framesDue, sliceFrames));
        _framesDue -= frames;
        if (isActive()) alcRenderSamplesSOFT(_device, slice.data(), frames);
        if (heard) heard->insert(heard->end(), slice.begin(), slice.begin() + 2 * frames);
        feedStreams();
    }
}

void Mixer::feedStreams()
{
    std::lock_guard lock(_streamMutex);
    for (auto* stream : _streams) stream->feed();
}

}
