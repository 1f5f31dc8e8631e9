#include "engine/builder/CCBInput.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace ccb {

namespace {

/// Limits the total length of texts. Otherwise a small file could refer to one long text many times, and each copy
/// needs memory.
constexpr std::size_t maxTextBytes = 64 << 20;

}

bool CCBInput::readMagic() { return std::ranges::equal(take(4), std::string_view("ibcc")); }

std::uint8_t CCBInput::readByte()
{
    const auto bytes = take(1);
    return bytes.empty() ? 0 : bytes[0];
}

// Numbers are in Elias gamma code: as many zeros as the number has bits after its first 1, followed by the number
// itself. The lowest bit of a byte comes first. The unused bits of the last byte are skipped.
int CCBInput::readInt(bool isSigned)
{
    unsigned byte = 0, bitsRead = 0;
    const auto readBit = [&] {
        if (bitsRead % 8 == 0) byte = readByte();
        return byte >> bitsRead++ % 8 & 1;
    };

    int length = 0;
    while (isSound() && !readBit())
        if (++length > 32) fail("has a number that is too long");
    std::uint64_t code = 1;
    while (length-- > 0) code = code << 1 | readBit();

    if (!isSound()) return 0;
    if (!isSigned) return int(code - 1);
    return int(code % 2 ? code / 2 : -(code / 2));
}

float CCBInput::readFloat()
{
    static constexpr float common[] = {0, 1, -1, 0.5f};
    constexpr std::uint8_t whole = 4;

    const std::uint8_t form = readByte();
    if (form < whole) return common[form];
    if (form == whole) return float(readInt(true));
    const auto number = std::bit_cast<float>(cc::ByteReader(take(4)).little<std::uint32_t>());
    return std::isfinite(number) ? number : 0;
}

std::string CCBInput::readUTF8()
{
    const auto bytes = take(cc::ByteReader(take(2)).big<std::uint16_t>());
    return {bytes.begin(), std::ranges::find(bytes, 0)};
}

void CCBInput::readStringCache()
{
    readList([&] { _strings.push_back(readUTF8()); });
}

std::string CCBInput::readCachedString()
{
    const unsigned index = readInt(false);
    if (index >= _strings.size()) {
        fail("names a text that it doesn't have");
        return "";
    }
    _textBytes += _strings[index].size();
    if (_textBytes > maxTextBytes) fail("has too much text");
    return isSound() ? _strings[index] : "";
}

std::size_t CCBInput::readCount()
{
    const unsigned count = readInt(false);
    if (count > _bytes.rest().size()) fail("has a list that is longer than the file");
    return isSound() ? count : 0;
}

void CCBInput::fail(const char* fault)
{
    if (!_fault) _fault = fault;
}

std::span<const std::uint8_t> CCBInput::take(std::size_t count)
{
    if (count > _bytes.rest().size()) fail("ends too early");
    return _bytes.take(isSound() ? count : 0);
}

}
