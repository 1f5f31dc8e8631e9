#pragma once

#include "engine/base/ByteReader.h"
#include "engine/math/Color.h"

#include <string>
#include <vector>

namespace ccb {

/// Reads the fields of a scene file, front to back. From the first thing that is wrong with the file, all it reads is
/// zero or empty, and `getFault` tells why: one question after many fields covers them all.
class CCBInput {
public:
    explicit CCBInput(std::span<const std::uint8_t> bytes = {}) : _bytes(bytes), _size(bytes.size()) {}

    bool readMagic();   // false for what is no scene file
    std::uint8_t readByte();
    bool readBool() { return readByte() != 0; }
    int readInt(bool isSigned);
    float readFloat();   // always finite
    cc::Vec2 readVec2() { return {readFloat(), readFloat()}; }
    cc::Color3B readColor3B() { return {readByte(), readByte(), readByte()}; }
    cc::Color4F readColor4F() { return {readFloat(), readFloat(), readFloat(), readFloat()}; }
    std::string readUTF8();

    /// Most texts stand once in a table at the head of the file, and are named by their numbers after that.
    void readStringCache();
    std::string readCachedString();

    /// The length of a list. It is never more than the rest of the file has room for.
    std::size_t readCount();
    /// A length, and then so many elements, as long as the file is sound.
    void readList(auto readElement)
    {
        for (std::size_t left = readCount(); left > 0 && isSound(); --left) readElement();
    }

    void fail(const char* fault);   // the first one counts
    bool isSound() const { return !_fault; }
    const char* getFault() const { return _fault; }
    int getOffset() const { return int(_size - _bytes.rest().size()); }

private:
    std::span<const std::uint8_t> take(std::size_t count);

    cc::ByteReader _bytes;
    std::size_t _size;
    std::vector<std::string> _strings;
    std::size_t _textBytes = 0;   // handed out from the table
    const char* _fault = nullptr;
};

}
