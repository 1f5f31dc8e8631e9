#pragma once

#include "engine/audio/mixer/Stream.h"

namespace ccaudio {

/// Limits a volume to the range from 0 to 1. NaN becomes 1.
inline float clampVolume(float volume) { return volume <= 0 ? 0 : volume < 1 ? volume : 1; }

/// A fade-out of `length` seconds, which ends at the time `end` of Mixer::seconds.
struct Fade {
    float at(double now) const { return clampVolume(float((end - now) / length)); }

    double end, length;
};

/// A source of OpenAL, with the buffers in its queue, which must exist as long as it plays them.
struct Source {
    Source() { alGenSources(1, &name); }
    ~Source() { alDeleteSources(1, &name); }
    Source(const Source&) = delete;

    ALuint name = 0;
    double begin = std::numeric_limits<double>::infinity();   // when it has begun to play, in the mixer's time
    std::vector<std::shared_ptr<SoundBuffer>> queue;
};

/// Plays one sound at a time. A sound that is stopped or replaced fades out during the next slice that is mixed,
/// because it would click if it were cut off. The setters accept any number, also NaN, and limit it to a valid range.
class Voice {
public:
    enum class State { fresh, playing, paused, stopped };

    static const float loudness;   // the gain of OpenAL's listener, by which all sounds are multiplied

    /// `onFinished` is called on the main thread whenever a sound has played to its end, unless the voice no longer
    /// exists.
    explicit Voice(std::function<void()> onFinished = {});
    ~Voice();
    Voice(const Voice&) = delete;

    bool isUsable() const { return _source->name != 0; }   // false if OpenAL has no more sources

    // These replace the sound. The voice then has the state `fresh`.
    void setBuffer(std::shared_ptr<SoundBuffer> buffer);
    void setStream(std::unique_ptr<Stream> stream);

    bool hasSound() const { return _buffer || _stream; }

    State state() const { return _state; }
    void play(double from = 0);   // continues after a pause; otherwise begins at `from`, in seconds
    void pause();
    void stop();
    void stopAfter(Fade fade);   // fades out and then stops, also if the game draws no more frames
    void rewind();               // goes to the start of the sound, and doesn't play
    double seconds() const;      // the position in the sound

    void setGain(float gain);
    void setMasterGain(float gain);   // a second factor, which many voices have in common
    float pitch() const { return _pitch; }
    void setPitch(float pitch);
    float pan() const { return _pan; }
    void setPan(float pan);   // from -1 (left) to 1 (right); beyond these, the sound gets quieter
    void panStereoSounds();   // by default, the pan has no effect on stereo sounds
    bool isLooping() const { return _numberOfLoops < 0; }
    void setLooping(bool looping) { setNumberOfLoops(looping ? -1 : 0); }
    void setNumberOfLoops(int loops);   // repetitions from now on, endless if below 0; for buffers, above 0 is like 0

private:
    friend class Mixer;

    // Before these are called, the mixer's mutex has to be locked.
    bool isWaiting() const { return (_due || _seekStart) && _state == State::playing; }   // for decoded samples
    void advance();
    void feed();
    void enqueue(std::shared_ptr<SoundBuffer> piece);
    void start();
    void finish();
    void goTo(double seconds);
    void halt();
    void changeSource();
    void leaveSource();
    double position() const;
    double offset() const;
    void applySettings();
    void applyGain();
    int get(ALenum property) const;

    const std::shared_ptr<Mixer> _mixer = Mixer::open();
    const std::shared_ptr<std::function<void()>> _onFinished;
    std::unique_ptr<Source> _source = std::make_unique<Source>();
    std::shared_ptr<SoundBuffer> _buffer, _due;   // _due is the same buffer until it has been put into the queue
    std::shared_ptr<Stream> _stream;              // null if there is a buffer
    std::atomic<State> _state = State::fresh;
    double _queueStart = 0;   // the position of the queue's first buffer in the sound, in seconds
    double _skipped = 0;      // seconds at the start of the queue that will be left out when the source starts
    /// The time at which a seek of the stream to _queueStart began; empty when it is done.
    std::optional<double> _seekStart;
    std::optional<Fade> _fade;
    bool _pansStereo = false;
    float _gain = 1, _masterGain = 1, _pitch = 1, _pan = 0;
    int _numberOfLoops = 0;
};

}
