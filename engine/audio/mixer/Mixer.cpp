#include "engine/audio/mixer/Mixer.h"

#include "engine/audio/mixer/Voice.h"
#include "platform/Platform.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <algorithm>

namespace ccaudio {
namespace {

Mixer::Output nextOutput = Mixer::Output::stepped;
int nextSampleRate = 44100;

std::mutex instanceMutex;   // needed because the audio manager may be created on another thread
std::weak_ptr<Mixer> sharedMixer;
std::atomic<bool> isOpenALInUse = false;   // stays true until the last mixer is completely destroyed

/// Finds the best resampler. With linear interpolation, sounds with another sample rate than the mixer's would get
/// audible additional tones.
int findResampler()
{
    for (int i = 0; i < alGetInteger(AL_NUM_RESAMPLERS_SOFT); ++i)
        if (std::string_view(alGetStringiSOFT(AL_RESAMPLER_NAME_SOFT, i)) == "23rd order Sinc") return i;
    return alGetInteger(AL_DEFAULT_RESAMPLER_SOFT);
}

std::shared_ptr<Mixer> openMixer()
{
    std::lock_guard lock(instanceMutex);
    return sharedMixer.lock();
}

}

void Mixer::setOutput(Output output) { nextOutput = output; }

void Mixer::setSampleRate(int hertz) { nextSampleRate = hertz; }

std::shared_ptr<Mixer> Mixer::open()
{
    std::lock_guard lock(instanceMutex);
    auto mixer = sharedMixer.lock();
    if (mixer) return mixer;
    isOpenALInUse.wait(true);   // all threads share one OpenAL context, and another thread may still be closing it
    sharedMixer = mixer = std::shared_ptr<Mixer>(new Mixer(nextOutput, nextSampleRate));
    return mixer;
}

bool Mixer::isOpen() { return openMixer() != nullptr; }

void Mixer::step(double seconds, std::vector<float>* heard)
{
    const auto mixer = openMixer();
    if (!mixer || !mixer->isFunctioning() || mixer->_output != Output::stepped) return;
    // Wait until all sounds are decoded, because every run has to give the same result.
    mixer->_preloader.waitUntilIdle();
    mixer->_decoder.waitUntilIdle();
    {
        std::lock_guard lock(mixer->_mutex);
        for (auto* voice : mixer->_voices)
            if (voice->isWaiting()) voice->advance();
    }
    mixer->mixFor(seconds, heard ? *heard : mixer->_unheard);
}

void Mixer::setActive(bool active)
{
    s_isActive = active;
    const auto mixer = openMixer();
    if (!mixer) return;
    std::lock_guard lock(mixer->_alarmMutex);   // or the thread could miss the notification just before it waits
    mixer->_alarm.notify_one();
}

Mixer::Mixer(Output output, int sampleRate) : _output(output), _sampleRate(sampleRate)
{
    isOpenALInUse = true;
    if (!connect(alcLoopbackOpenDeviceSOFT(nullptr))) return;
    if (_output != Output::stepped) _thread = std::jthread([this](std::stop_token stop) { keepGoing(stop); });
}

Mixer::~Mixer()
{
    _thread = {};
    _speakers = nullptr;
    _decoder.end();
    _preloader.end();
    _fading.clear();
    if (isFunctioning()) {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(_context);
        alcCloseDevice(_device);
    }
    isOpenALInUse = false;
    isOpenALInUse.notify_all();
}

bool Mixer::connect(ALCdevice* device)
{
    if (!device) return false;
    constexpr int mostSources = 1024;   // only an upper limit, which costs nothing
    const ALCint attributes[] = {ALC_FREQUENCY, _sampleRate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
        ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE,
        ALC_MONO_SOURCES, mostSources, 0};
    _context = alcCreateContext(device, attributes);
    if (!_context) {
        alcCloseDevice(device);
        return false;
    }
    _device = device;
    alcMakeContextCurrent(_context);
    alListenerf(AL_GAIN, Voice::loudness);
    _resampler = findResampler();
    return true;
}

void Mixer::keepGoing(std::stop_token stop)
{
    double before = platform::monotonicSeconds();
    for (bool wasActive = false; !stop.stop_requested();) {
        const bool isActiveNow = isActive(), hadSpeakers = _speakers != nullptr;
        const double now = platform::monotonicSeconds();
        if (_output == Output::speakers) updateSpeakers(now);
        if (wasActive && !hadSpeakers && !_speakers) mixFor(std::min(now - before, 1.0), _unheard);
        before = now;
        wasActive = isActiveNow;

        const auto pause = std::chrono::milliseconds(isActiveNow && !_speakers ? 20 : 100);
        std::unique_lock lock(_alarmMutex);
        _alarm.wait_for(lock, stop, pause, [&] { return isActive() != isActiveNow; });
    }
}

void Mixer::updateSpeakers(double now)
{
    if (_speakers && !_speakers->areConnected()) _speakers = nullptr;
    if (!isActive() && _isSilent) {   // close the speakers to save energy
        _speakers = nullptr;
        _nextSearch = 0;
    }
    if (!_speakers && isActive() && now >= _nextSearch) {
        _isSilent = true;
        _speakers = platform::Speakers::open(_sampleRate, [this](std::span<float> samples) { mix(samples); });
        _nextSearch = now + 1;
    }
    _isAudible = _speakers != nullptr;
}

void Mixer::mixFor(double seconds, std::vector<float>& heard)
{
    _framesDue += seconds * _sampleRate;
    const auto frames = std::size_t(_framesDue);
    _framesDue -= double(frames);
    _unheard.clear();
    heard.resize(heard.size() + 2 * frames);
    mix(std::span(heard).last(2 * frames));
}

void Mixer::mix(std::span<float> samples)
{
    // The voices refill their queues only between two slices, so a longer slice could empty a queue and leave a gap.
    constexpr std::size_t longestSlice = 2 * 512;
    while (!samples.empty()) {
        const auto slice = samples.first(std::min(samples.size(), longestSlice));
        mixSlice(slice);
        samples = samples.subspan(slice.size());
    }
}

void Mixer::mixSlice(std::span<float> samples)
{
    const bool wasSilent = _isSilent, isSilent = !isActive();
    if (wasSilent && isSilent) {
        std::ranges::fill(samples, 0.0f);
        return;
    }
    std::lock_guard lock(_mutex);
    const auto frames = int(samples.size() / 2);
    alcRenderSamplesSOFT(_device, samples.data(), frames);
    _framesMixed += frames;
    _fading.clear();
    for (auto* voice : _voices) voice->advance();

    if (wasSilent != isSilent)   // fade out before a pause, and in after it
        for (int i = 0; i < 2 * frames; ++i) samples[i] *= float(isSilent ? 2 * frames - i : i) / float(2 * frames);
    _isSilent = isSilent;
}

}
