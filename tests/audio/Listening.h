#pragma once

#include "engine/audio/SimpleAudioEngine.h"
#include "engine/audio/SoundSystem.h"
#include "engine/audio/simple/CDAudioManager.h"
#include "engine/base/Log.h"
#include "tests/file/Folders.h"

#include <sndfile.h>

#include <cmath>
#include <mutex>
#include <numbers>

/// Samples from the mixer.
struct Heard {
    float peak(int side) const
    {
        float max = 0;
        for (std::size_t i = side; i < samples.size(); i += 2) max = std::max(max, std::abs(samples[i]));
        return max;
    }
    float left() const { return peak(0); }
    float right() const { return peak(1); }
    bool isSilent() const { return left() + right() < 0.001f; }

    /// The largest second difference between neighbouring samples. It is large for a click, and small for a pure tone.
    float sharpestBend() const
    {
        float max = 0;
        for (std::size_t i = 4; i < samples.size(); ++i)
            max = std::max(max, std::abs(samples[i] - 2 * samples[i - 2] + samples[i - 4]));
        return max;
    }

    float hertz() const
    {
        int rises = 0;
        for (std::size_t i = 2; i < samples.size(); i += 2) rises += samples[i - 2] < 0 && samples[i] >= 0;
        return rises * 44100.0f / (samples.size() / 2);
    }

    std::vector<float> samples;
};

/// Writes tones into the game's folder, and measures the output of the mixer. Sounds advance only during `wait` and
/// `listen`.
class Listening : public Folders {
protected:
    static constexpr float amplitude = 0.25;
    static constexpr int wave16 = SF_FORMAT_WAV | SF_FORMAT_PCM_16, ogg = SF_FORMAT_OGG | SF_FORMAT_VORBIS;

    struct Tone {
        float seconds = 1;
        std::vector<float> hertz = {400};   // frequencies that follow each other
        int format = wave16, channels = 1, rate = 44100;
    };

    Listening()
    {
        logged.clear();
        cc::setLogSink([](std::string_view line) {
            static std::mutex mutex;   // sounds are opened on several threads
            std::lock_guard lock(mutex);
            logged.emplace_back(line);
        });
    }
    ~Listening() override
    {
        cc::setLogSink(nullptr);
        ccaudio::SimpleAudioEngine::end();
        ccaudio::SoundSystem::destroyInstance();
        EXPECT_FALSE(ccaudio::Mixer::isOpen());
    }

    void record(const std::string& file, const Tone& tone)
    {
        std::vector<float> samples;
        const int frames = int(std::lround(tone.seconds * tone.rate));
        for (int i = 0; i < frames; ++i) {
            const double hertz = tone.hertz[i * tone.hertz.size() / frames];
            samples.insert(
                samples.end(), tone.channels, amplitude * std::sin(2 * std::numbers::pi * hertz * i / tone.rate));
        }
        game.write(file, "");
        SF_INFO info{0, tone.rate, tone.channels, tone.format, 0, 0};
        SNDFILE* out = sf_open((game / file).c_str(), SFM_WRITE, &info);
        ASSERT_TRUE(out) << file;
        for (int i = 0; i < frames; i += 10000)   // the Ogg encoder overflows the stack if it gets more
            sf_writef_float(out, &samples[std::size_t(i) * tone.channels], std::min(frames - i, 10000));
        sf_close(out);
    }

    static void wait(double seconds) { ccaudio::Mixer::step(seconds); }

    /// Advances by a tenth of a second. Leaves out the start, because the mixer changes volumes gradually.
    static Heard listen()
    {
        Heard heard;
        wait(0.02);
        ccaudio::Mixer::step(0.08, &heard.samples);
        return heard;
    }

    static inline std::vector<std::string> logged;
};
