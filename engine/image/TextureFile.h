#pragma once

#include "engine/image/PixelFormat.h"

#include <string>

namespace cc {

/// A DDS, PVR 3 or KTX file taken apart: what its pixels are, and where its images lie in it.
struct TextureFile {
    enum class Shape { Flat, Cube, Volume };

    /// How a pixel with a byte for each channel is stored.
    struct Layout {
        int size = 0;   // in bytes; 0 for pixels of any other kind
        bool isBlueFirst = false, hasAlpha = false;
    };
    struct Image {
        int face, level;
        std::span<const std::uint8_t> bytes;
    };

    static bool isOne(std::span<const std::uint8_t> file);
    std::string read(std::span<const std::uint8_t> file);   // what is wrong with it, or nothing

    /// The image for OpenGL: its own bytes, or red, green, blue and alpha in the buffer if it has another layout.
    std::span<const std::uint8_t> getPixels(const Image& image, std::vector<std::uint8_t>& buffer) const;

    Shape shape = Shape::Flat;
    PixelFormat format = PixelFormat::NONE;   // also NONE for a layout that no GPU takes
    Layout layout{};
    bool isPremultiplied = false;
    std::uint32_t width = 0, height = 0, mipmaps = 1;
    std::vector<Image> images{};   // a volume may have none: nothing here can show it
    const char* warning = "";      // of what will be missing
};

}
