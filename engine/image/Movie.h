#pragma once

#include "engine/base/Data.h"

struct WebPAnimDecoder;

namespace cc {

/// Answers the picture of any moment of a movie. It takes animated WebP files.
class Movie {
public:
    static std::unique_ptr<Movie> create(Data file);   // null for any other file

    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    float getSeconds() const { return _milliseconds / 1000.0f; }
    /// RGBA, the upper row first. Empty as long as it is still the picture of the last call.
    std::span<const std::uint8_t> getPictureAt(float seconds);

private:
    struct Delete {
        void operator()(WebPAnimDecoder* decoder) const;
    };

    Data _file;
    std::unique_ptr<WebPAnimDecoder, Delete> _decoder;
    int _width = 0, _height = 0, _milliseconds = 0;
    int _begin = 0, _end = 0;   // of the last picture, in milliseconds
};

}
