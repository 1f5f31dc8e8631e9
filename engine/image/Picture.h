#pragma once

#include "engine/base/Data.h"
#include "engine/image/PixelFormat.h"

#include <optional>
#include <string>

namespace cc {

/// The pixel formats that the GPU supports. Images in other compressed formats are decompressed when they are loaded.
struct GPUFormats {
    bool etc = false, s3tc = false, atc = false, pvrtc = false, bgra8888 = false, npot = false;
    bool tex = false;   // "tex" files, with colours and alpha in two ETC1 images

    static GPUFormats current;   // the formats of this device; Configuration sets them
    bool take(PixelFormat format) const;
};
inline GPUFormats GPUFormats::current;

/// A decoded image as plain data. Any thread may create one, and pass it to an Image.
struct Picture {
    enum class FileType { JPG, PNG, TIFF, WEBP, PVR, ETC, S3TC = 7, ATITC, TGA, TEX0 = 11, UNKNOWN };

    int width = 0, height = 0;
    FileType fileType = FileType::UNKNOWN;
    PixelFormat format = PixelFormat::NONE;
    bool premultiplied = false;
    bool premultipliedKnown = true;   // false if the file doesn't say it
    int mipmaps = 0;                  // number of levels in `pixels`; 0 if this type of file has none
    Data pixels;                      // top row first

    /// Allocates the pixels for an image of this size. Returns false, and changes nothing, if the size is invalid or
    /// above the limits.
    bool allocate(std::int64_t width, std::int64_t height, PixelFormat format, std::int64_t mipmaps = 0);
    /// The mipmap levels, each half as wide and high as the one before.
    std::vector<std::span<const std::uint8_t>> getMipmaps() const;
    void flipRows();                      // only for uncompressed images without smaller levels
    void convertTo(PixelFormat format);   // does nothing if there is no such conversion

    static constexpr int maxSide = 16384;
    static constexpr std::size_t maxSize = 256 << 20;   // of all levels, in bytes
};

/// How decodePicture returns RGBA8888 pixels. With `straight`, no picture is premultiplied. With `forSprites`, PNG files
/// are premultiplied, and black clear pixels of WebP and TGA files get the colour of their neighbours.
enum class Alpha { forSprites, straight };

/// Decodes an image file of any type, also in a gzip or CCZ wrapper. Returns nothing, with a log line, if it is
/// damaged.
std::optional<Picture> decodePicture(std::span<const std::uint8_t> file, const std::string& name,
    const GPUFormats& gpu = GPUFormats::current, Alpha alpha = Alpha::forSprites);
/// Whether the file begins with the signature of a supported type. TGA files have no signature.
bool hasPictureMark(std::span<const std::uint8_t> file);
std::optional<Picture> loadPicture(const std::string& path);

/// Loads a TGA file for tile maps, with the bottom row first.
std::optional<Picture> tgaLoad(const std::string& path);

}
