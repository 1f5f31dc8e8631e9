#pragma once

#include <AL/al.h>
#include <sndfile.h>

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace ccaudio {

/// A whole sound, as OpenAL takes it.
struct Samples {
    std::vector<std::uint8_t> bytes;
    ALenum format = AL_FORMAT_MONO16;
    int frequency = 0;
};

/// The place that a decoder has reached in the bytes of a file.
struct SoundFileHandle {
    std::span<const std::uint8_t> bytes;
    std::int64_t position = 0;
};

/// The one reader of sound files: WAV, Ogg, MP3, FLAC, AIFF, CAF and what else libsndfile knows, in mono or stereo.
class SoundFile {
public:
    /// Null, with a line in the log, for anything else. The bytes must stay for as long as the reader does.
    static std::unique_ptr<SoundFile> open(std::span<const std::uint8_t> bytes, const std::string& name);
    ~SoundFile();
    SoundFile(const SoundFile&) = delete;

    int channels() const { return _info.channels; }
    int frequency() const { return _info.samplerate; }
    ALenum format() const { return channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }   // of what is read
    int plainBits() const;   // 8 or 16 where the file stores such integers, the low byte first; otherwise 0

    std::size_t read(std::span<std::int16_t> samples);   // answers how many it got: fewer only at the end
    std::optional<Samples> readAll();                    // nothing, with a line in the log, when it is too long
    void rewind();

private:
    SoundFile(std::span<const std::uint8_t> bytes, std::string name);

    std::string _name;
    SoundFileHandle _handle;
    SF_INFO _info{};
    SNDFILE* _decoder;
};

}
