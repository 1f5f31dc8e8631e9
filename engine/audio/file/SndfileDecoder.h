#pragma once

#include "engine/audio/file/SoundDecoder.h"

#include <sndfile.h>

namespace ccaudio {

/// What libsndfile reads: a part of a file, behind a header that may stand for the file's own.
struct SoundFileHandle {
    std::int64_t size() const { return std::ssize(header) + length; }

    Bytes bytes;
    std::int64_t from = 0, length = 0;
    std::vector<std::uint8_t> header{};
    std::int64_t position = 0;
};

/// Decodes with libsndfile.
class SndfileDecoder : public SoundDecoder {
public:
    static std::unique_ptr<SndfileDecoder> open(SoundFileHandle handle);
    ~SndfileDecoder() override;

    std::size_t read(std::span<float> samples) override;
    void seek(std::int64_t frame) override;
    void setPart(std::int64_t begin, std::int64_t end);   // what of it is the sound

private:
    explicit SndfileDecoder(SoundFileHandle handle);

    SoundFileHandle _handle;
    SNDFILE* _file;
    int _warmUp = 0;   // frames that it has to read before a place, or that stays silent at first
};

}
