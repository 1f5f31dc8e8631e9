#pragma once

#include "engine/base/Log.h"
#include "engine/image/Picture.h"
#include "engine/math/Color.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <string>
#include <vector>

namespace cc {

inline void PrintTo(const Color4B& c, std::ostream* out)
{
    *out << '(' << int(c.r) << ' ' << int(c.g) << ' ' << int(c.b) << ' ' << int(c.a) << ')';
}

}

namespace test {

using Bytes = std::vector<std::uint8_t>;

inline Bytes join(const std::vector<Bytes>& parts)
{
    Bytes whole;
    for (const Bytes& part : parts) whole.insert(whole.end(), part.begin(), part.end());
    return whole;
}

inline Bytes readFile(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator(file), {}};
}

/// The colour of a pixel, independent of the format.
inline cc::Color4B pixel(const cc::Picture& picture, int x, int y)
{
    std::vector<std::uint8_t> converted;
    const bool isConverted =
        convertPixels(picture.pixels.bytes(), picture.format, cc::PixelFormat::RGBA8888, converted) != picture.format;
    const std::uint8_t* p =
        (isConverted ? converted.data() : picture.pixels.getBytes()) + (std::size_t(y) * picture.width + x) * 4;
    return {p[0], p[1], p[2], p[3]};
}

/// Collects the lines that are logged during its lifetime.
class LogLines {
public:
    LogLines() { lines.clear(); }
    ~LogLines() { cc::setLogSink(_previous); }

    static inline std::vector<std::string> lines;

private:
    const cc::LogSink _previous = cc::setLogSink([](std::string_view line) { lines.emplace_back(line); });
};

/// Reads the file cut off at every length, and with every single byte changed. The sanitizers report any invalid memory
/// access.
inline void readDamaged(const Bytes& whole, const cc::GPUFormats& gpu)
{
    const LogLines log;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        decodePicture(std::span(whole).first(i), "cut", gpu);
        Bytes changed = whole;
        changed[i] ^= 0xFF;
        decodePicture(changed, "changed", gpu);
    }
}

/// Builds a binary file.
class FileMaker {
public:
    FileMaker& text(std::string_view text) { return bytes({text.begin(), text.end()}); }
    FileMaker& bytes(const Bytes& more)
    {
        file.insert(file.end(), more.begin(), more.end());
        return *this;
    }
    FileMaker& zeros(std::size_t count) { return bytes(Bytes(count)); }
    FileMaker& numbers(std::initializer_list<std::uint32_t> numbers)   // little-endian
    {
        for (const std::uint32_t number : numbers)
            for (int shift = 0; shift < 32; shift += 8) file.push_back(std::uint8_t(number >> shift));
        return *this;
    }

    Bytes file;
};

}
