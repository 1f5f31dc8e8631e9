#include "engine/audio/mixer/Voice.h"

#include "platform/Platform.h"

#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace ccaudio {
namespace {

constexpr std::size_t longestQueue = 4;

/// The factor by which OpenAL multiplies a mono sound on its louder side.
float louderSide(float pan)
{
    constexpr float middle = 0.0957f;
    const float angle = std::min(std::abs(pan), 1.0f) * std::numbers::pi_v<float> / 2;
    return 0.5f + 0.5f * std::sin(angle) + middle * std::cos(angle);
}

}

const float Voice::loudness = 1 / louderSide(0);

Voice::Voice(std::function<void()> onFinished)
    : _onFinished(std::make_shared<std::function<void()>>(std::move(onFinished)))
{
    std::lock_guard lock(_mixer->_mutex);
    _mixer->_voices.push_back(this);
    applySettings();
}

Voice::~Voice()
{
    std::lock_guard lock(_mixer->_mutex);
    std::erase(_mixer->_voices, this);
    leaveSource();
}

void Voice::setBuffer(std::shared_ptr<SoundBuffer> buffer)
{
    if (buffer && buffer->isLoading()) _mixer->decoder().run([buffer](std::stop_token stop) { buffer->decode(stop); });
    std::lock_guard lock(_mixer->_mutex);
    _buffer = std::move(buffer);
    _stream = nullptr;
    goTo(0);
}

void Voice::setStream(std::unique_ptr<Stream> stream)
{
    std::lock_guard lock(_mixer->_mutex);
    _buffer = nullptr;
    _stream = std::move(stream);
    goTo(0);
}

void Voice::play(double from)
{
    std::lock_guard lock(_mixer->_mutex);
    if (!_buffer && !_stream) return;
    if (_state != State::paused) goTo(from);
    if (_seekStart) _seekStart = _mixer->seconds();
    _state = State::playing;
    advance();
}

void Voice::pause()
{
    std::lock_guard lock(_mixer->_mutex);
    if (_state != State::playing) return;
    _state = State::paused;
    if (_source->queue.empty()) return;
    // The source plays on while it fades out. So prepare another source at the position of the pause.
    _skipped += offset();
    const auto queue = _source->queue;
    changeSource();
    for (const auto& piece : queue) enqueue(piece);
    applySettings();
}

void Voice::stop()
{
    std::lock_guard lock(_mixer->_mutex);
    if (_state != State::fresh) halt();
}

void Voice::stopAfter(Fade fade)
{
    std::lock_guard lock(_mixer->_mutex);
    _fade = fade;
    applyGain();
}

void Voice::rewind()
{
    std::lock_guard lock(_mixer->_mutex);
    goTo(0);
}

double Voice::seconds() const
{
    std::lock_guard lock(_mixer->_mutex);
    return position();
}

void Voice::setGain(float gain)
{
    if (clampVolume(gain) == _gain) return;
    std::lock_guard lock(_mixer->_mutex);
    _gain = clampVolume(gain);
    applyGain();
}

void Voice::setMasterGain(float gain)
{
    std::lock_guard lock(_mixer->_mutex);
    _masterGain = clampVolume(gain);
    applyGain();
}

void Voice::setPitch(float pitch)
{
    if (!(pitch > 0 && std::isfinite(pitch))) pitch = 1;
    if (pitch == _pitch) return;
    std::lock_guard lock(_mixer->_mutex);
    _pitch = pitch;
    applySettings();
}

void Voice::setPan(float pan)
{
    if (!std::isfinite(pan)) pan = 0;
    if (pan == _pan) return;
    std::lock_guard lock(_mixer->_mutex);
    _pan = pan;
    applySettings();
}

void Voice::panStereoSounds()
{
    std::lock_guard lock(_mixer->_mutex);
    _pansStereo = true;
    applySettings();
}

void Voice::setNumberOfLoops(int loops)
{
    if (loops == _numberOfLoops) return;
    std::lock_guard lock(_mixer->_mutex);
    _numberOfLoops = loops;
    if (!_stream || _source->queue.empty()) return applySettings();
    const State state = _state;
    goTo(position());   // empties the queue, which may already have the beginning of the next repetition
    _state = state;
    advance();
}

void Voice::advance()
{
    if (_state != State::playing || (_buffer && _buffer->isLoading()) || (_stream && _stream->isFinding())) return;
    if (_fade) applyGain();
    if (_fade && _fade->at(_mixer->seconds()) == 0) return halt();
    feed();
    if (_source->queue.empty()) finish();
    else if (get(AL_SOURCE_STATE) != AL_PLAYING) start();
}

