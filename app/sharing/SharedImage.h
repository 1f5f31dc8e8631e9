#pragma once

#include "platform/Sharing.h"

#include <span>

namespace app {

/// An image for another application. Its transparent parts become white, because it is sent as JPEG.
class SharedImage {
public:
    /// The name is for the log.
    static std::optional<SharedImage> decode(std::span<const std::uint8_t> file, const std::string& name);

    int width() const { return _width; }
    int height() const { return _height; }
    std::optional<platform::Bytes> jpeg(float quality) const;   // from 0 to 1
    std::optional<platform::Bytes> thumbnail() const;           // a JPEG whose longer side has 200 pixels

private:
    SharedImage(int width, int height) : _width(width), _height(height), _rgb(std::size_t(width) * height * 3) {}

    int _width, _height;
    platform::Bytes _rgb;
};

}
