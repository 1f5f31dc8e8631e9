#pragma once

#include "engine/base/Data.h"

struct WebPAnimDecoder;

namespace cc {

/// Decodes the frames of an animated WebP file by their time.
class Movie {
public:
    static std::unique_ptr<Movie> create(Data file);   // null for any other file

    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    float getSeconds() const { return _milliseconds / 1000.0f; }
    /// The frame at this time, as RGBA with the top row first. Empty if it is the same frame as in the last call.
    std::span<const std::uint8_t> getPictureAt(float seconds);

private:
    struct Delete {
        void operator()(WebPAnimDecoder* decoder) const;
    };

    Data _file;
    std::unique_ptr<WebPAnimDecoder, Delete> _decoder;
    int _width = 0, _height = 0, _milliseconds = 0;
    int _begin = 0, _end = 0;   // of the last frame, in milliseconds
};

}
