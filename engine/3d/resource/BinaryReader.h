#pragma once

#include "engine/3d/core/Math.h"
#include "engine/base/ByteReader.h"

#include <algorithm>
#include <bit>
#include <string>

namespace H3D {

/// Reads the little-endian fields that geometry and animation files are made of.
class BinaryReader : public cc::ByteReader {
public:
    explicit BinaryReader(std::string_view file)
        : ByteReader({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()})
    {}

    std::uint32_t word() { return little<std::uint32_t>(); }
    float number() { return std::bit_cast<float>(word()); }
    Vec3f vector() { return {number(), number(), number()}; }
    std::string name()   // in a field of 256 bytes
    {
        const auto field = take(256);
        return {field.begin(), std::ranges::find(field, 0)};
    }

    /// Reads the number of the items that follow. If the file is too short for them, returns 0, and isCut returns true
    /// from then on.
    std::uint32_t count(std::uint64_t bytesOfEach) { return fitting(word(), bytesOfEach); }
    std::uint32_t fitting(std::uint32_t count, std::uint64_t bytesOfEach)
    {
        if (count * bytesOfEach <= rest().size()) return count;
        skip(count * bytesOfEach);
        return 0;
    }
};

}
