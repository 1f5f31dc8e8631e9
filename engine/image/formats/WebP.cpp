#include "engine/image/formats/Formats.h"

#include <webp/decode.h>
#include <webp/demux.h>

#include <algorithm>
#include <memory>

namespace cc {

namespace {

bool readFirstPicture(std::span<const std::uint8_t> file, const Data& pixels)
{
    const WebPData data{file.data(), file.size()};
    const std::unique_ptr<WebPAnimDecoder, decltype(&WebPAnimDecoderDelete)> decoder(
        WebPAnimDecoderNew(&data, nullptr), WebPAnimDecoderDelete);
    std::uint8_t* first = nullptr;
    int end = 0;   // of the first picture, in milliseconds
    if (!decoder || !WebPAnimDecoderGetNext(decoder.get(), &first, &end)) return false;
    std::copy_n(first, pixels.getSize(), pixels.getBytes());
    return true;
}

}

Problem readWebP(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture)
{
    WebPBitstreamFeatures features;
    if (WebPGetFeatures(file.data(), file.size(), &features) != VP8_STATUS_OK) return "damaged header";
    if (!picture.allocate(features.width, features.height, PixelFormat::RGBA8888)) return badSize;
    const Data& pixels = picture.pixels;
    const bool isDamaged = features.has_animation ? !readFirstPicture(file, pixels)
                                                  : !WebPDecodeRGBAInto(file.data(), file.size(), pixels.getBytes(),
                                                        pixels.getSize(), features.width * 4);
    return isDamaged ? "damaged or cut short" : "";
}

}
