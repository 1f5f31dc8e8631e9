#pragma once

#include "engine/audio/file/SoundDecoder.h"

#include <sndfile.h>

namespace ccaudio {

/// The data that libsndfile reads: `length` bytes of a file, beginning at `from`. Another header may be put before
/// them.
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
    void setPart(std::int64_t begin, std::int64_t end);   // limits the sound to these frames, and goes to the first

private:
    explicit SndfileDecoder(SoundFileHandle handle);

    SoundFileHandle _handle;
    SNDFILE* _file;
    int _warmUp = 0;   // frames to decode before the target of a seek, or the sound would begin with silence
};

}
