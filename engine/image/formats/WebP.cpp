#include "engine/image/formats/Formats.h"

#include <webp/decode.h>

namespace cc {

Problem readWebP(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture)
{
    int width = 0, height = 0;
    if (!WebPGetInfo(file.data(), file.size(), &width, &height)) return "damaged header";
    if (!picture.allocate(width, height, PixelFormat::RGBA8888)) return badSize;
    const Data& pixels = picture.pixels;
    if (!WebPDecodeRGBAInto(file.data(), file.size(), pixels.getBytes(), pixels.getSize(), width * 4))
        return "damaged or cut short";
    return {};
}

}
