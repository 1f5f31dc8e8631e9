#pragma once

#include "engine/audio/file/SoundBytes.h"

#include <limits>

namespace ccaudio {

/// What SoundFile needs of each kind of file. Places and lengths count frames: one sample for each channel. A new one
/// stands at the beginning of the sound.
class SoundDecoder {
public:
    struct Format {
        int channels = 0, frequency = 0;
        std::int64_t frames = 0;   // as the file claims
        /// What lies outside was added by the encoder, and is no part of the sound.
        std::int64_t begin = 0, end = std::numeric_limits<std::int64_t>::max();
        bool isPlain = false;   // it stores integers of 8 or 16 bits, the low byte first
        bool isWave8 = false;   // those of 8 bits, as WAV has them
    };

    virtual ~SoundDecoder() = default;
    const Format& format() const { return _format; }
    bool isDamaged() const { return _isDamaged; }   // some of what it read; that is silent

    /// Fills in whole frames, with samples from -1 to 1. Answers how many samples it got: fewer only at the end.
    virtual std::size_t read(std::span<float> samples) = 0;
    virtual void seek(std::int64_t frame) = 0;

protected:
    Format _format;
    bool _isDamaged = false;
};

using Bytes = std::shared_ptr<const SoundBytes>;

// A decoder for each kind of file. Null for what is damaged or unknown; `fault` is set where there is more to say.
std::unique_ptr<SoundDecoder> openWithSndfile(Bytes bytes);
std::unique_ptr<SoundDecoder> openMp3(Bytes bytes);
std::unique_ptr<SoundDecoder> openCaf(Bytes bytes, const char*& fault);
std::unique_ptr<SoundDecoder> openMp4(Bytes bytes, const char*& fault);    // AAC in .m4a
std::unique_ptr<SoundDecoder> openAdts(Bytes bytes, const char*& fault);   // AAC as it is sent, in .aac

}
