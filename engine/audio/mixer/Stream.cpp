#include "engine/audio/mixer/Stream.h"

#include <algorithm>

namespace ccaudio {

Stream::Stream(std::unique_ptr<SoundFile> file) : _file(std::move(file))
{
    _piece.format = _file->format();
    _piece.frequency = _file->frequency();
}

std::shared_ptr<SoundBuffer> Stream::next()
{
    constexpr int piecesPerSecond = 5;
    const std::size_t capacity = _file->frequency() / piecesPerSecond * _file->channels();
    _piece.bytes.resize(2 * capacity);
    const std::span samples(reinterpret_cast<std::int16_t*>(_piece.bytes.data()), capacity);

    std::size_t count = _file->read(samples);
    while (count < capacity && (_numberOfLoops < 0 || _loopsDone < _numberOfLoops)) {
        if (_numberOfLoops > 0) ++_loopsDone;
        _file->seek(0);
        const std::size_t more = _file->read(samples.subspan(count));
        if (more == 0) break;
        count += more;
    }
    _piece.bytes.resize(2 * count);
    return count > 0 ? SoundBuffer::create(_piece) : nullptr;
}

void Stream::seek(double seconds)
{
    _file->seek(std::clamp(seconds, 0.0, this->seconds()));
    _loopsDone = 0;
}

void Stream::find(std::shared_ptr<Stream> stream, double seconds, cc::JobQueue& queue)
{
    if (stream->_isFinding.exchange(true)) return;
    queue.run([stream = std::move(stream), seconds](std::stop_token) {
        stream->seek(seconds);
        stream->_isFinding = false;
    });
}

}
