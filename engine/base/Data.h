#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace cc {

/// Owns a buffer of bytes. Functions that fail to read something return null data.
class Data {
public:
    static const Data Null;

    Data() = default;
    explicit Data(std::span<const std::uint8_t> bytes) { copy(bytes.data(), bytes.size()); }
    Data(const Data& other) : Data(other.bytes()) {}
    Data(Data&& other) noexcept : Data() { swap(other); }
    Data& operator=(Data other) noexcept
    {
        swap(other);
        return *this;
    }

    /// A buffer of zeros, followed by one more zero byte. Null when there isn't enough memory.
    static Data withSize(std::ptrdiff_t size);

    void copy(const unsigned char* bytes, std::ptrdiff_t size);   // the bytes may be part of this buffer
    void fastSet(unsigned char* bytes, std::ptrdiff_t size);      // takes ownership of bytes from malloc
    unsigned char* release();                                     // gives up ownership; the caller must free the bytes
    void clear() { *this = {}; }
    void shrink(std::ptrdiff_t size);   // frees the bytes behind this size, and ends the buffer with a zero byte
    bool isNull() const { return !_bytes || _size == 0; }
    unsigned char* getBytes() const { return _bytes.get(); }
    std::ptrdiff_t getSize() const { return _size; }

    std::span<const std::uint8_t> bytes() const { return {_bytes.get(), std::size_t(_size)}; }
    std::string_view text() const { return {reinterpret_cast<const char*>(_bytes.get()), std::size_t(_size)}; }

private:
    struct Free {
        void operator()(unsigned char* bytes) const;
    };
    void swap(Data& other) noexcept
    {
        _bytes.swap(other._bytes);
        std::swap(_size, other._size);
    }

    std::unique_ptr<unsigned char[], Free> _bytes;
    std::ptrdiff_t _size = 0;
};

}
