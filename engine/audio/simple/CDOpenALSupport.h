// Functions that open and decode sound files. If they return nothing, they have logged the reason.
#pragma once

#include "engine/audio/file/SoundFile.h"

namespace ccaudio {

struct CDUtilities {
    /// Searches only in the game's own folder, not in the search paths. Returns `path` itself if it doesn't find the
    /// file.
    static std::string fullPathFromRelativePath(const std::string& path);
};

/// Opens a file, but doesn't decode it yet. A file with the extension "wav" or none must have uncompressed samples of 8
/// or 16 bits.
std::unique_ptr<SoundFile> CDOpenAudioFile(const std::string& path);

/// Calls CDloadWaveAudioData if the extension is "wav" or empty, and CDloadCafAudioData otherwise.
std::optional<Samples> CDGetOpenALAudioData(const std::string& path);
std::optional<Samples> CDloadWaveAudioData(const std::string& path);
std::optional<Samples> CDloadCafAudioData(const std::string& path);   // not only CAF: reads all formats of SoundFile

}
