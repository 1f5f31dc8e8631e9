#pragma once

#include "engine/3d/device/GPUTexture.h"

#include <optional>
#include <string_view>

namespace H3D {

/// What a DDS, PVR or KTX file holds. Its images point into the file.
struct utTextureInfo {
    /// The bytes of a pixel that is not packed.
    struct Layout {
        int size = 4;
        bool isBlueFirst = false, hasAlpha = true;
    };
    struct Image {
        int face, level;
        std::span<const std::uint8_t> bytes;
    };

    /// The image as the GPU takes it: its own bytes, or red, green, blue and alpha in the buffer.
    std::span<const std::uint8_t> getPixels(const Image& image, std::vector<std::uint8_t>& buffer) const;

    TextureType type = TextureType::Tex2D;
    TextureFormat format = TextureFormat::RGBA8;
    Layout layout;   // for RGBA8
    std::uint32_t width = 0, height = 0, mipCount = 1;
    std::vector<Image> images;   // none for a volume, which no device takes
};

bool utTextureCheck(std::string_view file);                          // whether it is one of the three kinds
std::optional<utTextureInfo> utTextureLoad(std::string_view file);   // nothing, with an error in the log, if damaged

}
