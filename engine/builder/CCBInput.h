#pragma once

#include "engine/base/ByteReader.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"

#include <string>
#include <vector>

namespace ccb {

/// Reads the fields of a scene file in their order. After the first error in the file, all functions return zero or
/// empty values, and `getFault` returns the reason. So a single check after many fields covers them all.
class CCBInput {
public:
    explicit CCBInput(std::span<const std::uint8_t> bytes = {}) : _bytes(bytes), _size(bytes.size()) {}

    bool readMagic();   // false if this is not a scene file
    std::uint8_t readByte();
    bool readBool() { return readByte() != 0; }
    int readInt(bool isSigned);
    float readFloat();   // always finite
    cc::Vec2 readVec2() { return {readFloat(), readFloat()}; }
    cc::Color3B readColor3B() { return {readByte(), readByte(), readByte()}; }
    cc::Color4F readColor4F() { return {readFloat(), readFloat(), readFloat(), readFloat()}; }
    std::string readUTF8();

    /// Most texts are in a table at the beginning of the file. Fields refer to them by their index.
    void readStringCache();
    std::string readCachedString();

    /// Reads the length of a list. It is never greater than the number of bytes left in the file.
    std::size_t readCount();
    /// Reads a length, and then that many elements. Stops at the first error.
    void readList(auto readElement)
    {
        for (std::size_t left = readCount(); left > 0 && isSound(); --left) readElement();
    }

    void fail(const char* fault);   // only the first fault is kept
    bool isSound() const { return !_fault; }
    const char* getFault() const { return _fault; }
    int getOffset() const { return int(_size - _bytes.rest().size()); }

private:
    std::span<const std::uint8_t> take(std::size_t count);

    cc::ByteReader _bytes;
    std::size_t _size;
    std::vector<std::string> _strings;
    std::size_t _textBytes = 0;   // total length of the texts that were returned from the table
    const char* _fault = nullptr;
};

}
