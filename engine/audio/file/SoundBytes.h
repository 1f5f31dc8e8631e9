#pragma once

#include "engine/base/Data.h"

#include <cstdio>
#include <string>
#include <vector>

namespace ccaudio {

/// The bytes of a sound file. Any number of decoders may read them, each on its own thread. A large file isn't loaded,
/// but read while it is decoded, so that it opens quickly. Only signed files are always loaded.
class SoundBytes {
public:
    static std::shared_ptr<const SoundBytes> open(const std::string& path);   // null if the file can't be read

    std::int64_t size() const { return _size; }
    std::size_t read(std::int64_t from, std::span<std::uint8_t> out) const;   // returns the number of bytes read
    /// Reads a part of the file. Empty if the part doesn't end within the file, or is larger than 64 MB.
    std::vector<std::uint8_t> table(std::int64_t from, std::int64_t size) const;

private:
    using File = std::unique_ptr<FILE, int (*)(FILE*)>;

    SoundBytes(File file, cc::Data data, std::int64_t size);

    const File _file;       // null if _data has the bytes
    const cc::Data _data;   // null if they are read from _file
    const std::int64_t _size;
};

/// Reads headers that are close to each other in a file, many of them with one access to the file.
class HeaderWindow {
public:
    explicit HeaderWindow(const SoundBytes& file) : _file(file) {}
    std::span<const std::uint8_t> at(std::int64_t offset, std::size_t size);   // empty if the file ends before

private:
    const SoundBytes& _file;
    std::vector<std::uint8_t> _bytes;
    std::int64_t _begin = 0;
};

}
