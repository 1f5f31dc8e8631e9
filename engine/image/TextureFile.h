#pragma once

#include "engine/image/PixelFormat.h"

#include <string>

namespace cc {

/// The parsed content of a DDS, PVR 3 or KTX file: the format of its pixels, and the position of its images in the
/// file.
struct TextureFile {
    enum class Shape { Flat, Cube, Volume };

    /// The layout of pixels with one byte for each channel.
    struct Layout {
        int size = 0;   // in bytes; 0 for all other pixels
        bool isBlueFirst = false, hasAlpha = false;
    };
    struct Image {
        int face, level;
        std::span<const std::uint8_t> bytes;
    };

    static bool isTextureFile(std::span<const std::uint8_t> file);
    std::string read(std::span<const std::uint8_t> file);   // returns an error message, or an empty text

    /// The pixels in a format for OpenGL: the image's own bytes, or RGBA8888 in `buffer` if they have to be converted.
    std::span<const std::uint8_t> getPixels(const Image& image, std::vector<std::uint8_t>& buffer) const;

    Shape shape = Shape::Flat;
    PixelFormat format = PixelFormat::NONE;   // also NONE for a layout that OpenGL doesn't support
    Layout layout{};
    bool isPremultiplied = false;
    std::uint32_t width = 0, height = 0, mipmaps = 1;
    std::vector<Image> images{};   // may be empty for a volume, which can't be drawn anyway
    const char* warning = "";      // names content that is ignored, or is empty
};

}