void Voice::feed()
{
    auto& queue = _source->queue;
    if (const int played = get(AL_BUFFERS_PROCESSED)) {
        std::array<ALuint, longestQueue> names;
        alSourceUnqueueBuffers(_source->name, played, names.data());
        for (int i = 0; i < played; ++i) _queueStart += queue[i]->seconds();
        queue.erase(queue.begin(), queue.begin() + played);
    }
    if (_seekStart) {
        if (_queueStart > 0) {   // skip the time that the seek has taken, minus the sample that `start` leaves out
            _skipped = 1.0 / _stream->frequency();
            _queueStart += _mixer->seconds() - *_seekStart - _skipped;
        }
        _stream->seek(_queueStart);
        _seekStart.reset();
    }
    // Decode only one piece at a time, so that mixing isn't delayed. A piece lasts for many slices.
    if (queue.size() == longestQueue) return;
    auto next = _stream ? _stream->next() : std::exchange(_due, nullptr);
    if (next) enqueue(std::move(next));
}

void Voice::enqueue(std::shared_ptr<SoundBuffer> piece)
{
    const ALuint name = piece->name();
    alSourceQueueBuffers(_source->name, 1, &name);
    _source->queue.push_back(std::move(piece));
}

void Voice::start()
{
    if (_queueStart + _skipped > 0 && get(AL_SOURCE_STATE) == AL_INITIAL) {
        const auto samples = float(_skipped * _source->queue.front()->frequency());
        _skipped = 0;
        alSourcef(_source->name, AL_SAMPLE_OFFSET, std::max(samples, 1.0f));   // at 0, OpenAL wouldn't fade it in
    }
    alSourcePlay(_source->name);
    _source->begin = std::min(_source->begin, _mixer->seconds());
}

void Voice::finish()
{
    _state = State::stopped;
    auto* platform = platform::Platform::getInstance();
    if (!platform || !*_onFinished) return;
    platform->runLoop().post([listener = std::weak_ptr(_onFinished)] {
        if (const auto callback = listener.lock()) (*callback)();
    });
}

void Voice::goTo(double seconds)
{
    if (!_source->queue.empty()) changeSource();
    _state = State::fresh;
    _queueStart = _stream ? seconds : 0;
    _skipped = _stream ? 0 : seconds;
    _due = _buffer;
    _seekStart = _stream ? std::optional(_mixer->seconds()) : std::nullopt;
    if (_stream && seconds > 0) Stream::find(_stream, seconds, _mixer->decoder());
    applySettings();
}

void Voice::halt()
{
    goTo(0);
    _state = State::stopped;
    _fade.reset();
}

void Voice::changeSource()
{
    leaveSource();
    _source = std::make_unique<Source>();
}

void Voice::leaveSource()
{
    if (_source->begin >= _mixer->seconds()) return;   // it hasn't been mixed yet, and needn't fade out
    alSourcef(_source->name, AL_GAIN, 0);
    _mixer->_fading.push_back(std::move(_source));
}

double Voice::position() const
{
    const double position = _queueStart + _skipped + offset(), length = _stream ? _stream->seconds() : 0;
    return length > 0 ? std::fmod(position, length) : position;
}

double Voice::offset() const
{
    float samples = 0;
    alGetSourcef(_source->name, AL_SAMPLE_OFFSET, &samples);
    return samples > 0 ? samples / double(_source->queue.front()->frequency()) : 0;
}

void Voice::applySettings()
{
    // OpenAL computes the pan only from the direction of the sound, so place the sound on an arc around the listener.
    // On a straight line from ear to ear, even the smallest pan would move the sound completely to one side.
    constexpr float widestAngle = std::numbers::pi_v<float> / 3;   // from this angle on, the other side is silent
    const float angle = std::clamp(_pan, -1.0f, 1.0f) * widestAngle;
    const float distance = std::clamp(std::abs(_pan), 1.0f, 1e6f);
    const ALuint source = _source->name;
    alSource3f(source, AL_POSITION, distance * std::sin(angle), 0, -distance * std::cos(angle));
    alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, _pansStereo ? AL_TRUE : AL_AUTO_SOFT);
    alSourcef(source, AL_PITCH, _pitch);
    alSourcei(source, AL_SOURCE_RESAMPLER_SOFT, _mixer->_resampler);
    alSourcei(source, AL_LOOPING, !_stream && isLooping());
    if (_stream) _stream->setNumberOfLoops(_numberOfLoops);
    applyGain();
}

void Voice::applyGain()
{
    // OpenAL plays mono sounds more quietly than stereo sounds. Make them equally loud.
    const int channels = _buffer ? _buffer->channels() : _stream ? _stream->channels() : 2;
    const float spread = channels == 1 || _pansStereo ? louderSide(_pan) : 1;
    const float fade = _fade ? _fade->at(_mixer->seconds()) : 1;
    alSourcef(_source->name, AL_GAIN, fade * _gain * _masterGain / (spread * loudness));
}

int Voice::get(ALenum property) const
{
    ALint value = 0;
    alGetSourcei(_source->name, property, &value);
    return value;
}

}
