#pragma once

#include <concepts>
#include <cstdint>
#include <span>

namespace cc {

/// Reads the fields of a binary file one after another. Past the end, it returns zeros and sets `isCut`, so a single
/// check after a header covers all of its fields.
class ByteReader {
public:
    explicit ByteReader(std::span<const std::uint8_t> bytes) : _rest(bytes) {}

    /// The next `count` bytes. Empty when fewer are left.
    std::span<const std::uint8_t> take(std::uint64_t count)
    {
        if (count > _rest.size()) {
            _isCut = true;
            _rest = {};
            return {};
        }
        const auto bytes = _rest.first(count);
        _rest = _rest.subspan(count);
        return bytes;
    }
    void skip(std::uint64_t count) { take(count); }

    template<std::unsigned_integral T> T little()
    {
        T value = 0;
        int shift = 0;
        for (const std::uint8_t byte : take(sizeof(T))) {
            value |= T(T(byte) << shift);
            shift += 8;
        }
        return value;
    }
    template<std::unsigned_integral T> T big()
    {
        T value = 0;
        for (const std::uint8_t byte : take(sizeof(T))) value = T(std::uint64_t(value) << 8 | byte);
        return value;
    }

    std::span<const std::uint8_t> rest() const { return _rest; }
    bool isCut() const { return _isCut; }

private:
    std::span<const std::uint8_t> _rest;
    bool _isCut = false;
};

}
