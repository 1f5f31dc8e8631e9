#pragma once

#include "engine/audio/file/SoundBytes.h"
#include "engine/audio/file/SoundDecoder.h"

#include <AL/al.h>

#include <optional>
#include <stop_token>

namespace ccaudio {

/// A whole sound in a format of OpenAL.
struct Samples {
    std::vector<std::uint8_t> bytes;
    ALenum format = AL_FORMAT_MONO16;
    int frequency = 0;
};

/// Reads sound files in mono or stereo: WAV, Ogg, MP3, FLAC, AIFF, CAF, all other formats of libsndfile, and AAC.
class SoundFile {
public:
    // If the file has no such sound, these log the reason and return null. `name` is used only for the log.
    static std::unique_ptr<SoundFile> open(const std::string& path);
    static std::unique_ptr<SoundFile> open(Bytes bytes, const std::string& name);

    const Bytes& bytes() const { return _bytes; }   // for opening the same sound again
    int channels() const { return _decoder->format().channels; }
    int frequency() const { return _decoder->format().frequency; }
    ALenum format() const { return channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }   // of what `read` reads
    double seconds() const;                                       // according to the file, which may be wrong
    bool isPlain() const { return _decoder->format().isPlain; }   // see Format

    std::size_t read(std::span<std::int16_t> samples);   // returns their number, which is smaller only at the end
    /// Reads the whole sound, in 8 bits if it is a WAV file with 8 bits, otherwise in 16 bits. If the sound is too
    /// long, this logs the reason and returns nothing.
    std::optional<Samples> readAll(std::stop_token stop = {});
    void seek(double seconds);

private:
    SoundFile(Bytes bytes, std::unique_ptr<SoundDecoder> decoder, const std::string& name);

    const Bytes _bytes;
    const std::unique_ptr<SoundDecoder> _decoder;
    const std::string _name;
    std::int64_t _next;   // the decoder's position, in frames
    bool _isReported = false;
};

}
