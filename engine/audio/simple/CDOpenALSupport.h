// From the name of a file to its samples. Each of the readers logs why it answers nothing.
#pragma once

#include "engine/audio/file/SoundFile.h"

namespace ccaudio {

struct CDUtilities {
    /// Looks in the game's own folder, not in the search paths. Answers the path itself when nothing is there.
    static std::string fullPathFromRelativePath(const std::string& path);
};

/// Looks at the beginning only. With the extension "wav" or none, it has to have plain samples of 8 or 16 bits.
std::unique_ptr<SoundFile> CDOpenAudioFile(const std::string& path);

/// Takes the first of the two below for the extension "wav" or none, and the second for any other.
std::optional<Samples> CDGetOpenALAudioData(const std::string& path);
std::optional<Samples> CDloadWaveAudioData(const std::string& path);
std::optional<Samples> CDloadCafAudioData(const std::string& path);   // any known format

}
