#include "engine/image/Image.h"

#include "engine/base/Log.h"
#include "engine/image/formats/Formats.h"
#include "platform/Platform.h"

#include <algorithm>

namespace cc {

bool Image::initWithImageFile(const std::string& path) { return initWithPicture(loadPicture(path)); }

bool Image::initWithImageData(std::span<const std::uint8_t> data, const std::string& name)
{
    return initWithPicture(decodePicture(data, name));
}

bool Image::initWithRawData(
    std::span<const std::uint8_t> data, int width, int height, int /*bitsPerComponent*/, bool preMulti)
{
    Picture picture;
    if (!picture.allocate(width, height, PixelFormat::RGBA8888) ||
        data.size() < std::size_t(picture.pixels.getSize())) {
        log("raw picture: %d x %d pixels can't be made of %zu bytes", width, height, data.size());
        return false;
    }
    std::copy_n(data.begin(), picture.pixels.getSize(), picture.pixels.getBytes());
    picture.premultiplied = preMulti;
    return initWithPicture(std::move(picture));
}

bool Image::initWithPicture(std::optional<Picture> picture)
{
    if (!picture) return false;
    _picture = std::move(*picture);
    return true;
}

bool Image::hasAlpha() const
{
    const auto* info = getPixelFormatInfo(getRenderFormat());
    return info && info->alpha;
}

bool Image::isCompressed() const
{
    const auto* info = getPixelFormatInfo(getRenderFormat());
    return info && info->decoder;
}

int Image::getBitPerPixel() const
{
    const auto* info = getPixelFormatInfo(getRenderFormat());
    return info ? info->bitsPerPixel : 0;
}

bool Image::saveToFile(const std::string& filename, bool isToRGB) const
{
    const bool isPNG = filename.find(".png") != std::string::npos, keepsAlpha = isPNG && !isToRGB && hasAlpha();
    const PixelFormat format = keepsAlpha ? PixelFormat::RGBA8888 : PixelFormat::RGB888;
    std::vector<std::uint8_t> pixels;
    if (getRenderFormat() == format) {
        pixels.assign(getData().begin(), getData().end());
    } else if (convertPixels(getData(), getRenderFormat(), format, pixels) != format) {
        log("%s: a picture in pixel format %d can't be saved", filename.c_str(), int(getRenderFormat()));
        return false;
    }
    if (keepsAlpha && isPremultipliedAlpha()) unpremultiply(pixels);

    const auto file =
        isPNG ? writePNG(pixels, getWidth(), getHeight(), keepsAlpha) : writeJPEG(pixels, getWidth(), getHeight());
    const bool isSaved = !file.empty() && platform::writeFile(filename, file);
    if (!isSaved) log("%s: the picture could not be written", filename.c_str());
    return isSaved;
}

}
