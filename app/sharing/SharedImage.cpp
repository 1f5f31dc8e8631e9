#include "app/sharing/SharedImage.h"

#include "engine/base/Log.h"
#include "engine/image/formats/Formats.h"

#include <stb/stb_image_resize.h>

#include <cmath>

namespace app {

std::optional<SharedImage> SharedImage::decode(std::span<const std::uint8_t> file, const std::string& name)
{
    using enum cc::PixelFormat;
    const auto picture = cc::decodePicture(file, name, cc::GPUFormats{});
    if (!picture) return std::nullopt;
    platform::Bytes converted;
    if (cc::convertPixels(picture->pixels.bytes(), picture->format, RGBA8888, converted) != RGBA8888) {
        cc::log("%s: a picture in pixel format %d can't be shared", name.c_str(), int(picture->format));
        return std::nullopt;
    }

    SharedImage image(picture->width, picture->height);
    const std::uint8_t* rgba = converted.empty() ? picture->pixels.getBytes() : converted.data();
    for (auto rgb = image._rgb.begin(); rgb != image._rgb.end(); rgba += 4) {
        const int alpha = rgba[3];
        for (const int color : {rgba[0], rgba[1], rgba[2]})
            *rgb++ = std::min((picture->premultiplied ? color : color * alpha / 255) + 255 - alpha, 255);
    }
    return image;
}

std::optional<platform::Bytes> SharedImage::jpeg(float quality) const
{
    auto file = cc::writeJPEG(_rgb, _width, _height, std::lround(quality * 100));
    if (file.empty()) return std::nullopt;
    return file;
}

std::optional<platform::Bytes> SharedImage::thumbnail() const
{
    constexpr float quality = 0.3f;
    const double scale = 200.0 / std::max(_width, _height);
    const auto scaled = [&](int side) { return std::max<int>(std::lround(side * scale), 1); };
    SharedImage small(scaled(_width), scaled(_height));
    if (stbir_resize_uint8(_rgb.data(), _width, _height, 0, small._rgb.data(), small._width, small._height, 0, 3))
        return small.jpeg(quality);
    cc::log("could not scale image");
    return jpeg(quality);
}

}
