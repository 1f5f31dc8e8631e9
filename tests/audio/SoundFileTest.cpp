#include "engine/audio/simple/CDOpenALSupport.h"
#include "engine/file/XXTEAUtil.h"
#include "tests/audio/Listening.h"

#include <bit>
#include <random>

using namespace ccaudio;

namespace {

class SoundFiles : public Listening {
protected:
    SoundFiles()
    {
        // These files have 20 x 441 samples of 400 Hz, from the middle of a longer tone.
        for (const std::string file : {"tone.m4a", "tone.caf", "tone.aac"})
            std::filesystem::copy_file("audio/files/" + file, game / file);
        recordIma4("ima4.caf", {.seconds = 0.2});
        recordIma4("wide.caf", {.seconds = 0.2, .channels = 2});
        record("lossless.caf", {.seconds = 0.2, .format = SF_FORMAT_CAF | SF_FORMAT_ALAC_24});
        // Some tools don't write the bit depth.
        game.write("lossless.caf", game.read("lossless.caf").replace(35, 1, 1, '\0'));
    }

    /// Writes a CAF file like the tools of phones, with the packets of an AIFF-C file.
    void recordIma4(const std::string& file, Tone tone)
    {
        tone.format = SF_FORMAT_AIFF | SF_FORMAT_IMA_ADPCM;
        record(file, tone);
        const std::string aiff = game.read(file), packets = aiff.substr(aiff.find("SSND") + 16);
        auto big = [](std::uint64_t value, int size) {
            std::string bytes;
            while (size > 0) bytes += char(value >> 8 * --size);
            return bytes;
        };
        const auto frames = std::uint64_t(std::lround(tone.seconds * tone.rate));
        const auto frequency = std::bit_cast<std::uint64_t>(double(tone.rate));
        game.write(file, "caff" + big(0x10000, 4) + "desc" + big(32, 8) + big(frequency, 8) + "ima4" + big(0, 4) +
                             big(34 * tone.channels, 4) + big(64, 4) + big(tone.channels, 4) + big(0, 4) + "pakt" +
                             big(24, 8) + big(0, 8) + big(frames, 8) + big(0, 8) + "data" + big(~0ull, 8) + big(0, 4) +
                             packets);
    }
};

TEST_F(SoundFiles, AreAcceptedOrRejectedByFormat)
{
    constexpr int refused = 0;
    struct Case {
        std::string name;
        int format, channels, rate, result;
    };
    for (auto [name, format, channels, rate, result] : std::initializer_list<Case>{
             {"a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_U8, 1, 22050, AL_FORMAT_MONO8},
             {"b.WAV", SF_FORMAT_WAV | SF_FORMAT_PCM_U8, 2, 8000, AL_FORMAT_STEREO8},
             {"c", wave16, 2, 48000, AL_FORMAT_STEREO16},
             {"d.caf", SF_FORMAT_CAF | SF_FORMAT_PCM_24, 2, 44100, AL_FORMAT_STEREO16},
             {"e.aiff", SF_FORMAT_AIFF | SF_FORMAT_FLOAT, 1, 44100, AL_FORMAT_MONO16},
             {"f.ogg", ogg, 1, 32000, AL_FORMAT_MONO16},
             {"g.opus", SF_FORMAT_OGG | SF_FORMAT_OPUS, 1, 48000, AL_FORMAT_MONO16},
             {"h.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1, 44100, AL_FORMAT_MONO16},
             {"i.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 2, 44100, AL_FORMAT_STEREO16},
             {"j.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_24, 1, 44100, refused},
             {"k.wav", wave16 | SF_ENDIAN_BIG, 1, 44100, refused},
             {"l.wav", wave16, 3, 44100, refused},
             {"m.ogg", ogg, 3, 44100, refused},
             {"n.wav", wave16, 1, 4, refused},
         }) {
        SCOPED_TRACE(name);
        logged.clear();
        record(name, {.seconds = 0.5, .format = format, .channels = channels, .rate = rate});
        const auto samples = CDGetOpenALAudioData(name);
        EXPECT_EQ(result, samples ? samples->format : refused);
        EXPECT_EQ(samples ? 0u : 1u, logged.size());
        if (!samples) continue;

        auto* audio = SimpleAudioEngine::getInstance();
        auto expectTheTone = [&] {
            const Heard heard = listen();
            EXPECT_NEAR(400, heard.hertz(), 15);
            EXPECT_NEAR(amplitude, heard.left(), 0.03);
        };
        audio->playEffect(name);
        expectTheTone();
        audio->stopAllEffects();
        audio->playBackgroundMusic(name, true);
        wait(1.2);
        expectTheTone();
        audio->stopBackgroundMusic();
    }
}

TEST_F(SoundFiles, FromPhonesLoopWithoutAGap)
{
    auto* audio = SimpleAudioEngine::getInstance();
    auto* sounds = SoundSystem::getInstance();
    for (auto& [file, sharpestBend] : std::initializer_list<std::pair<std::string, double>>{{"tone.m4a", 0.005},
             {"tone.caf", 0.005}, {"tone.aac", 1}, {"ima4.caf", 0.05}, {"wide.caf", 0.05}, {"lossless.caf", 0.005}}) {
        SCOPED_TRACE(file);
        game.write(file + ".json", R"({"loop": {"loop": true, "sound": ")" + file + "\"}}");
        sounds->loadSound(file + ".json");
        for (auto& play : std::initializer_list<std::function<void()>>{[&] { audio->playEffect(file, true); },
                 [&] { audio->playBackgroundMusic(file, true); }, [&] { sounds->playSound(file + "/loop", 0, 0); }}) {
            Heard heard;
            play();
            wait(0.1);
            Mixer::step(1, &heard.samples);
            EXPECT_NEAR(amplitude, heard.left(), 0.03);
            EXPECT_NEAR(400, heard.hertz(), 1);
            EXPECT_LT(heard.sharpestBend(), sharpestBend);
            audio->stopAllEffects();
            audio->stopBackgroundMusic();
            sounds->reload();
            sounds->loadSound(file + ".json");
        }
    }
    EXPECT_EQ(0u, logged.size());
}

TEST_F(SoundFiles, InMp3FormatReportTheirExactDuration)
{
    record("a.mp3", {.seconds = 3, .format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III});
    const std::string whole = game.read("a.mp3"), mark = whole.substr(0, 2);
    // The first packet contains the number of packets. Without it, the reader must find out the duration itself.
    const std::string packets = whole.substr(whole.find(mark, 2));
    // A packet with 320 kbit/s, unlike the other packets. An estimate by the first bit rate would be wrong.
    const std::string rich = mark + "\xe0" + whole[3] + std::string(1044 - 4, '\0');
    const std::string tag = "ID3\3" + std::string(5, '\0') + "\5" + "title", fault(20, '\0');
    for (auto& [bytes, seconds] : std::initializer_list<std::pair<std::string, double>>{{rich + packets, 3},
             {tag + rich + packets, 3}, {rich + packets + fault + packets, 6}, {rich + packets + tag + packets, 6}}) {
        game.write("b.mp3", bytes);
        const auto sound = SoundFile::open("b.mp3");
        EXPECT_NEAR(seconds, sound->seconds(), 0.1);
        EXPECT_NEAR(seconds, sound->readAll()->bytes.size() / 2 / 44100.0, 0.1);
    }
}

TEST_F(SoundFiles, AreStreamedUnlessTheyAreSigned)
{
    record("large.wav", {});
    std::filesystem::resize_file(game / "large.wav", std::uintmax_t(1) << 40);   // too large for the memory
    record("signed.ogg", {.format = ogg});
    const std::string sound = game.read("signed.ogg");
    auto* crypt = cc::XXTEAUtil::getInstance();
    crypt->setXXTEAKeyAndSign("key", "SIGN");
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(sound.data()), sound.size());
    game.write("signed.ogg", "SIGN" + std::string(cc::xxtea_encrypt(bytes, "key").text()));

    auto* audio = SimpleAudioEngine::getInstance();
    for (const char* file : {"large.wav", "signed.ogg"}) {
        audio->playBackgroundMusic(file);
        EXPECT_NEAR(amplitude, listen().left(), 0.03) << file;
    }
    crypt->cleanupXXTEAKeyAndSign();
}

TEST_F(SoundFiles, PlayTheirUndamagedParts)
{
    record("empty.wav", {.seconds = 0});
    record("a.wav", {.seconds = 0.05});
    record("a.ogg", {.seconds = 0.05, .format = ogg});
    record("a.caf", {.seconds = 0.05, .format = SF_FORMAT_CAF | SF_FORMAT_FLOAT});
    auto* audio = SimpleAudioEngine::getInstance();
    auto play = [&](const std::string& file) {
        audio->playEffect(file);
        audio->playBackgroundMusic(file, true);
        wait(0.02);
        audio->unloadEffect(file);
    };

    game.write("text.ogg", "no sound");
    for (const char* file : {"empty.wav", "text.ogg", "missing.wav", "", ".", "/dev/zero"}) {
        play(file);
        EXPECT_FALSE(audio->isBackgroundMusicPlaying()) << file;
        EXPECT_TRUE(listen().isSilent()) << file;
    }

    game.write("boastful.wav", game.read("a.wav").replace(40, 4, "\xf0\xff\xff\x7f"));   // a wrong size of the data
    EXPECT_EQ(2u * 2205, CDGetOpenALAudioData("boastful.wav")->bytes.size());

    std::string endless = game.read("tone.caf");
    endless.replace(endless.find("pakt") + 20, 8, "\x7f" + std::string(7, '\xff'));   // a wrong number of frames
    game.write("endless.caf", endless);
    audio->playEffect("endless.caf", true);
    EXPECT_NEAR(amplitude, listen().left(), 0.03);
    audio->stopAllEffects();

    std::minstd_rand random;
    for (const std::string file : {"a.wav", "a.ogg", "a.caf", "tone.m4a", "tone.caf", "tone.aac", "ima4.caf"})
        for (int round = 0; round < 60; ++round) {
            std::string bytes = game.read(file);
            if (round % 3 == 0) bytes.resize(random() % bytes.size());
            else bytes[random() % std::min<std::size_t>(bytes.size(), 64 << round % 6)] = char(random());
            game.write(std::to_string(round) + file, bytes);
            play(std::to_string(round) + file);
        }
}

}
