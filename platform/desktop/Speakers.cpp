#include "platform/Speakers.h"

#include "platform/Platform.h"

#include <SDL.h>

#include <dlfcn.h>

namespace platform {
namespace {

void ignore(const char*, int, const char*, int, const char*, ...) {}

/// If there is no sound card, ALSA, which SDL uses, would write a page of errors to standard error.
void silenceDriver()
{
    using SetHandler = int (*)(decltype(&ignore));
    if (auto setHandler = SetHandler(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"))) setHandler(ignore);
}

}

std::unique_ptr<Speakers> Speakers::open(int sampleRate, Source source)
{
    std::unique_ptr<Speakers> speakers(new Speakers(std::move(source)));
    return speakers->connect(sampleRate) ? std::move(speakers) : nullptr;
}

Speakers::~Speakers()
{
    if (_device) SDL_CloseAudioDevice(_device);
    SDL_AudioQuit();
}

bool Speakers::areConnected() const
{
    constexpr double longestPause = 2;   // seconds; if a sound server ends, SDL doesn't always notice
    return SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED && monotonicSeconds() - _lastAsked < longestPause;
}

bool Speakers::connect(int sampleRate)
{
    silenceDriver();
    // SDL_InitSubSystem can't be used, because it must always run on the same thread. Initialise the sound each time,
    // because another sound server may have been started.
    if (SDL_AudioInit(nullptr) != 0) return false;
    SDL_AudioSpec format{};
    format.freq = sampleRate;
    format.format = AUDIO_F32SYS;
    format.channels = 2;
    format.samples = 1024;
    format.userdata = this;
    format.callback = [](void* self, Uint8* bytes, int size) {
        auto* speakers = static_cast<Speakers*>(self);
        speakers->_lastAsked = monotonicSeconds();
        speakers->_source({reinterpret_cast<float*>(bytes), size / sizeof(float)});
    };
    _lastAsked = monotonicSeconds();
    _device = SDL_OpenAudioDevice(nullptr, false, &format, nullptr, 0);
    if (_device) SDL_PauseAudioDevice(_device, false);
    return _device != 0;
}

}
