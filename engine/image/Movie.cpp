#include "engine/image/Movie.h"

#include "engine/image/Picture.h"

#include <webp/demux.h>

namespace cc {

void Movie::Delete::operator()(WebPAnimDecoder* decoder) const { WebPAnimDecoderDelete(decoder); }

std::unique_ptr<Movie> Movie::create(Data file)
{
    WebPBitstreamFeatures features;
    const bool isMovie = WebPGetFeatures(file.getBytes(), file.getSize(), &features) == VP8_STATUS_OK &&
                         features.has_animation &&
                         std::size_t(features.width) * features.height * 4 <= Picture::maxSize;
    if (!isMovie) return nullptr;

    auto movie = std::make_unique<Movie>();
    movie->_file = std::move(file);
    // The decoder keeps pointing to these data.
    const WebPData data{movie->_file.getBytes(), std::size_t(movie->_file.getSize())};
    movie->_decoder.reset(WebPAnimDecoderNew(&data, nullptr));
    if (!movie->_decoder) return nullptr;
    movie->_width = features.width;
    movie->_height = features.height;

    WebPIterator picture;
    bool isThere = WebPDemuxGetFrame(WebPAnimDecoderGetDemuxer(movie->_decoder.get()), 1, &picture);
    for (; isThere; isThere = WebPDemuxNextFrame(&picture)) movie->_milliseconds += picture.duration;
    WebPDemuxReleaseIterator(&picture);
    return movie;
}

std::span<const std::uint8_t> Movie::getPictureAt(float seconds)
{
    const int moment = int(seconds * 1000);
    if (moment < _begin) {
        WebPAnimDecoderReset(_decoder.get());
        _begin = _end = 0;
    }
    std::uint8_t* picture = nullptr;
    while (moment >= _end && WebPAnimDecoderHasMoreFrames(_decoder.get())) {
        _begin = _end;
        if (!WebPAnimDecoderGetNext(_decoder.get(), &picture, &_end)) return {};
    }
    return {picture, picture ? std::size_t(_width) * _height * 4 : 0};
}

}
