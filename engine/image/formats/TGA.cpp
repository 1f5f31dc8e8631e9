#include "engine/base/ByteReader.h"
#include "engine/image/formats/Formats.h"

#include <algorithm>

namespace cc {

namespace {

enum Type { mapped = 1, colour = 2, grey = 3, packedColour = 10 };

PixelFormat formatOf(int type, int bitsPerPixel)
{
    if (type == grey) return bitsPerPixel == 8 ? PixelFormat::I8 : PixelFormat::NONE;
    switch (bitsPerPixel) {
    case 16: return PixelFormat::RGB5A1;
    case 24: return PixelFormat::RGB888;
    case 32: return PixelFormat::RGBA8888;
    default: return PixelFormat::NONE;
    }
}

/// Decodes run-length encoding: the file has runs of equal pixels and runs of different ones.
void unpack(ByteReader& reader, std::size_t pixelSize, std::span<std::uint8_t> out)
{
    while (!out.empty() && !reader.isCut()) {
        const int head = reader.little<std::uint8_t>();
        const bool isRepeated = head >= 128;
        const auto run = out.first(std::min((head % 128 + 1) * pixelSize, out.size()));
        const auto source = reader.take(isRepeated ? pixelSize : run.size());
        for (std::size_t i = 0; i < run.size() && !source.empty(); ++i) run[i] = source[i % source.size()];
        out = out.subspan(run.size());
    }
}

/// In the file, blue comes first, and 16-bit pixels have their alpha in the highest bit.
void reorderChannels(std::span<std::uint8_t> pixels, std::size_t pixelSize, bool hasAlpha)
{
    if (pixelSize == 1) return;
    for (std::size_t i = 0; i < pixels.size(); i += pixelSize) {
        if (pixelSize > 2) {
            std::swap(pixels[i], pixels[i + 2]);
        } else {
            const int stored = pixels[i] | pixels[i + 1] << 8, moved = stored << 1 | (hasAlpha ? stored >> 15 : 1);
            pixels[i] = std::uint8_t(moved), pixels[i + 1] = std::uint8_t(moved >> 8);
        }
    }
}

}

Problem readTGA(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture)
{
    ByteReader reader(file);
    const auto byte = [&] { return reader.little<std::uint8_t>(); };
    const auto word = [&] { return reader.little<std::uint16_t>(); };
    const int nameSize = byte();
    byte();
    const int type = byte();
    word();
    const int mapLength = word(), mapEntryBits = byte();
    word(), word();
    const int width = word(), height = word(), bitsPerPixel = byte(), flags = byte();
    if (reader.isCut()) return cutShort;

    if (type == mapped) return "colour maps are not supported";
    if (type != colour && type != grey && type != packedColour) return "no known kind of picture";
    const PixelFormat format = formatOf(type, bitsPerPixel);
    if (format == PixelFormat::NONE) return "unknown kind of pixels";
    if (!picture.allocate(width, height, format)) return badSize;

    reader.skip(nameSize + mapLength * ((mapEntryBits + 7) / 8));
    const std::span pixels(picture.pixels.getBytes(), picture.pixels.getSize());
    if (type == packedColour) unpack(reader, bitsPerPixel / 8, pixels);
    else std::ranges::copy(reader.take(pixels.size()), pixels.begin());
    if (reader.isCut()) return cutShort;

    const bool hasAlpha = flags & 15, isTopRowFirst = flags & 32;
    reorderChannels(pixels, bitsPerPixel / 8, hasAlpha);
    if (!isTopRowFirst) picture.flipRows();
    return {};
}

}
