#pragma once

#include "engine/audio/mixer/Stream.h"

namespace ccaudio {

/// `volume` within 0 and 1. What is no number counts as 1.
inline float clampVolume(float volume) { return volume <= 0 ? 0 : volume < 1 ? volume : 1; }

/// A way to silence, in the mixer's time.
struct Fade {
    float at(double now) const { return clampVolume(float((end - now) / length)); }

    double end, length;
};

/// What OpenAL plays, and the sounds that it needs meanwhile.
struct Source {
    Source() { alGenSources(1, &name); }
    ~Source() { alDeleteSources(1, &name); }
    Source(const Source&) = delete;

    ALuint name = 0;
    double begin = std::numeric_limits<double>::infinity();   // in the mixer's time
    std::vector<std::shared_ptr<SoundBuffer>> queue;
};

/// Plays one sound at a time. Whatever it is told, nothing is cut off with a click: what it leaves fades out with the
/// next slice that is mixed. Its setters take any number and make sense of it.
class Voice {
public:
    enum class State { fresh, playing, paused, stopped };

    static const float loudness;   // what the listener of OpenAL multiplies all sounds with

    /// `onFinished` runs on the main thread each time that a sound has played to its end, unless the voice is gone then.
    explicit Voice(std::function<void()> onFinished = {});
    ~Voice();
    Voice(const Voice&) = delete;

    bool isUsable() const { return _source->name != 0; }   // false when the mixer had none left

    // These end what it played, and leave it fresh.
    void setBuffer(std::shared_ptr<SoundBuffer> buffer);
    void setStream(std::unique_ptr<Stream> stream);

    bool hasSound() const { return _buffer || _stream; }

    State state() const { return _state; }
    void play(double from = 0);   // goes on after a pause; otherwise from there, in seconds
    void pause();
    void stop();
    void stopAfter(Fade fade);   // by itself, also while no frame is drawn
    void rewind();               // and stays there
    double seconds() const;      // where it is in its sound

    void setGain(float gain);
    void setMasterGain(float gain);   // of the family that it belongs to; the two are multiplied
    float pitch() const { return _pitch; }
    void setPitch(float pitch);
    float pan() const { return _pan; }
    void setPan(float pan);   // from -1, left, to 1, right; further out it gets softer
    void panStereoSounds();   // which otherwise keep their two sides
    bool isLooping() const { return _numberOfLoops < 0; }
    void setLooping(bool looping) { setNumberOfLoops(looping ? -1 : 0); }
    void setNumberOfLoops(int loops);   // from now on, below 0 for ever; only a stream can count them

private:
    friend class Mixer;

    // These run under the mixer's lock.
    bool isWaiting() const { return (_due || _sent) && _state == State::playing; }   // for its sound
    void advance();
    void feed();
    void enqueue(std::shared_ptr<SoundBuffer> piece);
    void start();
    void finish();
    void goTo(double seconds);
    void halt();
    void changeSource();
    void leaveSource();
    double place() const;
    double offset() const;
    void applySettings();
    void applyGain();
    int get(ALenum property) const;

    const std::shared_ptr<Mixer> _mixer = Mixer::open();
    const std::shared_ptr<std::function<void()>> _onFinished;
    std::unique_ptr<Source> _source = std::make_unique<Source>();
    std::shared_ptr<SoundBuffer> _buffer, _due;   // the latter until it is in the queue
    std::shared_ptr<Stream> _stream;              // in place of a buffer
    std::atomic<State> _state = State::fresh;
    double _place = 0;             // where the queue begins, in seconds
    double _skipped = 0;           // how much of it is left out when it starts
    std::optional<double> _sent;   // when the stream was to go to its place, which it has not done yet
    std::optional<Fade> _fade;
    bool _pansStereo = false;
    float _gain = 1, _masterGain = 1, _pitch = 1, _pan = 0;
    int _numberOfLoops = 0;
};

}
