#pragma once

#include "engine/base/Data.h"
#include "engine/image/PixelFormat.h"

#include <optional>
#include <string>

namespace cc {

/// The formats that the GPU takes as they are stored. Pictures in other compressed formats are decoded here.
struct GPUFormats {
    bool etc = false, s3tc = false, atc = false, pvrtc = false, bgra8888 = false, npot = false;
    bool tex = false;   // files with colours and alpha in two ETC1 pictures

    static GPUFormats current();   // as Configuration found them
    bool take(PixelFormat format) const;
};

/// A decoded picture as plain data. Any thread may make one; an Image takes it over.
struct Picture {
    enum class FileType { JPG, PNG, TIFF, WEBP, PVR, ETC, S3TC = 7, ATITC, TGA, TEX0 = 11, UNKNOWN };

    int width = 0, height = 0;
    FileType fileType = FileType::UNKNOWN;
    PixelFormat format = PixelFormat::NONE;
    bool premultiplied = false;
    bool premultipliedKnown = true;   // false for files that don't tell
    int mipmaps = 0;                  // levels in `pixels`; 0 where the kind of file has none
    Data pixels;                      // the upper row first

    /// Takes the memory for a picture of this size. False, and nothing happens, for a size that no picture has.
    bool allocate(std::int64_t width, std::int64_t height, PixelFormat format, std::int64_t mipmaps = 0);
    /// The levels, each half as wide and high as the one before.
    std::vector<std::span<const std::uint8_t>> getMipmaps() const;
    void flipRows();                      // of an uncompressed picture without smaller levels
    void convertTo(PixelFormat format);   // where there is such a conversion

    static constexpr int maxSide = 16384;
    static constexpr std::size_t maxSize = 256 << 20;   // of all levels, in bytes
};

/// Whether colours are stored as they are without the alpha, or as sprites want them of that kind of file.
enum class Alpha { forSprites, straight };

/// Reads a picture of any kind, also one inside a gzip or CCZ wrapper. Nothing, with a log line, if it is damaged.
std::optional<Picture> decodePicture(std::span<const std::uint8_t> file, const std::string& name,
    const GPUFormats& gpu = GPUFormats::current(), Alpha alpha = Alpha::forSprites);
bool hasPictureMark(std::span<const std::uint8_t> file);   // all of those kinds begin with one, but for TGA
std::optional<Picture> loadPicture(const std::string& path);

/// A TGA file as tile maps read it: the lower row first.
std::optional<Picture> tgaLoad(const std::string& path);

}
