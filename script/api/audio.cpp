#include "engine/audio/SimpleAudioEngine.h"
#include "script/api/api.h"

namespace script {

using ccaudio::SimpleAudioEngine;
using std::string;

const Classes audio = {
    CLASS(SimpleAudioEngine, void,
        PLAIN(getInstance, preloadEffect, unloadEffect, pauseEffect, resumeEffect, stopEffect, pauseAllEffects,
            resumeAllEffects, stopAllEffects, getEffectsVolume, setEffectsVolume),
        FN(playEffect, with<string>, with<string, bool>, with<string, bool, float>, with<string, bool, float, float>,
            with<string, bool, float, float, float>),
        {"playMusic",
            method<T>([](T& self, auto&... a) { self.playBackgroundMusic(a...); }, with<string, bool>, with<string>)},
        {"stopMusic", method<T>([](T& self, auto&... a) { self.stopBackgroundMusic(a...); }, with<>, with<bool>)},
        {"preloadMusic", calls<&T::preloadBackgroundMusic>}, {"pauseMusic", calls<&T::pauseBackgroundMusic>},
        {"resumeMusic", calls<&T::resumeBackgroundMusic>}, {"rewindMusic", calls<&T::rewindBackgroundMusic>},
        {"isMusicPlaying", calls<&T::isBackgroundMusicPlaying>}, {"willPlayMusic", calls<&T::willPlayBackgroundMusic>},
        {"getMusicVolume", calls<&T::getBackgroundMusicVolume>},
        {"setMusicVolume", calls<&T::setBackgroundMusicVolume>}, {"destroyInstance", calls<&T::end>}),
};

}
