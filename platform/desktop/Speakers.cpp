#include "platform/Speakers.h"

#include "platform/Platform.h"

#include <SDL.h>

#include <dlfcn.h>

namespace platform {
namespace {

void ignore(const char*, int, const char*, int, const char*, ...) {}

/// The library below SDL writes a page to standard error when there is no sound card.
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
    constexpr double longestPause = 2;   // some sound servers end without a word
    return SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED && monotonicSeconds() - _lastAsked < longestPause;
}

bool Speakers::connect(int sampleRate)
{
    silenceDriver();
    // Not SDL_InitSubSystem, which is for one thread. And each time anew: another sound server may have taken over.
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
