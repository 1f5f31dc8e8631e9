#pragma once

#include "engine/base/Data.h"

#include <AL/al.h>
#include <sndfile.h>

#include <cstdio>
#include <memory>
#include <optional>
#include <stop_token>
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
/// A large file is read as it is decoded, unless it is signed, so that it opens as fast as any.
class SoundFile {
public:
    // Both answer null, with a line in the log, for anything else.
    static std::unique_ptr<SoundFile> open(const std::string& path);
    static std::unique_ptr<SoundFile> open(std::shared_ptr<const cc::Data> data, const std::string& name);
    ~SoundFile();
    SoundFile(const SoundFile&) = delete;

    int channels() const { return _info.channels; }
    int frequency() const { return _info.samplerate; }
    ALenum format() const { return channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }   // of what `read` reads
    double seconds() const { return double(_info.frames) / frequency(); }                       // as the file claims
    bool isPlain() const;   // it stores integers of 8 or 16 bits, the low byte first

    std::size_t read(std::span<std::int16_t> samples);   // answers how many it got: fewer only at the end
    /// Nothing, with a line in the log, when it is too long. What a WAV file has in 8 bits keeps them.
    std::optional<Samples> readAll(std::stop_token stop = {});
    void seek(double seconds);

private:
    using File = std::unique_ptr<FILE, int (*)(FILE*)>;

    SoundFile(File file, std::shared_ptr<const cc::Data> data, const std::string& name);
    static std::unique_ptr<SoundFile> open(File file, std::shared_ptr<const cc::Data> data, const std::string& name);

    const File _file;                              // either this
    const std::shared_ptr<const cc::Data> _data;   // or that
    const std::string _name;
    SoundFileHandle _handle;
    SF_INFO _info{};
    SNDFILE* _decoder;
};

}
