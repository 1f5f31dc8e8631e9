#include "engine/audio/mixer/Stream.h"

#include "engine/file/FileUtils.h"
#include "platform/Platform.h"

namespace ccaudio {

constexpr int buffersPerSecond = 5;

std::unique_ptr<Stream> Stream::open(const std::string& path, std::function<void()> onFinished)
{
    cc::Data bytes = cc::FileUtils::getInstance()->getDataFromFile(path);
    auto file = SoundFile::open(bytes.bytes(), path);
    if (!file) return nullptr;
    return std::unique_ptr<Stream>(new Stream(std::move(bytes), std::move(file), std::move(onFinished)));
}

Stream::Stream(cc::Data bytes, std::unique_ptr<SoundFile> file, std::function<void()> onFinished)
    : _bytes(std::move(bytes)),
      _file(std::move(file)),
      _onFinished(std::make_shared<std::function<void()>>(std::move(onFinished))),
      _samples(_file->frequency() / buffersPerSecond * _file->channels())
{
    alGenBuffers(ALsizei(_buffers.size()), _buffers.data());
    std::lock_guard lock(_mixer->_streamMutex);
    _mixer->_streams.push_back(this);
}

Stream::~Stream()
{
    std::lock_guard lock(_mixer->_streamMutex);
    std::erase(_mixer->_streams, this);
    _voice.setBuffer(nullptr);
    alDeleteBuffers(ALsizei(_buffers.size()), _buffers.data());
}

void Stream::play()
{
    std::lock_guard lock(_mixer->_streamMutex);
    _isPlaying = true;
    feed();
}

void Stream::pause()
{
    std::lock_guard lock(_mixer->_streamMutex);
    _isPlaying = false;
    _voice.pause();
}

void Stream::rewind()
{
    std::lock_guard lock(_mixer->_streamMutex);
    goToStart();
    feed();
}

void Stream::setNumberOfLoops(int loops)
{
    std::lock_guard lock(_mixer->_streamMutex);
    _numberOfLoops = loops;
}

void Stream::feed()
{
    if (!_isPlaying) return;
    // Asked first: a voice that runs dry during the steps below must not start its old queue again.
    const bool isSounding = _voice.state() == Voice::State::playing;

    decltype(_buffers) played;
    if (const int count = _voice.get(AL_BUFFERS_PROCESSED)) alSourceUnqueueBuffers(_voice.name(), count, played.data());
    int queued = _voice.get(AL_BUFFERS_QUEUED);
    for (; queued < std::ssize(_buffers) && fill(_buffers[_nextBuffer]); ++queued) {
        alSourceQueueBuffers(_voice.name(), 1, &_buffers[_nextBuffer]);
        _nextBuffer = (_nextBuffer + 1) % _buffers.size();
    }

    if (queued == 0) finish();
    else if (!isSounding) _voice.play();
}

bool Stream::fill(ALuint buffer)
{
    std::size_t count = _file->read(_samples);
    while (count < _samples.size() && (_numberOfLoops < 0 || _loopsDone < _numberOfLoops)) {
        if (_numberOfLoops > 0) ++_loopsDone;
        _file->rewind();
        const std::size_t more = _file->read(std::span(_samples).subspan(count));
        if (more == 0) break;
        count += more;
    }
    if (count > 0) alBufferData(buffer, _file->format(), _samples.data(), ALsizei(2 * count), _file->frequency());
    return count > 0;
}

void Stream::goToStart()
{
    _voice.setBuffer(nullptr);
    _file->rewind();
    _loopsDone = 0;
}

void Stream::finish()
{
    _isPlaying = false;
    goToStart();
    auto* platform = platform::Platform::getInstance();
    if (!platform) return;
    platform->runLoop().post([listener = std::weak_ptr(_onFinished)] {
        if (const auto tell = listener.lock()) (*tell)();
    });
}

}
