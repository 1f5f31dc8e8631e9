#include "engine/image/Movie.h"
#include "engine/image/formats/Formats.h"

#include <webp/decode.h>

#include <algorithm>

namespace cc {

namespace {

bool readFirstPicture(std::span<const std::uint8_t> file, std::uint8_t* pixels)
{
    const auto movie = Movie::create(Data(file));
    const auto first = movie ? movie->getPictureAt(0) : std::span<const std::uint8_t>();
    std::ranges::copy(first, pixels);
    return !first.empty();
}

}

Problem readWebP(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture)
{
    WebPBitstreamFeatures features;
    if (WebPGetFeatures(file.data(), file.size(), &features) != VP8_STATUS_OK) return "damaged header";
    if (!picture.allocate(features.width, features.height, PixelFormat::RGBA8888)) return badSize;
    const Data& pixels = picture.pixels;
    const bool isDamaged = features.has_animation ? !readFirstPicture(file, pixels.getBytes())
                                                  : !WebPDecodeRGBAInto(file.data(), file.size(), pixels.getBytes(),
                                                        pixels.getSize(), features.width * 4);
    return isDamaged ? "damaged or cut short" : "";
}

}
