#pragma once

#include "engine/base/Data.h"

#include <cstdio>
#include <string>
#include <vector>

namespace ccaudio {

/// The bytes of a sound file. Any number of decoders may read them, each on its own thread. A large file stays on the disk
/// and is read as it is decoded, unless it is signed, so that it opens as fast as any.
class SoundBytes {
public:
    static std::shared_ptr<const SoundBytes> open(const std::string& path);   // null when it can't be read

    std::int64_t size() const { return _size; }
    std::size_t read(std::int64_t from, std::span<std::uint8_t> out) const;   // answers how many there were
    /// A table of the file. Nothing when it doesn't end within the file, or is larger than any that makes sense.
    std::vector<std::uint8_t> table(std::int64_t from, std::int64_t size) const;

private:
    using File = std::unique_ptr<FILE, int (*)(FILE*)>;

    SoundBytes(File file, cc::Data data, std::int64_t size);

    const File _file;       // either this
    const cc::Data _data;   // or that
    const std::int64_t _size;
};

/// Reads headers that stand close to each other.
class HeaderWindow {
public:
    explicit HeaderWindow(const SoundBytes& file) : _file(file) {}
    std::span<const std::uint8_t> at(std::int64_t place, std::size_t size);   // empty where the file ends before

private:
    const SoundBytes& _file;
    std::vector<std::uint8_t> _bytes;
    std::int64_t _begin = 0;
};

}
