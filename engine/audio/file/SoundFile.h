#pragma once

#include "engine/audio/file/SoundBytes.h"
#include "engine/audio/file/SoundDecoder.h"

#include <AL/al.h>

#include <optional>
#include <stop_token>

namespace ccaudio {

/// A whole sound, as OpenAL takes it.
struct Samples {
    std::vector<std::uint8_t> bytes;
    ALenum format = AL_FORMAT_MONO16;
    int frequency = 0;
};

/// The one reader of sound files, in mono or stereo: WAV, Ogg, MP3, FLAC, AIFF, CAF and what else libsndfile knows, and AAC.
class SoundFile {
public:
    // Both answer null, with a line in the log, for anything else. `name` is for the log.
    static std::unique_ptr<SoundFile> open(const std::string& path);
    static std::unique_ptr<SoundFile> open(Bytes bytes, const std::string& name);

    const Bytes& bytes() const { return _bytes; }   // for who wants to open it once more
    int channels() const { return _decoder->format().channels; }
    int frequency() const { return _decoder->format().frequency; }
    ALenum format() const { return channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }   // of what `read` reads
    double seconds() const;                                                                     // as the file claims
    bool isPlain() const { return _decoder->format().isPlain; }   // integers of 8 or 16 bits, the low byte first

    std::size_t read(std::span<std::int16_t> samples);   // answers how many it got: fewer only at the end
    /// Nothing, with a line in the log, when it is too long. What a WAV file has in 8 bits keeps them.
    std::optional<Samples> readAll(std::stop_token stop = {});
    void seek(double seconds);

private:
    SoundFile(Bytes bytes, std::unique_ptr<SoundDecoder> decoder, const std::string& name);

    const Bytes _bytes;
    const std::unique_ptr<SoundDecoder> _decoder;
    const std::string _name;
    std::int64_t _next;   // in frames of the decoder
    bool _isReported = false;
};

}
