#pragma once

#include "engine/audio/file/SoundBytes.h"

#include <limits>

namespace ccaudio {

/// Decodes a sound file for SoundFile. There is a subclass for each library. Positions and lengths are in frames, which
/// have one sample for each channel. A new decoder is at the beginning of the sound.
class SoundDecoder {
public:
    struct Format {
        int channels = 0, frequency = 0;
        std::int64_t frames = 0;   // according to the file, which may be wrong
        /// The sound is the part from `begin` to `end`. The frames outside were added by the encoder.
        std::int64_t begin = 0, end = std::numeric_limits<std::int64_t>::max();
        bool isPlain = false;   // the file has uncompressed integers of 8 or 16 bits, with the low byte first
        bool isWave8 = false;   // the file has unsigned integers of 8 bits, as in WAV files
    };

    virtual ~SoundDecoder() = default;
    const Format& format() const { return _format; }
    bool isDamaged() const { return _isDamaged; }   // a part that was read is damaged, and was replaced by silence

    /// Reads whole frames, with samples from -1 to 1. Returns the number of samples, which is smaller only at the end.
    virtual std::size_t read(std::span<float> samples) = 0;
    virtual void seek(std::int64_t frame) = 0;

protected:
    Format _format;
    bool _isDamaged = false;
};

using Bytes = std::shared_ptr<const SoundBytes>;

// These return null if the file is damaged or has another format. They set `fault` only if there is another reason,
// such as a missing library.
std::unique_ptr<SoundDecoder> openWithSndfile(Bytes bytes);
std::unique_ptr<SoundDecoder> openMp3(Bytes bytes);
std::unique_ptr<SoundDecoder> openCaf(Bytes bytes, const char*& fault);
std::unique_ptr<SoundDecoder> openMp4(Bytes bytes, const char*& fault);    // AAC in .m4a
std::unique_ptr<SoundDecoder> openAdts(Bytes bytes, const char*& fault);   // AAC in .aac

}
