#pragma once

#include "engine/image/Picture.h"

namespace cc {

/// An error message for the log. Empty if the image was read.
using Problem = std::string;

inline constexpr char cutShort[] = "the file is cut short", badSize[] = "the picture is empty or too large";

// Each sets all members of the picture except for its file type.
Problem readPNG(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture);
Problem readJPEG(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture);
Problem readTIFF(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture);
Problem readWebP(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture);
Problem readTGA(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture);
Problem readPVR2(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture);
Problem readPKM(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture);
Problem readTextureFile(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture);
Problem readTex0(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture);

// The pixels are RGB, or RGBA that is not premultiplied. The result is empty on failure.
std::vector<std::uint8_t> writePNG(std::span<const std::uint8_t> pixels, int width, int height, bool hasAlpha);
std::vector<std::uint8_t> writeJPEG(std::span<const std::uint8_t> pixels, int width, int height, int quality = 100);

}
