#pragma once

#include "engine/base/Ref.h"
#include "engine/image/Picture.h"

namespace cc {

/// An image in main memory, with mipmap levels if its file has them. It doesn't use OpenGL.
class Image : public Ref {
public:
    using Format = Picture::FileType;

    // Each returns false on failure, and then keeps the former image.
    bool initWithImageFile(const std::string& path);
    bool initWithImageFileThreadSafe(const std::string& fullpath) { return initWithImageFile(fullpath); }
    bool initWithImageData(
        std::span<const std::uint8_t> data, const std::string& name = "data");   // the name is for the log
    bool initWithRawData(
        std::span<const std::uint8_t> data, int width, int height, int bitsPerComponent, bool preMulti = false);
    bool initWithPicture(std::optional<Picture> picture);   // the result of decodePicture or loadPicture
    Picture takePicture() { return std::move(_picture); }   // leaves the image without pixels

    std::span<const std::uint8_t> getData() const { return _picture.pixels.bytes(); }
    int getWidth() const { return _picture.width; }
    int getHeight() const { return _picture.height; }
    Format getFileType() const { return _picture.fileType; }
    PixelFormat getRenderFormat() const { return _picture.format; }
    bool hasAlpha() const;
    bool isCompressed() const;
    int getBitPerPixel() const;
    bool isPremultipliedAlpha() const { return _picture.premultiplied; }
    /// False if the file doesn't say whether it is premultiplied.
    bool hasPremultipliedAlpha() const { return _picture.premultipliedKnown; }

    std::vector<std::span<const std::uint8_t>> getMipmaps() const { return _picture.getMipmaps(); }
    int getNumberOfMipmaps() const { return _picture.mipmaps; }   // 0 or 1 if the image has no smaller levels

    /// Writes a PNG file if the name has ".png" in it, otherwise a JPEG file. Only a PNG file can keep the alpha.
    bool saveToFile(const std::string& filename, bool isToRGB = true) const;

private:
    Picture _picture;
};

}
